import { CurtainField } from '@core/outputs/outputs';
import { TemporarySwitch } from './settings';

/** Side by side: fans on the left, water curtains on the right. */
export const SWITCH_ROWS: readonly TemporarySwitch[] = [
  'fan1',
  'curton1',
  'fan2',
  'curton2',
  'fan3',
];

export const CURTAIN_ROWS: readonly CurtainField[] = [
  'outnet',
  'innet',
  'keepwarm',
  'sky',
  'side',
  'keepwarm2',
  'ext1',
  'ext2',
  'spare1',
  'spare2',
  'spare3',
];
