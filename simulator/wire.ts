/** Thrown for a message that no device could read. The peer answers with an error, and the fault is recorded. */
export class UnreadableMessage extends Error {}

/** Reads a packed message from left to right; the lengths in it count UTF-8 bytes. */
export class PackedReader {
  constructor(private rest: string) {}

  /** Reads exactly `width` characters. */
  fix(width: number): string {
    if (this.rest.length < width) throw new UnreadableMessage(`fewer than ${width} characters`);
    const value = this.rest.slice(0, width);
    this.rest = this.rest.slice(width);
    return value;
  }

  /** Reads a length that has this many digits, then the value of that length. */
  sized(digits: number): string {
    const head = this.fix(digits);
    if (!/^\d+$/.test(head)) throw new UnreadableMessage(`"${head}" is no length`);
    const bytes = Buffer.from(this.rest);
    if (bytes.length < Number(head)) throw new UnreadableMessage(`fewer than ${head} bytes`);
    const value = bytes.subarray(0, Number(head)).toString();
    this.rest = bytes.subarray(Number(head)).toString();
    return value;
  }

  list<T>(size: number, read: () => T): T[] {
    return Array.from({ length: size }, read);
  }

  remaining(): string {
    const rest = this.rest;
    this.rest = '';
    return rest;
  }

  end(): void {
    if (this.rest !== '') throw new UnreadableMessage(`"${this.rest}" left over`);
  }
}

/** Returns the value behind its length in bytes, which is written with this many digits. */
export function sized(digits: number, value: string | number): string {
  const text = String(value);
  const length = String(Buffer.byteLength(text));
  if (length.length > digits) throw new Error(`"${text}" is too long for ${digits} digits`);
  return length.padStart(digits, '0') + text;
}

/** Returns the values in one text, each behind a one-digit length. */
export function short(...values: (string | number)[]): string {
  return values.map((value) => sized(1, value)).join('');
}

/** Joins lines with "^", as device files separate their entries. */
export function caretLines(text: string): string {
  return text.trim().split('\n').join('^');
}

type Properties = Map<string, string>;

export function readProperties(text: string): Properties {
  const entries = text.split('^').flatMap((line): [string, string][] => {
    const [, key, value] = /^([^#=][^=]*)=([^#]*)/.exec(line) ?? [];
    return key === undefined ? [] : [[key.trim(), (value ?? '').trim()]];
  });
  return new Map(entries);
}

export function writeProperties(properties: Properties): string {
  return [...properties].map(([key, value]) => `${key}=${value}^`).join('') + '#$';
}
