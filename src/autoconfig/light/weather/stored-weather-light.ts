/*
 * Translates between the numbered keys of the config store and the WeatherLight that the page
 * edits. Reading picks one of two key blocks by the stored mode and turns milliseconds into
 * seconds; writing does the reverse. To store, a caller first puts the light in order, then writes
 * that ordered light, and goes on with what asStored makes of the same one. Writing does not sort
 * by itself, so skipping the first step would store the rules as the page shows them, by rising
 * light.
 */
import { fromScaled, toScaled } from '@core/numbers';
import { Block, ConfigDraft, ConfigReader } from '../../store/config-store';
import { WorkingList } from '../../working-list';
import { WeatherLightPolicy } from './policies';
import {
  Delays,
  Segment,
  WeatherLight,
  WeatherRules,
  byLight,
  currentSegment,
} from './weather-light';

const DIRECT: Block = 'weatherlight.';
const SEGMENTS: Block = 'weatherillu.';
/**
 * readDelays takes the values apart by position, so this order must match the names there.
 */
const DELAYS = ['over_min_seconds', 'over_max_seconds'] as const;
/**
 * The curtain number is stored under another name than the field has, and both reading and writing
 * go through this table.
 */
const RULE = { lux: 'lux', netid: 'id', percent: 'percent' } as const;

/** Only what belongs to the stored mode is read. */
export function readWeatherLight(
  config: ConfigReader,
  { emptyTime }: WeatherLightPolicy,
): WeatherLight {
  // By segments, the delays at the top stay empty until openSegment fills them from the chosen
  // one.
  const light: WeatherLight = {
    time_control: '1',
    showEditPanel: false,
    segments: WorkingList.empty(),
    rules: WorkingList.empty(),
    over_min_seconds: '',
    over_max_seconds: '',
    start_time: emptyTime,
    end_time: emptyTime,
  };
  if (config.get(`${DIRECT}time`) === '1') {
    return {
      ...light,
      segments: WorkingList.read<Segment>(config, SEGMENTS, (segment) => ({
        start_time: readClock(config, `${segment}start`) ?? '',
        ...readDelays(config, segment),
        rules: readRules(config, `${segment}rule.`),
      })),
    };
  }
  // Any stored mode but '1', also none at all, is read as the daily window.
  return {
    ...light,
    time_control: '0',
    showEditPanel: true,
    ...readDelays(config, DIRECT),
    start_time: readClock(config, `${DIRECT}start`) ?? emptyTime,
    end_time: readClock(config, `${DIRECT}end`) ?? emptyTime,
    rules: readRules(config, DIRECT),
  };
}

function readClock(config: ConfigReader, name: string): string | undefined {
  const [hour, minute] = [config.get(`${name}_hour`), config.get(`${name}_minute`)];
  // Half a time counts as none: an hour without its minute gives undefined, and the caller puts
  // its own default.
  return hour === undefined || minute === undefined ? undefined : `${hour}:${minute}`;
}

function readDelays(config: ConfigReader, block: Block): Delays {
  const [over_min_seconds = '', over_max_seconds = ''] = DELAYS.map((key) =>
    fromScaled(config.get(block + key), 1000),
  );
  return { over_min_seconds, over_max_seconds };
}

function readRules(config: ConfigReader, list: Block): WeatherRules {
  return WorkingList.read(config, list, (rule) => ({
    lux: config.get(rule + RULE.lux) ?? '',
    netid: config.get(rule + RULE.netid) ?? '',
    percent: config.get(rule + RULE.percent) ?? '',
  }));
}

/** In the order in which it is stored: rules by falling light, and segments by their start if the edition wants it. */
export function inStoredOrder(light: WeatherLight, policy: WeatherLightPolicy): WeatherLight {
  // byLight sorts upwards, so swapping its arguments gives falling light: 800, 300, 0.
  const falling = (rules: WeatherRules) => rules.sort((a, b) => byLight(b, a));
  if (light.time_control === '0') return { ...light, rules: falling(light.rules) };
  // Sorting can move the chosen segment, so the segment itself is remembered, not its position.
  const chosen = currentSegment(light);
  const segments = policy.sortsSegments
    ? light.segments.sort((a, b) => a.start_time.localeCompare(b.start_time, 'en'))
    : light.segments;
  // Must come before the map below, which makes new objects that indexOf could not match with the
  // chosen one. If 06:00 moves from index 1 to 0, current follows it.
  const current = chosen && segments.values.indexOf(chosen);
  const sorted = segments.map((segment) => ({ ...segment, rules: falling(segment.rules) }));
  return { ...light, segments: sorted, current };
}

export function writeWeatherLight(
  draft: ConfigDraft,
  light: WeatherLight,
  { clearsOtherMode }: WeatherLightPolicy,
): void {
  draft.set('weatherlight', '1');
  draft.set(`${DIRECT}time`, light.time_control);
  if (light.time_control === '0') {
    writeDelays(draft, DIRECT, light);
    writeClock(draft, `${DIRECT}start`, light.start_time);
    writeClock(draft, `${DIRECT}end`, light.end_time);
    writeRules(draft, DIRECT, light.rules);
  } else {
    light.segments.write(draft, SEGMENTS, (item, segment) => {
      writeDelays(draft, item, segment);
      writeClock(draft, `${item}start`, segment.start_time);
      writeRules(draft, `${item}rule.`, segment.rules);
    });
  }
  // Only the size of the other list goes to 0. Leaving the daily window thus drops its rules but
  // not its clock times or delays.
  if (clearsOtherMode) draft.set(`${light.time_control === '0' ? SEGMENTS : DIRECT}size`, 0);
}

function writeClock(draft: ConfigDraft, name: string, time: string): void {
  // '08:30' is stored as '08' and '30' under two keys.
  const [hour, minute] = time.split(':');
  draft.setOptional(`${name}_hour`, hour);
  draft.setOptional(`${name}_minute`, minute);
}

function writeDelays(draft: ConfigDraft, block: Block, delays: Delays): void {
  // Seconds become milliseconds: '1.5' is stored as 1500.
  for (const key of DELAYS) draft.setOptional(block + key, toScaled(delays[key], 1000));
}

function writeRules(draft: ConfigDraft, list: Block, rules: WeatherRules): void {
  rules.write(draft, list, (item, rule) => {
    for (const field of ['lux', 'netid', 'percent'] as const) {
      draft.setOptional(item + RULE[field], rule[field]);
    }
  });
}

/** To go on with after it was stored. */
export function asStored(light: WeatherLight): WeatherLight {
  // Only the list of the mode that was written is treated as written; the other one was not
  // stored.
  if (light.time_control === '0') return { ...light, rules: light.rules.asWritten() };
  // Each segment holds a list of rules of its own, which was written as well and needs the same
  // step.
  const segments = light.segments.asWritten((segment) => ({
    ...segment,
    rules: segment.rules.asWritten(),
  }));
  return { ...light, segments };
}
