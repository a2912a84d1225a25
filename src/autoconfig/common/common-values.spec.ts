/*
 * Checks the way from stored text and typed entries to stored numbers, with the defaults and
 * blanks of both editions.
 */
import { expect, it } from 'vitest';
import { filledStore } from '../store/testing/filled-store';
import { commonValuesChange, readCommonValues } from './common-values';

const STORED = ['ascending_threshold', 'descending_threshold', 'min_duration'];

// The default 27 is stored as 270 and 20 seconds as 20000. Typing 0.07 must store 0.7, where a
// plain floating-point product would give 0.7000000000000001.
it.each([
  ['standard', '', {}, ['270', '220', '20000']],
  ['standard', 'ascending_threshold=275^min_duration=1500^', {}, ['275', '220', '1500']],
  ['standard', '', { min_duration: '' }, ['270', '220', '0']],
  ['standard', '', { min_duration: '1^a=2' }, undefined],
  ['pro', '', {}, undefined],
  [
    'pro',
    '{"ascending_threshold":"275"}',
    { descending_threshold: '0.07', min_duration: '0' },
    ['275', '0.7', '0'],
  ],
] as const)('%s: %j with %j typed stores %j', (edition, text, typed, expected) => {
  const store = filledStore(edition, text);
  const change = commonValuesChange({ ...readCommonValues(store, edition), ...typed }, edition);
  if (change) store.edit(change);
  expect(change && STORED.map((key) => store.get(key))).toEqual(expected);
});
