/*
 * Checks that weather constraints get from the controller's file to the screen and back without
 * loss, for both file formats. `FORMATS` hides the difference between them: `write` puts known
 * entries into a file before the page opens, and `read` takes them from what `submit` returns.
 * Between the two, the tests work on the constraints page as a user does, so the final comparison
 * covers reading, editing and sending together. The last tests deal with names that failed to
 * arrive and with taps that come faster than the page can draw.
 */
import { EDITIONS, answer, choose, openHub, press, submit } from './config-pages';
import { expect, tap, test } from './fixture';

type Entry = Record<string, string>;

interface Format {
  /** The weather constraints in the controller's file. */
  read(file: string): Entry[];
  /**
   * Replaces the constraints and keeps the rest of the file, including an end mark, which `read`
   * expects to be cut off already.
   */
  write(file: string, entries: Entry[]): string;
}

const FORMATS: Record<'standard' | 'pro', Format> = {
  standard: {
    read(file) {
      const entries: Entry[] = [];
      // `constraint.ws.2.max_value=120^` gives number 2, key `max_value` and value `120`, stored
      // at index 1. The size line has no number there and is skipped.
      for (const [, number, key, value] of file.matchAll(/constraint\.ws\.(\d+)\.(\w+)=([^^]*)/g)) {
        (entries[Number(number) - 1] ??= {})[key!] = value!;
      }
      expect(file).toContain(`constraint.ws.size=${entries.length}^`);
      return entries;
    },
    write(file, entries) {
      // Takes out the size line along with the entries. The new ones go in front, so the end mark
      // stays last.
      const others = file.replace(/constraint\.ws\.[^^]*\^/g, '');
      const lines = entries.flatMap((entry, i) =>
        Object.entries(entry).map(([key, value]) => `constraint.ws.${i + 1}.${key}=${value}^`),
      );
      return `constraint.ws.size=${entries.length}^${lines.join('')}${others}`;
    },
  },
  pro: {
    read: (file) => JSON.parse(file).constraint.ws,
    write(file, entries) {
      // The end mark is not JSON, so it is cut off for parsing and put back afterwards.
      const document = JSON.parse(file.replace(/\^?#\$\^?$/, ''));
      document.constraint.ws = entries;
      return `${JSON.stringify(document)}^#$`;
    },
  },
};

/**
 * The upper limits run from 110 to 220 in tenths, so the first entry shows as `11 5` on the page.
 */
const TWELVE: readonly Entry[] = Array.from({ length: 12 }, (_, i) => ({
  cond: '1',
  max_value: String(110 + 10 * i),
  min_value: '50',
  code: '10ZZ001Z1ZZ0011ZZZ0000000ZZZ1111',
}));

for (const edition of ['standard', 'pro'] as const) {
  test(`constraints reach the controller whole (${edition})`, async ({ page, simulator }) => {
    const { series, file } = EDITIONS[edition];
    const { read, write } = FORMATS[edition];
    simulator.writeFile(series, file, write(simulator.readFile(series, file)!, [...TWELVE]));
    await openHub(page, edition);
    await press(page, '约束');

    await press(page, '风速约束 11 5');
    await press(page, '删除约束');
    await answer(page, '您确定要删除该约束');
    await expect(page.getByRole('button', { name: '风速约束' })).toHaveCount(11);

    await choose(page, '请选择约束', '雨量约束');
    await page.getByLabel('当雨量>').fill('25');
    await press(page, '新增约束');
    // The first attempt adds nothing, as the roof position has to be set within 90% for rain.
    await answer(page, '天窗位置需要设置在90%以内');
    await choose(page, '天窗位置', '80%');
    await choose(page, '内网位置', '100%');
    await page.getByRole('checkbox', { name: '风机2' }).check();
    await press(page, '新增约束');
    await expect(page.getByRole('button', { name: '雨量约束 25' })).toBeVisible();

    await press(page, '返回 / Back');
    // The deleted entry is gone from the front and the new one stands last. Its 25 is stored as
    // `250`, and in its code 80% is `8`, 100% is `A` and 风机2 is the second digit.
    expect(read(await submit(page, simulator, edition))).toEqual([
      ...TWELVE.slice(1),
      { cond: '2', max_value: '250', code: '01Z8000Z0AZ0000ZZZ0000000ZZZ0000' },
    ]);
  });
}

test('outputs whose names did not arrive are not offered', async ({ page, simulator }) => {
  simulator.intercept({ code: '010', message: /nameconfig/ }, { reply: 'error' });
  await openHub(page, 'standard');
  await press(page, '约束');
  await expect(page.getByText('未能读取名称')).toBeVisible();
  await expect(page.getByRole('checkbox', { name: '#1', exact: true })).toBeDisabled();
});

test('a tap right after another finds the rule that the first has opened', async ({
  page,
  simulator,
}) => {
  // Clicks at coordinates do not scroll, so both targets must fit on the screen.
  await page.setViewportSize({ width: 1000, height: 2000 });
  const { series, file } = EDITIONS.pro;
  // Differs from the first rule in its fans and roof position, which tells below which of the two
  // is open.
  const other = { ...TWELVE[0]!, code: '01Z8000Z0AZ0000ZZZ0000000ZZZ0000' };
  const entries = [TWELVE[0]!, other];
  simulator.writeFile(series, file, FORMATS.pro.write(simulator.readFile(series, file)!, entries));
  await openHub(page, 'pro');
  await press(page, '约束');
  await tap(page.getByRole('button', { name: '风速约束' }).last());
  await expect(page.getByRole('button', { name: '天窗位置' })).toHaveText(/80%/);

  const middles = [
    page.getByRole('button', { name: '风速约束' }).first(),
    page.getByRole('checkbox', { name: '风机2' }),
  ].map(async (target) => {
    const { x, y, width, height } = (await target.boundingBox())!;
    return [x + width / 2, y + height / 2] as const;
  });
  const [row, box] = await Promise.all(middles);
  // Both taps come while the phone is busy.
  await page.evaluate(() => {
    // The timer lets `evaluate` return first; the loop then blocks the page for a second.
    setTimeout(() => {
      const end = performance.now() + 1000;
      while (performance.now() < end);
    });
  });
  // Raw mouse clicks do not wait for the page as a locator would. 风机2 is already on in the rule
  // open before, so a second tap that landed there would have switched it off.
  await Promise.all([page.mouse.click(...row!), page.mouse.click(...box!)]);
  await expect(page.getByRole('checkbox', { name: '风机1' })).toBeChecked();
  await expect(page.getByRole('checkbox', { name: '风机2' })).toBeChecked();
  await expect(page.getByRole('button', { name: '天窗位置' })).toHaveText(/不控制/);
});
