/*
 * Runs ManualZone against a simulated controller on fake timers. One zone object stands for the
 * controller's state: queries read it, commands write it when their time is up, and `told` lists
 * what was sent. The tests can therefore compare the messages with the state they leave behind.
 * Each opens the page through its events, lets time pass, taps or stops, and leaves the page at
 * the end.
 */
import { ElementRef, Injector } from '@angular/core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Device, deviceOf } from '@core/device';
import { DevicePage } from '@core/device-page';
import { RelayStates, relayOf, switchStateString } from '@core/outputs/relays';
import { pageProviders } from '@core/testing/page';
import { HouseStatusQueryService } from './house-status-query.service';
import { ManualCommandService } from './manual-command.service';
import { ManualZone } from './manual-zone';

// Noon lies before the evening hour, so the evening repeat stays out of tests that do not move the
// clock.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, 1, 12) }));
afterEach(() => void vi.useRealTimers());

const EVENING = new Date(2024, 4, 1, 18, 0);
/**
 * Gives each opened zone a serial of its own, so that nothing kept for one serial can reach the
 * next test.
 */
let zones = 0;

/** A zone under manual control, and its page. `takeMs` is how long each command takes on its way. */
function openZone(takeMs: number[] = []) {
  const device = deviceOf({ series: '10000001', usercode: 'admin', serial: `${++zones}` });
  const zone = { control_type: '1', switcher_status: '1000000000000000' };
  const told: string[] = [];
  const status = {
    query: async () => {
      const water_status = '0'.repeat(16);
      // Copied before the wait: a command that finishes within these 10 ms is missing from the
      // answer, as with a real reply that is already on its way.
      const array = [{ ...zone, water_status, serial: device.serial, onebyte0: '0' }];
      await new Promise((answer) => setTimeout(answer, 10));
      return { array };
    },
  };
  const command = {
    execute: async (_: Device, control: string, { switcher }: RelayStates) => {
      const relays = switchStateString(switcher);
      // Noted when sent, not when done, so commands still on their way are listed, too.
      told.push(control === 'run' ? relays : control);
      // Each command takes the next duration; when none is left, the timer fires without a set
      // delay.
      await new Promise((answer) => setTimeout(answer, takeMs.shift()));
      // The command that finishes last decides the state, even if it was sent first.
      Object.assign(zone, { control_type: control === 'run' ? '1' : '0', switcher_status: relays });
    },
  };
  const injector = Injector.create({
    providers: [
      pageProviders([], device),
      { provide: DevicePage, useFactory: () => new DevicePage() },
      { provide: HouseStatusQueryService, useValue: status },
      { provide: ManualCommandService, useValue: command },
      { provide: ManualZone, useFactory: () => new ManualZone() },
    ],
  });
  const page = injector.get(DevicePage);
  const manual = injector.get(ManualZone);
  // The handlers have to be registered before the event below is dispatched, or the opening would
  // go unnoticed.
  page.whenOpened(() => manual.follow());
  page.whenLeft(() => manual.control.leave());
  const element: EventTarget = injector.get(ElementRef).nativeElement;
  element.dispatchEvent(new Event('ionViewWillEnter'));
  return { zone, told, manual, leave: () => element.dispatchEvent(new Event('ionViewWillLeave')) };
}

test('a zone under manual control is told so when its page opens, and again and again in the evening', async () => {
  // This is 17:58, so after the first minute it is still before the evening.
  vi.setSystemTime(EVENING.getTime() - 120_000);
  const { zone, told, manual, leave } = openZone();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(told).toEqual(['1000000000000000']);

  // Reaching 18:00 alone starts no repeat, because the hour is only looked at on a start; the tap
  // below brings one about.
  vi.setSystemTime(EVENING);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(told).toHaveLength(1);
  void manual.tap(relayOf('fan_2'), true);
  await vi.advanceTimersByTimeAsync(11_000);
  // In 11 seconds there is room for the message of the tap and two repeats, five seconds apart.
  expect(told.slice(1)).toEqual(Array(3).fill('1100000000000000'));

  // Once control has ended elsewhere the repeat is over, and it does not resume when control
  // returns: the count stays at 1 + 3.
  zone.control_type = '0';
  await vi.advanceTimersByTimeAsync(60_000);
  zone.control_type = '1';
  await vi.advanceTimersByTimeAsync(60_000);
  expect(told).toHaveLength(4);
  leave();
});

test('what is tapped while the zone is slow goes in one message, and holds against an older one', async () => {
  const { zone, told, manual, leave } = openZone([3000, 2000, 2000]);
  await vi.advanceTimersByTimeAsync(100);
  for (const relay of ['fan_2', 'loop_fan_1'] as const) void manual.tap(relayOf(relay), true);
  await vi.advanceTimersByTimeAsync(10_000);
  // The first relay was on already; the second and the twelfth are the two taps, sent together.
  const tapped = '1100000000010000';
  expect(told).toEqual(['1000000000000000', tapped, tapped]);
  expect(zone.switcher_status).toBe(tapped);
  leave();
});

test('a stop is not undone by what the app tells once more', async () => {
  const { zone, told, manual, leave } = openZone([3000]);
  await vi.advanceTimersByTimeAsync(100);
  void manual.tap(relayOf('fan_2'), true);
  // The query takes 10 ms and the first command 3000 ms, so the stop at 3015 ms comes just behind
  // its end.
  await vi.advanceTimersByTimeAsync(2915);
  expect(told).toHaveLength(2);
  void manual.stop();
  await vi.advanceTimersByTimeAsync(1000);
  // How often the stop is sent is left open, but nothing else may follow it.
  expect(new Set(told.slice(2))).toEqual(new Set(['stop']));
  expect(zone.control_type).toBe('0');
  leave();
});
