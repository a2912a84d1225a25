import { provideCheckNoChangesConfig } from '@angular/core';

/** Reports on the console what a template shows without having been told of its change. */
export const changeCheck = [provideCheckNoChangesConfig({ exhaustive: true, interval: 1000 })];
