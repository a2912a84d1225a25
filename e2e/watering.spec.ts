/*
 * Works through the settings pages of a controller in two editions, whose configuration files
 * differ: the pro one is JSON, the standard one has lines of key and value. A test opens the hub,
 * changes something on a page below it, returns and calls `submit`, which yields the file as the
 * controller received it. Other tests talk to the controller at once, by message codes, and let
 * the simulator refuse, cut or hold back an answer to see what the page then claims. The simulator
 * keeps the files by series, so each test first picks the series of its edition.
 */
import { EDITIONS, answer, choose, openHub, press, submit } from './config-pages';
import { expect, screen, test } from './fixture';

for (const edition of ['standard', 'pro'] as const) {
  test(`watering by humidity reaches the controller (${edition})`, async ({ page, simulator }) => {
    // Both editions get the same names for their outputs, so that one set of labels serves both
    // runs. For the pro edition this writes the file back unchanged.
    const names = simulator.readFile(EDITIONS.pro.series, 'config/nameconfig.properties')!;
    simulator.writeFile(EDITIONS[edition].series, 'config/nameconfig.properties', names);
    await openHub(page, edition);
    await press(page, '浇水任务');
    await expect(page.getByRole('radio', { name: '土壤传感器1' })).toBeChecked();
    await expect(page.getByRole('checkbox', { name: '浇水3' })).toBeChecked();

    await page.getByRole('checkbox', { name: '浇水10' }).check();
    await page.getByLabel('当湿度条件').fill('7.25');
    await page.getByLabel('将持续').fill('0.5');
    await press(page, '保存');
    await answer(page, '土壤传感器1信息保存完成！');
    await press(page, '返回 / Back');
    const file = await submit(page, simulator, edition);
    // Wetness is stored in hundredths, 7.25 as 725, and the duration sixtyfold, 0.5 as 30. In
    // `control` each character stands for one valve, counted from the left: the third was set
    // before, and checking 浇水10 sets the tenth.
    const stored = { dev: '4', wet: '725', duration: '30', control: '1010000001000000' };
    // The same rule in both files: the JSON array counts from 0, the keys of the other file from
    // 1.
    if (edition === 'pro') expect(JSON.parse(file).rules[3]).toEqual(stored);
    else
      for (const [key, value] of Object.entries(stored)) {
        expect(file).toContain(`rule.4.${key}=${value}`);
      }
  });
}

test('a controller without a place for a sensor is said to have none', async ({
  page,
  simulator,
}) => {
  const { series, file } = EDITIONS.pro;
  // The file is JSON followed by an end mark, which has to come off before parsing and go back on
  // when writing.
  const document = JSON.parse(simulator.readFile(series, file)!.split('#$')[0]!);
  // The first soil sensor has its rule at index 3, so an array of four ends right behind it and
  // leaves the second sensor without a place.
  document.rules.length = 4;
  simulator.writeFile(series, file, `${JSON.stringify(document)}#$`);
  await openHub(page, 'pro');
  await press(page, '浇水任务');
  await page.getByRole('radio', { name: '土壤传感器2' }).check();
  await page.getByRole('checkbox', { name: '浇水3' }).check();
  await page.getByLabel('当湿度条件').fill('20');
  await page.getByLabel('将持续').fill('5');
  await press(page, '保存');
  await answer(page, '控制器的配置里没有这个土壤传感器的位置');
});

test('timed jobs change on screen when the controller has changed them', async ({
  page,
  simulator,
}) => {
  const { series } = EDITIONS.pro;
  await openHub(page, 'pro');
  await press(page, '浇水任务');
  await page.getByText('按时间').click();
  // Chooses the valve and then the date part by part. The parts go in as they are written, with
  // leading zeros, since they must match the options.
  const pick = async (day: string) => {
    await page.getByRole('radio', { name: '浇水3' }).check();
    const parts = ['年', '月', '日'];
    for (const [i, text] of day.split('-').entries()) {
      await page.getByLabel(`浇水日期： ${parts[i]}`).selectOption(text);
    }
  };
  const row = (text: string) => page.getByRole('button', { name: text });

  // A day without a job: the answer names the day on which this valve has one.
  await pick('2026-05-01');
  await press(page, '查找');
  await answer(page, '03号浇水设备在 20240501  日期才有任务');
  await page.getByLabel('任务开始时间 时').selectOption('08');
  await page.getByLabel('任务结束时间 时').selectOption('09');
  await press(page, '添加');
  await answer(page, '添加浇水任务成功！');
  await expect(row('1 20260501 08:00 09:00')).toBeVisible();

  await expect(page.getByRole('heading', { name: '浇水3' })).toBeVisible();

  // The controller keeps one job for each valve and day: the list shows which.
  await page.getByLabel('任务开始时间 时').selectOption('10');
  await page.getByLabel('任务结束时间 时').selectOption('11');
  await press(page, '添加');
  await answer(page, '添加浇水任务成功！');
  // The second job has taken the place of the first. Had it been added beside it, the locator
  // would match two rows and fail. The text has no spaces here because it joins the cells, unlike
  // the accessible name used by `row`.
  await expect(row('20260501')).toHaveText('12026050110:0011:00');

  // The controller refuses. The page must show the reason it gives and leave the job on its day,
  // not move it to 20260502.
  const heal = simulator.intercept({ code: '014', series }, { reply: 'S014010012控制器忙' });
  await press(page, '顺延一天');
  await answer(page, '控制器忙');
  await expect(row('1 20260501 10:00 11:00')).toBeVisible();
  heal();

  // No answer, and nothing done: the next try needs no new choice.
  simulator.intercept({ code: '014', series }, { reply: '', times: 1 });
  // An empty answer, just once. The row must stay chosen, which `aria-pressed` shows.
  await press(page, '顺延一天');
  await answer(page, '后台出错，请稍后再试！');
  await expect(row('1 20260501 10:00 11:00')).toHaveAttribute('aria-pressed', 'true');

  // The controller has done it, but its answer is lost.
  simulator.intercept(
    { code: '014', series },
    { reply: async (_, next) => (await next()).slice(0, 3), times: 1 },
  );
  // The job is really deleted, and the page gets just the first three characters of the answer. It
  // reports an error, yet the row has to vanish, because the list must show what the controller
  // holds.
  await press(page, '删除');
  await answer(page, '后台出错，请稍后再试！');
  await expect(row('1 20260501 10:00 11:00')).toBeHidden();

  // Done, but how the list stands now is not known.
  const silence = simulator.intercept({ code: '013', series }, { status: 500 });
  await press(page, '添加');
  await answer(page, '添加浇水任务成功！\n但任务列表未能读取');
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  silence();
  await press(page, '查找');
  await answer(page, '查找成功');
  await expect(row('1 20260501 10:00 11:00')).toBeVisible();
});

test('settings that were not read are not taken for none', async ({ page, simulator }) => {
  simulator.answerNothing({ code: '010', series: EDITIONS.pro.series });
  await openHub(page, 'pro');
  await answer(page, '配置查询失败');
  // Each entry is the path of menus to one page. The pages must say that nothing was read, and not
  // show empty settings that a user could save over the real ones.
  for (const menu of [['浇水任务'], ['外设管理', '空调设置'], ['外设管理', '植物工厂设置']]) {
    for (const entry of menu) await press(page, entry);
    await expect(screen(page).getByText('尚未读取该设备的配置')).toBeVisible();
    await press(page, '返回 / Back');
    // Returning brings the failure up again, and it has to be answered before the next menu can be
    // pressed.
    await answer(page, '配置查询失败');
  }
});

test('air conditioners are listed, asked for their state and switched', async ({
  page,
  simulator,
}) => {
  const { series } = EDITIONS.standard;
  await openHub(page, 'standard');
  await press(page, '外设管理');
  await press(page, '空调设置');
  await page.getByRole('button', { name: '3 空调1' }).click();
  await choose(page, '模式', '制热');
  await page.getByRole('textbox', { name: '温度' }).fill('26');
  // No fan speed is chosen yet, so nothing may be sent. The two messages counted below confirm it.
  await press(page, '开');
  await expect(page.getByText('请选择风速')).toBeVisible();
  await choose(page, '风速', '高');
  await press(page, '开');
  await expect(page.getByText('发送成功，请刷新状态')).toBeVisible();
  await press(page, '刷新状态');
  await expect(page.getByText('状态:手动开,模式:制热,温度:26℃,风速:高,当前开机')).toBeVisible();
  // The request for the state now stays open for good. Switching off must not queue behind it.
  simulator.neverAnswer({ code: '318', series });
  await press(page, '刷新状态');
  await press(page, '关');
  await expect
    .poll(() => simulator.received('319', series))
    .toEqual(['319#3#1#2#26#3#', '319#3#2#0#0#0#']);

  await page.getByRole('textbox', { name: '地址' }).fill('5');
  // The equals sign separates key from value in this edition's file. The submit is refused, and
  // the form stays so that the name can be corrected.
  await page.getByRole('textbox', { name: '名称' }).fill('空调=2');
  await press(page, '保存');
  await press(page, '提交');
  await answer(page, '配置保存失败');
  await page.getByRole('textbox', { name: '名称' }).fill('空调2');
  await press(page, '提交');

  // What is saved is the unit that the address names, and so the marked one.
  const marked = page.locator('app-rule-list [aria-pressed=true]');
  await expect(marked).toContainText('空调2');
  await page.getByRole('textbox', { name: '地址' }).fill('3');
  await expect(marked).toContainText('空调1');

  // What was typed of a unit goes with it.
  await page.getByRole('textbox', { name: '地址' }).fill('6');
  await expect(marked).toHaveCount(0);
  await press(page, '保存');
  await page.getByRole('button', { name: '6 空调2' }).click();
  await page.getByRole('textbox', { name: '温度' }).fill('18');
  await press(page, '删除');
  await press(page, '提交');
  await expect(page.getByRole('button', { name: '6 空调2' })).toBeHidden();

  await choose(page, '请选择空调控制器', '大金空调控制器');
  await page.getByRole('textbox', { name: '空调地址' }).fill('1');
  await press(page, '启动');
  await expect(page.locator('app-notice')).toContainText('注册成功!');
  expect(simulator.received('307', series)).toEqual(['307111000']);

  // Whoever wants it off does not wait for the start: that may come in late, and the stop must hold.
  const answerStart = simulator.hold({ code: '307', series }, { times: 1 });
  await press(page, '启动');
  await press(page, '停止');
  await expect.poll(() => simulator.received('307', series)).toHaveLength(3);
  answerStart();
  await expect
    .poll(() => simulator.received('307', series).slice(1))
    .toEqual(['307111000', '307011000', '307011000']);

  await press(page, '返回 / Back');
  expect(await submit(page, simulator, 'standard')).toContain('irac.2.name=空调2^');
});

test('plant-factory settings reach the controller', async ({ page, simulator }) => {
  await openHub(page, 'pro');
  await press(page, '外设管理');
  await press(page, '植物工厂设置');
  await page.getByRole('checkbox', { name: '植物工厂设置有效' }).check();
  await press(page, '保存');
  await answer(page, '请完整填写有效的开始和结束时间');
  // From 20 to 06 runs past midnight, so an end before the start has to be accepted.
  await page.getByLabel('开始时间 时').selectOption('20');
  await page.getByLabel('结束时间 时').selectOption('06');
  await page.getByLabel('暗期控制 当厂内气温 < ℃，关闭空调').fill('16.5');
  await press(page, '保存');
  await answer(page, '已保存所有数据');
  await press(page, '返回 / Back');
  const { ac } = JSON.parse(await submit(page, simulator, 'pro'));
  expect(ac).toMatchObject({ plant_valid: '1', st_hour: '20', dk_stop_AC_temperature: '16.5' });
  // A temperature left empty is left out of the file, not written as an empty value.
  expect(ac).not.toHaveProperty('dk_start_AC_temperature');
});
