import { Provider, EnvironmentProviders } from '@angular/core';

/** Nothing in the shipped app; see its twin for development. */
export const changeCheck: (Provider | EnvironmentProviders)[] = [];
