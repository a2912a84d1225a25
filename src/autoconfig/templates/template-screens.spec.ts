/*
 * Runs readTemplate on an empty store of each edition and folds the returned text or the thrown
 * error into one string, so a single table covers both acceptance and refusal.
 */
import { expect, it } from 'vitest';
import { emptyStore } from '../store/testing/filled-store';
import { readTemplate } from './template-screens';

const PRO = '{"version":"3","irac":[{"name":"a=b"}]}';

it.each([
  ['standard', 'version=3^size=8^#$', 'version=3^size=8^'],
  ['standard', PRO, '没有本型号'],
  ['standard', 'a=1^', '没有本型号'],
  ['standard', '', '没有本型号'],
  ['pro', PRO, PRO],
  ['pro', '{"a":"1"}', '没有本型号'],
  ['pro', 'version=3^', 'JSON'],
] as const)('a %s controller takes the template %s as: %s', (edition, text, expected) => {
  let outcome: string;
  try {
    outcome = readTemplate(text, emptyStore(edition));
  } catch (failure) {
    outcome = String(failure);
  }
  // Containment, because String() puts the error's name before its message.
  expect(outcome).toContain(expected);
});
