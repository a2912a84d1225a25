/** What a zone's history of minute values costs, on a phone and on a large screen. */
import type { CDPSession, Page } from '@playwright/test';
import type { Simulator } from '../simulator';
import { sized } from '../simulator/wire';

/** What a part of the measurements gets from `bench.ts`. */
export interface Bench {
  readonly simulator: Simulator;
  readonly report: (what: string, value: number, unit: string, limit: number) => void;
  /**
   * Runs the work in a page of the given size and hands back its result. The devtools session is
   * there for work that has to measure memory.
   */
  readonly open: <T>(
    viewport: { width: number; height: number },
    work: (page: Page, devtools: CDPSession) => Promise<T>,
  ) => Promise<T>;
}

const MIB = 1024 * 1024;
const PHONE = { width: 390, height: 844 };
const DESKTOP = { width: 1920, height: 1080 };
const MINUTES_PER_DAY = 1440;

/** A zone's history of one day with a record for each minute. */
function dayOfMinutes(day: number): string {
  return Array.from({ length: MINUTES_PER_DAY }, (_, minute) => {
    // Minute 75 becomes 01, 15 and 00, joined with colons further down.
    const time = [Math.floor(minute / 60), minute % 60, 0].map((part) =>
      `${part}`.padStart(2, '0'),
    );
    // A sine that runs on from one day to the next. The divisor grows with the field, so the lines
    // drift apart and do not lie on top of each other.
    const wave = (field: number) => Math.sin((day * MINUTES_PER_DAY + minute) / (50 + field));
    // Whole numbers from 100 to 300.
    const fields = Array.from({ length: 38 }, (_, field) => Math.round(200 + 100 * wave(field)));
    const outputs = (count: number, of: (output: number) => number) =>
      Array.from({ length: count }, (_, output) => of(output)).join('#');
    const isOn = (relay: number) => Number(wave(relay) > 0);
    // Eight relays, then 24 more that go on counting at wave 8, then twelve curtains between 0 and
    // 100.
    const lists = [
      outputs(8, isOn),
      outputs(24, (relay) => isOn(relay + 8)),
      outputs(12, (curtain) => Math.round(50 + 50 * wave(curtain))),
    ];
    // A space, not a tab, separates the time from the first value. With the 37 other values and
    // the three lists that makes 41 columns, and the caret ends the record.
    return [`${time.join(':')} ${fields[0]}`, ...fields.slice(1), ...lists].join('\t') + '^';
  }).join('');
}

/** Notes when the browser has shown a chart's last redraw, and when a box was ticked. */
function watchCharts(): void {
  // Keeps the moments as attributes of the root element, where a later `evaluate` can read them.
  // The function runs inside the page, so it may use nothing from this module.
  const note = (what: string, when: number) => (document.documentElement.dataset[what] = `${when}`);
  const { clearRect } = CanvasRenderingContext2D.prototype;
  // Takes the clearing of a canvas as the sign of a redraw. The timer set within the animation
  // frame fires after that frame's painting work, and a later redraw overwrites the note.
  CanvasRenderingContext2D.prototype.clearRect = function (...area) {
    requestAnimationFrame(() => setTimeout(() => note('drawn', performance.now())));
    clearRect.apply(this, area);
  };
  // Listens in the capture phase, before handlers further down can stop the event. Its time stamp
  // runs on the same clock as `performance.now`.
  addEventListener('change', ({ timeStamp }) => note('ticked', timeStamp), true);
}

async function openReport(page: Page, isDesktop = false): Promise<void> {
  await page.addInitScript(watchCharts);
  // The layout must be in storage before the app starts, hence an init script ahead of `goto`. The
  // plus turns the flag into 0 or 1.
  await page.addInitScript((layout) => localStorage.setItem('isDesktop', layout), `${+isDesktop}`);
  await page.goto(
    '#/house-report-menu/daily-report?series=10000001&serial=1&usercode=admin&type=0',
  );
}

async function choose(page: Page, first: string, last: string): Promise<void> {
  await page.getByRole('button', { name: 'Select Date' }).click();
  for (const [end, date] of Object.entries({ 开始: first, 结束: last })) {
    // Splits the date into year, month and day, and takes the matching character of 年月日 for the
    // label.
    for (const [i, part] of date.split('-').entries()) {
      await page.getByLabel(`${end}日期 ${'年月日'[i]}`).selectOption(part);
    }
  }
}

async function read(page: Page, days: number): Promise<void> {
  await page.getByRole('button', { name: '查询' }).click();
  // Waits until the progress shows all of them read. The count is one more than the days chosen:
  // 32 for January, 366 for the year 2023.
  await page.getByText(`${days}/${days}`).waitFor({ timeout: 300_000 });
}

/**
 * Source text, not a value: `drawnAfter` puts it into the expression that the page evaluates.
 */
const LAST_ANSWER = `Math.max(...performance.getEntriesByType('resource').map((one) => one.responseEnd))`;

/** How long after a moment the chart was drawn last, once it rests */
async function drawnAfter(page: Page, moment: string): Promise<number> {
  // Lets late redraws come in. The pause does not count, since the moment of drawing was noted
  // when it happened.
  await page.waitForTimeout(1500);
  return page.evaluate<number>(`document.documentElement.dataset.drawn - ${moment}`);
}

function median(values: readonly number[]): number {
  // Sorts a copy. Seven values give the one at index 3, an even number gives the upper of the
  // middle two, and none gives NaN.
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN;
}

const SERIES = '光照/1000 气温 外光照/1000 CO2 辐射 光照 大气湿度 湿度赤字 叶片温度'.split(' ');

/** A month in ten lines. */
async function monthOnPhone(page: Page): Promise<{ drawn: number; ticked: number }> {
  await openReport(page);
  await choose(page, '2024-01-01', '2024-01-31');
  // Matched exactly, because 光照 is also part of other labels.
  for (const series of SERIES) await page.getByLabel(series, { exact: true }).check();
  await read(page, 32);
  const drawn = await drawnAfter(page, LAST_ANSWER);
  await page.getByRole('button', { name: '展开' }).click();
  const ticks: number[] = [];
  // Clicks instead of checking, so that each round changes the box, on and off in turn, and sets
  // off a redraw. The median keeps a single slow round from deciding.
  for (let tick = 0; tick < 7; tick++) {
    await page.getByLabel('湿度', { exact: true }).click();
    ticks.push(await drawnAfter(page, 'document.documentElement.dataset.ticked'));
  }
  return { drawn, ticked: median(ticks) };
}

/** A month in all the lines that there are. */
async function monthOnDesktop(page: Page): Promise<number> {
  await openReport(page, true);
  // The first answer brings the names of the outputs.
  await read(page, 1);
  await page.getByRole('button', { name: '所有数据' }).click();
  const layer = page.getByRole('dialog', { name: '所有数据' });
  await layer.getByLabel('外网', { exact: true }).waitFor();
  for (const box of await layer.getByRole('checkbox').all()) await box.check();
  await layer.getByRole('button', { name: '确定' }).click();
  for (const box of await page.getByRole('checkbox').all()) await box.check();
  await choose(page, '2024-01-01', '2024-01-31');
  await read(page, 32);
  return drawnAfter(page, LAST_ANSWER);
}

/** Bytes that the page holds more once it has drawn a year. */
async function yearOnPhone(page: Page, devtools: CDPSession): Promise<number> {
  const held = async () => {
    // Collects first, so that garbage waiting to be freed is not counted.
    await devtools.send('HeapProfiler.collectGarbage');
    const usage = await devtools.send('Runtime.getHeapUsage');
    // Columns of numbers lie outside the heap.
    return usage.usedSize + usage.backingStorageSize;
  };
  await openReport(page);
  await choose(page, '2023-01-01', '2023-12-31');
  // Taken with the page open and the dates chosen, so that the difference holds the year and not
  // the app.
  const before = await held();
  await read(page, 366);
  // Called for its wait alone, so that the chart is at rest before the second measurement.
  await drawnAfter(page, LAST_ANSWER);
  return (await held()) - before;
}

export async function benchReports({ simulator, report, open }: Bench): Promise<void> {
  const days = Array.from({ length: 31 }, (_, day) => dayOfMinutes(day));
  // Answers by the last two digits of the file's date: 20240115 gets the text at index 14. The
  // year thus reuses the same 31 texts, built beforehand so that making them does not slow the
  // answers.
  const stop = simulator.intercept(/data\/1\/\d{8}\.dat/, {
    reply: (message) => `S010${sized(6, days[Number(/(\d\d)\.dat/.exec(message)![1]) - 1]!)}`,
  });
  const phone = await open(PHONE, monthOnPhone);
  report('31 days of minutes, ten lines: drawn', phone.drawn / 1000, 's', 1);
  report('31 days of minutes: another line ticked', phone.ticked, 'ms', 150);
  const desktop = await open(DESKTOP, monthOnDesktop);
  report('the same in all 57 lines, 1920 px: drawn', desktop / 1000, 's', 1);
  report('a year of minutes: more memory', (await open(PHONE, yearOnPhone)) / MIB, 'MiB', 150);
  stop();
}
