/*
 * Drives the light control pages of two editions, with rules by indoor light and by a weather
 * station's outdoor light. A rule page first stores its form in memory; the test then goes back to
 * the hub, and submitting there yields the controller's file, which is searched for the expected
 * parts. The editions write the same settings differently, one as key=value pairs and the other as
 * quoted JSON-like text, so expectations are looked up by edition. The longer tests check that
 * half-typed rules end up with the right rule and segment, or are dropped.
 */
import { answer, choose, openHub, press, submit } from './config-pages';
import { expect, tap, test } from './fixture';

/** What the controller's file must hold, its line breaks aside. */
const STORED = {
  standard: {
    indoor: [
      'rule.3.light_enable=1^',
      'rule.3.start_temp=255^',
      'rule.3.groupsize=2^',
      'rule.3.group.1.start=06:00:00^',
      'rule.3.group.1.end_lux=30000^',
      'rule.3.group.2.start=08:00:00^',
    ],
    weather: [
      'weatherlight=1^',
      'weatherlight.size=3^',
      'weatherlight.1.id=14^weatherlight.1.lux=900^weatherlight.1.percent=8^',
      'weatherlight.2.id=10^weatherlight.2.lux=800^',
    ],
  },
  pro: {
    indoor: [
      '"light_enable":"1"',
      '"start_temp":"255"',
      '"group":[{"delay":"60","end":"00:00:00","end_lux":"30000"',
    ],
    weather: [
      '"weatherlight":"1"',
      '"thresholds":[{"id":"14","lux":"900","percent":"8"},{"id":"10"',
    ],
  },
};

for (const edition of ['standard', 'pro'] as const) {
  test(`a rule by indoor light reaches the controller (${edition})`, async ({
    page,
    simulator,
  }) => {
    await openHub(page, edition);
    await press(page, '光照控制');
    await page.getByRole('checkbox', { name: '启用光照自动控制' }).check();
    // The file holds tenths of a degree: 25.5 is expected as start_temp 255.
    await page.getByLabel('温度:').fill('25.5');
    await page.getByLabel('到').fill('32');
    await page.getByLabel('最大风速:').fill('8');
    await page.getByLabel('回撤风速:').fill('5');
    await page.getByText('参数设置').click();
    await page.getByLabel('开始时间* 时').selectOption('06');
    await page.getByLabel('光照范围').fill('0');
    await page.getByLabel('--').fill('30000');
    await page.getByLabel('回撤值').fill('25000');
    await page.getByLabel('延迟').fill('60');
    await press(page, '添加规则');
    // The controller already has a period from 08:00. The new one from 06:00 is expected before
    // it, as group 1 of 2.
    await expect(page.locator('app-rule-list button')).toHaveCount(2);
    await press(page, '修改并生效');
    await answer(page, '已经成功写入内存');
    await press(page, '返回 / Back');
    // All white space goes, not just line breaks, so the expected parts must be written without
    // any.
    const file = (await submit(page, simulator, edition)).replace(/\s/g, '');
    for (const part of STORED[edition].indoor) expect(file).toContain(part);
  });

  test(`a rule by outdoor light reaches the controller (${edition})`, async ({
    page,
    simulator,
  }) => {
    await openHub(page, edition);
    // This tick decides what the button 光照控制 opens: the form for outdoor light here, the one for
    // indoor light without it.
    await page.getByRole('checkbox', { name: '气象站控光照' }).check();
    await press(page, '光照控制');
    await page.getByLabel('大气光照').fill('900');
    await choose(page, '幕布', '天窗');
    await choose(page, '位置', '80%');
    const rules = page.locator('app-rule-list button');
    // Waiting for the two stored rules makes sure that the new one joins them. The highest light
    // value comes first, so 900 will go to the top.
    await expect(rules).toHaveText(['800外网50%', '0外网0%']);
    // Without a tap on "添加": what stands in the form is stored with the others.
    await press(page, '提交');
    await answer(page, '已经成功写入内存');
    await expect(rules.first()).toHaveText('900天窗80%');
    await press(page, '返回 / Back');
    const file = (await submit(page, simulator, edition)).replace(/\s/g, '');
    // The curtain is stored by its id and the position in tenths: 天窗 at 80% is expected as id 14
    // and percent 8.
    for (const part of STORED[edition].weather) expect(file).toContain(part);
  });
}

test('segments of the day keep their own rules, and a mark stays with its rule', async ({
  page,
}) => {
  await openHub(page, 'pro');
  await page.getByRole('checkbox', { name: '气象站控光照' }).check();
  await press(page, '光照控制');
  await choose(page, '气象站控制方式', '分时间控制');
  const day = page.getByRole('region', { name: '开始时间' });
  for (const hour of ['12', '06']) {
    await day.getByLabel('开始时间 时').selectOption(hour);
    await day.getByRole('button', { name: '添加' }).click();
  }
  await day.getByRole('button', { name: '06:00' }).click();
  await page.getByLabel('当光照过小').fill('60');
  // This delay is kept as typed and refused only on submitting; 45 in the same field passes later.
  await page.getByLabel('当光照过大').fill('30');

  const editor = page.locator('section').filter({ has: page.getByLabel('大气光照') });
  // The list of segments uses the same component inside a labelled section, so leaving out
  // labelled sections keeps only the rules.
  const rules = page.locator('section:not([aria-label]) app-rule-list button');
  const add = async (lux: string) => {
    await editor.getByLabel('大气光照').fill(lux);
    await choose(page, '幕布', '外网');
    await choose(page, '位置', '50%');
    await editor.getByRole('button', { name: '添加' }).click();
    // The emptied field shows that the rule has been taken over, so the next one is not typed into
    // a form still in use.
    await expect(editor.getByLabel('大气光照')).toHaveValue('');
  };
  await add('500');
  await rules.first().click();
  await add('0');
  await expect(rules).toHaveText(['0外网50%', '500外网50%']);
  // The rule for 500 was marked as the first entry, and the rule for 0 then took that place. The
  // mark must have moved along with its rule, or the deletion below would remove the wrong one.
  await expect(rules.last()).toHaveAttribute('aria-pressed', 'true');
  await editor.getByRole('button', { name: '删除' }).click();
  await expect(rules).toHaveText(['0外网50%']);
  // After a deletion nothing is marked, not even the rule that moved up.
  await tap(editor.getByRole('button', { name: '删除' }));
  await answer(page, '请选中要删除的数据！');

  // Segments are counted by start time, so number 1 is 06:00 although 12:00 was added first.
  await press(page, '提交');
  await answer(page, '第 1 个时间段的延时时间无效');
  await day.getByRole('button', { name: '12:00' }).click();
  await expect(rules).toHaveCount(0);
  // The segment at 12:00 has no rules and no delays. It is removed so that only the corrected
  // delay decides the next submit.
  await day.getByRole('button', { name: '删除' }).click();
  await day.getByRole('button', { name: '06:00' }).click();
  await page.getByLabel('当光照过大').fill('45');
  await press(page, '提交');
  await answer(page, '已经成功写入内存');
  await day.getByRole('button', { name: '06:00' }).click();
  await expect(page.getByLabel('当光照过大')).toHaveValue('45');
  await expect(rules).toHaveText(['0外网50%']);

  // What was typed for the daily window is no rule of a segment that is out of sight.
  await choose(page, '气象站控制方式', '直接控制');
  await editor.getByLabel('大气光照').fill('700');
  await choose(page, '幕布', '外网');
  await choose(page, '位置', '50%');
  await choose(page, '气象站控制方式', '分时间控制');
  await press(page, '提交');
  await answer(page, '已经成功写入内存');
  await day.getByRole('button', { name: '06:00' }).click();
  await expect(rules).toHaveText(['0外网50%']);

  // Nor does a rule of one segment join the next.
  await rules.first().click();
  // The rule for 0 is marked, so the typed 700 is an unfinished correction when the other segment
  // is opened.
  await editor.getByLabel('大气光照').fill('700');
  await day.getByLabel('开始时间 时').selectOption('12');
  await day.getByRole('button', { name: '添加' }).click();
  await day.getByRole('button', { name: '12:00' }).click();
  // Such a notice may already have been shown earlier, so the latest one is checked.
  await expect(page.getByText('刚才输入的内容没有保存，已放弃').last()).toBeVisible();
  await expect(editor.getByLabel('大气光照')).toHaveValue('');
  await press(page, '提交');
  // The new segment at 12:00 has no delays yet, which blocks the submit; the empty list after it
  // shows that 700 was not added there.
  await answer(page, '第 2 个时间段的延时时间无效');
  await expect(rules).toHaveCount(0);
});

for (const edition of ['standard', 'pro'] as const) {
  test(`a corrected rule and the start of its segment take the place of the old ones (${edition})`, async ({
    page,
    simulator,
  }) => {
    await openHub(page, edition);
    await page.getByRole('checkbox', { name: '气象站控光照' }).check();
    await press(page, '光照控制');
    const rules = page.locator('section:not([aria-label]) app-rule-list button');
    await rules.filter({ hasText: '800' }).click();
    // A changed light value corrects the marked rule: 850 takes the place of 800, and the list
    // still has two entries.
    await page.getByLabel('大气光照').fill('850');
    await press(page, '提交');
    await answer(page, '已经成功写入内存');
    await expect(rules).toHaveText(['850外网50%', '0外网0%']);
    await expect(rules.first()).toHaveAttribute('aria-pressed', 'true');

    await choose(page, '气象站控制方式', '分时间控制');
    const day = page.getByRole('region', { name: '开始时间' });
    const hour = day.getByLabel('开始时间 时');
    await hour.selectOption('06');
    await day.getByRole('button', { name: '添加' }).click();
    await day.getByRole('button', { name: '06:00' }).click();
    await page.getByLabel('当光照过小').fill('60');
    await page.getByLabel('当光照过大').fill('30');
    await page.getByLabel('大气光照').fill('0');
    await choose(page, '幕布', '外网');
    await choose(page, '位置', '50%');
    // This choice is dropped again: tapping the open segment puts its stored hour, 06, back into
    // the field. Only the change to 08 after that counts.
    await hour.selectOption('07');
    await day.getByRole('button', { name: '06:00' }).click();
    await expect(hour).toHaveValue('06');
    await hour.selectOption('08');
    await press(page, '提交');
    // The editions confirm in different ways, one with a dialog that must be answered, the other
    // with a plain text.
    if (edition === 'pro') await answer(page, '已经成功写入内存');
    else await expect(page.getByText('已经存入手机内存')).toBeVisible();
    await expect(day.getByRole('button', { name: '08:00' })).toHaveAttribute(
      'aria-pressed',
      'true',
    );
    await press(page, '返回 / Back');
    const file = (await submit(page, simulator, edition)).replace(/\s/g, '');
    expect(file).toContain(
      { standard: 'weatherillu.1.start_hour=08^', pro: '"start_hour":"08"' }[edition],
    );
    // The hour was moved, not copied. One edition would show a copy as a second numbered segment,
    // the other as a leftover start at 06.
    expect(file).not.toContain({ standard: 'weatherillu.2.', pro: '"start_hour":"06"' }[edition]);
  });
}

test('a rule is corrected while nobody knows what its curtain is called', async ({
  page,
  simulator,
}) => {
  // Must come before the hub opens, so that the names are missing from the start.
  simulator.neverAnswer({ code: '010', message: /nameconfig/ });
  await openHub(page, 'pro');
  await page.getByRole('checkbox', { name: '气象站控光照' }).check();
  await press(page, '光照控制');
  await page.getByRole('button', { name: '800' }).click();
  // Without a name the curtain is shown by its id. That id is enough to store the rule again, so
  // the missing name must not block the correction.
  await expect(page.getByRole('button', { name: '幕布' })).toContainText('#10');
  await page.getByLabel('大气光照').fill('850');
  await press(page, '提交');
  await answer(page, '已经成功写入内存');
});
