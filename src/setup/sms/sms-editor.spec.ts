/*
 * Exercises SmsEditor and mergeSmsConfig without rendering a component. Before each test a new
 * injector creates the editor, which is filled from JSON text through readSmsConfig, so the data
 * has the shape of a stored file. Messages are collected in said and compared in their order. The
 * last test needs no editor: it merges three plain configurations.
 */
import { Injector } from '@angular/core';
import { beforeEach, expect, test } from 'vitest';
import { DevicePage } from '@core/device-page';
import { pageProviders } from '@core/testing/page';
import { mergeSmsConfig, readSmsConfig } from './sms-config';
import { SmsEditor } from './sms-editor';

/**
 * The series is a number here and a text in ZONE_2, so comparing has to go by text. The member
 * more is unknown to the app and has to survive an edit.
 */
const ZONE_1 = { sn: 10000001, zone: '1', name: '一号', temp: '1.31', ip: '', more: 7 };
const ZONE_2 = { sn: '10000001', zone: '2', name: '二号' };
/**
 * Belongs to ZONE_2. The stored 255 is 25.5 degrees, and both humidity limits are missing, which
 * reads as empty text.
 */
const WATCH = { dev: '10000001', zone: '2', max_temp: '255', min_temp: '', max_lux: '800' };

let editor: SmsEditor;
let said: string[];

beforeEach(() => {
  said = [];
  // The factories run in an injection context, which the inject() calls in the fields of both
  // classes need.
  const injector = Injector.create({
    providers: [
      ...pageProviders(said),
      { provide: DevicePage, useFactory: () => new DevicePage() },
      { provide: SmsEditor, useFactory: () => new SmsEditor() },
    ],
  });
  editor = injector.get(SmsEditor);
  const user = { name: '张三', mobile: '139', watch: [WATCH], break: 30 };
  editor.replace(
    readSmsConfig(JSON.stringify({ v: 2, users: [user], housedev: [ZONE_1, ZONE_2] })),
  );
});

test('a zone is changed in its place, and another series or zone makes a new one', () => {
  editor.onSelectDeivce(0);
  editor.deviceForm.update((form) => ({ ...form, ip: '192.168.68.200' }));
  editor.onSaveDevice();
  expect(editor.data().housedev).toHaveLength(2);
  // The form holds the series as text, yet the number stays, because saving a zone in its place
  // leaves sn out of the change.
  expect(editor.data().housedev[0]).toMatchObject({ sn: 10000001, ip: '192.168.68.200', more: 7 });

  // The form is still open for place 0, but zone 3 no longer matches that line, so this save
  // appends.
  editor.deviceForm.update((form) => ({ ...form, zone: '3' }));
  editor.onSaveDevice();
  expect(editor.data().housedev.map((device) => device['zone'])).toEqual(['1', '2', '3']);
  expect(editor.data()['v']).toBe(2);
  expect(said).toEqual(['已修改', '已添加本地']);
});

test('what was added last is marked: correcting it adds no other one, and it is the one to delete', () => {
  const zones = () => editor.data().housedev.map(({ zone, name }) => `${zone} ${name}`);
  editor.onSelectDeivce(1);
  editor.deviceForm.update((form) => ({ ...form, zone: '3' }));
  expect(editor.device()).toBeUndefined();
  editor.onSaveDevice();
  // The save before opened the form for the new line at place 2, so a change of the name alone
  // corrects that line instead of adding a fourth.
  editor.deviceForm.update((form) => ({ ...form, name: '三号' }));
  editor.onSaveDevice();
  expect(zones()).toEqual(['1 一号', '2 二号', '3 三号']);
  editor.deleteDevice();
  expect(zones()).toEqual(['1 一号', '2 二号']);

  editor.onselectUser(0);
  editor.onSelectUserDevice(0);
  // Zone 1 takes the place of zone 2 in the form, so the opened line no longer matches and the
  // save appends at place 1.
  editor.onSelectHouseDev('0');
  expect(editor.watch()).toBeUndefined();
  editor.onSaveUserDevices();
  expect([editor.watched().length, editor.watch()]).toEqual([2, 1]);
  editor.deleteWatch();
  expect(editor.watched()).toMatchObject([WATCH]);
});

test("a zone chosen among the devices is no line of a user's list", () => {
  editor.onselectUser(0);
  editor.onSelectDeivce(1);
  // WATCH is about this very zone, but no line of the user was opened. The form has no place, so
  // saving adds a second entry instead of changing the first.
  editor.onSelectHouseDev('1');
  editor.onSaveUserDevices();
  expect(editor.watched()).toMatchObject([WATCH, { name: '二号-2区' }]);
  editor.deleteDevice();
  expect(editor.data().housedev).toHaveLength(1);
  // A user's entries name a zone by series and number, and deleting the zone leaves them alone.
  expect(editor.watched()).toHaveLength(2);
});

test('limits are shown in degrees and stored in tenths; none is 0, and what is no number is refused', () => {
  editor.onselectUser(0);
  editor.onSelectUserDevice(0);
  // ZONE_2 stands at place 1 of housedev; the place is given as text.
  expect(editor.whichHouseDev()).toBe('1');
  expect(editor.watchForm()).toMatchObject({ max_temp: '25.5', min_temp: '', max_lux: '800' });
  editor.watchForm.update((form) => ({ ...form, max_temp: '30.1' }));
  editor.onSaveUserDevices();
  // 30.1 times 10 is stored as 301, while lux has the scale 1 and stays as typed.
  expect(editor.watched()).toMatchObject([{ max_temp: '301', min_temp: '0', max_lux: '800' }]);
  editor.watchForm.update((form) => ({ ...form, max_temp: 'warm' }));
  // The refusal comes before the list is touched, so the earlier 301 remains.
  editor.onSaveUserDevices();
  expect(editor.watched()).toMatchObject([{ max_temp: '301' }]);
  expect(said).toEqual(['修改完成', '请输入有效的数字']);
});

test('a new user needs a name, a phone and a period, and no "^"', () => {
  editor.userForm.set({ name: '李四', mobile: '138', break: '' });
  editor.saveUser();
  editor.userForm.set({ name: '李^四', mobile: '138', break: '30' });
  editor.saveUser();
  editor.userForm.set({ name: '李四', mobile: '138', break: '30' });
  editor.saveUser();
  expect(editor.data().users[1]).toEqual({
    name: '李四',
    mobile: '138',
    watch: [],
    break: '30',
    color: '',
  });
  expect(said).toEqual(['请输入周期', '内容不能包含 ^ 或 #$', '已添加本地']);
  // Correcting the number of somebody just added makes no second user.
  editor.isShowUserSetup.set(true);
  // saveUser does not show the form itself. Were isShowUserSetup still false, saveOpenForms would
  // pass over the typed number.
  editor.userForm.update((form) => ({ ...form, mobile: '137' }));
  expect(editor.saveOpenForms()).toBe(true);
  expect(editor.data().users.map(({ mobile }) => mobile)).toEqual(['139', '137']);
});

test('what stands typed in the open forms is saved, or refused; what was only opened is not', () => {
  editor.onselectUser(0);
  editor.onSelectUserDevice(0);
  const before = editor.data();
  expect(editor.saveOpenForms()).toBe(true);
  // The same object, not merely an equal one: each setter makes a new object, so none may have
  // run.
  expect(editor.data()).toBe(before);
  editor.userForm.update((form) => ({ ...form, mobile: '136' }));
  editor.watchForm.update((form) => ({ ...form, max_temp: '30' }));
  expect(editor.saveOpenForms()).toBe(true);
  // Storing the user writes name, phone and period only, so it cannot undo the limits in the
  // nested list.
  expect(editor.data().users).toMatchObject([{ mobile: '136', watch: [{ max_temp: '300' }] }]);
  editor.watchForm.update((form) => ({ ...form, max_temp: 'warm' }));
  expect(editor.saveOpenForms()).toBe(false);
});

test('what was typed for one user is no part of a new one', () => {
  editor.onselectUser(0);
  editor.onSelectUserDevice(0);
  editor.userForm.update((form) => ({ ...form, mobile: '136' }));
  editor.watchForm.update((form) => ({ ...form, max_temp: '30' }));
  const before = editor.data().users;
  editor.openNewUser();
  expect(said).toEqual(['刚才输入的内容没有保存，已放弃']);
  expect(editor.userForm()).toEqual({ name: '', mobile: '', break: '' });
  expect(editor.saveOpenForms()).toBe(true);
  // Only the mark is gone, which onselectUser had set as color. Neither the phone number 136 nor
  // the limit 30 got through.
  expect(editor.data().users).toEqual([{ ...before[0], color: '' }]);

  editor.userForm.set({ name: '李四', mobile: '138', break: '30' });
  // No user is chosen at this point, so asking for a new one again keeps what is typed.
  editor.openNewUser();
  expect(editor.saveOpenForms()).toBe(true);
  expect(editor.data().users).toMatchObject([{ mobile: '139' }, { mobile: '138', watch: [] }]);
});

test('what two people change is put together, and asked about where it is the same', () => {
  const user = (name: string, mobile: string, color = '') => ({ name, mobile, color });
  const zone = (number: string) => ({ name: '一号', zone: number });
  // Here zone 2 is added, the first phone number changed and the second user merely marked. Over
  // there zone 3, a third user and the member more are added, and the second phone number is
  // changed.
  const [before, mine, theirs] = [
    { housedev: [zone('1')], users: [user('张三', '139'), user('王五', '135')] },
    { housedev: [zone('1'), zone('2')], users: [user('张三', '138'), user('王五', '135', 'x')] },
    {
      housedev: [zone('1'), zone('3')],
      users: [user('张三', '139'), user('王五', '134'), user('李四', '137')],
      more: 1,
    },
  ];
  // The mark counts as no change, so the 134 from the other side is taken without a dispute.
  const { file, disputed } = mergeSmsConfig({ before, mine, theirs }, 'mine');
  expect(file).toEqual({
    housedev: [zone('1'), zone('3'), zone('2')],
    users: [user('张三', '138'), user('王五', '134'), user('李四', '137')],
    more: 1,
  });
  expect(disputed).toEqual([]);
  // Both sides now change the same number, from 139 to 138 here and to 136 there. The second user
  // is missing there and only marked here, so it goes without a dispute.
  const both = { ...before, users: [user('张三', '136')] };
  expect(mergeSmsConfig({ before, mine, theirs: both }, 'theirs')).toMatchObject({
    file: { users: [{ mobile: '136' }] },
    disputed: ['张三'],
  });
});
