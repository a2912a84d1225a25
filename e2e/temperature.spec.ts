/*
 * Types a new period with one rule into the temperature pages of each edition and compares the
 * submitted file with the old one plus exactly that addition. FILES holds, for each edition, how
 * to parse the submitted text and how to work out the expected result, so the old text must be
 * read before anything is submitted. A second test taps quickly on periods in a long list and
 * makes sure that no output box gets ticked by accident.
 */
import { EDITIONS, answer, choose, openHub, press, submit } from './config-pages';
import { expect, settled, tap, test } from './fixture';

/** What the person below types, as it is stored. */
const RULE = {
  value: '183',
  cancelvalue: '10',
  standardwet: '0',
  wetcancelvalue: '0',
  pidenabled: '0',
  dev: '01Z8000Z0ZZ0000ZZZ0000000ZZZ0000',
};
const NIGHT = { start: '04:30:00', end: '00:00:00' };

function properties(file: string): Record<string, string> {
  // Records end with ^ or a line break, and pieces without an = are left out: rule.size=1^size=8^
  // gives { 'rule.size': '1', size: '8' }.
  const lines = file.split(/[\^\n]/).filter((line) => line.includes('='));
  return Object.fromEntries(lines.map((line) => line.split('=')));
}

const FILES = {
  standard: {
    read: properties,
    /** The file once the new period stands before the one that was there. */
    expected(file: string) {
      // Shifts the old first period to second place: rule.1.group.1.start becomes
      // rule.1.group.2.start. This fits a file with a single period, which is why groupsize ends
      // at 2 below.
      const moved = Object.entries(properties(file)).map(([key, value]) => [
        key.replace(/^rule\.1\.group\.1\./, 'rule.1.group.2.'),
        value,
      ]);
      const added = { ...NIGHT, 'rule.size': '1' };
      return {
        ...Object.fromEntries(moved),
        ...under('rule.1.group.1.', added),
        ...under('rule.1.group.1.rule.1.', RULE),
        'rule.1.groupsize': '2',
        size: '8',
        version: '4',
      };
    },
  },
  pro: {
    read: (file: string) => JSON.parse(file),
    expected(file: string) {
      // The stored text may carry more after #$, which has to be cut off before parsing.
      const document = JSON.parse(file.split('#$')[0]!);
      document.rules[0].group.unshift({ ...NIGHT, rules: [RULE] });
      return { ...document, version: '4' };
    },
  },
};

function under(block: string, values: Record<string, string>) {
  return Object.fromEntries(Object.entries(values).map(([key, value]) => [block + key, value]));
}

for (const edition of ['standard', 'pro'] as const) {
  test(`a new period and its rule reach the controller, all else stays (${edition})`, async ({
    page,
    simulator,
  }) => {
    const { series, file } = EDITIONS[edition];
    const before = simulator.readFile(series, file)!;
    await openHub(page, edition);
    await press(page, '温湿度控制');

    await press(page, '所有时间');
    await press(page, '添加时间');
    await page.getByLabel('开始时间 时').selectOption('04');
    await page.getByLabel('开始时间 分').selectOption('30');
    await press(page, '确定');
    await answer(page, '您确定要添加时间控制档:04:30:00');

    await press(page, '04:30:00');
    // Stored in tenths: 18.3 becomes 183 and 1 becomes 10, as in RULE.
    await page.getByLabel('启动温度:').fill('18.3');
    await page.getByLabel('回撤温度:').fill('1');
    await page.getByRole('checkbox', { name: '风机2' }).check();
    await choose(page, '天窗', '80%');
    await press(page, '添加');
    await expect(page.getByRole('button', { name: '温度18.3,回差1,不要求湿度' })).toBeVisible();

    await press(page, '返回 / Back');
    const { read, expected } = FILES[edition];
    expect(read(await submit(page, simulator, edition))).toEqual(expected(before));
  });
}

test('a double tap on a period ticks no output that comes to lie beneath the finger', async ({
  page,
  simulator,
}) => {
  const { series, file } = EDITIONS.standard;
  const periods = Array.from({ length: 12 }, (_, i) => {
    const hour = String(i + 7).padStart(2, '0');
    return `rule.1.group.${i + 2}.start=${hour}:00:00^`;
  });
  // The old count goes, since the 13 written in front stands for the period already there plus the
  // twelve added, groups 2 to 13 at 07:00 to 18:00.
  const before = simulator.readFile(series, file)!.replace(/rule\.1\.groupsize=\d+\^/, '');
  simulator.writeFile(series, file, `rule.1.groupsize=13^${periods.join('')}${before}`);
  await openHub(page, 'standard');
  await press(page, '温湿度控制');
  const ticked = page.locator('app-output-selector input:checked');
  const boxes = page.locator('app-output-selector input[type=checkbox]');
  for (const period of ['13:00:00', '14:00:00', '15:00:00', '16:00:00', '17:00:00']) {
    await tap(page.getByRole('button', { name: '所有时间' }));
    const row = page.getByRole('button', { name: period });
    await row.scrollIntoViewIfNeeded();
    const { x, y, height } = (await row.boundingBox())!;
    // Both taps go to one fixed spot, so the second lands on whatever has replaced the row by
    // then.
    await page.mouse.click(x + 20, y + height / 2, { clickCount: 2, delay: 100 });
    // Without this wait a count of zero would also hold before the boxes are drawn.
    await expect(boxes.first()).toBeVisible();
    await expect(ticked).toHaveCount(0);
  }
  // Boxes that stood there are ticked as fast as one can.
  await settled(page);
  for (const box of [0, 1, 3]) await boxes.nth(box).click();
  await expect(ticked).toHaveCount(3);
});
