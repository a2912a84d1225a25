import { unzlibSync, zlibSync } from 'fflate';
import { base64ToBytes, bytesToBase64 } from './base64';
import { utf8Bytes } from './utf8';

/** UTF-8, then a zlib stream, then Base64: how large files travel. */
export function toZlibBase64(text: string): string {
  return bytesToBase64(zlibSync(utf8Bytes(text)));
}

export const BAD_ZLIB_HEADER = 'incorrect header check';

/** Throws the text "incorrect header check" for what is no zlib stream, such as a plain reply. */
export function inflateBase64(text: string): Uint8Array {
  const bytes = /^[A-Za-z0-9+/]+=*$/.test(text) ? base64ToBytes(text) : new Uint8Array();
  const [first = 0, second = 0] = bytes;
  if (bytes.length < 2 || (first & 15) !== 8 || (first * 256 + second) % 31 !== 0) {
    throw BAD_ZLIB_HEADER;
  }
  return unzlibSync(bytes);
}
