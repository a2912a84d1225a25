import { EDITIONS, choose, openHub, press, submit } from './config-pages';
import { expect, settled, signIn, tap, test } from './fixture';

for (const edition of ['standard', 'pro'] as const) {
  test(`edits outlive a reload on a deep page, and another zone (${edition})`, async ({
    page,
    simulator,
  }) => {
    const { series, file, route } = EDITIONS[edition];
    simulator.writeFile(series, file.replace('1.', '2.'), simulator.readFile(series, file)!);
    const lamp = page.getByRole('button', { name: '补光灯3 14:00' });
    await openHub(page, edition, '/feed-light-config/light-period');
    await choose(page, '设备名称', '补光灯3');
    await page.getByLabel('小时').fill('14');
    await press(page, '保存');
    await expect(lamp).toBeVisible();
    await page.reload();
    await expect(lamp).toBeVisible();
    await page.goBack();
    await expect(page).toHaveURL(/feed-light-config\?/);

    await page.goto(`#/${route}?series=${series}&serial=2&usercode=admin&name=1`);
    await expect(page.getByText('1-2区')).toBeVisible();
    await page.goBack();
    await press(page, '光周期补光');
    await expect(lamp).toBeVisible();
    await press(page, '返回 / Back');
    await press(page, '返回 / Back');

    expect(await submit(page, simulator, edition)).toMatch(/name"?[:=] ?"?补光灯3/);
  });
}

test('pages left by their arrow are not opened again by the back key of the phone', async ({
  page,
}) => {
  await signIn(page);
  await tap(page.getByRole('button', { name: '一号温室-1区' }));
  await press(page, '菜单');
  await press(page, '自动');
  for (const name of ['光照控制', '约束', '警报']) {
    await press(page, name);
    await press(page, '返回 / Back');
    await expect(page).toHaveURL(/#\/auto-config\?/);
  }
  await press(page, '约束');
  await page.reload();
  await expect(page).toHaveURL(/restrain-config/);
  await press(page, '返回 / Back');
  await expect(page).toHaveURL(/#\/auto-config\?/);
  await page.goBack();
  await expect(page).toHaveURL(/#\/house-detail\?/);
  await settled(page);
  await page.goBack();
  await expect(page).toHaveURL(/#\/home-page$/);
  await settled(page);

  // Without a page before it, the arrow opens the one to return to.
  await page.goto('about:blank');
  await page.goto('./#/half-auto?series=10000001&serial=1&usercode=admin&name=1');
  await press(page, '返回 / Back');
  await expect(page).toHaveURL(/#\/house-detail\?/);
});
