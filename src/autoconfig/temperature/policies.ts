import { ConfigStore } from '../store/config-store';
import type { RuleValue } from './rule-form';

/** In what the editions differ. All else about periods and rules is the same in both. */
interface TemperaturePolicy {
  /** In the editors for a new period. */
  readonly firstTime: string;
  /** The editor for a new period closes also when the period was refused. */
  readonly closesOnRefusal: boolean;
  /** A period whose start is changed moves to its place in the day. */
  readonly sortsPeriods: boolean;
  /** Rules can also work with curtains; else each is edited as a forced one. */
  readonly hasCurtainModes: boolean;
  /** Said when one of a rule's values is typed but no number. */
  wrongNumber(field: RuleValue, typed: string): string;
}

export const POLICIES: Readonly<Record<ConfigStore['edition'], TemperaturePolicy>> = {
  pro: {
    firstTime: '',
    closesOnRefusal: false,
    sortsPeriods: true,
    hasCurtainModes: false,
    wrongNumber: () => '温湿度配置中包含无效数值',
  },
  standard: {
    firstTime: '00:00:00',
    closesOnRefusal: true,
    sortsPeriods: false,
    hasCurtainModes: true,
    wrongNumber: (field, typed) =>
      field === 'temperature' ? `温度不正确:${typed}` : `${VALUE_NAMES[field]}不正确:NaN`,
  },
};

const VALUE_NAMES: Readonly<Record<RuleValue, string>> = {
  temperature: '温度',
  cancel_temperature: '温度回差',
  humi: '湿度',
  cancel_humi: '湿度回差',
};
