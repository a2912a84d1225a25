/*
 * Checks how ventilation settings are read, refused and stored, against a store filled for the
 * purpose. `period` prepares one period and reads its settings; a test changes a copy of them,
 * writes it with `stored` and compares the resulting keys, or reads them back with `reread`. The
 * last two tables of cases look at faults and at the one-line summary, and write no settings back.
 */
import { expect, it } from 'vitest';
import { filledStore } from '../../store/testing/filled-store';
import {
  VentilationConfig,
  lightInfluenceFault,
  lightInfluenceSummary,
  newHumidityCurtain,
  newTemperatureCurtain,
  readVentilation,
  ventilationFault,
  writeVentilation,
} from './ventilation';

const PERIOD = 'rule.1.group.2.';
/**
 * Ends with a dot, so that cutting it off leaves keys such as `entry.indoorTemperatureAboveC`, as
 * the expectations below name them.
 */
const KEY = `${PERIOD}ventilation.`;

function period(keys: Record<string, string> = {}) {
  const store = filledStore('pro', '');
  store.edit((draft) => {
    draft.set('rule.1.groupsize', 2);
    Object.entries(keys).forEach(([key, text]) => draft.set(KEY + key, text));
  });
  // `settings` is read once, here, and does not follow later writes; `reread` fetches what the
  // store holds at the time of the call.
  return {
    settings: readVentilation(store, PERIOD),
    stored(settings: VentilationConfig) {
      store.edit((draft) => writeVentilation(draft, PERIOD, settings));
      return Object.fromEntries(
        store.keys(KEY as `${string}.`).map((key) => [key.slice(KEY.length), store.get(key)]),
      );
    },
    reread: () => readVentilation(store, PERIOD),
  };
}

it('keeps nothing of a period without settings, and the lengths of all lists beside one setting', () => {
  const { settings, stored } = period({ 'entry.indoorTemperatureAboveC': '30' });
  const { temperature } = settings;
  // A blank counts as not set: it is trimmed to '' and gets no key, so the stored 30 has to vanish
  // when the block is replaced.
  const cleared = { ...settings, entry: { ...settings.entry, indoorTemperatureAboveC: ' ' } };
  expect(
    stored({ ...cleared, temperature: { ...temperature, targetTemperatureC: ' 25 ' } }),
  ).toEqual({
    'entry.lightTemperatureInfluenceCurve.size': '0',
    'temperature.targetTemperatureC': '25',
    'temperature.curtains.size': '0',
    'humidity.curtains.size': '0',
  });
  // Now the three sizes of 0 would be the only entries, and in that case `writeVentilation` stores
  // none of them.
  expect(stored(cleared)).toEqual({});
});

/** The curtain's first table on the windward side. */
function withOpenings(...openings: [difference: string, opening: string][]): VentilationConfig {
  const { settings } = period();
  const curtain = newTemperatureCurtain('3');
  const temperatureOpeningCurve = openings.map(([temperatureDifferenceC, openingPercent]) => ({
    temperatureDifferenceC,
    openingPercent,
  }));
  // Only this one table is exchanged; the curtain's other fields stay empty, so a fault found in a
  // test comes from the rows given to it.
  const windward = { ...curtain.windward, temperatureOpeningCurve };
  return {
    ...settings,
    temperature: { ...settings.temperature, curtains: [{ ...curtain, windward }] },
  };
}

it('stores the filled rows of a table without gaps and shows at least five', () => {
  const { stored, reread } = period();
  // The middle row is blank once trimmed, so the third is stored as row 2. "1e1" passes as a
  // number but is kept as typed, not turned into 10.
  const keys = stored(withOpenings(['1', '10'], ['', ' '], ['1e1', '-5']));
  const table = 'temperature.curtains.1.windward.temperatureOpeningCurve';
  expect(keys).toMatchObject({
    'temperature.curtains.1.curtainId': '3',
    [`${table}.size`]: '2',
    [`${table}.2.temperatureDifferenceC`]: '1e1',
    [`${table}.2.openingPercent`]: '-5',
    'temperature.curtains.1.lightEffect.curve.size': '0',
  });
  const rows = reread().temperature.curtains[0]!.windward.temperatureOpeningCurve;
  // Two rows are stored and a table shows max(2, 5) rows, hence three empty ones at the end.
  expect(rows.map((row) => row.openingPercent)).toEqual(['10', '-5', '', '', '']);
});

it('stores seven rows as seven, and no effects of light for a humidity curtain', () => {
  const { settings, stored, reread } = period();
  const rows = Array.from({ length: 7 }, () => ({
    illuminanceLux: '1',
    temperatureInfluence: '2',
  }));
  const keys = stored({
    ...settings,
    entry: { ...settings.entry, lightTemperatureInfluenceCurve: rows },
    humidity: {
      ...settings.humidity,
      sequentialExecution: false,
      curtains: [newHumidityCurtain('3')],
    },
  });
  // `false` is stored as "0", while a flag never set would have no key at all.
  expect(keys['humidity.sequentialExecution']).toBe('0');
  expect(Object.keys(keys).filter((key) => key.includes('Effect'))).toEqual([]);
  // Seven is above the minimum of five, so the rows come back without padding or loss.
  expect(reread().entry.lightTemperatureInfluenceCurve).toEqual(rows);
});

const TABLE = '迎风面温差开度对照表';

it.each<[string, () => VentilationConfig]>([
  [`${TABLE}第2行请完整填写`, () => withOpenings(['', ''], ['1', ''])],
  [`${TABLE}第1行必须填写有效数字`, () => withOpenings(['1', '5%'])],
  [
    '室外光照上限必须是有效数字',
    () => period({ 'entry.outdoorIlluminanceAboveLux': 'x' }).settings,
  ],
  ['低湿控制设置不正确', () => period({ 'humidity.lowHumidityControlMode': '2' }).settings],
  ['第1个幕布未选择', () => period({ 'humidity.curtains.1.windward.lagSeconds': '5' }).settings],
])('refuses: %s', (fault, settings) => {
  expect(ventilationFault(settings())).toBe(fault);
});

// The influence may be below zero, the light may not. The second case is refused for its
// half-filled row, not for its "-2"; the third is refused for "-1", and its blank row does no
// harm. The summary still shows "-1,2", as it checks no signs.
it.each([
  [['1000', ' 2 '], ['5000', '4'], '1000,2#5000,4', true],
  [['1000', '-2'], ['5000', ''], '1000,-2', false],
  [['-1', '2'], ['', ''], '-1,2', false],
])('the influence of light %j, %j reads %s', (first, second, summary, isTaken) => {
  const rows = [first, second].map(([illuminanceLux = '', temperatureInfluence = '']) => ({
    illuminanceLux,
    temperatureInfluence,
  }));
  expect(lightInfluenceSummary(rows)).toBe(summary);
  expect(lightInfluenceFault(rows) === undefined).toBe(isTaken);
});
