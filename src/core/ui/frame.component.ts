import { Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { safeAddress } from './safe-address';

/**
 * Another page inside this one, filling the element. Each address gets a frame of its own: changing the
 * address of a standing frame would add a step to the browser's history, and a page of this app would
 * stay the same instance. An empty or unsafe address shows nothing.
 */
@Component({
  selector: 'app-frame',
  template: `
    @for (source of sources(); track source.address) {
      <iframe [src]="source.trusted" [title]="label()"></iframe>
    }
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
    }
    iframe {
      display: block;
      width: 100%;
      height: 100%;
      border: 0;
    }
  `,
})
export class FrameComponent {
  private readonly sanitizer = inject(DomSanitizer);

  readonly address = input.required<string>();
  /** What the frame shows, for screen readers. */
  readonly label = input.required<string>();

  protected readonly sources = computed(() => {
    const address = safeAddress(this.address());
    if (!address) return [];
    return [{ address, trusted: this.sanitizer.bypassSecurityTrustResourceUrl(address) }];
  });
}
