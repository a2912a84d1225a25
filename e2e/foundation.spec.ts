/*
 * Checks what holds for the app as a whole: its routes open without errors, the language outlasts
 * a reload, and passwords are not kept as readable text. The route test shares one queue among
 * three tabs of one browser context, which also share the sign-in and the local storage. It
 * gathers faults in a list and judges them at the end, so one run names the routes that log
 * errors. `storedTexts` gives the password test a single text to search.
 */
import type { Page } from '@playwright/test';
import { expect, settled, signIn, test } from './fixture';

/**
 * The leading space matters: `split(' ')` turns it into an empty first entry, so the address
 * without a route name is visited too.
 */
const ROUTES =
  ' login home-page auto-config auto-config2 manual-command half-auto house-report-menu ' +
  'change-password manage-houses add-user reset-user fertilizer user-view desktop system-config ' +
  'set-net line-chart pie-chart column-chart instrument-chart module-chart house-detail ' +
  'house-parameter store deliver inquery parameter locale-devices sms-config wendix version show ' +
  'set-led-head new-desktop house-chart disable-switcher update-switch-name sensor-report';

/** Pages of the fertigation machine; all others get a greenhouse controller. */
const MACHINE_ROUTES = ['fertilizer', 'locale-devices', 'sms-config'];

test('every root route opens its page without an error', async ({ page, context }) => {
  test.setTimeout(600_000);
  await signIn(page);
  await page.evaluate(() => {
    for (const series of ['10000001', '20000001'])
      localStorage.setItem(`${series}_admin`, '99999999');
  });
  const faults: string[] = [];
  // Shared by the three tabs. `shift` takes a route out in one synchronous step, so no two tabs
  // get the same one.
  const waiting = ROUTES.split(' ');

  async function visitRoutes(): Promise<void> {
    const tab = await context.newPage();
    let route: string | undefined;
    tab.on('pageerror', (error) => faults.push(`${route}: ${error}`));
    // Requests still under way in this tab: one up when sent, one down when finished or failed.
    let asking = 0;
    tab.on('request', () => asking++);
    tab.on('requestfinished', () => asking--);
    tab.on('requestfailed', () => asking--);
    tab.on('console', (line) => {
      // A picture that a device is slow to send is looked for among the app's own, too.
      const isDevicePicture = line.location().url.includes('/assets/10000000/');
      if (line.type() === 'error' && !isDevicePicture) faults.push(`${route}: ${line.text()}`);
    });
    while ((route = waiting.shift()) !== undefined) {
      const machine = MACHINE_ROUTES.includes(route);
      const device = machine ? 'series=20000001&type=1' : 'series=10000001&type=0&serial=1';
      // The search part makes each page start afresh.
      await tab.goto(`?${route}#/${route}?${device}&usercode=admin`);
      await settled(tab);
      // Errors may come with late answers. Waiting for zero open requests lets them be noted under
      // this route before `route` moves on.
      await expect.poll(() => asking, route).toBe(0);
    }
  }

  await Promise.all([visitRoutes(), visitRoutes(), visitRoutes()]);
  expect(faults).toEqual([]);
});

test('the chosen language stays', async ({ page }) => {
  await page.goto('#/login');
  // The fixture's `watchPerson` keeps the two clicks within 200 ms by their time stamps, so a slow
  // machine still yields one double tap.
  await page.getByRole('button', { name: 'Language' }).dblclick();
  await page.getByRole('radio', { name: 'English' }).click();
  await page.getByRole('button', { name: 'Ok' }).click();
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  await page.reload();
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  await expect(page.locator('html')).toHaveAttribute('lang', 'en');
});

/** What lies in the browser's own stores, as one text. */
function storedTexts(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const texts: unknown[] = [document.cookie, { ...localStorage }, { ...sessionStorage }];
    // Turns an IndexedDB request, which reports through events, into a promise.
    const finish = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await finish(indexedDB.open(name));
      for (const store of database.objectStoreNames) {
        const entries = database.transaction(store).objectStore(store);
        // The second request follows directly on the first one's success, while the transaction is
        // still active. Waiting for something else in between would let it finish.
        texts.push(await finish(entries.getAllKeys()), await finish(entries.getAll()));
      }
      // A connection left open could block the app from upgrading or deleting this database.
      database.close();
    }
    return JSON.stringify(texts);
  });
}

test('no password lies readable in the browser; the remembered one goes after a week', async ({
  page,
}) => {
  await signIn(page);
  const kept = await storedTexts(page);
  // These two finds prove that the stores were really read. Without them the check for passwords
  // would pass on an empty text too.
  expect(kept).toContain('login_password');
  expect(kept).toContain('houses');
  expect(kept).not.toMatch(/abc123|123456/);

  // Eight days on, one more than the week allowed.
  await page.clock.setFixedTime(Date.now() + 8 * 24 * 3600 * 1000);
  // The changed search part loads the app anew; a change of the hash alone would not.
  await page.goto('?later#/login');
  await expect.poll(() => storedTexts(page)).not.toContain('login_password');
  await expect(page.getByLabel('请输入用户密码')).toHaveValue('');
});
