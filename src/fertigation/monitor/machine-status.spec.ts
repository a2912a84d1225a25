/*
 * Checks how a machine's status fields become a report: scaled numbers, fault texts, the extended
 * form and missing targets. Each test starts from one healthy status and changes single fields by
 * their index.
 */
import { describe, expect, it } from 'vitest';
import { readMachineReport } from './machine-status';

const NO_FAULTS = Array<number>(15).fill(0);

/**
 * Field 10 holds the fault slots joined by "^", and the others are plain. Field 25 is empty here,
 * which makes the machine one that is not extended.
 */
function status(change: Record<number, string> = {}): string[] {
  const fields = '001|1520|215|375|62|0|0|0|0|1110000000||1|1500|65|0|1|2|3|0|||||||'.split('|');
  fields[10] = NO_FAULTS.join('^');
  for (const [index, value] of Object.entries(change)) fields[Number(index)] = value;
  return fields;
}

/**
 * Sets codes by slot, from 0 to 14: { 13: 99 } puts 99 in the slot before the last and leaves 0
 * elsewhere.
 */
const faults = (bySlot: Record<number, number>) => ({
  10: NO_FAULTS.map((code, slot) => bySlot[slot] ?? code).join('^'),
});

describe("a machine's status", () => {
  it('is read from its fields', () => {
    expect(readMachineReport(status())).toMatchObject({
      fault: '',
      isRun: true,
      desc: '正在运行',
      machine_ec: '1.52',
      machine_tempreture: '21.5',
      machine_water_high: 375,
      machine_ph: '6.2',
      isExt: false,
      mtarget_ec: '1.5',
      mtarget_ph: '6.5',
      mscale: ['1', '2', '3', '0', '0', '0'],
    });
    expect(readMachineReport(['00101'])).toBeUndefined();
  });

  it.each([
    [{ 10: 1, 13: 99 }, '警告:EC传感器离线;系统故障;'],
    [{ 13: 40, 14: 1 }, '警告:未知40pH传感器离线'],
    [{ 3: 1, 13: -1 }, ''],
  ])('tells the faults %o in words', (bySlot, text) => {
    // Slot 10 is told by its sensor and slot 13 by its code. An unlisted 40 appears as a number,
    // while slot 3 and the code -1 give no warning.
    expect(readMachineReport(status(faults(bySlot)))?.fault).toBe(text);
  });

  it('tells pump and valve of an extended machine by their own states', () => {
    const machine = readMachineReport(status({ 25: '001' }));
    expect(machine).toMatchObject({ isExt: true, mWaterPumpOn: false, mWaterSwitcherOn: true });
  });

  it('shows no target that there is none of', () => {
    const diluting = status({ 11: '3', 12: '30', 13: '-1' });
    expect(readMachineReport(diluting)).toMatchObject({ mtarget_ec: '--', mtarget_ph: '--' });
    expect(readMachineReport(status({ 11: '9' }))?.desc).toBe('未知9');
  });
});
