import { Injector, Type } from '@angular/core';
import { DeviceQuery } from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { ConfigStore } from '../config-store';
import { ProConfigStore } from '../pro-config-store';
import { StandardConfigStore } from '../standard-config-store';

export const ZONE_1: DeviceQuery = {
  address: '',
  series: '10000001',
  usercode: 'admin',
  serial: '1',
  name: '一号温室',
  type: '0',
  local: false,
};

const STORES: Record<ConfigStore['edition'], Type<ConfigStore>> = {
  standard: StandardConfigStore,
  pro: ProConfigStore,
};

/** A store without a configuration, as after a start of the app; session storage stays as it is. */
export function emptyStore(edition: ConfigStore['edition']): ConfigStore {
  const store = STORES[edition];
  return Injector.create({
    providers: [
      { provide: HouseSession, useFactory: () => new HouseSession() },
      { provide: store, useFactory: () => new store() },
    ],
  }).get(store);
}

/**
 * A store that holds the text as zone 1's configuration: `a=1^b=2^` or a JSON document. '' is a new
 * configuration.
 */
export function filledStore(edition: ConfigStore['edition'], text: string): ConfigStore {
  const store = emptyStore(edition);
  store.activate(ZONE_1);
  store.replace(text);
  return store;
}
