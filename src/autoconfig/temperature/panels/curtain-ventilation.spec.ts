/*
 * Checks the two ways of ventilating with curtains against the text in which a rule stores them.
 * The helper puts raw keys into a store, reads them through the given ventilation, and offers a
 * function that writes the settings back with optional changes. Comparing the keys before and
 * after shows that nothing is lost, and the other cases cover incomplete lists, rounding and
 * refused values.
 */
import { describe, expect, it } from 'vitest';
import { filledStore } from '../../store/testing/filled-store';
import { CurtainVentilation } from './curtain-ventilation';
import { pidCurtainFault, pidVentilation } from './pid-ventilation';
import { simpleCurtainFault, simpleVentilation } from './simple-ventilation';

/**
 * Ends in a dot, so key names can be appended directly and cut off again by its length.
 */
const RULE = 'rule.1.group.1.rule.10.';

/** A rule with the keys, and what the settings would be stored as. */
function rule<T>(ventilation: CurtainVentilation<T>, keys: Record<string, string>) {
  const store = filledStore('standard', '');
  store.edit((draft) => Object.entries(keys).forEach(([key, text]) => draft.set(RULE + key, text)));
  const settings = ventilation.read(store, RULE);
  return {
    settings,
    // Changes are laid over the settings as first read, not over the result of an earlier call.
    stored(changed: Partial<T> = {}) {
      store.edit((draft) => ventilation.write(draft, RULE, { ...settings, ...changed }));
      return Object.fromEntries(
        store.keys(RULE).map((key) => [key.slice(RULE.length), store.get(key)]),
      );
    },
  };
}

describe('ventilation to a target temperature', () => {
  // The order lists name curtains, while the value lists have a place for each curtain number.
  // With the order '3|1|', curtain 3 takes the third values (30, 20, 5) and curtain 1 the first
  // (50, -1, 0).
  const KEYS = {
    pidenabled: '1',
    pidtarget: '255',
    piddeadzone: '5',
    pidfactor: '1.50',
    wstfactor: '1',
    luxfactor: '0',
    maxfirstorder: '3|1|',
    minfirstorder: '3|1|',
    maxpidorder: '3|1|',
    minpidorder: '3|1|',
    maxfirstvalue: '50|-1|30|-1|-1|-1|-1|-1|-1|-1|-1|',
    minfirstvalue: '-1|-1|20|-1|-1|-1|-1|-1|-1|-1|-1|',
    pidministep: '0|0|5|0|0|0|0|0|0|0|0|',
  };

  // Curtain 3 comes before 1 because the order list says so, although its values stand further
  // back.
  it('reads its curtains in their order and stores the same again', () => {
    const { settings, stored } = rule(pidVentilation, KEYS);
    expect(settings).toMatchObject({ curton_temp: '25.5', curton_temp_dead: '0.5' });
    expect(settings.curtainOnWarm).toEqual([
      { i: '3', minv: '20', maxv: '30', min_step: '5' },
      { i: '1', minv: '-1', maxv: '50', min_step: '0' },
    ]);
    expect(stored()).toEqual(KEYS);
  });

  // Both entries stay in the order list, but they share the second place of the value list, where
  // the later 9 replaces the 2. The target 25.55 becomes 255.
  it('cuts temperatures down and takes the later values of a curtain that is listed twice', () => {
    const curtain = { i: '2', minv: '1', maxv: '2', min_step: '3' };
    const curtainOnWarm = [curtain, { ...curtain, maxv: '9' }];
    const { stored } = rule(pidVentilation, KEYS);
    expect(stored({ curton_temp: '25.55', curtainOnWarm })).toMatchObject({
      pidtarget: '255',
      maxfirstorder: '2|2|',
      maxfirstvalue: '-1|9|-1|-1|-1|-1|-1|-1|-1|-1|-1|',
    });
  });

  // The empty part between two bars is skipped. '7|' reaches only curtain 1, so 2 and 5 get -1 for
  // both openings and 0 for the step.
  it('gives curtains without stored values those of an unlisted one', () => {
    const { settings } = rule(pidVentilation, { maxfirstorder: '2||5|', maxfirstvalue: '7|' });
    const unset = { minv: '-1', maxv: '-1', min_step: '0' };
    expect(settings.curtainOnWarm).toEqual([
      { i: '2', ...unset },
      { i: '5', ...unset },
    ]);
    expect(pidVentilation.fault(settings)).toBe('请输入调节标准T');
  });

  // Accepted are -1 and whole numbers from 0 to 100; an empty text is refused and not taken for 0.
  it.each([
    ['-1', undefined],
    ['0', undefined],
    ['100', undefined],
    ['101', '请输入降温首开[-1,0-100]'],
    ['1.5', '请输入降温首开[-1,0-100]'],
    ['', '请输入降温首开[-1,0-100]'],
  ])('a first opening of %j: %s', (maxv, fault) => {
    expect(pidCurtainFault({ i: '1', minv: '0', maxv, min_step: '0' })).toBe(fault);
  });
});

describe('ventilation between two temperatures', () => {
  // Here one key holds the whole list: a bar ends each curtain, commas separate its eight values,
  // and the curtain's number comes first.
  const KEYS = {
    pidenabled: '2',
    coolTemp: '255',
    hotTemp: '-33',
    maxairTemp: '0',
    curtonlist: '3,1,2,50,1,60,10,1|5,0,0,0,0,0,0,0|',
  };

  it('reads its curtains in their order and stores the same again', () => {
    const { settings, stored } = rule(simpleVentilation, KEYS);
    expect(settings.curton_hot_temp).toBe('-3.3');
    expect(settings.normalCurtainOnWarm.map(({ i }) => i)).toEqual(['3', '5']);
    expect(stored()).toEqual(KEYS);
  });

  // A record that is too short keeps only its number: '5,1' is stored as 5 with seven zeros, the 1
  // being dropped. Cutting goes downwards here too, so -3.25 becomes -33.
  it('counts an emptied temperature as 0 and refuses one that the rule never had', () => {
    const { settings, stored } = rule(simpleVentilation, { curtonlist: '4|5,1|' });
    expect(simpleVentilation.fault(settings)).toBe('请输入需通风降温的温度');
    const typed = { curton_cool_temp: '-3.25', curton_hot_temp: '', curton_max_airtemp: '30' };
    expect(simpleVentilation.fault({ ...settings, ...typed })).toBeUndefined();
    expect(stored(typed)).toEqual({
      pidenabled: '2',
      coolTemp: '-33',
      hotTemp: '0',
      maxairTemp: '300',
      curtonlist: '4,0,0,0,0,0,0,0|5,0,0,0,0,0,0,0|',
    });
  });

  // A comma inside a value would add a ninth part to the record and shift those behind it, so
  // '6,0' is refused while an empty value passes.
  it('lists no curtain whose values would break the list', () => {
    const { settings } = rule(simpleVentilation, KEYS);
    const curtain = settings.normalCurtainOnWarm[0]!;
    expect(simpleCurtainFault({ ...curtain, effect_seconds: '' })).toBeUndefined();
    expect(simpleCurtainFault({ ...curtain, effect_seconds: '6,0' })).toBeDefined();
  });
});
