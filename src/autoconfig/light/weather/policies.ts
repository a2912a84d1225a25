/*
 * Decides, edition by edition, which settings for curtains by outdoor light are accepted and what
 * the user is told. Typed text goes through small number and clock tests, and each result is
 * paired with a notice. The first pair that fails gives the answer, so the order of the pairs is
 * the order in which faults are reported, and undefined means that nothing was found. The pro
 * edition checks ranges, for the daily window or segment by segment, while the standard one mostly
 * asks that something was entered. The flags steer how the same data is read, ordered and written.
 */
import { parseNumber } from '@core/numbers';
import { Curtain } from '@core/outputs/outputs';
import { Notice } from '../../rule-editor';
import { ConfigStore } from '../../store/config-store';
import {
  Delays,
  WeatherLight,
  WeatherRule,
  WeatherRules,
  curtainOf,
  hasDarkness,
} from './weather-light';

/** In what the editions differ about curtains that follow the outdoor light. */
export interface WeatherLightPolicy {
  /**
   * Stands for the start and the end of the daily window when no full clock time is stored.
   */
  readonly emptyTime: '' | '00:00';
  /** Deleting a segment empties the start of the next one. */
  readonly clearsStart: boolean;
  /**
   * If false, inStoredOrder leaves the segments in the order of the list and sorts only their
   * rules.
   */
  readonly sortsSegments: boolean;
  /** What is stored for the one mode removes what was stored for the other. */
  readonly clearsOtherMode: boolean;
  readonly hasMoreHeadings: boolean;

  segmentFault(start: string): string | undefined;
  delayFault(delays: Delays): string | undefined;
  /**
   * Only the pro policy looks at the offered curtains; the standard one goes by the fields of the
   * rule alone.
   */
  ruleFault(rule: WeatherRule, offered: readonly Curtain[]): Notice | undefined;
  /** Why it cannot be stored as it is. */
  fault(light: WeatherLight): Notice | undefined;
  stored(light: WeatherLight): Notice;
}

const NOTICE = '提示';
const STORED: Notice = ['成功', '已经成功写入内存，请到上一级完成提交起效'];
const NO_RULES: Notice = [NOTICE, '请输入控制逻辑'];
const NO_DARKNESS: Notice = [NOTICE, '请添加0光照的拉网配置'];

const isClockTime = (text: string) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text.trim());
const isMissing = (text: string) => parseNumber(text) === undefined;
/**
 * Zero passes. Text without a number counts as -1 and fails, so this test covers missing input
 * too, while isMissing lets '-2' through.
 */
const isPositive = (text: string) => (parseNumber(text) ?? -1) >= 0;

/**
 * The pairs are all built before the call, so each test must cope with values that an earlier pair
 * already refuses.
 */
function firstFault(...faults: readonly (readonly [isFault: boolean, notice: Notice])[]) {
  return faults.find(([isFault]) => isFault)?.[1];
}

function delayFault(isGood: (text: string) => boolean) {
  return ({ over_max_seconds, over_min_seconds }: Delays) => {
    // When both delays are bad, only the one for too much light is named.
    if (!isGood(over_max_seconds)) return '请输入光照过大时候的开关延时时间';
    return isGood(over_min_seconds) ? undefined : '请输入光照过小时候的开关延时时间';
  };
}

function hasPosition({ percent }: WeatherRule): boolean {
  return isPositive(percent) && Number(percent) <= 100;
}

function damagedRule(rules: WeatherRules, place: string): Notice | undefined {
  // The first bad rule is reported, counted from 1: index 1 is named as rule 2.
  const index = rules.values.findIndex(
    (rule) =>
      !isPositive(rule.lux) || !Number.isInteger(parseNumber(rule.netid)) || !hasPosition(rule),
  );
  return index < 0 ? undefined : ['配置数值错误', `${place}的第 ${index + 1} 条光照规则无效`];
}

function segmentsFault({ segments }: WeatherLight): Notice | undefined {
  const incomplete = (text: string): Notice => ['配置不完整', text];
  // A start whose first index lies before its own is a repeat: of two segments at 06:00, the
  // second trips the check.
  const starts = segments.values.map(({ start_time }) => start_time);
  if (starts.length === 0) return incomplete('请至少添加一个光照控制时间段');
  // One segment is checked to its end before the next is looked at, and damaged rules are named
  // before a missing 0 lux rule.
  for (const [i, segment] of segments.values.entries()) {
    const place = `第 ${i + 1} 个时间段`;
    const fault =
      firstFault(
        [!isClockTime(segment.start_time), incomplete(`${place}缺少有效开始时间`)],
        [
          starts.indexOf(segment.start_time) < i,
          incomplete('光照控制时间段不能使用重复的开始时间'),
        ],
        [
          !isPositive(segment.over_max_seconds) || !isPositive(segment.over_min_seconds),
          ['配置数值错误', `${place}的延时时间无效`],
        ],
        [segment.rules.values.length === 0, incomplete(`${place}没有光照规则`)],
      ) ??
      damagedRule(segment.rules, place) ??
      firstFault([!hasDarkness(segment.rules), incomplete(`${place}缺少 0 lux 规则`)]);
    if (fault) return fault;
  }
  return undefined;
}

const pro: WeatherLightPolicy = {
  emptyTime: '',
  clearsStart: true,
  sortsSegments: true,
  clearsOtherMode: true,
  hasMoreHeadings: false,

  segmentFault: (start) => (isClockTime(start) ? undefined : '开始时间格式必须为 HH:mm'),
  delayFault: delayFault(isPositive),
  ruleFault: (rule, offered) => {
    // The number must belong to a known curtain and that curtain must be on offer: '11' is the
    // second in CURTAINS, and is refused if only the first is offered.
    const curtain = curtainOf(rule.netid);
    return firstFault(
      [
        !isPositive(rule.lux) || isMissing(rule.netid) || !hasPosition(rule),
        ['配置数值错误', '光照、设备和控制百分比必须填写有效数值'],
      ],
      [!curtain || !offered.includes(curtain), [NOTICE, '请选择有效的控制设备']],
    );
  },

  fault(light) {
    if (light.time_control === '1') return segmentsFault(light);
    const { rules, start_time, end_time, over_min_seconds, over_max_seconds } = light;
    // Comparing the times as text works because both have two-digit hours and minutes: '08:30'
    // sorts before '18:00'. Equal times make no window.
    const isWindow = isClockTime(start_time) && isClockTime(end_time) && start_time < end_time;
    return (
      firstFault(
        [
          !isPositive(over_min_seconds) || !isPositive(over_max_seconds),
          [NOTICE, '请输入有效的开关延时时间'],
        ],
        [!isWindow, [NOTICE, '开始时间必须小于结束时间']],
        [rules.values.length === 0, NO_RULES],
      ) ??
      damagedRule(rules, '光照控制') ??
      firstFault([!hasDarkness(rules), NO_DARKNESS])
    );
  },

  stored: () => STORED,
};

const standard: WeatherLightPolicy = {
  emptyTime: '00:00',
  clearsStart: false,
  sortsSegments: false,
  clearsOtherMode: false,
  hasMoreHeadings: true,

  segmentFault: () => undefined,
  delayFault: delayFault((text) => !isMissing(text)),
  ruleFault: ({ lux, netid, percent }) =>
    firstFault(
      [isMissing(lux), [NOTICE, '请输入光照条件']],
      [!isPositive(netid), [NOTICE, '请选择控制光照的网']],
      [isMissing(percent), [NOTICE, '请选择网需要到哪个位置']],
    ),

  fault(light) {
    if (light.time_control === '1') {
      // Here only the delays of the segments are checked, so an empty list passes.
      return light.segments.values.map(standard.delayFault).find((fault) => fault !== undefined);
    }
    return firstFault(
      [isMissing(light.over_min_seconds), [NOTICE, '请输入光照不足，延时开网的时间']],
      [isMissing(light.over_max_seconds), [NOTICE, '请输入光照过大时，延时关网的时间']],
      [light.start_time >= light.end_time, [NOTICE, '开始时间不能大于结束时间']],
      [light.rules.values.length === 0, NO_RULES],
      [!hasDarkness(light.rules), NO_DARKNESS],
    );
  },

  // The page form shows a plain string as a brief toast and a pair as a mention.
  stored: ({ time_control }) => (time_control === '1' ? '已经存入手机内存' : STORED),
};

export const POLICIES: Readonly<Record<ConfigStore['edition'], WeatherLightPolicy>> = {
  pro,
  standard,
};
