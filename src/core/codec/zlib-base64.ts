import { unzlibSync, zlibSync } from 'fflate';
import { utf8Bytes } from './utf8';

/** UTF-8, then a zlib stream, then Base64: how large files travel. */
export function toZlibBase64(text: string): string {
  return bytesToBase64(zlibSync(utf8Bytes(text)));
}

export const BAD_ZLIB_HEADER = 'incorrect header check';

/** Throws "incorrect header check" for bytes that are no zlib stream. */
export function inflateBase64(text: string): Uint8Array {
  const bytes = base64ToBytes(text);
  const [first = 0, second = 0] = bytes;
  if (bytes.length < 2 || (first & 15) !== 8 || (first * 256 + second) % 31 !== 0) {
    throw new Error(BAD_ZLIB_HEADER);
  }
  return unzlibSync(bytes);
}

export function bytesToBase64(bytes: Uint8Array): string {
  let binary = '';
  for (let i = 0; i < bytes.length; i += 0x8000) {
    binary += String.fromCharCode(...bytes.subarray(i, i + 0x8000));
  }
  return btoa(binary);
}

export function base64ToBytes(text: string): Uint8Array {
  return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
}
