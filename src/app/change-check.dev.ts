import { provideCheckNoChangesConfig } from '@angular/core';

/** Reports on the console when a template shows a value that changed without a signal. */
export const changeCheck = [provideCheckNoChangesConfig({ exhaustive: true, interval: 1000 })];
