/*
 * Walks through one long working day in a phone-sized window: moving a vent by hand, changing a
 * temperature rule, and running the fertigation machine. Each part acts through the pages and then
 * reads the result from the simulator's own state or file. Since the answers are slow, state is
 * polled rather than read once.
 */
import { EDITIONS, answer } from './config-pages';
import { SITE } from './machine-page';
import { expect, press, screen, signIn, tap, test } from './fixture';

test.use({ viewport: { width: 360, height: 740 } });

test('a grower’s day on a phone, with devices that take a second', async ({ page, simulator }) => {
  const { series, file } = EDITIONS.standard;
  // The empty filter names no code or device, so the delay is not tied to one kind of message.
  simulator.intercept({}, { delayMs: 1000 });
  const back = () => press(page, '返回 / Back');
  const fromMenu = async (entry: string) => {
    await press(page, '菜单');
    await page.getByRole('button', { name: entry, exact: true }).click();
  };
  await signIn(page);

  // The climate, and the vents by hand
  await tap(page.getByRole('button', { name: '一号温室-1区' }));
  await expect(screen(page).getByText('[自动][在线]')).toBeVisible();
  await fromMenu('手动');
  // The simulator's own object, not a copy: the polls below see its mode go to 1 on start and back
  // to 0 on stop.
  const zone = simulator.zone(series, 1);
  await screen(page).getByRole('switch', { name: '天窗开' }).click();
  await press(page, '开始');
  await expect.poll(() => [zone.mode, zone.relayBank.includes('1')]).toEqual([1, true]);
  await press(page, '停止');
  await expect.poll(() => zone.mode).toBe(0);
  await back();

  // A rule for the temperature
  await fromMenu('自动');
  await press(page, '温湿度控制');
  await press(page, '所有时间');
  // Rules are labelled by a time such as 08:00:00, and the first one listed is opened.
  await screen(page)
    .getByRole('button', { name: /^\d\d:\d\d:\d\d$/ })
    .first()
    .click();
  await page.getByLabel('启动温度:').fill('18.3');
  await page.getByLabel('回撤温度:').fill('1');
  await page.getByRole('checkbox', { name: '风机2' }).check();
  await press(page, '添加');
  await back();
  await press(page, '保存并生效');
  await answer(page, '更新成功');
  // The file holds tenths of a degree: 18.3 is written as 183.
  expect(simulator.readFile(series, file)).toMatch(/rule\.1\.group\.1\.rule\.\d+\.value=183/);
  await back();
  await back();

  // A fertigation run
  const machine = simulator.machine(SITE);
  machine.open.clear();
  await tap(page.getByRole('button', { name: '水肥机' }));
  await page.getByRole('button', { name: '菜单' }).click();
  await page.getByText('系统菜单').click();
  await page.getByText('手动', { exact: true }).click();
  for (const name of ['*总阀', '东1']) {
    await screen(page).getByRole('switch', { name, exact: true }).click();
  }
  await page.getByLabel('定时灌溉 秒').fill('600');
  await press(page, '开始');
  // The 600 seconds entered arrive as 600,000 milliseconds.
  await expect.poll(() => machine.run).toMatchObject({ milliseconds: 600_000 });
  await press(page, '停止');
  await expect.poll(() => machine.run).toBeUndefined();
});
