/*
 * Runs one set of tests against the two forms of the controller configuration, a text of key=value
 * entries and a JSON file, and adds cases for kept templates and lost answers. An Edition supplies
 * the route, device, file and notation, so a test can compare the stored file without knowing its
 * format. Edits gather in the page, and 保存并生效 reads the file again (message 010) before it writes
 * (316). The tests disturb one of these steps and then check the file's version, which rises by
 * one with an accepted write.
 */
import type { Page } from '@playwright/test';
import { answer } from './config-pages';
import { acceptUser, answered, expect, press, test } from './fixture';

/**
 * What differs between the two editions. The shared tests take these values from here, so a new
 * edition needs an entry in EDITIONS and no test of its own.
 */
interface Edition {
  route: string;
  series: string;
  file: string;
  /** A setting as the controller's file writes it. */
  entry(key: string, value: string): string;
  /**
   * Needs the g flag, so that match returns the keys themselves as a list. The lookahead leaves
   * the sign after the key out of the match.
   */
  keys: RegExp;
  /** One of the two collections of named configurations. */
  copies: string;
}

const EDITIONS: Record<'standard' | 'pro', Edition> = {
  standard: {
    route: 'auto-config',
    series: '10000001',
    file: 'config/auto/1.properties',
    // The closing ^ bounds the value: version=3^ does not match version=30^.
    entry: (key, value) => `${key}=${value}^`,
    keys: /[^^]+(?==)/g,
    copies: '企业模板',
  },
  pro: {
    route: 'auto-config2',
    series: '10000002',
    file: 'config/auto/1.json',
    // Just the last part of the key is written in the JSON, so warn.1.value with 255 becomes
    // "value": "255". The blank after the colon is how a saved file looks.
    entry: (key, value) => `"${key.split('.').at(-1)}": "${value}"`,
    keys: /"\w+"(?=:)/g,
    copies: '云端配置',
  },
};

/**
 * The serial is the zone whose file is read; a later test replaces serial=1 to reach zone 2.
 */
const query = ({ series }: Edition) =>
  `?series=${series}&serial=1&usercode=admin&name=${encodeURIComponent('一号温室')}&type=0`;

async function openHub(page: Page, edition: Edition): Promise<void> {
  await acceptUser(page, edition.series);
  await page.goto(`#/${edition.route}${query(edition)}`);
  await expect(page.getByText('温室自动控制')).toBeVisible();
}

const save = (page: Page) => press(page, '保存并生效');
const back = (page: Page) => press(page, '返回 / Back');

for (const [name, edition] of Object.entries(EDITIONS)) {
  const { series, file, entry, keys, copies } = edition;

  test.describe(`the ${name} configuration`, () => {
    test('is read, changed and written back whole', async ({ page, simulator }) => {
      await openHub(page, edition);
      await page.getByRole('checkbox', { name: '气象站控光照' }).check();
      await press(page, '警报');
      await page.getByRole('button', { name: '温度' }).click();
      // The file holds tenths of a degree: 255 is shown as 25.5, and 30.5 is written as 305.
      await expect(page.getByRole('textbox', { name: '温度' })).toHaveValue('25.5');
      await page.getByRole('textbox', { name: '温度' }).fill('30.5');
      await page.getByRole('combobox', { name: '结束时间: 时' }).selectOption('17');
      await page.getByRole('button', { name: '修改警告' }).click();
      await answer(page, '修改完成！');
      await back(page);

      await expect(page.getByRole('checkbox', { name: '气象站控光照' })).toBeChecked();
      // The file may start without blanks after its colons. They are put in here, so that entry
      // fits the text before and after the save.
      const before = simulator.readFile(series, file)!.replaceAll('":"', '": "');
      await save(page);
      await answer(page, '更新成功!');
      const after = simulator.readFile(series, file)!;
      for (const [key, old, now] of [
        ['version', '3', '4'],
        ['weatherlight', '0', '1'],
        ['warn.1.value', '255', '305'],
        ['warn.1.end_time', '09:00:00', '17:00:00'],
      ] as const) {
        expect(before).toContain(entry(key, old));
        expect(after).toContain(entry(key, now));
      }
      // Sorted, because the order of the keys may change. A key that was dropped, added or doubled
      // makes the lists differ.
      expect(after.match(keys)!.sort()).toEqual(before.match(keys)!.sort());
      // At the opening, and once more before it was sent.
      expect(simulator.received('010', series).filter((one) => one.includes(file))).toHaveLength(2);
    });

    test('asks before a colleague’s change would be lost', async ({ page, simulator }) => {
      // Writes one number both as the version and as the first alarm value, with patterns that fit
      // either format. With version 8 the replacement reads $18; as the pattern has a single
      // group, this means group 1 followed by 8.
      const changeThere = (version: string) =>
        simulator.writeFile(
          series,
          file,
          simulator
            .readFile(series, file)!
            .replace(/(warn.1.value=|"value": ?")\d+/, `$1${version}`)
            .replace(/(version"?[:=] ?"?)\d+/, `$1${version}`),
        );
      await openHub(page, edition);
      await page.getByRole('checkbox', { name: '气象站控光照' }).check();
      changeThere('8');
      const theirs = simulator.readFile(series, file)!;
      // The edits, and where they began, outlive a reload.
      await page.reload();
      await save(page);
      await answer(page, '版本 3 → 8', '取消');
      // The save must compare versions first. When that reading is cut it cannot, so it stops and
      // nothing is sent.
      const endReading = simulator.answerCut({ code: '010', series });
      await save(page);
      await answer(page, '没有提交');
      endReading();
      expect(simulator.received('316', series)).toHaveLength(0);
      expect(simulator.readFile(series, file)).toBe(theirs);
      await expect(page.getByRole('checkbox', { name: '气象站控光照' })).toBeChecked();

      await save(page);
      await answer(page, '版本 3 → 8', '保存我的修改');
      await answer(page, '更新成功!');
      const mine = simulator.readFile(series, file)!;
      // Saving over the colleague's version 8 gives 9, one more than the device has and not one
      // more than the 3 where the edit began.
      expect(mine).toContain(entry('version', '9'));
      expect(mine).toContain(entry('weatherlight', '1'));

      await page.getByRole('checkbox', { name: '气象站控光照' }).uncheck();
      changeThere('12');
      await save(page);
      await answer(page, '版本 9 → 12', '采用设备上的');
      // The box was cleared here, but the device's file still holds weatherlight 1 from the save
      // before. Taking the device's version brings the tick back.
      await expect(page.getByRole('checkbox', { name: '气象站控光照' })).toBeChecked();
      await save(page);
      await answer(page, '更新成功!');
      expect(simulator.readFile(series, file)).toContain(entry('version', '13'));
    });

    test('stays as it was when the controller refuses it', async ({ page, simulator }) => {
      const before = simulator.readFile(series, file);
      await openHub(page, edition);
      const accept = simulator.refuseConfiguration(series);
      await save(page);
      await answer(page, '版本冲突');
      expect(simulator.readFile(series, file)).toBe(before);
      accept();
      // The second click of the pair must be swallowed: no notice asks for patience, and the
      // version goes from 3 to 4 and not to 5.
      await page.getByRole('button', { name: '保存并生效' }).dblclick();
      await answer(page, '更新成功!');
      expect(await page.getByText('请稍候再提交').count()).toBe(0);
      expect(simulator.readFile(series, file)).toContain(entry('version', '4'));
    });

    test('is not sent before it was read whole', async ({ page, simulator }) => {
      const whole = simulator.readFile(series, file)!;
      // The head announces the length of the whole file while 300 characters follow, so the page
      // can tell that the answer is incomplete.
      const cut = `S010${String(whole.length).padStart(6, '0')}${whole.slice(0, 300)}`;
      const release = simulator.hold({ code: '010', series }, { reply: cut, times: 1 });
      await openHub(page, edition);
      // The event is sent straight to the button, without waiting until it could be clicked with
      // the mouse, so the save is tried while the reading is still held.
      await page.getByRole('button', { name: '保存并生效' }).dispatchEvent('click');
      await expect(page.getByText('配置装载中，请稍候再提交')).toBeVisible();
      release();
      await answer(page, '配置查询失败');
      await save(page);
      await expect(page.getByText('尚未读取到设备的配置')).toBeVisible();
      await press(page, '辅助功能');
      const files = { code: '010', series };
      // No answer, a cut one, an error code and a failed request must end alike: the page has no
      // configuration and refuses to send one.
      for (const beRude of [
        () => simulator.answerNothing(files),
        () => simulator.answerCut(files),
        () => simulator.intercept(files, { reply: 'S01001' }),
        () => simulator.intercept(files, { status: 500 }),
      ]) {
        const bePolite = beRude();
        await press(page, '重新装入配置');
        await answer(page, '配置查询失败');
        await save(page);
        // Notices from earlier rounds may still be on the page, so the latest one is checked.
        await expect(page.getByText('尚未读取到设备的配置').last()).toBeVisible();
        bePolite();
      }
      await press(page, '重新装入配置');
      await expect(page.getByText('配置装载中...')).toBeHidden();
      await save(page);
      await answer(page, '更新成功!');
      expect(simulator.readFile(series, file)).toContain(entry('warn.1.value', '255'));
      // One write in total, so none of the refused saves above has reached the controller.
      expect(simulator.received('316', series)).toHaveLength(1);

      simulator.intercept({ code: '316', series }, { status: 500, times: 1 });
      await save(page);
      await answer(page, '更新失败');
      // The page had a whole configuration before the reload. When the new reading fails it must
      // not fall back on that one.
      simulator.answerNothing(files);
      await page.reload();
      await answer(page, '配置查询失败');
      await save(page);
      await expect(page.getByText('尚未读取到设备的配置')).toBeVisible();
    });

    test('never reaches another zone, however late it comes', async ({ page, simulator }) => {
      const other = file.replace('1.', '2.');
      simulator.writeFile(series, other, simulator.readFile(series, file)!);
      // Marks the file of zone 1 with 199, a value that would give it away if it turned up in zone
      // 2.
      simulator.writeFile(series, file, simulator.readFile(series, file)!.replace('255', '199'));
      const release = simulator.hold({ code: '010', series }, { times: 1 });
      // Starts listening before the page asks, so the held answer cannot be missed.
      const late = answered(page, file);
      await openHub(page, edition);
      await page.goto(`#/${edition.route}${query(edition).replace('serial=1', 'serial=2')}`);
      // Both zones must have asked before the first answer is released; it then arrives as the
      // late one. Awaiting it before the save makes sure that it had its chance to do harm.
      await expect.poll(() => simulator.received('010', series)).toHaveLength(2);
      release();
      await late;
      await save(page);
      await answer(page, '更新成功!');
      expect(simulator.readFile(series, other)).toContain(entry('version', '4'));
      expect(simulator.readFile(series, other)).not.toContain('199');
    });

    test('is changed from a screen of the device and submitted one step back', async ({
      page,
      simulator,
    }) => {
      await acceptUser(page, edition.series);
      await page.goto(`#/house-detail${query(edition)}`);
      await expect(page.getByRole('heading', { name: /一号温室/ })).toBeVisible();
      await page.goto(`#/${edition.route}/common-setup${query(edition)}`);
      await page.getByRole('textbox', { name: '强降温开始温度' }).fill('33.5');
      // This puts the value into the page's memory. The file changes after going back, with the
      // save there.
      await page.getByRole('button', { name: '提交' }).click();
      await expect(page.getByText('已经存入内存，请返回上一级提交')).toBeVisible();
      await page.goBack();
      await save(page);
      await answer(page, '更新成功!');
      expect(simulator.readFile(series, file)).toContain(entry('ascending_threshold', '335'));
      // The page was entered below the hub, yet the save must send the rest of the configuration
      // too, not just the edited field.
      expect(simulator.readFile(series, file)).toContain(entry('warn.1.value', '255'));
    });

    test('is kept under a name, reset, and brought back', async ({ page, simulator }) => {
      const code = copies === '企业模板' ? '048' : '046';
      await openHub(page, edition);
      await press(page, '云端模板配置');
      await page.getByRole('button', { name: `保存${copies}` }).click();
      await page.getByRole('textbox', { name: '配置名称' }).fill('夏^季');
      await page.getByRole('button', { name: '确定' }).click();
      await expect(page.getByText('不能包含 ^')).toBeVisible();
      await page.getByRole('textbox', { name: '配置名称' }).fill(' 夏季 ');
      // Calling next lets the simulator store the configuration; the empty slice then takes its
      // answer away. The page cannot know the outcome and has to say so.
      const loseAnswer = async (_: unknown, next: () => Promise<string>) =>
        (await next()).slice(0, 0);
      simulator.intercept({ code, message: /夏季/ }, { times: 1, reply: loseAnswer });
      await page.getByRole('button', { name: '确定' }).click();
      await answer(page, '不知道修改是否已生效');
      // That the same name now counts as taken shows that the first attempt did arrive.
      await page.getByRole('button', { name: '确定' }).click();
      await answer(page, '当前已有相同配置，是否覆盖');
      await answer(page, '保存成功');
      await page.getByRole('button', { name: '确定' }).click();
      await answer(page, '当前已有相同配置，是否覆盖', '取消');
      await back(page);

      await press(page, '辅助功能');
      await page.getByRole('button', { name: '重置配置' }).click();
      await answer(page, '是否重置配置？');
      await press(page, '重新装入配置');
      // The reset counts as an edit that was not submitted, so loading the configuration again
      // must ask first. Cancelling keeps the reset state, with no alarm rule left.
      await answer(page, '尚未提交的修改会丢失', '取消');
      await press(page, '警报');
      await expect(page.getByRole('button', { name: '添加警告' })).toBeVisible();
      await expect(page.getByText('类型', { exact: true })).toBeHidden();
      await back(page);

      await press(page, '云端模板配置');
      const release = simulator.hold({ code }, { times: 1 });
      await page.getByRole('button', { name: `下载${copies}` }).click();
      await expect(page.getByText('正在上传到后台')).toBeVisible();
      // While the list is on its way the page may not call it empty.
      await expect(page.getByText('当前暂无配置')).toBeHidden();
      release();
      await page.getByRole('radio', { name: '夏季' }).click();
      const refused = simulator.intercept({ code }, { reply: `S${code}01000009没有该` });
      await page.getByRole('button', { name: '查看' }).click();
      await answer(page, '没有该');
      refused();
      // A double click must lead to one question and one loading. The kept configuration dates
      // from before the reset, so the alarm value 255 is in the file again after the save.
      await page.getByRole('button', { name: '查看' }).dblclick();
      await answer(page, '尚未提交的修改会丢失');
      await answer(page, '操作成功');
      await save(page);
      await answer(page, '更新成功!');
      expect(simulator.readFile(series, file)).toContain(entry('warn.1.value', '255'));
    });
  });
}

test('a template that was saved is kept also when its page is left at once', async ({
  page,
  simulator,
}) => {
  await openHub(page, EDITIONS.standard);
  const save = async (name: string) => {
    // Holds the first message until the page has been left, so the rest of the saving happens
    // without it.
    const release = simulator.hold('048', { times: 1 });
    await press(page, '云端模板配置');
    await page.getByRole('button', { name: '保存企业模板' }).click();
    await page.getByRole('textbox', { name: '配置名称' }).fill(name);
    await press(page, '确定');
    await back(page);
    release();
  };
  await save('夏季');
  await expect.poll(() => simulator.received('048').at(-1)).toContain('warn.1.value');
  // It would take the place of another one, and nobody is there to be asked.
  await save('夏季');
  await expect(page.getByText('保存企业模板: 操作未成功')).toBeVisible();
  // The first save looks for the name and then writes, which makes two messages. The second finds
  // the name taken and ends after looking.
  expect(simulator.received('048')).toHaveLength(3);
});

test('a list of kept configurations that could not be read is not called empty', async ({
  page,
  simulator,
}) => {
  const heal = simulator.intercept('046', { status: 500 });
  await openHub(page, EDITIONS.standard);
  await press(page, '云端模板配置');
  await page.getByRole('button', { name: '下载云端配置' }).click();
  const isEmpty = page.getByText('当前暂无配置');
  await expect(page.getByText('未能读取配置清单')).toBeVisible();
  // Checked after the error is on the page, since an absence seen earlier would prove nothing.
  await expect(isEmpty).toHaveCount(0);
  heal();
  await press(page, '重新读取');
  await expect(isEmpty).toBeVisible();
});

test('a configuration whose answer is lost is looked for on the device', async ({
  page,
  simulator,
}) => {
  const edition = EDITIONS.standard;
  const { series, file } = edition;
  // Either way the page gets an empty answer. With true the simulator has stored the configuration
  // first, with false it never sees it.
  const loseAnswer = (arrives: boolean) =>
    simulator.intercept(
      { code: '316', series },
      { times: 1, reply: async (_, next) => (arrives ? await next() : '').slice(0, 0) },
    );
  await openHub(page, edition);
  loseAnswer(false);
  await save(page);
  // Both saves look the same to the page until it reads the device's version: still 3 means
  // failure, 4 means that the write arrived.
  await answer(page, '更新失败');
  expect(simulator.readFile(series, file)).toContain('version=3^');
  loseAnswer(true);
  await save(page);
  await answer(page, '更新成功!');
  expect(simulator.readFile(series, file)).toContain('version=4^');
});
