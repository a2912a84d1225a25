/** Measures the built app in the browser against its limits: npm run bench */
import {
  type Browser,
  type BrowserContext,
  type CDPSession,
  type Page,
  chromium,
} from '@playwright/test';
import { build } from 'esbuild';
import { signIn } from '../e2e/fixture';
import config from '../playwright.config';
import { Simulator } from '../simulator';
import { ENTRY_PATH, startServer } from '../simulator/server';
import { type Bench, benchReports } from './bench-reports';
import { benchSites } from './bench-sites';

/**
 * The download is divided by the decimal kilobyte and heap growth by the binary mebibyte, so each
 * limit has to be read in its own unit.
 */
const KB = 1000;
const MIB = 1024 * 1024;

/**
 * Set once any figure is over its limit and never reset. The remaining figures are still measured,
 * and the value is read when main has ended to choose the exit code.
 */
let failed = false;

/**
 * The limit itself still passes: 200 kB against 200 is ok. The comparison uses the unrounded
 * value, so 200.04 prints as 200.0 and still fails. A NaN is not at most anything, so a figure
 * that could not be measured counts as failed.
 */
function report(what: string, value: number, unit: string, limit: number): void {
  const isGood = value <= limit;
  failed ||= !isGood;
  const figures = `${value.toFixed(1).padStart(8)} ${unit} (at most ${limit})`;
  console.log(`${isGood ? 'ok    ' : 'FAILED'} ${what.padEnd(42)} ${figures}`);
}

/**
 * Sorts a copy, with a numeric comparison because the default one orders as text. An even count
 * gives the upper of the two middle values, so [1, 2, 3, 4] gives 3. An empty list gives NaN,
 * which report counts as failed.
 */
function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN;
}

/**
 * Gives the work a new context, so no cache, storage or session of an earlier measurement makes it
 * faster. The context is closed even when the work throws, so the shared browser can go on with
 * the next one.
 */
async function inFreshBrowser<T>(
  browser: Browser,
  baseURL: string,
  work: (page: Page, devtools: CDPSession, context: BrowserContext) => Promise<T>,
  viewport = { width: 390, height: 844 },
): Promise<T> {
  const context = await browser.newContext({ baseURL, viewport });
  // tsx marks the functions that are handed to the browser with calls of this.
  await context.addInitScript('globalThis.__name = (named) => named');
  const page = await context.newPage();
  try {
    return await work(page, await context.newCDPSession(page), context);
  } finally {
    await context.close();
  }
}

/** Compressed bytes until the sign-in page rests. */
function firstDownload(browser: Browser, baseURL: string): Promise<number> {
  return inFreshBrowser(browser, baseURL, async (page, devtools) => {
    let bytes = 0;
    // Listens before the domain is enabled and the page is opened, so that the first response is
    // counted too. The encoded length is what came over the network, before decompression.
    devtools.on('Network.loadingFinished', (event) => (bytes += event.encodedDataLength));
    await devtools.send('Network.enable');
    await page.goto('', { waitUntil: 'networkidle' });
    // Without this wait, a page that rests without ever showing the form would pass as a very
    // small download.
    await page.locator('button[type=submit]').waitFor();
    return bytes;
  });
}

/** Milliseconds until a phone at the edge of its network shows the sign-in button. */
function slowStart(browser: Browser, baseURL: string): Promise<number> {
  return inFreshBrowser(browser, baseURL, async (page, devtools) => {
    await devtools.send('Network.enable');
    // The protocol takes bytes per second: 1.6 Mbit/s divided by 8 is 200,000.
    const throughput = 1.6e6 / 8;
    await devtools.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 150,
      downloadThroughput: throughput,
      uploadThroughput: throughput,
    });
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    // Runs in the page before its own scripts and looks once a frame. The time is taken inside the
    // page, counted from the start of the navigation, so the delay until the test notices it is
    // not part of the figure.
    await page.addInitScript(() => {
      const look = () => {
        const button = document.querySelector(
          '.ion-page:not(.ion-page-invisible) button[type=submit]',
        );
        if (button?.checkVisibility())
          document.documentElement.dataset['usable'] = `${performance.now()}`;
        else requestAnimationFrame(look);
      };
      requestAnimationFrame(look);
    });
    await page.goto('');
    const usable = page.locator('html[data-usable]');
    // Reading the attribute waits until an element matches, and the selector matches only after
    // the script above has written the time.
    return Number(await usable.getAttribute('data-usable'));
  });
}

/**
 * Bundles the drawing code in memory and runs it in a page of its own, so the figure holds the
 * drawing without the rest of the app.
 */
async function redraws(browser: Browser, baseURL: string): Promise<number> {
  const bundle = await build({
    entryPoints: ['scripts/bench-redraw.ts'],
    bundle: true,
    write: false,
    minify: true,
  });
  return inFreshBrowser(browser, baseURL, async (page) => {
    // Opens a picture instead of the app: the page has the server's origin, but no app code
    // competes for time.
    await page.goto('assets/icon/zelvorn.png');
    await page.addScriptTag({ content: bundle.outputFiles[0]!.text });
    const durations = await page.evaluate<number[]>('timeRedraws(120)');
    // The first 20 durations are left out, since code runs slower before the browser has optimised
    // it.
    return median(durations.slice(20));
  });
}

/**
 * Used both for what a page holds at one moment and for the growth between moments. The heap is in
 * bytes, the others are counts.
 */
interface Held {
  heap: number;
  nodes: number;
  listeners: number;
  timers: number;
}

/** Keeps count of what the page has set and neither cleared nor seen run. */
function countTimers(): void {
  const timers = new Set<number>();
  // Takes the browser's own functions before they are replaced below; the replacements would
  // otherwise call themselves.
  const { setTimeout, setInterval, clearTimeout } = window;
  // One function serves both kinds, because browsers number timeouts and intervals from the same
  // pool. A missing id becomes 0, which is never a timer's id.
  const clear = (id?: number) => {
    timers.delete(id ?? 0);
    clearTimeout(id);
  };
  const set = (id: number) => {
    timers.add(id);
    return id;
  };
  Object.assign(window, {
    timers,
    clearTimeout: clear,
    clearInterval: clear,
    // An interval stays in the count until it is cleared, since it never finishes by itself.
    setInterval: (work: TimerHandler, ms?: number) => set(setInterval(work, ms)),
    setTimeout: (work: () => void, ms?: number, ...args: []) => {
      const id = setTimeout(() => {
        // Removed before the work runs, so a callback that throws does not leave its timer
        // counted.
        timers.delete(id);
        work(...args);
      }, ms);
      return set(id);
    },
  });
}

/** The least of several looks: a request under way holds a few things for a moment. */
async function held(page: Page, devtools: CDPSession): Promise<Held> {
  const looks: Held[] = [];
  for (let look = 0; look < 12; look++) {
    await page.waitForTimeout(500);
    // Garbage is collected before each reading, so the heap figure holds what is still reachable
    // and not what merely waits to be freed.
    await devtools.send('HeapProfiler.collectGarbage');
    const { metrics } = await devtools.send('Performance.getMetrics');
    // An unknown metric gives NaN, which survives the minimum and the subtraction and makes report
    // fail instead of showing no growth.
    const metric = (name: string) => metrics.find((entry) => entry.name === name)?.value ?? NaN;
    looks.push({
      heap: metric('JSHeapUsedSize'),
      nodes: metric('Nodes'),
      listeners: metric('JSEventListeners'),
      timers: await page.evaluate<number>('timers.size'),
    });
  }
  // Taken for each figure by itself, so the four may come from different looks.
  const least = (key: keyof Held) => Math.min(...looks.map((look) => look[key]));
  return {
    heap: least('heap'),
    nodes: least('nodes'),
    listeners: least('listeners'),
    timers: least('timers'),
  };
}

/** Opens a page by its address; the one before it is destroyed. */
async function open(page: Page, address: string): Promise<void> {
  await page.evaluate((hash) => {
    // Marks the pages that are there before the address changes. The wait below then cannot be
    // satisfied by the old page, which may stay in the outlet during the transition.
    for (const child of document.querySelectorAll('ion-router-outlet > *')) {
      child.setAttribute('data-left', '');
    }
    location.hash = hash;
  }, address);
  await page.locator('ion-router-outlet > .ion-page:not([data-left])').waitFor();
}

/** From the home page to a zone and back, as by hand, then round pages of other kinds. */
async function visitFivePages(page: Page): Promise<void> {
  await page.locator('app-site-card').first().click();
  await page.locator('app-house-detail').waitFor();
  await page.waitForTimeout(100);
  await page.goBack();
  // The detail page has to be gone from the document before the next step, or its nodes could be
  // counted as a leak.
  await page.locator('app-house-detail').waitFor({ state: 'detached' });
  await open(page, '#/desktop');
  await open(page, '#/auto-config?series=10000001&serial=1&type=0&usercode=admin');
  await open(page, '#/fertilizer?series=20000001&type=1&usercode=admin');
  await page.locator('app-machine').getByText('EC').first().waitFor();
  await open(page, '#/home-page');
}

/**
 * What the browser holds more after 200 visits. They are made in two halves, and the one that adds less
 * counts: a leak shows in both, and what the app keeps once and for all in one of them at most.
 */
function visits(browser: Browser, baseURL: string): Promise<Held> {
  return inFreshBrowser(browser, baseURL, async (page, devtools) => {
    // Has to come before signing in: an init script takes effect with the next navigation, and
    // timers set earlier would not be counted.
    await page.addInitScript(countTimers);
    await signIn(page);
    await devtools.send('Performance.enable');
    const visit = async (rounds: number) => {
      for (let round = 0; round < rounds; round++) await visitFivePages(page);
      return held(page, devtools);
    };
    // The first rounds load code and fill caches.
    const looks = [await visit(5), await visit(20), await visit(20)] as const;
    // Twenty rounds of five pages are 100 visits, so the smaller half is doubled to stand for 200.
    // Readings of 100, 130 and 130 give 2 * min(30, 0) = 0, something kept once; 100, 140 and 180
    // give 80, a leak.
    const more = (key: keyof Held) =>
      2 * Math.min(looks[1][key] - looks[0][key], looks[2][key] - looks[1][key]);
    return {
      heap: more('heap'),
      nodes: more('nodes'),
      listeners: more('listeners'),
      timers: more('timers'),
    };
  });
}

async function main(): Promise<void> {
  const simulator = new Simulator({ frozen: true });
  const server = await startServer({ root: 'dist', simulator });
  const browser = await chromium.launch(config.use?.launchOptions);
  const baseURL = `http://127.0.0.1:${server.port}${ENTRY_PATH}`;
  try {
    report('first download, signed out', (await firstDownload(browser, baseURL)) / KB, 'kB', 200);

    const starts: number[] = [];
    // One run after the other, so that they do not compete for the processor they measure.
    for (let run = 0; run < 5; run++) starts.push(await slowStart(browser, baseURL));
    report('sign-in page usable on a slow phone', median(starts) / 1000, 's', 2.5);

    report('redraw of a 200-element screen', await redraws(browser, baseURL), 'ms', 8);

    const bench: Bench = {
      simulator,
      report,
      open: (size, work) => inFreshBrowser(browser, baseURL, work, size),
    };
    await benchReports(bench);
    await benchSites(bench);

    const more = await visits(browser, baseURL);
    report('200 page visits: more memory', more.heap / MIB, 'MiB', 2);
    report('200 page visits: more document nodes', more.nodes, 'nodes', 0);
    report('200 page visits: more listeners', more.listeners, 'listeners', 0);
    report('200 page visits: more timers', more.timers, 'timers', 0);
  } finally {
    await browser.close();
    await server.close();
  }
}

// Sets the exit code instead of exiting, so pending output is still written. If main rejects, Node
// ends with an error by itself.
void main().then(() => (process.exitCode = failed ? 1 : 0));
