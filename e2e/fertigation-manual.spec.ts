/*
 * Exercises manual control of a fertigation machine on two pages: valves that are opened for
 * irrigation, and outputs of the recycler that are tested one by one. Taps go through the page to
 * the simulated machine, and the tests compare both ends: what the screen shows, and the machine's
 * state or the commands it received. Much of it stages bad timing, with answers that are held,
 * lost, refused or out of date, or other users who change the machine meanwhile. Through all this
 * a stop must stay possible and hold, and nothing may start or change that the user did not ask
 * for.
 */
import type { Page } from '@playwright/test';
import { answered, expect, tap, test, told } from './fixture';
import { SITE, agree, button, notice, open } from './machine-page';

/**
 * The exact name keeps 东1 from matching a longer name such as 东10.
 */
const valve = (page: Page, name: string) => page.getByRole('switch', { name, exact: true });

/** Starts a test of these outputs. It can be stopped at once, but switches take no tap until it has begun. */
async function startTest(page: Page, outputs: string): Promise<void> {
  // The wait begins before the click, so that a quick answer is not missed.
  const begun = answered(page, outputs);
  await button(page, '开始').click();
  await begun;
}

test('valves are opened in turns: queued, started, watched, one taken out, stopped', async ({
  page,
  simulator,
}) => {
  const machine = simulator.machine(SITE);
  // The simulated machine has open valves from the start; they are closed here so that the checks
  // see only what this test opens.
  machine.open.clear();
  await open(page, 'manual-operation');
  const queue = page.getByRole('group', { name: '排队电磁阀' }).getByRole('button');
  await expect(valve(page, '东1')).toBeVisible();

  // Valves in turns need a time limit. Without one the start is refused on the page, and as the
  // check of 412 below shows, neither this attempt nor filling the queue sends a command.
  await page.getByLabel('每次').fill('1');
  await button(page, '开始').click();
  await expect(notice(page, '轮灌必须有时间限制')).toBeVisible();
  await agree(page);
  await page.getByLabel('定时灌溉 秒').fill('600');
  for (const name of ['*总阀', '东1', '西1']) await valve(page, name).click();
  await expect(queue).toHaveText(['*总阀', '东1', '西1']);
  expect(simulator.received('412')).toEqual([]);

  await button(page, '开始').click();
  await expect(button(page, '停止')).toBeVisible();
  await expect(valve(page, '东1')).toBeChecked();
  // With one valve per turn, *总阀 and 东1 have both left the queue: the main valve does not use up
  // the turn.
  await expect(queue).toHaveText(['西1']);
  // The page takes seconds and the machine keeps milliseconds, so 600 becomes 600000.
  expect(machine.run).toMatchObject({ milliseconds: 600_000, valvesPerTurn: 1 });

  await queue.click();
  await agree(page);
  await expect(queue).toHaveCount(0);
  expect(machine.queue).toEqual([]);

  await button(page, '停止').click();
  await expect(valve(page, '东1')).not.toBeChecked();
  await expect(button(page, '开始')).toBeVisible();
  expect(machine.run).toBeUndefined();
});

test('on a new machine each valve is told by its board and output, and none opens', async ({
  page,
  simulator,
}) => {
  simulator.machine(SITE).open.clear();
  // Without stored names, a valve is labelled by its position: 2_5 is output 5 of board 2.
  simulator.makeNew(SITE);
  await open(page, 'manual-operation');
  await expect(valve(page, '未定义 2_5')).toBeVisible();
  await valve(page, '未定义 1_4').click();
  await expect(page.getByText('未定义的阀门不能打开')).toBeVisible();
});

test('a start that the machine refuses shows so, and the button stays as it is', async ({
  page,
  simulator,
}) => {
  await open(page, 'manual-operation');
  await expect(valve(page, '东1')).toBeVisible();
  await button(page, '开始').click();
  await expect(notice(page, '否则不会自动停止')).toBeVisible();
  // Agreeing only closes the notice. It does not start an unlimited run, as the empty list of
  // commands shows.
  await agree(page);
  expect(simulator.received('412')).toEqual([]);
  await page.getByLabel('定时灌溉 秒').fill('60');
  const heal = simulator.intercept('412', { reply: 'S41201000006忙' });
  await button(page, '开始').click();
  await told(page, '提交手动命令错误[开关]');
  await expect(button(page, '开始')).toBeEnabled();
  heal();
  await page.getByLabel('目标EC').fill('2.01');
  await button(page, '施肥').click();
  await expect(page.getByLabel('目标EC')).toBeDisabled();
  // The machine keeps EC in thousandths, as a string: 2.01 becomes '2010'.
  expect(simulator.machine(SITE).recipe).toMatchObject({ ec: '2010' });
});

test('on a slow machine a refused start leaves the page as it was, and a lost one is looked up in peace', async ({
  page,
  simulator,
}) => {
  await page.clock.install();
  await open(page, 'manual-operation');
  await expect(valve(page, '东1')).toBeVisible();
  await page.getByLabel('定时灌溉 秒').fill('60');
  const refusing = simulator.hold('412', { reply: 'S41201000006忙', times: 1 });
  await button(page, '开始').click();
  await expect.poll(() => simulator.received('412')).toHaveLength(1);
  // The next reading is held before the refusal goes out. The buttons must therefore recover from
  // the refusal alone, without fresh news from the machine.
  const reading = simulator.hold('411');
  refusing();
  await told(page, '提交手动命令错误[开关]');
  await expect(button(page, '开始')).toBeEnabled();
  await expect(button(page, '施肥')).toBeEnabled();
  reading();

  await page.clock.runFor(500);
  // A cut-off answer leaves it open whether the run has begun. Unlike after a plain refusal, the
  // page then offers the stop until it has looked the state up.
  const losing = simulator.hold('412', { reply: 'S4', times: 1 });
  await button(page, '开始').click();
  await expect.poll(() => simulator.received('412')).toHaveLength(2);
  const late = simulator.hold('411');
  // Counted before the broken answer is released, so that exactly one lookup can be expected after
  // it.
  const before = simulator.received('411').length;
  losing();
  await expect(page.getByText('不知道修改是否已生效')).toBeVisible();
  await expect(button(page, '停止')).toBeVisible();
  await expect.poll(() => simulator.received('411')).toHaveLength(before + 1);
  // Eleven seconds pass while that lookup is unanswered, and no second one may be sent on top of
  // it.
  await page.clock.runFor(11_000);
  expect(simulator.received('411')).toHaveLength(before + 1);
  late();
  await expect(button(page, '开始')).toBeEnabled();
});

test('while the machine cannot be read the page says so and starts nothing', async ({
  page,
  simulator,
}) => {
  const heal = simulator.intercept('404', { reply: 'S40401' });
  const healNames = ['418', '402'].map((code) => simulator.intercept(code, { status: 500 }));
  await open(page, 'manual-operation');
  // This local name hides the imported notice helper for the rest of the test.
  const notice = page.getByText('未能读取设备状态');
  await expect(notice).toBeVisible();
  await expect(button(page, '施肥')).toBeDisabled();
  heal();
  healNames.forEach((again) => again());
  // The page asks again by itself.
  await expect(notice).toHaveCount(0);
  await expect(button(page, '开始')).toBeEnabled();
  await expect(valve(page, '东1')).toBeVisible();
});

test('what may run can be stopped: before the machine was read, and while a start is unanswered', async ({
  page,
  simulator,
}) => {
  const machine = simulator.machine(SITE);
  // With 411 failing, the page cannot know whether something runs, yet the stop has to work and
  // close the valves.
  const heal = simulator.intercept('411', { status: 500 });
  await open(page, 'manual-operation');
  await expect(page.getByText('未能读取设备状态')).toBeVisible();
  await button(page, '停止').click();
  await expect.poll(() => simulator.received('412')).toHaveLength(1);
  expect(machine.open.size).toBe(0);
  heal();

  await expect(button(page, '开始')).toBeEnabled();
  await page.getByLabel('定时灌溉 秒').fill('600');
  await valve(page, '东1').click();
  await expect(valve(page, '东1')).toHaveAccessibleDescription('排队中');
  simulator.intercept(/^41205admin1/, {
    reply: async (_, next) => {
      // The machine carries out the start first, and then its answer never comes. The run is real,
      // but the page does not hear of it.
      await next();
      return new Promise<string>(() => undefined);
    },
  });
  await button(page, '开始').click();
  await expect.poll(() => machine.run?.milliseconds).toBe(600_000);
  await expect(button(page, '停止')).toBeEnabled();
  // The command needs a moment to reach the machine, so tap and check are repeated together until
  // the run is gone.
  await expect(async () => {
    await button(page, '停止').click();
    expect(machine.run).toBeUndefined();
  }).toPass();
});

// Both pages must pass the same check. The field told is renamed to text, because told is already
// the name of an imported helper.
for (const { route, chosen, start, code, refusal, told: text } of [
  {
    route: 'manual-operation',
    chosen: '东1',
    start: /^41205admin1/,
    code: '412',
    refusal: 'S41201000006忙',
    told: '关闭灌溉异常',
  },
  {
    route: 'recycler-debug',
    chosen: '一组',
    start: /^444.*0000000010000000/,
    code: '444',
    refusal: 'S44401',
    told: '操作失败',
  },
]) {
  test(`${route}: a refused stop is told at once and can be tapped again, however silent the start`, async ({
    page,
    simulator,
  }) => {
    const machine = simulator.machine(SITE);
    machine.open.clear();
    await open(page, route);
    await valve(page, chosen).click();
    // Without a time limit this page would refuse the start before sending anything.
    if (route === 'manual-operation') await page.getByLabel('定时灌溉 秒').fill('600');
    simulator.neverAnswer(start);
    await button(page, '开始').click();
    // The refusal below is set up only after the start has arrived, so that it meets the stop and
    // not the start.
    await expect.poll(() => simulator.received(code).some((one) => start.test(one))).toBe(true);
    simulator.intercept(code, { reply: refusal });
    await tap(button(page, '停止'));
    await expect(page.locator('app-notice')).toContainText(text);
    await expect(button(page, '停止')).toBeEnabled();
  });
}

test('a run that ends under the finger is not started anew', async ({ page, simulator }) => {
  const machine = simulator.machine(SITE);
  const run = { mode: '1', milliseconds: 600_000, quantity: 0, valvesPerTurn: 0 };
  machine.run = { ...run, turnStarted: new Date() };
  await open(page, 'manual-operation');
  await expect(page.getByLabel('定时灌溉 秒')).toHaveValue('600');
  machine.run = undefined;
  // Runs inside the page and clicks in the very step in which the label is found to have changed.
  // A click from outside would come later and miss the moment that is tested.
  await page.waitForFunction(() => {
    const start = [...document.querySelectorAll<HTMLElement>('.start ion-button')].at(-1);
    if (!start?.textContent?.includes('开始')) return false;
    start.click();
    return true;
  });
  // A start would have left before the next round.
  const asked = simulator.received('404').length;
  // Waits for at least two more readings, time enough for a wrongly sent start to show up.
  await expect.poll(() => simulator.received('404').length).toBeGreaterThan(asked + 1);
  expect(simulator.received('412')).toEqual([]);
});

test('closing a valve changes nothing else of a run, and begins none', async ({
  page,
  simulator,
}) => {
  const machine = simulator.machine(SITE);
  machine.open.add('1_4').add('2_5');
  const run = { mode: '1', milliseconds: 600_000, quantity: 0, valvesPerTurn: 0 };
  machine.run = { ...run, turnStarted: new Date() };
  await open(page, 'manual-operation');
  await expect(button(page, '停止')).toBeVisible();
  // The 90 is typed but not sent, and the recipe is changed from elsewhere. Closing a valve must
  // pass on neither the unsent time nor an outdated recipe.
  await page.getByLabel('定时灌溉 秒').fill('90');
  machine.recipe.ec = '2010';
  await valve(page, '东1').click();
  await agree(page);
  // Valve 1_3 was open already. Only 1_4, which is 东1, may be missing, and the order is that in
  // which the set was filled.
  await expect.poll(() => [...machine.open]).toEqual(['1_3', '2_5']);
  expect(machine.run).toMatchObject(run);
  expect(machine.recipe).toMatchObject({ ec: '2010', shares: ['1', '1', '1', '0', '0', '0'] });

  // The machine's answers still tell of open valves when the stop has been taken.
  simulator.intercept('404', { reply: 'S4040013111311114112151^' });
  await button(page, '停止').click();
  await expect.poll(() => machine.run).toBeUndefined();
  await valve(page, '西1').click();
  await agree(page);
  // The faked reading still shows open valves, so 西1 looks as if it could be closed. Sending that
  // after the stop could begin a run, so the page reports the change, and 412 stays at two
  // commands: the first closing and the stop.
  await expect(page.getByText('机器的运行状态已改变')).toBeVisible();
  expect(machine.run).toBeUndefined();
  expect(simulator.received('412')).toHaveLength(2);
});

test('who changes a run at once leaves its valves open, though the machine is yet to tell of them', async ({
  page,
  simulator,
}) => {
  const machine = simulator.machine(SITE);
  machine.open.clear();
  simulator.setQueue(SITE, false);
  await open(page, 'manual-operation');
  await page.getByLabel('定时灌溉 秒').fill('600');
  await valve(page, '东1').click();
  // Infinity makes the readings before the start use the fixed answer too. The start moves the
  // limit to one second ahead, and from then on the real state is told.
  let movedAt = Infinity;
  // Only the first command sets the time; the change sent by 施肥 must not prolong the delay.
  simulator.intercept(/^41205admin1/, {
    times: 1,
    reply: (_, next) => {
      movedAt = Date.now() + 1000;
      return next();
    },
  });
  simulator.intercept('404', {
    reply: async (_, next) => {
      const reply = await next();
      return Date.now() < movedAt ? 'S4040013111301114112150' : reply;
    },
  });
  await button(page, '开始').click();
  await expect(valve(page, '东1')).not.toHaveAccessibleDescription('排队中');
  await button(page, '施肥').click();
  await expect.poll(() => simulator.received('412')).toHaveLength(2);
  // The second command left while the readings could still show 东1 as closed. Had the page relied
  // on them, 1_4 would have been shut again.
  expect([...machine.open]).toEqual(['1_4']);
});

test('a valve that was opened meanwhile does not return to the queue with another that leaves it', async ({
  page,
  simulator,
}) => {
  const machine = simulator.machine(SITE);
  machine.queue = ['1_4', '2_5'];
  await open(page, 'manual-operation');
  const queue = page.getByRole('group', { name: '排队电磁阀' }).getByRole('button');
  await expect(queue).toHaveText(['东1', '西1']);
  await queue.filter({ hasText: '西1' }).click();
  // Between the tap and the confirmation the machine opens 东1 by itself. A list built from the old
  // queue would put 1_4 back in.
  machine.queue = ['2_5'];
  machine.open.add('1_4');
  await agree(page);
  // The new queue is sent whole, and here it is empty: 2_5 was taken out and 1_4 is open.
  await expect.poll(() => simulator.received('419')).toEqual(['419#admin^']);
});

test('what is typed outlives the refreshes that would overwrite it', async ({
  page,
  simulator,
}) => {
  await page.clock.install();
  await open(page, 'manual-operation');
  await expect(valve(page, '东1')).toBeVisible();
  const seconds = page.getByLabel('定时灌溉 秒');
  await seconds.fill('90');
  const asked = simulator.received('411').length;
  // From now on a reading would put 60 into the field.
  simulator.intercept('411', { reply: 'S4110015600001010' });
  await page.clock.runFor(15_000);
  await expect(seconds).toHaveValue('90');
  // For 15 seconds after typing nothing is even asked. Within the next 5 seconds the reading
  // resumes and the machine's value wins.
  expect(simulator.received('411')).toHaveLength(asked);
  await page.clock.runFor(5000);
  await expect(seconds).toHaveValue('60');
});

test('a visitor may look but not water', async ({ page, simulator }) => {
  // Runs before the scripts of the page, so the app finds the user type when it starts. The series
  // is passed as an argument because the function runs in the browser and cannot see SITE.
  await page.addInitScript((series) => localStorage.setItem(`usertype_${series}_admin`, '2'), SITE);
  await open(page, 'manual-operation');
  await button(page, '开始').click();
  await expect(notice(page, '游客无此权限')).toBeVisible();
  expect(simulator.received('412')).toEqual([]);
});

test('outputs are tested one by one; the screen follows the machine', async ({
  page,
  simulator,
}) => {
  const { recycler } = simulator.machine(SITE);
  await open(page, 'recycler-debug');
  await button(page, '开始').click();
  await expect(notice(page, '请选择一个配液对象')).toBeVisible();
  await agree(page);

  await valve(page, '一组').click();
  await valve(page, '回水泵').click();
  // Before the start, taps only gather a choice on the screen; the machine is not told.
  expect(recycler.state).toBe('0');
  // Each output has a digit of its own on a board of 16: the second is 回水泵 and the ninth 一组.
  await startTest(page, '0100000010000000');
  await expect(button(page, '停止')).toBeVisible();
  expect(recycler.test).toMatchObject({ tank: '0', boards: ['0100000010000000', '0'.repeat(16)] });

  const heal = simulator.intercept('444', { reply: 'S44401' });
  await valve(page, '警报器').click();
  await told(page, '操作失败');
  // A refused switch must not look as if it were on, since the screen follows the machine and not
  // the tap.
  await expect(valve(page, '警报器')).not.toBeChecked();
  await valve(page, '一组').click();
  await told(page, '操作失败');
  heal();

  await page.getByLabel('A母液').fill('1.5');
  await valve(page, '定量加母液').click();
  await expect(valve(page, '定量加母液')).toBeChecked();
  // The amount is converted on its way: the typed 1.5 arrives as the string 1260.
  expect(recycler.test.doses[0]).toBe('1260');
  await valve(page, '一组').click();
  await expect(valve(page, '一组')).not.toBeChecked();
  await button(page, '停止').click();
  await expect(button(page, '开始')).toBeVisible();
  expect(recycler.state).toBe('11');
});

test('each output tapped on a slow machine is switched, and what others switch stays', async ({
  page,
  simulator,
}) => {
  const { recycler } = simulator.machine(SITE);
  await open(page, 'recycler-debug');
  await valve(page, '一组').click();
  await button(page, '开始').click();
  // In these tests the state is '10' while a test runs and '11' after it was stopped.
  await expect.poll(() => recycler.state).toBe('10');
  await expect(button(page, '停止')).toBeEnabled();
  const release = simulator.hold('444');
  for (const name of ['警报器', '回水泵', '出水阀']) await tap(valve(page, name));
  await expect(valve(page, '回水泵')).toHaveAttribute('aria-busy', 'true');
  // Somebody else turns on the third output, 回水阀, while three taps wait for their answers.
  recycler.test.boards = ['0010000010000000', '0'.repeat(16)];
  release();
  // Commands carry whole boards, so the waiting taps must be merged into the latest state. Digits
  // 2, 7 and 9 of the first board are 回水泵, 警报器 and 一组, digit 3 is the change from elsewhere, and
  // 出水阀 is digit 8 of the second board.
  await expect.poll(() => recycler.test.boards).toEqual(['0110001010000000', '0000000100000000']);
  for (const name of ['警报器', '回水泵', '出水阀', '回水阀']) {
    await expect(valve(page, name)).toBeChecked();
  }
});

test('a test that would begin anew behind a stop is stopped again', async ({ page, simulator }) => {
  const { recycler } = simulator.machine(SITE);
  await open(page, 'recycler-debug');
  await valve(page, '一组').click();
  await startTest(page, '0000000010000000');
  await expect(button(page, '停止')).toBeVisible();
  const siren = /^444.*0000001010000000/;
  // The machine does what it is told only after a while.
  let begin = (): void => undefined;
  const begun = new Promise<void>((done) => (begin = done));
  // Here the action itself is delayed, not just its answer: the machine sees the switch only once
  // begin is called, which is after the stop.
  simulator.intercept(siren, { reply: (_, next) => begun.then(next) });
  await valve(page, '警报器').click();
  await expect.poll(() => simulator.received('444').some((one) => siren.test(one))).toBe(true);
  await button(page, '停止').click();
  await expect.poll(() => recycler.state).toBe('11');
  begin();
  await expect(button(page, '开始')).toBeVisible();
  // Proves that the late switch was carried out. Only then does the state below tell that the page
  // has stopped the test a second time.
  await expect.poll(() => recycler.test.boards[0]).toBe('0000001010000000');
  await expect.poll(() => recycler.state).toBe('11');
});

test('a stop holds against an answer from before it', async ({ page, simulator }) => {
  const { recycler } = simulator.machine(SITE);
  recycler.state = '10';
  let release = (): void => undefined;
  const isDue = new Promise<void>((resolve) => (release = resolve));
  simulator.intercept('444', {
    times: 1,
    // The answer is made at once, while the test still runs, and delivered after the stop. It
    // therefore tells an outdated state, which must not bring the stop button back.
    reply: async (_, next) => {
      const reply = await next();
      await isDue;
      return reply;
    },
  });
  await open(page, 'recycler-debug');
  // The held answer must belong to the page's first reading; the stop that follows is answered
  // normally, as the interception works once.
  await expect.poll(() => simulator.received('444')).toHaveLength(1);
  await button(page, '停止').click();
  await expect(button(page, '开始')).toBeVisible();
  const late = answered(page, '444');
  release();
  await late;
  await expect(button(page, '开始')).toBeVisible();
});

test('a switch begins no test anew that somebody else has stopped', async ({ page, simulator }) => {
  const { recycler } = simulator.machine(SITE);
  await open(page, 'recycler-debug');
  await valve(page, '一组').click();
  await startTest(page, '0000000010000000');
  expect(recycler.state).toBe('10');
  // Stopped from elsewhere, without the page knowing. A switch command sent as usual would begin
  // the test anew, so the tap has to end in a message and leave the state at '11'.
  recycler.state = '11';
  await valve(page, '警报器').click();
  await told(page, '测试已在别处停止');
  await expect(button(page, '开始')).toBeVisible();
  expect(recycler.state).toBe('11');
});

test('a test that somebody else begins can be stopped here', async ({ page, simulator }) => {
  const { recycler } = simulator.machine(SITE);
  await open(page, 'recycler-debug');
  await expect(button(page, '开始')).toBeEnabled();
  // The change comes after the page has shown the start button, so it can learn of the running
  // test only from a later reading.
  recycler.state = '10';
  // A tap while the button turns is still meant for the start.
  await expect(async () => {
    await tap(button(page, '停止'));
    expect(recycler.state).toBe('11');
  }).toPass();
});
