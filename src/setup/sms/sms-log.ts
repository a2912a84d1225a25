/** One text message that the site's alarm service has sent, as it noted it. */
export interface SmsLogEntry {
  readonly time: string;
  readonly mobile: string;
  readonly content: string;
  readonly result: string;
}

/** One file for each day: `day` is `yyyy-MM-dd`. */
export function smsLogPath(day: string): string {
  const date = day.replaceAll('-', '');
  return `data/sms/${date.slice(0, 6)}/${date}.dat`;
}

export function readSmsLog(lines: readonly string[]): SmsLogEntry[] {
  return lines
    .filter((line) => line !== '' && line !== '#$')
    .map((line) => {
      const [time = '', mobile = '', content = '', result = ''] = line.split('|');
      return { time, mobile, content, result };
    });
}
