/**
 * Groups and time slots are saved by name: the place that one of this name takes, and so the one to mark while it
 * is typed. It is that of the opened one while its name stays, of another one with that name, or a new one at the
 * end.
 */
export function placeOf(names: readonly string[], name: string, opened = -1): number {
  const place = names[opened] === name ? opened : names.indexOf(name);
  return place < 0 ? names.length : place;
}
