import { Params } from '@angular/router';
import { deviceOf, deviceQueryParams } from '@core/device';

/** Leaves the device out of a page's address: the page goes on with the one that was opened last. */
export const UNNAMED_DEVICE: Params = Object.fromEntries(
  Object.keys(deviceQueryParams(deviceOf({}, true))).map((key) => [key, undefined]),
);
