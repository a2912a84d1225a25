import { Location } from '@angular/common';

/** Pages outside this app hand secrets over in the address: there they can be read and are kept. */
export function hideQuery(location: Location, key: string): void {
  const [path = '', query = ''] = location.path().split('?');
  const rest = query.split('&').filter((pair) => !pair.startsWith(`${key}=`));
  location.replaceState(path, rest.join('&'));
}
