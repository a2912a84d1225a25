import { Params } from '@angular/router';

/** A place to which a device's menus and screens can lead. */
export type PageTarget =
  | { kind: 'screen'; file: string }
  | { kind: 'route'; path: string; query?: Params }
  /** A form that the device describes, and the file with its values. */
  | { kind: 'form'; configname: string; initname: string };

export function screenOrForm(value: string): PageTarget {
  if (value.endsWith('mjson')) return { kind: 'screen', file: value };
  const initname = value.replace(/\.json$/, '');
  return { kind: 'form', configname: `config/ui/${initname}.json`, initname };
}

/**
 * As `screenOrForm`, but the value may also name a page of this app: "fertilizer/history.mu" or
 * "/house-report-menu".
 */
export function pageTarget(value: string): PageTarget {
  if (value.endsWith('mjson') || value.endsWith('.json')) return screenOrForm(value);
  if (value.endsWith('.mu')) return { kind: 'route', path: value.slice(0, -'.mu'.length) };
  return value.startsWith('/') ? routeTarget(value) : screenOrForm(value);
}

/**
 * Reads a value such as "/route?a=1#b=2", which some editors percent-encode. "#" stands between the parameters,
 * in place of "&".
 */
function routeTarget(value: string): PageTarget {
  const [path = '', items] = decoded(value).split('?');
  if (items === undefined) return { kind: 'route', path: value };
  const pairs = items.split('#').map((item) => item.split('='));
  const query = Object.fromEntries(pairs.filter(([, text]) => text !== undefined));
  return { kind: 'route', path, query };
}

function decoded(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
}

/** Returns the page to open. `screens` is the route that shows the device's own screens. */
export function destination(target: PageTarget, screens: string): { route: string; query: Params } {
  switch (target.kind) {
    case 'screen':
      return { route: screens, query: { json: target.file } };
    case 'route':
      return { route: target.path, query: target.query ?? {} };
    case 'form': {
      const { configname, initname } = target;
      return { route: 'system-config', query: { configname, initname } };
    }
  }
}

/** True for a menu entry that holds a command instead of a place to go to. */
export function isCommand(value: string): boolean {
  return value.startsWith('{{');
}
