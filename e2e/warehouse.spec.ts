/*
 * Drives the stock pages and the parameter page in a browser against a simulator, and compares
 * what the screen shows with what the simulator's cloud then holds. The tests write to
 * `simulator.cloud` directly, either to set the scene or to play a second user who changes a table
 * behind the page's back. With `hold`, `intercept` and `answerCut` they decide when an answer
 * comes and whether it comes whole, so that taps and typing fall into the gap before it. The lists
 * from `received` show which messages were sent, which also proves that something was not sent.
 */
import type { Page } from '@playwright/test';
import { choose } from './config-pages';
import { answered, expect, press, test } from './fixture';
import { agree, button, notice } from './machine-page';

/**
 * Finds a line of stock by the start of its accessible name, with any run of white space after the
 * colon. The goods go into the pattern unescaped and are not anchored at the end, so a name that
 * begins another name would match both.
 */
const line = (page: Page, goods: string) =>
  page.getByRole('button', { name: new RegExp(`^货物:\\s+${goods}`) });

test('stock is taken in and given out once for each tap', async ({ page, simulator }) => {
  await page.goto('#/inquery');
  await expect(button(page, '出库')).toBeHidden();
  await button(page, '查询').click();
  await expect(line(page, '螺栓')).toContainText('数量:  5');
  // Nothing is chosen yet, so confirming has to ask for a record first.
  await button(page, '入库').click();
  await button(page, '确认入库').click();
  await expect(page.getByText('请选择要入库的记录')).toBeVisible();

  await line(page, '螺栓').click();
  await page.getByLabel('入库数量').fill('3');
  await choose(page, '入库原因', '采购');
  // A double click stands for an impatient user: 5 + 3 must give 8, where a second booking would
  // give 11.
  await button(page, '确认入库').dblclick();
  await expect(line(page, '螺栓')).toContainText('数量:  8');
  await expect(button(page, '确认入库')).toBeHidden();

  await button(page, '出库').click();
  await choose(page, '出库原因', '领用');
  // JavaScript reads 1e3 as the number 1000, so the field must be judged by how it is written and
  // not by what it converts to.
  await page.getByLabel('出库数量').fill('1e3');
  await button(page, '确认出库').click();
  await expect(page.getByText('输入要出货的数量')).toBeVisible();
  // 9 is more than the 8 in stock, so this one fails with an error code, and the card stays open
  // for the next try.
  await page.getByLabel('出库数量').fill('9');
  await button(page, '确认出库').click();
  await expect(page.getByText('出库错误:01')).toBeVisible();
  await page.getByLabel('出库数量').fill('2');
  await button(page, '确认出库').click();
  await expect(line(page, '螺栓')).toContainText('数量:  6');
  // One message for the two clicks above. Giving out goes by another code, so it adds nothing to
  // this list.
  expect(simulator.received('706')).toEqual(['706^1^3^12^^2^3']);

  await button(page, '入库').click();
  await button(page, '删除货品').click();
  await expect(page.getByText('没有查到库存')).toBeVisible();
  await expect(button(page, '确认入库')).toBeHidden();
  // The deleted line was the chosen one. A second deletion has to ask for a record again and must
  // not reuse the old choice.
  await press(page, '删除货品');
  await expect(page.getByText('请选择要删除的记录')).toBeVisible();
  expect(simulator.cloud.stock).toEqual([]);
});

test('goods are added and renamed, once their codes are known', async ({ page, simulator }) => {
  const goods = simulator.cloud.tables.get('3')!.entries;
  // The remark is set so that the last check can show that a rename keeps it.
  goods[0]!.remark = '8 mm';
  // While the table of names cannot be read, no free code can be worked out, so adding stays
  // disabled until `heal` ends the error and the table is read again.
  const heal = simulator.intercept('702', { reply: 'error' });
  await page.goto('#/inquery');
  await expect(page.getByText('查参数表错误:error')).toBeVisible();
  await button(page, '添加货品').click();
  await page.getByLabel('货物名称').fill('垫片');
  await expect(button(page, '确认添加')).toBeDisabled();
  heal();
  await button(page, '重新读取').click();
  await expect(button(page, '确认添加')).toBeEnabled();
  // Somebody else has added goods since.
  goods.push({ value: 13, name: '螺钉', remark: '' });
  await button(page, '确认添加').click();
  await expect(page.getByText('添加成功')).toBeVisible();
  // The page had read the table when 12 was its last code, and 13 was added later. The new entry
  // gets 14, so the code must come from a fresh reading at the moment of adding.
  expect(goods[2]).toEqual({ value: 14, name: '垫片', remark: '' });
  await expect(button(page, '确认添加')).toBeHidden();

  await button(page, '查询').click();
  await line(page, '螺栓').click();
  await button(page, '快速改名').click();
  await page.getByLabel('新名称').fill('螺母');
  await button(page, '确认改名').click();
  await notice(page, '您确认要修改名称么').waitFor();
  await agree(page);
  await expect(line(page, '螺母')).toBeVisible();
  expect(goods[0]).toEqual({ value: 12, name: '螺母', remark: '8 mm' });
});

test('parts come into a rack that is found by its name', async ({ page, simulator }) => {
  // Empties the simulator's own array in place, so that the later comparison with a single entry
  // also shows that nothing was booked twice.
  simulator.cloud.stock.length = 0;
  await page.goto('#/store');
  await button(page, '提交').click();
  await expect(page.getByText('请输入货架', { exact: true })).toBeVisible();
  for (const [kind, name, found] of [
    ['货架', '架', '选择 3 a架'],
    ['货物', '螺', '选择 12 螺栓'],
  ] as const) {
    // Both searches go by a part of the name: 架 finds rack 3, and 螺 finds goods 12.
    await button(page, `查找 ${kind}`).click();
    await page.getByRole('alertdialog').getByRole('textbox').fill(name);
    await agree(page);
    await button(page, found).click();
  }
  await page.getByLabel('数量').fill('7');
  await choose(page, '入库原因', '采购');
  await button(page, '提交').dblclick();
  await expect(page.getByText('入库完成:')).toBeVisible();
  expect(simulator.cloud.stock).toEqual([{ store: 1, rack: 3, goods: 12, quantity: 7 }]);
  // The second field is the number of the table, 2 for racks and 3 for goods, and the percent
  // signs on both sides let the text match anywhere in a name.
  expect(simulator.received('710')).toEqual(['710^2^%架%^', '710^3^%螺%^']);

  // They come in, but the answer is lost: whoever tapped again would take them in twice.
  simulator.answerCut('706');
  // The form still holds the earlier choices, so this books another 7. The page cannot know that,
  // and shows the stock as it is now, 7 + 7 = 14, for the user to judge.
  await button(page, '提交').click();
  await expect(page.getByText('不知道修改是否已生效')).toBeVisible();
  await expect(page.getByText('现有库存：14')).toBeVisible();
});

test('a question about a line closes with its page', async ({ page, simulator }) => {
  await page.goto('#/parameter');
  await button(page, '仓库').click();
  await button(page, '查询').click();
  await line(page, '螺栓').click();
  await button(page, '快速改名').click();
  await page.getByLabel('新名称').fill('螺母');
  await button(page, '确认改名').click();
  await notice(page, '您确认要修改名称么').waitFor();
  // Leaves while the question is still open. It must close unanswered, and the empty list of 708
  // messages shows that no rename was sent.
  await page.goBack();
  await expect(page.getByRole('alertdialog')).toBeHidden();
  await expect(page.getByLabel('参数中文')).toBeVisible();
  expect(simulator.received('708')).toEqual([]);
});

test('a table is changed entry by entry, and an answer for another one is dropped', async ({
  page,
  simulator,
}) => {
  const racks = simulator.cloud.tables.get('2')!.entries;
  await page.goto('#/parameter');
  const release = simulator.hold('702^1');
  // Starts to listen before the request goes out, so that the late answer cannot be missed.
  const late = answered(page, '702^1');
  await choose(page, '参数类型', '仓库');
  await choose(page, '参数类型', '货架');
  await button(page, '3 a架').click();
  release();
  // Without this wait the next check would pass before the late answer had a chance to put the
  // wrong table on the screen.
  await late;
  await expect(button(page, '1 主仓')).toBeHidden();

  await page.getByLabel('参数中文').fill('b架');
  await expect(button(page, '3 b架')).toBeVisible();
  // The page loaded this rack as a架. Saving must notice that the name differs from the one that
  // editing began with, and send nothing until the user insists.
  racks[0]!.name = 'c架';
  await button(page, '保存').click();
  await notice(page, '该参数在您编辑期间已被他人修改：c架').waitFor();
  expect(simulator.received('708')).toEqual([]);
  await button(page, '保存我的修改').click();
  await expect.poll(() => racks).toEqual([{ value: 3, name: 'b架', remark: '' }]);

  await choose(page, '参数类型', '货物');
  await expect(page.getByLabel('参数中文')).toHaveValue('');
  // The caret separates the fields of a message, so a name that holds one would shift those behind
  // it.
  await page.getByLabel('参数中文').fill('a^b');
  await button(page, '添加').click();
  await expect(page.getByText('更新参数表错误:内容不能包含 ^')).toBeVisible();
  await page.getByLabel('参数中文').fill('垫片');
  // With the code left empty the page picks the next free one. 13 was added behind its back, so
  // the entry becomes 14, and the one after it 15.
  await page.getByLabel('参数代码').fill('');
  simulator.cloud.tables.get('3')!.entries.push({ value: 13, name: '螺钉', remark: '' });
  await button(page, '添加').click();
  await expect(button(page, '14 垫片')).toBeVisible();
  await page.getByLabel('参数中文').fill('螺母');
  await button(page, '添加').click();
  await expect(button(page, '15 螺母')).toBeVisible();

  // The answer to the first tap comes after the next line was chosen.
  await button(page, '13 螺钉').click();
  const answerLate = simulator.hold('702^3');
  await button(page, '删除').click();
  await button(page, '12 螺栓').click();
  answerLate();
  await expect(button(page, '13 螺钉')).toBeHidden();
  await expect(button(page, '12 螺栓')).toBeVisible();
});

test('what is typed while the last entry is being saved stays, and nothing is called dropped that is stored', async ({
  page,
  simulator,
}) => {
  const goods = simulator.cloud.tables.get('3')!.entries;
  await page.goto('#/inquery');
  await button(page, '添加货品').click();
  await page.getByLabel('货物名称').fill('垫片');
  // Holds just the first save. The second one further down has to run through unhindered.
  let release = simulator.hold('708', { times: 1 });
  await button(page, '确认添加').click();
  await page.getByLabel('货物名称').fill('螺钉');
  release();
  await expect(page.getByText('添加成功')).toBeVisible();
  await expect(page.getByLabel('货物名称')).toHaveValue('螺钉');
  await press(page, '确认添加');
  // Nothing new was typed during this save, so the card closes, whereas it stayed open for the
  // name typed during the first.
  await expect(page.getByLabel('货物名称')).toBeHidden();
  expect(goods.map(({ name }) => name)).toEqual(['螺栓', '垫片', '螺钉']);

  await button(page, '入库').click();
  await button(page, '初始入库').click();
  await press(page, '参数管理');
  await choose(page, '参数类型', '货物');
  await button(page, '12 螺栓').click();
  await page.getByLabel('参数中文').fill('螺母');
  release = simulator.hold('708', { times: 1 });
  await button(page, '保存').click();
  // Moves on to another entry while the save of 12 is under way. That edit gets stored, so the
  // page must not report it as dropped, and the text typed for 13 must survive the redraw of the
  // list.
  await button(page, '13 垫片').click();
  await page.getByLabel('参数中文').fill('垫圈');
  release();
  await expect(button(page, '12 螺母')).toBeVisible();
  await expect(page.getByText('已放弃')).toHaveCount(0);
  await expect(page.getByLabel('参数中文')).toHaveValue('垫圈');
  await button(page, '保存').click();
  await expect.poll(() => goods.map(({ name }) => name)).toEqual(['螺母', '垫圈', '螺钉']);
});

test('a card whose goods were added while another page was shown does not offer them again', async ({
  page,
  simulator,
}) => {
  await page.goto('#/inquery');
  await button(page, '添加货品').click();
  await page.getByLabel('货物名称').fill('垫片');
  const release = simulator.hold('708');
  await button(page, '确认添加').click();
  // The answer arrives while another page is shown. The card must have closed by the time the user
  // comes back, or a further tap would add the same goods again.
  await press(page, '参数管理');
  release();
  await expect.poll(() => simulator.cloud.tables.get('3')!.entries).toHaveLength(2);
  await page.goBack();
  await expect(page.getByLabel('货物名称')).toHaveCount(0);
  await expect(button(page, '添加货品')).toBeVisible();
});
