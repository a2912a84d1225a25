/*
 * Describes how a weather constraint is stored, listed, edited and checked. A table of four
 * conditions drives most of this: it names the limits of a condition, their form fields and stored
 * keys, and whether a wind direction belongs to it. The form holds a condition as its state, 1 to
 * 4, while the store holds its position in the table, 0 to 3, and lookups in the table lead from
 * one to the other. Limits are texts in the form and tenths in the store.
 */
import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import {
  DeviceSwitchCode,
  EMPTY_SWITCH_CODE,
  orderFor,
  readSwitchCode,
} from '@core/outputs/device-switch-code';
import { outputOf } from '@core/outputs/outputs';
import { Block, ConfigReader } from '../store/config-store';
import { ConstraintEdit, ConstraintKind } from './constraint-kind';
import type { restrain_config } from './restrain-config.texts';

/** The limits as typed, in m/s and mm; each condition has its own. */
interface WeatherConstraintEdit extends ConstraintEdit {
  /** The chosen condition, "1" to "4", or none. */
  readonly restrain_state: string;
  readonly wind_speed_max: string;
  readonly retrun_wind_speed: string;
  readonly rainfall_max: string;
  readonly wind_direction_and_speed_max: string;
  readonly wind_direction_and_speed_return: string;
  readonly wind_direction: string;
}

/** Stored in tenths. */
export interface WeatherLimit {
  readonly field: Exclude<keyof WeatherConstraintEdit, 'code' | 'restrain_state'>;
  /**
   * Conditions share these keys: max_value is a wind speed or a rainfall, depending on the stored
   * condition.
   */
  readonly key: 'max_value' | 'min_value';
  readonly caption: keyof typeof restrain_config;
  readonly unit: 'm/s' | 'mm';
}

export interface WeatherCondition {
  /**
   * One more than the position in the table: rainfall has state 3 and is stored as 2.
   */
  readonly state: string;
  /** In the list, in either language. */
  readonly name: string;
  readonly option: keyof typeof restrain_config;
  /**
   * The upper limit comes first, because fault takes the parsed values as max and min by position.
   */
  readonly limits: readonly WeatherLimit[];
  readonly hasDirection?: boolean;
}

/** In the order of their stored numbers, from 0. */
export const WEATHER_CONDITIONS: readonly WeatherCondition[] = [
  { state: '1', name: '雨雪约束', option: 'snow_rain_restrain', limits: [] },
  {
    state: '2',
    name: '风速约束',
    option: 'wind_speed_restrain',
    limits: [
      { field: 'wind_speed_max', key: 'max_value', caption: 'wind_speed_max', unit: 'm/s' },
      { field: 'retrun_wind_speed', key: 'min_value', caption: 'retrun_wind_speed', unit: 'm/s' },
    ],
  },
  {
    state: '3',
    name: '雨量约束',
    option: 'rainfall_restrain',
    limits: [{ field: 'rainfall_max', key: 'max_value', caption: 'rainfall_max', unit: 'mm' }],
  },
  {
    state: '4',
    name: '风向及风速约束',
    option: 'wind_direction_and_speed_restrain',
    limits: [
      {
        field: 'wind_direction_and_speed_max',
        key: 'max_value',
        caption: 'wind_direction_and_speed_max',
        unit: 'm/s',
      },
      {
        field: 'wind_direction_and_speed_return',
        key: 'min_value',
        caption: 'retrun_wind_speed',
        unit: 'm/s',
      },
    ],
    hasDirection: true,
  },
];

export function chosenCondition({ restrain_state }: WeatherConstraintEdit) {
  return WEATHER_CONDITIONS.find(({ state }) => state === restrain_state);
}

function storedCondition(config: ConfigReader, entry: Block): WeatherCondition | undefined {
  const cond = config.get(`${entry}cond`);
  // A number beyond the table, such as 4, finds no condition, and the entry is then left out of
  // the list.
  return cond === undefined ? undefined : WEATHER_CONDITIONS[Number(cond)];
}

export const weatherConstraints: ConstraintKind<WeatherConstraintEdit> = {
  list: 'constraint.ws.',
  empty: {
    restrain_state: '',
    wind_speed_max: '',
    retrun_wind_speed: '',
    rainfall_max: '',
    wind_direction_and_speed_max: '',
    wind_direction_and_speed_return: '',
    wind_direction: '',
    code: EMPTY_SWITCH_CODE,
  },

  columns(config, entry) {
    const condition = storedCondition(config, entry);
    if (!condition) return undefined;
    // Goes by the condition and not by what is stored, so a min_value under a rainfall entry would
    // not show; that column stays empty.
    const limit = (key: WeatherLimit['key']) =>
      condition.limits.some((one) => one.key === key)
        ? fromScaled(config.get(entry + key), 10)
        : '';
    return [condition.name, limit('max_value'), limit('min_value')];
  },

  read(config, entry, before) {
    const condition = storedCondition(config, entry);
    const limits = condition?.limits.map(({ field, key }) => [
      field,
      fromScaled(config.get(entry + key), 10),
    ]);
    // The order of the spreads matters: the earlier form comes first and stored values go over it.
    // Reading a rainfall entry replaces rainfall_max but leaves wind speeds that were typed
    // before.
    return {
      ...before,
      restrain_state: condition?.state ?? '',
      ...Object.fromEntries(limits ?? []),
      ...(condition?.hasDirection && {
        wind_direction: config.get(`${entry}wind_direction`) ?? '',
      }),
      code: readSwitchCode(config.get(`${entry}code`)),
    };
  },

  // Writes the keys of the chosen condition alone, and nothing at all without one, so fault has to
  // pass first.
  write(draft, entry, edit) {
    const condition = chosenCondition(edit);
    if (!condition) return;
    draft.set(`${entry}cond`, WEATHER_CONDITIONS.indexOf(condition));
    for (const { field, key } of condition.limits) {
      // A typed 12.5 is stored as 125. The 0 serves an empty rainfall limit, which fault lets
      // through in the edition that takes it.
      draft.set(entry + key, toScaled(edit[field], 10) ?? 0);
    }
    if (condition.hasDirection) draft.set(`${entry}wind_direction`, edit.wind_direction);
    draft.set(`${entry}code`, edit.code);
  },

  // Has to name the same keys as write does: after a deletion, keys of a block that are not listed
  // here may be removed from the draft.
  keysOf(config, entry) {
    const condition = storedCondition(config, entry);
    if (!condition) return undefined;
    const direction = condition.hasDirection ? ['wind_direction'] : [];
    return ['cond', 'code', ...condition.limits.map(({ key }) => key), ...direction];
  },

  fault(edit, policy) {
    const condition = chosenCondition(edit);
    if (!condition) return '请选择约束条件';
    const values = condition.limits.map(({ field }) => parseNumber(edit[field]));
    // Finds the first limit that did not parse. If all did, indexOf gives -1, and no limit stands
    // at that position, so missing is undefined.
    const missing = condition.limits[values.indexOf(undefined)];
    if (missing?.field === 'rainfall_max') {
      const isTaken = policy.takesEmptyRainfall && edit.rainfall_max.trim() === '';
      return isTaken ? undefined : '雨量最大值必须是有效数值';
    }
    if (missing) return policy.missingWindLimit[missing.key];
    // Rain and snow give neither value and rainfall gives max alone, so this compares wind speeds
    // only. A maximum of 10 with a return of 10 is refused; with 9.9 it passes.
    const [max, min] = values;
    // The outputs would be released the moment they are locked.
    if (max !== undefined && min !== undefined && max <= min) return '回撤风速必须要小于最大风速';
    if (condition.hasDirection && edit.wind_direction.trim() === '') return '请选择风向';
    return undefined;
  },

  codes: ({ code }) => [code],

  interlock(edit) {
    // The rules ask for this after fault has passed, so the limit is a number or empty, and empty
    // counts as 0. Exactly 20 is not heavy yet, 20.1 is.
    if (edit.restrain_state === '3' && Number(edit.rainfall_max) > HEAVY_RAIN_MM) {
      return openingFault(edit.code, '雨量大于20时');
    }
    if (edit.restrain_state === '4' && edit.wind_direction === NORTH_EAST) {
      return openingFault(edit.code, '风向为东北风时');
    }
    return undefined;
  },

  texts: {
    tooMany: '气象约束数量不能超过 1000 条',
    wrongCode: '气象约束设备控制码必须是 32 位有效字符',
    noneToModify: '请选择需要修改的气象约束',
    notFound: '未找到要删除的气象约束，请重新选择',
  },
};

const HEAVY_RAIN_MM = 20;
/**
 * The position of WD_NORTHEAST in WIND_DIRECTIONS, as text like the form's value. The directions
 * next to it do not match.
 */
const NORTH_EAST = '1';

/** Such weather comes in through an open roof: the vent must not stay wide open, nor the inner net be left as it is. */
function openingFault(code: DeviceSwitchCode, weather: string): string | undefined {
  // The vent is checked first, so a code with faults in both outputs reports the vent alone. For
  // the vent both A and Z are refused, for the inner net only Z.
  if ('AZ'.includes(orderFor(code, outputOf('sky')))) {
    return `${weather}，天窗位置需要设置在90%以内（包含）`;
  }
  if (orderFor(code, outputOf('innet')) === 'Z') {
    return `${weather}，内网位置需要设置在100%以内（包含）`;
  }
  return undefined;
}
