/*
 * Drives the sign-in page and the list of site cards behind it in a browser, against a simulator
 * that a test can make silent, slow or faulty. Tests reach the list through the form or through
 * signIn, then find a site by the name of its card. Where rounds of polling or a timeout matter,
 * the page's clock is installed before the page loads and moved by hand, so that fifteen seconds
 * pass at once. Answers are held or refused on the simulator first and released later, because
 * what the cards show in between is what is being tested.
 */
import type { Page } from '@playwright/test';
import { CLOUD_USER } from '../simulator';
import { choose } from './config-pages';
import { answered, expect, press, screen, settled, signIn, tap, test, told } from './fixture';

/**
 * The texts by which the cloud test finds the fields and knows the answers. The keys are also what
 * is stored as 'language' for the app, so renaming one changes the language that is asked for and
 * not just the title of the test.
 */
const LANGUAGES = {
  zh: {
    user: '请输入用户代码',
    password: '请输入用户密码',
    signIn: '签到',
    wrong: '用户密码错误',
    online: '在线',
  },
  en: {
    user: 'Please input usercode',
    password: 'Please input password',
    signIn: 'Sign in',
    wrong: 'User password error',
    online: 'online',
  },
} as const;

/**
 * A name given as a string matches any part of a button's accessible name. A site with several
 * zones therefore needs the zone in the name, as in 一号温室-1区, since an action or text assertion
 * fails when its locator matches two buttons.
 */
const card = (page: Page, name: string) => page.getByRole('button', { name });

/**
 * Sends the form without waiting for the outcome, so the caller has to assert what follows. It
 * finds the fields by their Chinese labels, and the server list must be visible: at a wide window
 * it is hidden and the selection would wait until it times out.
 */
async function fillIn(page: Page, server: string, user = 'admin', password = '123456') {
  await page.goto('#/login');
  await page.getByLabel('服务器类型').selectOption(server);
  await page.getByLabel('请输入用户代码').fill(user);
  await page.getByLabel('请输入用户密码').fill(password);
  await page.getByRole('button', { name: '签到', exact: true }).click();
}

for (const [language, texts] of Object.entries(LANGUAGES)) {
  test(`signs in to the cloud (${language})`, async ({ page, simulator }) => {
    // This runs before the page's own scripts at every load, the reload below included. The
    // language is passed as an argument because the function is executed in the browser, where the
    // variables of this loop do not exist.
    await page.addInitScript((chosen) => localStorage.setItem('language', chosen), language);
    await page.goto('');
    const user = page.getByLabel(texts.user);
    const password = page.getByLabel(texts.password);
    const button = page.getByRole('button', { name: texts.signIn, exact: true });
    // The first try has a wrong last character in the password, so the refusal must come before
    // the same form is used again with the right one.
    await user.fill('13900000001');
    await password.fill('abc124');
    await button.click();
    const refusal = page.getByRole('alertdialog').filter({ hasText: texts.wrong });
    // The table has no text for this button, so the pattern takes it in either language.
    await refusal.getByRole('button', { name: /取消|Cancel/ }).click();
    await expect(refusal).toBeHidden();

    await password.fill('abc123');
    await button.click();
    await expect(card(page, '一号温室-1区')).toContainText('23.5');
    await expect(card(page, '一号温室-1区')).toContainText(texts.online);
    expect(simulator.received('040', '20000001')).not.toHaveLength(0);

    // The next visit finds the fields filled, but no plain store holds a password.
    await page.goto('#/login');
    // Going to another hash leaves the running app in place. Only the reload starts it anew, so
    // that the values below must come from what was stored and not from memory.
    await page.reload();
    await expect(user).toHaveValue('13900000001');
    await expect(password).toHaveValue('abc123');
    // Spreading a Storage copies its entries into a plain object, which turns both stores and the
    // cookies into one string for a single search. Other places, such as IndexedDB, are not looked
    // at.
    const stores = await page.evaluate(
      () => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]) + document.cookie,
    );
    expect(stores).not.toMatch(/abc123|123456/);
  });
}

test('a sign-in that gets no answer ends by itself', async ({ page, simulator }) => {
  simulator.neverAnswer({ code: '010' });
  // The clock has to be there before fillIn loads the page, or the timer behind the timeout would
  // be a real one that runFor cannot fire.
  await page.clock.install();
  await fillIn(page, 'nimbo', '13900000001', 'abc123');
  await expect(page.getByText('数据加载中...')).toBeVisible();
  // The loading notice was awaited first, so the request is under way when its time runs out.
  await page.clock.runFor(15_000);
  await expect(page.getByText('签到失败:\ntimeout')).toBeVisible();
  await expect(page.getByText('数据加载中...')).toBeHidden();
});

test('keeps what was typed when the window changes its shape', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 720 });
  await page.goto('#/login');
  await page.getByLabel('请输入用户代码').fill('13900000001');
  await page.getByLabel('请输入用户密码').fill('secret');
  await expect(page.getByLabel('服务器类型')).toBeHidden();
  // Width and height change places, which turns the window upright. The server list appears with
  // it, and the two fields must come through that change with their text.
  await page.setViewportSize({ width: 720, height: 1280 });
  await expect(page.getByLabel('服务器类型')).toBeVisible();
  await expect(page.getByLabel('请输入用户代码')).toHaveValue('13900000001');
  await expect(page.getByLabel('请输入用户密码')).toHaveValue('secret');
});

test('jumps to a page of the app and can come back', async ({ page }) => {
  // In jmp the page stands before the bar and its parameters after it, with ^ where a query has &.
  // So locale-devices|usercode=admin^serial=1 becomes /locale-devices?usercode=admin&serial=1.
  await page.goto('#/login?name1=&jmp=locale-devices|usercode=admin^serial=1');
  await expect(page).toHaveURL(/#\/locale-devices\?usercode=admin&serial=1$/);
  // Going back works only if the jump left the login page in the history, and if that page does
  // not jump again on return.
  await page.goBack();
  await expect(page).toHaveURL(/#\/login/);
  await expect(page.getByRole('button', { name: '签到', exact: true })).toBeVisible();
});

test('shows the local controller and opens its zone as a local one', async ({ page }) => {
  await fillIn(page, 'localhouse');
  await card(page, '本地温室-1区').click();
  // Other parameters may stand between these, but the order is fixed by the pattern.
  await expect(page).toHaveURL(/#\/house-detail\?.*usercode=admin.*serial=1.*local=1/);
});

test('a local machine stays one on its own page, in a form and on the way back', async ({
  page,
  simulator,
}) => {
  // Entries are separated by ^ and the file ends with #$. This one has a single menu entry, the
  // button 水培 that is pressed further down.
  const menu = 'size=1^menu.1.name=水培^menu.1.file=shuipei.json^#$';
  simulator.writeFile('20000001', 'config/menu.properties', menu);
  const hosts = new Set<string>();
  // The listener is added before the first navigation, so that the set holds the host of every
  // request the page makes.
  page.on('request', (request) => hosts.add(new URL(request.url()).host));
  await fillIn(page, 'localferti');
  await expect(card(page, '本地施肥机')).toContainText('在线');
  await card(page, '本地施肥机').click();
  await expect(page.locator('#m1')).toContainText('EC值 1.52');
  await press(page, '功能菜单');
  await page.getByText('设备菜单').click();
  await page.getByRole('button', { name: '水培' }).click();
  await expect(page.getByLabel('EC3')).toHaveValue('1.5');
  await press(page, '返回 / Back');
  await expect(screen(page).locator('#m1')).toContainText('EC值 1.52');
  // Read after the form and the way back, so that neither of them may have left another value in
  // the session.
  expect(await page.evaluate(() => sessionStorage.getItem('SVR'))).toBe('2');
  // A host may carry a port, hence the comparison by its beginning. Comparing the filtered list
  // with an empty one makes a failure print the hosts that were asked.
  expect([...hosts].filter((host) => host.startsWith('192.168.68.200'))).toEqual([]);
});

// Both devices answer with 01, but the page words the refusal differently for each, so both texts
// are checked.
test('refuses a wrong user of a local device', async ({ page }) => {
  await fillIn(page, 'localhouse', 'admin', 'wrong1');
  await expect(page.getByText('签到错误，签到代码不正确:\n01')).toBeVisible();
  await fillIn(page, 'localferti', 'admin', 'wrong1');
  await expect(page.getByText('签到失败,请检查用户密码:01')).toBeVisible();
});

test('follows the sites round by round', async ({ page, simulator }) => {
  await page.clock.install();
  await signIn(page);
  const machine = card(page, '水肥机');
  await expect(machine).toContainText('在线');
  await expect(card(page, '一号温室-1区')).toContainText('天窗: 80%');

  // Both changes fall between two rounds, so a single round has to show the machine as failed and
  // the zone as offline.
  simulator.unplug('20000001');
  simulator.setZoneOnline('10000001', 1, false);
  await page.clock.runFor(15_000);
  await expect(machine).toContainText('签到失败');
  // The failed machine must take over its earlier card and not stand beside it as a second one.
  await expect(machine).toHaveCount(1);
  await expect(card(page, '一号温室-1区')).toContainText('离线');

  simulator.plugIn('20000001');
  await page.clock.runFor(15_000);
  await expect(machine).toContainText('在线');

  // Old readings must not pass for live ones.
  const failing = simulator.intercept('320', { reply: 'error' });
  await page.clock.runFor(15_000);
  await expect(card(page, '一号温室-2区')).toContainText('旧数据');
  // Calling what intercept returned ends the interception, and the next round gets a proper answer
  // again.
  failing();
  await page.clock.runFor(15_000);
  await expect(card(page, '一号温室-2区')).toContainText('在线');

  // A covered page asks nothing.
  await card(page, '一号温室-2区').click();
  await expect(page).toHaveURL(/#\/house-detail\?.*series=10000001.*serial=2/);
  // Counted once the other page is open. Three more rounds' worth of time must then add nothing to
  // the number.
  const asked = simulator.received('320').length;
  await page.clock.runFor(45_000);
  expect(simulator.received('320')).toHaveLength(asked);
});

test('shows old readings as old when no answer comes, and asks every site at a tap', async ({
  page,
  simulator,
}) => {
  const cards = page.locator('app-site-card');
  // Time moves in steps of five seconds, so that answers and rendering, which need real time, get
  // a turn between two steps. 35 makes seven steps; a number that is no multiple of five is
  // rounded up, 12 to 15.
  const pass = async (seconds: number) => {
    for (let passed = 0; passed < seconds; passed += 5) await page.clock.runFor(5000);
  };
  await page.clock.install();
  await signIn(page);
  await expect(card(page, '水肥机')).toContainText('在线');
  await expect(card(page, '一号温室-1区')).toContainText('在线');
  // The pattern fits any message that is not empty, so from here on no site is answered until
  // plugIn is called.
  const plugIn = simulator.neverAnswer(/./s);
  await pass(35);
  // This would also hold if the cards had vanished. The next assertion therefore wants the zone
  // still there, with its last reading behind the mark for old data.
  await expect(cards.filter({ hasText: '在线' })).toHaveCount(0);
  await expect(card(page, '一号温室-1区')).toContainText(/旧数据.*23\.5/);

  await pass(300);
  plugIn();
  // Marks the end of the log before the tap, so that slice yields only what was asked after it.
  const before = simulator.messages.length;
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(card(page, '水肥机')).toContainText('在线');
  await expect(card(page, '一号温室-1区')).toContainText('在线');
  const codes = simulator.messages.slice(before).map(({ code }) => code);
  // Further codes and any order are accepted; what counts is that both kinds of site were asked,
  // although they had been silent for minutes.
  expect(codes).toEqual(expect.arrayContaining(['040', '320']));
});

test('whoever comes back after long sees old readings as old, and no card moves', async ({
  page,
  simulator,
}) => {
  await page.clock.install();
  await signIn(page);
  const zone = card(page, '一号温室-1区');
  const machine = card(page, '水肥机');
  await expect(machine).toContainText('在线');
  await zone.click();
  await expect(page).toHaveURL(/house-detail/);
  await settled(page);
  // Ten minutes pass in one jump, which fires due timers at most once, as when a sleeping computer
  // wakes up. runFor would play each round instead.
  await page.clock.fastForward(600_000);
  // Both kinds of answers are held before going back. Otherwise fresh values could replace the old
  // ones before they are seen.
  const release = [simulator.hold('320'), simulator.hold({ series: '20000001' })];
  await page.goBack();
  await expect(zone).toContainText(/旧数据.*23\.5/);
  await expect(machine).toContainText('旧数据');
  await expect(page.getByText('加载中 0/3')).toBeVisible();
  // Taken while none of the three sites has answered, to be compared in position and size after
  // all have.
  const place = await zone.boundingBox();
  release.forEach((answer) => answer());
  await expect(zone).toContainText('在线');
  await expect(machine).toContainText('在线');
  await expect(page.getByText('加载中')).toBeHidden();
  expect(await zone.boundingBox()).toEqual(place);
});

test('a card that is shown keeps its place, whoever answers late', async ({ page, simulator }) => {
  const machine = card(page, '水肥机');
  const zone = card(page, '一号温室-1区');
  await page.clock.install();
  // Greenhouses that take no longer than usual come first, as in the user's list.
  const release = simulator.hold('320', { reply: 'S320#10000002,1,0,1,0|' });
  // The wait begins before the sign-in and is awaited after it, so a quick answer is not missed.
  // Inside this test the constant hides the imported function told.
  const told = answered(page, '<arg0>20000001</arg0>');
  await signIn(page);
  await told;
  // The machine has answered by now, yet its card waits, since greenhouses shown later would push
  // it down.
  await expect(machine).toBeHidden();
  // The held reply speaks of 10000002 alone. The other greenhouse, 10000001, gets a single card
  // that says there was no answer.
  release();
  await expect(card(page, '一号温室')).toContainText('无应答');
  await expect(machine).toContainText('在线');
  await settled(page);
  const place = await machine.boundingBox();
  // A greater y is further down the page, so the machine stands below the greenhouses. If it had
  // no box, place would be null and the assertion would fail.
  expect(place?.y).toBeGreaterThan((await card(page, '二号温室-1区').boundingBox())!.y);

  // An interception without a reply lets the usual answer through again, and the zone comes online
  // in the next round.
  simulator.intercept('320', {});
  await page.clock.runFor(15_000);
  await expect(zone).toContainText('在线');
  expect(await machine.boundingBox()).toEqual(place);

  // A cloud that tells nothing of greenhouses keeps nobody from a machine.
  const tell = simulator.hold('320');
  await page.reload();
  await expect(page.getByText('加载中 1/')).toBeVisible();
  // After five seconds the machine is shown although the greenhouses are still held. From then on
  // its place is fixed, and they have to fit in without moving it.
  await page.clock.runFor(5000);
  await expect(machine).toContainText('在线');
  await settled(page);
  const top = await machine.boundingBox();
  tell();
  await expect(zone).toContainText('在线');
  expect(await machine.boundingBox()).toEqual(top);
});

test('a local controller that refuses or tells nothing leaves no zone that looks live', async ({
  page,
  simulator,
}) => {
  await page.clock.install();
  // The call returns the function that ends the silence. It is used after the failure has shown,
  // and the refresh button must then be enough to recover.
  const tellNames = simulator.answerNothing('311');
  await fillIn(page, 'localhouse');
  await expect(card(page, '本地温室')).toContainText('签到失败');
  tellNames();
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(card(page, '本地温室-1区')).toContainText('在线');
  simulator.intercept('054', { reply: 'error' });
  await page.clock.runFor(15_000);
  await expect(card(page, '本地温室-1区')).toContainText('旧数据');
  await expect(page.getByText('签到失败')).toBeVisible();

  // Lifts the error, so that the zone is online again before the empty answer is tried. Without
  // that the old-data mark could be left over from the error.
  simulator.intercept('054', {});
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(card(page, '本地温室-1区')).toContainText('在线');
  simulator.answerNothing('054');
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(card(page, '本地温室-1区')).toContainText('旧数据');
});

test('arranges the cards as the menu says, and keeps it', async ({ page }) => {
  await signIn(page);
  // The second click comes while the menu is opening and must not open another one over it.
  await page.getByRole('button', { name: '菜单', exact: true }).dblclick();
  await expect(page.locator('ion-popover')).toHaveCount(1);
  await expect(page.getByRole('button', { name: '注册用户' })).toBeVisible();
  await page.getByRole('button', { name: '显示模式' }).click();
  // The second click must not lead away from the list, which the address below confirms once the
  // page has settled. In this mode the value reads 天窗(80) where it was 天窗: 80%.
  await page.getByRole('button', { name: '详细模式' }).dblclick();
  await expect(card(page, '一号温室-1区')).toContainText('天窗(80)');
  await settled(page);
  await expect(page).toHaveURL(/#\/home-page$/);
  await page.reload();
  await expect(card(page, '一号温室-1区')).toContainText('天窗(80)');
  await page.getByRole('button', { name: '菜单', exact: true }).click();
  await page.getByRole('button', { name: '管理我的设备' }).click();
  await expect(page).toHaveURL(/#\/manage-houses/);

  await page.goBack();
  await page.getByRole('button', { name: '菜单', exact: true }).click();
  await expect(page.locator('ion-popover')).toBeVisible();
  // With the menu open, going back closes it first.
  await page.goBack();
  await expect(page.locator('ion-popover')).toBeHidden();
});

test('whoever signs out waits for what a device is being told', async ({ page, simulator }) => {
  await signIn(page);
  await tap(card(page, '一号温室-1区'));
  await press(page, '菜单');
  await press(page, '设备改名');
  await page.getByRole('button', { name: '0 风机1' }).click();
  await page.getByLabel('开关现名:').fill('东风机');
  // The file is read once more before it is written.
  const release = simulator.hold({ code: '010', message: /nameconfig/ });
  // The change cannot be finished while its reading is held, so leaving the page and signing out
  // both happen in the middle of it.
  await press(page, '提交');
  await press(page, '返回');
  await press(page, '返回 / Back');
  await press(page, '菜单');
  await press(page, '退出');
  await told(page, '刚才的修改还在提交');
  release();
  // Read by polling, because the file is written some time after the release.
  const names = () => simulator.readFile('10000001', 'config/nameconfig.properties');
  await expect.poll(names).toContain('switch.1=东风机');
  // evaluate waits if the hook returns a promise. Without the wait the second sign-out could be
  // refused like the first; where the page has no such hook, ?. makes this a step that does
  // nothing.
  await page.evaluate(() => globalThis.allChangesEnded?.());
  await press(page, '菜单');
  await press(page, '退出');
  await expect(page.getByRole('button', { name: '签到', exact: true })).toBeVisible();
});

test('a user without sites is told how to add them, and finds the first one here', async ({
  page,
  simulator,
}) => {
  // The record is cut down to the password and its separator, which leaves a user with no sites.
  simulator.writeUserRecord(CLOUD_USER.code, `${CLOUD_USER.password}#`);
  await signIn(page);
  await expect(page.getByText('菜单中的“管理我的设备”可以添加')).toBeVisible();
  await press(page, '添加设备');
  for (const [field, text] of Object.entries({
    '序列号:': '10000001',
    '站点名称:': '新温室',
    '本地地址:': '192.168.68.200',
    '用户名称:': 'admin',
    '用户密码:': '123456',
  })) {
    await page.getByRole('textbox', { name: field }).fill(text);
  }
  await choose(page, '控制类型', '温室(标准)');
  await press(page, '保存');
  await press(page, '返回 / Back');
  await expect(card(page, '新温室-1区')).toContainText('在线');
  await expect(page.getByText('还没有设备')).toBeHidden();
});

// Each test gets a browser context of its own, so nothing is stored from an earlier sign-in. The
// pattern ends in $, so the login address must come without parameters.
for (const route of ['home-page', 'new-desktop', 'desktop']) {
  test(`${route} leads who has never signed in to the sign-in`, async ({ page }) => {
    await page.goto(`#/${route}`);
    await expect(page).toHaveURL(/#\/login$/);
    await expect(page.getByRole('button', { name: '签到', exact: true })).toBeVisible();
  });
}
