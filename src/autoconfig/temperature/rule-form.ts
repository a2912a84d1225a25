import { DeviceSwitchCode } from '@core/outputs/device-switch-code';

/** A rule in the form: °C and % as typed, and the outputs of a forced rule. */
export interface RuleForm {
  readonly temperature: string;
  readonly cancel_temperature: string;
  readonly humi: string;
  readonly cancel_humi: string;
  readonly code: DeviceSwitchCode;
}

export type RuleValue = Exclude<keyof RuleForm, 'code'>;
