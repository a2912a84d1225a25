/** A controller's own name for an output or relay; its number in the name file where it has none. */
export function nameAt(names: readonly string[], index: number): string {
  return names[index]?.trim() || `#${index + 1}`;
}

export function hasName(names: readonly string[], index: number): boolean {
  return !!names[index]?.trim();
}

/** Sites call an output that drives nothing "备用": it must not be switched. */
export function isSpareName(name: string): boolean {
  return name.includes('备用');
}

/** Nobody can tell what an output without a name would switch, and some are spare ones that drive nothing. */
export function isOutOfUse(
  { nameIndex, maybeSpare }: { readonly nameIndex: number; readonly maybeSpare?: boolean },
  names: readonly string[],
): boolean {
  return !hasName(names, nameIndex) || (!!maybeSpare && isSpareName(names[nameIndex]!));
}
