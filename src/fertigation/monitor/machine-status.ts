import { currentLanguage } from '@core/i18n/language';
import { MachineStatus } from '@core/machine-diagram/machine-view';
import { fromScaled, parseNumber } from '@core/numbers';
import { FAULTS, MODES, SENSOR_FAULTS, SILENT, UNKNOWN, WARNING } from './machine-status.texts';

export interface MachineReport extends MachineStatus {
  /** What is wrong, in words; empty while all is well. */
  fault: string;
}

const LEAST_FIELDS = 12;
/** The slot of the machine's own faults; each of the others is a part that does not answer. */
const FAULT_SLOT = 13;

const IDLE = 0;
const DILUTION = 3;
const DEBUGGING = 8;

/** Reads the fields of a machine's status; undefined for any other answer. */
export function readMachineReport(fields: readonly string[]): MachineReport | undefined {
  if (fields.length < LEAST_FIELDS) return undefined;
  const field = (index: number) => fields[index] ?? '';
  const outputs = flags(field(9));
  const faults = field(10).split('^');
  const mode = parseNumber(field(11));
  const extension = flags(field(25));
  // Tests drive the return water by the output behind those that report faults.
  const returnsWater = mode === DEBUGGING && (outputs[faults.length] ?? false);
  return {
    fault: faultText(faults),
    isRun: mode !== undefined && mode !== IDLE,
    desc: modeText(field(11)),
    machine_ec: parseNumber(fromScaled(field(1), 1000))?.toFixed(2) ?? '',
    machine_tempreture: fromScaled(field(2), 10),
    machine_water_high: parseNumber(field(3)) ?? NaN,
    machine_ph: fromScaled(field(4), 10),
    outputs,
    isExt: [25, 26, 27, 28].some((index) => field(index) !== ''),
    mRecyclePumpOn: returnsWater,
    mRecycleSwitcherOn: returnsWater,
    mWaterPumpOn: extension[0] ?? false,
    mWaterSwitcherOn: extension[2] ?? false,
    // Diluting by fixed shares aims at no EC: the field holds the share of water then.
    mtarget_ec: mode === DILUTION ? NONE : fromScaled(field(12), 1000) || NONE,
    mtarget_ph: (parseNumber(field(13)) ?? -1) < 0 ? NONE : fromScaled(field(13), 10),
    mscale: [15, 16, 17, 26, 27, 28].map((index) => field(index) || '0'),
  };
}

/** What a machine showed before it fell silent: its last readings, and nothing that moves. */
export function asSilent(report: MachineReport, since: string): MachineReport {
  return {
    ...report,
    isRun: false,
    desc: SILENT[language()].replace('%', since),
    outputs: [],
    mRecyclePumpOn: false,
    mRecycleSwitcherOn: false,
    mWaterPumpOn: false,
    mWaterSwitcherOn: false,
  };
}

const NONE = '--';

function flags(text: string): boolean[] {
  return [...text].map((character) => character === '1');
}

const language = () => (currentLanguage() === 'en' ? 1 : 0);

function modeText(mode: string): string {
  return MODES[mode.trim()]?.[language()] ?? UNKNOWN[language()] + mode;
}

function faultText(slots: readonly string[]): string {
  const text = slots.map((code, slot) => slotText(slot, parseNumber(code) ?? 0)).join('');
  return text && WARNING[language()] + text;
}

function slotText(slot: number, code: number): string {
  if (code <= 0) return '';
  if (slot !== FAULT_SLOT) return SENSOR_FAULTS[slot]?.[language()] ?? '';
  return FAULTS[code]?.[language()] ?? UNKNOWN[language()] + code;
}
