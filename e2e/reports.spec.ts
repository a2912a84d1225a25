/*
 * Drives the report and chart pages in a narrow browser window against a simulated controller and
 * checks what the charts end up showing. A test plants day files or canned replies in the
 * simulator, opens a page by its hash address with the shared zone query, and presses the query
 * button. The result is then read in one of two ways: as text from the chart's own table, or as
 * pixels from its canvas where only the look can tell. Replies have to be in place before the page
 * asks, and functions returned by the simulator later lift or release them. Several tests also
 * count the messages received, so an extra query counts as a failure.
 */
import type { Page } from '@playwright/test';
import { answered, expect, settled, test } from './fixture';

// The clicks at fixed pixel positions below, on the chart's tools and on its legend, rely on the
// layout at this width.
test.use({ viewport: { width: 360, height: 740 } });

/**
 * The name and serial here make up the accessible name under which the charts are found: 一号温室 and
 * 1 give 一号温室1区.
 */
const ZONE = new URLSearchParams({
  series: '10000001',
  serial: '1',
  usercode: 'admin',
  name: '一号温室',
  type: '0',
});

/** The chart's own table of what it draws: its button is the first of the tools. */
async function drawn(page: Page, chart: string): Promise<string[][]> {
  const picture = page.getByRole('img', { name: chart });
  // The tools hang from the right edge, so the click is measured from the width: in a picture 360
  // wide it lands at x = 211.
  const { width } = (await picture.boundingBox())!;
  const table = picture.locator('textarea');
  // The chart stands there before it is drawn, and has no button until then.
  await expect(async () => {
    // Click and check are repeated together. A click that came too early hits nothing, costs a
    // second's wait and is then made again; waiting longer after a single click would not help.
    await picture.click({ position: { x: width - 149, y: 29 } });
    await expect(table).toBeVisible({ timeout: 1000 });
  }).toPass();
  const text = await table.inputValue();
  // Closing the table gives the chart back, so a test can call this again and start from the same
  // state.
  await picture.getByText('关闭', { exact: true }).click();
  // The first row is the header, with an empty cell above the times; each further row holds a
  // moment and one value per series shown.
  return text.split('\n').map((line) => line.split('\t'));
}

test('a range of days is drawn, and a day that fails is named', async ({ page, simulator }) => {
  // The 08:15 record stands before the 07:00 one, so the expected table also proves that the
  // records get sorted. Each holds a time, then temperature and humidity in tenths, and ends with
  // ^.
  simulator.writeFile('10000001', 'data/1/20240301.dat', '08:15:00 235\t618^07:00:00 190\t700^');
  // A temperature of -- has to leave no row in the temperature table, while the humidity of 500
  // beside it still counts.
  simulator.writeFile('10000001', 'data/1/20240303.dat', '08:15:00 --\t500^09:00:00 250\t480^');
  simulator.intercept(/20240302\.dat/, { status: 500 });
  // Tomorrow, which lacks nothing
  await page.clock.setFixedTime('2024-03-03T12:00:00');
  simulator.intercept(/20240304\.dat/, { reply: 'error' });
  await page.goto(`#/house-detail?${ZONE}`);
  await page.goto(`#/house-report-menu?${ZONE}&returnDetail=1`);
  await page.getByRole('button', { name: '日报表数据' }).click();

  await page.getByRole('button', { name: 'Select Date' }).click();
  for (const end of ['开始', '结束']) {
    await page.getByLabel(`${end}日期 年`).selectOption('2024');
    await page.getByLabel(`${end}日期 月`).selectOption('03');
  }
  // The two ends are picked in reverse, 3 March to 1 March. The reading still starts on the 1st
  // and goes one day past the 3rd, which makes the four days of 4/4.
  await page.getByLabel('开始日期 日').selectOption('03');
  await page.getByLabel('结束日期 日').selectOption('01');
  await page.getByRole('button', { name: '查询' }).click();
  await expect(page.getByText('获取')).toHaveText('获取20240304... 4/4');
  await expect(page.locator('app-notice')).toContainText('20240302: error');
  // Tenths become degrees: 190 gives 19 and 235 gives 23.5. The 2nd failed and is simply absent,
  // and 08:15 on the 3rd is missing because it has no temperature.
  expect(await drawn(page, '一号温室1区')).toEqual([
    ['', '温度'],
    ['20240301 07:00', '19'],
    ['20240301 08:15', '23.5'],
    ['20240303 09:00', '25'],
  ]);

  await page.getByRole('button', { name: '展开' }).click();
  await page.getByLabel('湿度', { exact: true }).check();
  await page.getByLabel('温度', { exact: true }).uncheck();
  await page.getByRole('button', { name: '收拢' }).click();
  // With humidity alone ticked, the record that had no temperature appears, its 500 shown as 50.
  expect(await drawn(page, '一号温室1区')).toContainEqual(['20240303 08:15', '50']);
  // Ticking other series redraws from what was read already: there are still just the four file
  // queries, one for each day.
  expect(simulator.received('010').filter((message) => message.includes('data/'))).toHaveLength(4);
});

test('what breaks off within a record is left out, and the day is called incomplete', async ({
  page,
  simulator,
}) => {
  // After S010 come six digits for the length of the content. This reply announces 300 characters
  // and carries 54, ending inside the third record; kept as it is, that rest would be drawn as a
  // temperature of 2 tenths.
  simulator.intercept(/data\/1\//, {
    reply: 'S01000030008:00:00 281\t618\t9000^08:15:00 279\t620\t9000^08:30:00 2',
  });
  const whole = ['08:00', '08:15'];
  await page.goto(`#/house-report-menu/daily-report?${ZONE}`);
  await page.getByRole('button', { name: '查询' }).click();
  await expect(page.locator('app-notice')).toContainText('回复数据不完整');
  const report = await drawn(page, '一号温室1区');
  // The header row is cut off first. This report puts the date before the time, hence the last
  // five characters; today's chart below begins with the time, hence the first five.
  expect(report.slice(1).map(([moment]) => moment?.slice(-5))).toEqual(whole);

  await page.goto(`#/house-chart?${ZONE}`);
  await expect(page.locator('app-notice')).toContainText('回复数据不完整');
  const today = await drawn(page, '今日温室环境数据');
  expect(today.slice(1).map(([moment]) => moment?.slice(0, 5))).toEqual(whole);
});

test("today's chart outlives a silence, and goes on by itself", async ({ page, simulator }) => {
  // The clock is replaced before the page loads, so that the timers the page sets are the ones
  // runFor moves on.
  await page.clock.install();
  await page.goto(`#/house-chart?${ZONE}`);
  const noAnswer = page.getByText('未能读取设备状态');
  // Row 1 is the first record below the header, column 1 its first series. This chart's table
  // shows the figure as sent, 281 for 281, where the daily report divides by ten.
  const value = async () => (await drawn(page, '今日温室环境数据'))[1]?.[1];
  expect(await value()).toBe('235');
  const silence = simulator.intercept(/data\/1\//, { status: 500 });
  // Ten minutes pass on the page's clock with each reading failing. The notice has to come up, and
  // the line drawn before must stay.
  await page.clock.runFor(600_000);
  await expect(noAnswer).toBeVisible();
  expect(await value()).toBe('235');
  silence();
  // This reply is shorter than the 300 it announces too, yet its one whole record has to be drawn.
  // The failure is lifted first, so that the next reading within the two minutes gets this answer.
  simulator.intercept(/data\/1\//, { reply: 'S01000030008:30:00 281\t618\t9000^' });
  await page.clock.runFor(120_000);
  await expect(noAnswer).toBeHidden();
  expect(await value()).toBe('281');
});

test('a month without a ticked series says what is missing', async ({ page }) => {
  await page.goto(`#/house-report-menu/month-report?${ZONE}`);
  await page.getByRole('button', { name: '查询' }).click();
  await expect(page.getByText('请勾选要显示的数据')).toBeVisible();
  await page.getByRole('button', { name: '展开' }).click();
  await page.getByLabel('最高温度').check();
  await expect(page.getByText('请勾选要显示的数据')).toBeHidden();
});

test('a line that the legend has hidden is back when its box is ticked anew', async ({ page }) => {
  await page.goto(`#/house-report-menu/daily-report?${ZONE}`);
  await page.getByRole('button', { name: '查询' }).click();
  // The reading has to be over before the boxes are used, or a late redraw would change the
  // pictures being compared.
  await page.getByText('1/1').waitFor();
  await page.getByRole('button', { name: '展开' }).click();
  const canvas = page.getByRole('img', { name: '一号温室1区' }).locator('canvas');
  // Compares the whole image, since a line that the legend hides shows in the pixels and not in
  // any text.
  const drawing = () => canvas.evaluate((chart: HTMLCanvasElement) => chart.toDataURL());
  const box = page.getByLabel('温度', { exact: true });
  await box.uncheck();
  const empty = await drawing();
  await box.check();
  await expect.poll(drawing).not.toBe(empty);
  const shown = await drawing();
  // This spot is the legend entry of the line; clicking it hides the line while the box stays
  // ticked.
  await canvas.click({ position: { x: 40, y: 46 } });
  await expect.poll(drawing).not.toBe(shown);
  await box.uncheck();
  // Unticked, the chart has to look just as it did the first time, whatever the legend did in
  // between.
  await expect.poll(drawing).toBe(empty);
  await box.check();
  // Away from the legend, which marks what the mouse is on
  await page.mouse.move(0, 0);
  await expect.poll(drawing).toBe(shown);
});

test('a day can be dragged through to its end, though each step draws it anew', async ({
  page,
  simulator,
}) => {
  // Each record carries its own index as its value: 815 becomes 08:15:00 0815. A thousand of 13
  // characters with 999 separators make 13999, so the header reads S010013999 and the reply counts
  // as complete.
  const records = Array.from({ length: 1000 }, (_, i) => `${String(i).padStart(4, '0')}`)
    .map((i) => `${i.slice(0, 2)}:${i.slice(2)}:00 ${i}`)
    .join('^');
  simulator.intercept(/data\/1\//, {
    reply: `S010${String(records.length).padStart(6, '0')}${records}`,
  });
  await page.goto(`#/house-report-menu/daily-report?${ZONE}`);
  await page.getByRole('button', { name: '查询' }).click();
  await page.getByText('1/1').waitFor();
  const picture = page.getByRole('img', { name: '一号温室1区' });
  const { x, y, width, height } = (await picture.boundingBox())!;
  const [middle, top] = [x + width / 2, y + height / 2];
  const canvas = picture.locator('canvas');
  // Takes the picture only once it has come to rest, with the mouse moved away so that nothing it
  // would mark is in the image.
  const drawing = async () => {
    await page.mouse.move(0, 0);
    return canvas.evaluate(async (chart: HTMLCanvasElement) => {
      let [picture, since] = ['', 0];
      // Each animation frame is compared with the last one, and a change restarts the count. The
      // loop ends when 300 ms have gone by without any change; the empty start value makes the
      // first frame count as a change.
      for (let now = 0; now - since < 300;) {
        now = await new Promise(requestAnimationFrame);
        const next = chart.toDataURL();
        if (next !== picture) [picture, since] = [next, now];
      }
      return picture;
    });
  };
  const drag = async () => {
    await page.mouse.move(middle, top);
    await page.mouse.down();
    // Twelve steps of 15 pixels, 180 in all, straight down from the middle of the picture.
    for (let way = 15; way <= 180; way += 15) {
      await page.mouse.move(middle, top + way);
      // As slow as a finger: the chart follows in steps of its own.
      await page.waitForTimeout(100);
    }
    await page.mouse.up();
  };
  await page.mouse.move(middle, top);
  for (let turn = 0; turn < 4; turn++) await page.mouse.wheel(0, -300);
  const before = await drawing();
  await drag();
  const end = await drawing();
  expect(end).not.toBe(before);
  // The first drag must already have reached the end, so the same drag again may not change a
  // single pixel.
  await drag();
  expect(await drawing()).toBe(end);
});

/**
 * Not JSON, as the quotes are mixed and some keys have none. The text is compared as a whole
 * further down, so spacing and quotes matter; the day is T for today or a date such as 20240301.
 */
const curveMessage = (day: string) =>
  `315{'usercode':'admin','code':3,date:'${day}','number':1,'serial':'1','type':'0'}`;

/**
 * Each row gives the page, the controller, the code of the query expected from it and the settings
 * that differ. Where a msg is given, it begins with that same code.
 */
const CHARTS = [
  ['line-chart', '10000001', '315', { msg: curveMessage('T') }],
  ['column-chart', '20000001', '315', { msg: curveMessage('T') }],
  ['pie-chart', '20000001', '315', { msg: curveMessage('T'), data: [{ name: '东' }] }],
  ['instrument-chart', '10000001', '310', { value: ['1.31'], data: [{ value: 0 }] }],
  ['instrument-chart', '20000001', '461', { value: ['2.1'], data: [{ value: 0 }] }],
] as const;

for (const [chart, series, code, settings] of CHARTS) {
  test(`${chart} stands in other pages and asks ${series}`, async ({ page, simulator }) => {
    if (chart === 'pie-chart') simulator.intercept({ code }, { reply: 'S[40]' });
    // The title holds markup on purpose: the picture has to be found under exactly these
    // characters, which proves that they are treated as text.
    const title = { text: '<img src=x>东区' };
    const device = { series, ip: '', address: '', usercode: 'admin', serial: '1', title };
    const data = JSON.stringify({ ...device, ...settings });
    await page.goto(`#/${chart}?${new URLSearchParams({ data, width: '300', height: '200' })}`);
    const picture = page.getByRole('img', { name: title.text });
    await expect(picture.locator('canvas')).toHaveJSProperty('clientWidth', 300);
    await expect.poll(() => simulator.received(code, series)).toHaveLength(1);
    await expect(page.locator('app-notice')).toHaveText('');
    // An untouched canvas reads as zeros throughout, so one byte above zero proves that something
    // was drawn.
    const isDrawn = (canvas: HTMLCanvasElement) =>
      canvas
        .getContext('2d')!
        .getImageData(0, 0, canvas.width, canvas.height)
        .data.some((part) => part > 0);
    await expect.poll(() => picture.locator('canvas').evaluate(isDrawn)).toBe(true);
  });
}

test('a sensor is drawn for the day asked for last', async ({ page, simulator }) => {
  const day = (label: string, value: number) =>
    `S${JSON.stringify({ Axisdata: [label], series_data: [value, '', 0] })}`;
  // Today's answer is held back, while the one for March goes out at once. That lets the older
  // query be answered after the newer one was sent.
  const release = simulator.hold(/'T'/, { reply: day('today', 100) });
  simulator.intercept(/'20240301'/, { reply: day('a day in March', 215) });
  const query = { series: '10000001', code: '3', divisor: '10', name: '东区' };
  await page.goto(`#/sensor-report?${new URLSearchParams(query)}`);
  // Begun before the click so that the answer can't be missed, and awaited only after the release.
  const today = answered(page, 'date:');
  await page.getByRole('button', { name: '查询' }).click();
  await page.getByRole('button', { name: 'Select Date' }).click();
  await page.getByLabel('日期 年').selectOption('2024');
  await page.getByLabel('日期 月').selectOption('03');
  await page.getByLabel('日期 日').selectOption('01');
  await page.getByRole('button', { name: '查询' }).click();
  await expect.poll(() => simulator.received('315')).toEqual(['T', '20240301'].map(curveMessage));
  release();
  await today;
  expect((await drawn(page, '东区')).flat()).toContain('a day in March');
});

test('leaving a report ends its reading', async ({ page, simulator }) => {
  simulator.intercept(/data\/1\//, { reply: 'S010000000', delayMs: 300 });
  await page.goto(`#/house-report-menu/daily-report?${ZONE}`);
  await page.getByRole('button', { name: 'Select Date' }).click();
  // Chosen by position, so the test does not depend on which years the list offers. The start must
  // lie far enough from the end for many days to be read.
  await page.getByLabel('开始日期 年').selectOption({ index: 1 });
  await page.getByRole('button', { name: '查询' }).click();
  const asked = () => simulator.received('010').filter((message) => message.includes('data/1/'));
  // Leaves only once a query is under way; otherwise an unchanged count at the end would prove
  // nothing.
  await expect.poll(asked).not.toHaveLength(0);
  await page.getByRole('button', { name: '返回' }).click();
  await expect(page.getByRole('button', { name: '日报表数据' })).toBeVisible();
  // The menu is in sight a moment before the report counts as left.
  await settled(page);
  const before = asked().length;
  // Time enough for several more answers, each of which would lead to the next query.
  await page.waitForTimeout(1000);
  expect(asked()).toHaveLength(before);
  await expect(page.locator('app-notice')).toHaveText('');
});
