/*
 * Takes the alarm rules of the standard configuration through adding, changing and deleting, and
 * checks the list's order and times.
 */
import { answer, openHub, press } from './config-pages';
import { expect, test } from './fixture';

test('alarm rules are added, modified and deleted', async ({ page }) => {
  await openHub(page, 'standard');
  await press(page, '警报');
  const rules = page.locator('app-rule-list button');
  const change = async (name: string, text: string) => {
    await press(page, name);
    await answer(page, text);
  };

  await change('修改警告', '请选择要修改的配置项');
  await rules.click();
  await page.getByLabel('开始时间: 时').selectOption('07');
  // Adding copies the open form into a new rule at the end; the selected 08:00 rule stays.
  await change('添加警告', '添加警告成功！');
  await expect(rules).toHaveText(['温度08:0009:00', '温度07:0009:00']);

  await rules.last().click();
  await page.getByLabel('结束时间: 时').selectOption('10');
  await change('修改警告', '修改完成！');
  // The change has cleared the selection.
  await change('删除警告', '请选择要删除的配置项');
  await rules.first().click();
  await change('删除警告', '删除完成！');
  await expect(rules).toHaveText(['温度07:0010:00']);
});
