/**
 * What a controller can be told to do in its configuration and by a temporary control: 16 outputs that
 * are on or off, and 11 curtains (nets, windows, films) that go to a position. Each has its place in the
 * 32 characters of a switch code.
 */

interface OutputRow {
  /** Its name in the records and messages of the app. */
  readonly field: string;
  /** Place in a switch code, from 0. */
  readonly position: number;
  /** Place of its name among the controller's device names, from 0. */
  readonly nameIndex: number;
  /** Not wired on every site: locked where its name says that it is a spare. */
  readonly maybeSpare?: boolean;
}

/** In the order in which screens show them. */
const SWITCHES = [
  { field: 'fan1', position: 0, nameIndex: 0 },
  { field: 'fan2', position: 1, nameIndex: 1 },
  { field: 'fan3', position: 11, nameIndex: 2 },
  { field: 'curton1', position: 4, nameIndex: 4 },
  { field: 'curton2', position: 5, nameIndex: 5 },
  { field: 'circle', position: 12, nameIndex: 3 },
  { field: 'add_wet', position: 6, nameIndex: 6, tasksOnly: true },
  { field: 'inner_light', position: 13, nameIndex: 7, tasksOnly: true },
  { field: 'co2', position: 14, nameIndex: 8, tasksOnly: true },
  { field: 'backup1', position: 18, nameIndex: 17, maybeSpare: true },
  { field: 'backup2', position: 19, nameIndex: 18, maybeSpare: true },
  { field: 'backup3', position: 20, nameIndex: 19, maybeSpare: true },
  { field: 'backup4', position: 21, nameIndex: 20, maybeSpare: true },
  { field: 'backup5', position: 22, nameIndex: 21, maybeSpare: true },
  { field: 'backup6', position: 23, nameIndex: 22, maybeSpare: true },
  { field: 'backup7', position: 24, nameIndex: 23, maybeSpare: true },
] as const satisfies readonly (OutputRow & { tasksOnly?: boolean })[];

/** In the order of their numbers. */
const POSITIONED = [
  { field: 'outnet', number: 1, position: 10, nameIndex: 9, motor: '1' },
  { field: 'innet', number: 2, position: 9, nameIndex: 10, motor: '0' },
  { field: 'keepwarm', number: 3, position: 7, nameIndex: 11, motor: '4' },
  { field: 'side', number: 4, position: 2, nameIndex: 12, motor: '2' },
  { field: 'sky', number: 5, position: 3, nameIndex: 13, motor: '3' },
  { field: 'keepwarm2', number: 6, position: 15, nameIndex: 14, motor: '5' },
  { field: 'ext1', number: 7, position: 16, nameIndex: 15, motor: '6' },
  { field: 'ext2', number: 8, position: 17, nameIndex: 16, motor: '7' },
  { field: 'spare1', number: 9, position: 25, nameIndex: 24, motor: '8', maybeSpare: true },
  { field: 'spare2', number: 10, position: 26, nameIndex: 25, motor: '9', maybeSpare: true },
  { field: 'spare3', number: 11, position: 27, nameIndex: 26, motor: 'a', maybeSpare: true },
] as const satisfies readonly (OutputRow & { number: number; motor: string })[];

export type SwitchField = (typeof SWITCHES)[number]['field'];
export type CurtainField = (typeof POSITIONED)[number]['field'];
export type OutputField = SwitchField | CurtainField;

/** How configurations, status replies and lists number the curtains. */
type CurtainNumber = (typeof POSITIONED)[number]['number'];

/** How the motor messages name the curtains. */
type NetMotorNumber = (typeof POSITIONED)[number]['motor'];

interface SwitchOutput extends OutputRow {
  readonly field: SwitchField;
  /** Condition tasks switch it; rules and constraints have no control for it. */
  readonly tasksOnly?: boolean;
}

export interface Curtain extends OutputRow {
  readonly field: CurtainField;
  readonly number: CurtainNumber;
  readonly motor: NetMotorNumber;
  /** Address of its opening among the variables that screens show. */
  readonly memoryKey: string;
}

export type Output = SwitchOutput | Curtain;

export const SWITCH_OUTPUTS: readonly SwitchOutput[] = SWITCHES;

/** Entry n - 1 is curtain n. */
export const CURTAINS: readonly Curtain[] = POSITIONED.map((curtain) => ({
  ...curtain,
  memoryKey: `1.${9 + curtain.number}`,
}));

export const OUTPUTS: readonly Output[] = [...SWITCH_OUTPUTS, ...CURTAINS];

const byField = new Map(OUTPUTS.map((output) => [output.field, output]));

export function outputOf(field: SwitchField): SwitchOutput;
export function outputOf(field: CurtainField): Curtain;
export function outputOf(field: OutputField): Output;
export function outputOf(field: OutputField): Output {
  return byField.get(field)!;
}

export function isCurtain(output: Output): output is Curtain {
  return 'number' in output;
}
