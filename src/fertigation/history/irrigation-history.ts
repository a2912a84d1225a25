/** One valve as the history names it */
export interface HistoryValve {
  readonly id: string;
  readonly name: string;
}

/** One irrigation, or all of one month. Values are the machine's own: EC in µS/cm, pH in tenths. */
export interface IrrigationRow {
  readonly valve: string;
  /** `yyyyMMdd HH:mm:ss` */
  readonly date: string;
  readonly times: string;
  readonly seconds: string;
  readonly litres: string;
  readonly ec: string;
  readonly ph: string;
  readonly isAutomatic: boolean;
}

/** What stands before the first row */
const HEAD = 3;

const rowsOf = (body: string) =>
  body
    .slice(HEAD)
    .split('^')
    .filter((row) => row.trim() !== '')
    .map((row) => row.split('|'));

export function readHistoryValves(body: string): HistoryValve[] {
  return rowsOf(body).map(([id = '', name = '']) => ({ id, name }));
}

/** Reads up to the first row that is none: `isWhole` is false then. */
export function readIrrigations(body: string): { rows: IrrigationRow[]; isWhole: boolean } {
  const all = rowsOf(body);
  const broken = all.findIndex((fields) => fields.length < 3);
  const whole = broken < 0 ? all : all.slice(0, broken);
  const rows = whole.map(([, valve = '', date = '', times = '', ...values]) => {
    const [seconds = '', litres = '', ec = '', ph = '', type] = values;
    return { valve, date, times, seconds, litres, ec, ph, isAutomatic: type === '0' };
  });
  return { rows, isWhole: broken < 0 };
}

/** Month and day, and below them the time */
export function shortDate({ date }: IrrigationRow): string {
  return `${date.slice(4, 8)}\n${date.slice(9, 14)}`;
}

/** The day, and below it the time */
export function longDate({ date }: IrrigationRow): string {
  return `${date.slice(0, 8)}\n${date.slice(9, 17)}`;
}
