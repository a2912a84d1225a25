import { Type } from '@angular/core';
import { ZONE } from '@core/testing/service';
import { ConfigStore } from '../config-store';
import { ProConfigStore } from '../pro-config-store';
import { StandardConfigStore } from '../standard-config-store';

export { ZONE };

const STORES: Record<ConfigStore['edition'], Type<ConfigStore>> = {
  standard: StandardConfigStore,
  pro: ProConfigStore,
};

/** A store without a configuration, as after a start of the app; session storage stays as it is. */
export function emptyStore(edition: ConfigStore['edition']): ConfigStore {
  const store = STORES[edition];
  return new store();
}

/**
 * A store that holds the text as zone 1's configuration: `a=1^b=2^` or a JSON document. '' is a new
 * configuration.
 */
export function filledStore(edition: ConfigStore['edition'], text: string): ConfigStore {
  const store = emptyStore(edition);
  store.activate(ZONE);
  store.replace(text);
  return store;
}
