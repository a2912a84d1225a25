import { Component, DestroyRef, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { DomSanitizer, SafeResourceUrl } from '@angular/platform-browser';
import { FRAME_HIDDEN, FRAME_SHOWN } from './frame-events';
import { safeAddress } from './safe-address';

interface Source {
  readonly address: string;
  readonly trusted: SafeResourceUrl;
}

/**
 * Another page inside this one, filling the element. Each address gets a frame of its own: changing the address
 * of a standing frame would add a step to the browser's history, and a page of this app would stay the same
 * instance. An empty or unsafe address shows nothing.
 *
 * When the address changes, a page of this app that is still changing a device stays in its hidden frame until
 * the change has ended. The hidden page is told that it was left. A page in a frame is also told so when the
 * page around it is left.
 */
@Component({
  selector: 'app-frame',
  template: `
    @for (source of sources(); track source.address) {
      <iframe
        [src]="source.trusted"
        [title]="source.address === address() ? label() : ''"
        [hidden]="source.address !== address()"
      ></iframe>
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
    :host([hidden]),
    [hidden] {
      display: none;
    }
  `,
})
export class FrameComponent {
  private readonly sanitizer = inject(DomSanitizer);

  readonly address = input.required<string>();
  /** What the frame shows, for screen readers. */
  readonly label = input.required<string>();

  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly sources = linkedSignal<string, readonly Source[]>({
    source: this.address,
    computation: (shown, before) => {
      const frames = this.element.querySelectorAll('iframe');
      const kept = (before?.value ?? []).filter(({ address }, i) => {
        if (address !== shown) return this.keep(address, frames[i]);
        tell(frames[i], FRAME_SHOWN);
        return true;
      });
      const address = safeAddress(shown);
      if (!address || kept.some((source) => source.address === address)) return kept;
      const trusted = this.sanitizer.bypassSecurityTrustResourceUrl(address);
      return [...kept, { address, trusted }];
    },
  });

  constructor() {
    const follow = (event: Event) => {
      if (!(event.target as Element).contains(this.element)) return;
      const shown = this.element.querySelector<HTMLIFrameElement>('iframe:not([hidden])');
      tell(shown ?? undefined, event.type === 'ionViewWillLeave' ? FRAME_HIDDEN : FRAME_SHOWN);
    };
    const events = ['ionViewWillLeave', 'ionViewWillEnter'];
    // These events do not bubble up from the page's element, so they are caught on their way down.
    for (const event of events) document.addEventListener(event, follow, { capture: true });
    inject(DestroyRef).onDestroy(() => {
      for (const event of events) document.removeEventListener(event, follow, { capture: true });
    });
  }

  private keep(address: string, frame: HTMLIFrameElement | undefined): boolean {
    const ended = changesIn(frame);
    if (ended) tell(frame, FRAME_HIDDEN);
    void ended?.then(() =>
      this.sources.update((all) =>
        all.filter((source) => source.address !== address || address === this.address()),
      ),
    );
    return !!ended;
  }
}

function changesIn(frame: HTMLIFrameElement | undefined): Promise<void> | undefined {
  try {
    return (frame?.contentWindow as typeof globalThis | null | undefined)?.allChangesEnded?.();
  } catch {
    // The window of a page of another host cannot be asked.
    return undefined;
  }
}

function tell(frame: HTMLIFrameElement | undefined, event: string): void {
  try {
    frame?.contentWindow?.dispatchEvent(new Event(event));
  } catch {
    // A page of another host takes no events from here.
  }
}
