import { EDITIONS, choose, openHub, press, submit } from './config-pages';
import { expect, test } from './fixture';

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
