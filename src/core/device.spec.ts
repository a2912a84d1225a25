import { convertToParamMap } from '@angular/router';
import { DEFAULT_MACHINE_ADDRESS } from '@settings';
import { expect, it } from 'vitest';
import { deviceOf, deviceQueryParams, readDevice } from './device';

it("takes a zone's number only where it leads to no other file", () => {
  const zones = ['1', '../../user/13900000001', '..', '1^x', 'a\\b'];
  expect(zones.map((serial) => deviceOf({ serial }).serial)).toEqual(['1', '', '', '', '']);
});

it('passes on that a local device is a machine, whatever the view of its page is called', () => {
  const opened = readDevice(convertToParamMap({ local: '1', type: '0' }), 'machine');
  const next = readDevice(convertToParamMap(deviceQueryParams(opened)));
  const address = DEFAULT_MACHINE_ADDRESS;
  expect(next).toMatchObject({ kind: 'machine', way: { house: address, machine: address } });
});
