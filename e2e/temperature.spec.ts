import type { Page } from '@playwright/test';
import { expect, test } from './fixture';

/** What the person below types, and what it replaces. */
const RULE = {
  value: '183',
  cancelvalue: '10',
  standardwet: '0',
  wetcancelvalue: '0',
  pidenabled: '0',
  dev: '01Z8000Z0ZZ0000ZZZ0000000ZZZ0000',
};
const NIGHT = { start: '04:30:00', end: '00:00:00' };

interface Edition {
  route: string;
  series: string;
  file: string;
  read(file: string): unknown;
  /** The file as it must read once the new period stands before the old one. */
  expected(file: string): unknown;
}

const parse = (file: string) =>
  Object.fromEntries(
    file
      .split(/[\^\n]/)
      .filter((line) => line.includes('='))
      .map((line) => [line.slice(0, line.indexOf('=')), line.slice(line.indexOf('=') + 1)]),
  ) as Record<string, string>;

const EDITIONS: Record<'standard' | 'pro', Edition> = {
  standard: {
    route: 'auto-config',
    series: '10000001',
    file: 'config/auto/1.properties',
    read: parse,
    expected(file) {
      const moved = Object.entries(parse(file)).map(([key, value]) => [
        key.replace(/^rule\.1\.group\.1\./, 'rule.1.group.2.'),
        value,
      ]);
      const rule = Object.entries(RULE).map(([key, value]) => [
        `rule.1.group.1.rule.1.${key}`,
        value,
      ]);
      return {
        ...Object.fromEntries([...moved, ...rule]),
        'rule.1.group.1.start': NIGHT.start,
        'rule.1.group.1.end': NIGHT.end,
        'rule.1.group.1.rule.size': '1',
        'rule.1.groupsize': '2',
        size: '8',
        version: '4',
      };
    },
  },
  pro: {
    route: 'auto-config2',
    series: '10000002',
    file: 'config/auto/1.json',
    read: (file) => JSON.parse(file.split('#$')[0]!),
    expected(file) {
      const document = JSON.parse(file.split('#$')[0]!);
      document.rules[0].group.unshift({ ...NIGHT, rules: [RULE] });
      return { ...document, version: '4' };
    },
  },
};

/** Pages slide over each other: a button that both have is clear only afterwards. */
async function press(page: Page, name: string | RegExp): Promise<void> {
  await expect(page.locator('ion-router-outlet > .ion-page:visible')).toHaveCount(1);
  await page.getByRole('button', { name, exact: true }).click();
}

async function answer(page: Page, text: string): Promise<void> {
  const dialog = page.getByRole('alertdialog').filter({ hasText: text });
  await dialog.getByRole('button', { name: '确定' }).click();
  await expect(dialog).toBeHidden();
}

for (const [name, { route, series, file, read, expected }] of Object.entries(EDITIONS)) {
  test(`a new period and its rule reach the controller, all else stays (${name})`, async ({
    page,
    simulator,
  }) => {
    const before = simulator.readFile(series, file)!;
    await page.addInitScript((key) => localStorage.setItem(`${key}_admin`, '99999999'), series);
    await page.goto(`#/${route}?series=${series}&serial=1&usercode=admin&name=1`);
    await press(page, '温湿度控制');

    await press(page, '所有时间');
    await press(page, '添加时间');
    await page.getByLabel('开始时间 时').selectOption('04');
    await page.getByLabel('开始时间 分').selectOption('30');
    await press(page, '确定');
    await answer(page, '您确定要添加时间控制档:04:30:00');

    await press(page, '04:30:00');
    await page.getByLabel('启动温度:').fill('18.3');
    await page.getByLabel('回撤温度:').fill('1');
    await page.getByRole('checkbox', { name: '风机2' }).check();
    await page.getByRole('button', { name: '天窗' }).press('Enter');
    await page.getByRole('radio', { name: '80%' }).click();
    await page.getByRole('button', { name: '确定' }).click();
    await press(page, '添加');
    await expect(page.getByRole('button', { name: '温度18.3,回差1,不要求湿度' })).toBeVisible();

    await press(page, '返回 / Back');
    await press(page, '保存并生效');
    await answer(page, '更新成功');
    expect(read(simulator.readFile(series, file)!)).toEqual(expected(before));
  });
}
