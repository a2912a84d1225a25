/*
 * Seals one site list under a user code, then opens it with the right code, a wrong one and after
 * a change.
 */
import { expect, test } from 'vitest';
import { decrypt, encrypt } from './text-cipher';

test('a user file opens with its user code only, and only unaltered', () => {
  const text = 'abc123#10000001|192.168.68.200|admin|123456|一号温室|0|#';
  const sealed = encrypt(text, '13900000001');
  expect(sealed).toMatch(/^[A-Za-z0-9+/=]+$/);
  expect(encrypt(text, '13900000001')).not.toBe(sealed);
  expect(decrypt(sealed, '13900000001')).toBe(text);
  expect(() => decrypt(sealed, '13900000002')).toThrow();
  // The first character encodes bits of the nonce, which is also the salt of the key.
  const altered = (sealed.startsWith('A') ? 'B' : 'A') + sealed.slice(1);
  expect(() => decrypt(altered, '13900000001')).toThrow();
});
