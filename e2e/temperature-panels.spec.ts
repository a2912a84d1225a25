/*
 * Edits periods of the temperature rules in both editions and compares the uploaded file with what
 * was typed. Most tests prepare the controller's file first, then open the page through the hub,
 * and submit at the end. Much of it concerns input that could land in the wrong place: in another
 * period, another rule or another tab. Values are typed in the units of the page and stored as
 * scaled whole numbers, so the expected texts differ from the typed ones.
 */
import type { Page } from '@playwright/test';
import { EDITIONS, choose, openHub, press, submit } from './config-pages';
import { expect, test } from './fixture';

/**
 * Only visible tabs count, since a page that is covered by another may still be in the document
 * with tabs of its own.
 */
async function showTab(page: Page, text: string): Promise<void> {
  await page.locator('ion-segment-button:visible', { hasText: text }).click();
}

test('ventilation and devices of a period reach the pro controller with that period alone', async ({
  page,
  simulator,
}) => {
  const { series, file } = EDITIONS.pro;
  // The file is JSON followed by #$, which has to be cut off before parsing and put back when
  // writing.
  const document = JSON.parse(simulator.readFile(series, file)!.split('#$')[0]!);
  const [period] = document.rules[0].group;
  // The second period is a copy with another start. Whatever differs between the two at the end,
  // apart from that, comes from the input below.
  document.rules[0].group.push({ ...period, start: '18:00:00' });
  simulator.writeFile(series, file, `${JSON.stringify(document)}#$`);
  await openHub(page, 'pro');
  await press(page, '温湿度控制');

  await press(page, '06:00:00');
  await showTab(page, '通风');
  await page.getByLabel('最佳温度').fill('99');
  await page.goBack();
  // The locator is evaluated anew at each use, so it also serves for the question asked the second
  // time.
  const question = page.getByRole('alertdialog').filter({ hasText: '已修改但没有保存' });
  await question.getByRole('button', { name: '取消' }).click();
  await expect(page.getByLabel('最佳温度')).toHaveValue('99');
  // The browser has gone back already, and is led here again.
  await expect(page).toHaveURL(/temperature-config/);
  await page.goBack();
  // This time the change is given up, so the 99 must appear in neither period later on.
  await question.getByRole('button', { name: '确定' }).click();
  await press(page, '温湿度控制');
  await press(page, '18:00:00');
  await showTab(page, '通风');
  await expect(page.getByLabel('最佳温度')).toHaveValue('');

  await page.getByLabel('最佳温度').fill('24');
  await choose(page, '幕布:', '天窗');
  await press(page, '增加');
  await showTab(page, '背风面参数');
  // Only half of the second row is filled, and saving has to name the table and the row. Once the
  // opening is added, the row is accepted though the first one is empty.
  await page.getByRole('textbox', { name: '温差第2行' }).fill('3');
  await press(page, '保存通风设置');
  await expect(page.getByText('背风面温差开度对照表第2行请完整填写')).toBeVisible();
  await page.getByRole('textbox', { name: '开度第2行', exact: true }).fill('40');
  await press(page, '保存通风设置');
  await expect(page.getByText('通风设置保存成功')).toBeVisible();

  await showTab(page, '空调/热泵');
  await choose(page, '设备类型', '变频风机');
  await page.getByRole('textbox', { name: '启动温度' }).fill('25.5');
  await page.getByLabel('停止频率').fill('30');
  await press(page, '确定');
  await choose(page, '设备类型', '红外空调');
  await choose(page, '红外空调控制', '到点执行');
  await choose(page, '模式', '制冷');
  await choose(page, '风速', '低');
  await press(page, '保存');

  await press(page, '返回 / Back');
  const [first, second] = JSON.parse(await submit(page, simulator, 'pro')).rules[0].group;
  // Compared as a whole, so any setting that strayed into the first period fails here.
  expect(first).toEqual(period);
  // 25.5 is stored as 255 and the frequency 30 as 3000. The curve has one entry, which means that
  // the empty first row was left out.
  expect(second).toMatchObject({
    target_temperature: '255',
    stop_frequency: '3000',
    irachow: '1',
    irAcModel: '1',
    ventilation: {
      temperature: {
        targetTemperatureC: '24',
        curtains: [
          {
            curtainId: '5',
            leeward: {
              temperatureOpeningCurve: [{ temperatureDifferenceC: '3', openingPercent: '40' }],
            },
          },
        ],
      },
    },
  });
});

test('a tab shows its own fields, whether it is slid over, tapped or opened by a key', async ({
  page,
}) => {
  await openHub(page, 'pro');
  await press(page, '温湿度控制');
  await press(page, '06:00:00');
  await showTab(page, '通风');
  await choose(page, '幕布:', '天窗');
  await press(page, '增加');
  const tabs = page.getByRole('tablist', { name: '幕布通风参数' });
  const windward = tabs.getByRole('tab', { name: '迎风面参数' });
  const leeward = tabs.getByRole('tab', { name: '背风面参数' });
  const lag = page.getByLabel('滞后时长');
  // Only the windward side gets a value, so the field shows which side it belongs to.
  await lag.fill('11');

  const [from, to] = [(await windward.boundingBox())!, (await leeward.boundingBox())!];
  // The pointer is pressed on one tab and released on the other, in five steps so that the
  // movement is seen as sliding.
  await page.mouse.move(from.x + from.width / 2, from.y + from.height / 2);
  await page.mouse.down();
  await page.mouse.move(to.x + to.width / 2, to.y + to.height / 2, { steps: 5 });
  await page.mouse.up();
  // Which tab is selected after sliding is left open. The field has to agree with it either way:
  // 11 for windward, empty for leeward.
  const isWindward = (await windward.getAttribute('aria-selected')) === 'true';
  await expect(lag).toHaveValue(isWindward ? '11' : '');

  await leeward.press('Enter');
  await expect(leeward).toHaveAttribute('aria-selected', 'true');
  await expect(lag).toHaveValue('');
  await lag.fill('22');
  await showTab(page, '迎风面参数');
  await expect(windward).toHaveAttribute('aria-selected', 'true');
  // Each side keeps its own number, so the 22 typed for the other must not show here.
  await expect(lag).toHaveValue('11');
});

test('a standard rule ventilates with curtains, and the air conditioner in use shows by itself', async ({
  page,
  simulator,
}) => {
  const { series, file } = EDITIONS.standard;
  const before = simulator.readFile(series, file)!;
  // With this entry the period already uses the infrared air conditioner, and its controls must be
  // open without a choice being made.
  simulator.writeFile(series, file, `rule.1.group.1.irachow=1^${before}`);
  await openHub(page, 'standard');
  await press(page, '温湿度控制');

  await press(page, '06:00:00');
  await expect(page.getByRole('button', { name: '红外空调控制' })).toBeVisible();
  await press(page, '空调');
  await press(page, '变频风机');
  await expect(page.getByRole('button', { name: '红外空调控制' })).toBeHidden();
  await expect(page.getByRole('heading', { name: '变频风机设置' })).toBeVisible();

  await choose(page, '控制方式', '幕布精简通风');
  await page.getByRole('textbox', { name: '启动温度' }).fill('20');
  await page.getByLabel('回撤温度').fill('1');
  await page.getByLabel('低于 ℃,收拢幕布').clear();
  // Typing key by key passes through unfinished states such as a lone minus sign or a trailing
  // point, which the field has to put up with. The file gets -105.
  await page.getByLabel('低于 ℃,收拢幕布').pressSequentially('-10.5');
  await press(page, '增加');
  await choose(page, '幕布:', '内保温');
  await choose(page, '幕布方向', '反向(0%时候为保温)');
  await press(page, '保存设置');
  await page.getByRole('button', { name: '添加' }).first().click();
  await page.locator('ion-footer:visible').getByRole('button', { name: '添加' }).click();
  await expect(page.getByText(',幕布精简通风')).toBeVisible();
  await press(page, '返回 / Back');
  const after = await submit(page, simulator, 'standard');
  // The period had one rule, so there are two now, with the added one as number 1. The chosen
  // curtain is the first number of its list, and its reversed direction is stored outside the rule
  // as dir.3.
  for (const setting of [
    'dir.3=1',
    'rule.1.group.1.rule.size=2',
    'rule.1.group.1.rule.1.pidenabled=2',
    'rule.1.group.1.rule.1.hotTemp=-105',
    'rule.1.group.1.rule.1.curtonlist=3,0,0,0,0,0,0,0|',
  ]) {
    // The separator closes the value, so that size=2 would not be found in size=20.
    expect(after).toContain(`${setting}^`);
  }
});

test('a curtain that is being changed is stored with its rule, or says why not', async ({
  page,
  simulator,
}) => {
  const { series, file } = EDITIONS.standard;
  const rule = 'rule.1.group.1.rule.1.';
  // The lists have one place for each curtain number, with -1 where none is set. The 20 in third
  // place is therefore the opening of curtain 3, which the page shows as 升温首开20%.
  const curtain = ['pidenabled=1', 'pidtarget=250', 'piddeadzone=10', 'pidfactor=1', 'wstfactor=1']
    .concat([
      'luxfactor=1',
      'maxfirstorder=3|',
      'maxfirstvalue=-1|-1|40|',
      'minfirstvalue=-1|-1|20|',
    ])
    .concat('pidministep=0|0|5|')
    .map((setting) => `${rule}${setting}^`);
  // The old entry is taken out so that the file does not hold two values for pidenabled.
  const others = simulator.readFile(series, file)!.replace(`${rule}pidenabled=0^`, '');
  simulator.writeFile(series, file, curtain.join('') + others);
  await openHub(page, 'standard');
  await press(page, '温湿度控制');
  await press(page, '06:00:00');
  await page.getByRole('button', { name: ',幕布通风' }).click();
  await page.getByRole('button', { name: ',升温首开20%' }).click();
  const order = page.locator('app-curtain-order');
  await order.getByRole('button', { name: '修改' }).click();
  const percent = page.getByLabel('升温首开:');
  // The list of curtains has buttons of the same name, so this one is sought in the visible
  // footer.
  const save = page.locator('ion-footer:visible').getByRole('button', { name: '修改' });

  // 200 is outside -1 and 0 to 100. The rule must not be saved, and the reason has to be shown.
  await percent.fill('200');
  await save.click();
  await expect(page.getByText('请输入升温首开[-1,0-100]')).toBeVisible();
  await expect(page.getByText('温度修改成功')).toHaveCount(0);
  await percent.fill('35');
  // One that was just added, and then corrected, is stored as it stands there.
  await order.getByRole('button', { name: '修改' }).last().click();
  await order.getByRole('button', { name: '增加' }).click();
  await choose(page, '幕布:', '天窗');
  await order.getByRole('button', { name: '添加' }).click();
  // The new curtain is corrected in the form and not confirmed in the list. Saving the rule has to
  // take the 45 nevertheless.
  await percent.fill('45');
  await save.click();
  await expect(page.getByText('温度修改成功')).toBeVisible();
  await press(page, '返回 / Back');
  const after = await submit(page, simulator, 'standard');
  // Curtain 3 changed from 20 to 35, and the added one stands in fifth place with 45; the fourth
  // stays at -1.
  expect(after).toContain(`${rule}minfirstvalue=-1|-1|35|-1|45|`);
});

test('the curtain that was begun for one rule is neither stored in the next nor holds it up', async ({
  page,
  simulator,
}) => {
  const { series, file } = EDITIONS.standard;
  // Builds one complete rule as flat entries. Temperatures are in tenths, so a value of 200 is
  // listed as 温度20.
  const rule = (number: number, value: number) =>
    ['pidenabled=2', 'coolTemp=250', 'hotTemp=100', 'maxairTemp=300', 'curtonlist=3,0,0,0,0,0,0,0|']
      .concat(`value=${value}`, 'cancelvalue=10', 'standardwet=0', 'wetcancelvalue=0')
      .map((setting) => `rule.1.group.1.rule.${number}.${setting}^`)
      .join('');
  // Removes the rules of this period together with their size entry, then puts the new size at the
  // very beginning. The pattern stops at the next ^, so it takes one entry at a time.
  const others = simulator
    .readFile(series, file)!
    .replace(/rule\.1\.group\.1\.rule\.[^^]*\^/g, '')
    .replace(/^/, 'rule.1.group.1.rule.size=2^');
  simulator.writeFile(series, file, rule(1, 200) + rule(2, 300) + others);
  await openHub(page, 'standard');
  await press(page, '温湿度控制');
  await press(page, '06:00:00');
  const order = page.locator('app-curtain-order');
  const start = page.getByRole('textbox', { name: '启动温度' });
  const save = page.locator('ion-footer:visible').getByRole('button', { name: '修改' });
  const dropped = page.getByText('刚才输入的内容没有保存，已放弃');

  await page.getByRole('button', { name: '温度20,' }).click();
  await order.getByRole('button', { name: '增加' }).click();
  await choose(page, '幕布:', '天窗');
  // Going to the other rule drops the curtain that was begun and says so once. The open form has
  // to close too, or it would block saving the second rule.
  await page.getByRole('button', { name: '温度30,' }).click();
  await expect(dropped).toHaveCount(1);
  await expect(order.getByRole('button', { name: '幕布:' })).toBeHidden();
  await start.fill('31');
  await save.click();
  await expect(page.getByRole('button', { name: '温度31,' })).toBeVisible();

  await page.getByRole('button', { name: '温度20,' }).click();
  await order.getByRole('button', { name: '内保温' }).click();
  await order.getByRole('button', { name: '修改' }).click();
  // Now a curtain that is already stored is being changed, without confirming it, before the other
  // rule is opened.
  await choose(page, '控制方式: 即时启停', '按温差');
  await page.getByRole('button', { name: '温度31,' }).click();
  await start.fill('32');
  await save.click();
  await expect(page.getByRole('button', { name: '温度32,' })).toBeVisible();

  await press(page, '返回 / Back');
  const after = await submit(page, simulator, 'standard');
  // Two matches, both as in the beginning, show that neither the new curtain nor the half-made
  // change was stored.
  expect(after.match(/curtonlist=[^^]*/g)).toEqual(Array(2).fill('curtonlist=3,0,0,0,0,0,0,0|'));
});

test('heating nodes keep addresses of their own and go by one column', async ({ page }) => {
  await openHub(page, 'pro');
  await press(page, '温湿度控制');
  await press(page, '06:00:00');
  await showTab(page, '加温');
  // A node cannot be added before there is a target temperature, so the first press only brings
  // the notice.
  await press(page, '+ 添加');
  await expect(page.getByText('请先设置目标温度')).toBeVisible();
  await page.getByLabel('加温目标温度').fill('20');
  await press(page, '+ 添加');
  await page.getByLabel('第1个加温节点485地址').fill('1');
  await press(page, '+ 添加');
  const address = page.getByLabel('第2个加温节点485地址');
  // 01 is the same address as the 1 of the first node, in spite of its spelling. After the next
  // field has been filled it must be gone.
  await address.fill('01');
  await page.getByLabel('第2个加温节点名称').fill('南');
  await expect(address).toHaveValue('');

  const cell = (name: string) => page.getByRole('textbox', { name });
  // Only the first row gets a water temperature. When the second row gets its difference, the 45
  // is carried down to it.
  await cell('温差第1行').fill('2');
  await cell('水温第1行').fill('45');
  await cell('温差第2行').fill('5');
  await expect(cell('开度第1行')).toBeDisabled();
  // Openings and water temperatures exclude each other. As long as one column has values,
  // switching is refused and the choice stays where it was.
  await page.getByRole('radio', { name: '开度' }).click();
  await expect(page.getByText('请先清空水温数据再选择开度')).toBeVisible();
  await expect(page.getByRole('radio', { name: '水温' })).toBeChecked();
  await expect(cell('水温第2行')).toHaveValue('45');

  // Leaving the period and opening it again shows that the nodes are kept without a save.
  await press(page, '所有时间');
  await press(page, '06:00:00');
  await expect(page.getByLabel('第2个加温节点名称')).toHaveValue('南');
  await press(page, '修改当前时间');
  // The change of time has to take the period's settings along, so the name of the second node is
  // looked for once more afterwards.
  await page.getByLabel('修改为: 时').selectOption('07');
  await press(page, '确定');
  await expect(page.getByText('07:00:00')).toBeVisible();
  await expect(page.getByLabel('第2个加温节点名称')).toHaveValue('南');
});
