/*
 * Follows a heating schedule from stored text to typed values and back to text in file order, then
 * checks the warm-up estimate for a fixed tank.
 */
import { expect, test } from 'vitest';
import { readPropertyFile } from '@core/codec/property-file';
import {
  NEW_GROUP,
  heatingFile,
  heatingGroupsOf,
  heatingMinutes,
  isHeatingOn,
  withHeating,
  withHeatingGroup,
} from './heating-file';

test('a heating schedule is read, changed and written in tenths of a degree', () => {
  const file = readPropertyFile(
    'enabled=1^group.size=1^group.1.name=A^group.1.begin_time=08:00:00^' +
      'group.1.end_time=18:00:00^group.1.target_temperature=455^#$',
  );
  const [group] = heatingGroupsOf(file);
  expect(group).toEqual({ name: 'A', begin: '08:00:00', end: '18:00:00', target: '45.5' });
  // Place 1 overwrites the group; without it a second one would be added. The typed -5 is stored
  // as -50.
  const changed = withHeating(withHeatingGroup(file, { ...group!, target: '-5' }, 1), false);
  expect(heatingFile(changed).toText()).toBe(
    'enabled=0^group.size=1^group.1.name=A^group.1.begin_time=08:00:00^' +
      'group.1.end_time=18:00:00^group.1.target_temperature=-50',
  );
});

test('an empty file gets its first group', () => {
  const empty = readPropertyFile('enabled=2');
  // Only `1` counts as on, so 2 reads as off and is written as 0.
  expect(isHeatingOn(empty)).toBe(false);
  expect(heatingFile(withHeatingGroup(empty, { ...NEW_GROUP, target: '45' })).toText()).toBe(
    'enabled=0^group.size=1^group.1.name=^group.1.begin_time=00:00:00^' +
      'group.1.end_time=00:00:00^group.1.target_temperature=450',
  );
});

test.each([
  ['7000', '45', 12.5],
  ['3500', '45', 25],
  ['0', '45', 0],
  ['7000', '20', 0],
])('a tank of %s W needs for %s ℃ %s minutes', (wattage, target, minutes) => {
  // At 7000 W: 4200 × 1000 × 1000 / 20000 × (45 − 20) / 7000 / 60 = 12.5. Zero watts give 0
  // instead of a division by zero.
  const tank = { height: '1000', diameter: '1000', temperature: '200', wattage };
  expect(heatingMinutes(tank, target)).toBe(minutes);
});
