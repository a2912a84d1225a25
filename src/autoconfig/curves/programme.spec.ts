/*
 * Tests ProgrammePlans on a filled store, and the functions that convert plans and curtains.
 * Records are handed over through sessionStorage, so the tests put JSON under `planObj` or
 * `windPlan`, call `arrive`, and then read the signals or what `save` has stored.
 */
import { runInInjectionContext } from '@angular/core';
import { expect, test } from 'vitest';
import { filledStore } from '../store/testing/filled-store';
import { pageInjector } from '../store/testing/page-injector';
import { composedRecord, newLevel, readRevised } from './composed-plan';
import { curtainRecord } from './curtain-plan';
import { ProgrammePlans } from './programme-plans';

const PLANS = 'hc.1.isWarm=1^hc.1.name=夜^hc.2.isWarm=0^hc.2.name=日^hc.3.isWarm=2^hc.3.name=风^';

function openPlans(text = PLANS): ProgrammePlans {
  const injector = pageInjector(filledStore('standard', text));
  return runInInjectionContext(injector, () => new ProgrammePlans());
}
/**
 * An absent key reads as null, so `toBeNull` shows that nothing is left under it.
 */
const stored = (key: string) => JSON.parse(sessionStorage.getItem(key) ?? 'null');

test('each kind lists its own plans and keeps its own choice', () => {
  const plans = openPlans();
  const names = ([0, 1, 2] as const).map((kind) => {
    plans.show(kind);
    const [plan] = plans.listed();
    plans.choose(plan!);
    return plan!.name;
  });
  expect(names).toEqual(['夜', '日', '风']);
  expect(plans.chosen().map((plan) => plan?.name)).toEqual(names);
});

// The columns are the list, the id handed over, the ids after saving and the chosen name. Without
// an id the plan joins a list that holds plan 1 and gets max(0, 1) + 1 = 2. The text '2' replaces
// the number 2 and becomes the choice. 9 matches nothing, so the list stays 1, 2, 3.
test.each([
  ['1', {}, [1, 2], undefined],
  ['0', { id: '2' }, [1, '2', 3], '新'],
  ['0', { id: 9 }, [1, 2, 3], undefined],
  ['2', { id: '1' }, ['1', 2], '新'],
])('a composed plan for list %s with %o', (returnIndex, id, ids, chosen) => {
  sessionStorage.setItem('planObj', JSON.stringify({ ...id, name: '新' }));
  const plans = openPlans();
  plans.arrive(returnIndex);
  const kind = Number(returnIndex) as 0 | 1 | 2;
  plans.show(kind);
  expect(plans.plan()?.name).toBe(chosen);
  plans.save();
  const list = stored(['planInsulation', 'planCool', 'planWindow'][kind]!);
  expect(list.map((plan: { id: unknown }) => plan.id)).toEqual(ids);
  expect(stored('planObj')).toBeNull();
});

test('curtains keep their order and their plan, and each joins it once', () => {
  const plans = openPlans();
  plans.arrive(null);
  // Set up before there was a plan for it
  sessionStorage.setItem('windPlan', '{"name":"a"}');
  expect(plans.arrive(null)).toBe(false);
  plans.show(2);
  plans.choose(plans.listed()[0]!);
  for (const name of ['b', 'c']) {
    sessionStorage.setItem('windPlan', JSON.stringify({ name }));
    plans.arrive(null);
    plans.arrive(null);
  }
  const names = () => plans.sets().map((set) => set.name);
  expect(names()).toEqual(['a', 'b', 'c']);
  plans.setId.set(1);
  // Set 1 is already first, so this does nothing; the next move swaps it with set 2, which gives
  // b, a, c.
  plans.move(-1);
  plans.move(1);
  expect(names()).toEqual(['b', 'a', 'c']);
  plans.deleteSet();
  plans.save();
  expect(stored('plan')).toBeNull();
  plans.setId.set(2);
  plans.move(1);
  sessionStorage.setItem('windPlan', '{"name":"d"}');
  // Sets 3 and 2 are left, in that order, so this one gets max(3, 2) + 1 = 4.
  plans.arrive(null);
  plans.save();

  const later = openPlans();
  later.arrive(null);
  later.show(2);
  later.choose(later.listed()[0]!);
  expect(later.sets().map(({ setId, name }) => `${setId}${name}`)).toEqual(['3c', '2b', '4d']);
});

test('a curtain is handed over with what was touched, cleared numbers as none', () => {
  const form = { wet_period: '', name: '天窗', actionDelay: '2.5', isUp: 'false' };
  // Comparing the text also fixes the order of the keys, and tells a null from a key that is left
  // out.
  expect(JSON.stringify(curtainRecord(form))).toBe(
    '{"name":"天窗","actionDelay":2.5,"isUp":"false","wet_period":null}',
  );
});

test('a revised plan keeps what the page does not edit', () => {
  const revised = { id: 2, active: true, humiFirst: true, addTemp: 1, levels: [newLevel(1)] };
  const { levels } = revised;
  expect(readRevised(JSON.stringify(revised))).toEqual(revised);
  expect(composedRecord({ levels }, false, revised)).toEqual(revised);
  // An emptied number and an empty list of levels fall back to the revised plan's values, while an
  // emptied name is kept as typed.
  expect(composedRecord({ addTemp: '', name: '', levels: [] }, true, revised)).toEqual({
    ...revised,
    name: '',
  });
  expect(composedRecord({ keepTime: '', levels }, false)).toEqual({ keepTime: null, levels });
  for (const text of [null, '', 'x', '3', '[]', 'null']) expect(readRevised(text)).toBeUndefined();
});
