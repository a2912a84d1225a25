import { expect, test } from './fixture';

test('the app opens at its entry path, with or without the closing slash', async ({ page }) => {
  for (const path of ['/pelquincenter', '/pelquincenter/']) {
    await page.goto(path);
    await expect(page).toHaveURL(/\/pelquincenter\/(#|$)/);
    await expect(page.locator('ion-app')).toBeVisible();
  }
});

test('an address that leads nowhere opens the sign-in page', async ({ page }) => {
  await page.goto('#/nowhere');
  await expect(page).toHaveURL(/#\/login$/);
  await expect(page.locator('button[type=submit]')).toBeVisible();
});
