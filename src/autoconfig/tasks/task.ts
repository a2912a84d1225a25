import { parseNumber, fromScaled, toScaled } from '@core/numbers';
import {
  DeviceSwitchCode,
  EMPTY_SWITCH_CODE,
  orderFor,
  readSwitchCode,
} from '@core/outputs/device-switch-code';
import { Block, ConfigDraft, ConfigReader } from '../store/config-store';
import { writeNumber } from '../stored-number';
import { readTime } from '../stored-time';
import { SENSOR_CONDITIONS, SensorCondition } from './sensor-conditions';
import { CURTAIN_CONDITIONS, TASK_CURTAINS, TaskOutputs, awaitedTenths } from './task-outputs';

export const TASKS: Block = 'triggerjob.';

/** A task as its form holds it, with numbers as they were typed. */
export interface Task extends TaskOutputs {
  readonly jobid: string;
  readonly jobname: string;
  /** `HH:mm:ss`, or '' */
  readonly start_time: string;
  readonly end_time: string;
  readonly daytimes: 'once_a_day' | 'repeat';
  readonly break_seconds: string;
  readonly delay_seconds: string;
  readonly check_condition: boolean;
  readonly valid: 'rb_valid' | 'rb_unvalid';
  readonly trig_type: 'trig_ontime' | 'trig_bycond';
  /** By their keys; those that were never set are left out. */
  readonly conditions: Readonly<Record<string, Condition>>;
}

export interface Condition {
  readonly on: boolean;
  /** As many as the condition has limits. */
  readonly limits: readonly string[];
}

export const NO_CONDITION: Condition = { on: false, limits: ['', ''] };

export const EMPTY_TASK: Task = {
  jobid: '',
  jobname: '',
  start_time: '',
  end_time: '',
  daytimes: 'once_a_day',
  break_seconds: '',
  delay_seconds: '',
  check_condition: false,
  valid: 'rb_valid',
  trig_type: 'trig_bycond',
  conditions: {},
  switcher: EMPTY_SWITCH_CODE,
  moved: new Set(),
  awaited: new Set(),
};

/** The codes of all tasks, by which the controller reports their states; undefined where there is none. */
export function taskCodes(config: ConfigReader): (string | undefined)[] {
  return Array.from({ length: config.count(TASKS) }, (_, i) => config.get(`${TASKS}${i + 1}.id`));
}

/** A task without a start or end gets `missingTime`. */
export function readTask(config: ConfigReader, number: number, missingTime: string): Task {
  const get = (key: string) => config.get(`${TASKS}${number}.${key}`);
  const isRepeated = get('period_type') !== '0';
  const isConditional = get('trigger_type') === '2';
  const switcher = readTaskCode(get('switcher'));
  const curtains = TASK_CURTAINS.map(({ field }) => field);
  return {
    jobid: get('id') ?? '',
    jobname: get('name') ?? '',
    start_time: readTime(get('start') || missingTime),
    end_time: readTime(get('end') || missingTime),
    daytimes: isRepeated ? 'repeat' : 'once_a_day',
    break_seconds: isRepeated ? (get('period') ?? '') : '',
    delay_seconds: get('delay_second') ?? '',
    check_condition: (get('check_condition') ?? '0') !== '0',
    valid: get('valid') === '1' ? 'rb_unvalid' : 'rb_valid',
    trig_type: get('trigger_type') === '1' ? 'trig_ontime' : 'trig_bycond',
    conditions: Object.fromEntries(
      isConditional ? SENSOR_CONDITIONS.map((one) => [one.key, readCondition(get, one)]) : [],
    ),
    switcher,
    moved: new Set(
      TASK_CURTAINS.filter((curtain) => orderFor(switcher, curtain) !== 'Z').map(
        ({ field }) => field,
      ),
    ),
    awaited: new Set(curtains.filter((field) => isAwaited(get, CURTAIN_CONDITIONS[field]))),
  };
}

type Get = (key: string) => string | undefined;

function readCondition(get: Get, { key, limits, scale }: SensorCondition): Condition {
  if (get(`${key}.on`) !== '1') return NO_CONDITION;
  const shown = (stored = '') => (scale === 1 ? stored : fromScaled(stored, scale));
  return { on: true, limits: limits.map((limit) => shown(get(`${key}.${limit}`))) };
}

function isAwaited(get: Get, key: string): boolean {
  const tenths = parseNumber(get(`${key}.value`));
  return get(key) === '1' && tenths !== undefined && tenths >= 0 && tenths <= 10;
}

const CURTAIN_PLACES = TASK_CURTAINS.map(({ position }) => position);

/** Tasks have a say over every switch; one without a control keeps its "1". */
function readTaskCode(stored?: string): DeviceSwitchCode {
  return Array.from(readSwitchCode(stored), (order, place) =>
    order === '1' || CURTAIN_PLACES.includes(place) ? order : '0',
  ).join('');
}

/**
 * Stores a task that has passed its checks. What the task no longer uses, such as the interval of one that
 * runs once a day, is kept or removed.
 */
export function writeTask(
  draft: ConfigDraft,
  number: number,
  task: Task,
  keepsUnused: boolean,
): void {
  const block = `${TASKS}${number}.`;
  const set = (key: string, value: string | boolean) =>
    draft.set(block + key, typeof value === 'string' ? value : value ? '1' : '0');
  const drop = (key: string) => {
    if (!keepsUnused) draft.remove(block + key);
  };

  set('id', task.jobid);
  set('name', task.jobname);
  set('start', task.start_time);
  set('end', task.end_time);
  set('period_type', task.daytimes === 'repeat');
  if (task.daytimes === 'repeat') writeNumber(draft, `${block}period`, task.break_seconds);
  else drop('period');
  set('valid', task.valid === 'rb_unvalid');
  writeNumber(draft, `${block}delay_second`, task.delay_seconds);
  set('check_condition', task.check_condition);
  set('switcher', task.switcher);

  set('trigger_type', task.trig_type === 'trig_ontime' ? '1' : '2');
  if (task.trig_type === 'trig_bycond') {
    for (const { key, limits, scale } of SENSOR_CONDITIONS) {
      const { on, limits: typed } = task.conditions[key] ?? NO_CONDITION;
      set(`${key}.on`, on);
      if (!on) continue;
      limits.forEach((limit, i) => {
        // Where an empty limit is allowed, it means 0.
        const text = typed[i]?.trim() || '0';
        if (scale === 1) writeNumber(draft, `${block}${key}.${limit}`, text);
        else set(`${key}.${limit}`, toScaled(text, scale)!);
      });
    }
  }

  for (const curtain of TASK_CURTAINS) {
    const key = CURTAIN_CONDITIONS[curtain.field];
    const tenths = awaitedTenths(task, curtain);
    set(key, tenths !== undefined);
    if (tenths === undefined) drop(`${key}.value`);
    else set(`${key}.value`, String(tenths));
  }
}

/**
 * The number by which the controller counts a task of the edited configuration; undefined when it does not
 * have it yet. Both lists hold the tasks' codes.
 */
export function numberOnController(
  onController: readonly string[],
  edited: readonly (string | undefined)[],
  number: number,
): number | undefined {
  const [code, there] = [edited[number - 1], onController[number - 1]];
  if (there === code) return number;
  const place = onController.findIndex((other) => other === code);
  if (place >= 0) return place + 1;
  // One that only got another code is still in its place.
  return there !== undefined && !edited.includes(there) ? number : undefined;
}
