/*
 * Checks how a status report becomes the view that the diagram draws, by calling the plain
 * functions without building the component. `status` supplies a full report with no output on, and
 * a case overrides just what it is about. Whatever else lights up in the view is therefore a wrong
 * mapping.
 */
import { describe, expect, it } from 'vitest';
import { MachineStatus, machineView, tankPercent } from './machine-view';

function status(change: Partial<MachineStatus>): MachineStatus {
  return {
    isRun: true,
    desc: '',
    machine_ec: '1.52',
    machine_ph: '6.2',
    machine_tempreture: '21.5',
    machine_water_high: 375,
    outputs: [],
    isExt: false,
    mRecyclePumpOn: false,
    mRecycleSwitcherOn: false,
    mWaterPumpOn: false,
    mWaterSwitcherOn: false,
    mtarget_ec: '1.5',
    mtarget_ph: '6.5',
    mscale: [],
    ...change,
  };
}

const only = (output: number) => Array.from({ length: 8 }, (_, i) => i === output);

describe('machine diagram', () => {
  it('shows nothing running before the first status', () => {
    const view = machineView(undefined);
    expect([view.pump, view.returnPump, ...Object.values(view.flows)]).not.toContain(true);
  });

  it('gives output 1 to the pump, and to bottle F where the pump has a state of its own', () => {
    const plain = machineView(status({ outputs: only(1) }));
    expect(plain.pump).toBe(true);
    expect(plain.flows).toMatchObject({ circulation: true, supply: false });
    expect(plain.bottles).not.toContain(true);

    // The pump now follows `mWaterPumpOn`, which the default report leaves false, so output 1
    // shows up at index 5, bottle F.
    const extended = machineView(status({ outputs: only(1), isExt: true }));
    expect(extended.pump).toBe(false);
    expect(extended.bottles).toEqual([false, false, false, false, false, true, false]);
  });

  it('lets return water flow only with both pump and valve', () => {
    const view = machineView(status({ mRecyclePumpOn: true }));
    expect([view.returnPump, view.flows.return]).toEqual([true, false]);
  });

  // A full tank is 750, so 375 gives 50, while 900 would give 120 and is capped.
  it.each([
    [375, 50],
    [900, 100],
    [-5, 0],
    [NaN, undefined],
  ])('shows the level %s as %s percent', (level, percent) => {
    expect(tankPercent(level)).toBe(percent);
  });
});
