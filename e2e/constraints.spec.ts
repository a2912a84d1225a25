import type { Page } from '@playwright/test';
import { expect, test } from './fixture';

type Entry = Record<string, string>;

interface Edition {
  route: string;
  series: string;
  file: string;
  /** The weather constraints in the controller's file. */
  read(file: string): Entry[];
  write(file: string, entries: Entry[]): string;
}

const EDITIONS: Record<'standard' | 'pro', Edition> = {
  standard: {
    route: 'auto-config',
    series: '10000001',
    file: 'config/auto/1.properties',
    read(file) {
      const entries: Entry[] = [];
      for (const [, number, key, value] of file.matchAll(/constraint\.ws\.(\d+)\.(\w+)=([^^]*)/g)) {
        (entries[Number(number) - 1] ??= {})[key!] = value!;
      }
      expect(file).toContain(`constraint.ws.size=${entries.length}^`);
      return entries;
    },
    write(file, entries) {
      const others = file.replace(/constraint\.ws\.[^^]*\^/g, '');
      const lines = entries.flatMap((entry, i) =>
        Object.entries(entry).map(([key, value]) => `constraint.ws.${i + 1}.${key}=${value}^`),
      );
      return `constraint.ws.size=${entries.length}^${lines.join('')}${others}`;
    },
  },
  pro: {
    route: 'auto-config2',
    series: '10000002',
    file: 'config/auto/1.json',
    read: (file) => JSON.parse(file.split('#$')[0]!).constraint.ws,
    write(file, entries) {
      const document = JSON.parse(file.replace(/\^?#\$\^?$/, ''));
      document.constraint.ws = entries;
      return `${JSON.stringify(document)}^#$`;
    },
  },
};

const TWELVE: readonly Entry[] = Array.from({ length: 12 }, (_, i) => ({
  cond: '1',
  max_value: String(110 + 10 * i),
  min_value: '50',
  code: '10ZZ001Z1ZZ0011ZZZ0000000ZZZ1111',
}));

/** Pages slide over each other: a button that both have is clear only afterwards. */
async function press(page: Page, name: string): Promise<void> {
  await expect(page.locator('ion-router-outlet > .ion-page:visible')).toHaveCount(1);
  await page.getByRole('button', { name, exact: true }).click();
}

async function answer(page: Page, text: string): Promise<void> {
  const dialog = page.getByRole('alertdialog').filter({ hasText: text });
  await dialog.getByRole('button', { name: '确定' }).click();
  await expect(dialog).toBeHidden();
}

async function choose(page: Page, field: string, choice: string): Promise<void> {
  await page.getByRole('button', { name: field }).press('Enter');
  await page.getByRole('radio', { name: choice, exact: true }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByRole('radio')).toHaveCount(0);
}

for (const [name, { route, series, file, read, write }] of Object.entries(EDITIONS)) {
  test(`constraints reach the controller whole (${name})`, async ({ page, simulator }) => {
    simulator.writeFile(series, file, write(simulator.readFile(series, file)!, [...TWELVE]));
    await page.addInitScript((key) => localStorage.setItem(`${key}_admin`, '99999999'), series);
    await page.goto(`#/${route}?series=${series}&serial=1&usercode=admin&name=1`);
    await press(page, '约束');

    await press(page, '风速约束 11 5');
    await press(page, '删除约束');
    await answer(page, '您确定要删除该约束');
    await expect(page.getByRole('button', { name: '风速约束' })).toHaveCount(11);

    await choose(page, '请选择约束', '雨量约束');
    await page.getByLabel('当雨量>').fill('25');
    await press(page, '新增约束');
    await answer(page, '天窗位置需要设置在90%以内');
    await choose(page, '天窗位置', '80%');
    await choose(page, '内网位置', '100%');
    await page.getByRole('checkbox', { name: '风机2' }).check();
    await press(page, '新增约束');
    await expect(page.getByRole('button', { name: '雨量约束 25' })).toBeVisible();

    await press(page, '返回 / Back');
    await press(page, '保存并生效');
    await answer(page, '更新成功');
    expect(read(simulator.readFile(series, file)!)).toEqual([
      ...TWELVE.slice(1),
      { cond: '2', max_value: '250', code: '01Z8000Z0AZ0000ZZZ0000000ZZZ0000' },
    ]);
  });
}
