/*
 * Starts something for one zone or controller, moves on to another page, and then checks that the
 * effect lands where it was started and nowhere else. Most tests sign in, open a zone by its
 * address, and have the simulator hold, refuse or never give an answer while the user goes away. A
 * hold must be set before the action whose answer it catches, and the next page should have
 * settled before the release, or there is no overlap to test. The outcome is read from the
 * simulator's files, relay states and received messages as well as from the page.
 */
import type { Page } from '@playwright/test';
import { EDITIONS, press } from './config-pages';
import { acceptUser, expect, screen, settled, test } from './fixture';

/** What is under way for one device must never reach, or change, the next one. */

const SITE = '10000001';

const signedIn = (page: Page) => acceptUser(page, '10000001', '10000002');

/**
 * The extra values are spread last and so replace the zone's own: passing an empty series, as the
 * local network test does, removes SITE from the address.
 */
function address(route: string, serial: number, more: Record<string, string> = {}): string {
  const zone = {
    series: SITE,
    usercode: 'admin',
    serial: `${serial}`,
    name: '一号温室',
    type: '0',
  };
  return `#/${route}?${new URLSearchParams({ ...zone, ...more })}`;
}

test('a question closes with its page, and its answer changes no other zone', async ({
  page,
  simulator,
}) => {
  await signedIn(page);
  const other = simulator.readFile(SITE, 'config/auto/1.properties')!;
  // Zone 2 starts with a copy of zone 1's file, so any difference found later was made by the
  // test.
  simulator.writeFile(SITE, 'config/auto/2.properties', other);
  // Zone 2 is opened first only to be the page that going back leads to.
  await page.goto(address('auto-config', 2));
  await page.goto(address('auto-config', 1));
  await page.getByRole('button', { name: '辅助功能' }).click();
  await page.getByRole('button', { name: '重置配置' }).click();
  await expect(page.getByRole('alertdialog')).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('alertdialog')).toBeHidden();
  // The zone may be shown as a heading or as a line with the house name; either form is accepted.
  await expect(
    page.getByRole('heading', { name: '2区' }).or(page.getByText('一号温室-2区')),
  ).toBeVisible();
  await page.getByRole('button', { name: '保存并生效' }).click();
  await expect(page.getByText('更新成功!')).toBeVisible();
  // Saving zone 2 must store its own settings, with no trace of the reset that was asked about
  // zone 1 and never confirmed.
  expect(simulator.readFile(SITE, 'config/auto/2.properties')).toContain('warn.1.value=255');
  expect(simulator.readFile(SITE, 'config/auto/1.properties')).toBe(other);
});

test('a controller that never answers can be left, also while it gets a configuration', async ({
  page,
  simulator,
}) => {
  await signedIn(page);
  // Opened first so that the back button has this page to return to, which the last check expects.
  await page.goto(address('house-detail', 1));
  await page.goto(address('auto-config', 1));
  await expect(page.getByText('配置装载中...')).toBeHidden();
  // Set only after the configuration has loaded; from here on, messages that begin with one of
  // these three codes get no reply.
  simulator.neverAnswer({ series: SITE, message: /^(317|316|011)/ });
  await page.getByRole('button', { name: '保存并生效' }).click();
  // Shows that the submission is really waiting for the controller when the back button is
  // pressed.
  await expect(page.getByText('检查能否压缩')).toBeVisible();
  await press(page, '返回 / Back');
  await expect(page).toHaveURL(/house-detail/);
});

test('a submitted configuration reaches its own zone, also when another one is opened', async ({
  page,
  simulator,
}) => {
  await signedIn(page);
  const other = simulator.readFile(SITE, 'config/auto/1.properties')!;
  simulator.writeFile(SITE, 'config/auto/2.properties', other);
  await page.goto(address('auto-config', 1));
  await expect(page.getByText('配置装载中...')).toBeHidden();
  // Stops the submission for zone 1 at its first check, so that it is still unfinished when zone 2
  // opens.
  const release = simulator.hold('317');
  await page.getByRole('button', { name: '保存并生效' }).click();
  await expect(page.getByText('检查能否压缩')).toBeVisible();
  await page.goto(address('auto-config', 2));
  await settled(page);
  release();
  // The write goes on after the release, so the file is polled. Zone 2 is compared only
  // afterwards, when a misdirected write would have shown.
  await expect
    .poll(() => simulator.readFile(SITE, 'config/auto/1.properties'))
    .toContain('version=4^');
  expect(simulator.readFile(SITE, 'config/auto/2.properties')).toBe(other);
});

test('the run times of one motor do not go to the next', async ({ page, simulator }) => {
  await signedIn(page);
  await page.goto(address('set-net', 1));
  await page.getByLabel('前进总时间').fill('230');
  await page.getByRole('button', { name: '设置' }).click();
  await expect(page.getByText('更新成功')).toBeVisible();
  await page.goto(address('set-net', 2));
  // The message is compared whole, so the 230 typed for the first motor would show if it were
  // carried over.
  await expect.poll(() => simulator.received('016').at(-1)).toBe('016120000');
});

test('what was tapped is sent, though the page was left while it waited', async ({
  page,
  simulator,
}) => {
  await signedIn(page);
  // The simulator's own zone object is changed and kept, so relayBank further down shows the state
  // at that moment.
  const zone = Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  await page.goto(address('house-detail', 1));
  await page.goto(address('manual-command', 1));
  await expect.poll(() => simulator.received('015').length).toBe(1);
  // The tap has to wait for the answer to 009 before its command can go. The count of 015
  // therefore stays at the one message from opening the page until the release.
  const release = simulator.hold('009');
  await page.getByRole('switch', { name: '风机2', exact: true }).click();
  await page.goBack();
  await settled(page);
  expect(simulator.received('015')).toHaveLength(1);
  release();
  // 风机2 is the second output, so the second character must be 1.
  await expect.poll(() => zone.relayBank).toBe('1100000000000000');

  await page.goto(address('manual-command', 1));
  // The count goes from one to three: the tap that was held back accounts for one message, and
  // opening the page again for the other. The next tap makes it four.
  await expect.poll(() => simulator.received('015').length).toBe(3);
  // Holds the next 015 alone and answers it with a refusal on release. The user has left by then,
  // so the message must name the zone and the page it belongs to.
  const refuse = simulator.hold('015', { reply: 'S01501000', times: 1 });
  await page.getByRole('switch', { name: '风机3', exact: true }).click();
  await expect.poll(() => simulator.received('015').length).toBe(4);
  await page.goBack();
  await settled(page);
  refuse();
  await expect(page.getByText('一号温室-1区 手动控制: 操作未成功')).toBeVisible();
});

test('what is tapped while a command is under way goes in its turn, also when the page is left', async ({
  page,
  simulator,
}) => {
  await signedIn(page);
  const { series } = EDITIONS.pro;
  const path = 'config/menu.properties';
  // The file ends with #$, so the new entry takes the place of that ending and brings its own. The
  // count in size has to rise from 3 to 4 along with it.
  const stop = 'menu.4.name=关泵^menu.4.file={{0.2}}_0,^#$';
  const menu = simulator.readFile(series, path)!;
  simulator.writeFile(series, path, menu.replace('size=3', 'size=4').replace('#$', stop));
  // Only the first command is held; the one that follows it is answered normally.
  const release = simulator.hold({ code: '462' }, { times: 1 });
  await page.goto(address('house-detail', 1, { series, type: '3' }));
  // Start is tapped twice, then stop, then the link to another page, all while the first command
  // waits. The second start must not be sent again, so two messages are expected in the end and
  // not three.
  for (const name of ['开泵', '开泵', '关泵', '手动']) {
    await page.getByRole('button', { name: '菜单' }).click();
    await page.locator('ion-popover').getByRole('button', { name, exact: true }).click();
    // The menu must be gone before the next round, or the next tap could hit the one that is
    // closing.
    await expect(page.locator('ion-popover')).toBeHidden();
  }
  await expect(page).toHaveURL(/manual-command/);
  expect(simulator.received('462')).toEqual(['462|admin|{{0.2}}_15,']);
  release();
  const all = ['462|admin|{{0.2}}_15,', '462|admin|{{0.2}}_0,'];
  await expect.poll(() => simulator.received('462')).toEqual(all);
});

test('what moves bears the names that its controller tells now, or is locked', async ({
  page,
  simulator,
}) => {
  await signedIn(page);
  Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  // This first visit lets the pages learn the old name, which must not turn up again after the
  // output is renamed below.
  await page.goto(address('manual-command', 1));
  await expect(page.getByRole('switch', { name: '风机2', exact: true })).toBeEnabled();
  await page.goto(address('house-detail', 1));
  await settled(page);

  simulator.renameOutput(SITE, 2, '热风炉');
  const release = simulator.hold({ series: SITE, message: /nameconfig/ });
  for (const route of ['house-parameter', 'half-auto', 'manual-command']) {
    await page.goto(address(route, 1));
    await settled(page);
    await expect(screen(page).getByText('正在读取设备状态…')).toBeVisible();
    // While the names are being read, no page may show the old one, since it could now stand for
    // something else.
    await expect(screen(page).getByText('风机2')).toHaveCount(0);
  }
  // Without a name, an output bears its number and stays locked. Stopping must still be possible.
  await expect(screen(page).getByRole('switch', { name: '#2', exact: true })).toBeDisabled();
  await expect(screen(page).getByRole('button', { name: '停止' })).toBeEnabled();
  release();
  await expect(screen(page).getByRole('switch', { name: '热风炉', exact: true })).toBeEnabled();
});

test('relays without a name stay as they are', async ({ page, simulator }) => {
  await signedIn(page);
  const isNames = /nameconfig/;
  // Reading the names fails until silent is called, so the page has to cope with having none at
  // all.
  const silent = simulator.intercept({ series: SITE, message: isNames }, { reply: 'error' });
  await page.goto(address('manual-command', 1));
  await expect(page.getByText('没有名称的设备不能操作')).toBeVisible();
  await expect(page.getByRole('switch', { name: '#1', exact: true })).toBeDisabled();
  await expect(page.getByRole('button', { name: '开始' })).toBeDisabled();
  silent();
  await page.getByRole('button', { name: '重新读取' }).click();
  await expect(page.getByRole('switch', { name: '风机1', exact: true })).toBeEnabled();
  // Neither the locked page nor the second reading of the names may send a 015.
  expect(simulator.received('015')).toEqual([]);

  simulator.renameOutput(SITE, 1, '排风');
  await page.reload();
  await expect(page.getByRole('switch', { name: '排风', exact: true })).toBeEnabled();
});

test('a controller of the local network is configured at its own address', async ({ page }) => {
  const asked: string[] = [];
  // Listening starts before the page is opened, so that its first requests are recorded as well.
  // The host includes the port, which is why the check for the other address compares only the
  // beginning.
  page.on('request', (request) => asked.push(new URL(request.url()).host));
  const local = { series: '', address: '192.168.68.210:4000', local: '1' };
  await page.goto(address('auto-config2', 1, local));
  await expect(page.getByText('一号温室-1区')).toBeVisible();
  await expect.poll(() => asked).toContain('192.168.68.210:4000');
  expect(asked.some((host) => host.startsWith('192.168.68.200'))).toBe(false);
  await page.getByRole('button', { name: '辅助功能' }).click();
  await page.getByRole('button', { name: '重置配置' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('所有配置已经清理')).toBeVisible();
});

for (const edition of ['standard', 'pro'] as const) {
  test(`a configuration page opened for another zone brings that zone's settings (${edition})`, async ({
    page,
    simulator,
  }) => {
    await signedIn(page);
    const { route, series, file } = EDITIONS[edition];
    const first = simulator.readFile(series, file)!;
    // A string pattern replaces the first match alone, so 1.properties becomes 2.properties and
    // the rest of the path stays.
    const second = file.replace('1.', '2.');
    // Two air conditioners that can be told apart
    simulator.writeFile(series, second, first.replaceAll('空调1', '东墙空调'));
    const open = (zone: number) =>
      page.goto(address(`${route}/air-condition-config`, zone, { series }));
    await open(1);
    await expect(page.getByRole('button', { name: '空调1' })).toBeVisible();
    await open(2);
    await expect(page.getByRole('button', { name: '东墙空调' })).toBeVisible();
    await settled(page);
    await expect(screen(page).getByText('一号温室-2区')).toBeVisible();

    // The part is submitted on its own page first and written to the controller only from the main
    // page. Without going through both steps nothing would reach the file.
    await press(page, '提交');
    await press(page, '返回 / Back');
    await press(page, '保存并生效');
    await expect(page.getByText('更新成功!')).toBeVisible();
    expect(simulator.readFile(series, second)).toContain('东墙空调');
    // Zone 1 was open before and must keep its file to the last character.
    expect(simulator.readFile(series, file)).toBe(first);
  });
}

test('a choice left open is not made for the next zone', async ({ page }) => {
  await signedIn(page);
  await page.goto(address('half-auto', 1));
  await settled(page);
  // Whichever choice comes first will do: the dialog it opens is left unanswered when the zone
  // changes.
  await screen(page).locator('app-choice button:visible').first().click();
  await expect(page.getByRole('alertdialog')).toBeVisible();
  await page.goto(address('half-auto', 2));
  await settled(page);
  await expect(screen(page).getByText('一号温室-2区')).toBeVisible();
  // A count of zero is stricter than hidden: the dialog must be gone from the page altogether.
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});
