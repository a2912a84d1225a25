/** What menus and screens of a device name as the place to go to. */
export type PageTarget =
  | { kind: 'screen'; file: string }
  | { kind: 'route'; path: string }
  /** A form that the device describes, and the file with its values. */
  | { kind: 'form'; configname: string; initname: string };

export function screenOrForm(value: string): PageTarget {
  if (value.endsWith('mjson')) return { kind: 'screen', file: value };
  const initname = value.replace(/\.json$/, '');
  return { kind: 'form', configname: `config/ui/${initname}.json`, initname };
}

/** The same with pages of this app: "fertilizer/history.mu" or "/house-report-menu". */
export function pageTarget(value: string): PageTarget {
  if (value.endsWith('mjson') || value.endsWith('.json')) return screenOrForm(value);
  if (value.endsWith('.mu')) return { kind: 'route', path: value.slice(0, -'.mu'.length) };
  return value.startsWith('/') ? { kind: 'route', path: value } : screenOrForm(value);
}

/** Menu entries may hold a command instead. */
export function isCommand(value: string): boolean {
  return value.startsWith('{{');
}
