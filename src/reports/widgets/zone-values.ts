const GROUPS = 8;
const MEMBERS = 16;
const FIRST_GROUP_KEY = 31;
const KEYS_PER_GROUP = 1 + MEMBERS;

/**
 * A zone's live values under the keys by which embedding pages ask for them. They are no addresses of the
 * controller's memory. Undefined when parts of the text are missing.
 */
export function zoneValues(text: string): ReadonlyMap<string, string> | undefined {
  const [, state, sensors, values, positions] = text.split('^');
  const groups = sensors?.split('#').map((group) => group.split('|')) ?? [];
  if (state === undefined || values === undefined || positions === undefined) return undefined;
  if (groups.length < GROUPS) return undefined;

  const table = new Map<string, string>();
  const add = (items: readonly string[], first: number) =>
    items.forEach((item, i) => table.set(`1.${first + i}`, item));
  add(values.split('#').slice(0, 10), 0);
  add(positions.split('#').slice(0, 10), 10);
  const last = positions.split('#')[10];
  if (last !== undefined) table.set('2.0', last);
  groups.slice(0, GROUPS).forEach(([main = '', , ...members], group) => {
    add([main, ...members.slice(0, MEMBERS)], FIRST_GROUP_KEY + group * KEYS_PER_GROUP);
  });
  return table;
}
