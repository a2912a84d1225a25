import { breaksCaretText } from '@core/codec/caret-text';
import { timeText } from '@core/dates';
import { parseNumber } from '@core/numbers';
import { ConfigStore } from '../store/config-store';
import { CHECKED_CONDITIONS, SensorCondition } from './sensor-conditions';
import { NO_CONDITION, Task } from './task';
import { CURTAIN_CONDITIONS, TASK_CURTAINS, awaitedTenths } from './task-outputs';

type Fault = readonly [heading: string, text: string];

/** Why a task cannot be stored. `usedCodes` are those that a new task must not take. */
type Check = (task: Task, usedCodes: readonly (string | undefined)[]) => Fault | undefined;

/** In what the editions differ. All else about tasks is the same in both. */
interface TaskPolicy {
  /** Start and end of a new task. */
  newTime(): string;
  /** Start and end of a stored task that names none. */
  readonly missingTime: string;
  /** In the order in which faults are told. */
  readonly checks: readonly Check[];
  /** What a task no longer uses stays in the configuration. */
  readonly keepsUnused: boolean;
  /** The buttons for one task wait until it is chosen, and "refresh" stands in the page's header. */
  readonly needsChoice: boolean;
}

const notice = (text: string): Fault => ['提示', text];
const isBlank = (text: string) => text.trim() === '';
const isNumber = (text: string) => parseNumber(text) !== undefined;
const isDuration = (text: string) => (parseNumber(text) ?? -1) >= 0;

const missingEntry: Check = (task) => {
  if (isBlank(task.delay_seconds)) return ['请输入持续执行时间', ''];
  if (isBlank(task.jobid)) return ['请输入任务编码', ''];
  if (isBlank(task.jobname)) return ['请输入任务名称', ''];
  if (task.daytimes === 'repeat' && task.break_seconds === '') return ['请输入间隔时间', ''];
  return undefined;
};

const usedCode: Check = ({ jobid }, usedCodes) =>
  usedCodes.includes(jobid) ? ['已存在任务任务编号', `编号：${jobid}`] : undefined;

const endBeforeStart: Check = ({ start_time, end_time }) =>
  start_time > end_time ? ['不允许开始时间大于结束时间', ''] : undefined;

/** Standing nowhere in particular cannot be waited for. */
const awaitedWithoutPosition: Check = (task) => {
  const curtain = TASK_CURTAINS.find(
    (one) =>
      task.moved.has(one.field) &&
      task.awaited.has(one.field) &&
      awaitedTenths(task, one) === undefined,
  );
  if (!curtain) return undefined;
  return ['配置保存失败', `${CURTAIN_CONDITIONS[curtain.field]} 条件值必须是有效数值`];
};

function conditionLimits(
  upsideDown: (condition: SensorCondition) => Fault,
  { blankIsZero = false } = {},
): Check {
  return ({ trig_type, conditions }) => {
    if (trig_type !== 'trig_bycond') return undefined;
    for (const condition of CHECKED_CONDITIONS) {
      const { on, limits } = conditions[condition.key] ?? NO_CONDITION;
      if (!on) continue;
      const [start, end] = condition.limits.map((_, i) =>
        blankIsZero && isBlank(limits[i] ?? '') ? 0 : (parseNumber(limits[i]) ?? NaN),
      );
      if (Number.isNaN(start) || Number.isNaN(end)) return notice(condition.notNumeric);
      if (start !== undefined && end !== undefined && start > end) return upsideDown(condition);
    }
    return undefined;
  };
}

export const POLICIES: Readonly<Record<ConfigStore['edition'], TaskPolicy>> = {
  pro: {
    newTime: () => `${timeText(new Date())}:00`,
    missingTime: '',
    checks: [
      missingEntry,
      ({ start_time, end_time }) =>
        start_time && end_time ? undefined : notice('任务开始时间和结束时间格式必须为 HH:mm:ss'),
      endBeforeStart,
      (task) =>
        isDuration(task.delay_seconds) ? undefined : notice('任务延时秒数必须是非负有效数值'),
      (task) =>
        task.daytimes === 'once_a_day' || isDuration(task.break_seconds)
          ? undefined
          : notice('重复周期必须是非负有效数值'),
      conditionLimits(({ name }) => notice(`${name}的开始值不能大于结束值`)),
      usedCode,
      awaitedWithoutPosition,
    ],
    keepsUnused: false,
    needsChoice: true,
  },
  standard: {
    newTime: () => '00:00:00',
    missingTime: '00:00:00',
    checks: [
      missingEntry,
      ({ jobname }) => (breaksCaretText(jobname) ? notice('任务名称不能包含 ^ = #') : undefined),
      usedCode,
      ({ start_time }) => (start_time ? undefined : ['请输入开始时间', '']),
      ({ end_time }) => (end_time ? undefined : ['请输入结束时间', '']),
      (task) => (isNumber(task.delay_seconds) ? undefined : ['请输入持续执行时间', '']),
      (task) =>
        task.daytimes === 'once_a_day' || isNumber(task.break_seconds)
          ? undefined
          : ['请输入循环间隔时间', ''],
      endBeforeStart,
      conditionLimits(({ upsideDown }) => [upsideDown, ''], { blankIsZero: true }),
    ],
    keepsUnused: true,
    needsChoice: false,
  },
};
