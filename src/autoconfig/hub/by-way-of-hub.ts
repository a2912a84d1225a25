import { inject } from '@angular/core';
import { lastDevice } from '@core/session/last-device';
import { readDevice } from '@core/device';
import { CanActivateFn, RedirectCommand, Router } from '@angular/router';
import { HUB_ROUTES } from '../hub-routes';
import { ConfigStore } from '../store/config-store';

/**
 * A device's own menu, a link or a reload open a configuration page without its hub. The hub then
 * opens first: it reads the configuration, and lies beneath the page when the user goes back to submit.
 */
export const byWayOfHub: CanActivateFn = ({ queryParams }, { url }) => {
  const router = inject(Router);
  const hub = HUB_ROUTES[inject(ConfigStore).edition];
  const [, room] = router.url.split(/[/?]/);
  if (room === hub) return true;
  // The template page has a title in place of the device's name.
  const name = queryParams['DName'] ?? queryParams['name'];
  const hubUrl = router.createUrlTree([hub], { queryParams: { ...queryParams, name } });
  return new RedirectCommand(hubUrl, { info: url });
};

/** For pages that also serve where no device was opened yet: there is no hub to go by then. */
export const byWayOfAnyHub: CanActivateFn = (route, state) => {
  const isNamed = [readDevice(route.queryParamMap), lastDevice.read()].some(
    ({ series, address }) => series || address,
  );
  return isNamed ? byWayOfHub(route, state) : true;
};
