import { expect, test } from 'vitest';
import { readPropertyFile } from '@core/codec/property-file';
import {
  NEW_RECIPE,
  recipeFile,
  recipesOf,
  windowOf,
  withRecipe,
  withWindow,
  wrongValues,
} from './recipe-file';

const STORED =
  'group.size=1^group.1.name=A^group.1.ec=2010^group.1.ph=65^group.1.scale1=57^group.1.scale2=100^' +
  'group.1.scale3=100^group.1.scale4=0^group.1.scale5=0^group.1.scale6=0^group.1.scale=20^' +
  'group.1.ph_flag=1^group.1.storage_diameter=1000^group.1.storage_min=0200^' +
  'group.1.storage_max=800^group.1.storage_wanted=600^group.1.mother_step_times=60^' +
  'group.1.step_break_seconds=10^group.1.send_after_addwater=300^group.1.recycle_days=7^' +
  'group.1.min_pluse=1^group.1.ph_pluse=1^group.1.no_check_ec_on_precircle=0^' +
  'group.st_hour=22^group.st_minute=00^group.st_second=00^' +
  'group.end_hour=06^group.end_minute=00^group.end_second=00';

test('a recipe shows its values in their units and goes back as it came', () => {
  const file = readPropertyFile(`${STORED}^^#$`);
  expect(recipesOf(file)).toEqual([
    expect.objectContaining({ name: 'A', ec: '2.01', ph: '6.5', scale1: '0.57', ph_flag: '1' }),
  ]);
  expect(recipeFile(file).toText()).toBe(STORED);
  expect(recipeFile(withRecipe(file, recipesOf(file)[0]!, 1)).toText()).toBe(
    STORED.replace('=0200', '=200'),
  );
});

test('a new recipe stands behind the others and inherits nothing', () => {
  const file = readPropertyFile(`group.2.scale=90^${STORED}^group.3.ec=1^note=x^#$`);
  const text = recipeFile(withRecipe(file, { ...NEW_RECIPE, name: 'B', ec: '0.29' })).toText();
  expect(text).toContain('no_check_ec_on_precircle=0^group.2.name=B^group.2.ec=290^group.2.ph=0^');
  expect(text).toContain('group.2.scale=0^');
  expect(text).toMatch(/^group.size=2\^.*group.end_second=00\^note=x$/);
  expect(text).not.toContain('group.3.');
});

test('a file without times and recipes is completed', () => {
  const empty = readPropertyFile('');
  expect(windowOf(empty, 'st')).toBe('00:00:00');
  expect(recipeFile(withWindow(empty, 'end', '06:05:09')).toText()).toBe(
    'group.size=0^group.st_hour=00^group.st_minute=00^group.st_second=00^' +
      'group.end_hour=06^group.end_minute=05^group.end_second=09',
  );
  expect(recipesOf(readPropertyFile('group.size=1'))).toEqual([
    expect.objectContaining({ name: '', ec: '0', scale: '0' }),
  ]);
});

test('what is no number is found, an empty value is one', () => {
  expect(wrongValues({ ...NEW_RECIPE, ec: '1,5', ph: '6.5' })).toEqual(['ec']);
});
