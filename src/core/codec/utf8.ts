const encoder = new TextEncoder();

function bytesOf(code: number): number {
  return code < 0x80 ? 1 : code < 0x800 ? 2 : code < 0x10000 ? 3 : 4;
}

export function utf8Length(text: string): number {
  let bytes = 0;
  for (const character of text) bytes += bytesOf(character.codePointAt(0) ?? 0);
  return bytes;
}

/** Returns as much of the text's beginning as fits into the bytes, without splitting a character. */
export function takeUtf8(text: string, bytes: number): string {
  let left = bytes;
  let end = 0;
  for (const character of text) {
    left -= bytesOf(character.codePointAt(0) ?? 0);
    if (left < 0) break;
    end += character.length;
  }
  return text.slice(0, end);
}

/**
 * Returns the index in the text at which its first `bytes` bytes end, or -1 for a shorter text. A character that
 * lies across the end is included.
 */
export function utf8End(text: string, bytes: number): number {
  let left = bytes;
  let end = 0;
  if (left === 0) return 0;
  for (const character of text) {
    left -= bytesOf(character.codePointAt(0) ?? 0);
    end += character.length;
    if (left <= 0) return end;
  }
  return -1;
}

export function utf8Bytes(text: string): Uint8Array {
  return encoder.encode(text);
}
