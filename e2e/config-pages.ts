import type { Page } from '@playwright/test';
import type { Simulator } from '../simulator';
import { acceptUser, expect, press, settled } from './fixture';

export { press } from './fixture';

/** The sample controllers, one for each way of keeping a configuration. */
export const EDITIONS = {
  standard: { route: 'auto-config', series: '10000001', file: 'config/auto/1.properties' },
  pro: { route: 'auto-config2', series: '10000002', file: 'config/auto/1.json' },
} as const;

/**
 * Opens the configuration of zone 1, as a user who is signed in to the controller. `path` names a page that
 * opens above the hub at once, as by a device's own menu.
 */
export async function openHub(
  page: Page,
  edition: keyof typeof EDITIONS,
  path = '',
): Promise<void> {
  const { route, series } = EDITIONS[edition];
  await acceptUser(page, series);
  await page.goto(`#/${route}${path}?series=${series}&serial=1&usercode=admin&name=1`);
}

/** Waits for a dialog with the text and presses one of its buttons. */
export async function answer(page: Page, text: string, button = '确定'): Promise<void> {
  const dialog = page.getByRole('alertdialog').filter({ hasText: text });
  await dialog.getByRole('button', { name: button }).click();
  await expect(dialog).toBeHidden();
}

export async function choose(page: Page, field: string, choice: string): Promise<void> {
  // A page that still comes in closes what was opened to choose from on the one before.
  await settled(page);
  const button = page.getByRole('button', { name: field });
  // A key is pressed at once, also on a field that a tick just before is yet to unlock.
  await expect(button).toBeEnabled();
  await button.press('Enter');
  const dialog = page.getByRole('alertdialog');
  await dialog.getByRole('radio', { name: choice, exact: true }).click();
  await dialog.getByRole('button', { name: '确定' }).click();
  await expect(dialog).toBeHidden();
}

/** Sends the whole configuration from the hub and gives the controller's file, its end mark cut off. */
export async function submit(
  page: Page,
  simulator: Simulator,
  edition: keyof typeof EDITIONS,
): Promise<string> {
  const { series, file } = EDITIONS[edition];
  await press(page, '保存并生效');
  await answer(page, '更新成功');
  return simulator.readFile(series, file)!.replace(/\^?#\$\^?$/, '');
}
