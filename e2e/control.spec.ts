/*
 * Tests the pages that switch a zone by hand, by temporary control or for calibration, against a
 * simulated controller whose answers can be held, refused or broken. A test sets the zone's state,
 * opens a page, acts on it, and compares the screen with both the zone object and the messages
 * that arrived. Holding an answer and releasing it later fixes the order in which commands
 * overtake each other. The counts of messages include the command that the manual page sends by
 * itself when it opens on a running zone, so `openRunning` waits for that one before a test goes
 * on.
 */
import type { Page } from '@playwright/test';
import type { Simulator } from '../simulator';
import { acceptUser, expect, press, settled, tap, test } from './fixture';

const SITE = '10000001';

/** Opens a page of the site's first zone as the zone's own page does. */
async function open(page: Page, route: string): Promise<void> {
  const query = new URLSearchParams({
    address: '192.168.68.200',
    series: SITE,
    usercode: 'admin',
    serial: '1',
    name: '一号温室',
    type: '0',
  });
  // The user has to be accepted before the page opens, as the address alone carries only the user
  // code.
  await acceptUser(page, SITE);
  await page.goto(`#/${route}?${query}`);
}

/** Leaves out what only asks. */
const commands = (simulator: Simulator) =>
  simulator.messages.filter(({ message }) => /^(015|04711[23])/.test(message));

/**
 * Names match by part unless `exact` is set, and 天窗 would then also find 天窗开 and 天窗关.
 */
const relay = (page: Page, name: string) => page.getByRole('switch', { name, exact: true });

/** Opens the manual page of a zone under manual control, which is told at once that it goes on. */
async function openRunning(page: Page, simulator: Simulator): Promise<void> {
  // The caller must have set the zone's mode to 1 beforehand, or this command does not come. It is
  // the first in every later count of `015`.
  await open(page, 'manual-command');
  await expect.poll(() => simulator.received('015').length).toBe(1);
  await expect(page.getByRole('button', { name: '停止' })).toHaveAttribute('aria-busy', 'false');
}

test('relays follow the hand, and a motor never runs both ways', async ({ page, simulator }) => {
  const zone = simulator.zone(SITE, 1);
  await open(page, 'manual-command');
  await expect(relay(page, '风机1')).toBeChecked();
  await expect(page.getByText('23.5℃')).toBeVisible();

  await relay(page, '天窗开').click();
  // Before a start, a tap is only a choice on the screen and sends nothing.
  expect(simulator.received('015')).toEqual([]);
  await page.getByRole('button', { name: '开始' }).click();
  await expect(page.getByRole('button', { name: '停止' })).toBeVisible();
  // The chosen 天窗开 goes out with the start, as the eleventh digit of `waterBank`.
  expect(zone).toMatchObject({ mode: 1, waterBank: '0000000000100000' });

  await relay(page, '天窗关').click();
  await expect(relay(page, '天窗开')).not.toBeChecked();
  // The twelfth digit, 天窗关, replaces the eleventh in one command, so the two directions are not on
  // together. 风机1, the first digit of `relayBank`, stays on.
  expect(zone).toMatchObject({ relayBank: '1000000000000000', waterBank: '0000000000010000' });

  await page.getByRole('button', { name: '停止' }).click();
  await expect(page.getByRole('button', { name: '开始' })).toBeVisible();
  expect(zone.mode).toBe(0);
});

test('a watering valve that is open under manual control stays so until a start or stop', async ({
  page,
  simulator,
}) => {
  const valve = '0001000000000000';
  // `Object.assign` returns the simulator's own zone object, so later reads of `zone` show what
  // the commands have made of it.
  const zone = Object.assign(simulator.zone(SITE, 1), { mode: 1, waterBank: valve });
  simulator.renameOutput(SITE, 26, '浇水4');
  await openRunning(page, simulator);
  // The command sent at opening has to carry the open valve along, or it would close it.
  expect(zone.waterBank).toBe(valve);
  await expect(relay(page, '浇水4')).toBeDisabled();
  await relay(page, '风机2').click();
  await expect(relay(page, '风机2')).toBeChecked();
  // Switching a fan sends the state of the other outputs too, and the valve must still be in it.
  expect(zone).toMatchObject({ relayBank: '1100000000000000', waterBank: valve });
});

test('a double tap switches a relay once', async ({ page, simulator }) => {
  Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  await openRunning(page, simulator);
  // The second click of the pair would switch the relay back if it counted.
  await relay(page, '风机2').dblclick({ delay: 100 });
  await expect(relay(page, '风机2')).toBeChecked();
  await relay(page, '风机3').click();
  await expect(relay(page, '风机3')).toBeChecked();
  await expect(relay(page, '风机2')).toBeChecked();
  // One command from opening the page and one for each of the two fans.
  expect(simulator.received('015')).toHaveLength(3);
});

/**
 * The messages are told apart by their first digits: `lookUp` asks for the zone's state, `command`
 * changes it, and `mode` is what the zone has after a start.
 */
const MANUAL = {
  route: 'manual-command',
  lookUp: '009',
  command: '015',
  start: '开始',
  stop: '停止',
  mode: 1,
};
const TEMPORARY = {
  route: 'half-auto',
  lookUp: '047111',
  command: '047112',
  start: '开始临时控制',
  stop: '关闭临时控制',
  mode: 2,
};

// Both kinds of control have to behave alike here, so the same tests run with the words and codes
// of each.
for (const { route, lookUp, command, start, stop } of [MANUAL, TEMPORARY]) {
  test(`${route}: who comes back while a start is under way sees what became of it`, async ({
    page,
    simulator,
  }) => {
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    // Gives the history a page of the app to go back to while the start is under way.
    await open(page, 'house-parameter');
    await open(page, route);
    await expect(button(start)).toBeEnabled();
    // The start itself has still to leave.
    const asked = simulator.messages.length;
    // A start first asks for the zone's state. Holding that answer stops it before its command has
    // left.
    const release = simulator.hold(lookUp, { times: 1 });
    await button(start).click();
    await expect.poll(() => simulator.messages.length).toBe(asked + 1);
    await page.goBack();
    await expect(page.getByText('幕布参数')).toBeVisible();
    await page.goForward();
    // The page has been opened anew and the zone is not running yet, so it offers a start until
    // the pending one is through.
    await expect(button(start)).toBeEnabled();
    release();
    await expect(button(stop)).toBeVisible();
  });

  test(`${route}: a stop waits for no start, and holds`, async ({ page, simulator }) => {
    const zone = simulator.zone(SITE, 1);
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    await open(page, route);
    await expect(button(start)).toBeEnabled();
    // The start is received but not answered or carried out until `release`, so the stop sent
    // after it overtakes it.
    const release = simulator.hold(command, { times: 1 });
    await button(start).click();
    await expect.poll(() => commands(simulator).length).toBe(1);
    // The stop button is there before the start is answered, and pressing it sends its command at
    // once.
    await button(stop).click();
    await expect.poll(() => commands(simulator).length).toBe(2);
    release();
    // Told once more, as the start has come in after it.
    await expect.poll(() => commands(simulator).length).toBe(3);
    // The late start must not have the last word, so the zone has to end up off.
    await expect.poll(() => zone.mode).toBe(0);
    await expect(button(start)).toBeVisible();
  });
}

test('on a slow zone every tap counts, also those for the next start', async ({
  page,
  simulator,
}) => {
  const zone = Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  await openRunning(page, simulator);
  // Set after `openRunning`, so it catches the command of the first tap and not the one from
  // opening.
  const release = simulator.hold('015', { times: 1 });
  for (const name of ['风机2', '风机3', '天窗开']) await relay(page, name).click();
  // While its command is out, a relay is busy and still shows the state that the zone last told.
  await expect(relay(page, '风机2')).toHaveAttribute('aria-busy', 'true');
  await expect(relay(page, '风机2')).not.toBeChecked();
  release();
  for (const name of ['风机2', '风机3', '天窗开']) await expect(relay(page, name)).toBeChecked();
  // One from opening, one for 风机2, and one that takes 风机3 and 天窗开 together, as both were tapped
  // while the second was held.
  expect(commands(simulator)).toHaveLength(3);

  const stopped = simulator.hold('015', { times: 1 });
  await page.getByRole('button', { name: '停止' }).click();
  // 风机3 is on at this moment, so the tap chooses it to be off. It must neither be lost nor keep
  // the zone from stopping.
  await relay(page, '风机3').click();
  stopped();
  await expect(page.getByRole('button', { name: '开始' })).toBeVisible();
  await expect(relay(page, '风机3')).not.toBeChecked();
  expect(zone.mode).toBe(0);
});

test('a failed command shows what the controller has', async ({ page, simulator }) => {
  Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  await openRunning(page, simulator);
  // Breaks one command only, so the zone can be read again afterwards and the relay becomes free.
  simulator.intercept('015', { reply: 'error', times: 1 });
  await relay(page, '风机2').click();
  await expect(page.getByText('没有收到应答')).toBeVisible();
  await expect(relay(page, '风机2')).toBeEnabled();
  await expect(relay(page, '风机2')).not.toBeChecked();

  // Now the question before the command fails. Without the zone's present state nothing may be
  // sent, so the count of commands stays the same.
  simulator.intercept('009', { reply: 'error' });
  const told = commands(simulator).length;
  await relay(page, '风机2').click();
  await expect(page.getByText('操作未发送')).toBeVisible();
  expect(commands(simulator)).toHaveLength(told);
});

test('what colleagues have switched or stopped since stays so', async ({ page, simulator }) => {
  const zone = Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  await openRunning(page, simulator);
  // Another user switches on the last output behind the page's back.
  zone.relayBank = '1000000000000001';
  await relay(page, '风机2').click();
  await expect(relay(page, '风机2')).toBeChecked();
  // The command is built on the state read just before it: the tap adds the second digit and the
  // sixteenth stays.
  expect(zone.relayBank).toBe('1100000000000001');

  zone.mode = 0;
  const told = commands(simulator).length;
  await relay(page, '风机3').click();
  await expect(page.getByText('手动控制已在别处停止')).toBeVisible();
  await expect(page.getByRole('button', { name: '开始' })).toBeVisible();
  // A tap does not start a zone again that was stopped elsewhere.
  expect(commands(simulator)).toHaveLength(told);

  await relay(page, '风机3').click();
  // The zone changes between the choice and the start. 风机1 has to follow the zone, as it was not
  // touched here, while 风机3 follows the tap.
  Object.assign(zone, { mode: 1, relayBank: '0000000000000001' });
  await page.getByRole('button', { name: '开始' }).click();
  await expect(relay(page, '风机1')).not.toBeChecked();
  await expect(relay(page, '风机3')).toBeChecked();
  expect(zone.relayBank).toMatch(/1$/);
});

test('a temporary control changes only what was changed here, and is not revived unasked', async ({
  page,
  simulator,
}) => {
  const zone = simulator.zone(SITE, 1);
  Object.assign(zone, { mode: 2 });
  zone.temporary.running = true;
  await open(page, 'half-auto');
  const update = page.getByRole('button', { name: '生效1号区半自动控制' });
  // Another user changes the humidity while the page still shows the old one.
  zone.temporary.humidity = '700';
  await page.getByLabel('温度：').fill('28');
  await tap(update);
  await expect(page.getByLabel('湿度：')).toHaveValue('70');
  // Values are stored in tenths, so 28 becomes `280`. The humidity of the other user stays `700`
  // and shows as 70.
  expect(zone.temporary).toMatchObject({ temperature: '280', humidity: '700' });

  zone.temporary.running = false;
  zone.mode = 0;
  await page.getByLabel('温度：').fill('29');
  await tap(update);
  await expect(page.getByRole('alertdialog')).toContainText('临时控制已在别处关闭');
  // Nothing may be sent before the question is answered; the button below confirms the new start.
  expect(zone.mode).toBe(0);
  await page.getByRole('button', { name: '确定' }).click();
  await expect.poll(() => zone.mode).toBe(2);
  expect(zone.temporary).toMatchObject({ temperature: '290', humidity: '700' });
});

test('in the evening a zone under manual control is told so again, also after a failure', async ({
  page,
  simulator,
}) => {
  Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  // Fixes the time of day that the page sees while its timers go on, so that it can still repeat
  // commands by itself. It has to be set before the page opens.
  await page.clock.setFixedTime(new Date('2024-05-01T20:00:00+08:00'));
  await openRunning(page, simulator);
  // Without `times`, each of these commands fails until `heal` is called.
  const heal = simulator.intercept('015', { reply: 'error' });
  await relay(page, '风机2').click();
  await expect(page.getByText('没有收到应答')).toBeVisible();
  heal();
  const before = simulator.received('015').length;
  // No tap comes after the healing, so any further command is the page's own repetition.
  await expect.poll(() => simulator.received('015').length).toBeGreaterThan(before);
});

test('in the evening a zone that a colleague has stopped is not started again', async ({
  page,
  simulator,
}) => {
  const zone = Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  await page.clock.setFixedTime(new Date('2024-05-01T20:00:00+08:00'));
  await openRunning(page, simulator);
  // The page is not touched after this. It has to notice the stop by itself, and must not send the
  // repeated command that would undo it.
  zone.mode = 0;
  await expect(page.getByText('手动控制已在别处停止')).toBeVisible();
  await expect(page.getByRole('button', { name: '开始' })).toBeVisible();
  expect(zone.mode).toBe(0);
});

test('nothing can be switched before the zone has been read', async ({ page, simulator }) => {
  // The request itself fails here, while the shortened reply below arrives but cannot be used.
  // Both must leave the relays locked.
  const heal = simulator.intercept('009', { status: 500 });
  await open(page, 'manual-command');
  await expect(page.getByText('未能读取设备状态')).toBeVisible();
  await expect(relay(page, '风机1')).toBeDisabled();
  await expect(page.getByText('手动控制中')).toBeHidden();
  const half = 'S0091111041区3235361851200002500100100280010000000';
  // Put in place before `heal`, so that no complete answer slips through between the two faults.
  const mend = simulator.intercept('009', { reply: half });
  heal();
  await page.getByRole('button', { name: '重新读取' }).click();
  await expect(page.getByText('回复数据不完整')).toBeVisible();
  await expect(relay(page, '风机1')).toBeDisabled();
  mend();
  // Nobody presses the button again: the page's own next reading unlocks the relays.
  await expect(relay(page, '风机1')).toBeEnabled();
});

test('only what a zone has told is marked as old', async ({ page, simulator }) => {
  // The page's timers must be under the test's control before it starts them, so that twelve
  // seconds can pass at once.
  await page.clock.install();
  const heal = simulator.intercept('009', { status: 500 });
  await open(page, 'manual-command');
  await expect(page.getByText('未能读取设备状态')).toBeVisible();
  const old = page.getByText('旧数据');
  await page.clock.runFor(12_000);
  // However much time goes by, there is no old data to mark as long as nothing has been read.
  await expect(old).toBeHidden();

  // The page asks again by itself.
  heal();
  await page.clock.runFor(12_000);
  await expect(page.getByText('23.5℃')).toBeVisible();
  simulator.intercept('009', { status: 500 });
  // The readings fail from here on, so what was read before grows old and is marked.
  await page.clock.runFor(12_000);
  await expect(old).toBeVisible();
});

test('the command goes to the zone on the screen, whatever another tab has opened', async ({
  page,
  context,
  simulator,
}) => {
  await open(page, 'manual-command');
  await expect(relay(page, '风机1')).toBeEnabled();
  const other = await context.newPage();
  // The second tab has to be on the app's own origin, since tabs share their `localStorage` by
  // origin.
  await other.goto('');
  await other.evaluate(() => {
    localStorage.setItem('dev_series', '10000002');
    localStorage.setItem('dev_serial', '2');
  });
  await page.getByRole('button', { name: '开始' }).click();
  await expect(page.getByRole('button', { name: '停止' })).toBeVisible();
  expect(simulator.zone(SITE, 1).mode).toBe(1);
  // The page must keep to the series and zone of its own address, so the other controller receives
  // nothing.
  expect(simulator.received('015', '10000002')).toEqual([]);
});

test('the way back from a local controller leads to the cloud again', async ({
  page,
  simulator,
}) => {
  await open(page, 'half-auto');
  await expect(page.getByLabel('温度：')).toHaveValue('25.5');
  // `local=1` opens a controller reached directly. That choice must not stick when the page before
  // it comes back.
  await page.goto('#/house-detail?series=10000002&serial=1&usercode=admin&type=0&local=1');
  await expect(page.getByRole('heading', { name: '在线' })).toBeVisible();
  await page.goBack();
  await settled(page);
  // The wait has to begin before the click, or the request could be gone already. It is awaited
  // only after the click.
  const command = page.waitForRequest((one) => !!one.postData()?.includes('047112'));
  await page.getByRole('button', { name: '开始临时控制' }).click();
  expect((await command).url()).toContain('/fertilizer-api/');
  await expect.poll(() => simulator.zone(SITE, 1).mode).toBe(2);
});

test('a temporary control starts, is changed and ends', async ({ page, simulator }) => {
  const zone = simulator.zone(SITE, 1);
  await open(page, 'half-auto');
  const temperature = page.getByLabel('温度：');
  await expect(temperature).toHaveValue('25.5');
  const start = page.getByRole('button', { name: '开始临时控制' });

  await temperature.fill('warm');
  await start.click();
  await expect(page.getByRole('alertdialog')).toContainText('请输入有效的数字');
  await page.getByRole('button', { name: '确定' }).click();
  // The text is refused in the page, so the zone has not been told anything.
  expect(zone.mode).toBe(0);

  await temperature.fill('30.1');
  // The position can be chosen once the roof is switched on, and `press` does not wait for the
  // button to unlock.
  await relay(page, '天窗').click();
  const position = page.getByRole('group', { name: '天窗' }).getByRole('button');
  await expect(position).toBeEnabled();
  await position.press('Enter');
  await page.getByRole('radio', { name: '100%' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await start.click();
  await expect(page.getByRole('button', { name: '关闭临时控制' })).toBeVisible();
  // 30.1 is stored in tenths as `301`, and a position of 100% as `A`.
  expect(zone).toMatchObject({ mode: 2, temporary: { temperature: '301', roof: 'A', nets: '5A' } });

  // The button is there only while the page differs from the zone: one tap on the roof brings it
  // up, and the second, which restores the old state, takes it away.
  const update = page.getByRole('button', { name: '生效1号区半自动控制' });
  await expect(update).toBeHidden();
  await relay(page, '天窗').click();
  await expect(update).toBeVisible();
  await relay(page, '天窗').click();
  await expect(update).toBeHidden();
  await temperature.fill('28');
  await update.click();
  // After the update the zone has the new value, so there is no difference left to send.
  await expect(update).toBeHidden();
  expect(zone.temporary.temperature).toBe('280');

  await page.getByRole('button', { name: '关闭临时控制' }).click();
  await expect(start).toBeVisible();
  expect(zone.mode).toBe(0);
});

test('a start switches on nothing that nobody chose here, and the screen shows the zone as it is', async ({
  page,
  simulator,
}) => {
  const zone = simulator.zone(SITE, 1);
  // The first digit is 风机1 and the tenth is 内网进, so a fan and a net motor are running before the
  // start.
  const moving = '1000000001000000';
  zone.relayBank = moving;
  await open(page, 'manual-command');
  await expect(relay(page, '内网进')).toBeChecked();
  await relay(page, '风机2').click();
  // Both stop by themselves after the page has shown them as on.
  zone.relayBank = '0000000000000000';
  await press(page, '开始');
  await expect(page.getByRole('button', { name: '停止' })).toBeVisible();
  await expect(relay(page, '内网进')).not.toBeChecked();
  // The start sends 风机2, which was tapped, and not the two that were merely seen running.
  expect(zone).toMatchObject({ mode: 1, relayBank: '0100000000000000' });

  await press(page, '停止');
  await expect(page.getByRole('button', { name: '开始' })).toBeVisible();
  zone.relayBank = moving;
  // With no control running, the page follows the zone without a reload or a tap.
  await expect(relay(page, '内网进')).toBeChecked();
});

for (const { what, leaves } of [
  { what: 'and holds against it', leaves: false },
  { what: 'also when its page was left', leaves: true },
]) {
  test(`a tap waits for nothing that the app repeats by itself, ${what}`, async ({
    page,
    simulator,
  }) => {
    const zone = Object.assign(simulator.zone(SITE, 1), { mode: 1 });
    // Set before the page opens, so it catches the command that the page sends by itself.
    const release = simulator.hold('015', { times: 1 });
    await open(page, 'house-parameter');
    await open(page, 'manual-command');
    await expect.poll(() => simulator.received('015').length).toBe(1);
    // Both taps get through while that first command is still held.
    for (const name of ['风机2', '风机3']) {
      await relay(page, name).click();
      await expect(relay(page, name)).toBeChecked();
    }
    // The state with both taps in it, which the late command would overwrite.
    const wanted = zone.relayBank;
    if (leaves) await page.goBack();
    release();
    // The opening command, two taps, and one more that restores the taps after the late command
    // has come in. The last is sent even when the page has been left.
    await expect.poll(() => simulator.received('015').length).toBe(4);
    await expect.poll(() => zone.relayBank).toBe(wanted);
  });
}

// Each kind of control takes a turn as the one that comes in late and as the one that has to stay.
for (const [late, wanted] of [
  [MANUAL, TEMPORARY],
  [TEMPORARY, MANUAL],
] as const) {
  test(`${wanted.route}: what is started after a stop stays, whatever comes in late`, async ({
    page,
    simulator,
  }) => {
    const zone = simulator.zone(SITE, 1);
    await open(page, late.route);
    // The start of the first control hangs, while its stop and the start of the other are carried
    // out.
    const release = simulator.hold(late.command, { times: 1 });
    await press(page, late.start);
    await expect.poll(() => commands(simulator).length).toBe(1);
    await press(page, late.stop);
    await expect(page.getByRole('button', { name: late.start, exact: true })).toBeVisible();
    await open(page, wanted.route);
    await press(page, wanted.start);
    const stop = page.getByRole('button', { name: wanted.stop, exact: true });
    await expect(stop).toBeVisible();
    release();
    // The late start, the stop and the wanted start make three; the fourth sets the wanted control
    // again after the late one has come in.
    await expect.poll(() => commands(simulator).length).toBe(4);
    await expect.poll(() => zone.mode).toBe(wanted.mode);
    await expect(stop).toBeVisible();
  });
}

test('a relay whose zone could not be read is named, and the next one is switched all the same', async ({
  page,
  simulator,
}) => {
  const zone = Object.assign(simulator.zone(SITE, 1), { mode: 1 });
  await openRunning(page, simulator);
  // Holds the question that comes before the command of 风机2, so 风机3 is tapped while the first is
  // still waiting. The question then fails once.
  const release = simulator.hold('009', { reply: 'error', times: 1 });
  await relay(page, '风机2').click();
  await relay(page, '风机3').click();
  release();
  await expect(page.locator('app-notice')).toContainText(/操作未发送\s*风机2/);
  await expect(relay(page, '风机3')).toBeChecked();
  await expect(relay(page, '风机2')).not.toBeChecked();
  // 风机3 is the twelfth digit here: the digits do not follow the numbers of the fans. The second
  // stays off, as 风机2 was never sent.
  expect(zone.relayBank).toBe('1000000000010000');
});

test('what was tapped behind a start that is refused goes with it', async ({ page, simulator }) => {
  await open(page, 'manual-command');
  await expect(relay(page, '风机2')).toBeEnabled();
  // The start is answered with a refusal, but only once both taps have been made behind it.
  const release = simulator.hold('015', { reply: 'S01501000', times: 1 });
  await page.getByRole('button', { name: '开始' }).click();
  await expect.poll(() => commands(simulator).length).toBe(1);
  await relay(page, '风机2').click();
  await relay(page, '风机3').click();
  release();
  await expect(page.getByRole('button', { name: '开始' })).toBeVisible();
  // At once: a notice goes by itself.
  expect(await page.getByText('手动控制已在别处停止').count()).toBe(0);
  // The refused start itself. The taps depended on it, so they send nothing of their own.
  expect(commands(simulator)).toHaveLength(1);
});

test('what is typed while a start is under way stays', async ({ page, simulator }) => {
  await open(page, 'house-parameter');
  await open(page, 'half-auto');
  const temperature = page.getByLabel('温度：');
  const release = simulator.hold('047112', { times: 1 });
  await press(page, '开始临时控制');
  // Leaving and returning gives a fresh page that knows the pending start but has its fields open
  // for typing.
  await page.goBack();
  await settled(page);
  await page.goForward();
  await expect(temperature).toBeEnabled();
  await temperature.fill('2');
  // Catches the reading of the zone that follows the start, so that its values arrive in the
  // middle of the typing.
  const answer = simulator.hold('047111', { times: 1 });
  const asked = simulator.received('047').length;
  release();
  await expect.poll(() => simulator.received('047').length).toBe(asked + 1);
  // Adds to the `2` already there, giving 28.5. The zone's older temperature must not replace it
  // when `answer` lets the reading through.
  await temperature.pressSequentially('8.5');
  answer();
  await expect(page.getByRole('button', { name: '关闭临时控制' })).toBeVisible();
  await expect(temperature).toHaveValue('28.5');
  await press(page, '生效1号区半自动控制');
  // The typed value counts as a change against the zone and is sent in tenths.
  await expect.poll(() => simulator.zone(SITE, 1).temporary.temperature).toBe('285');
});

test('a visitor may look but not act', async ({ page, simulator }) => {
  // The user type is read from storage, so it has to be there before the page's scripts run.
  await page.addInitScript((series) => localStorage.setItem(`usertype_${series}_admin`, '2'), SITE);
  await open(page, 'half-auto');
  await page.getByRole('button', { name: '开始临时控制' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('游客没有权限操作');
  // The one message is the reading at opening; the refused start sends none.
  expect(simulator.received('047')).toHaveLength(1);
});

test('a curtain motor is found by its name and calibrated', async ({ page, simulator }) => {
  const zone = simulator.zone(SITE, 1);
  simulator.renameOutput(SITE, 10, '');
  await open(page, 'house-parameter');
  await expect(page.getByRole('button', { name: '天窗' })).toBeEnabled();
  // It leads to the outer net, too.
  await expect(page.getByRole('button', { name: '系统参数' })).toBeDisabled();
  await page.getByRole('button', { name: '天窗' }).click();
  await expect(page.getByText('正常')).toBeVisible();

  await page.getByLabel('前进总时间').fill('30');
  await page.getByRole('button', { name: '设置' }).click();
  await expect(page.getByLabel('后退总时间')).toHaveValue('30');
  await expect(page.getByText('更新成功')).toBeVisible();
  // The time typed for one direction also fills the other, and both reach the motor at index 4.
  expect(zone.travel[4]).toEqual({ forward: 30, back: 30 });

  // A fault of this motor
  simulator.intercept('016', { reply: 'S01621' + '0'.repeat(8), times: 1 });
  await page.getByRole('button', { name: '当前为终点' }).click();
  await expect(page.getByText('更新失败故障')).toBeVisible();
  // A position that was not accepted must not show. The fault was set for one answer, so the same
  // button works the second time and the position becomes 100.
  await expect(page.getByText('100', { exact: true })).toBeHidden();
  await page.getByRole('button', { name: '当前为终点' }).click();
  await expect(page.getByText('100', { exact: true })).toBeVisible();
  expect(zone.positions[4]).toBe(100);
});
