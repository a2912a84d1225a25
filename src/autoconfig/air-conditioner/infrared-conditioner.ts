import { parseNumber } from '@core/numbers';
import { IrAcStatus } from '@core/services/configuration-commands';
import { AC_MODES, WIND_SPEEDS, wordOf } from '../air-conditioner-codes';
import { Block, ConfigDraft, ConfigReader, ConfigStore } from '../store/config-store';
import { WorkingList } from '../working-list';

/**
 * The settings of a controller that drives an air conditioner by infrared. Numbers and names stand as typed,
 * `model` and `wind` as the stored codes.
 */
export interface IrSettings {
  readonly address: string;
  readonly name: string;
  readonly model: string;
  /** Whole degrees */
  readonly temp: string;
  readonly wind: string;
}

interface IrAirConditioner extends IrSettings {
  /** The unit's state in words; '' until it has been asked for. */
  readonly status: string;
}

export const NO_SETTINGS: IrSettings = { address: '', name: '', model: '', temp: '', wind: '' };

const KEYS = ['address', 'name', 'temp', 'model', 'wind'] as const;

/**
 * The settings that the page writes. In the pro edition it only writes which unit it is: how the unit runs
 * stays as stored.
 */
const WRITTEN: Record<ConfigStore['edition'], readonly (keyof IrSettings)[]> = {
  standard: KEYS,
  pro: ['address', 'name'],
};

export function readConditioners(config: ConfigReader): WorkingList<IrAirConditioner> {
  return WorkingList.read(config, 'irac.', (item: Block) => {
    const settings = KEYS.map((key) => [key, config.get(item + key) ?? '']);
    return { ...NO_SETTINGS, ...Object.fromEntries(settings), status: '' };
  });
}

export function writeConditioners(
  draft: ConfigDraft,
  list: WorkingList<IrAirConditioner>,
  edition: ConfigStore['edition'],
): void {
  list.write(draft, 'irac.', (item, conditioner) => {
    for (const key of WRITTEN[edition]) draft.set(item + key, conditioner[key]);
  });
}

/** Returns a test for units with this address: "03" and "3" are the same one. */
export function hasAddress(address: string): (other: { address: string }) => boolean {
  const number = parseNumber(address);
  return (other) => number !== undefined && parseNumber(other.address) === number;
}

export const ADDRESS_MISSING = '请输入红外控制器的地址';

/** Messages name a unit by its address: without one they would reach no unit, or all of them. */
export function isAddress(text: string): boolean {
  return parseNumber(text) !== undefined;
}

export function settingsFault({ address, name, temp }: IrSettings): string | undefined {
  if (!isAddress(address)) return ADDRESS_MISSING;
  if (name.trim() === '') return '请输入名称';
  return temp.trim() !== '' && parseNumber(temp) === undefined ? '请输入温度' : undefined;
}

/** Why the unit cannot be switched on with these settings. */
export function startFault({ model, temp, wind }: IrSettings): string | undefined {
  if (wordOf(AC_MODES, model) === '') return '请选择模式';
  if (parseNumber(temp) === undefined) return '请输入温度';
  return wordOf(WIND_SPEEDS, wind) === '' ? '请选择风速' : undefined;
}

/** Puts each report into the first unit of its address. Units without a report keep their status. */
export function withStatus(
  list: WorkingList<IrAirConditioner>,
  reports: readonly IrAcStatus[],
): WorkingList<IrAirConditioner> {
  return reports.reduce((all, report) => {
    const position = all.values.findIndex(hasAddress(report.address));
    const unit = all.values[position];
    return unit ? all.replace(position, { ...unit, status: statusText(report) }) : all;
  }, list);
}

const STATES = ['自动', '手动开', '手动关'];
const POWERS = ['关机', '开机'];

export function statusText(report: IrAcStatus): string {
  const state = [
    wordOf(STATES, report.status, '状态:'),
    wordOf(AC_MODES, report.mode, '模式:'),
    `温度:${report.temperature}℃`,
    `风速:${wordOf(WIND_SPEEDS, report.wind)}`,
    wordOf(POWERS, report.power, '当前'),
  ].join(',');
  return report.fault === undefined ? state : `${state},\n异常:${report.fault}`;
}
