import { expect, signIn, test } from './fixture';

test('signs in to the cloud and comes back to filled fields', async ({ page }) => {
  await signIn(page);
  await page.goto('#/login');
  await page.reload();
  await expect(page.getByRole('textbox', { name: '请输入用户代码' })).toHaveValue('13900000001');
  await expect(page.getByLabel('请输入用户密码')).toHaveValue('abc123');
});
