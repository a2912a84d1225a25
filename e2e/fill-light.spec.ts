/*
 * Sets up lamp rules through the pages as a grower would and checks that they reach the simulated
 * controller. The first test runs once per edition, because `submit` returns a differently written
 * file for each. The other tests use the pro edition and cover a refused query, a stored position
 * and a failed reading of the settings. An interception is registered before the step whose query
 * it is meant for.
 */
import { answer, choose, openHub, press, submit } from './config-pages';
import { expect, screen, test } from './fixture';

for (const edition of ['standard', 'pro'] as const) {
  test(`fill lights reach the controller (${edition})`, async ({ page, simulator }) => {
    await openHub(page, edition);
    await press(page, '补光与光周期');
    await press(page, '日中补光');
    await page.getByRole('checkbox', { name: '启动日中补光' }).check();
    await choose(page, '请选择日中补光条件', '根据室内光照补光');
    await page.getByLabel('室内光照低于').fill('500');
    await page.getByLabel('符合条件').fill('10');
    await press(page, '保存');
    // The upper limit is still empty, so this first save has to be turned down. The same press
    // succeeds once 900 is filled in.
    await answer(page, '室内光照的关闭补光条件不能为空');
    await page.getByLabel('室内光照高于').fill('900');
    await press(page, '保存');
    await answer(page, '已保存所有数据');
    await press(page, '返回 / Back');

    await press(page, '光周期补光');
    await choose(page, '设备名称', '补光灯3');
    // Only the hour is filled in, so the `00` minutes expected below come from the form itself.
    await screen(page).getByLabel('小时').fill('14');
    await press(page, '保存');
    await expect(page.getByRole('button', { name: '补光灯3 14:00' })).toBeVisible();
    // With this entry deleted the new lamp is the only one left, which is why it is expected at
    // index 0 in a list of size 1.
    await page.getByRole('button', { name: '补光灯1 08:30' }).click();
    await press(page, '删除');
    await answer(page, '您确定要删除该设备');
    await expect(page.getByRole('button', { name: '补光灯1 08:30' })).toBeHidden();
    await press(page, '返回 / Back');
    await press(page, '返回 / Back');

    const file = await submit(page, simulator, edition);
    const expected = { enable: '1', type: '1', min_light: '500', max_light: '900' };
    const lamp = { id: '27', name: '补光灯3', hours: '14', minutes: '00' };
    if (edition === 'pro') {
      const { fill_light, light } = JSON.parse(file);
      // Further fields may stand beside these four, whereas the list of lamps must match exactly.
      expect(fill_light.daily).toMatchObject(expected);
      expect(light.period).toEqual([{ ...lamp, offset: '27' }]);
    } else {
      // The standard edition's file is flat text split at `^`. The limit 500 becomes
      // `fill_light.daily.min_light=500` and the hour 14 becomes `light.period.0.hours=14`. Order
      // and other entries don't matter.
      const entries = [
        ...Object.entries(expected).map(([key, value]) => `fill_light.daily.${key}=${value}`),
        ...Object.entries(lamp).map(([key, value]) => `light.period.0.${key}=${value}`),
        'light.period.size=1',
      ];
      expect(file.split('^')).toEqual(expect.arrayContaining(entries));
    }
  });
}

test('the light of today is asked for, and a refusal is no darkness', async ({
  page,
  simulator,
}) => {
  await openHub(page, 'pro');
  await press(page, '补光与光周期');
  await press(page, '日落补光');
  const refuse = simulator.intercept({ code: '050' }, { reply: 'S05001' });
  await press(page, '查看本日光总量');
  await expect(page.getByText('后台修改失败')).toBeVisible();
  // Looked at after the failure has been told, since before any answer the sum would be hidden
  // anyway.
  await expect(page.getByText('今日光总量')).toBeHidden();
  refuse();
  await press(page, '查看本日光总量');
  await expect(page.getByText('今日光总量为12.345毫摩尔')).toBeVisible();
});

test('the position of a device is found and remembered', async ({ page, context }) => {
  await context.route(/export\/embed\.html/, (route) => route.fulfill({ body: 'map' }));
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 39.9, longitude: 116.4 });
  await openHub(page, 'pro');
  await press(page, '补光与光周期');
  await press(page, 'GPS位置设置');
  await press(page, '刷新位置');
  await expect(page.getByText('纬度：39.9')).toBeVisible();
  await expect(page.frameLocator('iframe').getByText('map')).toBeVisible();
  await press(page, '返回 / Back');
  // The refresh button is not pressed this time, so the longitude has to be there without it.
  await press(page, 'GPS位置设置');
  await expect(page.getByText('经度：116.4')).toBeVisible();
});

test('settings that could not be read are not shown as switched off', async ({
  page,
  simulator,
}) => {
  // Has to be in place before the hub opens, where the failure is told. It is not lifted, so both
  // pages below stay without settings.
  simulator.intercept({ code: '010', message: /config\/auto/ }, { reply: 'error' });
  await openHub(page, 'pro');
  await answer(page, '配置查询失败');
  await press(page, '补光与光周期');
  for (const name of ['日中补光', '光周期补光']) {
    await press(page, name);
    await expect(screen(page).getByText('尚未读取该设备的配置')).toBeVisible();
    await press(page, '返回 / Back');
  }
});
