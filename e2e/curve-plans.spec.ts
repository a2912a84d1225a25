/*
 * Drives the pages where cooling and ventilation plans are composed, and follows typed values
 * across page changes, in places down to the file of the simulated controller or the session
 * storage of the browser. Two of the tests run once per edition, because the editions differ in
 * their forms, addresses and file formats. Edits travel from page to page unsent, and submit then
 * gives the resulting file for comparison. Going back and opening things again is part of the
 * checks, since a plan could be lost or doubled on the way.
 */
import { EDITIONS, answer, choose, openHub, press, submit } from './config-pages';
import { expect, screen, settled, test } from './fixture';

for (const edition of ['standard', 'pro'] as const) {
  test(`a cooling plan reaches the controller (${edition})`, async ({ page, simulator }) => {
    await openHub(page, edition, '/temperature-by-culv');
    await press(page, '添加时间');
    await screen(page).getByLabel('标准温度').fill('21');
    await screen(page).getByRole('button', { name: '降温方案' }).click();
    await expect(page.getByText('暂无方案')).toBeVisible();
    await press(page, '新增');

    await screen(page).getByLabel('方案名称').fill('午间');
    // The first submit is refused while the two humidity fields are still untouched. Zero then
    // passes, since the rule asks for non-negative numbers only.
    if (edition === 'pro') {
      await screen(page).getByLabel('每增加').fill('1.5');
      await screen(page).getByLabel('回差').fill('0.5');
      await screen(page).getByLabel('最小维持时间').fill('5');
      await press(page, '提交');
      await answer(page, '控湿运行和间隔时间必须是非负有效数值');
      await screen(page).getByLabel('启动控湿').fill('0');
      await screen(page).getByLabel('间隔至少').fill('0');
    }
    await press(page, '添加');
    await page.getByRole('checkbox', { name: '风机2' }).check();
    await choose(page, '天窗', '100%');
    // An exact name keeps 添加时间 out, and the last match is taken because the button that began this
    // entry has the same name.
    await page.getByRole('button', { name: '添加', exact: true }).last().click();
    await expect(page.getByRole('button', { name: /^0 01ZA/ })).toBeVisible();
    await press(page, '提交');
    await expect(page.getByText('已存入内存')).toBeVisible();

    await press(page, '返回 / Back');
    // The 21 was typed before the plan pages were opened and has not been submitted yet, so it
    // must survive the way there and back.
    await expect(screen(page).getByLabel('标准温度')).toHaveValue('21');
    await screen(page).getByRole('button', { name: '降温方案' }).click();
    await page.getByRole('button', { name: '午间' }).click();
    await press(page, '修改');
    await expect(screen(page).getByLabel('方案名称')).toHaveValue('午间');
    // The reopened plan lies three steps deep, and submit comes only after all three are undone.
    for (let left = 3; left > 0; left--) await press(page, '返回 / Back');

    const file = await submit(page, simulator, edition);
    const code = '01ZA000Z0ZZ0000ZZZ0000000ZZZ0000';
    if (edition === 'pro') {
      // The new plan is the second one: index 1 in the JSON list, but number 2 in the entries of
      // the standard file, which count from 1. Both comparisons ignore whatever else the file
      // holds.
      const plan = { name: '午间', isWarm: '0', chgtemp: '1.5', min_minute: '5', controls: [code] };
      expect(JSON.parse(file).hc[1]).toMatchObject(plan);
    } else {
      const entries = ['hc.size=2', 'hc.2.name=午间', 'hc.2.isWarm=0', `hc.2.1=${code}`];
      expect(file.split('^')).toEqual(expect.arrayContaining(entries));
    }
  });

  test(`a curtain joins the ventilation plan once (${edition})`, async ({ page, simulator }) => {
    const { series, file } = EDITIONS[edition];
    const stored = simulator.readFile(series, file)!;
    // Turns the stored plan's isWarm from 1 into 2, in either file format. The pattern has a
    // single group, so '$12' means that group followed by the digit 2: hc.1.isWarm=1 becomes
    // hc.1.isWarm=2.
    simulator.writeFile(series, file, stored.replace(/(hc\.1\.isWarm=|"isWarm": ?")1/, '$12'));
    await openHub(page, edition, '/programme');
    await page.getByRole('button', { name: '通风方案' }).click();
    await page.getByRole('button', { name: '请点击选择', exact: true }).click();
    await page.getByRole('button', { name: '保温', exact: true }).click();
    await press(page, '查看');
    await press(page, '新增');
    await screen(page).getByLabel('幕布名称').fill('天窗1');
    await screen(page).getByLabel('动作延时').fill('2.5');
    await page.getByText('外部因素').click();
    await screen(page).getByLabel('风速变化的最小延迟时间').fill('3');
    await screen(page).locator('ion-footer').getByRole('button', { name: '保存' }).click();
    await expect(page.getByRole('button', { name: '天窗1,延时2.5分钟' })).toBeVisible();
    // Without a device in the address, the page goes on with the same one.
    const device = edition === 'standard' ? '' : `.*series=${series}.*&`;
    // The end anchor matters: nothing may follow windPlan=true. The pro edition must also still
    // name its series before it.
    await expect(page).toHaveURL(new RegExp(`programme\\?${device}windPlan=true$`));

    // Opening the form for a new curtain and leaving it unsaved must not add the curtain from
    // before a second time, hence the count of exactly one.
    await press(page, '新增');
    await press(page, '返回 / Back');
    await expect(page.getByRole('button', { name: '天窗1,延时2.5分钟' })).toHaveCount(1);
    expect(page.url()).not.toContain('undefined');
    await press(page, '保存设置');
    await page.getByRole('button', { name: '通风方案' }).click();
    await expect(page.getByRole('button', { name: '天窗1,延时2.5分钟' })).toBeVisible();
  });
}

test('ventilation plans are not edited as others, and a curtain needs one', async ({ page }) => {
  await openHub(page, 'pro', '/programme');
  await page.getByRole('button', { name: '通风方案' }).click();
  await press(page, '新增');
  await press(page, '保存');
  await expect(page.getByText('没有选择通风方案，幕布没有保存')).toBeVisible();
  await page.getByRole('button', { name: '请点击选择', exact: true }).click();
  await expect(page.getByRole('button', { name: '查看' })).toBeVisible();
  // Once the type is chosen, plans can be viewed from here, but no button to add or change them
  // may remain.
  await expect(page.getByRole('button', { name: /^(新增|修改)$/ })).toHaveCount(0);
});

test('a plan that is typed outlasts a while out of sight', async ({ page }) => {
  await openHub(page, 'pro', '/hot-cool-config');
  await settled(page);
  // A locator is looked up afresh at each use, so the last check reads the field as it stands
  // after both events.
  const name = screen(page).getByLabel('方案名称');
  await name.fill('午间');
  // As the frames of a wall are told when another one is shown.
  await page.evaluate(() => {
    dispatchEvent(new Event('app-frame-hidden'));
    dispatchEvent(new Event('app-frame-shown'));
  });
  await settled(page);
  await expect(name).toHaveValue('午间');
});

test('a plan is composed for the list that its address names', async ({ page }) => {
  await openHub(page, 'standard');
  await press(page, '温湿度控制');
  // humiFirst is not touched in the form below. Finding it in the saved record, with the same id,
  // shows that the old plan was revised and not replaced by a blank one.
  const revised = { id: 1, name: '旧', humiFirst: true, levels: [] };
  await page.goto(`#/module-chart?insertIndex=1&revise=${JSON.stringify(revised)}`);
  await settled(page);
  await screen(page).getByLabel('方案名称').fill('新');
  await screen(page).getByLabel('回差').fill('0.5');
  await press(page, '增加');
  await press(page, '保存');
  await page.waitForURL(/auto-config\/programme\?returnIndex=1/);
  await settled(page);
  const record = await page.evaluate(() => JSON.parse(sessionStorage['planObj']));
  expect(record).toMatchObject({ id: 1, name: '新', humiFirst: true, subTemp: 0.5 });
  expect(record.levels).toHaveLength(1);
  await page.getByRole('button', { name: '降温方案: 新' }).click();
  const plans = page.locator('section').filter({ hasText: '降温方案' });
  await plans.getByRole('button', { name: '保存', exact: true }).click();
  // Reads both places at once: the list must hold just this record, and the single record that was
  // passed between the pages must be gone.
  const kept = () =>
    page.evaluate(() => [JSON.parse(sessionStorage['planCool']), sessionStorage['planObj']]);
  await expect.poll(kept).toEqual([[record], undefined]);
});
