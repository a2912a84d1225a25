import { ApplicationRef, EnvironmentProviders, inject, provideAppInitializer } from '@angular/core';

/**
 * Each tap finds the page that the tap before has made. Angular redraws in a timer, and a phone that was busy
 * hands out all waiting taps before any timer: the second of them would change what the first has replaced,
 * such as the outputs of one rule within another.
 */
export function redrawBeforeNextTap(): EnvironmentProviders {
  return provideAppInitializer(() => {
    const app = inject(ApplicationRef);
    for (const event of ['click', 'input', 'change']) {
      addEventListener(event, () => queueMicrotask(() => app.tick()));
    }
  });
}
