import { ApplicationRef, EnvironmentProviders, inject, provideAppInitializer } from '@angular/core';

/**
 * Redraws the page between two taps. Angular redraws in a timer, but a busy phone delivers all waiting taps before any
 * timer. The second tap would then hit what the first has already replaced, and could change another rule's outputs.
 */
export function redrawBeforeNextTap(): EnvironmentProviders {
  return provideAppInitializer(() => {
    const app = inject(ApplicationRef);
    for (const event of ['click', 'input', 'change']) {
      addEventListener(event, () => queueMicrotask(() => app.tick()));
    }
  });
}
