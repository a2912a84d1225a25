import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { pbkdf2 } from '@noble/hashes/pbkdf2.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { randomBytes } from '@noble/hashes/utils.js';
import { utf8Bytes } from '../codec/utf8';
import { base64ToBytes, bytesToBase64 } from '../codec/base64';

const NONCE_BYTES = 24;
/** Enough rounds to slow down guessing, yet few enough for a cheap phone, which derives a key at every sign-in. */
const ROUNDS = 2000;

/** Returns printable text without "^" or "#", so that it passes through device files unchanged. */
export function encrypt(text: string, key: string): string {
  return sealBytes(text, (nonce) => deriveKey(key, nonce));
}

/** Throws when the text was altered or belongs to another key. */
export function decrypt(text: string, key: string): string {
  return openBytes(text, (nonce) => deriveKey(key, nonce));
}

/** As `encrypt`, with a random key from `newKey`: nobody can guess it, so guessing need not be slowed down. */
export function seal(text: string, key: string): string {
  return sealBytes(text, () => base64ToBytes(key));
}

export function open(text: string, key: string): string {
  return openBytes(text, () => base64ToBytes(key));
}

export function newKey(): string {
  return bytesToBase64(randomBytes(32));
}

function sealBytes(text: string, keyFor: (nonce: Uint8Array) => Uint8Array): string {
  const nonce = randomBytes(NONCE_BYTES);
  const sealed = xchacha20poly1305(keyFor(nonce), nonce).encrypt(utf8Bytes(text));
  const whole = new Uint8Array(nonce.length + sealed.length);
  whole.set(nonce);
  whole.set(sealed, nonce.length);
  return bytesToBase64(whole);
}

function openBytes(text: string, keyFor: (nonce: Uint8Array) => Uint8Array): string {
  const whole = base64ToBytes(text);
  const nonce = whole.subarray(0, NONCE_BYTES);
  const plain = xchacha20poly1305(keyFor(nonce), nonce).decrypt(whole.subarray(NONCE_BYTES));
  return new TextDecoder().decode(plain);
}

function deriveKey(key: string, salt: Uint8Array): Uint8Array {
  return pbkdf2(sha256, utf8Bytes(key), salt, { c: ROUNDS, dkLen: 32 });
}
