/*
 * Exercises the pages for irrigation records, recipes, heating times, the journal and charts in a
 * browser that talks to the simulator. A test works a page by its labels and buttons, then
 * compares what is shown with the requests the simulator received or the files it holds. Late
 * answers come from hold and faults from intercept; both return a function that ends the
 * disturbance, so a test can go on to the recovery. Listeners for an answer or request are set up
 * before the step that causes it.
 */
import type { Page } from '@playwright/test';
import { choose } from './config-pages';
import { answered, expect, test } from './fixture';
import { SITE, agree, button, notice, open } from './machine-page';

/** Chooses the valve and the first day of a query. */
async function chooseRecords(page: Page, first: string): Promise<void> {
  await choose(page, '请选择阀门', '东1');
  await button(page, 'Select Date').click();
  // The date has to be zero-padded: '2024-05-01' gives '2024', '05' and '01', and these texts are
  // what the three selects are asked for.
  const [year = '', month = '', day = ''] = first.split('-');
  await page.getByLabel('开始日期 年').selectOption(year);
  await page.getByLabel('开始日期 月').selectOption(month);
  await page.getByLabel('开始日期 日').selectOption(day);
}

test('irrigations are listed by day and by month; a late answer changes nothing', async ({
  page,
  simulator,
}) => {
  await open(page, 'history');
  await chooseRecords(page, '2024-05-01');
  await button(page, '查日表').click();
  await expect(page.getByRole('row').nth(1)).toHaveText(
    /东1\s*0501\s*10:20\s*600\s*120\s*1500\s*65\s*自/,
  );

  // Begins to listen before the query goes out, so the held answer cannot slip by unnoticed.
  const late = answered(page, '460^');
  // With times set to 1 only the next query is held. The one after it gets the usual answer and is
  // then the newer of the two.
  const release = simulator.hold('460', { reply: 'S4602|late|20240501 10:20:30', times: 1 });
  await button(page, '查日表').click();
  // The first query of the test counts too, so a length of 2 means the held one is on its way.
  await expect.poll(() => simulator.received('460')).toHaveLength(2);
  // No finger reaches it while the page is busy.
  await button(page, '查日表').press('Enter');
  await expect.poll(() => simulator.received('460')).toHaveLength(3);
  release();
  // The late answer must be in before its absence is checked; otherwise the check would pass
  // before anything could have gone wrong.
  await late;
  await expect(page.getByText('late')).toHaveCount(0);
  await button(page, '查月表').click();
  await expect(page.getByRole('columnheader', { name: '次数' })).toBeVisible();
});

test('irrigations are drawn as lines', async ({ page, simulator }) => {
  await open(page, 'curve');
  await chooseRecords(page, '2024-04-01');
  await button(page, '查月表').click();
  // A query by month sends only year and month: 2024-04-01 becomes 202404.
  await expect.poll(() => simulator.received('460').at(-1)).toContain('^202404^');
  await page.getByRole('checkbox', { name: '总量' }).check();
  await expect(page.getByRole('img', { name: '灌溉历史图表' }).locator('canvas')).toBeVisible();
});

test('a recipe is changed, another added, and both are found in the file of the machine', async ({
  page,
  simulator,
}) => {
  const path = 'config/auto/recycler.properties';
  // Taken before any edit, as the text expected at the end is built from it.
  const before = simulator.readFile(SITE, path)!;
  await open(page, 'recycle-config');
  await button(page, '保存').click();
  await expect(notice(page, '请选择需要保存的数据')).toBeVisible();
  await agree(page);

  // The page shows EC in units a thousand times larger than the file: 2.01 typed here is stored as
  // 2010.
  await page.getByRole('button', { name: /^A/ }).click();
  await page.getByLabel('EC目标').fill('2.01');
  await button(page, '保存').click();
  // The name field still holds A, so adding is refused until another name is typed.
  await button(page, '添加').click();
  await expect(notice(page, '名称重复')).toBeVisible();
  await agree(page);
  await page.getByLabel('任务名称').fill('B');
  await button(page, '添加').click();
  // Saving and adding change only the list in the page; the file stays as it was until the list is
  // submitted.
  expect(simulator.readFile(SITE, path)).toBe(before);

  // A refused submission must lose nothing: after heal the same button sends both edits without
  // their being typed again.
  const heal = simulator.intercept('415', { reply: 'S41505000012磁盘已满' });
  await button(page, '提交后台').click();
  await expect(notice(page, '磁盘已满')).toBeVisible();
  await agree(page);
  heal();
  await button(page, '提交后台').click();
  await expect(notice(page, '更新成功')).toBeVisible();
  const changed = before.replace('group.1.ec=1500', 'group.1.ec=2010');
  // Cuts out the whole block of group 1, up to group.st_hour. It is taken from the changed text,
  // so the copy for B carries ec=2010 as well.
  const [, first = ''] = /(group\.1\..*)group\.st_hour/.exec(changed)!;
  const second = first.replaceAll('group.1.', 'group.2.').replace('name=A', 'name=B');
  expect(simulator.readFile(SITE, path)).toBe(
    changed.replace('size=1', 'size=2').replace(first, first + second),
  );
  await agree(page);

  // What is typed for a recipe stays its own when the list is read anew.
  await page.getByRole('button', { name: /^B/ }).click();
  // C is typed but never saved. The refresh must keep both the text and the selection, and
  // submitting must write C.
  await page.getByLabel('任务名称').fill('C');
  await button(page, '刷新').click();
  await expect(page.getByRole('button', { name: /^B/ })).toHaveAttribute('aria-pressed', 'true');
  await button(page, '提交后台').click();
  await expect(notice(page, '更新成功')).toBeVisible();
  expect(simulator.readFile(SITE, path)).toMatch(/size=2\^group\.1\.name=A.*group\.2\.name=C/);
});

test('recipes that could not be read are not written over', async ({ page, simulator }) => {
  // Set before the page opens, so that the very first read of the recipes fails.
  const heal = simulator.intercept('402', { reply: 'S40201000000' });
  await open(page, 'recycle-config');
  await expect(page.getByText('未能读取设备状态')).toBeVisible();
  // Submitting now would put a list that was never read in place of the machine's own recipes.
  await expect(button(page, '提交后台')).toBeDisabled();
  heal();
  await button(page, '刷新').click();
  await expect(button(page, '提交后台')).toBeEnabled();
});

test('a time of heating is added and taken by the machine', async ({ page, simulator }) => {
  await open(page, 'recycler-heating');
  await page.getByRole('button', { name: /^A/ }).click();
  // Temperatures are stored in tenths: 45.5 becomes 455, and 46 further down becomes 460.
  await page.getByLabel('目标温度').fill('45.5');
  await page.getByLabel('名称').fill('B');
  await button(page, '添加').click();
  await button(page, '生效').click();
  await expect(notice(page, '配置已生效')).toBeVisible();
  expect(simulator.readFile(SITE, 'config/auto/recycler_heating.properties')).toContain(
    'group.2.name=B^group.2.begin_time=08:00:00^group.2.end_time=18:00:00^group.2.target_temperature=455^#$',
  );
  await agree(page);

  // What is typed on belongs to the new time.
  await expect(page.getByRole('button', { name: /^B/ })).toHaveAttribute('aria-pressed', 'true');
  await page.getByLabel('目标温度').fill('46');
  await button(page, '生效').click();
  await expect(notice(page, '配置已生效')).toBeVisible();
  // A size that is still 2 shows that the second edit changed B and added no third time.
  expect(simulator.readFile(SITE, 'config/auto/recycler_heating.properties')).toMatch(
    /group\.size=2\^group\.1\.name=A\^.*group\.2\.target_temperature=460\^#\$$/,
  );
});

test('the journal is that of the day above it', async ({ page, simulator }) => {
  // Today is the first of March in a leap year, so the day before is 29 February, the date in the
  // file name below.
  await page.clock.setFixedTime(new Date('2024-03-01T08:00:00+08:00'));
  simulator.writeFile(SITE, 'data/jnl/0.20240229.dat', '22:00:00 启动^22:05:10 配液完成');
  await open(page, 'recycle-jnl');
  await button(page, '前一日').click();
  await button(page, '查询').click();
  await expect(page.getByRole('log')).toHaveText(/启动\s*22:05:10 配液完成/);
  // The day changes right after this query, so its answer belongs to a day no longer chosen and
  // must not fill the log.
  await button(page, '查询').click();
  await button(page, '今日').click();
  await expect(page.getByRole('log')).toHaveText('');
});

test("today's values are drawn beside each other, also when one sensor fails", async ({
  page,
  simulator,
}) => {
  // The comma in the pattern keeps longer codes that begin with 1, such as 10, out of the failure.
  simulator.intercept(/'code':1,/, { status: 500 });
  await open(page, 'ferti-chart');
  await expect(page.locator('app-notice')).toContainText('error');
  await expect(page.getByRole('img').locator('canvas')).toBeVisible();
  await expect.poll(() => simulator.received('315')).toHaveLength(3);

  // Each pair is the address given and the host that must be asked. One written as a full URL is
  // followed; a bare one is not, and another host is asked.
  for (const [address, host] of [
    ['https://192.168.68.205/', '192.168.68.205'],
    ['192.168.68.205', '192.168.68.201'],
  ]) {
    const asked = page.waitForRequest(`http://${host}:4005/request`);
    await page.goto(`#/fertilizer/ferti-chart?local=1&address=${address}`);
    // The goto before may change only the part after the hash, which loads nothing, so the reload
    // makes the page start with the new address.
    await page.reload();
    await asked;
  }
});

test('a chart whose files do not come says so, and is drawn once they do', async ({ page }) => {
  // They are asked for when the chart is on the page.
  await page.route(/\/chunk-[^/]+\.js$/, async (route) =>
    (await page.locator('app-chart').count()) > 0 ? route.abort() : route.continue(),
  );
  // Chunks wanted before an app-chart exists are let through, so the page itself loads and only
  // the chart's own files fail.
  await open(page, 'ferti-chart');
  const chart = page.locator('app-chart');
  await expect(chart).toHaveText('图表未能加载');
  // With the route gone, the refresh has to ask for the failed files again, not settle for the
  // earlier failure.
  await page.unrouteAll();
  await button(page, '刷新').click();
  await expect(chart.locator('canvas')).toBeVisible();
  await expect(chart).toHaveText('');
});
