import { type Locator, type Page, expect, test as base } from '@playwright/test';
import { CLOUD_USER, Simulator, type SimulatorOptions } from '../simulator';
import { ENTRY_PATH, startServer } from '../simulator/server';

// The simulated devices keep the same clock as the browser.
process.env['TZ'] = 'Asia/Shanghai';

/** What a person did last in a page, as far as the next step depends on it. */
interface Person {
  isGoingBack: boolean;
  /** For `settled`, which asks once in each frame. */
  wait: number;
  stillFrames: number;
  hasAppWorked: boolean;
  tap?: { time: number; x: number; y: number };
}

/** Runs in each page before the app. */
function watchPerson(): void {
  const person = { isGoingBack: false } as Person;
  Object.assign(globalThis, { person });
  const back = history.back.bind(history);
  history.back = () => {
    person.isGoingBack = true;
    back();
  };
  addEventListener('popstate', () => (person.isGoingBack = false));
  addEventListener(
    'click',
    (event) => {
      const { clientX: x, clientY: y, detail } = event;
      const { tap } = person;
      let time = event.timeStamp;
      // Two steps of a test are two taps, though the browser may be faster than people are. The halves of a double
      // click (`detail` 2) are a double tap, though a busy machine may take long between them.
      if (detail > 0 && tap && Math.hypot(x - tap.x, y - tap.y) < 30) {
        time = detail === 1 ? Math.max(time, tap.time + 500) : Math.min(time, tap.time + 200);
        Object.defineProperty(event, 'timeStamp', { value: time });
      }
      person.tap = { time, x, y };
    },
    { capture: true },
  );
  let redrawn: ReturnType<typeof setTimeout>;
  const markRedrawing = () => {
    const { dataset } = document.documentElement;
    dataset['redrawing'] = '';
    clearTimeout(redrawn);
    // The app's own timer for the redraw starts between these two.
    redrawn = setTimeout(() => (redrawn = setTimeout(() => delete dataset['redrawing'])));
  };
  for (const event of ['click', 'input', 'change', 'ionAlertDidDismiss']) {
    addEventListener(event, markRedrawing, { capture: true });
  }
}

/**
 * Runs in each page before the app. On a busy machine the next step of a test may take many seconds, so notices stay
 * longer, and so does the wait for answers. Tests of a time limit install the page's clock, which keeps real times.
 */
function waitForSteps(): void {
  const LONGER = 5;
  const { setTimeout } = globalThis;
  // Timers this long are time limits for answers, or rare rounds of queries.
  const waitLonger = (work: () => void, ms = 0, ...given: []) =>
    setTimeout(work, ms > 15_000 ? LONGER * ms : ms, ...given);
  Object.assign(globalThis, { setTimeout: waitLonger });
  Object.defineProperty(globalThis, 'notices', {
    configurable: true,
    set(own: { tell(text: string, ms: number): void }) {
      const value = { tell: (text: string, ms: number) => own.tell(text, LONGER * ms) };
      Object.defineProperty(globalThis, 'notices', { value });
    },
  });
}

interface Fixtures {
  /** By default readings stand still at their sample values; { frozen: false } lets them live. */
  simulation: SimulatorOptions;
  /** The cloud and the devices of this test alone. */
  simulator: Simulator;
  /** Where this test's app and devices are served. */
  port: number;
}

export const test = base.extend<Fixtures>({
  simulation: [{ frozen: true }, { option: true }],

  simulator: async ({ simulation }, use) => {
    const simulator = new Simulator(simulation);
    await use(simulator);
    // Whatever the page made of the answer: a device would not have understood the message.
    const unread = simulator.messages.filter(({ problem }) => problem !== undefined);
    expect(unread.map(({ message, problem }) => `${message}: ${problem}`)).toEqual([]);
  },

  port: async ({ simulator }, use) => {
    const server = await startServer({ root: 'dist', simulator });
    await use(server.port);
    await server.close();
  },

  baseURL: ({ port }, use) => use(`http://127.0.0.1:${port}${ENTRY_PATH}`),

  // The way to the devices of the local network, and to nobody outside.
  proxy: ({ port }, use) => use({ server: `http://127.0.0.1:${port}` }),

  context: async ({ context }, use) => {
    await context.addInitScript(watchPerson);
    await context.addInitScript(waitForSteps);
    // Each step and each look waits until the app has drawn what the last step has changed: a box that is
    // still ticked for the rule before would count as ticked.
    context.on('page', (page) => {
      void page.addLocatorHandler(page.locator('[data-redrawing]'), () => Promise.resolve());
    });
    await use(context);
  },
});

export { expect } from '@playwright/test';

let waits = 0;

/**
 * Resolves when one page stands still: the one that the last tap leads to, if it leads to one. Before that,
 * buttons and fields of two pages may be there, and neither page takes a tap.
 */
export async function settled(page: Page): Promise<void> {
  await page.waitForFunction(
    (wait) => {
      const { person } = globalThis as unknown as { person: Person };
      if (person.wait !== wait) {
        Object.assign(person, { wait, stillFrames: 0, hasAppWorked: false });
        setTimeout(() => (person.hasAppWorked = true));
      }
      const outlet = document.querySelector('ion-router-outlet');
      const shown = outlet?.querySelectorAll<HTMLElement>(':scope > :not(.ion-page-hidden)');
      const [top] = shown ?? [];
      const isStill =
        !person.isGoingBack &&
        person.hasAppWorked &&
        outlet?.ariaBusy !== 'true' &&
        shown?.length === 1 &&
        !top!.matches('.ion-page-invisible') &&
        !top!.style.pointerEvents;
      person.stillFrames = isStill ? person.stillFrames + 1 : 0;
      return person.stillFrames > 2;
    },
    waits++,
    { polling: 'raf' },
  );
}

/** The page that a person sees. Those beneath it stay in the document, with fields of the same names. */
export const screen = (page: Page) =>
  page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)');

/**
 * Taps as a person does who has looked: on a page that stands still, and not so soon on the same spot that
 * the app takes it for the second half of a double tap.
 */
export async function tap(target: Locator): Promise<void> {
  const page = target.page();
  await settled(page);
  // The tap would bring it into sight, and so perhaps to where the last one was.
  await target.scrollIntoViewIfNeeded();
  const rest = await target.evaluate((button) => {
    const { tap } = (globalThis as unknown as { person: Person }).person;
    if (!tap) return 0;
    const { left, right, top, bottom } = button.getBoundingClientRect();
    const [width, height] = [
      Math.max(left - tap.x, tap.x - right),
      Math.max(top - tap.y, tap.y - bottom),
    ];
    return Math.max(width, height) < 30 ? tap.time + 500 - performance.now() : 0;
  });
  if (rest > 0) await page.waitForTimeout(rest);
  await target.click();
  await settled(page);
}

export const press = (page: Page, name: string) =>
  tap(page.getByRole('button', { name, exact: true }));

/** Reads what is told in passing, and closes it if it has not gone by itself. */
export async function told(page: Page, text: string): Promise<void> {
  const notice = page.locator('app-notice');
  await expect(notice).toContainText(text);
  await notice
    .getByRole('button')
    .evaluateAll((buttons) => buttons.forEach((one) => (one as HTMLElement).click()));
}

/**
 * Resolves when the next message that holds the text has been answered or given up, and the page has had
 * time to take the answer. To be called before the message is sent.
 */
export async function answered(page: Page, text: string): Promise<void> {
  const request = await page.waitForRequest((one) => !!one.postData()?.includes(text));
  const response = await request.response().catch(() => null);
  await response?.finished();
  await page.evaluate(
    () =>
      new Promise((drawn) =>
        setTimeout(() => requestAnimationFrame(() => requestAnimationFrame(drawn))),
      ),
  );
}

/** From the next page on as if these devices had accepted their user before. */
export async function acceptUser(page: Page, ...devices: string[]): Promise<void> {
  await page.addInitScript((all) => {
    for (const series of all) localStorage.setItem(`${series}_admin`, '99999999');
  }, devices);
}

/** Through the sign-in page, as the simulated cloud's user, to the page that suits the window. */
export async function signIn(page: Page): Promise<void> {
  await page.goto('#/login');
  await page.locator('input[name=username]').fill(CLOUD_USER.code);
  await page.locator('input[name=password]').fill(CLOUD_USER.password);
  await page.locator('button[type=submit]').click();
  await page.waitForURL(/#\/(home-page|new-desktop)/);
}
