/** Whoever opens a report says by this whether it stands on a wide screen, among the site tiles. */
const KEY = 'isDesktop';

export function isDesktopLayout(): boolean {
  return localStorage.getItem(KEY) === '1';
}

export function setDesktopLayout(isDesktop: boolean): void {
  localStorage.setItem(KEY, isDesktop ? '1' : '0');
}
