/*
 * Checks how the names of relays and devices are read from the controller's file, edited, merged
 * with its present state and written back. Numbers in the file and in `withName` count from 1,
 * places in the lists from 0.
 */
import { expect, test } from 'vitest';
import {
  hasBreakingName,
  nameFileText,
  nameRows,
  readNames,
  withName,
  withTypedNames,
} from './name-file';

/**
 * Holds odd cases on purpose: a size above 32, a relay 33, a device 19 that no relay drives, a "#"
 * inside a name and entries that are no names.
 */
const FILE =
  '#nameconfig^switch.size=40^switch.1=风机 # 东^switch.10=外网进^switch.11=外网退^switch.33=多余^' +
  'device.size=32^device.1=风机1^device.10=外网^device.19=水泵^8.48.4=水帘1^vars=8.48.4|^#$';

// Relays 10 and 11 both drive device 10. The row at place 9 comes first and names it, so the row
// at place 10 points there.
test('a row shows a relay and the device that it drives, as the file names them', () => {
  const rows = nameRows(readNames(FILE));
  expect(rows).toHaveLength(32);
  expect(rows[0]).toMatchObject({ no: 0, old: '风机1', new: '风机', dev: '风机1' });
  expect(rows[10]).toMatchObject({ old: '外网退', dev: '外网', device: 10, namedBy: 9 });
});

// An empty size is no number, so all 32 names count; a size of 0 is one and hides them all.
test('a file that has lost its size keeps its names', () => {
  const names = readNames('switch.1=a^switch.size=^device.1=b');
  expect([names.relays[0], names.devices[0]]).toEqual(['a', 'b']);
  expect(readNames('switch.size=0^switch.1=a').relays[0]).toBe('');
});

// Relay 2 went from b to "theirs" and was typed as "mine", which is a clash. Its base stays b, so
// the second merge reports it again.
test('typed names go into the file as it is now; what both have changed is told until it is written', () => {
  const before = readNames('switch.1=a^switch.2=b^switch.3=c^device.1=d');
  const present = readNames('switch.1=a^switch.2=theirs^switch.3=x^device.1=d');
  const edited = withName(withName(before, 'relays', 1, 'mine'), 'relays', 2, 'mine');
  const first = withTypedNames(present, before, edited);
  expect(first.clashes).toEqual(['theirs']);
  expect(first.names.relays.slice(0, 3)).toEqual(['mine', 'mine', 'x']);
  expect(withTypedNames(present, first.before, first.names).clashes).toEqual(['theirs']);
});

test('a controller without names is offered those of the factory, onto what somebody has named meanwhile', () => {
  const offered = withTypedNames(readNames(''), readNames(''), readNames('')).names;
  expect([offered.relays[9], offered.devices[9], offered.devices[17]]).toEqual([
    '外网进',
    '外网',
    '补光',
  ]);
  // The offered names are the base here, so untouched ones don't count as typed: relay 2 keeps the
  // other person's name and relay 3 stays blank.
  const edited = withName(offered, 'relays', 1, '东风机');
  const written = (file: string) => withTypedNames(readNames(file), offered, edited);
  expect(nameFileText(written('').names)).toContain('switch.1=东风机^switch.2=风机2^');
  const theirs = written('switch.1=风机1^switch.2=南风机');
  expect(theirs.clashes).toEqual([]);
  expect(theirs.names.relays.slice(0, 3)).toEqual(['东风机', '南风机', '']);
});

// Size 40 becomes 32, relay 33 goes, and device 19 gets the spare name.
test('the file goes back with its new names, and with all that it says besides', () => {
  const names = withName(readNames(FILE), 'devices', 10, ' 遮阳网 ');
  const entries = nameFileText(names).split('^');
  expect(entries.slice(0, 3)).toEqual(['switch.size=32', 'switch.1=风机 # 东', 'switch.2=']);
  expect(entries.slice(32, 35)).toEqual(['switch.32=', 'device.size=32', 'device.1=风机1']);
  expect(entries).toContain('device.10=遮阳网');
  expect(entries).toContain('device.19=备用');
  expect(entries.slice(-4)).toEqual(['device.32=备用', '8.48.4=水帘1', 'vars=8.48.4|', '#$']);
});

// Relay 1 passes with its "#" because its text equals the stored one.
test('a typed name that would write another entry is found; a stored one may stay', () => {
  expect(hasBreakingName(readNames(FILE))).toBe(false);
  expect(hasBreakingName(withName(readNames(FILE), 'relays', 2, 'a^vars='))).toBe(true);
});
