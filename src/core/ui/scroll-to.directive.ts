import { Directive, ElementRef, afterRenderEffect, inject, input } from '@angular/core';

/**
 * Scrolls the element into view when it appears and whenever the bound value changes, such as a form that a tap
 * opens further down. An element that is already in view stays where it is.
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
