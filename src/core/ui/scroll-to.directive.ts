import { Directive, ElementRef, afterRenderEffect, inject, input } from '@angular/core';

/**
 * For what a tap opens further down: brings it into sight, again with each new value. What is in sight
 * already stays where it is.
 */
@Directive({ selector: '[appScrollTo]' })
export class ScrollToDirective {
  readonly shown = input.required<unknown>({ alias: 'appScrollTo' });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect({
      read: () => {
        this.shown();
        // New buttons and fields have their height only in the second frame.
        const scroll = () => element.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
        requestAnimationFrame(() => requestAnimationFrame(scroll));
      },
    });
  }
}
