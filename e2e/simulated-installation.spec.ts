/*
 * Runs the wide desktop against the simulator with no proxy, as a plain start would. One test
 * looks at the pages that stand in for other programs, the other at a renaming that has to reach
 * both the device and the cloud.
 */
import { CLOUD_USER } from '../simulator';
import { answered, expect, press, signIn, test, told } from './fixture';

// As for somebody who has just started it: the browser finds nothing but the one port.
test.use({ viewport: { width: 1920, height: 1080 }, proxy: ({ port: _ }, use) => use(undefined) });

test('what belongs to other programs says so, with the name of the site', async ({
  page,
  simulator,
}) => {
  const record = simulator.readUserRecord(CLOUD_USER.code)!;
  // The name now contains markup. It has to appear letter by letter in the heading; if it were
  // parsed as HTML, the tags would be missing from the text.
  simulator.writeUserRecord(CLOUD_USER.code, record.replace('二号温室', '<i>二号</i>温室'));
  await signIn(page);
  const shown = page.frameLocator('iframe[title=画面]').locator('body');
  await press(page, '大屏');
  await expect(shown).toContainText('a screen drawn in the web editor');
  await press(page, '说明');
  await expect(shown).toContainText('a help page of your own');
  await page.getByRole('listitem').filter({ hasText: '二号' }).first().click();
  await expect(shown.getByRole('heading')).toHaveText('<i>二号</i>温室');
  await expect(shown).not.toContainText('123456');
});

test('an output is renamed, and the cloud drops the old name', async ({ page, simulator }) => {
  await signIn(page);
  await page.getByRole('listitem').filter({ hasText: '一号温室-1' }).click();
  const site = page.frameLocator('iframe[title=站点]');
  await site.getByRole('button', { name: '菜单' }).click();
  await site.getByRole('button', { name: '设备改名' }).click();
  await site.getByRole('button', { name: '0 风机1' }).click();
  await site.getByLabel('开关现名:').fill('东风机');
  // Set up before the submission so that the answer cannot slip by. %23 is an encoded #.
  const dropped = answered(page, '905%23');
  await site.getByRole('button', { name: '提交' }).click();
  await told(page, '更新完成');
  await dropped;
  await expect(page.getByText('云端的旧名称未能清除')).toBeHidden();
  // Exactly one name may be dropped, and just once.
  expect(simulator.cloud.dropped).toEqual(['10000001_010_ui_nameconfig']);
});
