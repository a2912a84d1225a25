import { Location } from '@angular/common';

/**
 * Removes a parameter from the page's address. Pages outside this app hand secrets over there, where anybody
 * can read them and the browser's history keeps them.
 */
export function hideQuery(location: Location, key: string): void {
  const [path = '', query = ''] = location.path().split('?');
  const rest = query.split('&').filter((pair) => !pair.startsWith(`${key}=`));
  location.replaceState(path, rest.join('&'));
}
