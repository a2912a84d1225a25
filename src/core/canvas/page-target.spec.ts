/*
 * Checks how a value from a menu or screen is sorted into a screen, form or route, including
 * percent-encoded queries and a stray "%" that cannot be decoded.
 */
import { expect, test } from 'vitest';
import { pageTarget, screenOrForm } from './page-target';

/**
 * Expects the name without ".json": "pumps.json" and "pumps" must both give config/ui/pumps.json
 * with initname "pumps".
 */
const form = (name: string) => ({
  kind: 'form',
  configname: `config/ui/${name}.json`,
  initname: name,
});

test.each([
  ['detail.mjson', { kind: 'screen', file: 'detail.mjson' }],
  ['pumps.json', form('pumps')],
  ['pumps', form('pumps')],
  ['fertilizer/history.mu', { kind: 'route', path: 'fertilizer/history' }],
  ['/house-report-menu', { kind: 'route', path: '/house-report-menu' }],
  ['/route%3Fa%3D1%23b%3D2%23c', { kind: 'route', path: '/route', query: { a: '1', b: '2' } }],
  ['/50%', { kind: 'route', path: '/50%' }],
])('a screen that names "%s" leads to %j', (value, target) => {
  expect(pageTarget(value)).toEqual(target);
});

test('menus name no pages of the app', () => {
  expect(screenOrForm('auto-config.mu')).toEqual(form('auto-config.mu'));
});
