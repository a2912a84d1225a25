/*
 * Checks that addresses are cut to host and port, and that empty, "0" and localhost ones become
 * the mode's default.
 */
import { expect, test } from 'vitest';
import { localAddress } from './server-mode';

test.each([
  ['http://10.0.0.7:4000/request', 'house', '10.0.0.7:4000'],
  ['greenhouse.local', 'house', 'greenhouse.local'],
  ['localhost:8100', 'house', '192.168.68.200'],
  ['0', 'house', '192.168.68.200'],
  ['', 'machine', '192.168.68.201'],
] as const)('the local address "%s" of a %s is %s', (address, mode, host) => {
  expect(localAddress(address, mode)).toBe(host);
});
