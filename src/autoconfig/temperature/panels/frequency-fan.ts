/*
 * Converts a period's fan settings between typed text and the scaled numbers in the configuration,
 * with a check to run before writing.
 */
import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { Block, ConfigDraft, ConfigReader } from '../../store/config-store';

/** A period's fan with a variable speed, as typed: °C and Hz. */
export interface FrequencyFan {
  readonly start_temp: string;
  readonly stop_frequency: string;
}

/**
 * Tenths of a degree and hundredths of a hertz: 255 reads as 25.5, 3000 as 30.
 */
export function readFrequencyFan(config: ConfigReader, period: Block): FrequencyFan {
  return {
    start_temp: fromScaled(config.get(`${period}target_temperature`), 10),
    stop_frequency: fromScaled(config.get(`${period}stop_frequency`), 100),
  };
}

/**
 * A frequency that is no number counts as -1, so one comparison refuses both unreadable and
 * negative input.
 */
export function frequencyFanFault({ start_temp, stop_frequency }: FrequencyFan) {
  if (parseNumber(start_temp) === undefined) return '请输入启动温度!';
  return (parseNumber(stop_frequency) ?? -1) < 0 ? '请输入停止频率!' : undefined;
}

/** For settings without a fault. */
export function writeFrequencyFan(draft: ConfigDraft, period: Block, edit: FrequencyFan): void {
  draft.setOptional(`${period}target_temperature`, toScaled(edit.start_temp, 10));
  draft.setOptional(`${period}stop_frequency`, toScaled(edit.stop_frequency, 100));
}
