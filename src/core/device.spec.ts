import { expect, it } from 'vitest';
import { deviceOf } from './device';

it("takes a zone's number only where it leads to no other file", () => {
  const zones = ['1', '../../user/13900000001', '..', '1^x', 'a\\b'];
  expect(zones.map((serial) => deviceOf({ serial }).serial)).toEqual(['1', '', '', '', '']);
});
