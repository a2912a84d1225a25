import { unzlibSync, zlibSync } from 'fflate';
import { base64ToBytes, bytesToBase64 } from './base64';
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
