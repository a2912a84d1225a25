/*
 * Checks reading, validating and writing plant factory settings against a real store in both
 * editions. Each test opens a store with some keys, saves a changed form the way the page does,
 * and looks at the keys left behind. The shared cases come first, then those where the editions
 * differ.
 */
import { describe, expect, test } from 'vitest';
import { ConfigStore } from '../store/config-store';
import { filledStore } from '../store/testing/filled-store';
import {
  POLICIES,
  PlantFactory,
  plantFactoryFault,
  readPlantFactory,
  writePlantFactory,
} from './plant-factory';

/**
 * Fills a store and reads the form once. That reading serves as the base of each save and as the
 * earlier state it is compared with.
 */
function open(edition: ConfigStore['edition'], keys: Record<string, string> = {}) {
  const store = filledStore(edition, '');
  store.edit((draft) => Object.entries(keys).forEach(([key, value]) => draft.set(key, value)));
  const read = readPlantFactory(store, POLICIES[edition]);
  // Returns the fault's text, or undefined once the form is written; a faulty form never reaches
  // the store.
  const save = (change: Partial<PlantFactory> = {}) => {
    const edit = { ...read, ...change };
    const fault = plantFactoryFault(edit, read, POLICIES[edition]);
    if (!fault) store.edit((draft) => writePlantFactory(draft, edit, POLICIES[edition]));
    return fault?.[1];
  };
  return { store, read, save };
}

/**
 * A complete light period, which pro demands before it saves anything.
 */
const WINDOW = {
  'ac.st_hour': '23',
  'ac.st_minute': '05',
  'ac.end_hour': '06',
  'ac.end_minute': '00',
};

describe.each<ConfigStore['edition']>(['standard', 'pro'])(
  'plant factory, %s edition',
  (edition) => {
    test('settings are stored as typed, and an unchanged window stays', () => {
      const { store, save } = open(edition, { ...WINDOW, 'ac.plant_valid': 'true' });
      expect(
        save({ br_start_AC_temperature: '27.5', dk_enable_fan: true, serial_number: '2' }),
      ).toBe(undefined);
      // Only '1' reads as on, so the stored 'true' counts as off and is written back as '0'.
      const keys = { ...WINDOW, 'ac.plant_valid': '0', 'ac.dk_enable_fan': '1', 'ac.ac_seq': '2' };
      for (const [key, value] of Object.entries(keys)) expect(store.get(key)).toBe(value);
      expect(store.get('ac.br_start_AC_temperature')).toBe('27.5');
    });

    test('a number that cannot be read as one is refused', () => {
      const { store, save } = open(edition, WINDOW);
      const text = store.text();
      expect(save({ dk_fan_stop_temperature: '1o' })).toBe(
        'dk_fan_stop_temperature 必须是有效数值',
      );
      // The whole text is compared, to show that a refusal changes no other key either.
      expect(store.text()).toBe(text);
    });
  },
);

test('standard: nothing set means midnight, and an emptied setting leaves its key', () => {
  const { store, save } = open('standard');
  expect(save()).toBeUndefined();
  expect(store.get('ac.st_hour')).toBe('00');
  expect(store.get('ac.ac_address')).toBe('');
  // Four flags, four time parts, two unit fields and ten temperatures: standard keeps emptied
  // keys, so all 20 exist.
  expect(store.keys('ac.')).toHaveLength(20);
});

test('pro: both times are needed, and an emptied setting takes its key along', () => {
  const refusal = '请完整填写有效的开始和结束时间';
  expect(open('pro').save()).toBe(refusal);
  // Hour 25 gives 25:05, which is complete but not a time of day.
  expect(open('pro', { ...WINDOW, 'ac.st_hour': '25' }).save()).toBe(refusal);
  const { store, read, save } = open('pro', { ...WINDOW, 'ac.br_fan_end_temperature': 'warm' });
  expect(read.br_fan_end_temperature).toBe('');
  expect(save({ br_fan_start_temperature: ' ' })).toBeUndefined();
  // Four time parts and four flags remain. The unreadable 'warm' was read as empty, so its key
  // goes too.
  expect(store.keys('ac.')).toHaveLength(8);
});
