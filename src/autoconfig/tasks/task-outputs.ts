import { DeviceSwitchCode, orderFor, withOrder } from '@core/outputs/device-switch-code';
import { Curtain, CurtainField, SwitchField, outputOf } from '@core/outputs/outputs';
import { isPositionCode, positionPercent } from '@core/outputs/position-code';

/** What a task does with the outputs, and which curtains it waits for. */
export interface TaskOutputs {
  readonly switcher: DeviceSwitchCode;
  /** The curtains that the task moves; where to stands in the switch code. */
  readonly moved: ReadonlySet<CurtainField>;
  /** The curtains whose position is a condition of the task, too. */
  readonly awaited: ReadonlySet<CurtainField>;
}

/** The keys of the curtains' conditions. */
export const CURTAIN_CONDITIONS: Readonly<Record<CurtainField, string>> = {
  outnet: 'out_net_as_if',
  innet: 'innet_as_if',
  keepwarm: 'keep_as_warm',
  sky: 'sky_as_if',
  side: 'side_as_if',
  keepwarm2: 'side3_as_if',
  ext1: 'extnet1_as_if',
  ext2: 'extnet2_as_if',
  spare1: 'extnet3_as_if',
  spare2: 'extnet4_as_if',
  spare3: 'extnet5_as_if',
};

/** In the order of the screen, as the switches are. */
export const TASK_CURTAINS = Object.keys(CURTAIN_CONDITIONS).map((field) =>
  outputOf(field as CurtainField),
);

const SWITCHES: readonly SwitchField[] = [
  ...(['fan1', 'fan2', 'fan3', 'add_wet', 'inner_light', 'co2', 'curton1', 'circle'] as const),
  ...(['curton2', 'backup1', 'backup2', 'backup3', 'backup4', 'backup5', 'backup6'] as const),
  'backup7',
];
export const TASK_SWITCHES = SWITCHES.map(outputOf);

/** A curtain that is taken into the task begins at 0 %; one that is left alone is no condition either. */
export function withCurtain<T extends TaskOutputs>(task: T, curtain: Curtain, moved: boolean): T {
  return {
    ...task,
    switcher: withOrder(task.switcher, curtain, moved ? '0' : 'Z'),
    moved: withMember(task.moved, curtain.field, moved),
    awaited: moved ? task.awaited : withMember(task.awaited, curtain.field, false),
  };
}

export function withMember<T>(set: ReadonlySet<T>, member: T, isIn: boolean): ReadonlySet<T> {
  const others = [...set].filter((one) => one !== member);
  return new Set(isIn ? [...others, member] : others);
}

/** The position that the task waits for, in tenths of the curtain's travel. */
export function awaitedTenths(task: TaskOutputs, curtain: Curtain): number | undefined {
  const order = orderFor(task.switcher, curtain);
  const isUsed = task.moved.has(curtain.field) && task.awaited.has(curtain.field);
  const percent = isUsed && isPositionCode(order) ? positionPercent(order) : undefined;
  return percent === undefined ? undefined : percent / 10;
}
