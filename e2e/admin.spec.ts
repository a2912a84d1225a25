/*
 * Drives the pages for site lists, passwords, cloud users, enterprises and device accounts in a
 * browser, and compares what they show with what the simulator holds or has received. A test
 * usually signs in through open, edits by label and button, submits, and then reads the
 * simulator's record or message log. Disturbances are set up before the click that meets them:
 * intercept, answerCut and hold return a function that ends them. Records and enterprises are also
 * changed directly in the simulator, as another user would do, so the moment of that change
 * relative to the page's last read decides what a test proves.
 */
import type { Page } from '@playwright/test';
import { CLOUD_USER } from '../simulator';
import { answer, choose } from './config-pages';
import { acceptUser, expect, press, settled, signIn, test } from './fixture';

/**
 * The same user signs in and owns the record that is compared, so the expected strings follow the
 * simulator's data instead of repeating it.
 */
const { code: USER, password: PASSWORD } = CLOUD_USER;
const FILE = `user/${USER}.properties`;

/**
 * The exact match is needed because names are otherwise matched as substrings: 提交 would also find
 * 提交修改 and 提交用户, and 保存 would find 保存我的修改.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Part of the notice's text is enough. Two notices holding the same text would make toBeVisible
 * fail, since that check wants a single element.
 */
const toast = (page: Page, text: string) => page.locator('app-notice').filter({ hasText: text });

/**
 * The route goes behind the hash and may bring a query of its own, as in manage-houses?CPYH=T.
 */
async function open(page: Page, route: string): Promise<void> {
  await signIn(page);
  await page.goto(`#/${route}`);
}

/**
 * The ?again changes the address before the hash, so the browser loads the application anew and
 * nothing held in memory helps the sign-in. It returns after one of the two start pages is
 * reached; a refused password lets the wait time out, so a return is proof that the cloud took the
 * password.
 */
async function signInWith(page: Page, usercode: string, password: string): Promise<void> {
  await page.goto('?again#/login');
  await page.locator('input[name=username]').fill(usercode);
  await page.locator('input[name=password]').fill(password);
  await page.locator('button[type=submit]').click();
  await page.waitForURL(/#\/(home-page|new-desktop)/);
}

test('an edited site list reaches the cloud with all that the editor does not know', async ({
  page,
  simulator,
}) => {
  // The record is the password followed by fields parted by #. The hole at the start skips the
  // password, which is replaced further down and so must not be taken from here.
  const [, house, second, machine, station, figures] = simulator.readUserRecord(USER)!.split('#');
  await open(page, 'manage-houses');
  await page.getByRole('button', { name: '-二号温室:' }).click();
  // Moves the second site above the first. The expected record therefore has second before
  // renamed.
  await button(page, '向上').click();
  await page.getByRole('button', { name: '-一号温室:' }).click();
  // A # inside a name would split the record into one field too many, so the form has to refuse it
  // before the valid name is tried.
  await page.getByLabel('站点名称').fill('东#温室');
  await button(page, '保存').click();
  await expect(toast(page, '不能包含 # |')).toBeVisible();
  await page.getByLabel('站点名称').fill('东温室');
  await button(page, '保存').click();
  await expect(toast(page, '签到测试成功')).toBeVisible();
  // Saving the form changes the list in the page and nothing else. The write, message 020, waits
  // for 提交.
  expect(simulator.received('020')).toEqual([]);

  await button(page, '查找').click();
  await choose(page, '关联企业', 'E1-示范园');
  // Picking the machine fills the form from the enterprise's device. The expected record still has
  // the machine's field as it was read, so the lookup may neither alter it nor add a second entry.
  await page.getByRole('button', { name: '水肥机[IOT/水肥(标准)]' }).click();
  await expect(page.getByLabel('序列号')).toHaveValue('20000001');

  // Meanwhile the password was changed on another device.
  simulator.writeUserRecord(USER, simulator.readUserRecord(USER)!.replace(PASSWORD, 'new456'));
  // The first submit ends in an incomplete transfer. The second click sends without retyping, so
  // the edits have to survive the failure.
  const heal = simulator.writeIncompletely('');
  await button(page, '提交').click();
  await expect(toast(page, '后台接收到的数据不全')).toBeVisible();
  heal();
  await button(page, '提交').click();
  await expect(toast(page, '后台已修改')).toBeVisible();
  // Just the name differs from the field that was read; the other parts must come back as they
  // were, including those that the form does not show. This local hides the function of the same
  // name that the later tests use.
  const renamed = house!.replace('一号温室', '东温室');
  // The record begins with new456 although this page signed in with the old password. A submit
  // that took the password from memory would undo the change made on the other device.
  const sent = ['new456', second, renamed, machine, station, figures].join('#');
  expect(simulator.readUserRecord(USER)).toBe(sent);
});

/**
 * The bars on both sides tie the match to a whole field: 气象站 is not found inside |楼顶气象站|. The
 * first match is replaced, and a record without the name comes back unchanged.
 */
const renamed = (record: string, from: string, to: string) =>
  record.replace(`|${from}|`, `|${to}|`);

test('what somebody else has done to the site list is not overwritten unasked', async ({
  page,
  simulator,
}) => {
  const before = simulator.readUserRecord(USER)!;
  const password = page.getByRole('textbox', { name: '用户密码:' });
  // The others rename one site that this test leaves alone and one that it edits too, so a later
  // merge has both an undisputed and a disputed entry.
  const theirs = renamed(renamed(before, '气象站', '楼顶气象站'), '一号温室', '北温室');
  await open(page, 'manage-houses');
  await page.getByRole('button', { name: '-一号温室:' }).click();
  await page.getByLabel('站点名称').fill('东温室');
  await password.fill('');
  // The open form is part of what is submitted.
  await button(page, '提交').click();
  await expect(toast(page, '请输入温室密码')).toBeVisible();
  await password.fill('123456');

  simulator.writeUserRecord(USER, theirs);
  // The pattern cuts the reading of the user's file and lets other 010 messages through. A submit
  // reads the record before it writes, so with this answer cut no 020 may go out.
  const heal = simulator.answerCut(/^010.*user/);
  await button(page, '提交').click();
  await expect(toast(page, '后台修改失败')).toBeVisible();
  heal();
  expect(simulator.received('020')).toEqual([]);

  // Edits of an earlier visit began from the same list.
  await page.reload();
  // The edits are still there after the reload and still differ from the cloud's list, so the
  // submit asks. 取消 must settle nothing: the next submit has to ask again.
  await button(page, '提交').click();
  await button(page, '取消').click();
  await button(page, '提交').click();
  await button(page, '采用设备上的，放弃我的修改').click();
  await expect(page.getByRole('button', { name: '-楼顶气象站:' })).toBeVisible();
  // Taking the others' list writes nothing, so the record is still exactly theirs.
  expect(simulator.readUserRecord(USER)).toBe(theirs);

  await page.getByRole('button', { name: '-北温室:' }).click();
  await page.getByLabel('站点名称').fill('西温室');
  // Puts the old record back behind the page's back. Seen from the page, which now starts from 北温室
  // and 楼顶气象站, the others have changed both names again.
  simulator.writeUserRecord(USER, before);
  await button(page, '提交').click();
  // The merge goes name by name. The first site was 北温室, is 一号温室 in the cloud and 西温室 here, so 西温室
  // wins; the station was not edited here, so the cloud's 气象站 stands.
  await button(page, '保存我的修改').click();
  await expect(toast(page, '后台已修改')).toBeVisible();
  // What only the others have changed is theirs.
  expect(simulator.readUserRecord(USER)).toBe(renamed(before, '一号温室', '西温室'));
  await expect(page.getByRole('button', { name: '-气象站:' })).toBeVisible();
});

test('who leaves a site list that was never submitted is told so', async ({ page }) => {
  // It is counted at once: a notice goes by itself.
  const unsent = toast(page, '尚未提交');
  // The counts that follow do not wait or retry, so the page must be gone and the application at
  // rest first. Otherwise a count of zero could merely be too early.
  const leave = async () => {
    await press(page, '返回 / Back');
    await expect(page.locator('app-manage-houses')).toHaveCount(0);
    await settled(page);
  };
  await open(page, 'home-page');
  await page.goto('#/manage-houses');
  await page.getByRole('button', { name: '-一号温室:' }).click();
  // Saves the form without a change. The list equals the cloud's, so leaving must give no notice.
  await press(page, '保存');
  await expect(toast(page, '签到测试成功')).toBeVisible();
  await leave();
  expect(await unsent.count()).toBe(0);

  await page.goto('#/manage-houses');
  await page.getByRole('button', { name: '-一号温室:' }).click();
  await page.getByLabel('站点名称').fill('东温室');
  await press(page, '保存');
  await expect(toast(page, '签到测试成功')).toBeVisible();
  await leave();
  await expect(unsent).toBeVisible();
  // Closes the notice by hand, so that it cannot be counted again at the last leave.
  await unsent.getByRole('button').click();

  await page.goto('#/manage-houses');
  // Nothing is typed on this visit. The rename from the visit before is still kept, and submitting
  // it is what silences the notice.
  await press(page, '提交');
  await expect(toast(page, '后台已修改')).toBeVisible();
  await leave();
  expect(await unsent.count()).toBe(0);
});

test('what was given up with the form is no loss, and is there for the next time', async ({
  page,
}) => {
  await open(page, 'version');
  await choose(page, '关联企业', 'E1-示范园');
  await press(page, '查询');
  await press(page, '添加设备');
  await page.getByLabel('设备名称').fill('三号温室');
  // The typed name is given up knowingly here, and so is the enterprise's new name below. Leaving
  // the page must not report either of them as discarded.
  await press(page, '取消');
  await press(page, '修改企业');
  await page.getByLabel('企业名称').fill('北园');
  await press(page, '取消');
  await press(page, '返回 / Back');
  await expect(page.locator('app-version')).toHaveCount(0);
  await settled(page);
  // At once: a notice goes by itself.
  expect(await toast(page, '已放弃').count()).toBe(0);

  await page.goto('#/version');
  await choose(page, '关联企业', 'E1-示范园');
  await press(page, '查询');
  await press(page, '添加设备');
  await page.getByLabel('设备名称').fill('三号温室');
  await press(page, '取消');
  // Cancelling closes the form but keeps its text, so the name is back on reopening. No device
  // type was chosen, and the submit's complaint about that shows that it checks the open form.
  await press(page, '添加设备');
  await expect(page.getByLabel('设备名称')).toHaveValue('三号温室');
  // The open form is part of what is submitted.
  await press(page, '提交修改');
  await expect(toast(page, '请选择设备类型')).toBeVisible();
});

test('a site list that is open in two tabs holds what was done in both', async ({
  context,
  page,
  simulator,
}) => {
  const before = simulator.readUserRecord(USER)!;
  // Submits with the form still open, then waits until the record holds the new name. Without that
  // wait the next tab could start before this write has arrived, and the outcome would depend on
  // timing.
  const rename = async (tab: Page, from: string, to: string) => {
    await tab.bringToFront();
    await tab.getByRole('button', { name: `-${from}:` }).click();
    await tab.getByLabel('站点名称').fill(to);
    await press(tab, '提交');
    await expect.poll(() => simulator.readUserRecord(USER)).toContain(`|${to}|`);
  };
  await open(page, 'manage-houses');
  // A page of the same context shares its cookies and local storage, so the second tab needs no
  // sign-in.
  const other = await context.newPage();
  await other.goto('#/manage-houses');
  await rename(page, '一号温室', '东温室');
  await rename(other, '二号温室', '西温室');
  // The first tab last submitted before the other one renamed 二号温室. Its next submit must keep that
  // name while turning 东温室 into 南温室.
  await rename(page, '东温室', '南温室');
  const both = renamed(renamed(before, '一号温室', '南温室'), '二号温室', '西温室');
  expect(simulator.readUserRecord(USER)).toBe(both);
  await expect(page.getByRole('button', { name: '-西温室:' })).toBeVisible();
});

test('a site list from the address is taken from a page of the same host, and leaves the address', async ({
  page,
  simulator,
}) => {
  await open(page, 'manage-houses');
  // The text null in place of a list counts as no list, so the stored sites are shown.
  await page.goto('?framed#/manage-houses?CPYH=T&houses=null');
  await expect(page.getByRole('button', { name: '-二号温室:' })).toBeVisible();
  // The inner percent signs show how often the address is decoded. encodeURIComponent turns 100%25
  // into 100%2525, and one decoding gives 100%25 back, which the button must show. A second
  // decoding would leave 100% and would turn secret%23 into a text with a separator in it.
  const houses = 'abc123#10000001|192.168.68.200|admin|secret%23|温室100%25|0|';
  const address = `#/manage-houses?CPYH=T&houses=${encodeURIComponent(houses)}`;
  // Anybody can write a link.
  await page.goto(`?again${address}`);
  await expect(page.getByRole('button', { name: '-二号温室:' })).toBeVisible();
  // The list is refused here, yet its password must leave the address all the same.
  await expect(page).not.toHaveURL(/secret/);

  // A page of another application on this host
  await page.goto('assets/log_head.png');
  // The image gives a document of the same origin in which the application does not run. Its body
  // is replaced by a frame, whose source climbs with ../ because the image lies one folder below
  // the application.
  await page.evaluate((source) => {
    document.body.innerHTML = `<iframe src="${source}" width="400" height="800"></iframe>`;
  }, `../?frame${address}`);
  const frame = page.frameLocator('iframe');
  await expect(frame.getByRole('button', { name: '温室100%25' })).toBeVisible();
  await expect(frame.getByRole('banner')).toHaveCount(0);
  expect(page.frames().some((one) => one.url().includes('secret'))).toBe(false);

  // Another tab signs in as somebody else, who must not get these sites.
  await page.evaluate(() => localStorage.setItem('user', '13900000002'));
  await frame.getByRole('button', { name: '提交', exact: true }).click();
  await expect(frame.locator('app-notice').filter({ hasText: '登录用户已更换' })).toBeVisible();
  expect(simulator.received('020')).toEqual([]);
});

test('a changed password holds, also after the next submit of the site list', async ({
  page,
  simulator,
}) => {
  // What follows the password in the record, beginning with its #. Putting another password in
  // front gives the expected record.
  const sites = simulator.readUserRecord(USER)!.slice(PASSWORD.length);
  await open(page, 'change-password');
  const type = async (before: string, after: string, again: string) => {
    await page.getByLabel('请输入原密码').fill(before);
    await page.getByLabel('请输入新密码').fill(after);
    await page.getByLabel('请再次输入密码').fill(again);
    await button(page, '确定').click();
  };
  // The two entries differ in one capital letter, so the comparison must respect case.
  await type(PASSWORD, 'new456', 'New456');
  await expect(toast(page, '二次密码输入不一致')).toBeVisible();
  // The record ends its password at the first #, so a password containing one could not be read
  // back.
  await type(PASSWORD, 'new#456', 'new#456');
  await expect(toast(page, '密码不能包含 #')).toBeVisible();
  // The blank at the end makes the old password wrong: it is compared as typed, without trimming.
  await type(`${PASSWORD} `, 'new456', 'new456');
  await expect(toast(page, '原密码错误')).toBeVisible();
  expect(simulator.received('020')).toEqual([]);
  // The cloud takes the password, and its answer is lost on the way.
  const heal = simulator.answerCut('020');
  // The write succeeds while its answer is cut. The page must still report success, and the record
  // shows that the change did arrive.
  await type(PASSWORD, 'new456', 'new456');
  await expect(toast(page, '密码已修改')).toBeVisible();
  heal();
  expect(simulator.readUserRecord(USER)).toBe('new456' + sites);

  // Even when the cloud has lost the user's file
  simulator.removeFile('', FILE);
  await page.goto('#/manage-houses');
  await expect(page.getByRole('button', { name: '-一号温室:' })).toBeVisible();
  // With the file gone, the submit has to build the record anew from what the browser keeps.
  // Signing in with new456 afterwards shows that it used the changed password and not the one from
  // the first sign-in.
  await button(page, '提交').click();
  await expect(toast(page, '后台已修改')).toBeVisible();
  await signInWith(page, USER, 'new456');
});

test('a new user is registered once, can sign in, and gets a new password', async ({
  page,
  simulator,
}) => {
  await open(page, 'add-user');
  const enter = async (usercode: string, password: string, name: string) => {
    await page.getByLabel('手机号').fill(usercode);
    // The label has an em space between its two characters. The escape keeps it from being
    // mistaken for an ordinary blank.
    await page.getByLabel('密\u2003码').fill(password);
    await button(page, name).click();
  };
  // Code, password, button and expected notice. The user code becomes part of a file name, as in
  // FILE, so ../ must be refused; a lone blank counts as empty; resetting needs an existing user,
  // and adding needs a free code.
  const refusals = [
    ['../13800000001', 'abc', '添加用户', '用户代码不正确'],
    [' ', 'abc', '添加用户', '请输入手机号'],
    ['13800000001', '', '重置密码', '请输入密码'],
    ['13800000001', 'abc', '重置密码', '后台没有查到用户信息'],
    [USER, 'abc', '添加用户', '该用户已存在'],
  ] as const;
  for (const [usercode, password, name, text] of refusals) {
    await enter(usercode, password, name);
    await expect(toast(page, text)).toBeVisible();
  }
  expect(simulator.received('020')).toEqual([]);
  // The blanks around the code are dropped, so the record lies under 13800000001. A new user's
  // record is the password and the separator, with no sites behind it.
  await enter(' 13800000001 ', 'abc456', '添加用户');
  await expect(toast(page, '用户已添加')).toBeVisible();
  expect(simulator.readUserRecord('13800000001')).toBe('abc456#');
  await enter('13800000001', 'def789', '重置密码');
  await expect(toast(page, '密码已修改')).toBeVisible();

  await signInWith(page, '13800000001', 'def789');
  await page.goto('#/add-user');
  // Remembers how many reads there were. The new user lacks the right to add others, and the
  // unchanged number shows that the refusal came before the cloud was asked.
  const asked = simulator.received('010').length;
  await enter('13800000002', 'abc456', '添加用户');
  await expect(toast(page, '您无权限')).toBeVisible();
  expect(simulator.received('010')).toHaveLength(asked);
});

test('a device list goes only to the enterprise that it came from', async ({ page, simulator }) => {
  const { cloud } = simulator;
  // The test keeps the object that it hands to the simulator, so later checks see whether
  // something was written to it. It is added before the page opens and reads its list of
  // enterprises.
  const other = { id: 'E2', name: '南园', users: [USER], admins: [USER], devices: [] };
  cloud.enterprises.push(other);
  await open(page, 'version');
  await choose(page, '关联企业', 'E1-示范园');
  await button(page, '查询').click();
  await page.getByRole('button', { name: '水肥机[水肥]20000001,版本1.0.0' }).click();
  await choose(page, '关联企业', 'E2-南园');
  // The list on the page was read for E1 while E2 is now chosen. Submitting it would give E2 the
  // devices of E1.
  await button(page, '提交修改').click();
  await expect(toast(page, '请先查询该企业的设备')).toBeVisible();
  expect(other.devices).toEqual([]);

  // Typed key by key, so that the field can filter as it would for a user: of v1.0.2x the message
  // carries 1.0.2. The machine picked before is still the target, although the enterprise has
  // changed.
  await page.getByLabel('水肥目标版本').pressSequentially('v1.0.2x');
  await button(page, '升级').click();
  await expect(toast(page, '升级命令已接收')).toBeVisible();
  expect(simulator.received('902', '20000001')).toEqual([
    expect.stringMatching(/^902\|1\|[^|]+\|zazidediviv\|1\.0\.2$/),
  ]);
  await button(page, '上次结果').click();
  await expect(page.getByText('20000001:升级成功 1.0.2')).toBeVisible();
  // The device may have begun all the same.
  simulator.intercept('902', { status: 500 });
  await button(page, '强制升级').click();
  await expect(toast(page, '没有收到应答')).toBeVisible();

  // Returning to E1 makes its list valid again without another query, and 删除设备 removes the machine
  // that is still selected.
  await choose(page, '关联企业', 'E1-示范园');
  await button(page, '删除设备').click();
  await button(page, '添加设备').click();
  await choose(page, '设备类型', '温室');
  await page.getByLabel('设备序列号').fill('10000002');
  await page.getByLabel('设备名称').fill('二号温室');
  await button(page, '保存').click();
  await button(page, '提交修改').click();
  await expect(toast(page, '成功提交')).toBeVisible();
  const address = '192.168.68.200';
  // No address was typed for the new greenhouse, yet one is stored with it. The whole list is
  // compared, so a remaining machine or a changed first device would fail.
  expect(cloud.enterprises[0]!.devices).toEqual([
    { series: '10000001', name: '一号温室', address, type: '0' },
    { series: '10000002', name: '二号温室', address, type: '0' },
  ]);

  await page.getByLabel('以下用户可见设备清单').fill(`${USER}/13900000003`);
  await button(page, '提交用户').click();
  await expect.poll(() => cloud.enterprises[0]!.users).toEqual([USER, '13900000003']);
  await button(page, '修改企业').click();
  // The form was opened for E1 and stays bound to it while E2 is chosen beside it. Saving must
  // rename E1, hence 北园 in the first place and 南园 untouched.
  await choose(page, '关联企业', 'E2-南园');
  await page.getByLabel('企业名称').fill('北园');
  await button(page, '保存').click();
  await expect(toast(page, '执行成功')).toBeVisible();
  expect(cloud.enterprises.map(({ name }) => name)).toEqual(['北园', '南园']);
});

test('an edited enterprise keeps what it has got meanwhile, and nothing is made of half a list', async ({
  page,
  simulator,
}) => {
  const enterprise = simulator.cloud.enterprises[0]!;
  const station = { series: '30000009', name: '新站', address: '10.0.0.9', type: '0' };
  await open(page, 'version');
  await choose(page, '关联企业', 'E1-示范园');
  await button(page, '查询').click();
  await page.getByRole('button', { name: '水肥机[水肥]20000001' }).click();
  await button(page, '提交修改').click();
  await expect(toast(page, '设备清单没有修改')).toBeVisible();

  await button(page, '删除设备').click();
  // The station is added after the page has read the list. The submit must apply the deletion to
  // the cloud's present list: the page knew 10000001 and 20000001, took away the latter, and has
  // to keep 30000009.
  enterprise.devices.push(station);
  // The list breaks off after its first device. Writing it back would drop the rest, so the submit
  // must stop.
  const heal = simulator.intercept('321#1', { reply: 'S321#00#10000001,一号温室,1.0.0,0' });
  await button(page, '提交修改').click();
  await expect(toast(page, '更新错误:回复数据不完整')).toBeVisible();
  heal();
  await button(page, '提交修改').click();
  // Nobody here has learnt its address.
  await answer(page, '新站 30000009');
  await expect(toast(page, '成功提交')).toBeVisible();
  expect(enterprise.devices.map(({ series }) => series)).toEqual(['10000001', '30000009']);

  // 13900000005 is added after the page read its users and is absent from the typed text. That is
  // not a removal by this user, so it must stay beside the newly typed number.
  enterprise.users.push('13900000005');
  await page.getByLabel('以下用户可见设备清单').fill(`${USER}/13900000002/13900000006`);
  await button(page, '提交用户').click();
  await expect
    .poll(() => enterprise.users)
    .toEqual([USER, '13900000002', '13900000005', '13900000006']);
  // A blank alone counts as an empty list, and an enterprise may not be left without an
  // administrator.
  await page.getByLabel('以下用户可修改设备清单').fill(' ');
  await button(page, '提交管理员').click();
  await expect(toast(page, '请至少保留一位管理员')).toBeVisible();
  expect(enterprise.admins).toEqual([USER]);
});

test('what is submitted for an enterprise arrives there though another one is opened meanwhile', async ({
  page,
  simulator,
}) => {
  const [first] = simulator.cloud.enterprises;
  const other = { id: 'E2', name: '南园', users: [USER], admins: [USER], devices: [] };
  simulator.cloud.enterprises.push(other);
  await open(page, 'version');
  await choose(page, '关联企业', 'E1-示范园');
  await button(page, '查询').click();
  await page.getByRole('button', { name: '水肥机[水肥]20000001' }).click();
  await button(page, '删除设备').click();
  // Holds the device list of E1 and lets that of E2 pass, so the page shows E2 while the submit
  // for E1 is still under way.
  const answerDevices = simulator.hold('321#1#E1');
  await button(page, '提交修改').click();
  await choose(page, '关联企业', 'E2-南园');
  await button(page, '查询').click();
  // E2 has no devices. Its empty list must be on the page before the held answer is released, or
  // the switch would not be tested.
  await expect(page.getByRole('button', { name: '一号温室' })).toBeHidden();
  answerDevices();
  await expect.poll(() => first!.devices.map(({ series }) => series)).toEqual(['10000001']);

  await choose(page, '关联企业', 'E1-示范园');
  await page.getByLabel('以下用户可见设备清单').fill(`${USER}/13900000003`);
  const answerUsers = simulator.hold('321#0');
  await button(page, '提交用户').click();
  await choose(page, '关联企业', 'E2-南园');
  answerUsers();
  await expect.poll(() => first!.users).toEqual([USER, '13900000003']);
  expect(other).toMatchObject({ users: [USER], devices: [] });
  // The late answer belongs to E1 and must not replace the users of E2 that are now in the field.
  await expect(page.getByLabel('以下用户可见设备清单')).toHaveValue(USER);
});

/**
 * Both routes already carry a query, which is why openAccounts can append the user code with an
 * ampersand.
 */
const accounts = {
  controller: { route: 'user-view?series=10000001&type=0&serial=1', series: '10000001' },
  machine: { route: 'fertilizer/user-view?series=20000001&type=1', series: '20000001' },
};

async function openAccounts(page: Page, { route, series }: typeof accounts.machine): Promise<void> {
  await acceptUser(page, series);
  await page.goto(`#/${route}&usercode=admin`);
}

test('the staff of a zone keep it until they get another one', async ({ page, simulator }) => {
  const { users } = simulator.controller();
  // Looks the account up afresh at each call, so the checks see its present state even if the
  // entry was replaced or removed.
  const lisi = () => users.find(({ code }) => code === 'lisi');
  const zone = lisi()!.zone;
  await openAccounts(page, accounts.controller);
  await page.getByRole('button', { name: 'lisi' }).click();
  // This controller's password is stored trimmed and in small letters, as abc456. The machine in a
  // later test keeps its capital.
  await page.getByLabel('用户密码').fill(' Abc456 ');

  const heal = simulator.intercept('043', { reply: 'S04301000' });
  await button(page, '保存').click();
  await answer(page, '没有找到该用户！');
  heal();
  // The refused save leaves the form filled, so the second one needs no retyping. The form was
  // given no zone, and the old one must therefore be sent along.
  await button(page, '保存').click();
  await answer(page, '用户信息更新成功！');
  expect(lisi()).toMatchObject({ password: 'abc456', type: '0', zone });

  await page.getByRole('button', { name: 'lisi' }).click();
  await page.getByLabel('用户密码').fill('abc456');
  await button(page, '查找').click();
  await page.getByRole('button', { name: '1 1区' }).click();
  await button(page, '选中').click();
  // The field shows the zone's name, 1区, while the account stores its number, 1.
  await expect(page.getByLabel('工作区域')).toHaveValue('1区');
  await button(page, '保存').click();
  await answer(page, '用户信息更新成功！');
  expect(lisi()?.zone).toBe('1');

  // What is typed for the next one meanwhile stays.
  const release = simulator.hold('043');
  await page.getByRole('button', { name: 'lisi' }).click();
  await page.getByLabel('用户密码').fill('def789');
  await button(page, '保存').click();
  // Leaves lisi while the save is still waiting for its answer. The late success must not clear
  // what has been typed for admin by then.
  await page.getByRole('button', { name: 'admin' }).click();
  await page.getByLabel('用户密码').fill('ghi789');
  release();
  await answer(page, '用户信息更新成功！');
  await expect(page.getByLabel('用户密码')).toHaveValue('ghi789');

  await page.getByRole('button', { name: 'lisi' }).click();
  // The one notice is for ghi789, which was never saved. The password already on its way for lisi
  // must not be reported as lost.
  await expect(page.getByText('刚才输入的内容没有保存，已放弃')).toHaveCount(1);
  await button(page, '删除').click();
  await answer(page, '用户信息删除成功！');
  await expect(page.getByRole('button', { name: 'lisi' })).toHaveCount(0);
});

test('an account is overwritten only by those who know that it is there', async ({
  page,
  simulator,
}) => {
  const { users } = simulator.controller();
  // A copy, so that the final comparison is with the values from the start even if the live entry
  // were changed.
  const admin = { ...users.find(({ code }) => code === 'admin')! };
  const heal = simulator.intercept('041', { reply: 'error' });
  await openAccounts(page, accounts.controller);
  await expect(button(page, '重新读取')).toBeVisible();
  // Without the list of accounts nobody can tell a new code from a taken one, so saving stays
  // disabled until the list has been read.
  await expect(button(page, '保存')).toBeDisabled();
  heal();
  await button(page, '重新读取').click();
  await page.getByLabel('用户代码').fill('wang');
  await page.getByLabel('用户密码').fill('abc456');
  await page.getByLabel('用户名称').fill('王五');
  await page.getByRole('radio', { name: '参观人员' }).check();
  // Adds the account after the page has read its list. The save must look again to find that wang
  // is taken, and cancelling must send nothing.
  users.push({ ...admin, code: 'wang' });
  await button(page, '保存').click();
  const question = page.getByRole('alertdialog').filter({ hasText: '该账号已存在' });
  await question.getByRole('button', { name: '取消' }).click();
  await expect(question).toBeHidden();
  expect(simulator.received('043')).toEqual([]);
  await expect(page.getByLabel('用户名称')).toHaveValue('王五');
  // It still counts as typed.
  await page.getByRole('button', { name: 'admin' }).click();
  await expect(toast(page, '刚才输入的内容没有保存，已放弃')).toBeVisible();
  await page.getByLabel('用户代码').fill('wang');
  await page.getByLabel('用户密码').fill('abc456');
  await page.getByLabel('用户名称').fill('王五');
  await page.getByRole('radio', { name: '参观人员' }).check();
  await button(page, '保存').click();
  await answer(page, '该账号已存在');
  await answer(page, '用户信息更新成功！');
  // Of the two attempts, just the confirmed one may have sent a write.
  expect(simulator.received('043')).toEqual([expect.stringMatching(/^0431/)]);

  // Makes the signed-in user a visitor while the page is open. The deletion must go by this stored
  // type at the time of the click.
  await page.evaluate((key) => localStorage.setItem(key, '2'), 'usertype_10000001_admin');
  await page.getByRole('button', { name: 'admin' }).click();
  await button(page, '删除').click();
  await answer(page, '游客没有权限操作');
  expect(users).toContainEqual(admin);
});

test('a machine adds a user, who then changes the own password', async ({ page, simulator }) => {
  const machine = simulator.machine();
  await openAccounts(page, accounts.machine);
  await expect(page.getByRole('button', { name: 'admin' })).toBeVisible();
  await page.getByLabel('用户代码').fill('wang');
  await page.getByLabel('用户密码').fill('Abc456');
  await page.getByLabel('用户名称').fill('王五');
  await page.getByRole('radio', { name: '参观人员' }).check();
  // The answer is lost on the way, and the account is there.
  const heal = simulator.answerCut('043');
  await button(page, '保存').click();
  // Success is reported although the answer was cut, so the page has to find out by itself that
  // the account exists.
  await answer(page, '用户信息更新成功！');
  heal();
  await expect(page.getByRole('button', { name: 'wang 王五 游客' })).toBeVisible();

  await page.getByRole('button', { name: 'wang' }).click();
  // Reading the list again drops the selection and empties the form, so the deletion that follows
  // has nothing to act on.
  await button(page, '刷新').click();
  await expect(page.getByLabel('用户代码')).toHaveValue('');
  await button(page, '删除').click();
  await answer(page, '请选择需要删除的数据行');

  await page.goto('#/fertilizer/modify-password?series=20000001&type=1&usercode=wang');
  const type = async (before: string, after: string) => {
    await page.getByLabel('请输入您的原密码').fill(before);
    await page.getByLabel('请输入您的新密码').fill(after);
    await page.getByLabel('请重复您的新密码').fill(after);
    await button(page, '确定').click();
  };
  // The machine stored Abc456 with its capital, so the same word in small letters is a wrong
  // password here.
  await type('abc456', 'def789');
  await expect(toast(page, '输入的旧密码不正确')).toBeVisible();
  await type('Abc456', 'def789');
  await answer(page, '密码已修改成功');
  expect(machine.users.find(({ code }) => code === 'wang')?.password).toBe('def789');
  await expect(page.getByLabel('请输入您的原密码')).toHaveValue('');
});

test('who manages enterprises is told what the cloud did not answer, and asks again', async ({
  page,
  simulator,
}) => {
  const heal = simulator.intercept('321#0', { reply: 'error' });
  // Both are set before the page opens, because the list of enterprises is read at once; the
  // versions are asked for by a button. They are healed together and then read again separately.
  const healVersions = simulator.intercept(/ver\.json/, { reply: 'error' });
  await open(page, 'version');
  await expect(page.getByRole('alert').filter({ hasText: '未能读取企业清单' })).toBeVisible();
  await button(page, '查询版本信息').click();
  await expect(toast(page, '未能读取版本信息')).toBeVisible();
  heal();
  healVersions();
  await button(page, '重新读取').click();
  await choose(page, '关联企业', 'E1-示范园');
  await button(page, '查询版本信息').click();
  await expect(page.getByText('水肥最新版本')).toBeVisible();
});

test('of two changes of the user’s record none undoes the other, though the first one arrives late', async ({
  page,
  simulator,
}) => {
  await open(page, 'manage-houses');
  const rename = async (from: string, to: string) => {
    await page.getByRole('button', { name: `-${from}:` }).click();
    await page.getByLabel('站点名称').fill(to);
    await press(page, '提交');
  };
  // Holds one write and lets the next pass, so the second change could overtake the first if the
  // page did not wait.
  let release = simulator.hold('020', { times: 1 });
  await rename('一号温室', '东温室');
  await press(page, '返回 / Back');
  await page.goto('#/manage-houses');
  await settled(page);
  // The earlier write belongs to a visit that has ended. The new visit must still know of it and
  // hold back its own submit.
  await expect(button(page, '提交')).toBeDisabled();
  release();
  await rename('东温室', '西温室');
  await expect(toast(page, '后台已修改')).toBeVisible();
  expect(simulator.readUserRecord(USER)).toContain('|西温室|');

  // The same again across two pages: the site list and the password share one record, so each
  // write replaces the whole of it. The password change is submitted while the site write is still
  // held, and both must be in the final record.
  release = simulator.hold('020', { times: 1 });
  await rename('西温室', '南温室');
  await press(page, '返回 / Back');
  await page.goto('#/change-password');
  await page.getByLabel('请输入原密码').fill(PASSWORD);
  await page.getByLabel('请输入新密码').fill('new456');
  await page.getByLabel('请再次输入密码').fill('new456');
  await press(page, '确定');
  release();
  await expect(toast(page, '密码已修改')).toBeVisible();
  expect(simulator.readUserRecord(USER)).toMatch(/^new456#.*\|南温室\|/);
});

test('who has left a page of the cloud is told by its name what was refused, also in a frame', async ({
  page,
  simulator,
}) => {
  await open(page, 'manage-houses?CPYH=T');
  await page.getByRole('button', { name: '-一号温室:' }).click();
  await page.getByLabel('站点名称').fill('东温室');
  // The refusal is held until the form has disappeared, so it meets a different page. The notice
  // then needs the title of the page it came from, or the user could not tell what failed.
  const answer = simulator.hold('020', { reply: 'S02009' });
  await press(page, '提交');
  await page.goto('#/home-page');
  await expect(page.getByLabel('站点名称')).toHaveCount(0);
  answer();
  await expect(toast(page, '配置系统: 操作未成功')).toBeVisible();
});
