/** Reads JSON that this app stored; what another hand left there counts as absent. */
export function readStoredJson<T>(
  storage: Storage,
  key: string,
  isValid: (value: unknown) => value is T,
): T | undefined {
  try {
    // A key that was never set parses as null and still goes through `isValid`, so both checks
    // below refuse null.
    const value: unknown = JSON.parse(storage.getItem(key) ?? 'null');
    return isValid(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

export function isTextList(value: unknown): value is string[] {
  // An empty array passes, as `every` holds where there are no items.
  return Array.isArray(value) && value.every((item) => typeof item === 'string');
}

export function isTextRecord(value: unknown): value is Record<string, string> {
  return (
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.values(value).every((item) => typeof item === 'string')
  );
}
