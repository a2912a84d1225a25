import { fromScaled, parseNumber, toScaled, toWholeScaled } from '@core/numbers';
import { CurtainVentilation } from './curtain-ventilation';

export interface SimpleCurtain {
  /** The curtain's number. */
  readonly i: string;
  /** "0" starts and stops it at once, "1" goes by the difference to the target temperature. */
  readonly control_method: string;
  readonly max_temp_diff: string;
  readonly p_on_maxdiff: string;
  readonly min_temp_diff: string;
  readonly effect_seconds: string;
  readonly adjust_percent: string;
}

/** Curtains open above one temperature and close below another. */
export interface SimpleVentilation {
  /** In °C; undefined where the rule has none: it must be typed, while an emptied one counts as 0. */
  readonly curton_cool_temp: string | undefined;
  readonly curton_hot_temp: string | undefined;
  readonly curton_max_airtemp: string | undefined;
  /** In the order in which they are moved. */
  readonly normalCurtainOnWarm: readonly SimpleCurtain[];
}

const TEMPERATURES = [
  { field: 'curton_cool_temp', key: 'coolTemp', missing: '请输入需通风降温的温度' },
  { field: 'curton_hot_temp', key: 'hotTemp', missing: '请输入需通风保温的温度' },
  { field: 'curton_max_airtemp', key: 'maxairTemp', missing: '请输入最大允许调节的大气温度' },
] as const;

/** In the order of a stored curtain, between its number and the control method, which ends it again. */
const NUMBERS = [
  'max_temp_diff',
  'p_on_maxdiff',
  'min_temp_diff',
  'effect_seconds',
  'adjust_percent',
] as const satisfies readonly (keyof SimpleCurtain)[];

export const simpleVentilation: CurtainVentilation<SimpleVentilation> = {
  initial: {
    curton_cool_temp: '0',
    curton_hot_temp: '0',
    curton_max_airtemp: '0',
    normalCurtainOnWarm: [],
  },

  read(config, rule) {
    const temperature = (key: string) => fromScaled(config.get(rule + key), 10) || undefined;
    const curtains = (config.get(`${rule}curtonlist`) ?? '').split('|');
    return {
      curton_cool_temp: temperature('coolTemp'),
      curton_hot_temp: temperature('hotTemp'),
      curton_max_airtemp: temperature('maxairTemp'),
      normalCurtainOnWarm: curtains.filter((text) => text !== '').map(readCurtain),
    };
  },

  fault: (settings) =>
    TEMPERATURES.find(({ field }) => numberOrZero(settings[field]) === undefined)?.missing,

  write(draft, rule, settings) {
    draft.set(`${rule}pidenabled`, '2');
    for (const { field, key } of TEMPERATURES) {
      draft.set(rule + key, toWholeScaled(numberOrZero(settings[field]), 10)!);
    }
    draft.set(`${rule}curtonlist`, settings.normalCurtainOnWarm.map(curtainText).join(''));
  },
};

/** Why the curtain cannot be listed so. */
export function simpleCurtainFault(curtain: SimpleCurtain): string | undefined {
  const isWrong = NUMBERS.some((field) => numberOrZero(curtain[field]) === undefined);
  return isWrong ? '幕布设置必须是有效数字' : undefined;
}

function readCurtain(text: string): SimpleCurtain {
  const fields = text.split(',');
  // With less than three fields there is nothing but the number.
  const [i = '', control_method = '0', ...numbers] = fields.length > 2 ? fields : [fields[0]];
  const entries = NUMBERS.map((field, n) => [field, numbers[n] ?? '0']);
  return { i, control_method, ...Object.fromEntries(entries) };
}

function curtainText(curtain: SimpleCurtain): string {
  const { i, control_method } = curtain;
  const numbers = NUMBERS.map(
    (field) => toScaled(curtain[field].trim() || '0', 1) ?? curtain[field],
  );
  return `${[i, control_method, ...numbers, control_method].join(',')}|`;
}

function numberOrZero(typed: string | undefined): string | undefined {
  if (typed?.trim() === '') return '0';
  return parseNumber(typed) === undefined ? undefined : typed;
}
