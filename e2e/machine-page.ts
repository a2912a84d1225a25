/*
 * Helpers that open a fertigation machine's page as an accepted user and reach its buttons and
 * dialogs by their visible text.
 */
import type { Page } from '@playwright/test';
import { acceptUser, expect } from './fixture';

export const SITE = '20000001';

/** Opens a page of the fertigation machine, signed in, as the machine's own page does. */
export async function open(page: Page, route: string): Promise<void> {
  const query = new URLSearchParams({
    address: '192.168.68.201',
    series: SITE,
    usercode: 'admin',
    name: '水肥机',
    type: '1',
  });
  await acceptUser(page, SITE);
  await page.goto(`#/fertilizer/${route}?${query}`);
}

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

export const notice = (page: Page, text: string) =>
  page.getByRole('alertdialog').filter({ hasText: text });

/**
 * Waits until no dialog is left at all, so it fails if agreeing leads to a further question that
 * stays open.
 */
export async function agree(page: Page): Promise<void> {
  await button(page, '确定').click();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
}
