/*
 * Tests the wall-sized dashboard: a line in the list chooses a zone or a machine, and the panels
 * beside it must follow that choice. The simulator supplies the values, and it can hold, refuse or
 * cut off answers, so that late, old and missing data can be staged. Where ageing or polling
 * matters, a fake clock is installed before the page opens, and requests are counted to show when
 * the page asks and when it is quiet. Machines appear in a frame of their own, whose messages must
 * still reach the user after it is closed.
 */
import type { Page } from '@playwright/test';
import { CLOUD_USER } from '../simulator';
import { answered, expect, settled, signIn, test } from './fixture';

test.use({ viewport: { width: 1920, height: 1080 } });

async function openDashboard(page: Page): Promise<void> {
  await signIn(page);
  await page.goto('#/desktop');
}

/**
 * Lines are found by part of their text. The temperatures serve as names here: 23.5℃ stands for
 * zone 1 of site 10000001 and 24.1℃ for its zone 2, so changed temperatures in the simulator would
 * break these tests.
 */
const line = (page: Page, text: string) =>
  page.getByRole('list').getByRole('button', { name: text });

test('shows the values, the drawing and the video of a chosen zone', async ({
  page,
  simulator,
}) => {
  // Without this the drawing would say 50%, as it does in the next test, so 70 proves that the
  // value came from this zone.
  simulator.zone('10000001', 2).positions[1] = 70;
  await openDashboard(page);
  // The wait is set up before the click and awaited later; set up afterwards, it could miss a
  // quick request.
  const stream = page.waitForRequest('http://127.0.0.1/live.m3u8');
  await line(page, '24.1℃').click();

  await expect(page.getByRole('heading', { name: '一号温室2区' })).toBeVisible();
  await expect(page.getByRole('definition').first()).toHaveText('24.1');
  const drawing = page.getByRole('img', { name: 'Greenhouse' });
  await expect(drawing).toContainText('内网 70%');
  await expect(page.getByRole('img', { name: '历史' }).locator('canvas')).toBeVisible();
  await stream;

  await drawing.click();
  await expect(page).toHaveURL(/#\/house-detail\?desktop=1&.*series=10000001&.*serial=2&/);
});

test('marks the drawing of a zone that refuses to tell its state', async ({ page, simulator }) => {
  // The clock has to be replaced before the page loads, or the page's timers would run on real
  // time.
  await page.clock.install();
  await openDashboard(page);
  await line(page, '24.1℃').click();
  const drawing = page.locator('app-live-values').filter({ has: page.locator('app-houseviser') });
  await expect(drawing).toContainText('内网 50%');
  simulator.refuseZoneQuery('10000001', '离线');
  // Nine steps of 5 seconds make 45 seconds. Going in steps lets answers arrive between the rounds
  // of asking, as they would in real time.
  for (let passed = 0; passed < 45; passed += 5) await page.clock.runFor(5000);
  await expect(drawing).toContainText(/旧数据.*内网 50%/);
  // All else is told as before.
  await expect(line(page, '24.1℃')).not.toHaveClass(/warning/);

  // The age belongs to the zone.
  await line(page, '23.5℃').click();
  // Zone 1 belongs to the same site but has not refused anything, so the mark must not be carried
  // over to it.
  await expect(drawing).toBeVisible();
  await expect(drawing).not.toContainText('旧数据');
});

test('drops what a zone answers after another was chosen', async ({ page, simulator }) => {
  simulator.zone('10000001', 1).positions[1] = 11;
  simulator.zone('10000001', 2).positions[1] = 70;
  await openDashboard(page);
  // Holds only the answer for zone 1. Zone 2 is chosen second but answered first, and the 11% of
  // zone 1 arrives when it is no longer wanted.
  const release = simulator.hold(/^310.*11$/);
  const late = answered(page, '31005admin11');
  await line(page, '23.5℃').click();
  await line(page, '24.1℃').click();
  const drawing = page.getByRole('img', { name: 'Greenhouse' });
  await expect(drawing).toContainText('内网 70%');
  release();
  // Without waiting for the late answer, the last check could pass before there was anything to
  // drop.
  await late;
  await expect(drawing).toContainText('内网 70%');
});

test('opens reports for the chosen zone only', async ({ page }) => {
  await openDashboard(page);
  const history = page.getByRole('button', { name: '历史数据' });
  await history.click();
  await expect(page.getByRole('alertdialog')).toContainText('请选择一个温室');
  await page.getByRole('button', { name: '取消' }).click();

  await line(page, '24.1℃').click();
  await history.click();
  await page.getByRole('button', { name: '日报表' }).click();
  await expect(page).toHaveURL(/#\/house-report-menu\/daily-report\?desktop=1$/);
  // The report's address carries no zone; the choice is found in local storage, where values are
  // strings, hence '2'.
  const zone = await page.evaluate(() => [localStorage['dev_series'], localStorage['dev_serial']]);
  expect(zone).toEqual(['10000001', '2']);
});

test('shows a machine on its own page, and the sites alone after it', async ({ page }) => {
  await openDashboard(page);
  await line(page, '水肥机[0]').click();
  await expect(page.getByTitle('水肥机')).toHaveAttribute(
    'src',
    /#\/fertilizer\?address=192\.168\.68\.201&series=20000001&usercode=admin$/,
  );
  const machine = page.frameLocator('iframe[title=水肥机]');
  const back = machine.getByRole('button', { name: '返回' });
  await machine.getByRole('button', { name: '功能菜单' }).click();
  await machine.getByRole('button', { name: '系统菜单' }).click();
  await machine.getByRole('button', { name: '历史' }).click();
  // One step back must leave both the history and the menus behind it: the first button shows
  // again and no way back is left.
  await back.click();
  await expect(machine.getByRole('button', { name: '功能菜单' })).toBeVisible();
  await expect(back).toHaveCount(0);
  await page.setViewportSize({ width: 1024, height: 768 });
  await expect(page.getByTitle('水肥机')).toBeInViewport({ ratio: 0.8 });

  await page.getByRole('button', { name: '实时数据' }).click();
  await expect(page.getByTitle('水肥机')).toBeHidden();
  await expect(page.getByText('表型状态')).toBeHidden();
  await page.getByRole('button', { name: '经营数据' }).click();
  await expect(page.getByText('B(75.0%)')).toBeVisible();
});

test('what a machine refuses is told, though its panel is closed by now', async ({
  page,
  simulator,
}) => {
  await openDashboard(page);
  await line(page, '水肥机[0]').click();
  const machine = page.frameLocator('iframe[title=水肥机]');
  // The command is held first and refused on release. The text after the bar is what the user gets
  // to read: S01|设备忙 ends up as 操作未成功：设备忙.
  const refuse = simulator.hold({ code: '462' }, { reply: 'S01|设备忙' });
  await machine.getByRole('button', { name: '冲洗', includeHidden: true }).press('Enter');
  // The panel may be closed only after the command has arrived; otherwise there might be nothing
  // to refuse.
  await expect.poll(() => simulator.received('462').length).toBe(1);
  await page.getByRole('button', { name: '经营数据' }).click();
  await expect(page.getByTitle('水肥机')).toBeHidden();
  refuse();
  await expect(page.locator('app-notice')).toContainText('操作未成功：设备忙');
  await expect(page.locator('iframe')).toHaveCount(0);
});

test("a machine's panel asks nothing while another page covers the wall", async ({
  page,
  simulator,
}) => {
  await page.clock.install();
  await openDashboard(page);
  await line(page, '水肥机[0]').click();
  const asked = () => simulator.received('001').length;
  await expect.poll(asked).toBeGreaterThan(0);
  await page.getByRole('button', { name: '修改密码' }).click();
  await expect(page).toHaveURL(/change-password/);
  await settled(page);
  // Counted after the page has settled, so that a request already under way is not taken for a new
  // one during the minute that follows.
  const before = asked();
  await page.clock.runFor(60_000);
  expect(asked()).toBe(before);
  await page.goBack();
  await expect.poll(asked).toBeGreaterThan(before);
});

test('counts no sales channel where the user has no business figures', async ({
  page,
  simulator,
}) => {
  const record = simulator.readUserRecord(CLOUD_USER.code)!;
  // Cuts off the last field together with its separator: a#b#c would become a#b. The record needs
  // at least one # for this.
  simulator.writeUserRecord(CLOUD_USER.code, record.slice(0, record.lastIndexOf('#')));
  await openDashboard(page);
  await page.getByRole('button', { name: '经营数据' }).click();
  // The anchors keep counts such as 10个 from matching.
  await expect(page.getByRole('definition').filter({ hasText: /^0个$/ })).toHaveCount(2);
});

test('turns old values red when a site falls silent, and asks nothing once left', async ({
  page,
  simulator,
}) => {
  await page.clock.install();
  await openDashboard(page);
  await line(page, '24.1℃').click();
  simulator.unplug('10000001');
  // Time is advanced by 15 seconds per attempt until the line turns red. The short timeout inside
  // makes a failed attempt give way quickly to the next one.
  await expect(async () => {
    await page.clock.runFor(15_000);
    await expect(line(page, '24.1℃')).toHaveClass(/warning/, { timeout: 500 });
  }).toPass();
  await expect(page.getByRole('heading', { name: '一号温室2区' })).toContainText('旧数据');

  await page.goBack();
  await expect(page.locator('app-desktop')).toHaveCount(0);
  const asked = simulator.received('308').length;
  // Shows that the page did poll before it was left; without this, the equal counts below could
  // hold for a page that never asked.
  expect(asked).toBeGreaterThan(1);
  await page.clock.runFor(60_000);
  expect(simulator.received('308')).toHaveLength(asked);
});
