import { parseNumber } from '@core/numbers';
import { CURTAINS, Curtain } from '@core/outputs/outputs';
import { WorkingList } from '../../working-list';

/** Up from this outdoor light the curtain goes to the position. */
export interface WeatherRule {
  /** As typed or stored, in lux. */
  readonly lux: string;
  /** The number that these rules give the curtain: 10 to 20. */
  readonly netid: string;
  /** In tenths of the curtain's way. */
  readonly percent: string;
}

export type WeatherRules = WorkingList<WeatherRule>;

/** In seconds, as typed. */
export interface Delays {
  readonly over_min_seconds: string;
  readonly over_max_seconds: string;
}

/** A part of the day with rules of its own; it lasts until the next one starts. */
export interface Segment extends Delays {
  /** `HH:mm` */
  readonly start_time: string;
  readonly rules: WeatherRules;
}

/** "0": one list of rules within a daily window; "1": a list for each segment of the day. */
export type Mode = '0' | '1';

/** All that the page edits before it is stored. It never changes: each edit gives another one. */
export interface WeatherLight extends Delays {
  readonly time_control: Mode;
  /** The rules and delays are in sight; by segments only once one was opened. */
  readonly showEditPanel: boolean;
  readonly segments: WorkingList<Segment>;
  /** Position of the chosen segment. */
  readonly current?: number;
  /** Those of the daily window. */
  readonly rules: WeatherRules;
  readonly start_time: string;
  readonly end_time: string;
}

const FIRST_ID = 10;

export const curtainId = (curtain: Curtain) => CURTAINS.indexOf(curtain) + FIRST_ID;

export function curtainOf(id: string): Curtain | undefined {
  return CURTAINS.find((curtain) => curtainId(curtain) === parseNumber(id));
}

export function currentSegment({ segments, current }: WeatherLight): Segment | undefined {
  return current === undefined ? undefined : segments.values[current];
}

export function shownRules(light: WeatherLight): WeatherRules {
  if (light.time_control === '0') return light.rules;
  return currentSegment(light)?.rules ?? WorkingList.empty();
}

/** What was shown for a segment stays on screen for the daily window, as new rules. */
export function withMode(shown: WeatherLight, time_control: Mode): WeatherLight {
  const light = keepDelays(shown);
  if (time_control === '1') return { ...light, time_control, showEditPanel: false };
  const isTakenOver = light.time_control === '1' && light.showEditPanel;
  const rules = isTakenOver ? WorkingList.of(shownRules(light).values) : light.rules;
  return { ...light, time_control, showEditPanel: true, rules };
}

/** The delays typed for the segment before stay its own. */
export function openSegment(shown: WeatherLight, current: number): WeatherLight {
  const light = keepDelays(shown);
  const { over_min_seconds = '', over_max_seconds = '' } = light.segments.values[current] ?? {};
  return { ...light, current, over_min_seconds, over_max_seconds, showEditPanel: true };
}

export function addSegment(light: WeatherLight, start_time: string): WeatherLight {
  const segment: Segment = {
    start_time,
    over_min_seconds: '',
    over_max_seconds: '',
    rules: WorkingList.empty(),
  };
  return { ...light, segments: light.segments.add(segment) };
}

export function startSegmentAt(light: WeatherLight, start_time: string): WeatherLight {
  return changeSegment(light, { start_time });
}

export function removeSegment(light: WeatherLight): WeatherLight {
  if (light.current === undefined) return light;
  const segments = light.segments.remove(light.current);
  return { ...light, segments, current: undefined, over_min_seconds: '', over_max_seconds: '' };
}

/** The delays on screen become those of the chosen segment, if they are its own. */
export function keepDelays(light: WeatherLight): WeatherLight {
  if (light.time_control === '0' || !light.showEditPanel) return light;
  const { over_min_seconds, over_max_seconds } = light;
  return changeSegment(light, { over_min_seconds, over_max_seconds });
}

export function withRules(light: WeatherLight, rules: WeatherRules): WeatherLight {
  return light.time_control === '0' ? { ...light, rules } : changeSegment(light, { rules });
}

function changeSegment(light: WeatherLight, part: Partial<Segment>): WeatherLight {
  const segment = currentSegment(light);
  if (light.current === undefined || !segment) return light;
  return { ...light, segments: light.segments.replace(light.current, { ...segment, ...part }) };
}

export function isForSame(one: WeatherRule, other: WeatherRule): boolean {
  return Number(one.lux) === Number(other.lux) && Number(one.netid) === Number(other.netid);
}

/** One curtain has one position for each light. */
export function putRule(rules: WeatherRules, rule: WeatherRule): WeatherRules {
  return rules.add(rule, (other) => isForSame(rule, other)).sort(byLight);
}

/** The rule takes the place of the one that it was, and of any other for the same light and curtain. */
export function correctRule(
  rules: WeatherRules,
  old: WeatherRule,
  rule: WeatherRule,
): WeatherRules {
  const corrected = rules.replace(rules.values.indexOf(old), rule);
  const other = corrected.values.findIndex((one) => one !== rule && isForSame(rule, one));
  return (other < 0 ? corrected : corrected.remove(other)).sort(byLight);
}

export function byLight(one: WeatherRule, other: WeatherRule): number {
  return (parseNumber(one.lux) ?? 0) - (parseNumber(other.lux) ?? 0);
}

/** What of it is stored: the rest says what is on the screen. */
export function contentOf(light: WeatherLight): Partial<WeatherLight> {
  const { time_control, segments, rules, ...others } = keepDelays(light);
  if (time_control === '1') return { time_control, segments };
  const { over_min_seconds, over_max_seconds, start_time, end_time } = others;
  return { time_control, rules, over_min_seconds, over_max_seconds, start_time, end_time };
}

/** Without a rule for darkness the curtains would stay as the evening found them. */
export function hasDarkness(rules: WeatherRules): boolean {
  return rules.values.some(({ lux }) => parseNumber(lux) === 0);
}
