/** What a fertigation machine reports of itself, as its diagram shows it. */
export interface MachineStatus {
  isRun: boolean;
  /** The mode's name, shown behind the machine's. */
  desc: string;
  machine_ec: string;
  machine_ph: string;
  machine_tempreture: string;
  /** Tank level in the machine's own units. */
  machine_water_high: number;
  /** Output 0 first; a missing one is off. */
  outputs: readonly boolean[];
  /**
   * Whether the machine has the extension: bottles D to F, and a supply pump and valve with states of their
   * own.
   */
  isExt: boolean;
  mRecyclePumpOn: boolean;
  mRecycleSwitcherOn: boolean;
  mWaterPumpOn: boolean;
  mWaterSwitcherOn: boolean;
  mtarget_ec: string;
  mtarget_ph: string;
  /** Mixing proportions of bottles A to F. */
  mscale: readonly string[];
}

interface MachineView {
  /** Bottles A to F, then acid. */
  bottles: readonly boolean[];
  pump: boolean;
  returnPump: boolean;
  purifyValve: boolean;
  supplyValve: boolean;
  returnValve: boolean;
  flows: Record<FlowName, boolean>;
}

export type FlowName = 'supply' | 'circulation' | 'purify' | 'return';

/** Before the first status nothing runs: a pump shown running would be a guess. */
export function machineView(status: MachineStatus | undefined): MachineView {
  const on = (output: number) => status?.outputs[output] ?? false;
  const isExt = status?.isExt ?? false;
  const pump = isExt ? status!.mWaterPumpOn : on(1);
  const supplyValve = isExt ? status!.mWaterSwitcherOn : on(7);
  const returnPump = status?.mRecyclePumpOn ?? false;
  const returnValve = status?.mRecycleSwitcherOn ?? false;
  // The extension drives bottles D, E and F by outputs that otherwise serve pump and valve.
  const extended = isExt ? [on(6), on(7), on(1)] : [false, false, false];
  return {
    bottles: [on(2), on(3), on(4), ...extended, on(5)],
    pump,
    returnPump,
    purifyValve: on(0),
    supplyValve,
    returnValve,
    flows: {
      supply: pump && supplyValve,
      circulation: pump,
      purify: on(0),
      return: returnPump && returnValve,
    },
  };
}

const FULL_LEVEL = 750;

/** Height of the water in percent of the tank; undefined for a level that is no number. */
export function tankPercent(level: number | undefined): number | undefined {
  if (level === undefined || Number.isNaN(level)) return undefined;
  return Math.min(100, Math.max(0, (level / FULL_LEVEL) * 100));
}
