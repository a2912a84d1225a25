import { REALSERVER } from '@settings';

/** Host (and port) of the cloud service, for picture addresses and messages that name it. */
export function cloudHost(): string {
  return REALSERVER || location.host;
}
