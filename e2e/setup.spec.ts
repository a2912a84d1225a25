/*
 * Changes the setup of a device through its pages and checks what reaches the simulator: switch
 * names, disabled relays, the title of the display, forms and alarms. Each test opens a page as an
 * accepted user, edits, submits, and compares the stored files or the received messages with what
 * is expected. Many of them change the stored file between reading and submitting, as another user
 * would, and expect both changes to survive. Others hold or refuse an answer and leave the page,
 * so the disturbance has to be set up before the button is pressed. The functions that the
 * simulator returns end it again.
 */
import type { Page } from '@playwright/test';
import { acceptUser, expect, press, signIn, tap, test, told } from './fixture';
import { agree, button, notice } from './machine-page';

const HOUSE = '10000001';
const MACHINE = '20000001';

/** Opens a page as the menu of the device does. */
async function open(page: Page, route: string, series = HOUSE, more = {}): Promise<void> {
  // A house is addressed by its zone and type 0, any other series by an empty serial and type 1.
  // Values in more are spread last and can replace these.
  const device = series === HOUSE ? { serial: '1', type: '0' } : { serial: '', type: '1' };
  const query = new URLSearchParams({
    series,
    usercode: 'admin',
    name: '示范',
    ...device,
    ...more,
  });
  await acceptUser(page, series);
  await page.goto(`#/${route}?${query}`);
}

/**
 * The files are entries separated by ^ with #$ at the end. A file that does not exist gives an
 * empty list, so that checks fail with a plain message instead of an exception.
 */
const lines = (text: string | undefined) => text?.split('^') ?? [];

test('a new name reaches the controller, the cloud and the other pages', async ({
  page,
  simulator,
}) => {
  const file = () => lines(simulator.readFile(HOUSE, 'config/nameconfig.properties'));
  // The script runs on each page load. It therefore seeds the names only where none are kept, or
  // it would undo on the next load what the page has stored.
  await page.addInitScript((key) => {
    localStorage[key] ??= '10000001^S00^风机1^风机1';
  }, `CFG${HOUSE}`);
  await open(page, 'update-switch-name');
  await page.getByRole('button', { name: '0 风机1 风机1 风机1' }).click();
  // All three characters have a meaning in the file: ^ parts the entries, = the key from its
  // value, and # begins the ending. A name that holds one would break the file.
  await page.getByLabel('开关现名:').fill('东^风机');
  await button(page, '提交').click();
  await expect(page.getByText('名称不能包含 ^ = #')).toBeVisible();
  await page.getByLabel('开关现名:').fill('东风机');

  const heal = simulator.writeIncompletely(HOUSE);
  await button(page, '提交').click();
  await expect(page.getByText('执行异常:05')).toBeVisible();
  // The cloud's copy may be dropped only after the controller has taken the names, so a failed
  // write must leave it alone.
  expect(simulator.cloud.dropped).toEqual([]);
  heal();

  // Somebody else names another one meanwhile.
  simulator.renameOutput(HOUSE, 2, '南风机');
  await button(page, '提交').click();
  await expect(page.getByText('更新完成，请返回上一页确认结果')).toBeVisible();
  expect(file()).toContain('switch.1=东风机');
  // An entry that nobody touched has to come through the save as it was.
  expect(file()).toContain('8.48.4=水帘1');
  await expect.poll(() => simulator.cloud.dropped).toEqual([`${HOUSE}_010_ui_nameconfig`]);

  await button(page, '返回').click();
  await page.waitForURL(/house-detail/);
  const kept = await page.evaluate((key) => localStorage[key] as string, `CFG${HOUSE}`);
  // The local copy holds the other user's 南风机 as well, so it was made from the merged names and
  // not from those the page had first loaded.
  expect(kept).toContain('S00^东风机#南风机#风机3');
  await open(page, 'disable-switcher');
  await expect(page.getByRole('switch', { name: '东风机' })).toBeVisible();
});

for (const [series, site] of [
  [HOUSE, '一号温室-1区'],
  ['10000002', '二号温室-1区'],
] as const) {
  test(`a new controller is named, and then operated: ${site}`, async ({ page, simulator }) => {
    simulator.makeNew(series);
    await signIn(page);
    await tap(page.getByRole('button', { name: site }));
    await press(page, '菜单');
    await press(page, '手动');
    // Without names the page refuses to operate anything and points to the place where they are
    // given.
    await expect(page.getByText('请在温室页面的菜单中打开“设备改名”')).toBeVisible();
    await expect(button(page, '开始')).toBeDisabled();
    await press(page, '返回 / Back');
    await press(page, '菜单');
    await press(page, '设备改名');
    await page.getByRole('button', { name: '1 风机2 风机2 风机2' }).click();
    await page.getByLabel('开关现名:').fill('东风机');
    // Holds the write of the names once, so that the manual page is opened while the change is
    // still on its way.
    const release = simulator.hold('020', { times: 1 });
    await button(page, '提交').click();
    await press(page, '返回');
    await press(page, '菜单');
    await press(page, '手动');
    await expect(page.getByText('刚才的修改还在提交')).toBeVisible();
    release();
    await page.getByRole('switch', { name: '东风机' }).click();
    await button(page, '开始').click();
    // 风机2 is the second output, now called 东风机, so the second character must be 1.
    await expect.poll(() => simulator.zone(series, 1).relayBank).toBe('1100000000000000');
  });
}

test('names that could not be read whole are not written back', async ({ page, simulator }) => {
  // The reply announces 900 characters and carries only a few. Writing back what was read would
  // lose all the names that did not arrive, so submitting stays disabled.
  simulator.intercept(/nameconfig/, { reply: 'S010000900switch.size=32^switch.1=风' });
  await open(page, 'update-switch-name');
  await expect(page.getByText('回复数据不完整')).toBeVisible();
  await expect(button(page, '提交')).toBeDisabled();
});

test('a save goes on when its page is left, and a refusal is told wherever the user is', async ({
  page,
  simulator,
}) => {
  const submitAndLeave = async () => {
    await open(page, 'disable-switcher');
    await page.getByRole('switch', { name: '风机1' }).click();
    // Set only after the switch was clicked, which means the page's own reading is done. What gets
    // held is the second reading that submitting makes before it writes, so the user is gone
    // before the write begins.
    const release = simulator.hold(/^010.*disable_1/);
    await button(page, '提交').click();
    await press(page, '返回');
    release();
  };
  const path = 'config/auto/disable_1.properties';
  const heal = simulator.writeIncompletely(HOUSE);
  await submitAndLeave();
  await expect(page.getByText('示范-1区 停用开关: 操作未成功：code=05')).toBeVisible();
  heal();
  // All 32 relays are put back to 0, so that the click in the second round turns the first one to
  // 1 and gives a 1 followed by 31 zeros.
  simulator.writeFile(HOUSE, path, `${'0'.repeat(32)}#$`);
  await submitAndLeave();
  await expect.poll(() => simulator.readFile(HOUSE, path)).toBe(`${'1'.padEnd(32, '0')}#$`);
});

test('who comes back before the own save has arrived finds it there, and no stranger', async ({
  page,
  simulator,
}) => {
  // The button shows the number, the original name and then the present one, so before tells which
  // state the page must have reached for the click to find it.
  const rename = async (before: string, after: string) => {
    await page.getByRole('button', { name: `0 风机1 ${before}` }).click();
    await page.getByLabel('开关现名:').fill(after);
    await button(page, '提交').click();
  };
  await open(page, 'update-switch-name');
  const release = simulator.hold('020');
  await rename('风机1', '东风机');
  await expect.poll(() => simulator.received('020')).toHaveLength(1);
  await press(page, '返回');
  await open(page, 'update-switch-name');
  await expect(page.getByText('刚才的修改还在提交')).toBeVisible();
  await expect(button(page, '提交')).toBeDisabled();
  release();
  // The click waits until the button bears 东风机, that is, until the first save is in. The page must
  // take that name as its own and not report a change by somebody else.
  await rename('东风机', '西风机');
  await expect(page.getByText('更新完成，请返回上一页确认结果')).toBeVisible();
  const file = lines(simulator.readFile(HOUSE, 'config/nameconfig.properties'));
  expect(file).toContain('switch.1=西风机');
});

test('a refused title is told wherever the user is', async ({ page, simulator }) => {
  await open(page, 'set-led-head');
  await page.getByLabel('标题').fill('一号');
  // The refusal S^01 is held back until the page was left; it is shown with a comma in place of
  // the ^.
  const release = simulator.hold('711', { reply: 'S^01' });
  await button(page, '保存').click();
  await expect.poll(() => simulator.received('711')).toHaveLength(1);
  await press(page, '返回');
  release();
  await expect(page.getByText('操作未成功：S,01')).toBeVisible();
});

test('of two titles the later one stays, though the first one arrives late', async ({
  page,
  simulator,
}) => {
  const save = async (title: string) => {
    await open(page, 'set-led-head');
    await page.getByLabel('标题').fill(title);
    await press(page, '保存');
    await press(page, '返回');
  };
  // Only the first title is held, so the second one is saved while the first is still on its way.
  const release = simulator.hold('711', { times: 1 });
  await save('一号');
  await save('二号');
  release();
  // Waits for both messages first: the title alone could already read 二号 while 一号 was still to
  // come and replace it.
  await expect.poll(() => simulator.received('711')).toHaveLength(2);
  await expect.poll(() => simulator.zone(HOUSE, 1).ledTitle).toBe('二号');
});

test('a relay is taken out of automatic control, once it is known which ones are', async ({
  page,
  simulator,
}) => {
  const heal = simulator.intercept(/disable_1/, { reply: 'error' });
  await open(page, 'disable-switcher');
  await notice(page, '配置查询失败').waitFor();
  await agree(page);
  // Nothing can be submitted while the stored states are unknown, because the whole row is written
  // at once and a guess would change other relays.
  await expect(button(page, '提交')).toBeDisabled();
  heal();
  await button(page, '重新读取').click();
  await expect(page.getByRole('switch', { name: '风机3' })).toBeChecked();

  await page.getByRole('switch', { name: '幕布6退' }).click();
  // Somebody else disables the first one, and leaves the third to automatic control.
  const path = 'config/auto/disable_1.properties';
  // The stored row now begins with 1 and has 0 in the third place, whereas the page still shows
  // the third relay as disabled.
  simulator.writeFile(HOUSE, path, `${'1'.padEnd(32, '0')}#$`);
  // Submitting reads the row again. This reply announces 34 characters, 32 relays and the ending,
  // but carries three, so the save must stop before anything is written.
  simulator.intercept(/^010.*disable_1/, { reply: '^010000034100', times: 1 });
  await button(page, '提交').click();
  await expect(page.getByText('提交失败:回复数据不完整')).toBeVisible();
  expect(simulator.received('020')).toEqual([]);
  await button(page, '提交').click();
  await expect(page.getByText('提交成功')).toBeVisible();
  // The expected row is a 1, thirty zeros and a 1. Only the relay the user touched, the last one,
  // is laid over the stored row; the first keeps the other user's value, and so does the third,
  // although the page showed it differently.
  expect(simulator.readFile(HOUSE, path)).toBe(`${'1'.padEnd(31, '0')}1#$`);
});

test('the title of the LED display is set, and a refusal is told', async ({ page, simulator }) => {
  await open(page, 'set-led-head');
  await page.getByLabel('标题').fill('一号');
  simulator.intercept('711', { reply: 'S^01', times: 1 });
  await button(page, '保存').click();
  await expect(page.getByText('修改错误:S,01')).toBeVisible();
  await button(page, '保存为默认').click();
  await expect(page.getByText('修改成功')).toBeVisible();
  // The refused attempt was sent too, so both are listed. Saving and saving as default differ in
  // the number after the code.
  expect(simulator.received('711')).toEqual(['711#0#1#一号', '711#2#1#一号']);
  expect(simulator.zone(HOUSE, 1).ledTitle).toBe('一号');
});

test('a visitor changes nothing', async ({ page, simulator }) => {
  // Stored before the page loads, so that the page knows the user as a visitor from the start. The
  // press must then end in the notice without any message to the device.
  await page.addInitScript((key) => localStorage.setItem(key, '2'), `usertype_${HOUSE}_admin`);
  await open(page, 'set-led-head');
  await button(page, '恢复默认').click();
  await notice(page, '游客没有权限操作').waitFor();
  expect(simulator.received('711')).toEqual([]);
});

/**
 * The first path is the layout of the form. The second name leads to the values, here
 * config/init/shuipei.properties.
 */
const FORM = { configname: 'config/ui/shuipei.json', initname: 'shuipei' };

test('a form of the device writes its file, and leads back to the device', async ({
  page,
  simulator,
}) => {
  await open(page, 'system-config', MACHINE, FORM);
  await expect(page.getByLabel('EC3')).toHaveValue('1.5');
  await page.getByLabel('EC3').fill('2.1');
  const heal = simulator.refuseFileWrites(MACHINE);
  await button(page, '保存').click();
  await expect(page.getByText('提交失败,code=01,磁盘已满')).toBeVisible();
  heal();
  // Somebody else's value for 0.6 gets into the file between the failed attempt and the next one.
  // It has to be kept, while EC3 is stored in tenths: 2.1 becomes 21.
  simulator.writeFile(MACHINE, 'config/init/shuipei.properties', '0.2=15^0.6=0^^#$');
  await button(page, '保存').click();
  await expect(page.getByText('成功提交')).toBeVisible();
  expect(simulator.readFile(MACHINE, 'config/init/shuipei.properties')).toBe('0.2=21^0.6=0^^#$');
  await button(page, '返回 / Back').click();
  await page.waitForURL(/#\/fertilizer\?/);
});

const DROPPED = '刚才输入的内容没有保存，已放弃';

// Each row gives a title, the device, the page and the way to change something there. The titles
// are literal types, which lets the test use them as keys further down.
for (const [what, series, route, type] of [
  [
    'a name',
    HOUSE,
    'update-switch-name',
    async (page: Page) => {
      await page.getByRole('button', { name: '0 风机1' }).click();
      await page.getByLabel('开关现名:').fill('东风机');
    },
  ],
  [
    'a relay',
    HOUSE,
    'disable-switcher',
    (page: Page) => page.getByRole('switch', { name: '风机1' }).click(),
  ],
  ['a value', MACHINE, 'system-config', (page: Page) => page.getByLabel('EC3').fill('2.1')],
] as const) {
  test(`${what} that was changed and not saved goes with a word, and only then`, async ({
    page,
    simulator,
  }) => {
    await open(page, route, series, FORM);
    await type(page);
    await press(page, '返回 / Back');
    // Nothing was submitted yet, so leaving must tell the user that the input is dropped.
    await told(page, DROPPED);

    // The house pages write with 020 and the form with 415; holding both lets one test serve all
    // three rows.
    const release = simulator.hold(/^(020|415)/);
    await open(page, route, series, FORM);
    await type(page);
    await press(page, series === HOUSE ? '提交' : '保存');
    await press(page, '返回 / Back');
    await open(page, route, series, FORM);
    await expect(page.getByText('刚才的修改还在提交')).toBeVisible();
    // A change that was submitted is pending and not dropped, so this notice may not appear.
    await expect(page.getByText(DROPPED)).toHaveCount(0);
    release();
    await expect(page.getByText('刚才的修改还在提交')).toHaveCount(0);
    // Locators do nothing until they are used, so the two that don't fit the row cost nothing. The
    // last is narrowed to the input, because only that has a value to compare.
    const shown = {
      'a name': page.getByRole('button', { name: '0 风机1 东风机' }),
      'a relay': page.getByRole('switch', { name: '风机1', checked: true }),
      'a value': page.getByLabel('EC3').and(page.locator('input')),
    }[what];
    await expect(shown).toBeVisible();
    if (what === 'a value') await expect(shown).toHaveValue('2.1');
  });
}

test('an address leads to no file outside the folder of forms', async ({ page, simulator }) => {
  // The name climbs out of the folder with two dots. It has to be turned down before any file is
  // asked for, which the empty list of 402 messages shows.
  await open(page, 'system-config', MACHINE, { ...FORM, initname: '../auto/recycler' });
  await expect(page.getByText('取界面配置失败：地址中的文件名不正确')).toBeVisible();
  await expect(button(page, '保存')).toBeDisabled();
  expect(simulator.received('402')).toEqual([]);
});

test('a form may set the memory of the device instead', async ({ page, simulator }) => {
  // The scale turns the input into the number sent: 1.5 times 10 is 15, and the message carries
  // {{0.2}}_15. With this runtype the value goes out as a 462 command and not into a file.
  const base = [{ field: '0.2', disc: 'EC', type: '1', scale: '10' }];
  const form = JSON.stringify({ head: '设置', basename: '水培', runtype: 1, base });
  simulator.writeFile(HOUSE, 'config/ui/ec.json', `${form}^#$`);
  await open(page, 'system-config', HOUSE, { configname: 'config/ui/ec.json', initname: 'ec' });
  await page.getByLabel('EC').fill('1.5');
  await button(page, '保存').click();
  await expect(page.getByText('指令[水培]发送成功')).toBeVisible();
  expect(simulator.received('462')).toEqual(['462|admin|{{0.2}}_15,']);
});

test('alarms are edited here and submitted whole', async ({ page, simulator }) => {
  // The file is JSON followed by ^#$, so the part before the first ^ is what gets parsed.
  const stored = () => JSON.parse(lines(simulator.readFile(MACHINE, 'config/sms.json'))[0]!);
  await open(page, 'sms-config', MACHINE);
  await page.getByText('警报用户设置').click();
  await page.getByRole('button', { name: '13900000001 张三' }).click();
  await page.getByRole('button', { name: '10000001 一号温室-1区 1' }).click();
  await expect(page.getByLabel('最高温度')).toHaveValue('35');
  await page.getByLabel('最高温度').fill('30.5');
  await button(page, '保存').click();
  await expect(page.getByText('修改完成')).toBeVisible();
  // Saving here changes only the page's own copy; the file still holds 35 degrees as 350 until
  // everything is submitted.
  expect(stored().users[0].watch[0].max_temp).toBe('350');
  await page.getByLabel('手机号').fill('');
  await button(page, '提交后台').click();
  await notice(page, '请输入用户手机').waitFor();
  await agree(page);
  // The missing number is noticed before sending, so the device has received nothing.
  expect(simulator.received('415')).toEqual([]);
  await page.getByLabel('手机号').fill('13900000003');

  // Somebody else corrects the same number, and adds a user.
  const [user] = stored().users;
  // The number of the same user is changed on both sides, which is a conflict; the added user is
  // not and must be kept in any case.
  const users = [
    { ...user, mobile: '13900000004' },
    { name: '李四', mobile: '13900000005', watch: [], break: '30' },
  ];
  const theirs = JSON.stringify({ ...stored(), users });
  simulator.writeFile(MACHINE, 'config/sms.json', `${theirs}^#$`);
  await button(page, '提交后台').click();
  await notice(page, '已被他人修改：张三').waitFor();
  // A conflict stops the submission until the user decides, so still nothing was sent.
  expect(simulator.received('415')).toEqual([]);
  await button(page, '保存我的修改').click();
  await notice(page, '提交成功').waitFor();
  await agree(page);
  // Own number and limit win, 30.5 being stored as 305, and the other user's addition stays. The
  // lists must have exactly these two entries, while further fields of each entry are ignored.
  expect(stored()).toMatchObject({
    users: [
      { mobile: '13900000003', watch: [{ max_temp: '305' }] },
      { mobile: '13900000005', watch: [] },
    ],
  });
  await expect(page.getByRole('button', { name: '13900000005 李四' })).toBeVisible();

  simulator.intercept(/^402.*sms/, { reply: 'error', times: 1 });
  await button(page, '刷新后台').click();
  await expect(page.getByText('查询短信配置错误:error')).toBeVisible();
  // After a failed refresh the list stays in sight, but it can't be submitted, as the state of the
  // file is no longer known.
  await expect(button(page, '提交后台')).toBeDisabled();
  await expect(page.getByRole('button', { name: '13900000003 张三' })).toBeVisible();
});

test('a device without alarms begins with none', async ({ page, simulator }) => {
  // A reply without content means that there are no alarms yet. Unlike a failed reading, it leaves
  // submitting possible, and the file is then created with two empty lists.
  simulator.intercept(/^402.*sms/, { reply: 'S40205000000' });
  await open(page, 'sms-config', MACHINE);
  await expect(page.getByText('没有查到数据')).toBeVisible();
  await button(page, '提交后台').click();
  await notice(page, '提交成功').waitFor();
  expect(simulator.readFile(MACHINE, 'config/sms.json')).toBe('{"housedev":[],"users":[]}^#$');
});

test('the messages of a day are listed once a date is chosen', async ({ page, simulator }) => {
  await open(page, 'sms-config/sms-history', MACHINE);
  await button(page, '查询').click();
  await expect(page.locator('app-notice').getByText('请选择日期')).toBeVisible();
  // Without a date the page may not ask the device at all.
  expect(simulator.received('402')).toEqual([]);
  // Opening the date choice is enough: no day is tapped before the next query.
  await button(page, '请选择日期').click();
  await button(page, '查询').click();
  await expect(page.getByRole('heading', { name: '手机号:13900000001' })).toBeVisible();
  await expect(page.getByText('短信:一号温室-1区温度过高')).toBeVisible();
});
