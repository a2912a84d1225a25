import { NumberValidator } from '@core/numbers';
import { WaterJobOperation } from '@core/services/configuration-commands';

/** Opens a valve on one day. */
export interface TimedJob {
  /** "01" to "10" */
  readonly valve: string;
  /** `yyyy-MM-dd` */
  readonly day: string;
  /** `HH:mm` */
  readonly start: string;
  readonly end: string;
}

export const NO_JOB: TimedJob = { valve: '', day: '', start: '00:00', end: '00:00' };

/** `yyyyMMdd`, as controllers and lists write it. */
export const dayCode = (day: string) => day.replaceAll('-', '');

const isSameDay = (one: TimedJob, other: TimedJob) =>
  one.valve === other.valve && one.day === other.day;

/** One that lies within a listed job is no conflict: that is how a job is made shorter. */
function collides(job: TimedJob, other: TimedJob): boolean {
  return (
    isSameDay(job, other) &&
    ((job.start <= other.start && job.end > other.start) ||
      (job.start < other.end && job.end >= other.end))
  );
}

/** Why the job cannot be added to those listed. */
export function jobFault(job: TimedJob, jobs: readonly TimedJob[]): string | undefined {
  if (!job.valve) return '请选择浇水设备';
  if (!job.day) return '请选择浇水日期';
  if (!job.start) return '请选择任务开始时间';
  if (!job.end) return '请选择任务结束时间';
  if (job.start > job.end) return '开始时间不能大于结束时间';
  if (job.start === job.end) return '开始时间不能等于结束时间';
  return jobs.some((other) => collides(job, other)) ? '这段时间内的浇水条件已经存在！' : undefined;
}

const LONGEST_CYCLE = 30;
/** A longer number would be cut on its way to another one. */
const MOST_COPIES = 999_999_999;

/** Why a job cannot be copied every `cycle` days, `copies` times. */
export function copyFault(cycle: string, copies: string): string | undefined {
  const isCount = (text: string) => NumberValidator.isIntegerWithinMaxMin(text, 1, MOST_COPIES);
  if (!isCount(cycle) || !isCount(copies)) return '请输入正确的拷贝参数';
  return Number(cycle) > LONGEST_CYCLE ? '拷贝周期不能大于30天' : undefined;
}

/** How a message names the job, its entries in the order that controllers are used to. */
export function jobText(
  operation: WaterJobOperation,
  { start, end }: TimedJob,
): ReadonlyMap<string, string> {
  const size = ['job.size', '1'] as const;
  switch (operation) {
    case 'delete':
      return new Map([['job.size', '0']]);
    case 'copy':
      return new Map([['job.1.start', start], size, ['job.1.end', end]]);
    case 'clearLater':
      return new Map([['job.1.end', end], size, ['job.1.start', start]]);
    case 'add':
    case 'postpone':
      return new Map([['job.1.end', `${end}:00`], size, ['job.1.start', `${start}:00`]]);
  }
}

/** What to say when the valve has no job on the day that was looked up. */
export function noJobText({ valve, day }: TimedJob, otherDays: readonly string[]): string {
  if (otherDays.length === 0) return `${valve}号浇水设备在任何日期都没有设置任务！`;
  const days = otherDays.map((other) => `${other} `).join('');
  return `${valve}号浇水设备在 ${dayCode(day)}日没有设置任务！\n${valve}号浇水设备在 ${days} 日期才有任务`;
}
