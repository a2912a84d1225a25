import { type Page, expect, test as base } from '@playwright/test';
import { CLOUD_USER, Simulator, type SimulatorOptions } from '../simulator';
import { handleHttp } from '../simulator/http';
import { ENTRY_PATH, startServer } from '../simulator/server';

// The simulated devices keep the same clock as the browser.
process.env['TZ'] = 'Asia/Shanghai';

/** Local devices, and the port at which the cloud takes messages in the devices' form. */
const LOCAL_ADDRESSES = /^http:\/\/(192\.168\.68\.\d+(:\d+)?|[^/:]+:400[05])\//;

interface Fixtures {
  /** By default readings stand still at their sample values; { frozen: false } lets them live. */
  simulation: SimulatorOptions;
  /** The cloud and the devices of this test alone. */
  simulator: Simulator;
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

  baseURL: async ({ simulator }, use) => {
    const server = await startServer({ root: 'dist', simulator });
    await use(`http://127.0.0.1:${server.port}${ENTRY_PATH}`);
    await server.close();
  },

  context: async ({ context, simulator }, use) => {
    await context.route(LOCAL_ADDRESSES, async (route) => {
      const request = route.request();
      // The browser would refuse it, but adds the missing header to answers given here.
      const isUnreadable = !simulator.letsPicturesBeRead && request.url().includes('/pics/');
      if (isUnreadable && request.resourceType() === 'fetch') return route.abort();
      const answer = await handleHttp(simulator, {
        method: request.method(),
        url: request.url(),
        headers: await request.allHeaders(),
        body: request.postData() ?? '',
      });
      const { status, headers, body } = answer ?? { status: 404, headers: {}, body: '' };
      // A page may have been left, or a request cancelled, while the device took its time.
      await route
        .fulfill({ status, headers, body: typeof body === 'string' ? body : Buffer.from(body) })
        .catch(() => undefined);
    });
    await use(context);
  },
});

export { expect } from '@playwright/test';

/**
 * Resolves when the next message that holds the text has been answered or given up, and the page has had
 * time to take the answer. To be called before the message is sent.
 */
export async function answered(page: Page, text: string): Promise<void> {
  const request = await page.waitForRequest((one) => !!one.postData()?.includes(text));
  const response = await request.response().catch(() => null);
  await response?.finished();
  await page.waitForTimeout(200);
}

/** Through the sign-in page, as the simulated cloud's user, to the page that suits the window. */
export async function signIn(page: Page): Promise<void> {
  await page.goto('#/login');
  await page.locator('input[name=username]').fill(CLOUD_USER.code);
  await page.locator('input[name=password]').fill(CLOUD_USER.password);
  await page.locator('button[type=submit]').click();
  await page.waitForURL(/#\/(home-page|new-desktop)/);
}
