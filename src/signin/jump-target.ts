/**
 * The address that a `jmp` parameter names: its first "|" stands for "?" and every "^" for "&".
 * Undefined unless it begins with one of the app's own routes.
 */
export function jumpTarget(jmp: string, routes: readonly string[]): string | undefined {
  const target = jmp.replace('|', '?').replaceAll('^', '&').replace(/^\/+/, '');
  const [route = ''] = target.split(/[/?#;]/);
  return route !== '' && routes.includes(route) ? `/${target}` : undefined;
}
