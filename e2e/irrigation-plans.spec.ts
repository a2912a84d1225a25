/*
 * Drives the group and strategy pages of a watering machine in a browser and compares the result
 * with the property files that a simulated machine holds. A test seeds those files if it needs to,
 * opens a route, works the form by its visible labels, answers the dialogs in the order they
 * appear, and mostly ends by reading a file back. As used here, request 402 reads a file and 403
 * stores one, so an empty list of received 403 means that nothing was written. Interceptions and
 * holds must be in place before the click whose request they are to catch.
 */
import type { Page } from '@playwright/test';
import { answer } from './config-pages';
import { acceptUser, expect, press, test } from './fixture';

const MACHINE = '20000001';
const GARDEN = 'config/auto/garden.properties';
const SCHEMA = 'config/auto/schema.properties';

/** Opens a page of the machine without its own page before. */
async function open(page: Page, route: string, query = ''): Promise<void> {
  // The query is appended as it stands, so a caller's extra part must begin with "&":
  // '&id=2&index=2' gives "…&type=1&id=2&index=2".
  await acceptUser(page, MACHINE);
  await page.goto(
    `#/fertilizer/${route}?series=${MACHINE}&usercode=admin&name=水肥机&type=1${query}`,
  );
}

test('a new group waters by a strategy of two slots, beside all that the machine had', async ({
  page,
  simulator,
}) => {
  // Only the counts are cut out, because they go from 1 to 2. The rest of each file must come back
  // later as one unbroken run, which proves that the old entries kept their text and order.
  const before = {
    garden: simulator.readFile(MACHINE, GARDEN)!.replace('group.size=1', ''),
    schema: simulator.readFile(MACHINE, SCHEMA)!.replace('schema.size=1', ''),
  };
  await open(page, 'water-group-manage');
  await expect(page.getByRole('button', { name: '1 东区' })).toBeVisible();
  // Valve 东1 already belongs to group 1, so a new group is not offered it. A count of 0 would also
  // hold on a page that has not loaded, hence the wait for the group's button just before.
  await expect(page.getByRole('checkbox', { name: '东1' })).toHaveCount(0);
  await page.getByLabel('名称').fill('西区');
  await page.getByRole('checkbox', { name: '西1' }).check();
  await page.getByRole('checkbox', { name: '*总阀' }).check();
  await press(page, '保存');
  await answer(page, '更新成功');
  await expect(page.getByRole('button', { name: '2 西区' })).toBeVisible();
  const garden = simulator.readFile(MACHINE, GARDEN)!;
  expect(garden).toContain(before.garden);
  expect(garden).toContain('group.2.id=2^');
  // Both keys stand in one string, so this also checks that index follows board directly. The
  // ticked 西1 is stored by its place, board 2 and index 5, not by its name.
  expect(garden).toContain('group.2.switch.1.board=2^group.2.switch.1.index=5^');

  // The machine has one strategy, so id 2 opens a form for one that does not exist yet.
  await open(page, 'water-schema-config-view', '&id=2&index=2');
  await page.getByLabel('策略名称').fill('午灌');
  await press(page, '每天');
  // The later hour is entered first, so that the sorted list expected below cannot come from the
  // order of typing.
  for (const hour of ['14', '9']) {
    await press(page, '添加');
    await page.getByLabel('开始时间： 时').fill(hour);
    // setChecked(true) leaves a ticked box alone, so the loop works whether or not the second slot
    // starts with the ticks of the first.
    await page.getByRole('checkbox', { name: '按时间浇' }).setChecked(true);
    await page.getByLabel('按时间浇 秒').fill('2.5');
    await page.getByRole('checkbox', { name: '每次都浇水' }).setChecked(true);
    await press(page, '保存');
  }
  // ':00:00' matches as a part of the name and so finds every slot on a full hour; the array then
  // fixes their number and order. The typed 9 is shown as 09.
  await expect(page.getByRole('button', { name: ':00:00' })).toHaveText(['09:00:00', '14:00:00']);
  await press(page, '生效');
  // The strategy does not contain the group yet, and the page asks about that. Cancelling leads
  // back to the form, where the group can still be added.
  await answer(page, '当前分组不在当前策略组内部', '取消');
  await page.getByRole('checkbox', { name: '西区' }).check();
  // The picker for strategies has a button 选择 too, so the click is limited to the section for
  // groups.
  const picker = page.locator('section').filter({ hasText: '请选择轮灌组' });
  await picker.getByRole('button', { name: '选择' }).click();
  await press(page, '生效');
  await answer(page, '成功提交并生效');
  const schema = simulator.readFile(MACHINE, SCHEMA)!;
  expect(schema).toContain(before.schema);
  // 每天 becomes seven ones, one for each day, and the 2.5 typed seconds become 2500 milliseconds.
  // The parts are looked for one by one, so their order in the file is left open.
  for (const item of [
    'schema.size=2^',
    'schema.2.bytime.week=1111111^',
    'schema.2.bytime.series.size=2^',
    'schema.2.bytime.series.1.start_time=09:00:00^',
    'schema.2.bytime.series.2.irri_mseconds=2500^',
    'schema.2.groups.1.id=2',
  ]) {
    expect(schema).toContain(item);
  }
});

test('a new machine gets its first group', async ({ page, simulator }) => {
  simulator.makeNew(MACHINE);
  await open(page, '');
  await expect(page.getByRole('alert')).toContainText('设备上还没有这个界面');
  await press(page, '功能菜单');
  await press(page, '系统菜单');
  await press(page, '分组');
  await page.getByLabel('名称').fill('东区');
  // An output without a name is labelled by its place: 1_4 is stored as board 1, index 4, as the
  // pattern at the end of this test expects. Its ^ has no m flag, so the count must open the file.
  await page.getByRole('checkbox', { name: '未定义 1_4' }).check();
  await press(page, '保存');
  await answer(page, '更新成功');
  await expect(page.getByRole('button', { name: '1 东区' })).toBeVisible();
  expect(simulator.readFile(MACHINE, GARDEN)).toMatch(
    /^group\.size=1\^group\.1\..*switch\.1\.board=1\^group\.1\.switch\.1\.index=4/,
  );
});

test('a deleted strategy waters no more, also when it was open and the only one', async ({
  page,
  simulator,
}) => {
  await open(page, 'water-schema-config-view', '&id=1&index=1');
  // A filled name shows that the strategy has been loaded; deleting before that would not test the
  // case of an open one.
  await expect(page.getByLabel('策略名称')).not.toHaveValue('');
  await press(page, '选择');
  const list = page.locator('section').filter({ hasText: '序号' });
  await list.getByRole('button').first().click();
  await list.getByRole('button', { name: '删除' }).click();
  await answer(page, '您确定要删除策略');
  await expect(page.getByLabel('策略名称')).toHaveValue('');
  // The form is blank now. Storing must write the empty list and must not turn the blank form into
  // a strategy of its own.
  await press(page, '生效');
  await answer(page, '成功提交并生效');
  const schema = simulator.readFile(MACHINE, SCHEMA)!;
  expect(schema).toContain('schema.size=0');
  expect(schema).not.toContain('schema.1.');
});

test('a group that a strategy waters stays, and a refused one stays in the form', async ({
  page,
  simulator,
}) => {
  await open(page, 'water-group-manage');
  await page.getByRole('button', { name: '1 东区' }).click();
  // The second click must not start a second deletion: one question and then one refusal are
  // expected.
  await page.getByRole('button', { name: '删除', exact: true }).dblclick();
  await answer(page, '是否删除第[1]组');
  await answer(page, '分组[1]已绑定策略，请取消绑定后再删除该分组');
  expect(simulator.received('403')).toEqual([]);

  // The refusal lasts until heal() is called, so the same press on 保存 fails first and succeeds
  // later without any retyping.
  const heal = simulator.intercept('403', { reply: 'S40301000000' });
  await page.getByLabel('名称').fill('北区');
  await press(page, '保存');
  await answer(page, '更新失败');
  await expect(page.getByLabel('名称')).toHaveValue('北区');
  heal();
  await press(page, '保存');
  await answer(page, '更新成功');
  // Group 1 was opened before its name was overtyped, yet 北区 becomes group 2: a name that no group
  // bears makes a new group and does not rename the open one.
  await expect(page.getByRole('button', { name: '2 北区' })).toBeVisible();
});

test("a colleague's group stays, with its id, and what both have changed is asked about", async ({
  page,
  simulator,
}) => {
  await open(page, 'water-group-manage');
  await page.getByRole('button', { name: '1 东区' }).click();
  // The dot stops only at a line end, so this takes everything from the first group.1. key onward.
  // That equals one group only while the file holds just one.
  const [first = ''] = /group\.1\..*/.exec(simulator.readFile(MACHINE, GARDEN)!)!;
  // replace with a string changes the first hit only. After the prefixes are swapped that is
  // 'group.2.id=1', which becomes 'group.2.id=2'.
  const second = first.replaceAll('group.1.', 'group.2.').replace('id=1', 'id=2');
  const theirs = `group.size=2^${first.replace('co2=0', 'co2=1.9')}^${second.replace('东区', '西区')}`;
  // This is written behind the page's back, after it has read the file. Its copy now lacks group 2
  // and the co2 value of 1.9.
  simulator.writeFile(MACHINE, GARDEN, theirs);

  await page.getByLabel('名称').fill('北区');
  await press(page, '保存');
  await answer(page, '更新成功');
  const merged = simulator.readFile(MACHINE, GARDEN)!;
  // The colleague's text must survive whole with only the count raised from 2 to 3. The new group
  // gets id 3, because 2 has been taken since the page was opened.
  expect(merged).toContain(theirs.replace('size=2', 'size=3'));
  expect(merged).toContain('group.3.id=3^group.3.mother_group=0^group.3.name=北区^');

  await page.getByRole('button', { name: '1 东区' }).click();
  // The open form was filled while co2 was 1.9. Changing it to 0 in the file and unticking a valve
  // in the form makes both sides differ from that common start, which is what brings up the
  // question about the colleague's change.
  simulator.writeFile(MACHINE, GARDEN, merged.replace('co2=1.9', 'co2=0'));
  await page.getByRole('checkbox', { name: '东1' }).uncheck();
  await press(page, '保存');
  await answer(page, '[东区]组已存在');
  await answer(page, '他人也修改了', '保存我的修改');
  await answer(page, '更新成功');
  expect(simulator.readFile(MACHINE, GARDEN)).toContain('group.1.switch.size=1^');
});

test('a time slot that is still open is saved with its strategy, or refused with it', async ({
  page,
  simulator,
}) => {
  await open(page, 'water-schema-config-view', '&id=1&index=1');
  await page.getByRole('button', { name: '06:00:00' }).click();
  const seconds = page.getByLabel('按时间浇 秒');
  await expect(seconds).toHaveValue('15');
  await seconds.fill('');
  // The slot itself has not been saved. Storing the strategy has to take the open slot along, so
  // its empty amount must stop the whole write.
  await press(page, '生效');
  await answer(page, '请输入正确的灌溉量');
  expect(simulator.received('403')).toEqual([]);
  await seconds.fill('300');
  // It stays as it is typed, and as not yet stored.
  await press(page, '添加');
  await press(page, '生效');
  await answer(page, '成功提交并生效');
  // 300 typed seconds are 300000 milliseconds in the file.
  expect(simulator.readFile(MACHINE, SCHEMA)).toContain('irri_mseconds=300000^');
});

test('the marked slot is the one that the typed start time replaces', async ({
  page,
  simulator,
}) => {
  await open(page, 'water-schema-config-view', '&id=1&index=1');
  const slot = (time: string) => page.getByRole('button', { name: `${time}:00` });
  const hour = page.getByLabel('开始时间： 时');
  const marked = page.locator('app-rule-list [aria-pressed=true]');
  await slot('06:00').click();
  // No slot starts at 09:00 yet, so the mark goes and saving adds a slot; 06:00 stays, as the list
  // further down shows.
  await hour.fill('9');
  await expect(marked).toHaveCount(0);
  await press(page, '保存');
  await expect(slot('09:00')).toBeVisible();

  await slot('06:00').click();
  await page.getByLabel('按时间浇 秒').fill('300');
  // Now 09:00 exists, so the mark jumps there from 06:00. Saving puts the 300 seconds into 09:00,
  // and there are still two slots, not three.
  await hour.fill('9');
  await expect(marked).toHaveText('09:00:00');
  await press(page, '保存');
  await expect(page.getByRole('button', { name: ':00:00' })).toHaveText(['06:00:00', '09:00:00']);
  await slot('06:00').click();
  await press(page, '删除');
  await press(page, '生效');
  await answer(page, '成功提交并生效');
  const schema = simulator.readFile(MACHINE, SCHEMA)!;
  expect(schema).toContain('bytime.series.size=1^');
  // With 06:00 deleted, the remaining slot moves up to number 1 and keeps its 300 seconds.
  expect(schema).toMatch(/series\.1\.start_time=09:00:00\^.*series\.1\.irri_mseconds=300000/);
});

test('the marked group is the one that the typed name replaces, and that a question names', async ({
  page,
  simulator,
}) => {
  const [group = ''] = /group\.1\..*/.exec(simulator.readFile(MACHINE, GARDEN)!)!;
  const second = group.replaceAll('group.1.', 'group.2.').replace('id=1', 'id=2');
  const groups = `group.size=2^${group}^${second.replace('东区', '西区')}`;
  simulator.writeFile(MACHINE, GARDEN, groups);
  await open(page, 'water-group-manage');
  const name = page.getByRole('textbox', { name: '名称： *' });
  const marked = page.locator('app-rule-list [aria-pressed=true]');
  await press(page, '1 东区');
  // A name that fits no group leaves nothing marked, so deletion has no target and must not fall
  // back on the group clicked before.
  await name.fill('北区');
  await expect(marked).toHaveCount(0);
  await press(page, '删除');
  await answer(page, '请选择要删除的设备组');
  await name.fill('西区');
  await expect(marked).toHaveText('2西区');
  await press(page, '删除');
  await answer(page, '是否删除第[2]组 2 西区');
  await answer(page, '删除成功');
  await expect(page.getByRole('button', { name: '2 西区' })).toBeHidden();
  expect(simulator.readFile(MACHINE, GARDEN)).toMatch(/^group\.size=1\^.*name=东区/);
});

test('what was begun for one strategy does not join the next', async ({ page, simulator }) => {
  const file = simulator.readFile(MACHINE, SCHEMA)!.replace('schema.size=1', 'schema.size=2');
  // This strategy has neither slots nor groups, so anything of that kind found in it later must
  // have leaked over from strategy 1.
  const second = 'schema.2.id=2^schema.2.name=晚灌^schema.2.bytime.week=1111111^';
  simulator.writeFile(MACHINE, SCHEMA, second + file);
  await open(page, 'water-schema-config-view', '&id=1&index=1');
  await page.getByRole('button', { name: '06:00:00' }).click();
  // The change to the slot is left unsaved on purpose before the other strategy is opened.
  await page.getByLabel('按时间浇 秒').fill('300');

  const list = page.locator('section').filter({ hasText: '序号' });
  await press(page, '选择');
  await list.getByRole('button', { name: '2 晚灌' }).click();
  await list.getByRole('button', { name: '选择' }).click();
  await press(page, '生效');
  await answer(page, '当前分组不在当前策略组内部');
  await answer(page, '至少需要配置1个时间段');
  // The seeded text has no such key, so finding it proves that strategy 2 was written, and the 0
  // proves that the slot begun in strategy 1 did not come along.
  expect(simulator.readFile(MACHINE, SCHEMA)).toContain('schema.2.bytime.series.size=0^');

  await press(page, '选择');
  await list.getByRole('button', { name: '1 ' }).click();
  await list.getByRole('button', { name: '选择' }).click();
  await press(page, '选择');
  await list.getByRole('button', { name: '1 ' }).click();
  await list.getByRole('button', { name: '删除' }).click();
  await answer(page, '您确定要删除策略');
  await press(page, '修改');
  await expect(page.getByRole('checkbox', { name: '东区' })).not.toBeChecked();
});

test('a group is saved though its page is left at once', async ({ page, simulator }) => {
  await open(page, 'water-group-manage');
  await expect(page.getByRole('button', { name: '1 东区' })).toBeVisible();
  await page.getByLabel('名称').fill('西区');
  // The placeholder lets the type checker accept the later call. A promise runs its executor at
  // once, so the real resolver is in place before leave() is used.
  let leave = () => undefined as void;
  const left = new Promise<void>((resolve) => (leave = resolve));
  const reply = (_: string, next: () => Promise<string>) => left.then(next);
  // Set only after the page has shown its groups, so it catches the reading that saving makes and
  // not the first one. That reading is answered once the page has been left.
  simulator.intercept({ code: '402', message: /garden\.prop/ }, { reply });
  await press(page, '保存');
  await press(page, '返回 / Back');
  await expect(page.getByLabel('名称')).toHaveCount(0);
  leave();
  // The page that would report success is gone, so the file is polled until the late write
  // arrives.
  await expect.poll(() => simulator.readFile(MACHINE, GARDEN)).toContain('group.2.name=西区^');
  await expect(page.getByText('刚才输入的内容没有保存')).toHaveCount(0);
});

test('a group is deleted though its page is left at once, unless a strategy waters it', async ({
  page,
  simulator,
}) => {
  const deleteAndLeave = async () => {
    await open(page, 'water-group-manage');
    await press(page, '1 东区');
    // Deleting looks into the strategies first. Holding that reading keeps the decision open until
    // the page has been left.
    const release = simulator.hold({ code: '402', message: /schema\.prop/ });
    await press(page, '删除');
    await answer(page, '是否删除第[1]组');
    await press(page, '返回 / Back');
    release();
  };
  await deleteAndLeave();
  await expect(page.getByText(/操作未成功：.*策略/)).toBeVisible();
  expect(simulator.received('403')).toEqual([]);
  // Without strategies nothing binds the group any more, so the same steps now end in a deletion.
  simulator.writeFile(MACHINE, SCHEMA, 'schema.size=0');
  await deleteAndLeave();
  await expect.poll(() => simulator.readFile(MACHINE, GARDEN)).toBe('group.size=0');
});

test('what is opened or typed while the machine takes a file stays', async ({
  page,
  simulator,
}) => {
  const file = simulator.readFile(MACHINE, SCHEMA)!.replace('schema.size=1', 'schema.size=2');
  const second = 'schema.2.id=2^schema.2.name=晚灌^schema.2.bytime.week=1111111^';
  simulator.writeFile(MACHINE, SCHEMA, second + file);
  await open(page, 'water-schema-config-view', '&id=1&index=1');
  // Only the first write is held, which leaves strategy 1 on its way while strategy 2 is opened.
  const takeStrategy = simulator.hold('403', { times: 1 });
  await press(page, '每天');
  await page.getByRole('checkbox', { name: '周日' }).uncheck();
  await press(page, '生效');
  const list = page.locator('section').filter({ hasText: '序号' });
  await press(page, '选择');
  await list.getByRole('button', { name: '2 晚灌' }).click();
  await list.getByRole('button', { name: '选择' }).click();
  await expect(page.getByText('刚才输入的内容没有保存')).toBeHidden();
  takeStrategy();
  await answer(page, '成功提交并生效');
  // The late success belongs to strategy 1 and must not bring its content back into the form.
  await expect(page.getByLabel('策略名称')).toHaveValue('晚灌');

  await open(page, 'water-group-manage');
  await expect(page.getByRole('button', { name: '1 东区' })).toBeVisible();
  const name = page.getByRole('textbox', { name: '名称： *' });
  await name.fill('西区');
  const takeGroup = simulator.hold('403');
  await press(page, '保存');
  await name.fill('北区');
  takeGroup();
  await answer(page, '更新成功');
  await expect(page.getByRole('button', { name: '2 西区' })).toBeVisible();
  // 西区 was sent, 北区 was typed while waiting. The answer adds the first to the list and must leave
  // the second in the field.
  await expect(name).toHaveValue('北区');
});

for (const [fault, reply] of [
  ['refused', 'S40201000000'],
  ['cut', 'S40200000483group.size=1^group.1.id=1'],
] as const) {
  test(`groups are not written over when their reading was ${fault}`, async ({
    page,
    simulator,
  }) => {
    // Set before the page opens, so that its very first reading fails.
    const heal = simulator.intercept({ code: '402', message: /garden\.prop/ }, { reply });
    await open(page, 'water-group-manage');
    await page.getByLabel('名称').fill('北区');
    await press(page, '保存');
    await answer(page, '更新失败');
    // The page does not know the full list here; writing what it has would wipe out the machine's
    // groups.
    expect(simulator.received('403')).toEqual([]);
    heal();
    await press(page, '重新读取');
    await expect(page.getByRole('button', { name: '1 东区' })).toBeVisible();
    await expect(page.getByLabel('名称')).toHaveValue('北区');
  });
}
