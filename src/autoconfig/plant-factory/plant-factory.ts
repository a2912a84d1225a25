/*
 * Translates between the flat ac. keys of a configuration and one record that a form can edit.
 * Reading gives booleans for flags, joined times and texts for numbers; plantFactoryFault compares
 * an edited record with the one read; writing splits it into keys again. The edition's policy
 * decides what a missing time becomes, whether times are required and what an emptied number
 * leaves. Writing does not validate, so callers have to ask for a fault first.
 */
import { parseNumber } from '@core/numbers';
import { ConfigDraft, ConfigReader, ConfigStore } from '../store/config-store';
import { writeNumber } from '../stored-number';

/** The spellings are the controllers' own. */
const FLAGS = ['plant_valid', 'enbale_light_on_bright', 'br_enbale_fan', 'dk_enable_fan'] as const;

/**
 * The order matters for messages: the first wrong entry is the one reported.
 */
const TEMPERATURES = [
  'br_fan_start_temperature',
  'br_fan_end_temperature',
  'br_fan_stop_temperature',
  'br_start_AC_temperature',
  'br_stop_AC_temperature',
  'dk_fan_start_temperature',
  'dk_fan_end_temperature',
  'dk_fan_stop_temperature',
  'dk_start_AC_temperature',
  'dk_stop_AC_temperature',
] as const;

/** Which air conditioner it is. */
const UNIT = { air_conditioning_address: 'ac.ac_address', serial_number: 'ac.ac_seq' } as const;
/**
 * Listed by hand because Object.keys would give plain strings and lose the literal types.
 */
const UNIT_FIELDS = ['air_conditioning_address', 'serial_number'] as const;

/** The light period, `HH:mm`. */
const WINDOW = { start_time: 'ac.st_', end_time: 'ac.end_' } as const;
/**
 * Each prefix in WINDOW is completed with hour or minute, so start_time covers ac.st_hour and
 * ac.st_minute.
 */
const TIMES = ['start_time', 'end_time'] as const;

/**
 * Derived from the lists above, so a name added there is at once required in the record, read and
 * written.
 */
export type Flag = (typeof FLAGS)[number];
export type Temperature = (typeof TEMPERATURES)[number];
type Text = Temperature | keyof typeof UNIT | keyof typeof WINDOW;

/** Numbers as typed, whole degrees as they are. */
export type PlantFactory = Readonly<Record<Flag, boolean> & Record<Text, string>>;

/**
 * The points in which the editions differ when they read, check and write these settings.
 */
interface PlantFactoryPolicy {
  /**
   * Stands in when either half of a stored time is missing.
   */
  readonly missingTime: string;
  readonly needsTimes: boolean;
  /** What an emptied field leaves behind. */
  clear(draft: ConfigDraft, key: string): void;
}

/**
 * Standard accepts an unset period as midnight to midnight and keeps emptied keys. Pro shows it as
 * empty, refuses to save until both times are valid, and drops emptied keys.
 */
export const POLICIES: Record<ConfigStore['edition'], PlantFactoryPolicy> = {
  standard: {
    missingTime: '00:00',
    needsTimes: false,
    clear: (draft, key) => draft.set(key, ''),
  },
  pro: {
    missingTime: '',
    needsTimes: true,
    clear: (draft, key) => draft.remove(key),
  },
};

/** A record with a value for each of the keys. */
function each<K extends string, V>(keys: readonly K[], value: (key: K) => V): Record<K, V> {
  // The cast holds because every key gets an entry; fromEntries itself only promises string keys.
  return Object.fromEntries(keys.map((key) => [key, value(key)])) as Record<K, V>;
}

/**
 * Missing keys do not fail: flags become false, numbers become empty and times follow the policy.
 */
export function readPlantFactory(
  config: ConfigReader,
  { missingTime }: PlantFactoryPolicy,
): PlantFactory {
  const get = (key: string) => config.get(key) ?? '';
  return {
    ...each(FLAGS, (flag) => get(`ac.${flag}`) === '1'),
    ...each(TIMES, (time) => {
      const [hour, minute] = [get(`${WINDOW[time]}hour`), get(`${WINDOW[time]}minute`)];
      // Half a time counts as none: hour 06 without a minute gives 00:00 in standard and an empty
      // text in pro.
      return hour && minute ? `${hour}:${minute}` : missingTime;
    }),
    ...each(UNIT_FIELDS, (field) => get(UNIT[field])),
    ...each(TEMPERATURES, (key) => {
      const text = get(`ac.${key}`);
      // The stored spelling is kept, not the parsed number. Unreadable text becomes empty, so the
      // next save clears its key; the unit fields above are passed on as they stand.
      return parseNumber(text) === undefined ? '' : text;
    }),
  };
}

/** Why the settings cannot be stored; `before` is what was read. */
export function plantFactoryFault(
  edit: PlantFactory,
  before: PlantFactory,
  { needsTimes }: PlantFactoryPolicy,
): readonly [heading: string, text: string] | undefined {
  // Needs two digits on each side, from 00:00 to 23:59; 6:00 does not match.
  const isTime = (text: string) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text);
  if (needsTimes && !TIMES.every((time) => isTime(edit[time]))) {
    return ['输入错误', '请完整填写有效的开始和结束时间'];
  }
  // An unchanged value is passed over, so an unreadable unit address that was already stored does
  // not block other edits. Blank is allowed too, as it means clearing.
  const wrong = [...TEMPERATURES, ...UNIT_FIELDS].find(
    (key) =>
      edit[key] !== before[key] && edit[key].trim() !== '' && parseNumber(edit[key]) === undefined,
  );
  return wrong && ['配置数值错误', `${wrong} 必须是有效数值`];
}

/**
 * Must run inside an edit, so that a refused key undoes the keys written before it.
 */
export function writePlantFactory(
  draft: ConfigDraft,
  edit: PlantFactory,
  { clear }: PlantFactoryPolicy,
): void {
  // Blank is handled first because it is no number; spaces alone count as blank.
  const setNumber = (key: string, text: string) =>
    text.trim() === '' ? clear(draft, key) : writeNumber(draft, key, text);
  // Flags are written even when off, so after a save each one has a key.
  for (const flag of FLAGS) draft.set(`ac.${flag}`, edit[flag] ? '1' : '0');
  for (const time of TIMES) {
    // 23:05 becomes 23 and 05. An empty time has no second part, so the defaults keep undefined
    // from reaching the draft.
    const [hour = '', minute = ''] = edit[time].split(':');
    draft.set(`${WINDOW[time]}hour`, hour);
    draft.set(`${WINDOW[time]}minute`, minute);
  }
  for (const field of UNIT_FIELDS) setNumber(UNIT[field], edit[field]);
  for (const key of TEMPERATURES) setNumber(`ac.${key}`, edit[key]);
}
