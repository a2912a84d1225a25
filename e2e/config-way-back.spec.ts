/*
 * Drives the configuration pages in a real browser against a simulated controller and checks where
 * unsent edits go when a user reloads, goes back, leaves or is refused. The tests edit a page,
 * leave it by the arrow or by the browser's history, and then compare the screen with the file
 * that the simulator keeps. Since that file changes only by a submission that is accepted, it
 * shows whether edits were sent, while the pages show whether they were kept. The order of visits
 * matters throughout, because each test builds up the history that it later walks back through.
 */
import type { Page } from '@playwright/test';
import { EDITIONS, answer, choose, openHub, press, submit } from './config-pages';
import { expect, settled, signIn, tap, test } from './fixture';

for (const edition of ['standard', 'pro'] as const) {
  test(`edits outlive a reload on a deep page, and another zone (${edition})`, async ({
    page,
    simulator,
  }) => {
    const { series, file, route } = EDITIONS[edition];
    // Zone 2 gets a copy of zone 1's file, `config/auto/1.json` becoming `config/auto/2.json`, so
    // that the visit to it below finds a configuration.
    simulator.writeFile(series, file.replace('1.', '2.'), simulator.readFile(series, file)!);
    const lamp = page.getByRole('button', { name: '补光灯3 14:00' });
    await openHub(page, edition, '/feed-light-config/light-period');
    await choose(page, '设备名称', '补光灯3');
    await page.getByLabel('小时').fill('14');
    await press(page, '保存');
    await expect(lamp).toBeVisible();
    await page.reload();
    await expect(lamp).toBeVisible();
    await page.goBack();
    // The question mark must follow the name directly, so the deeper
    // `feed-light-config/light-period?` does not pass.
    await expect(page).toHaveURL(/feed-light-config\?/);

    await page.goto(`#/${route}?series=${series}&serial=2&usercode=admin&name=1`);
    await expect(page.getByText('1-2区')).toBeVisible();
    await page.goBack();
    await press(page, '光周期补光');
    await expect(lamp).toBeVisible();
    // Two steps up, from the light period to its parent and then to the hub, where the button that
    // `submit` presses is.
    await press(page, '返回 / Back');
    await press(page, '返回 / Back');

    // Fits both file formats: `name=补光灯3` in the properties and `"name":"补光灯3"` in the JSON.
    expect(await submit(page, simulator, edition)).toMatch(/name"?[:=] ?"?补光灯3/);
  });
}

const isAtHouse = (page: Page) => expect(page).toHaveURL(/#\/house-detail\?/);

const LEAVING = {
  zh: {
    zone: '一号温室-1区',
    menu: '菜单',
    automatic: '自动',
    constraints: '约束',
    drop: '放弃修改并离开',
    stay: '留在本页',
  },
  en: {
    zone: /^二号温室-1/,
    menu: 'Menu',
    automatic: 'Automatic',
    constraints: 'constraint',
    drop: 'Drop them and leave',
    stay: 'Stay',
  },
};

/** The page stands still only when the question that this leads to is answered. */
async function tapArrow(page: Page): Promise<void> {
  // Waits before the click and not after it, so the caller has to answer the question and then
  // wait for the page itself.
  await settled(page);
  await page.getByRole('button', { name: '返回 / Back', exact: true }).click();
}

// Two runs cover both editions and both languages without running all four combinations.
for (const [edition, language] of [
  ['standard', 'zh'],
  ['pro', 'en'],
] as const) {
  const texts = LEAVING[language];

  test(`no edits are dropped unasked (${edition}, ${language})`, async ({ page, simulator }) => {
    const { series, file } = EDITIONS[edition];
    const before = simulator.readFile(series, file);
    const station = page.getByRole('checkbox');
    const question = page.getByRole('alertdialog');
    const decide = (choice: 'drop' | 'stay') =>
      question.getByRole('button', { name: texts[choice] }).click();
    // An init script runs before the page's own scripts at every load, so it has to be added
    // before `signIn` opens the first page.
    await page.addInitScript((chosen) => localStorage.setItem('language', chosen), language);
    await signIn(page);
    await tap(page.getByRole('button', { name: texts.zone }));
    const open = async () => {
      await press(page, texts.menu);
      await press(page, texts.automatic);
    };

    await open();
    await station.check();
    await press(page, texts.constraints);
    // Both arrows stand on the same spot.
    await press(page, '返回 / Back');
    await tapArrow(page);
    await decide('stay');
    await expect(page).toHaveURL(/#\/auto-config/);
    await expect(station).toBeChecked();
    // The browser's own back raises the same question as the arrow, and going forward again
    // withdraws it without an answer.
    await page.goBack();
    await expect(question).toBeVisible();
    await page.goForward();
    await expect(question).toBeHidden();
    await settled(page);
    await page.goBack();
    await decide('drop');
    await isAtHouse(page);
    await settled(page);
    // The same text as before the edit shows that dropping the changes sent none of them.
    expect(simulator.readFile(series, file)).toBe(before);

    await open();
    // Enabled is awaited first, since a box that is still locked could pass as unchecked before
    // the configuration is there.
    await expect(station).toBeEnabled();
    await expect(station).not.toBeChecked();
    await press(page, '返回 / Back');
    await isAtHouse(page);
  });

  test(`what is refused after the hub was left waits there (${edition})`, async ({
    page,
    simulator,
  }) => {
    const { series, file } = EDITIONS[edition];
    const station = page.getByRole('checkbox');
    const leaveAndSubmit = async () => {
      await tapArrow(page);
      await page.getByRole('button', { name: '提交并离开' }).click();
    };
    await openHub(page, edition);
    await station.check();

    // Refuses submissions until the returned `accept` is called, so the first attempt ends in a
    // conflict with the hub still open.
    const accept = simulator.refuseConfiguration(series);
    await leaveAndSubmit();
    await answer(page, '版本冲突');
    await settled(page);
    await expect(page).toHaveURL(/#\/auto-config/);
    accept();

    // Holds the answer to the next submission until `refuse` is called, which lets the user leave
    // before the refusal arrives.
    const refuse = simulator.hold({ series, message: /^316/ }, { reply: '版本冲突', times: 1 });
    await leaveAndSubmit();
    // The attempt that was refused above counts too, so the held one is the second.
    await expect.poll(() => simulator.received('316', series)).toHaveLength(2);
    // It is on its way: there is nothing to ask.
    await page.getByRole('button', { name: '返回 / Back', exact: true }).click();
    await isAtHouse(page);
    await settled(page);
    refuse();
    await expect(page.getByText('版本冲突')).toBeVisible();

    await openHub(page, edition);
    // The edit refused after the page was left has to be back on the hub, ready to be sent again.
    await expect(station).toBeChecked();
    await leaveAndSubmit();
    await answer(page, '更新成功');
    await isAtHouse(page);
    await settled(page);
    expect(simulator.readFile(series, file)).toMatch(/weatherlight"?[:=] ?"?1/);

    // Counts the readings so far. More of them after the hub is opened again show that, once
    // accepted, the configuration comes from the controller and not from kept edits.
    const readings = simulator.received('010', series).length;
    await openHub(page, edition);
    await expect(station).toBeChecked();
    expect(simulator.received('010', series).length).toBeGreaterThan(readings);
    await press(page, '返回 / Back');
    await isAtHouse(page);
  });
}

test('a new controller is left unasked', async ({ page, simulator }) => {
  simulator.makeNew(EDITIONS.pro.series);
  await openHub(page, 'pro');
  // Waits until the hub has found the controller to be new, so that the arrow is pressed in that
  // state.
  await expect(page.getByText('已进入新配置状态')).toBeVisible();
  await press(page, '返回 / Back');
  await isAtHouse(page);
});

test('pages left by their arrow are not opened again by the back key of the phone', async ({
  page,
}) => {
  await signIn(page);
  await tap(page.getByRole('button', { name: '一号温室-1区' }));
  await press(page, '菜单');
  await press(page, '自动');
  // Each round enters a page and leaves it by the arrow. An entry left behind in the history would
  // be what the single `goBack` below opens, in place of the house.
  for (const name of ['光照控制', '约束', '警报']) {
    await press(page, name);
    await press(page, '返回 / Back');
    await expect(page).toHaveURL(/#\/auto-config\?/);
  }
  await press(page, '约束');
  // A reload clears what the app holds in memory, and the arrow must still go back without adding
  // an entry.
  await page.reload();
  await expect(page).toHaveURL(/restrain-config/);
  await press(page, '返回 / Back');
  await expect(page).toHaveURL(/#\/auto-config\?/);
  await page.goBack();
  await isAtHouse(page);
  await settled(page);
  await page.goBack();
  await expect(page).toHaveURL(/#\/home-page$/);
  await settled(page);

  // Without a page before it, the arrow opens the one to return to.
  await page.goto('about:blank');
  await page.goto('./#/half-auto?series=10000001&serial=1&usercode=admin&name=1');
  await press(page, '返回 / Back');
  await isAtHouse(page);
});
