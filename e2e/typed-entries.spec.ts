/*
 * Checks that entries which get lost are lost with one notice, and that none comes when nothing is
 * lost. LOSSES and UNSENT are tables of cases, each turned into a test: type makes an entry, turn
 * does what discards it, and the notice must be absent between the two and there once afterwards.
 * LOSSES starts at the hub and presses its way to a page, while UNSENT opens a page by its
 * address. The tests after them cover an entry that was undone, the levels of a plan, and
 * deletions.
 */
import type { Page } from '@playwright/test';
import { EDITIONS, answer, choose, openHub, press, submit } from './config-pages';
import { acceptUser, expect, screen, settled, test } from './fixture';

const DROPPED = '刚才输入的内容没有保存，已放弃';
const AWNING = '00ZZ000Z0ZA0000ZZZ0000000ZZZ0000';

interface Loss {
  readonly edition: keyof typeof EDITIONS;
  readonly way: readonly string[];
  /**
   * Makes the entry but must not cause the notice itself, or the count of zero before turn fails.
   */
  type(page: Page): Promise<void>;
  /** What takes the place of the entry that was typed for. */
  turn(page: Page): Promise<void>;
}

const LOSSES: Readonly<Record<string, Loss>> = {
  'another soil sensor': {
    edition: 'pro',
    way: ['浇水任务'],
    type: (page) => page.getByLabel('当湿度条件').fill('33'),
    turn: (page) => page.getByRole('radio', { name: '土壤传感器2' }).check(),
  },
  'the air conditioner in place of the fan': {
    edition: 'pro',
    way: ['温湿度控制', '06:00:00'],
    // Only the visible segment counts, as Ionic keeps earlier pages in the document. The frequency
    // belongs to the form of the chosen fan, which goes when another type is chosen.
    async type(page) {
      await page.locator('ion-segment-button:visible', { hasText: '空调/热泵' }).click();
      await choose(page, '设备类型', '变频风机');
      await page.getByLabel('停止频率').fill('31');
    },
    turn: (page) => choose(page, '设备类型', '红外空调'),
  },
  'the hub, after nothing but another way to control in a rule': {
    edition: 'standard',
    way: ['温湿度控制', '06:00:00'],
    // No text is typed here; the choice alone has to count as an entry.
    async type(page) {
      await page.locator('app-period-rules app-rule-list button').first().click();
      await choose(page, '控制方式', '幕布PID通风');
    },
    turn: (page) => press(page, '返回 / Back'),
  },
  'the hub, after nothing but a tick in a task': {
    edition: 'standard',
    way: ['条件任务'],
    async type(page) {
      await page.getByRole('button', { name: '37 开风机' }).click();
      await press(page, '编辑');
      await page.getByText('幕布', { exact: true }).click();
      await page.getByRole('checkbox', { name: '用作条件' }).first().check();
    },
    // The browser's own step back has to warn like the button on the page. What goBack yields is
    // dropped to fit the type of turn.
    turn: async (page) => void (await page.goBack()),
  },
  'the hub, after heating, which no controller takes': {
    edition: 'pro',
    way: ['温湿度控制', '06:00:00'],
    async type(page) {
      await page.locator('ion-segment-button:visible', { hasText: '加温' }).click();
      await page.getByLabel('加温目标温度').fill('20');
    },
    turn: (page) => press(page, '返回 / Back'),
  },
  'another lamp': {
    edition: 'standard',
    way: ['补光与光周期', '光周期补光'],
    async type(page) {
      await choose(page, '设备名称', '补光灯3');
      await screen(page).getByLabel('小时').fill('14');
    },
    turn: (page) => page.getByRole('button', { name: '补光灯1 08:30' }).click(),
  },
  'the hub, after a fill light that is off was stored as such alone': {
    edition: 'pro',
    way: ['补光与光周期', '日落补光'],
    // The save is confirmed, yet the 7 still counts as lost on leaving: for a light that is off,
    // only the fact that it is off was kept.
    async type(page) {
      await page.getByLabel('补光总时间不超过').fill('7');
      await press(page, '保存');
      await answer(page, '已保存所有数据');
    },
    turn: (page) => press(page, '返回 / Back'),
  },
  'the hub, after indoor light that is off was stored as such alone': {
    edition: 'pro',
    way: ['光照控制'],
    async type(page) {
      await page.getByLabel('最大风速').fill('7');
      await press(page, '修改并生效');
      await answer(page, '已经成功写入内存');
    },
    turn: (page) => press(page, '返回 / Back'),
  },
  'the hub, with settings that were not submitted': {
    edition: 'pro',
    way: ['外设管理', '植物工厂设置'],
    type: (page) => page.getByRole('checkbox', { name: '植物工厂设置有效' }).check(),
    turn: (page) => press(page, '返回 / Back'),
  },
};

for (const [name, { edition, way, type, turn }] of Object.entries(LOSSES)) {
  test(`what was typed goes with a word: ${name}`, async ({ page, simulator }) => {
    const { series, file } = EDITIONS.standard;
    const stored = simulator.readFile(series, file)!;
    // Replaces the value up to the next ^ and keeps the key through $1. This is done whatever the
    // case, though it matters to the one that opens a task.
    const task = stored.replace(/(triggerjob\.1\.switcher=)[^^]*/, `$1${AWNING}`);
    simulator.writeFile(series, file, task);
    await openHub(page, edition);
    for (const step of way) await press(page, step);
    await type(page);
    // Shows that the notice after turn is a new one. The count of exactly one below also rules out
    // two notices for one loss.
    await expect(page.getByText(DROPPED)).toHaveCount(0);
    await turn(page);
    await expect(page.getByText(DROPPED)).toHaveCount(1);
  });
}

const MACHINE = 'series=20000001&usercode=admin&type=1';
const leave = (page: Page) => press(page, '返回 / Back');

/**
 * These pages keep changes to themselves until they are sent, so 保存 alone, or a confirmed
 * deletion, does not spare the user the notice.
 */
const UNSENT: Readonly<Record<string, Pick<Loss, 'type' | 'turn'> & { address: string }>> = {
  'a curtain of a plan': {
    address: 'auto-config/add-programme',
    async type(page) {
      await page.getByLabel('幕布名称').fill('天窗1');
      await page.getByText('外部因素').click();
    },
    turn: leave,
  },
  'a composed plan': {
    address: 'module-chart?insertIndex=0',
    type: (page) => press(page, '增加'),
    turn: leave,
  },
  'an irrigation group': {
    address: `fertilizer/water-group-manage?${MACHINE}`,
    type: (page) => page.getByRole('checkbox', { name: '西1' }).check(),
    turn: leave,
  },
  'a time slot, saved in its strategy alone': {
    address: `fertilizer/water-schema-config-view?${MACHINE}&id=1`,
    async type(page) {
      await press(page, '06:00:00');
      await page.getByLabel('按时间浇 秒').fill('300');
      await press(page, '保存');
    },
    turn: leave,
  },
  'a strategy that was deleted here alone': {
    address: `fertilizer/water-schema-config-view?${MACHINE}&id=1`,
    async type(page) {
      await press(page, '选择');
      const list = page.locator('section').filter({ hasText: '序号' });
      await list.getByRole('button').first().click();
      await list.getByRole('button', { name: '删除' }).click();
      await answer(page, '您确定要删除策略');
    },
    turn: leave,
  },
  'a recipe that the machine was never sent, for its old one': {
    address: `fertilizer/recycle-config?${MACHINE}`,
    async type(page) {
      await page.getByRole('button', { name: /^A/ }).click();
      await page.getByLabel('EC目标').fill('2.01');
      await press(page, '保存');
    },
    // Loads the machine's own recipe over the one saved here, without leaving the page.
    turn: (page) => press(page, '刷新'),
  },
  'an alarm that was never submitted': {
    address: `sms-config?${MACHINE}`,
    async type(page) {
      await press(page, '10000001 一号温室 1');
      await page.getByLabel('温室之名称').fill('东温室');
      await press(page, '保存');
    },
    turn: leave,
  },
  'an alarm that was never submitted, for those of the device': {
    address: `sms-config?${MACHINE}`,
    async type(page) {
      await press(page, '10000001 一号温室 1');
      await press(page, '删除');
    },
    // Here too the page stays open: the device's alarms replace a list from which one was deleted.
    turn: (page) => press(page, '刷新后台'),
  },
};

for (const [name, { address, type, turn }] of Object.entries(UNSENT)) {
  test(`what was never sent goes with a word: ${name}`, async ({ page }) => {
    await acceptUser(page, '20000001');
    await page.goto(`#/${address}`);
    await type(page);
    await expect(page.getByText(DROPPED)).toHaveCount(0);
    await turn(page);
    await expect(page.getByText(DROPPED)).toHaveCount(1);
  });
}

test('a valve that is unticked and ticked again is no loss', async ({ page }) => {
  const tickAgain = async (valve: string) => {
    // Unticks first, so the valve must be ticked when the page opens; it ends as it began.
    for (const isOn of [false, true]) {
      await page.getByRole('checkbox', { name: valve, exact: true }).click();
      await expect(page.getByRole('checkbox', { name: valve, exact: true })).toBeChecked({
        checked: isOn,
      });
    }
    // The handle stays with this very element, whereas the locator could find the next page once
    // the old one has gone.
    const left = await screen(page).elementHandle();
    await leave(page);
    await left!.waitForElementState('hidden');
    await settled(page);
    // At once: a notice goes by itself.
    expect(await page.getByText(DROPPED).count()).toBe(0);
  };
  await openHub(page, 'pro');
  await press(page, '浇水任务');
  await tickAgain('浇水1');

  await acceptUser(page, '20000001');
  // The new query before the # makes the browser load the app afresh; a change after the # alone
  // would leave the running one in place.
  await page.goto(`?again#/fertilizer/water-group-manage?${MACHINE}`);
  await press(page, '1 东区');
  await tickAgain('*总阀');
});

test('a level of a plan is stored with the plan, and never in the place of another', async ({
  page,
  simulator,
}) => {
  const { series, file } = EDITIONS.standard;
  const [first, second] = ['10ZZ', '01ZZ'].map((start) => `${start}000Z0ZZ0000ZZZ0000000ZZZ0000`);
  const stored = simulator
    .readFile(series, file)!
    .replace('hc.1.size=1^', `hc.1.size=2^hc.1.2=${second}^`);
  simulator.writeFile(series, file, stored);
  await openHub(page, 'standard', '/programme');
  await page.getByRole('button', { name: '保温方案' }).click();
  await page.getByRole('button', { name: '保温', exact: true }).click();
  await press(page, '修改');
  const level = (code: string) => page.getByRole('button', { name: code });
  // The screen counts levels from 0 and the file from 1, so level 0 is hc.1.1 and level 1 is
  // hc.1.2.
  await level(`0 ${first}`).click();
  await page.getByRole('checkbox', { name: '水帘1' }).check();
  // Going to the other level before 提交 drops the tick on 水帘1, with a notice; it must not move into
  // the level opened now.
  await level(`1 ${second}`).click();
  await expect(page.getByText(DROPPED)).toBeVisible();
  await page.getByRole('checkbox', { name: '水帘2' }).check();
  await press(page, '提交');
  // The tick on 水帘2 turned the sixth character from 0 to 1: 01ZZ000Z became 01ZZ010Z. The start of
  // the code is enough to find the button.
  await expect(level('1 01ZZ010Z')).toHaveAttribute('aria-pressed', 'true');
  // Three steps lead back to the hub, where the whole file is submitted.
  await press(page, '返回 / Back');
  await press(page, '返回 / Back');
  await press(page, '返回 / Back');
  const after = await submit(page, simulator, 'standard');
  expect(after).toContain(`hc.1.1=${first}^`);
  expect(after).toContain('hc.1.2=01ZZ010Z0ZZ0000ZZZ0000000ZZZ0000^');
});

test('what a button deletes is marked, and the question names it', async ({ page }) => {
  await openHub(page, 'standard');
  await press(page, '约束');
  const rule = page.locator('app-rule-list button').first();
  await rule.click();
  await press(page, '修改约束');
  await expect(page.getByText('修改成功')).toBeVisible();
  await expect(rule).toHaveAttribute('aria-pressed', 'true');
  // Read before the deletion, with line breaks turned into single spaces, as the question shows
  // the name on one line.
  const name = (await rule.innerText()).replace(/\s+/g, ' ').trim();
  await press(page, '删除约束');
  await answer(page, `您确定要删除该约束: ${name}`);
  await press(page, '返回 / Back');

  await press(page, '补光与光周期');
  await press(page, '光周期补光');
  const lamp = page.getByRole('button', { name: '补光灯1 08:30' });
  await lamp.click();
  // With 补光灯3 in the form no entry is marked, so 删除 asks for a choice instead of removing the lamp
  // clicked before. Once the form names 补光灯1 again, the question shows its entry.
  await choose(page, '设备名称', '补光灯3');
  await expect(lamp).toHaveAttribute('aria-pressed', 'false');
  await press(page, '删除');
  await answer(page, '请选择你要删除的设备');
  await choose(page, '设备名称', '补光灯1');
  await press(page, '删除');
  await answer(page, '您确定要删除该设备: 补光灯1 08:30');
  await expect(lamp).toBeHidden();
});
