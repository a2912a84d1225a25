/*
 * Translates between the settings of a temperature-keeping rule and its stored texts. `read` and
 * `write` walk the same tables, which keeps each field paired with its key. The order of the
 * curtains is stored apart from their values, which lie in lists by curtain number. `write` counts
 * on `fault` having found nothing, as it does not check the numbers again.
 */
import { NumberValidator, fromScaled, toWholeScaled } from '@core/numbers';
import { CURTAINS } from '@core/outputs/outputs';
import { ConfigReader } from '../../store/config-store';
import { CurtainVentilation } from './curtain-ventilation';

/** Percents, or -1 for none. */
export interface PidCurtain {
  /** The curtain's number. */
  readonly i: string;
  /** How far it opens first as it gets warmer, … */
  readonly minv: string;
  /** … and colder. */
  readonly maxv: string;
  /**
   * Falls back to 0 where nothing is stored, unlike the two above, which fall back to -1.
   */
  readonly min_step: string;
}

/** Curtains follow a target temperature. */
export interface PidVentilation {
  /**
   * In ℃ as typed; the stored number is scaled by 10, as is the range below.
   */
  readonly curton_temp: string;
  readonly curton_temp_dead: string;
  readonly curton_pidfactor: string;
  readonly curton_wstfactor: string;
  readonly curton_luxfactor: string;
  /** In the order in which they are moved. */
  readonly curtainOnWarm: readonly PidCurtain[];
}

/**
 * The order matters: `fault` reports the `missing` text of the first field that is not numeric.
 */
const NUMBERS = [
  { field: 'curton_temp', key: 'pidtarget', isTemperature: true, missing: '请输入调节标准T' },
  {
    field: 'curton_temp_dead',
    key: 'piddeadzone',
    isTemperature: true,
    missing: '请输入不调节范围',
  },
  { field: 'curton_pidfactor', key: 'pidfactor', missing: '请输入基础P参数' },
  { field: 'curton_wstfactor', key: 'wstfactor', missing: '请输入室外P参数' },
  { field: 'curton_luxfactor', key: 'luxfactor', missing: '请输入光照P参数' },
] as const satisfies readonly {
  field: keyof PidVentilation;
  key: string;
  /**
   * Left out rather than set to false, because `read` and `write` test only whether the property
   * is there.
   */
  isTemperature?: boolean;
  missing: string;
}[];

/** Lists with a place for every curtain there is. */
const SLOTS = [
  { field: 'maxv', key: 'maxfirstvalue', unlisted: '-1' },
  { field: 'minv', key: 'minfirstvalue', unlisted: '-1' },
  { field: 'min_step', key: 'pidministep', unlisted: '0' },
] as const;

/**
 * All four receive the same list; `read` takes the order from the first.
 */
const ORDERS = ['maxfirstorder', 'minfirstorder', 'maxpidorder', 'minpidorder'];

export const pidVentilation: CurtainVentilation<PidVentilation> = {
  initial: {
    curton_temp: '',
    curton_temp_dead: '',
    curton_pidfactor: '1',
    curton_wstfactor: '1',
    curton_luxfactor: '1',
    curtainOnWarm: [],
  },

  // `rule` is the prefix of every key that belongs to the rule.
  read(config, rule) {
    const numbers = NUMBERS.map(({ field, key, ...number }) => {
      const stored = config.get(rule + key);
      return [field, 'isTemperature' in number ? fromScaled(stored, 10) : (stored ?? '')];
    });
    // Splits each list once and returns a lookup by curtain number: curtain 3 is at index 2, and a
    // place beyond the list's end gives `unlisted`.
    const slots = SLOTS.map(({ field, key, unlisted }) => {
      const values = listOf(config, rule + key);
      return (i: string) => [field, values[Number(i) - 1] ?? unlisted];
    });
    const order = listOf(config, `${rule}maxfirstorder`).filter((i) => i !== '');
    return {
      ...Object.fromEntries(numbers),
      curtainOnWarm: order.map((i) => ({ i, ...Object.fromEntries(slots.map((at) => at(i))) })),
    };
  },

  fault: (settings) =>
    NUMBERS.find(({ field }) => !NumberValidator.isNumeric(settings[field]))?.missing,

  write(draft, rule, settings) {
    // Tells the kinds of rule apart: the simple ventilation writes '2' under this key.
    draft.set(`${rule}pidenabled`, '1');
    for (const { field, key, ...number } of NUMBERS) {
      const typed = settings[field];
      draft.set(rule + key, 'isTemperature' in number ? toWholeScaled(typed, 10)! : typed);
    }
    const { curtainOnWarm } = settings;
    // Curtain 3 before curtain 1 is stored as "3|1|".
    for (const key of ORDERS) draft.set(rule + key, curtainOnWarm.map(({ i }) => `${i}|`).join(''));
    // Of a curtain that is listed twice, the later values hold.
    const listed = new Map(curtainOnWarm.map((curtain) => [curtain.i, curtain]));
    for (const { field, key, unlisted } of SLOTS) {
      // The position stands for the curtain, so unlisted ones need a filler. If only curtain 2 is
      // listed, with a `minv` of 20, that list begins "-1|20|-1|".
      const values = CURTAINS.map(({ number }) => listed.get(String(number))?.[field] ?? unlisted);
      draft.set(rule + key, values.map((value) => `${value}|`).join(''));
    }
  },
};

/** Why the curtain cannot be listed so. */
export function pidCurtainFault({ minv, maxv, min_step }: PidCurtain): string | undefined {
  const isPercent = (text: string) =>
    text === '-1' || NumberValidator.isIntegerWithinMaxMin(text, 0, 100);
  if (!isPercent(minv)) return '请输入升温首开[-1,0-100]';
  if (!isPercent(maxv)) return '请输入降温首开[-1,0-100]';
  return isPercent(min_step) ? undefined : '请输入最小幅度[-1,0-100]';
}

/** Each value ends in a "|". */
function listOf(config: ConfigReader, key: string): string[] {
  // "4||2|" gives '4', '' and '2': only the last empty part goes, since dropping inner ones would
  // shift the places. A missing entry gives an empty list.
  const values = (config.get(key) ?? '').split('|');
  if (values.at(-1) === '') values.pop();
  return values;
}
