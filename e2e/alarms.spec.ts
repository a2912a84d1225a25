import { expect, test } from './fixture';

test('alarm rules are added, modified and deleted', async ({ page }) => {
  await page.addInitScript(() => localStorage.setItem('10000001_admin', '99999999'));
  await page.goto('#/auto-config?series=10000001&serial=1&usercode=admin&name=1');
  await page.getByRole('button', { name: '警报' }).click();
  const rules = page.locator('app-rule-list button');
  const press = async (name: string, answer: string) => {
    await page.getByRole('button', { name, exact: true }).click();
    const dialog = page.getByRole('alertdialog').filter({ hasText: answer });
    await dialog.getByRole('button', { name: '确定' }).click();
    await expect(dialog).toBeHidden();
  };

  await press('修改警告', '请选择要修改的配置项');
  await rules.click();
  await page.getByLabel('开始时间: 时').selectOption('07');
  await press('添加警告', '添加警告成功！');
  await expect(rules).toHaveText(['温度08:0009:00', '温度07:0009:00']);

  await rules.last().click();
  await page.getByLabel('结束时间: 时').selectOption('10');
  await press('修改警告', '修改完成！');
  await press('删除警告', '请选择要删除的配置项');
  await rules.first().click();
  await press('删除警告', '删除完成！');
  await expect(rules).toHaveText(['温度07:0010:00']);
});
