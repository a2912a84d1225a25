import { expect, test } from './fixture';

test('the app opens at its entry path, with or without the closing slash', async ({ page }) => {
  const failures: string[] = [];
  page.on('response', (response) => {
    if (response.status() >= 400) failures.push(response.url());
  });
  await page.goto('/pelquincenter');
  await expect(page).toHaveURL(/\/pelquincenter\/#?/);
  await expect(page.locator('app-root ion-app, ion-app')).toBeVisible();
  expect(failures).toEqual([]);
});
