/*
 * Tests the page of one greenhouse zone, with the page's clock moved by hand. `address` builds the
 * link, a test then changes the simulator's zone or disturbs its answers, and `nextPoll` brings on
 * the next query so that the page can be compared. Messages are told apart by code: 310 asks for
 * the zone's state, 010 for a file, 040 signs in and 462 carries a command. Both devices count as
 * having accepted their user, except where a test of the sign-in takes that away.
 */
import type { Page } from '@playwright/test';
import type { Simulator } from '../simulator';
import { acceptUser, answered, expect, settled, signIn, test } from './fixture';

const STANDARD = '10000001';
/** Its controller describes screens of its own. */
const PRO = '10000002';

/**
 * `query` is spread last and so wins over the defaults: `{ serial: '2' }` replaces serial 1 and
 * leaves the rest. Two such addresses differ only after the `#`, so going from one to the other
 * keeps the app running, with its open requests.
 */
function address(series: string, query: Record<string, string> = {}): string {
  const type = series === PRO ? '3' : '0';
  const device = { series, serial: '1', usercode: 'admin', name: '一号温室', type };
  return `./#/house-detail?${new URLSearchParams({ ...device, ...query })}`;
}

/**
 * Unlike the fixture's `screen`, this finds one part of the page by its id. `page1` is a canvas
 * for the pro device; the text and buttons found in it are its child elements, not its pixels.
 */
const screen = (page: Page, id = 'page1') => page.locator(`#${id}`);

/** Taps a place of the controller's screen: the lamp at 60, 100 sends a command. */
async function tap(page: Page, x: number, y: number, clickCount = 1): Promise<void> {
  // Places are given on a screen 600 units wide. On a canvas 360 pixels wide, 60, 100 becomes 36,
  // 60. Height is scaled by the width as well, which keeps the proportions.
  const { width } = (await screen(page).boundingBox())!;
  const position = { x: (x * width) / 600, y: (y * width) / 600 };
  await screen(page).click({ position, clickCount });
}

/** On to the next query to the controller. */
async function nextPoll(page: Page, simulator: Simulator, series: string): Promise<void> {
  // Counted before the clock moves, so that the new query can't slip into the old count.
  // `fastForward` fires a due timer at most once, hence exactly one more is expected.
  const before = simulator.received('310', series).length;
  await page.clock.fastForward(15_000);
  await expect.poll(() => simulator.received('310', series).length).toBe(before + 1);
}

test.beforeEach(async ({ page }) => {
  // Has to come before a test's first `goto`, so that the page's timers belong to the clock that
  // is moved here.
  await page.clock.install();
  await acceptUser(page, STANDARD, PRO);
});

test('a vent opened elsewhere shows at the next query', async ({ page, simulator }) => {
  await page.goto(address(STANDARD));
  const curtains = screen(page, 'zone_curtains');
  await expect(curtains).toContainText('天窗 80 %');
  await expect(page.getByRole('heading')).toHaveText('一号温室-1区[自动][在线]');

  // Changed in the simulator without the page's doing. Entry 4 is the vent shown as 天窗.
  simulator.zone(STANDARD, 1).positions[4] = 30;
  await nextPoll(page, simulator, STANDARD);
  await expect(curtains).toContainText('天窗 30 %');
});

test('a controller in trouble says so and is shown again when it recovers', async ({
  page,
  simulator,
}) => {
  const refused = simulator.refuseZoneQuery(STANDARD, '离线');
  await page.goto(address(STANDARD));
  await expect(page.getByText('查询错误:\n01离线')).toBeVisible();
  await expect(page.getByRole('status', { name: '数据加载中' })).toBeHidden();
  refused();
  await nextPoll(page, simulator, STANDARD);
  await expect(screen(page, 'zone_sensors')).toContainText('23.5');

  // From here the query stays open. It is given up during the next 12 seconds, and after 15 more
  // the heading calls the data old while the last values stay on show.
  const silent = simulator.neverAnswer({ code: '310' });
  await nextPoll(page, simulator, STANDARD);
  await page.clock.fastForward(12_000);
  await expect(page.getByText('通讯错误:\ntimeout')).toBeVisible();
  await page.clock.fastForward(15_000);
  await expect(page.getByRole('heading')).toHaveText('一号温室-1区旧数据');
  await expect(screen(page, 'zone_sensors')).toContainText('23.5');
  silent();
  simulator.zone(STANDARD, 1).mode = 1;
  await nextPoll(page, simulator, STANDARD);
  await expect(page.getByRole('heading')).toContainText('[手动]');
});

test('a state from memory is shown as old until the controller answers', async ({
  page,
  simulator,
}) => {
  await page.goto(address(STANDARD));
  await expect(page.getByRole('heading')).toContainText('[自动][在线]');
  const heading = (text: string) => expect(page.getByRole('heading')).toHaveText(text);
  // With queries unanswered, whatever the page shows after a reload comes from memory.
  const silent = simulator.neverAnswer({ code: '310' });
  // Seconds old it passes for live.
  await page.reload();
  await expect(screen(page, 'zone_sensors')).toContainText('23.5');
  await heading('一号温室-1区[自动][在线]');

  // A day passes, so the same stored values now have to be marked as old.
  await page.clock.fastForward('24:00:00');
  await page.reload();
  await expect(screen(page, 'zone_sensors')).toContainText('23.5');
  await heading('一号温室-1区旧数据');
  await expect(page.locator('app-live-values').first()).toContainText('旧数据');
  silent();
  await page.getByRole('button', { name: '刷新' }).click();
  await page.clock.fastForward(15_000);
  await heading('一号温室-1区[自动][在线]');
});

test('a notice lies on no button, and a stop beneath it goes through', async ({
  page,
  simulator,
}) => {
  await page.setViewportSize({ width: 360, height: 640 });
  // `Object.assign` changes the simulator's zone in place and returns it, so the poll at the end
  // sees the real mode. It begins at 1, which gives the stop something to change.
  const zone = Object.assign(simulator.zone(STANDARD, 1), { mode: 1 });
  // Stays in force for the whole test, so that the notice keeps having a reason to show.
  simulator.intercept({ code: '310' }, { status: 500 });
  const notice = page.locator('app-notice .notice');
  // Lists the texts of controls that the notice overlaps, so a failed check names them. Edges that
  // merely touch don't count: with the notice ending at 600, a button starting at 600 is free and
  // one starting at 590 is covered. Controls without width are hidden and left out.
  const covered = () =>
    notice.evaluate((notice) => {
      const { left, right, top, bottom } = notice.getBoundingClientRect();
      return [...document.querySelectorAll('button, ion-button, [role=switch]')]
        .filter((button) => !notice.contains(button))
        .filter((button) => {
          const box = button.getBoundingClientRect();
          const isBeside = box.right <= left || box.left >= right;
          return box.width > 0 && !isBeside && box.bottom > top && box.top < bottom;
        })
        .map((button) => button.textContent);
    });
  await page.goto(address(STANDARD));
  await expect(notice).toContainText('通讯错误');
  expect(await covered()).toEqual([]);
  await page.getByRole('button', { name: '菜单' }).click();
  await page.getByRole('button', { name: '手动', exact: true }).click();
  await settled(page);
  const stop = page.getByRole('button', { name: '停止', exact: true });
  await expect(stop).toBeEnabled();
  expect(await covered()).toEqual([]);
  // Playwright clicks only where the target itself would receive the pointer, so a notice lying
  // over the button would make this step fail.
  await stop.click();
  await expect.poll(() => zone.mode).toBe(0);
  await expect(notice).toContainText('通讯错误');
});

test('a refusal is told, though the page has begun anew meanwhile', async ({ page, simulator }) => {
  await page.goto(address(PRO));
  await expect(screen(page)).toContainText('23.5');
  // The refusal is held back until `refuse()`. Meanwhile the page is refreshed and moved to zone
  // 2, and the notice must still name zone 1, where the command was given.
  const refuse = simulator.hold({ code: '462' }, { reply: 'S01|设备忙', times: 1 });
  await tap(page, 60, 100);
  // The command has to be on its way before the page moves on, or there would be nothing to
  // refuse.
  await expect.poll(() => simulator.received('462').length).toBe(1);
  await page.getByRole('button', { name: '刷新' }).click();
  await page.goto(address(PRO, { serial: '2' }));
  await expect(page.getByRole('heading')).toContainText('-2区');
  refuse();
  await expect(page.locator('app-notice')).toContainText('一号温室-1区: 操作未成功：设备忙');
});

test('whoever looks again after a while sees the state of now', async ({ page, simulator }) => {
  await page.goto(address(STANDARD));
  const curtains = screen(page, 'zone_curtains');
  await expect(curtains).toContainText('天窗 80 %');
  simulator.zone(STANDARD, 1).positions[4] = 30;
  // Timers stand still while a phone sleeps.
  await page.clock.setSystemTime(new Date(Date.now() + 3_600_000));
  // Setting the system time fires no timers, so the new query has to be prompted by this event.
  await page.evaluate(() =>
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true })),
  );
  await expect(curtains).toContainText('天窗 30 %');
});

test('screens that could not be read come with the next good answer', async ({
  page,
  simulator,
}) => {
  // Fails the first reading of the screens only. The zone query still works, and its next good
  // answer has to bring the second reading.
  simulator.intercept({ code: '010', message: /main\.json/ }, { status: 500, times: 1 });
  await page.goto(address(PRO));
  await expect(page.locator('app-notice').getByText('查询主界面失败[error]')).toBeVisible();
  await nextPoll(page, simulator, PRO);
  await expect(screen(page)).toContainText('温度℃ 23.5 开');
});

test('a command of the menu or the screen arrives and the screen follows', async ({
  page,
  simulator,
}) => {
  await page.goto(address(PRO));
  await expect(screen(page)).toContainText('23.5');
  await page.getByRole('button', { name: '菜单' }).click();
  await page.getByRole('button', { name: '开泵' }).last().click();
  await expect(page.getByText('指令[开泵]发送成功')).toBeVisible();
  // The full list is compared, so a command sent twice would fail as well.
  expect(simulator.received('462')).toEqual(['462|admin|{{0.2}}_15,']);

  // A command is followed by an extra query within 1.5 seconds, long before the regular 15 are
  // over.
  const asked = simulator.received('310').length;
  await page.clock.fastForward(1500);
  await expect.poll(() => simulator.received('310').length).toBe(asked + 1);

  simulator.refuseCommands(PRO, '设备忙');
  // A double tap on the lamp must send a single command: the count goes from one to two, not
  // three.
  await tap(page, 60, 100, 2);
  await expect(page.getByText('指令[开泵]发送失败\n设备忙')).toBeVisible();
  expect(simulator.received('462')).toHaveLength(2);

  // The pump may run all the same.
  simulator.neverAnswer({ code: '462', series: PRO });
  await page.getByRole('button', { name: '菜单' }).click();
  await page.getByRole('button', { name: '开泵' }).last().click();
  // The command has to arrive before the clock moves, so that the 20 seconds run against its time
  // limit.
  await expect.poll(() => simulator.received('462').length).toBe(3);
  await page.clock.fastForward(20_000);
  await expect(page.getByText('没有收到应答')).toBeVisible();
});

test('a menu that broke off is read again when it is opened next', async ({ page, simulator }) => {
  // The answer breaks off partway: the menu gets its earlier entry 水培参数 but not 开泵. The cut
  // applies until `heal()`.
  const heal = simulator.answerCut({ code: '010', message: /menu\.properties/ });
  await page.goto(address(PRO));
  await page.getByRole('button', { name: '菜单' }).click();
  const menu = page.locator('ion-popover');
  await expect(menu.getByText('水培参数')).toBeVisible();
  await expect(menu.getByText('开泵')).toBeHidden();
  heal();
  await page.keyboard.press('Escape');
  // The popover has to be gone first, so that the next press opens the menu afresh and prompts the
  // new reading.
  await expect(menu).toBeHidden();
  await page.getByRole('button', { name: '菜单' }).click();
  await expect(menu.getByText('开泵')).toBeVisible();
});

test('a visitor sends no commands', async ({ page, simulator }) => {
  // The value 2, stored per device and user, makes this user a visitor.
  await page.addInitScript((series) => localStorage.setItem(`usertype_${series}_admin`, '2'), PRO);
  await page.goto(address(PRO));
  // The lamp again, as keyboards and screen readers reach it.
  await screen(page).getByRole('button', { name: '开泵', includeHidden: true }).press('Enter');
  await expect(page.getByText('游客没有权限操作')).toBeVisible();
  expect(simulator.received('462')).toEqual([]);
});

test('a page left asks no more, and goes on with its own zone when shown again', async ({
  page,
  simulator,
}) => {
  await page.goto(address(PRO));
  await expect(screen(page)).toContainText('23.5');
  // The picture beside the lamp leads to the configuration of the controller's edition.
  await tap(page, 160, 100);
  await expect(page).toHaveURL(/auto-config2\?/);
  await expect(screen(page)).toBeHidden();
  const asked = simulator.received('310').length;
  // Sixty seconds would hold four rounds of queries. `fastForward` fires a timer once at most, so
  // the second of `runFor` afterwards gives timers set in the meantime a chance to run.
  await page.clock.fastForward(60_000);
  await page.clock.runFor(1000);
  expect(simulator.received('310').length).toBe(asked);

  await page.goBack();
  // One query has to follow the return at once, without the clock being moved on to the next
  // round.
  await expect.poll(() => simulator.received('310', PRO).length).toBe(asked + 1);
});

test('an answer for the zone before is dropped', async ({ page, simulator }) => {
  // Temperatures are kept in tenths, so 110 shows as 11.0 and can't be mistaken for the 23.5 of
  // zone 1.
  simulator.zone(PRO, 2).climate.temperature = 110;
  const release = simulator.hold({ code: '310', message: /admin11$/ });
  // Started but not awaited, because it has to be listening before the query is sent. It resolves
  // once the held answer has arrived and the page has had time to draw.
  const late = answered(page, '31005admin11');
  await page.goto(address(PRO));
  await expect.poll(() => simulator.received('310').length).toBe(1);
  await page.goto(address(PRO, { serial: '2' }));
  await expect(screen(page)).toContainText('11.0');
  release();
  await late;
  // The same check as before, now with the late answer delivered: had the page used it, 23.5 would
  // stand here.
  await expect(screen(page)).toContainText('11.0');
});

test('a further screen opens from the menu and leads back to the first', async ({ page }) => {
  await page.goto(address(PRO));
  await page.getByRole('button', { name: '菜单' }).click();
  await page.getByRole('button', { name: '第二屏' }).click();
  await expect(page).toHaveURL(/json=detail\.mjson/);
  await expect(screen(page)).toContainText('23.5');
  await page.getByRole('button', { name: /返回/ }).click();
  await expect(page).not.toHaveURL(/json=/);
  await expect(screen(page)).toContainText('23.5');
});

test('the back control leads out of wide windows, and in a frame to the first screen', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1400, height: 800 });
  const back = page.getByRole('button', { name: /返回/ });
  const openSecondScreen = async () => {
    await page.getByRole('button', { name: '菜单' }).click();
    await page.getByRole('button', { name: '第二屏' }).click();
    await expect(page).toHaveURL(/json=detail\.mjson/);
  };
  await page.goto(address(PRO, { CPYH: 'T' }));
  await openSecondScreen();
  await back.click();
  await expect(page).not.toHaveURL(/json=/);
  // On the first screen of such a page there is nowhere further back to go, so the control
  // disappears.
  await expect(back).toBeHidden();

  await signIn(page);
  // The address to come differs from the current one only after the `#`. The detour over an empty
  // page makes the app start anew with it.
  await page.goto('about:blank');
  await page.goto(address(PRO, { desktop: '1' }));
  await openSecondScreen();
  await back.click();
  await expect(page).not.toHaveURL(/json=/);
  await back.click();
  await expect(page).toHaveURL(/#\/desktop/);
});

test('the menu closes each time that it leads to another page', async ({ page }) => {
  await page.goto(address(PRO));
  const menu = page.locator('ion-popover');
  // Two rounds, because a menu might close on the first visit and stay open on the second. `visit`
  // names the round in a failure message.
  for (const visit of ['first', 'second']) {
    await page.getByRole('button', { name: '菜单' }).click();
    await page.getByRole('button', { name: '手动' }).click();
    await expect(page, visit).toHaveURL(/manual-command/);
    await expect(menu, visit).toBeHidden();
    await page.goBack();
  }
  await page.getByRole('button', { name: '菜单' }).click();
  await expect(menu).toBeVisible();
  // Leaving by the browser's own back step, with no entry chosen, has to close the menu too.
  await page.goBack();
  await expect(menu).toBeHidden();
});

test('what was switched by hand shows at once on the way back', async ({ page, simulator }) => {
  await page.goto(address(PRO));
  await expect(page.getByRole('heading')).toContainText('[自动]');
  await page.getByRole('button', { name: '菜单' }).click();
  await page.getByRole('button', { name: '手动' }).click();
  await expect(page).toHaveURL(/manual-command/);
  // Switched while another page is in front. The clock is not moved afterwards, so the return
  // itself has to bring the new state.
  simulator.zone(PRO, 1).mode = 1;
  await page.goBack();
  await settled(page);
  await expect(page.getByRole('heading')).toContainText('[手动]');
});

test('a device that refuses the sign-in shows an alert and no screens', async ({
  page,
  simulator,
}) => {
  simulator.refuseSignIn(PRO);
  // Takes back what `beforeEach` stored, so that the page has to sign in to the device with the
  // password from its address.
  await page.addInitScript((series) => localStorage.removeItem(`${series}_admin`), PRO);
  await page.goto(address(PRO, { xpwd: '123456' }));
  await expect(page.getByText('设备用户检测错误，请重新登陆!')).toBeVisible();
  // The password must be gone from the address even though the device refused it.
  expect(page.url()).not.toContain('xpwd');
  await expect(page.getByRole('status', { name: '数据加载中' })).toBeHidden();
});

test('a sign-in and screens that got no answer come by themselves when the device is back', async ({
  page,
  simulator,
}) => {
  const silent = simulator.neverAnswer({ code: '040' });
  await page.addInitScript((series) => localStorage.removeItem(`${series}_admin`), PRO);
  await page.goto(address(PRO, { xpwd: '123456' }));
  await expect.poll(() => simulator.received('040').length).toBe(1);
  await page.clock.fastForward(15_000);
  await expect(page.getByRole('alert').getByText('查询主界面失败[timeout]')).toBeVisible();
  // The zone query is answered as usual, so the controller counts as online while its sign-in is
  // still stuck.
  await expect(page.getByRole('heading')).toContainText('[在线]');
  silent();

  // The second hurdle: the sign-in works again, but now the files get no answer.
  const silentFiles = simulator.neverAnswer({ code: '010' });
  await expect(async () => {
    await page.clock.fastForward(15_000);
    // A request for a file shows that the page has got past the sign-in by itself. Until one is
    // seen, `toPass` moves the clock on by another 15 seconds.
    expect(simulator.received('010', PRO)).not.toHaveLength(0);
  }).toPass();
  await page.clock.fastForward(15_000);
  silentFiles();
  // One more query for the screens may be under way: it has to end first.
  await expect(async () => {
    await page.clock.fastForward(15_000);
    // The short limit ends a vain attempt quickly, since it is the next move of the clock that
    // brings the screens, not longer waiting.
    await expect(screen(page)).toContainText('23.5', { timeout: 1000 });
  }).toPass();
});

test('a local controller is asked for its own screens and pictures', async ({ page }) => {
  const pictures: string[] = [];
  // Listens before the page opens, so that the first pictures are noted too.
  page.on('request', (request) => pictures.push(request.url()));
  await page.goto(address(STANDARD, { local: '1', address: 'http://192.168.68.200/x' }));
  await expect(screen(page)).toContainText('23.5');
  // The host comes from the `address` given in the link, while its path `/x` gives way to the path
  // of the picture.
  expect(pictures).toContain('http://192.168.68.200/pics/on.png');
});

test('a picture that the app may not read is shown all the same', async ({ page, simulator }) => {
  simulator.letsPicturesBeRead = false;
  const element = [{ type: '1', x: 0, y: 0, width: 100, height: 100, picName: 'fan.gif' }];
  const list = [{ type: '1', id: 'page1', json: { base: { width: 100, height: 100 }, element } }];
  simulator.writeFile(STANDARD, 'config/ui/main.json', JSON.stringify({ list }) + '^#$^');
  await page.goto(address(STANDARD, { local: '1', address: 'http://192.168.68.200/x' }));
  // The browser locks a canvas as soon as such a picture is on it.
  const isLocked = () =>
    screen(page).evaluate((canvas) => {
      try {
        // The data address is a filled string, so `!` makes this false while the canvas can be
        // read. On a locked canvas the call throws instead. Polling for true therefore shows that
        // the picture has been drawn.
        return !(canvas as HTMLCanvasElement).toDataURL();
      } catch {
        return true;
      }
    });
  await expect.poll(isLocked).toBe(true);
});

test('a screen is drawn anew only when its values change', async ({ page, simulator }) => {
  await page.addInitScript(() => {
    // A canvas gets its size anew each time it is drawn.
    const size = Object.getOwnPropertyDescriptor(HTMLCanvasElement.prototype, 'width')!;
    Object.assign(globalThis, { drawings: 0 });
    // Keeps the built-in getter and wraps the setter. Setting the width clears a canvas even when
    // the number stays the same, so the count also catches drawings of unchanged size.
    Object.defineProperty(HTMLCanvasElement.prototype, 'width', {
      ...size,
      set(this: HTMLCanvasElement, width: number) {
        (globalThis as unknown as { drawings: number }).drawings++;
        // Passes the width on to the real setter; without this the canvas would keep its default
        // size.
        size.set!.call(this, width);
      },
    });
  });
  const drawings = () =>
    page.evaluate(() => (globalThis as unknown as { drawings: number }).drawings);

  await page.goto(address(PRO));
  simulator.zone(PRO, 1).climate.temperature = 210;
  await nextPoll(page, simulator, PRO);
  await expect(screen(page)).toContainText('21');
  expect(await drawings()).toBeGreaterThan(0);
  // Until its pictures are there, it is drawn for them.
  await expect(async () => {
    // One round is a query with unchanged values plus a second for any drawing that is due. Rounds
    // that still draw for arriving pictures are repeated until the count stands still.
    const before = await drawings();
    await nextPoll(page, simulator, PRO);
    await page.clock.runFor(1000);
    expect(await drawings()).toBe(before);
  }).toPass();
});

test('an animated picture moves until the page is left', async ({ page, simulator }) => {
  const element = [{ type: '1', x: 0, y: 0, width: 100, height: 100, picName: 'fan.gif' }];
  const list = [{ type: '1', id: 'page1', json: { base: { width: 100, height: 100 }, element } }];
  simulator.writeFile(PRO, 'config/ui/main.json', JSON.stringify({ list }) + '^#$^');
  await page.goto(address(PRO));
  const picture = () =>
    screen(page).evaluate((canvas) => (canvas as HTMLCanvasElement).toDataURL());
  // Compares the canvas before and after 40 ms of the page's time. One pair may fall between two
  // frames of the animation, so the poll below tries several.
  const moves = async () => {
    const before = await picture();
    await page.clock.runFor(40);
    return (await picture()) !== before;
  };
  await expect(screen(page)).toBeVisible();
  await expect.poll(moves).toBe(true);
  await page.getByRole('button', { name: '菜单' }).click();
  await page.getByRole('button', { name: '手动' }).click();
  await expect(screen(page)).toBeHidden();
  // The canvas is hidden but still in the document, so its pixels can be read. Three samples in a
  // row make it unlikely that a running animation is merely caught between frames.
  expect([await moves(), await moves(), await moves()]).toEqual([false, false, false]);
});
