/*
 * Checks how plans are read, checked and written in both editions, and how the level panel changes
 * them. The storage tests run a plan through a filled store and compare the whole text or the
 * parsed result, so that lost or added keys show up. The panel test is one long sequence on a
 * single plan signal: each step builds on the selection and the levels left by the one before, so
 * its order matters.
 */
import { runInInjectionContext, signal } from '@angular/core';
import { expect, test } from 'vitest';
import { OpenForms } from '@core/open-forms';
import { filledStore } from '../store/testing/filled-store';
import { pageInjector } from '../store/testing/page-injector';
import { WorkingList } from '../working-list';
import { HotCoolPlan, PLAN_POLICIES, newPlan, readPlan, writePlan } from './hot-cool-plan';
import { PlanLevels } from './plan-levels';

const { pro, standard } = PLAN_POLICIES;
/**
 * Each is a code of 32 characters that passes the pro check. map() returns an array of unknown
 * length, hence the cast to a tuple.
 */
const [A, B, C] = ['A', 'B', 'C'].map((character) => character.repeat(32)) as [
  string,
  string,
  string,
];
/**
 * It passes the pro check as it stands, so each row of the fault table spoils just one thing.
 */
const WHOLE: HotCoolPlan = {
  ...newPlan(pro),
  ...{ name: '夜', chgtemp: '1.50', canceltemp: '1', min_minute: '10' },
  ...{ humi_run_sec: '60', humi_break_sec: '600', levels: WorkingList.of([A]) },
};

test('a plan goes back in order, its blank levels left out (pro)', () => {
  const text = JSON.stringify({
    hc: [{ name: '夜', isWarm: '1', chgtemp: '1.50', owner: 'x', controls: [A, '', C] }],
  });
  const store = filledStore('pro', text);
  const plan = readPlan(store, 1, pro);
  expect(plan.levels.values).toEqual([A, C]);
  // The unchanged name leads writePlan() back to plan 1. There 1.50 becomes 1.5, owner survives
  // because only known keys are set, and numbers left empty add no keys.
  store.edit((draft) => writePlan(draft, { ...plan, humi_run_sec: '30' }, pro));
  expect(JSON.parse(store.text()).hc).toEqual([
    {
      ...{ name: '夜', isWarm: '1', chgtemp: '1.5', owner: 'x' },
      ...{ humi_run_sec: '30', controls: [A, C] },
    },
  ]);
});

test('a standard plan keeps what the page does not show', () => {
  const stored = `hc.1.chgtemp=2^hc.1.name=日^hc.1.size=2^hc.1.1=^hc.1.2=${B}^hc.size=1^`;
  const store = filledStore('standard', stored);
  const plan = readPlan(store, 1, standard);
  // Unlike in the pro edition the blank first level stays, so the code keeps its position 2.
  expect(plan.levels.values).toEqual(['', B]);
  store.edit((draft) => writePlan(draft, plan, standard));
  expect(store.text()).toBe(
    `hc.1.1=^hc.1.2=${B}^hc.1.chgtemp=2^hc.1.isWarm=0^hc.1.name=日^hc.1.size=2^hc.size=1^`,
  );
});

test('plans go by their names, also by one that the configuration trims', () => {
  const store = filledStore('standard', '');
  const save = (name: string) =>
    store.edit((draft) => writePlan(draft, { ...newPlan(standard), name }, standard));
  // Five saves make three plans: the second '夜 ' is trimmed to '夜' and finds the one stored
  // before, and the last '日' replaces plan 2. The empty name counts as a name too.
  for (const name of ['', '日', '夜 ', '夜 ', '日']) save(name);
  expect(store.count('hc.')).toBe(3);
  expect([1, 2, 3].map((plan) => store.get(`hc.${plan}.name`))).toEqual(['', '日', '夜']);
  expect(store.get('hc.1.humi_run_sec')).toBe('0');
  // faultOf() is not asked here, so the refusal comes from the edit itself: as plain text, this
  // name would bring in a second hc.size entry.
  expect(() => save('日^hc.size=0')).toThrow();
});

test.each<[string | undefined, Partial<HotCoolPlan>]>([
  [undefined, {}],
  ['请输入方案名称', { name: ' ' }],
  ['升降温值、回差值和最短持续时间必须是有效数值', { chgtemp: '' }],
  ['升降温值、回差值和最短持续时间必须是有效数值', { min_minute: '-1' }],
  ['控湿运行和间隔时间必须是非负有效数值', { humi_break_sec: '' }],
  ['湿度控制指令必须是 32 位有效字符', { humi_code: 'Z' }],
  ['第 2 条控制指令必须是 32 位有效字符', { levels: WorkingList.of([A, B.toLowerCase()]) }],
])('the pro edition says %s of %o', (text, part) => {
  expect(pro.faultOf({ ...WHOLE, ...part }, newPlan(pro))?.[1]).toBe(text);
});

test('the standard edition refuses only what was typed and cannot be stored', () => {
  // The invalid 'x' counts as stored earlier, so it passes while unchanged. Typing '1o' in its
  // place is refused.
  const opened = { ...newPlan(standard), humi_run_sec: 'x' };
  expect(standard.faultOf(opened, opened)).toBeUndefined();
  expect(standard.faultOf({ ...opened, humi_run_sec: '1o' }, opened)).toBeDefined();
  expect(standard.faultOf({ ...opened, name: '日=' }, opened)).toBeDefined();
});

test('levels are moved, replaced and added; a short code is made whole', () => {
  const said: string[] = [];
  const plan = signal({ ...WHOLE, levels: WorkingList.of(['10', B]) });
  const injector = pageInjector(filledStore('pro', ''), said);
  // PlanLevels injects its services while it is constructed and would throw outside an injection
  // context.
  const [levels, forms] = runInInjectionContext(injector, () => {
    const panel = new PlanLevels(plan);
    const open = new OpenForms();
    open.add(panel);
    return [panel, open] as const;
  });
  levels.update();
  levels.open(0);
  // The first move takes the opened level from 0 to 1, and the selection goes with it. The second
  // finds no place 2 and only gives a message.
  levels.move(1);
  levels.move(1);
  levels.update();
  levels.add();
  // Opening the level completed the short '10' to 32 characters; update() put that into place 1
  // and add() appended it once more.
  const whole = '10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000';
  expect(plan().levels.values).toEqual([B, whole, whole]);
  levels.begin('humidity');
  levels.add();
  expect(plan().humi_code).toBe(whole);
  expect(plan().levels.values).toHaveLength(3);
  levels.begin('level');
  // Nothing was typed since the humidity code was stored, so no level is added. delete() then
  // removes level 1, which is still the selected one.
  forms.store();
  levels.delete();
  expect(plan().levels.values).toEqual([B, whole]);
  expect(said).toEqual(['请选择记录', '已经到底', '修改完成', '添加成功', '添加成功', '删除完成']);

  // What the panel shows goes with the plan, once: the level that was opened, or another one.
  levels.open(0);
  levels.change(A);
  forms.store();
  levels.begin('level');
  levels.change(C);
  forms.store();
  // The second call must add nothing: after appending, the panel reopens with the same code as its
  // unchanged state.
  forms.store();
  expect(plan().levels.values).toEqual([A, whole, C]);
  levels.change(B);
  levels.close('level');
  forms.store();
  expect(plan().levels.values).toHaveLength(3);

  // A change that was not stored goes with its level, and never into the next.
  levels.open(0);
  levels.change(C);
  // Emptied so that only the notice caused by opening the next level is compared.
  said.length = 0;
  levels.open(1);
  forms.store();
  expect(plan().levels.values).toEqual([A, whole, C]);
  expect(said).toEqual(['刚才输入的内容没有保存，已放弃']);
});
