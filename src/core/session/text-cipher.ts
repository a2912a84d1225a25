import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { pbkdf2 } from '@noble/hashes/pbkdf2.js';
import { randomBytes } from '@noble/hashes/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { base64ToBytes, bytesToBase64 } from '../codec/zlib-base64';
import { utf8Bytes } from '../codec/utf8';

const NONCE_BYTES = 24;
/** Enough to slow guessing, few enough for a cheap phone: this runs at every sign-in. */
const ROUNDS = 2000;

/** Printable text without "^" or "#", so that it passes through device files unchanged. */
export function encrypt(text: string, key: string): string {
  const nonce = randomBytes(NONCE_BYTES);
  const sealed = xchacha20poly1305(deriveKey(key, nonce), nonce).encrypt(utf8Bytes(text));
  const whole = new Uint8Array(nonce.length + sealed.length);
  whole.set(nonce);
  whole.set(sealed, nonce.length);
  return bytesToBase64(whole);
}

/** Throws when the text was altered or belongs to another key. */
export function decrypt(text: string, key: string): string {
  const whole = base64ToBytes(text);
  const nonce = whole.subarray(0, NONCE_BYTES);
  const plain = xchacha20poly1305(deriveKey(key, nonce), nonce).decrypt(whole.subarray(NONCE_BYTES));
  return new TextDecoder().decode(plain);
}

function deriveKey(key: string, salt: Uint8Array): Uint8Array {
  return pbkdf2(sha256, utf8Bytes(key), salt, { c: ROUNDS, dkLen: 32 });
}
