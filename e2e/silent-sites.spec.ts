/*
 * Checks that sites which never answer hold up neither the rest nor the browser. Before each test
 * the user's record is replaced by seven silent sites and one that answers, placed last, so
 * whatever waits for its turn behind the silent ones would show.
 */
import { CLOUD_USER } from '../simulator';
import { acceptUser, expect, signIn, test } from './fixture';

test.use({ viewport: { width: 1920, height: 1080 } });

const SILENT = ['10000101', '10000102', '10000103', '10000104', '10000105', '10000106', '10000107'];

test.beforeEach(({ simulator }) => {
  const sites = [...SILENT, '10000001'].map((series) => `#${series}||admin|123456|S${series}|0|`);
  simulator.writeUserRecord(CLOUD_USER.code, 'abc123' + sites.join(''));
  for (const series of SILENT) simulator.neverAnswer({ series });
});

test('silent sites hold up neither the values of another nor a command to it', async ({ page }) => {
  await signIn(page);
  await page.getByRole('button', { name: '下一页' }).click();
  await page.getByRole('listitem').filter({ hasText: '23.5' }).click();
  const panel = page.frameLocator('iframe[title=站点]');
  await panel.getByRole('button', { name: '菜单' }).click();
  await panel.getByRole('button', { name: '开泵' }).click();
  await expect(page.getByText('指令[开泵]发送成功')).toBeVisible();
});

test('what a page has asked ends with it', async ({ page, simulator }) => {
  await acceptUser(page, SILENT[0]!);
  await page.goto(`#/house-detail?series=${SILENT[0]}&serial=1&usercode=admin&type=0`);
  await expect.poll(() => simulator.received('310', SILENT[0])).toHaveLength(1);
  // Waiting starts before the page is left, or the event could be missed. A request the page
  // aborts is reported as failed, and its body tells which site it was for.
  const givenUp = page.waitForEvent('requestfailed');
  await page.goto('#/login');
  expect((await givenUp).postData()).toContain(SILENT[0]);
});
