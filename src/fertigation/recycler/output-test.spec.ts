/*
 * Turns machine messages into output tests and output tests into command text, so that positions
 * in both texts are checked together with the logic between them. The tests start from
 * `IDLE_TEST`, whose typed and reported doses are equal and therefore give way to the first
 * report.
 */
import { expect, test } from 'vitest';
import { IDLE_TEST, asReported, switchOutput, switchTank, testCommand } from './output-test';
import { packRecyclerCommand, readRecyclerState } from './recycler-command';

/** Packs values as messages do, each behind its length. */
const v = (...values: (string | number)[]) =>
  values.map((value) => String(value).length + String(value)).join('');

/** In a test the machine tells its outputs, what it has dosed of E, F and acid, and what is set. */
const stateOf = (mode: number, outputs = '') =>
  readRecyclerState(`S44400${v(mode, 840, 0, 0, 1000, 1500, 65, 1200, 60)}${outputs}`);
/**
 * Layout and boards stand without a length. The last seven numbers are the test's doses, beginning
 * with a, b and c; 840 make a litre.
 */
const outputs = (tank: string, layout: string, recycler: string, machine: string) =>
  v(tank) + layout + recycler + machine + v(1, 2, 3) + v(840, 1680, 1000, 4, 5, 6, 7);

test('a test under way is taken over as the machine reports it', () => {
  const state = stateOf(10, outputs('1', '0', '1000000001000000', '0100000011111111'));
  expect(state).toMatchObject({
    ec: '1500',
    machinePh: '60',
    dosed: { a: '840', d: '1000', e: '1', acid: '3' },
    test: { doses: { a: '840', c: '1000', acid: '4', d: '5', f: '7' } },
  });
  const taken = asReported(IDLE_TEST, state);
  expect(taken).toMatchObject({ isRunning: true, tankOn: '1', doses: { b: '2', c: '1.19' } });
  // Place 9 of the recycler's board is the tank, so it adds no output. The machine's last eight
  // places are ignored here and cleared in the command.
  expect([...taken.on]).toEqual(['waterpurification', 'circulationpump']);
  expect(testCommand(taken)?.boards?.machine).toBe('0100000000000000');
  expect(asReported(IDLE_TEST, stateOf(0))).toEqual(IDLE_TEST);
});

test('machines of the second layout report some outputs on the other board', () => {
  // Recycler places 0 and 3 mean circulation pump and siren in this layout. The pump moves to
  // place 1 of the machine's board; the siren has no place there.
  const state = stateOf(10, outputs('0', '1', '1001000000000000', '1000000000000000'));
  const { on, boards } = asReported(IDLE_TEST, state);
  expect([...on]).toEqual(['inletvalve', 'circulationpump', 'siren']);
  expect(boards.machine).toBe('1100000000000000');
});

test('one tank at a time; the one chosen last stays the tank of the machine', () => {
  const second = switchTank(switchTank(IDLE_TEST, '0', true), '1', true);
  expect(second).toMatchObject({ tank: '1', tankOn: '1' });
  expect(second.boards.recycler).toBe('0000000001000000');
  // Switching off clears `tankOn` but keeps the tank and its place on the board.
  expect(switchTank(second, '1', false)).toMatchObject({ tank: '1', tankOn: undefined });
});

test('a command carries the outputs, and doses only while they are wanted', () => {
  const doses = { ...IDLE_TEST.doses, a: '1.5', d: '1.1' };
  const switched = switchOutput(switchTank({ ...IDLE_TEST, doses }, '0', true), 'drainvalve', true);
  const boards = '0000000010000000' + '0000001000000000';
  const feed = v(200, 5.5, 2.2);
  // Nothing asks for doses yet, so the typed 1.5 and 1.1 litres go out as zeros.
  expect(packRecyclerCommand('admin', testCommand(switched)!)).toBe(
    `44405admin${boards}${'0'.repeat(16)}140${v(0, 0, 0, 0)}${v(0, 0, 0)}${feed}${v(0, 0, 0)}0`,
  );
  // Feeding sends them: 1.5 × 840 = 1260 and 1.1 × 840 = 924, which needs rounding.
  expect(packRecyclerCommand('admin', testCommand({ ...switched, feeds: true })!)).toBe(
    `44405admin${boards}${'0'.repeat(16)}140${v(1260, 0, 0, 0)}${v(0, 0, 1)}${feed}${v(924, 0, 0)}0`,
  );
  // The next batch sends doses too, but zeros for the feed, and sets the water board.
  expect(packRecyclerCommand('admin', testCommand(switched, true)!)).toBe(
    `44405admin${boards}1${' '.repeat(15)}140${v(1260, 0, 0, 0)}${v(1, 0, 0)}${v(0, 0, 0)}${v(924, 0, 0)}0`,
  );
});

test('what is no number or does not fit its field is not sent', () => {
  const withDose = (a: string) => ({ ...IDLE_TEST, doses: { ...IDLE_TEST.doses, a } });
  expect(testCommand(withDose('x'))).toBeDefined();
  expect(testCommand({ ...withDose('x'), addsDoses: true })).toBeUndefined();
  // 9999999 litres become 8399999160 doses, too long for the field.
  expect(testCommand({ ...withDose('9999999'), addsDoses: true })).toBeUndefined();
  const feed = { ...IDLE_TEST.feed, seconds: '1234567890' };
  // The feed is checked even while feeding is off.
  expect(testCommand({ ...IDLE_TEST, feed })).toBeUndefined();
});

test('a dose that only others have changed is taken over, a typed one stays', () => {
  const stateWith = (a: number, b: number) =>
    readRecyclerState(
      `S44400${v(10, 0, 0, 0, 0, 0, 0, 0, 0)}${v(0)}0${'0'.repeat(32)}${v(0, 0, 0, a, b, 0, 0, 0, 0, 0)}`,
    );
  const opened = asReported(IDLE_TEST, stateWith(840, 840));
  // Both doses were opened as 1 litre. Typing makes a differ from its reported value, so it stays,
  // while b follows the report to 2.
  const typed = { ...opened, doses: { ...opened.doses, a: '1.5' } };
  expect(asReported(typed, stateWith(1680, 1680)).doses).toMatchObject({ a: '1.5', b: '2' });
});
