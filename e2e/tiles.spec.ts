/*
 * Signs in to the page of tiles and checks it together with the frames it opens beside them,
 * against a simulator that can hold back, refuse or leave out answers. openTiles brings a test to
 * the full list, openFan goes on inside a frame to a switch that can be pressed, and shownIn tells
 * from a frame's address which page it was given. Where the order of events matters, an answer is
 * held before the click that asks for it and let go after the user has moved on.
 */
import type { Locator, Page } from '@playwright/test';
import { answered, expect, settled, signIn, test, told } from './fixture';

test.use({ viewport: { width: 1920, height: 1080 } });

async function openTiles(page: Page): Promise<void> {
  await signIn(page);
  // The count in the button shows that all seven sites are known; a test that went on earlier
  // might miss its tile.
  await expect(page.getByRole('button', { name: '全部[7]' })).toBeVisible();
}

/**
 * Matches part of the text and is looked up anew at each use, so the name must fit one tile on the
 * current page: a click on two matches fails.
 */
const tile = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name });

/** A switch on the manual page of the first zone, in the frame beside the tiles. */
async function openFan(page: Page): Promise<Locator> {
  await tile(page, '一号温室-1').click();
  const site = page.frameLocator('iframe[title=站点]');
  await site.getByRole('button', { name: '菜单' }).click();
  await site.getByRole('button', { name: '手动', exact: true }).click();
  const fan = site.getByRole('switch', { name: '风机2', exact: true });
  await expect(fan).toBeEnabled();
  return fan;
}

/** Route and query of a frame's page. */
async function shownIn(page: Page, frame: string) {
  // The route starts after #/ and ends at the question mark: #/house-detail?serial=3 gives {
  // route: 'house-detail', serial: '3' }. The address is read once, without retry, so a caller
  // must know that the frame already has its new page.
  const address = (await page.getByTitle(frame).getAttribute('src')) ?? '';
  const [route, query] = address.slice(address.indexOf('#/') + 2).split('?');
  return { route, ...Object.fromEntries(new URLSearchParams(query)) };
}

test('tiles show what each zone and machine says now', async ({ page, simulator, context }) => {
  simulator.setZoneOnline('10000001', 2, false);
  await openTiles(page);
  await expect(tile(page, '一号温室-1')).toContainText(/\[自动\] *在线.*23\.5.*61\.8.*450.*12000/);
  await expect(tile(page, '一号温室-2')).toContainText('离线');
  await expect(tile(page, '水肥机')).toContainText('在线');

  const cookie = (await context.cookies()).find(({ name }) => name === 'x_houses')?.value ?? '';
  // This check gives the next one its worth: a cookie without any houses in it would pass that one
  // as well.
  expect(decodeURIComponent(cookie)).toContain('10000001|192.168.68.200|admin||一号温室|0|');
  expect(decodeURIComponent(cookie)).not.toMatch(/abc123|123456/);
});

test('filters and pages lead through the tiles', async ({ page }) => {
  await openTiles(page);
  await page.getByRole('button', { name: '下一页' }).click();
  await expect(page.getByRole('listitem')).toHaveText([/气象站.*无数据,请检查网络及配置/]);
  await page.getByRole('button', { name: '上一页' }).click();
  await expect(page.getByRole('listitem')).toHaveCount(6);

  // There are two pages, so 9 is brought down to 2, in the text and in the field.
  await page.getByLabel('页码').fill('9');
  await page.getByRole('button', { name: 'Go' }).click();
  await expect(page.getByText('2/2')).toBeVisible();
  await expect(page.getByLabel('页码')).toHaveValue('2');

  // Filtered while page 2 is open: six sites fill one page, so the page number has to fall back to
  // 1.
  await page.getByRole('button', { name: '在线[6]' }).click();
  await expect(page.getByText('1/1')).toBeVisible();
  await page.getByRole('button', { name: '离线[1]' }).click();
  await expect(page.getByRole('listitem')).toHaveText([/气象站/]);
});

test('a tile opens its site, and the newest choice wins', async ({ page, simulator }) => {
  await openTiles(page);
  await tile(page, '一号温室-3').click();
  await expect(page.getByTitle('站点')).toBeVisible();
  const zone = { series: '10000001', serial: '3', name: '一号温室', usercode: 'admin' };
  expect(await shownIn(page, '站点')).toMatchObject({ route: 'house-detail', ...zone });
  expect(await shownIn(page, '图表')).toMatchObject({ route: 'house-chart', ...zone });

  // The names of the greenhouse come when the user has long gone on to the machine.
  const release = simulator.hold({ code: '311', series: '10000001' });
  const late = answered(page, '<arg0>10000001</arg0><arg1>311');
  // Until then no other zone's page takes commands beside the marked tile. The new one may not wait for them long.
  const isGone = page.waitForFunction(() => !document.querySelector('[title=站点]'));
  await tile(page, '一号温室-1').click();
  // The watch began before the click, because the frame may be gone for a moment only and a later
  // look could find the next one.
  await isGone;
  expect(await shownIn(page, '图表')).toMatchObject({ serial: '1' });
  await tile(page, '水肥机').click();
  // The names now arrive for a zone that is no longer chosen. The checks wait for that answer, as
  // before it they would prove nothing about it.
  release();
  await late;
  const machine = { series: '20000001', name: '水肥机' };
  expect(await shownIn(page, '站点')).toMatchObject({ route: 'fertilizer', ...machine });
  expect(await shownIn(page, '图表')).toMatchObject({
    route: 'fertilizer/ferti-chart',
    ...machine,
  });
});

test('a zone in a frame goes by the names given there, also after a step back', async ({
  page,
}) => {
  await openTiles(page);
  await tile(page, '一号温室-1').click();
  const site = page.frameLocator('[title=站点]');
  const zone = site.locator('app-house-detail');
  await expect(zone).toContainText('风机1');
  await site.getByRole('button', { name: '菜单' }).click();
  await site.getByRole('button', { name: '设备改名' }).click();
  await site.getByRole('button', { name: '0 风机1' }).click();
  await site.getByLabel('开关现名:').fill('东风机');
  await site.getByRole('button', { name: '提交' }).click();
  await told(page, '更新完成');
  // Steps made in a frame belong to the history of the whole window, so this takes the frame back,
  // not the tiles.
  await page.evaluate(() => history.back());
  await expect(zone).toBeVisible();
  await expect(zone).toContainText('东风机');
});

test('a site that is renamed beside the tiles has its new name there at once, and its values', async ({
  page,
  simulator,
}) => {
  await openTiles(page);
  // From now on this device gives no new readings, so the 23.5 on the renamed tile has to be
  // carried over from before.
  simulator.neverAnswer({ code: '054', series: '10000001' });
  await page.getByRole('button', { name: '参数配置' }).click();
  const sites = page.frameLocator('[title=站点]');
  await sites.getByRole('button', { name: '一号温室' }).click();
  await sites.getByRole('textbox', { name: '站点名称:' }).fill('东温室');
  await sites.getByRole('button', { name: '保存' }).click();
  await expect(tile(page, '东温室-1')).toContainText('23.5');
  await tile(page, '东温室-1').click();
  await expect(page.getByTitle('图表')).toBeVisible();
  expect(await shownIn(page, '图表')).toMatchObject({ series: '10000001', name: '东温室' });
});

test('what was switched in a frame is sent, though another site is chosen meanwhile', async ({
  page,
  simulator,
}) => {
  const zone = Object.assign(simulator.zone('10000001', 1), { mode: 1 });
  await openTiles(page);
  const fan = await openFan(page);
  const release = simulator.hold({ code: '009' });
  await fan.click();
  await expect(fan).toHaveAttribute('aria-busy', 'true');
  await tile(page, '水肥机').click();
  // Two frames belong to the machine; the third is the zone's, kept while its command is
  // unanswered. After the answer it goes, and one frame is left for the page opened last.
  await expect(page.locator('iframe')).toHaveCount(3);
  await page.getByRole('button', { name: '说明' }).click();
  release();
  await expect.poll(() => zone.relayBank).toBe('1100000000000000');
  await expect(page.locator('iframe')).toHaveCount(1);
});

test('what a device refuses is told beside the tiles, though another site is shown by now', async ({
  page,
  simulator,
}) => {
  Object.assign(simulator.zone('10000001', 1), { mode: 1 });
  await openTiles(page);
  const fan = await openFan(page);
  const refuse = simulator.hold({ code: '015' }, { reply: 'S01501000' });
  await fan.click();
  // The request must have reached the device before the zone is left, so that the refusal comes
  // for a site no longer shown.
  await expect.poll(() => simulator.received('015').length).toBeGreaterThan(0);
  await tile(page, '二号温室-1').click();
  refuse();
  const notice = page.locator('app-notice').getByText('一号温室-1区 手动控制: 操作未成功');
  await expect(notice).toBeInViewport({ ratio: 1 });
});

test('what was typed beside the tiles does not go without a word', async ({ page }) => {
  await openTiles(page);
  const menu = page.getByRole('navigation', { name: '菜单' }).getByRole('button');
  // The first way is the tile that is already open: choosing it again drops the entry too.
  const ways = [tile(page, '一号温室-1'), tile(page, '一号温室-2'), menu.first()];
  for (const elsewhere of ways) {
    await tile(page, '一号温室-1').click();
    const site = page.frameLocator('iframe[title=站点]');
    for (const name of ['菜单', '自动', '警报']) {
      await site.getByRole('button', { name, exact: true }).click();
    }
    await site.getByRole('textbox').fill('30.5');
    await elsewhere.click();
    await told(page, '刚才输入的内容没有保存，已放弃');
  }
});

test('whoever looks again asks all sites at once, silent ones too', async ({ page, simulator }) => {
  // Installed before the page loads, so that its timers run on this clock. Later it is moved 300
  // seconds in 30 steps of 10, past two rounds of 120 seconds, with room for real answers between
  // the steps.
  await page.clock.install();
  await openTiles(page);
  simulator.unplug('10000001');
  const silent = simulator.neverAnswer({ series: '20000001' });
  // Rounds follow each other at two minutes.
  for (let passed = 0; passed < 300; passed += 10) await page.clock.runFor(10_000);
  await expect(tile(page, '一号温室-1')).toContainText('旧数据');
  await expect(tile(page, '水肥机')).toContainText('旧数据');
  simulator.plugIn('10000001');
  silent();
  // Stands for a user coming back to the window. No clock step follows, so the tiles must recover
  // through this event and not through the next round.
  await page.evaluate(() =>
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true })),
  );
  await expect(tile(page, '一号温室-1')).toContainText('在线');
  await expect(tile(page, '水肥机')).toContainText('在线');
});

test('a drawn screen opens in the web editor with the password of its device', async ({ page }) => {
  await openTiles(page);
  await tile(page, '二号温室-1').click();
  expect(await shownIn(page, '画面')).toMatchObject({
    route: 'show',
    json: 'userconf/13900000001/10000002_1.json',
    xpwd: '123456',
  });
});

test("the user's own menu opens screens and the account's pages", async ({ page }) => {
  await openTiles(page);
  await page.getByRole('button', { name: '大屏' }).click();
  // Compared in full, so any further parameter in the address would fail.
  expect(await shownIn(page, '画面')).toEqual({ route: 'show', json: 'demo.json', CHG: '1' });
  await page.getByRole('button', { name: '修改密码' }).click();
  expect(await shownIn(page, '站点')).toEqual({ route: 'change-password', CPYH: 'T' });
  await expect(page.getByTitle('图表')).toHaveCount(0);
});

test('the local list opens its devices; without it the one machine opens', async ({
  page,
  simulator,
}) => {
  await page.goto('#/locale-devices?series=20000001&usercode=admin');
  await page.getByRole('button', { name: '水肥机' }).click();
  await expect(page).toHaveURL(/#\/fertilizer\?address=192\.168\.68\.201&usercode=admin&local=1/);

  simulator.removeFile('20000001', 'config/machines.json');
  await page.goto('#/locale-devices?series=20000001&usercode=li');
  await expect(page).toHaveURL(/#\/fertilizer\?address=192\.168\.68\.201&usercode=li&local=1/);
  await settled(page);
  // Back leads to the machine of the first visit, not to the list: a list that opens the machine
  // by itself must leave no step in the history, or it would send the user forward again.
  await page.goBack();
  await expect(page).toHaveURL(/#\/fertilizer\?.*usercode=admin/);
});

test('all tiles of a page fit a small screen, their values in line', async ({
  page,
  simulator,
}) => {
  // The zones differ in one reading, 612 against 600. The 12000 after it must still start at the
  // same x in both tiles.
  const reply = 'S1#1#0|235#612#450#12000^2#1#0|235#600#450#12000^';
  simulator.intercept({ code: '054', series: '10000002' }, { reply });
  await page.setViewportSize({ width: 1440, height: 900 });
  await openTiles(page);
  await expect(tile(page, '水肥机')).toBeInViewport({ ratio: 1 });
  const light = (name: string) => tile(page, name).getByText('12000').boundingBox();
  expect((await light('二号温室-2'))?.x).toBe((await light('二号温室-1'))?.x);
});

test('a low window leaves room for the switches of a zone, and the chart below', async ({
  page,
}) => {
  await page.setViewportSize({ width: 960, height: 600 });
  await openTiles(page);
  const fan = await openFan(page);
  await expect(fan).toBeInViewport({ ratio: 1 });
  // The wheel scrolls what lies under the pointer, hence the move to the lower edge first. The
  // choice afterwards must bring the site frame back into view.
  await page.mouse.move(600, 590);
  await page.mouse.wheel(0, 600);
  await expect(page.getByTitle('图表')).toBeInViewport({ ratio: 1 });
  await tile(page, '一号温室-2').click();
  await expect(page.getByTitle('站点')).toBeInViewport({ ratio: 1 });
});

for (const [width, height] of [
  [360, 740],
  [740, 360],
] as const) {
  test(`on a phone of ${width} x ${height} a chosen site comes into view`, async ({ page }) => {
    await openTiles(page);
    // Shrunk after the tiles are open, so the choice itself has to bring the frame into view.
    await page.setViewportSize({ width, height });
    await tile(page, '二号温室-1').click();
    await expect(page.getByTitle('画面').or(page.getByTitle('站点'))).toBeInViewport({
      ratio: 0.8,
    });
  });
}
