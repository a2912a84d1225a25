import { fromScaled, parseNumber, toWholeScaled } from '@core/numbers';
import { AC_MODES } from '../../air-conditioner-codes';
import { Block, ConfigDraft, ConfigReader } from '../../store/config-store';
import { PanelPolicy } from './policies';

/** Each stored as its place in the list. */
export const RUN_MODES = ['不运行', '到点执行', '按温度'];
export const COMPARISONS = ['大于', '小于'];

/** A temperature is undefined while the period has none and nothing was typed; '' was emptied by hand. */
type Temperature = string | undefined;

/** How a period drives the air conditioner that listens to infrared commands. */
export interface AirConditioner {
  /** '' while none is chosen, as all choices. */
  readonly irac_how_run: string;
  readonly irac_lt_temp: string;
  readonly irac_start_temp: Temperature;
  readonly irac_lt_stop_temp: string;
  readonly irac_stop_temp: Temperature;
  /** 0 does not start it. */
  readonly irAcTemp: Temperature;
  readonly irAcModel: string;
  readonly irAcWind: string;
}

export function readAirConditioner(config: ConfigReader, period: Block): AirConditioner {
  const text = (key: string) => config.get(period + key) ?? '';
  const temperature = (key: string) => fromScaled(config.get(period + key), 10) || undefined;
  const start = text('iraclt');
  return {
    irac_how_run: text('irachow'),
    irac_lt_temp: start,
    irac_start_temp: temperature('irac_start_temp'),
    irac_lt_stop_temp: opposite(start),
    irac_stop_temp: temperature('irac_stop_temp'),
    irAcTemp: temperature('irAcTemp'),
    irAcModel: text('irAcModel'),
    irAcWind: text('irAcWind'),
  };
}

export function writeAirConditioner(
  draft: ConfigDraft,
  period: Block,
  edit: AirConditioner,
  policy: PanelPolicy,
): void {
  const tenths = (typed: Temperature) =>
    typed?.trim() === '' ? policy.emptiedTemperature : toWholeScaled(typed, 10);
  draft.set(`${period}irachow`, edit.irac_how_run);
  draft.setOptional(`${period}iraclt`, edit.irac_lt_temp);
  draft.setOptional(`${period}irac_start_temp`, tenths(edit.irac_start_temp));
  draft.setOptional(`${period}irac_lt_stop_temp`, edit.irac_lt_stop_temp);
  draft.setOptional(`${period}irac_stop_temp`, tenths(edit.irac_stop_temp));
  draft.setOptional(`${period}irAcTemp`, tenths(edit.irAcTemp));
  draft.setOptional(`${period}irAcModel`, edit.irAcModel);
  draft.setOptional(`${period}irAcWind`, edit.irAcWind);
}

/** Started on one side of its temperatures, the air conditioner must stop on the other. */
export function withStartCondition(edit: AirConditioner, start: string): AirConditioner {
  return { ...edit, irac_lt_temp: start, irac_lt_stop_temp: opposite(start) };
}

export function withStopCondition(edit: AirConditioner, stop: string): AirConditioner {
  return { ...edit, irac_lt_temp: opposite(stop), irac_lt_stop_temp: stop };
}

/** Cooling starts above a temperature, heating below one. */
export function withMode(edit: AirConditioner, irAcModel: string): AirConditioner {
  const mode = AC_MODES[Number(irAcModel)];
  const start = mode === '制冷' ? '0' : mode === '制热' ? '1' : undefined;
  return { ...(start ? withStartCondition(edit, start) : edit), irAcModel };
}

/** Why the settings cannot be stored as they are. */
export function airConditionerFault(
  edit: AirConditioner,
  { needsTemperatures }: PanelPolicy,
): string | undefined {
  const isWrong = (typed: Temperature) =>
    typed === undefined
      ? needsTemperatures
      : typed.trim() !== '' && parseNumber(typed) === undefined;
  const atStartOrByTemperature = ['1', '2'].includes(edit.irac_how_run);
  const byTemperature = edit.irac_how_run === '2';
  const faults: readonly [isFault: boolean, what: string][] = [
    [edit.irac_how_run === '', '控制模式选择'],
    [atStartOrByTemperature && !AC_MODES[Number(edit.irAcModel || NaN)], '空调控制模式选择'],
    [byTemperature && edit.irac_lt_temp === '', '启动空调的温度条件选择'],
    [byTemperature && isWrong(edit.irac_start_temp), '启动空调的温度'],
    [byTemperature && edit.irac_lt_stop_temp === '', '关闭空调的温度条件选择'],
    [byTemperature && isWrong(edit.irac_stop_temp), '关闭空调的温度'],
    [atStartOrByTemperature && isWrong(edit.irAcTemp), '空调的温度'],
    [atStartOrByTemperature && edit.irAcWind === '', '空调的风速'],
  ];
  const fault = faults.find(([isFault]) => isFault);
  return fault && `${fault[1]}不正确,请退出重新设置`;
}

function opposite(comparison: string): string {
  return comparison === '0' ? '1' : '0';
}
