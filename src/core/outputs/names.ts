/** Returns a controller's own name for an output or relay, or its number in the name file where it has none. */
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

/**
 * Returns whether an output must not be switched: nobody can tell what one without a name would move, and a spare
 * one drives nothing.
 */
export function isOutOfUse(
  { nameIndex, maybeSpare }: { readonly nameIndex: number; readonly maybeSpare?: boolean },
  names: readonly string[],
): boolean {
  return !hasName(names, nameIndex) || (!!maybeSpare && isSpareName(names[nameIndex]!));
}
