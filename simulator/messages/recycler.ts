/*
 * Answers the recycler messages of a simulated machine: a status report, a move to the next group,
 * and commands such as start, stop and test. The handlers share machine.recycler, so what 443 or
 * 444 changes shows up in the next 416 report. Group settings are parsed anew from the machine's
 * properties file by groupRows, on which both the report and the move depend.
 */
import type { Handlers } from '../exchange';
import type { Machine } from '../state/machine';
import { STOPPED, TESTING, WAITING } from '../state/recycler';
import { PackedReader, UnreadableMessage, readProperties, short } from '../wire';

const STOP = '1';
const START = '2';
const TEST = '4';
const END_TEST = '5';
const NOT_TODAY = '6';

/**
 * Keys count from 1 while place counts from 0, so place 0 reads group.1.name. A missing size gives
 * no rows, and only the working group shows the recycler's state; the others show WAITING.
 */
function groupRows(machine: Machine): string[] {
  const { recycler } = machine;
  const file = readProperties(machine.files.get('config/auto/recycler.properties') ?? '');
  return Array.from({ length: Number(file.get('group.size') ?? 0) }, (_, place) => {
    const value = (key: string) => file.get(`group.${place + 1}.${key}`) ?? '0';
    return [
      value('name'),
      value('ec'),
      value('ph'),
      200,
      500,
      600,
      place + 1,
      recycler.lastJob,
      ...[0, 0, 0, 0],
      value('storage_diameter'),
      7000,
      place === recycler.workingGroup ? recycler.state : WAITING,
    ].join('#');
  });
}

export const recyclerMessages: Handlers<Machine> = {
  '416': (machine, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.end();
    const { recycler } = machine;
    const groups = groupRows(machine);
    const status = [
      'S416',
      '00',
      recycler.workingGroup,
      ...recycler.target,
      0,
      groups.length,
      recycler.state,
      recycler.level,
      recycler.notice,
      recycler.notToday,
      recycler.heater,
      recycler.temperature,
      recycler.diameter,
    ];
    return `${status.join('#')}|${groups.join('^')}`;
  },

  '443': (machine, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.end();
    const { recycler } = machine;
    if (recycler.state !== WAITING && recycler.state !== STOPPED) return 'S44301';
    // With three groups, index 2 moves on to (2 + 1) % 3 = 0. Math.max keeps the divisor at 1 when
    // no group is configured, since % 0 would store NaN.
    recycler.workingGroup = (recycler.workingGroup + 1) % Math.max(1, groupRows(machine).length);
    return 'S44300';
  },

  '444': (machine, { message, now }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    const [recyclerBoard, machineBoard] = [request.fix(16), request.fix(16)];
    request.fix(16);
    const command = request.sized(1);
    request.fix(1);
    const doses = request.list(4, () => request.sized(1));
    request.sized(1);
    const tank = request.sized(1);
    request.list(4, () => request.sized(1));
    doses.push(...request.list(3, () => request.sized(1)));
    const flag = request.fix(1);
    request.end();

    const { recycler } = machine;
    if (command === START) recycler.jobStarted = now;
    else if (command === STOP || command === END_TEST) recycler.state = STOPPED;
    else if (command === TEST) {
      recycler.state = TESTING;
      recycler.test = { boards: [recyclerBoard, machineBoard], tank, doses };
    } else if (command === NOT_TODAY) recycler.notToday = flag;
    else if (command !== '3') throw new UnreadableMessage(`command ${command}`);
    // Runs only once the chain above has accepted the command, as an unknown one throws before the
    // recycler changes. Command 3 changes nothing, and NOT_TODAY leaves the start time alone.
    if (command === START) recycler.state = '12';
    else if (command !== '3' && command !== NOT_TODAY) recycler.jobStarted = undefined;

    // Read after the command is applied, so the reply to TEST already carries the boards, tank and
    // doses from the same request.
    const { test } = recycler;
    const readings = short(recycler.state, 0, 0, 0, 0, 1500, 65, 1200, 60);
    const outputs = short(test.tank) + '0' + test.boards.join('') + short(0, 0, 0, ...test.doses);
    return 'S44400' + readings + (recycler.state === TESTING ? outputs : '');
  },
};
