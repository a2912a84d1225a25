/*
 * Checks how the app opens pages whose code is loaded on demand: without a network, and after a
 * new version has replaced the files on the server. The new version is staged by intercepting
 * requests and serving altered copies of the build in dist, so that build must exist. A counter of
 * document loads runs through these tests, because the app should load itself anew once at most,
 * and not while a device command is unanswered. Unsaved edits and the page that was asked for must
 * outlast that load.
 */
import { readFileSync } from 'node:fs';
import type { Page, Route } from '@playwright/test';
import { openHub } from './config-pages';
import { expect, press, screen, signIn, test } from './fixture';

type Answer = Parameters<Route['fulfill']>[0];

/**
 * Matches code that is loaded on demand, but not the main file. The same object is used later to
 * take the route away again.
 */
const CODE = /\/chunk-[^/]+\.js$/;

/**
 * Puts a new version of the app on the server: files that an open app does not have yet are gone, until its
 * document is loaded anew. Gives how often that has happened.
 */
async function renewApp(page: Page, { isWhole = true, missing = { status: 404 } as Answer } = {}) {
  // Returned as an object, not a number, so that callers see the count rise after this function
  // has ended.
  const loads = { count: 0 };
  const [main = ''] = /main-[\w-]+/.exec(readFileSync('dist/index.html', 'utf8')) ?? [];
  // The new version is the old build with another name for its main file. If that is main-AB12,
  // the document asks for main-RENEWED.js, which is read from dist/main-AB12.js, and mentions of
  // the name inside the files change along with it.
  const renewed = (file: string) =>
    readFileSync(`dist/${file.replace('main-RENEWED', main)}`, 'utf8').replaceAll(
      main,
      'main-RENEWED',
    );
  await page.route(/\/pelquincenter\/(\?.*)?$/, (route) => {
    // Only real document loads count. A change behind the # requests nothing, so moving between
    // pages of the app leaves the number alone.
    if (route.request().isNavigationRequest()) loads.count++;
    return route.fulfill({ contentType: 'text/html', body: renewed('index.html') });
  });
  await page.route(/\/(main|chunk)-[^/]+\.js$/, (route) => {
    const file = route.request().url().split('/').at(-1)!;
    return route.fulfill({ contentType: 'text/javascript', body: renewed(file) });
  });
  const gone = new Set<string>();
  // Playwright tries the route registered last first, so this one decides before the one above and
  // passes to it by fallback. Registered earlier, it would not be asked, as the other one answers
  // by itself.
  await page.route(CODE, (route) => {
    const file = route.request().url();
    // Until the document is loaded anew, a requested chunk is missing and is remembered. With
    // isWhole false, those same chunks stay missing after the load too.
    if (loads.count === 0) gone.add(file);
    const isThere = loads.count > 0 && (isWhole || !gone.has(file));
    return isThere ? route.fallback() : route.fulfill(missing);
  });
  return loads;
}

async function openZone(page: Page): Promise<void> {
  await signIn(page);
  await page.getByRole('button', { name: '一号温室-1区' }).click();
  await press(page, '菜单');
}

/** It has not been opened before. */
const newPage = (page: Page) => page.getByRole('button', { name: '温室参数' });

test('a page that has no network says so, and opens when it is back', async ({ page, context }) => {
  await openZone(page);
  await context.setOffline(true);
  await newPage(page).click();
  await expect(page.getByText('没有网络，页面打不开')).toBeVisible();
  await context.setOffline(false);
  await press(page, '菜单');
  await newPage(page).click();
  await expect(page.locator('app-house-parameter')).toBeVisible();
});

test('pages that command come with the zone, and open without a network', async ({
  page,
  context,
}) => {
  // Listening has to start before the zone opens, since the chunk is expected to come along with
  // it. Chunk names tell nothing, so the content is searched for the page's tag.
  const code = page.waitForResponse(
    async (file) => CODE.test(file.url()) && (await file.text()).includes('app-manual-command'),
  );
  await openZone(page);
  // With all that it needs
  await page.evaluate((file) => import(file), (await code).url());
  await context.setOffline(true);
  await page.getByRole('button', { name: '手动', exact: true }).click();
  await expect(page).toHaveURL(/#\/manual-command/);
});

// In the second case the status is a plain 200, but a browser does not run HTML as a module, so
// the import fails just as with a 404.
for (const [answer, missing] of Object.entries({
  'says so': { status: 404 },
  'sends the first page instead': { contentType: 'text/html', body: '<!doctype html>' },
})) {
  test(`a new version is loaded at the page that was asked for; a server without its file ${answer}`, async ({
    page,
  }) => {
    await openZone(page);
    const loads = await renewApp(page, { missing });
    await newPage(page).click();
    await expect(page.locator('app-house-parameter')).toBeVisible();
    expect(loads.count).toBe(1);
    await page.goBack();
    await expect(page).toHaveURL(/#\/house-detail/);
    await expect(screen(page).getByRole('button', { name: '菜单' })).toBeVisible();
    // Going back is served by the document already loaded, so the count stays at one.
    expect(loads.count).toBe(1);
  });
}

test('edits of a configuration survive a new version', async ({ page }) => {
  await openHub(page, 'standard');
  const box = page.getByRole('checkbox', { name: '气象站控光照' });
  await box.check();
  const loads = await renewApp(page);
  await press(page, '警报');
  await expect(screen(page).getByRole('button', { name: '修改警告' })).toBeVisible();
  await press(page, '返回 / Back');
  await expect(box).toBeChecked();
  expect(loads.count).toBe(1);
});

test('a new version waits for what a device is being told', async ({ page, simulator }) => {
  // Object.assign returns the simulator's own zone, so the last check reads its live state.
  const zone = Object.assign(simulator.zone('10000001', 1), { mode: 1 });
  await openZone(page);
  await page.getByRole('button', { name: '手动', exact: true }).click();
  const fan = screen(page).getByRole('switch', { name: '风机2', exact: true });
  await expect(fan).toBeEnabled();
  const release = simulator.hold({ code: '009' });
  await fan.click();
  // Makes sure that the command is under way before the version changes; otherwise there would be
  // nothing to wait for.
  await expect(fan).toHaveAttribute('aria-busy', 'true');
  const loads = await renewApp(page);
  await press(page, '返回 / Back');
  await press(page, '菜单');
  await newPage(page).click();
  await expect(page.getByText('系统已更新')).toBeVisible();
  // While the answer is held, the user is told of the update but the document stays. After
  // release, the load follows without another tap.
  expect(loads.count).toBe(0);
  release();
  await expect(page.locator('app-house-parameter')).toBeVisible();
  expect(loads.count).toBe(1);
  expect(zone.relayBank).toBe('1100000000000000');
});

test('a new version that lacks a file is loaded once, then the user decides', async ({ page }) => {
  await openZone(page);
  const loads = await renewApp(page, { isWhole: false });
  await newPage(page).click();
  const question = page.getByRole('alertdialog').filter({ hasText: '页面打不开' });
  await expect(question).toBeVisible();
  // The first failure is met with a load. The second one, in the fresh document, must lead to a
  // question and not to an endless round of loads.
  expect(loads.count).toBe(1);
  // Removes only the handler that withholds chunks; the other two go on serving the new version.
  await page.unroute(CODE);
  await question.getByRole('button', { name: '确定' }).click();
  await expect(page.locator('app-house-parameter')).toBeVisible();
});

test.describe('on the wall', () => {
  test.use({ viewport: { width: 1920, height: 1080 } });

  test('a frame loads the new version by itself', async ({ page }) => {
    await signIn(page);
    await page.getByRole('listitem').filter({ hasText: '一号温室-1' }).click();
    const site = page.frameLocator('iframe[title=站点]');
    await site.getByRole('button', { name: '菜单' }).click();
    // The routes cover the frames of the page too, so a count of one means that the frame was
    // loaded anew and the wall around it was not.
    const loads = await renewApp(page);
    await site.getByRole('button', { name: '温室参数' }).click();
    await expect(site.locator('app-house-parameter')).toBeVisible();
    expect(loads.count).toBe(1);
    await expect(page.getByTitle('图表')).toBeVisible();
  });
});

test('the app opens at its entry path, with or without the closing slash', async ({ page }) => {
  for (const path of ['/pelquincenter', '/pelquincenter/']) {
    await page.goto(path);
    await expect(page).toHaveURL(/\/pelquincenter\/(#|$)/);
    await expect(page.locator('ion-app')).toBeVisible();
  }
});
