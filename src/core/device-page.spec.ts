/*
 * Checks what a device page still does, and whom it tells, once its user has left. The tests play
 * Ionic's enter and leave events on the page's element while a promise is open, then settle it and
 * look at the result and at the messages collected in `said`. `DevicePage` also stands in for
 * `Visit`, so that whatever asks for either gets the same instance and shares its visits.
 */
import { ElementRef, Injector, runInInjectionContext } from '@angular/core';
import { expect, it, vi } from 'vitest';
import { Refusal } from './failure';
import { Device } from './device';
import { DevicePage } from './device-page';
import { Reading } from './reading';
import { pageProviders } from './testing/page';
import { Visit } from './visit';

function openPage() {
  const said: string[] = [];
  const injector = Injector.create({
    providers: [
      pageProviders(said),
      { provide: DevicePage, useFactory: () => new DevicePage() },
      { provide: Visit, useExisting: DevicePage },
    ],
  });
  const page = injector.get(DevicePage);
  page.heading = () => '停用开关';
  const element: EventTarget = injector.get(ElementRef).nativeElement;
  const enter = () => element.dispatchEvent(new Event('ionViewWillEnter'));
  const leave = () => element.dispatchEvent(new Event('ionViewWillLeave'));
  // The page is entered once here, so each test begins within a visit.
  enter();
  const reading = runInInjectionContext(injector, () => new Reading());
  return { page, reading, said, enter, leave };
}

// The message begins with the device, its zone and the page's heading, because its reader may be
// looking at another page by then. A query that was given up is not mentioned.
it.each([
  ['a refused change', new Refusal('05'), ['一号温室-1区 停用开关: 操作未成功：code=05']],
  ['a query that was given up', 'abort', []],
])('tells who has left of %s', async (_, failure, told) => {
  const { page, said, leave } = openPage();
  const failed = vi.fn();
  const sent = page.send(() => Promise.reject(failure), failed);
  leave();
  expect(await sent).toBeUndefined();
  expect(said).toEqual(told);
  expect(failed).not.toHaveBeenCalled();
});

it('asks nobody who has left, and says that nothing was saved', async () => {
  const { page, said, leave } = openPage();
  // The question could only be answered on the page, so leaving ends the change and the user
  // learns that nothing was stored.
  const changed = page.submit((_, questions) => questions.ask('提示', '覆盖？'));
  leave();
  await changed;
  expect(said).toEqual([expect.stringContaining('没有保存')]);
});

it('reads what is to be edited when all steps of the earlier change have ended', async () => {
  const { page, enter, leave } = openPage();
  let stored = 'old';
  let release!: () => void;
  const answer = new Promise<void>((resolve) => (release = resolve));
  const needs: unknown[] = [];
  void page.submit(async (device: Device) => {
    needs.push(device.isNeeded);
    await answer;
    // One more step after the answer: a read that waited for the answer alone could still see
    // "old".
    await Promise.resolve();
    stored = 'new';
  });
  leave();
  enter();
  const read = page.readToEdit(async () => stored);
  release();
  expect(await read).toBe('new');
  expect(needs).toEqual([true]);
});

it('takes no answer that was asked for by an earlier visit', async () => {
  const { reading, enter, leave } = openPage();
  const taken: string[] = [];
  let answer!: (text: string) => void;
  const late = reading.read(
    () => new Promise<string>((resolve) => (answer = resolve)),
    (text) => taken.push(text),
  );
  leave();
  // The page is shown again when the answer comes, so being visible is not enough: the answer has
  // to belong to the same visit.
  enter();
  answer('old');
  expect(await late).toBe(false);
  expect(taken).toEqual([]);
});
