/*
 * Keeps a value per series in memory, backed by session storage. `get` looks in memory first, then
 * in storage, and falls back to the given empty value; `set` writes both and then raises a signal
 * that readers depend on.
 */
import { signal } from '@angular/core';

/** One value for each device, with a copy in session storage. Reading it in a template follows changes. */
export class StoredBySeries<T> {
  private readonly held = new Map<string, T>();
  private readonly changes = signal(0);

  constructor(
    private readonly prefix: string,
    private readonly isValid: (value: unknown) => value is T,
    private readonly empty: T,
  ) {}

  get(series: string): T {
    // Read for its effect only: it ties the caller to the counter, so a change for one series
    // notifies readers of all.
    this.changes();
    let value = this.held.get(series);
    if (value === undefined) {
      value = this.readStored(series) ?? this.empty;
      // The empty value is held too, so storage is read once per series. Series without a value
      // share that one object.
      this.held.set(series, value);
    }
    return value;
  }

  set(series: string, value: T): void {
    this.held.set(series, value);
    sessionStorage.setItem(this.prefix + series, JSON.stringify(value));
    this.changes.update((count) => count + 1);
  }

  /** What another hand left under the key counts as absent. */
  private readStored(series: string): T | undefined {
    try {
      // An absent key parses to null, which both guards below reject.
      const value: unknown = JSON.parse(sessionStorage.getItem(this.prefix + series) ?? 'null');
      return this.isValid(value) ? value : undefined;
    } catch {
      return undefined;
    }
  }
}

export function isTextList(value: unknown): value is readonly string[] {
  return Array.isArray(value) && value.every((item) => typeof item === 'string');
}

export function isTextRecord(value: unknown): value is Readonly<Record<string, string>> {
  return (
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.values(value).every((item) => typeof item === 'string')
  );
}
