import { inject } from '@angular/core';
import { lastDevice } from '@core/session/last-device';
import { readDevice } from '@core/device';
import { addressedBy } from '@core/device-page';
import { CanActivateFn, ParamMap, RedirectCommand, Router } from '@angular/router';
import { HUB_ROUTES } from '../hub-routes';
import { ConfigStore } from '../store/config-store';

/**
 * A device's own menu, a link or a reload open a configuration page without its hub, or above that of
 * another zone. Its own hub then opens first: it reads the configuration, and lies beneath the page when
 * the user goes back to submit.
 */
export const byWayOfHub: CanActivateFn = ({ queryParams, queryParamMap }, { url }) => {
  const router = inject(Router);
  const store = inject(ConfigStore);
  const hub = HUB_ROUTES[store.edition];
  const shown = router.parseUrl(router.url).queryParamMap;
  if (roomOf(router.url) === hub && isSameZone(store, shown, queryParamMap)) return true;
  // The template page has a title in place of the device's name.
  const name = queryParams['DName'] ?? queryParams['name'];
  const hubUrl = router.createUrlTree([hub], { queryParams: { ...queryParams, name } });
  return new RedirectCommand(hubUrl, { info: url });
};

function isSameZone(store: ConfigStore, ...queries: [ParamMap, ParamMap]): boolean {
  try {
    const [one, other] = queries.map((query) => store.identityOf(addressedBy(query)));
    return one === other;
  } catch {
    // The hub could not tell zones apart either, and says what is missing.
    return true;
  }
}

/** For pages that also serve where no device was opened yet: there is no hub to go by then. */
export const byWayOfAnyHub: CanActivateFn = (route, state) => {
  const isNamed = [readDevice(route.queryParamMap), lastDevice.read()].some(
    ({ series, address }) => series || address,
  );
  return isNamed ? byWayOfHub(route, state) : true;
};

/** Which of the app's rooms an address leads to. */
export function roomOf(url: string): string | undefined {
  return url.split(/[/?]/)[1];
}

/** Pages that return to another one than the hub. */
const PARENTS: Readonly<Record<string, string>> = {
  programme: 'temperature-by-culv',
  'add-programme': 'programme',
  'hot-cool-config': 'programme',
};

/** The pages between the hub and that of an address, in the order in which a user passes them. */
export function pagesBetween(url: string): string[] {
  const [path = '', query] = url.split('?');
  const [, hub, ...page] = path.split('/');
  const parent = page.length > 1 ? page.slice(0, -1).join('/') : PARENTS[page.join()];
  if (!parent) return [];
  const below = `/${hub}/${parent}${query ? `?${query}` : ''}`;
  return [...pagesBetween(below), below];
}
