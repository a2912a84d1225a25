import { expect, test } from './fixture';

test('the app opens at its entry path, with or without the closing slash', async ({ page }) => {
  for (const path of ['/pelquincenter', '/pelquincenter/']) {
    await page.goto(path);
    await expect(page).toHaveURL(/\/pelquincenter\/(#|$)/);
    await expect(page.locator('ion-app')).toBeVisible();
  }
});
