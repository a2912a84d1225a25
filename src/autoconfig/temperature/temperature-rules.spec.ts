import { describe, expect, test } from 'vitest';
import { EMPTY_SWITCH_CODE } from '@core/outputs/device-switch-code';
import { codeOf, openSchedule, told } from './testing/schedule';

const DAY = { '06:00:00': [20, 28, 30], '12:00:00': [20] };
const RULE = 'rule.1.group.1.rule.';

describe.each(['standard', 'pro'] as const)('temperature rules, %s edition', (edition) => {
  function open(schedule: Parameters<typeof openSchedule>[1] = DAY) {
    const page = openSchedule(edition, schedule);
    page.periods.open(1);
    page.rules.change({ cancel_temperature: '1' });
    return page;
  }

  test.each([
    ['25', 2, '20 25 28 30'],
    ['-3', 1, '-3 20 28 30'],
    ['31.5', 4, '20 28 30 31.5'],
  ])(
    'a new one for %s °C takes place %i and keeps nothing of the one there',
    (typed, at, order) => {
      const { store, rules } = open();
      store.edit((draft) => [1, 2, 3].forEach((rule) => draft.set(`${RULE}${rule}.coolTemp`, 1)));
      rules.change({ temperature: typed });
      rules.add();
      expect(told(store)).toEqual([`06:00:00, fan 6: ${order}`, '12:00:00, fan 12: 20']);
      expect(store.get(`${RULE}${at}.dev`)).toBe(EMPTY_SWITCH_CODE);
      expect(store.get(`${RULE}${at}.coolTemp`)).toBeUndefined();
    },
  );

  test.each([
    [1, '29', 2, '28 29 30'],
    [3, '5', 1, '5 20 28'],
    [2, '28.0', 2, '20 28 30'],
  ])('rule %i changed to %s °C takes its keys to place %i', (rule, typed, at, order) => {
    const { store, rules } = open();
    store.edit((draft) => draft.set(`${RULE}${rule}.coolTemp`, 7));
    rules.open(rule);
    rules.change({ temperature: typed });
    rules.modify();
    expect(told(store)[0]).toBe(`06:00:00, fan 6: ${order}`);
    expect(store.get(`${RULE}${at}.coolTemp`)).toBe('7');
    expect(store.get(`${RULE}${at}.dev`)).toBe(codeOf(DAY['06:00:00'][rule - 1]!));
  });

  test('the first of twelve is deleted, the others move up whole', async () => {
    const temperatures = Array.from({ length: 12 }, (_, i) => i + 10);
    const { store, rules } = open({ '06:00:00': temperatures });
    rules.open(1);
    await rules.delete();
    expect(told(store)).toEqual([`06:00:00, fan 6: ${temperatures.slice(1).join(' ')}`]);
    expect(store.get(`${RULE}11.dev`)).toBe(codeOf(21));
    expect(store.keys(`${RULE}12.`)).toEqual([]);
  });

  test('it reads as typed until the periods are arranged anew', async () => {
    const { store, periods, rules } = open({ '06:00:00': [] });
    rules.change({ temperature: '25.3', humi: '' });
    rules.add();
    expect(rules.rows()).toEqual([{ entry: 1, columns: ['温度25.3,回差1,不要求湿度'] }]);
    expect(store.get(`${RULE}1.value`)).toBe('253');
    periods.newTime.set('08:00:00');
    await periods.add();
    expect(rules.rows()).toEqual([{ entry: 1, columns: ['温度25.3,回差1;湿度0,回撤0'] }]);
    rules.open(1);
    expect(rules.form()).toMatchObject({ temperature: '25.3', humi: '0', cancel_humi: '0' });
  });

  test.each([
    [{ temperature: '28.0' }, '该时间下已有相同的启动温度配置，请重新输入启动温度'],
    [{ temperature: ' ' }, '温度需要输入'],
    [{ temperature: '25', cancel_temperature: '' }, '回撤温度需要输入'],
  ])('refuses %o', (typed, text) => {
    const { store, said, rules } = open();
    const before = store.text();
    rules.change(typed);
    rules.add();
    expect(said).toEqual([text]);
    expect(store.text()).toBe(before);
    expect(rules.form()).toMatchObject(typed);
  });

  test('two quick taps add one and say so', () => {
    const { said, rules } = open();
    rules.change({ temperature: '25' });
    const [add] = rules.actions('add', 'modify', 'delete')();
    add!.run();
    add!.run();
    expect(said).toEqual(['温度添加成功']);
  });

  test('the main button is to modify while the form holds a rule of the list', () => {
    const { rules } = open();
    const buttons = rules.actions('add', 'modify', 'delete');
    const main = () => buttons().find(({ isMain }) => isMain)?.text;
    expect(main()).toBe('add');
    rules.open(1);
    rules.change({ temperature: '25' });
    expect(main()).toBe('modify');
    rules.modify();
    expect(main()).toBe('add');
  });

  test('without a period there is nowhere to add one', () => {
    const { said, rules } = openSchedule(edition, DAY);
    rules.add();
    expect(said).toEqual(['请选择时间']);
  });
});

test.each([
  ['temperature', '温度不正确:2o'],
  ['cancel_temperature', '温度回差不正确:NaN'],
  ['humi', '湿度不正确:NaN'],
  ['cancel_humi', '湿度回差不正确:NaN'],
])('a %s that is no number is refused in the words of each edition', (field, text) => {
  const words = { standard: text, pro: '温湿度配置中包含无效数值' };
  for (const edition of ['standard', 'pro'] as const) {
    const { said, periods, rules } = openSchedule(edition, DAY);
    periods.open(1);
    rules.change({ temperature: '25', cancel_temperature: '1', [field]: '2o' });
    rules.add();
    expect(said).toEqual([words[edition]]);
  }
});

describe('a rule that works with curtains', () => {
  function open(edition: 'standard' | 'pro') {
    const page = openSchedule(edition, DAY);
    page.store.edit((draft) => {
      draft.set(`${RULE}2.pidenabled`, 2);
      draft.set(`${RULE}2.curtonlist`, '4,1,2,30,1,60,10,1|');
    });
    page.periods.open(1);
    page.rules.open(2);
    return page;
  }

  test('is edited as one in the standard edition, and keeps the outputs that it had', () => {
    const { store, modes, rules } = open('standard');
    expect(modes.mode()).toBe('2');
    modes.simple.settings.update((settings) => ({
      ...settings,
      curton_cool_temp: '25.5',
      curton_hot_temp: '10',
      curton_max_airtemp: '',
    }));
    rules.modify();
    const keys = ['dev', 'pidenabled', 'coolTemp', 'maxairTemp', 'curtonlist'];
    expect(keys.map((key) => store.get(`${RULE}2.${key}`))).toEqual([
      codeOf(28),
      '2',
      '255',
      '0',
      '4,1,2,30,1,60,10,1|',
    ]);
    expect(rules.rows()[1]!.columns).toEqual(['温度28,回差1,不要求湿度,幕布精简通风']);
  });

  test('has its mode as part of what is typed, which a mode alone is not', () => {
    const { modes, rules } = open('standard');
    modes.choose('0');
    expect(rules.isChanged()).toBe(true);
    rules.reset();
    expect(modes.mode()).toBe('2');
    modes.choose('1');
    expect(rules.isChanged()).toBe(false);
  });

  test('becomes a forced one in the pro edition, and keeps its curtains', () => {
    const { store, rules } = open('pro');
    rules.modify();
    expect(store.get(`${RULE}2.pidenabled`)).toBe('0');
    expect(store.get(`${RULE}2.curtonlist`)).toBe('4,1,2,30,1,60,10,1|');
  });
});
