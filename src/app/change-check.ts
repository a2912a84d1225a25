import { Provider, EnvironmentProviders } from '@angular/core';

/** Empty in the shipped app. Development builds use `change-check.dev.ts` instead. */
export const changeCheck: (Provider | EnvironmentProviders)[] = [];
