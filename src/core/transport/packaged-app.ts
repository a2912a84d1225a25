/** A packaged app has no serving host: its cloud messages go to the cloud host by name. */
export function isPackagedApp(
  page: Pick<Location, 'protocol' | 'hostname' | 'port'> = location,
): boolean {
  if ('Capacitor' in globalThis || 'cordova' in globalThis) return true;
  if (['file:', 'app:', 'capacitor:', 'ionic:'].includes(page.protocol.toLowerCase())) return true;
  return page.hostname.toLowerCase() === 'localhost' && page.port === '';
}
