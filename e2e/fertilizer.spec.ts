/*
 * Exercises the main screen of a fertilizer machine: live values, commands, groups, the menu,
 * stored files, sign-in and the recycler. The browser clock is installed before each test, so
 * polling intervals and the double-tap guard are passed by moving time instead of waiting. Tests
 * change the simulated machine's memory, files or faults, move the clock, and then check both the
 * page and the requests received. Many of them hold or fail an answer to show that late or missing
 * replies neither overwrite newer state nor send a command too many.
 */
import type { Page } from '@playwright/test';
import type { Simulator } from '../simulator';
import { acceptUser, answered, expect, test } from './fixture';

/**
 * The machine whose files, faults and commands the tests change, and the one the user is accepted
 * for before each test.
 */
const MACHINE = '20000001';

/**
 * Entries of query are spread last, so they replace the defaults: a test can pass another series
 * or add a parameter such as isDesktop.
 */
function address(query: Record<string, string> = {}): string {
  const device = { series: MACHINE, usercode: 'admin', name: '东区施肥机', type: '0' };
  return `./#/fertilizer?${new URLSearchParams({ ...device, ...query })}`;
}

const screen = (page: Page) => page.locator('#m1');

async function open(page: Page): Promise<void> {
  await page.goto(address());
  // Waits for a live value, so a test starts only after the machine has answered, not merely when
  // the page has loaded.
  await expect(screen(page)).toContainText('EC值 1.52');
}

/** A second group, whose answers can be told from the first one's. */
function addGroup(simulator: Simulator): void {
  // Call it before the page is opened, since files once read are kept by the page. The new group
  // has the id 7 and no switches, so an empty list of switches later marks it as the second one.
  const path = 'config/auto/garden.properties';
  const file = simulator.readFile(MACHINE, path)!.replace('group.size=1', 'group.size=2');
  const group = 'group.2.id=7^group.2.name=西区^group.2.switch.size=0^';
  simulator.writeFile(MACHINE, path, group + file);
}

async function openMenu(page: Page, section: string): Promise<void> {
  await page.getByRole('button', { name: '功能菜单' }).click();
  await page.getByText(section).click();
}

/** Reads a notice and closes it. */
async function notice(page: Page, text: string): Promise<void> {
  const told = page.locator('app-notice');
  await expect(told).toContainText(text);
  // Only one button may be in the notice, as a click on a locator that matches several fails.
  await told.getByRole('button').click();
  // Sooner, the next tap would be a double one.
  await page.clock.runFor(500);
}

test.beforeEach(async ({ page }) => {
  // The clock has to be in place before a test loads the page; timers made earlier would not
  // follow fastForward and runFor.
  await page.clock.install();
  await acceptUser(page, MACHINE);
});

test('a machine is followed live, and its files are read only once', async ({
  page,
  simulator,
}) => {
  await open(page);
  await expect(page.getByRole('heading', { name: '东区施肥机' })).toHaveText('东区施肥机[自动]');
  // Stored in thousandths: 1730 must appear as 1.73 once the next reading is taken.
  simulator.machine().memory.set('2.1', '1730');
  await page.clock.fastForward(15_000);
  await expect(screen(page)).toContainText('1.73');

  // Two faults at once must share one alert, each text closed by its own semicolon.
  simulator.setMachineFaults(MACHINE, { 10: 1, 13: 4 });
  await page.clock.fastForward(5000);
  await expect(page.getByRole('alert')).toHaveText('警告:EC传感器离线;排水失败;');

  simulator.intercept('001', { status: 500 });
  // runFor fires every timer due on the way, so several readings fail in turn; fastForward would
  // fire each due timer at most once.
  await page.clock.runFor(15_000);
  await expect(page.getByRole('img', { name: /^施肥机自\d\d:\d\d起无应答$/ })).toBeVisible();

  // Counts the file reads so far. An unchanged count after the reload proves that the page used
  // its stored copies.
  const read = simulator.received('402').length;
  await page.reload();
  await expect(screen(page)).toContainText('1.73');
  expect(simulator.received('402')).toHaveLength(read);
});

test('a machine of the local network answers at its usual address', async ({ page }) => {
  await page.goto(address({ series: '30000001' }));
  // This address names no series; local=1 alone must lead to the machine's usual host and still
  // bring its values.
  await page.goto('./#/fertilizer?usercode=admin&local=1');
  await page.waitForRequest((asked) => asked.url().startsWith('http://192.168.68.201:'));
  await expect(screen(page)).toContainText('EC值 1.52');
});

test('a command of the screen arrives, and a visitor sends none', async ({ page, simulator }) => {
  await open(page);
  // includeHidden lets the button be found even when it is kept from the accessibility tree, and
  // Enter reaches it without a pointer.
  const lamp = screen(page).getByRole('button', { name: '冲洗', includeHidden: true });
  await lamp.press('Enter');
  await expect(page.getByText('指令[冲洗]发送成功')).toBeVisible();
  expect(simulator.received('462')).toEqual(['462|admin|{{2.5.0}}_1,']);

  simulator.refuseCommands(MACHINE, '设备忙');
  // Sooner, it would be a double tap.
  await page.clock.fastForward(500);
  await lamp.press('Enter');
  await expect(page.getByText('指令[冲洗]发送失败\n设备忙')).toBeVisible();

  // The type of user is read from local storage, so the page must be loaded again before 2 makes
  // this user a visitor.
  await page.evaluate((series) => localStorage.setItem(`usertype_${series}_admin`, '2'), MACHINE);
  await page.reload();
  await expect(screen(page)).toContainText('1.52');
  await lamp.press('Enter');
  await expect(page.getByText('游客没有权限操作')).toBeVisible();
  // The accepted command and the refused one make 2; the visitor's press was stopped in the page
  // and sent nothing.
  expect(simulator.received('462')).toHaveLength(2);
});

test('a group is skipped and its last time changed as shown', async ({ page, simulator }) => {
  await open(page);
  await page.getByRole('button', { name: '0512 08:30:00 东区' }).click();
  const group = page.getByRole('region', { name: '东区' });
  await expect(group).toContainText('基质湿度 35.5 %');
  await expect(group.getByRole('listitem').first()).toHaveText(/总阀\s*开/);

  await group.getByRole('button', { name: '更改上次时间' }).click();
  // Only the hour is chosen. Date, minutes and seconds stay as the form held them, so 09 is sent
  // as 20200512 09:40:00.
  await group.getByLabel('时间 时').selectOption('09');
  await group.getByRole('button', { name: '确定' }).click();
  await notice(page, '成功提交并生效');
  expect(simulator.received('457')).toEqual(['45705admin111720200512 09:40:00']);

  const refusal = simulator.intercept({ code: '458' }, { reply: 'S45801' });
  await group.getByRole('button', { name: '跳过本次' }).click();
  await notice(page, '操作失败');
  refusal();
  const skip = group.getByRole('button', { name: '跳过本次' });
  // Both clicks run within one call in the page, closer together than two separate Playwright
  // clicks could be.
  await skip.evaluate((button: HTMLElement) =>
    [button, button].forEach((tapped) => tapped.click()),
  );
  await notice(page, '命令注册成功');
  // One request was refused earlier, so 2 means that the double tap sent a single one.
  expect(simulator.received('458')).toHaveLength(2);
  await expect(group).toContainText('状态:等待');
});

test('a late answer for one group never shows as that of the next', async ({ page, simulator }) => {
  addGroup(simulator);
  await open(page);
  // Only status queries ending in 11, those of the first group, are held; the second group is
  // answered as usual.
  const release = simulator.hold({ code: '455', message: /11$/ });
  const late = answered(page, '45505admin11');
  await page.getByRole('button', { name: /东区/ }).click();
  await page.getByRole('button', { name: /西区/ }).click();
  const group = page.getByRole('region', { name: '西区' });
  await expect(group).toContainText('状态:等待');
  release();
  // Once the late answer is in, the checks are made again: the state must be unchanged, and no
  // switch of the first group may appear under the second.
  await late;
  await expect(group).toContainText('状态:等待');
  await expect(group.getByRole('listitem')).toHaveCount(0);
});

test('the menu has the rows of the machine, and gives up asking for them', async ({
  page,
  simulator,
}) => {
  // Only requests that name the menu file fail; the rest of the machine answers, so the screen
  // opens normally.
  const silent = simulator.intercept({ message: /menu\.properties/ }, { status: 500 });
  await open(page);
  await openMenu(page, '系统菜单');
  await expect(page.getByText('关闭菜单')).toHaveCount(2);
  // The page asks four times and then stops, yet the menu still opens and can be closed.
  expect(simulator.received('402').filter((one) => one.includes('menu'))).toHaveLength(4);
  silent();

  await page.getByText('刷新', { exact: true }).click();
  await page.getByText('设备菜单').click();
  await page.getByRole('button', { name: '日志' }).click();
  // The page that opens must keep the series in its address, or it would not know which machine's
  // journal to show.
  await expect(page).toHaveURL(/fertilizer\/recycle-jnl\?.*series=20000001/);
});

test('copies that are cleared are read again', async ({ page, simulator }) => {
  await open(page);
  const screens = simulator.readFile(MACHINE, 'config/ui/main.json')!;
  // Written after the page has read its screens, so the new title can appear only if the stored
  // copy is really dropped.
  simulator.writeFile(MACHINE, 'config/ui/main.json', screens.replace('水肥机', '新水肥机'));
  await openMenu(page, '系统菜单');
  await page.getByText('清除缓存').click();
  await page.clock.fastForward(500);
  await expect(page.getByText('新水肥机')).toBeVisible();
});

test('broken screens are told of and not kept', async ({ page, simulator }) => {
  const good = simulator.readFile(MACHINE, 'config/ui/main.json')!;
  const refresh = page.getByRole('button', { name: '刷新' }).first();
  // This text is not valid JSON and fails on parsing. The two lists further down parse well and
  // fail only when they are drawn.
  simulator.writeFile(MACHINE, 'config/ui/main.json', '{"list":[^#$');
  await page.goto(address());
  await expect(page.getByRole('alert')).toContainText('查询命名或界面配置出错:');
  await expect(page.getByRole('status', { name: '界面加载中' })).toBeHidden();
  for (const list of ['[null]', '[{"type":"1","json":{}}]']) {
    simulator.writeFile(MACHINE, 'config/ui/main.json', `{"titlename":"坏","list":${list}}^#$`);
    // The message of the previous round may still be on the page, so the new file must have
    // arrived before the message is looked for.
    const read = answered(page, 'main.json');
    await refresh.click();
    await read;
    await expect(page.getByText('界面绘制失败').first()).toBeVisible();
  }
  // A broken file must not be kept as a stored copy, or this refresh would draw it again instead
  // of the repaired one.
  simulator.writeFile(MACHINE, 'config/ui/main.json', good);
  await refresh.click();
  await expect(screen(page)).toContainText('1.52');
});

test('a password in the address signs in and is gone from there', async ({ page, simulator }) => {
  // Removes the stored sign-in before the page's own scripts run, so the page has to use the
  // password in the address.
  await page.addInitScript((series) => localStorage.removeItem(`${series}_admin`), MACHINE);
  await page.goto(address({ xpwd: '123456', isDesktop: '1' }));
  await expect(screen(page)).toContainText('1.52');
  expect(simulator.received('040', MACHINE)).toEqual(['04005admin06123456']);
  // Only the password leaves the address. isDesktop has to stay, and the button for going back is
  // hidden with it.
  expect(page.url()).not.toContain('xpwd');
  expect(page.url()).toContain('isDesktop=1');
  await expect(page.getByRole('button', { name: '返回' })).toBeHidden();
});

test('the recycler starts only from rest', async ({ page, simulator }) => {
  await open(page);
  const centre = page.getByRole('region', { name: '配方中心' });
  await centre.getByRole('button', { name: '启动' }).click();
  await notice(page, '成功注册命令');
  await expect(centre).toContainText('状态:启动中');
  await centre.getByRole('button', { name: '启动' }).click();
  await expect(page.getByText('请在停止状态操作')).toBeVisible();
  // The second press is turned down in the page because the recycler is already starting, so the
  // count stays at 1.
  expect(simulator.received('444')).toHaveLength(1);
});

test('the recycler stays stopped when its start comes in late', async ({ page, simulator }) => {
  await open(page);
  const centre = page.getByRole('region', { name: '配方中心' });
  // Start and stop share the code 444, so both are held and the order of the requests can be
  // checked.
  const release = simulator.hold('444');
  await centre.getByRole('button', { name: '启动' }).click();
  await expect.poll(() => simulator.received('444')).toHaveLength(1);
  await centre.getByRole('button', { name: '停止' }).click();
  await expect.poll(() => simulator.received('444')).toHaveLength(2);
  release();
  await notice(page, '成功注册命令');
  await expect(centre).toContainText('状态:停止');
  const [start, ...stops] = simulator.received('444');
  // Three requests are expected: the start, the stop, and the same stop once more. The repetition
  // keeps a start that takes effect late from having the last word.
  expect(stops).toEqual([stops[0], stops[0]]);
  expect(stops[0]).not.toBe(start);
});

test('a recycler that was stopped last does not start', async ({ page, simulator }) => {
  await open(page);
  const centre = page.getByRole('region', { name: '配方中心' });
  const release = simulator.hold('444');
  await centre.getByRole('button', { name: '停止' }).click();
  await expect.poll(() => simulator.received('444')).toHaveLength(1);
  // Pressed while the first stop is unanswered. The stop that follows replaces this wish, so no
  // start may ever be sent.
  await centre.getByRole('button', { name: '启动' }).click();
  await centre.getByRole('button', { name: '停止' }).click();
  await expect.poll(() => simulator.received('444')).toHaveLength(2);
  release();
  await notice(page, '成功注册命令');
  await expect(centre.getByRole('button', { name: '启动' })).toBeEnabled();
  await expect(centre.getByRole('button', { name: '停止' })).toBeEnabled();
  const [stop] = simulator.received('444');
  // Two equal requests prove that both were stops; a start among them would differ.
  expect(simulator.received('444')).toEqual([stop, stop]);
});

test('a choice of the form for shallow flows shows', async ({ page }) => {
  await page.goto('#/fertilizer/config/slf-config');
  const direction = page.getByRole('button', { name: '酸碱调节方向' });
  await direction.click();
  const dialog = page.getByRole('alertdialog');
  await dialog.getByText('调碱').click();
  // The choice made in the dialog has to show on the button that opened it.
  await dialog.getByRole('button', { name: '确定' }).click();
  await expect(direction).toContainText('调碱');
});

test('what the machine answers last moves no button', async ({ page, simulator }) => {
  addGroup(simulator);
  // The recycler begins without a notice, so the one set later is new text that could push the
  // buttons down.
  simulator.machine().recycler.notice = '';
  const groups = simulator.hold('456');
  await open(page);
  const centre = page.getByRole('region', { name: '配方中心' });
  const buttons = [
    centre.getByRole('button', { name: '启动' }),
    centre.getByRole('button', { name: '跳过' }),
    screen(page),
  ];
  // Reads the array anew at each call, so a button pushed later is measured too. boundingBox gives
  // null for an element that is not visible, which is why visibility is checked before measuring.
  const places = () => Promise.all(buttons.map((button) => button.boundingBox()));
  await expect(buttons[0]!).toBeVisible();
  const before = await places();

  groups();
  await expect(page.getByRole('button', { name: /西区/ })).toBeVisible();
  expect(await places()).toEqual(before);

  // Five faults and a long notice arrive together, giving the layout the most text it has to take
  // in this test.
  simulator.setMachineFaults(MACHINE, { 10: 1, 11: 1, 12: 1, 13: 4, 14: 1 });
  simulator.machine().recycler.notice = '净水不足，请检查进水阀';
  await page.clock.fastForward(5000);
  await expect(page.getByRole('alert')).toContainText('排水失败');
  await expect(centre).toContainText('净水不足');
  expect(await places()).toEqual(before);

  // Held so that the opened group is first measured empty and then again with its switches filled
  // in.
  const status = simulator.hold('455');
  await page.getByRole('button', { name: /东区/ }).click();
  const group = page.getByRole('region', { name: '东区' });
  buttons.push(group.getByRole('button', { name: '跳过本次' }));
  await expect(buttons[3]!).toBeVisible();
  const opened = await places();
  status();
  await expect(group).toContainText('总阀');
  expect(await places()).toEqual(opened);
});

test('a machine that falls silent shows old values as old, and its recycler is asked before it starts', async ({
  page,
  simulator,
}) => {
  await open(page);
  const old = page.getByText('旧数据', { exact: true });
  const centre = page.getByRole('region', { name: '配方中心' });
  await expect(centre).toContainText('状态:等待');
  // Only the recycler's query fails while the others are answered, so exactly one part may be
  // marked as old.
  const silent = simulator.intercept('416', { status: 500 });
  await page.clock.runFor(15_000);
  await expect(centre.getByText('旧数据')).toBeVisible();
  await expect(old).toHaveCount(1);
  silent();
  // The state changes without the page knowing. The start must ask first, find the recycler busy,
  // and send no 444.
  simulator.machine().recycler.state = '3';
  await centre.getByRole('button', { name: '启动' }).click();
  await notice(page, '请在停止状态操作');
  expect(simulator.received('444')).toEqual([]);
  await expect(centre).toContainText('状态:配液');
  await expect(old).toHaveCount(0);

  simulator.unplug(MACHINE);
  await page.clock.runFor(60_000);
  // Recycler, diagram and drawn screen; the groups are asked less often.
  await expect(old).toHaveCount(3);
  await expect(page.getByRole('img', { name: /^施肥机自\d\d:\d\d起无应答$/ })).toBeVisible();
  simulator.plugIn(MACHINE);
  // Coming back needs no tap: the next readings must clear every mark of old values.
  await page.clock.runFor(15_000);
  await expect(old).toHaveCount(0);
});

test('a machine that was silent when it was opened comes by itself', async ({
  page,
  simulator,
}) => {
  // Unplugged before the first visit, so there are no values or stored files to fall back on.
  simulator.unplug(MACHINE);
  await page.goto(address());
  await expect(page.getByRole('alert')).toContainText('查询命名或界面配置出错:');
  simulator.plugIn(MACHINE);
  // Nothing is tapped or reloaded here; the page must try again by itself and also clear its
  // alert.
  await page.clock.runFor(15_000);
  await expect(screen(page)).toContainText('EC值 1.52');
  await expect(page.getByRole('alert')).toHaveText('');
});

test('a refusal that comes after the page was opened anew is told', async ({ page, simulator }) => {
  // The entry of type 1 has an empty json and cannot be drawn, while the recycler's buttons remain
  // usable beside the failure.
  const list = '[{"type":"2"},{"type":"1","json":{}}]';
  simulator.writeFile(MACHINE, 'config/ui/main.json', `{"titlename":"坏","list":${list}}^#$`);
  await page.goto(address());
  await expect(page.getByText('界面绘制失败').first()).toBeVisible();
  const release = simulator.hold('444', { reply: 'S44401' });
  await page.getByRole('button', { name: '停止' }).click();
  await expect.poll(() => simulator.received('444')).toHaveLength(1);
  // The screens are read again while the stop is still unanswered, so the refusal arrives after
  // the page was set up anew.
  const read = answered(page, 'main.json');
  await page.getByRole('button', { name: '刷新' }).first().click();
  await read;
  release();
  // The notice has to name the machine, since the refusal comes apart from the press that caused
  // it.
  await expect(page.locator('app-notice')).toContainText('东区施肥机');
  await expect(page.locator('app-notice')).toContainText('操作未成功');
});
