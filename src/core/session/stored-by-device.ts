import { signal } from '@angular/core';
import { Peer, deviceKey } from '../device';

/** One value for each device, with a copy in session storage. Templates that read a value follow its changes. */
export class StoredByDevice<T> {
  private readonly held = new Map<string, T>();
  private readonly changes = signal(0);

  constructor(
    private readonly prefix: string,
    private readonly isValid: (value: unknown) => value is T,
    private readonly empty: T,
  ) {}

  get(device: Peer): T {
    this.changes();
    const key = deviceKey(device);
    let value = this.held.get(key);
    if (value === undefined) {
      value = this.readStored(key) ?? this.empty;
      this.held.set(key, value);
    }
    return value;
  }

  set(device: Peer, value: T): void {
    const key = deviceKey(device);
    this.held.set(key, value);
    sessionStorage.setItem(this.prefix + key, JSON.stringify(value));
    this.changes.update((count) => count + 1);
  }

  /** Returns undefined when the key holds something else than such a value, for example from another program. */
  private readStored(key: string): T | undefined {
    try {
      const value: unknown = JSON.parse(sessionStorage.getItem(this.prefix + key) ?? 'null');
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
