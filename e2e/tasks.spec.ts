/*
 * Edits condition tasks in the page and checks what reaches the controller, both as an uploaded
 * file and as commands to stop or reset. The tests on stopping turn on one rule: a task is
 * addressed by its place in the controller's file, which differs from its place in the page once a
 * deletion has not been uploaded. Interceptions produce the cases in which an answer is late, lost
 * or an error.
 */
import type { Page } from '@playwright/test';
import type { Simulator } from '../simulator';
import { EDITIONS, answer, choose, openHub, press, submit } from './config-pages';
import { expect, test, told } from './fixture';

/**
 * The switch setting expected in the file of either edition for the task that is put together
 * below.
 */
const CODE = '01ZZ000Z0ZA0000ZZZ0000000ZZZ0000';

/**
 * Has to run before the page reads the file. The new entries take the place of the old size entry
 * and bring size=2 with them; if the file had another size, replace would change nothing.
 */
function addSecondTask(simulator: Simulator): void {
  const { series, file: path } = EDITIONS.standard;
  const file = simulator.readFile(series, path)!;
  const second = 'triggerjob.2.id=38^triggerjob.2.name=浇水^triggerjob.size=2^';
  simulator.writeFile(series, path, file.replace('triggerjob.size=1^', second));
}

/**
 * Deletes in the page without uploading, so the controller still has both tasks and counts 38 as
 * the second.
 */
async function deleteFirstTask(page: Page): Promise<void> {
  await openHub(page, 'standard');
  await press(page, '条件任务');
  await page.getByRole('button', { name: '37 开风机' }).click();
  await press(page, '删除');
  await answer(page, '您确定要删除该任务吗？');
  await answer(page, '删除成功！');
}

for (const edition of ['standard', 'pro'] as const) {
  const { series } = EDITIONS[edition];

  test(`a condition task reaches the controller (${edition})`, async ({ page, simulator }) => {
    await openHub(page, edition);
    await press(page, '条件任务');
    await press(page, '新增');
    // Typed key by key, so that the field can drop the letter: 3a8 ends up as 38, the id expected
    // below.
    await page.getByLabel('任务编码').pressSequentially('3a8');
    await page.getByLabel('持续执行时效').fill('90');
    // The first attempt has no name and must be refused with the rest of the form kept.
    await press(page, '保存并返回');
    await answer(page, '请输入任务名称');
    await page.getByLabel('任务名称').fill('降温');
    await page.getByText('触发', { exact: true }).click();
    await page.getByRole('checkbox', { name: '内部温度' }).check();
    await page.getByRole('textbox', { name: '内部温度', exact: true }).fill('25.5');
    await page.getByRole('textbox', { name: '内部温度 到' }).fill('40');
    await page.getByText('开关', { exact: true }).click();
    await page.getByRole('checkbox', { name: '风机2' }).check();
    await page.getByText('幕布', { exact: true }).click();
    await page.getByRole('checkbox', { name: '外网' }).check();
    await choose(page, '外网位置', '100%');
    await page.getByRole('checkbox', { name: '用作条件' }).first().check();
    await press(page, '保存并返回');
    await expect(page.getByText('添加成功！')).toBeVisible();
    await expect(page.getByRole('button', { name: '38 降温 有效' })).toBeVisible();

    await press(page, '返回 / Back');
    const file = await submit(page, simulator, edition);
    // The editions store the same task differently, one as flat entries joined by ^, the other as
    // JSON. In both, temperatures are in tenths, so 25.5 becomes 255, and the position 100%
    // becomes 10.
    if (edition === 'standard') {
      const task = file.split('^').filter((entry) => entry.startsWith('triggerjob.2.'));
      expect(task.map((entry) => entry.slice('triggerjob.2.'.length))).toEqual(
        expect.arrayContaining([
          ...['id=38', 'name=降温', 'delay_second=90', `switcher=${CODE}`],
          ...['temp.on=1', 'temp.begin_value=255', 'temp.end_value=400', 'wet.on=0'],
          ...['out_net_as_if=1', 'out_net_as_if.value=10', 'innet_as_if=0'],
        ]),
      );
      // The separators on both sides make sure that whole entries are found and that the earlier
      // task is still there.
      expect(file).toContain('^triggerjob.1.id=37^');
      expect(file).toContain('^triggerjob.size=2^');
    } else {
      const { triggerjobs } = JSON.parse(file);
      expect(triggerjobs).toHaveLength(2);
      expect(triggerjobs[0].id).toBe('37');
      expect(triggerjobs[1]).toMatchObject({
        ...{ id: '38', name: '降温', delay_second: '90', switcher: CODE },
        temp: { on: '1', begin_value: '255', end_value: '400' },
        out_net_as_if: { enabled: '1', value: '10' },
      });
    }
  });

  test(`a running task is stopped and reset (${edition})`, async ({ page, simulator }) => {
    await openHub(page, edition);
    await press(page, '条件任务');
    await page.getByRole('button', { name: '37 开风机 有效 执行中' }).click();
    await press(page, '停止');
    await expect(page.getByText('执行成功')).toBeVisible();
    await press(page, '刷新');
    await expect(page.getByRole('button', { name: '37 开风机 有效 已完成' })).toBeVisible();
    await press(page, '重置');
    // Stop and reset differ in the last digit, and each may be sent just once, in this order.
    await expect.poll(() => simulator.received('017', series)).toEqual(['01711111', '01711110']);
  });
}

test('a stop names the task as the controller counts it, at once and after the page was left', async ({
  page,
  simulator,
}) => {
  addSecondTask(simulator);
  await deleteFirstTask(page);
  await press(page, '停止');
  await answer(page, '请选择要停止的任务');
  await page.getByRole('button', { name: '38 浇水' }).click();

  // Nothing else that is asked of the controller gets an answer.
  simulator.neverAnswer({ code: '010' });
  // The executor of a promise runs at once, so refuse is already the real resolve before anyone
  // can call it. This lets the test choose the moment of the answer.
  let refuse = (): void => undefined;
  const left = new Promise<void>((resolve) => (refuse = resolve));
  const reply = () => left.then(() => 'S017010012控制器忙');
  simulator.intercept({ code: '017' }, { reply });
  await press(page, '停止');
  await press(page, '返回 / Back');
  await expect(page.getByRole('button', { name: '保存并生效' })).toBeVisible();
  // The refusal arrives when the page of the tasks is gone, so the message has to name the zone
  // and the page it belongs to.
  refuse();
  await expect(page.getByText('1-1区 条件任务: 操作未成功：控制器忙')).toBeVisible();
  // The deletion was not uploaded, so task 38 is still second here; the first would have ended in
  // 11, not 21.
  expect(simulator.received('017')).toEqual(['01711121']);
});

test('two tasks are stopped one right after the other', async ({ page, simulator }) => {
  addSecondTask(simulator);
  simulator.neverAnswer({ code: '017' });
  await openHub(page, 'standard');
  await press(page, '条件任务');
  // The first stop gets no answer, and still the second has to go out.
  for (const task of ['37 开风机', '38 浇水']) {
    await page.getByRole('button', { name: task }).click();
    await press(page, '停止');
  }
  await expect.poll(() => simulator.received('017')).toEqual(['01711111', '01711121']);
});

test('after an upload without an answer the places of the tasks are read before one is stopped', async ({
  page,
  simulator,
}) => {
  addSecondTask(simulator);
  await deleteFirstTask(page);
  await press(page, '返回 / Back');
  let heal = (): void => undefined;
  // next lets the simulator carry out the upload. Then reading is made to fail and the reply is
  // left empty, so the page can learn neither from the answer nor from the file whether the change
  // took effect.
  const reply = async (_: string, next: () => Promise<string>) => {
    await next();
    heal = simulator.intercept({ code: '010' }, { status: 500 });
    return '';
  };
  simulator.intercept({ message: /^(011|316)/ }, { reply });
  await press(page, '保存并生效');
  await answer(page, '不知道修改是否已生效');
  // heal was replaced while the upload was being answered, so it may be called only after the
  // question has appeared.
  heal();
  await press(page, '条件任务');
  await page.getByRole('button', { name: '38 浇水' }).click();
  await press(page, '停止');
  await expect(page.getByText('执行成功')).toBeVisible();
  // The upload did take effect and 38 moved up to first place. A page that kept the old places
  // would send 01711121.
  expect(simulator.received('017')).toEqual(['01711111']);
});

test('tasks stay when their states cannot be read', async ({ page, simulator }) => {
  // Only messages that mention runtime fail, so the tasks themselves are read and must be listed
  // without a state.
  simulator.intercept({ code: '010', message: /runtime/ }, { reply: 'error' });
  await openHub(page, 'standard');
  await press(page, '条件任务');
  await told(page, '刷新失败');
  await expect(page.getByRole('button', { name: '37 开风机 有效' })).toBeVisible();
});
