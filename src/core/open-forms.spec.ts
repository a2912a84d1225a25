/*
 * Exercises the dropping, storing and saving of typed entries on a real `DevicePage`, with toasts
 * collected in `said`. The form `rule` holds `inner`, in which `curtain` is registered with a
 * button that records into `stored`. A change in either form thus makes `rule` count as changed,
 * and reverting `rule` reverts both.
 */
import { Injector, runInInjectionContext } from '@angular/core';
import { beforeEach, expect, test } from 'vitest';
import { DevicePage } from './device-page';
import { EntryForm, OpenForms } from './open-forms';
import { pageProviders } from './testing/page';
import { Visit } from './visit';

const DROPPED = '刚才输入的内容没有保存，已放弃';
const NEW = { start: '', lux: '', curtain: '' };
const MORNING = { start: '06:00', lux: '500', curtain: '3' };
const NOON = { start: '12:00', lux: '900', curtain: '4' };

let said: string[];
let page: DevicePage;
let rule: EntryForm<typeof NEW>;
let curtain: EntryForm<{ percent: string }>;
/** What the button of the curtain has stored. */
let stored: string[];
let inner: OpenForms;

beforeEach(() => {
  said = [];
  stored = [];
  const provider = { provide: DevicePage, useFactory: () => new DevicePage() };
  // Both tokens give the same object, so `page.open()` also affects the visit that `whileSaving`
  // asks whether it is still current.
  const visit = { provide: Visit, useExisting: DevicePage };
  const injector = Injector.create({ providers: [...pageProviders(said), provider, visit] });
  page = injector.get(DevicePage);
  runInInjectionContext(injector, () => {
    inner = new OpenForms();
    rule = new EntryForm(() => NEW, { inner, choices: ['start', 'curtain'] });
    curtain = new EntryForm(() => ({ percent: '' }));
    inner.add({
      isChanged: () => curtain.isChanged(),
      revert: () => curtain.revert(),
      store() {
        stored.push(curtain.fields().percent);
        curtain.markSaved();
        return true;
      },
    });
  });
  // Nothing is typed yet, so this opens without a toast and each test starts with an empty `said`.
  rule.open(MORNING);
});

test.each([
  ['the entry', () => rule.change({ lux: '700' })],
  ['a form within it', () => curtain.change({ percent: '50' })],
  ['both', () => (rule.change({ lux: '' }), curtain.change({ percent: '50' }))],
])('what was typed for %s goes when another one is opened, with one toast', (_, type) => {
  type();
  rule.open(NOON);
  expect(said).toEqual([DROPPED]);
  expect(rule.fields()).toEqual(NOON);
  expect(rule.isChanged()).toBe(false);
  // A forgotten form neither stores anything into this one nor holds it up.
  expect(inner.store()).toBe(true);
  expect(stored).toEqual([]);
});

// Typing 500 again restores the opened value, which counts as unchanged. Later both forms need
// saving before `open`: `markSaved` covers the fields of `rule` alone, and a changed `curtain`
// would still bring the toast.
test('nothing is said where nothing is lost', () => {
  rule.change({ lux: '700' });
  rule.change({ lux: '500' });
  rule.open(NOON);
  rule.change({ lux: '700' });
  curtain.change({ percent: '50' });
  inner.store();
  rule.markSaved();
  rule.open(NEW);
  expect(stored).toEqual(['50']);
  expect(said).toEqual([]);
});

// A single touched choice counts as a mistake only while the other fields are empty. In the last
// row the curtain is the one change, but lux already holds 500, so it counts.
test.each([
  [NEW, { start: '08:00' }, false],
  [NEW, { start: '08:00', curtain: '3' }, true],
  [NEW, { lux: '500' }, true],
  [MORNING, { curtain: '4' }, true],
])('%o with %o holds something to store: %s', (entry, typed, isChanged) => {
  rule.open(entry);
  rule.change(typed);
  expect(rule.isChanged()).toBe(isChanged);
});

test('what a device refuses counts as typed again, unless another entry was opened meanwhile', async () => {
  rule.change({ lux: '700' });
  await rule.whileSaving(async () => undefined);
  expect(rule.isChanged()).toBe(true);
  // The fields count as saved during the call, so opening NOON drops nothing. Afterwards `before`
  // is NOON rather than the fields being saved, and the old state is not put back.
  await rule.whileSaving(async () => rule.open(NOON));
  expect([rule.isChanged(), said]).toEqual([false, []]);
  rule.change({ lux: '800' });
  rule.open(MORNING);
  expect(said).toEqual([DROPPED]);
  // Whoever leaves meanwhile hears of a refusal from the page, and of nothing when it is saved.
  page.open();
  rule.change({ lux: '900' });
  await rule.whileSaving(async () => page.open());
  expect(rule.isChanged()).toBe(false);
});
