/*
 * Runs the machine messages against scripted replies and pins both directions of the exchange: the
 * text sent and the value or rejection made of the answer. serviceWith gives each test a service
 * and a list of what it sent. The reply strings are packed without separators, so one character
 * more or less shifts every field behind it. Shortened replies stand beside whole ones, because a
 * cut answer must not pass for a different state of the machine.
 */
import { expect, test } from 'vitest';
import { deviceOf } from '@core/device';
import { HouseSession } from '@core/session/house-session';
import { serviceWith } from '@core/testing/service';
import { runSettings } from './manual-command';
import {
  GroupSwitchQueryService,
  MachineCommandService,
  ManualControlCommandService,
  ManualStatusQueryService,
  SwitchListQueryService,
  ValveQueueUpdateService,
} from './manual-messages';
import { INITIAL_STATE, reduce } from './manual-state';

const machine = deviceOf({ series: '20000001', usercode: 'admin', type: '1' });
const main = { board: '1', index: '3', name: '*总阀', open: true };

test('the run under way is read, also from machines without a queue, but not from a cut answer', async () => {
  // After the 00, the first reply splits into state 1, a length of 5 with 60000, then twice a
  // length of 1 with 0. The second reply lacks the last pair, valvesPerTurn, and must still be
  // accepted.
  for (const reply of ['S4110015600001010', 'S41100156000010']) {
    const { service, sent } = serviceWith(ManualStatusQueryService, reply);
    expect(await service.send(machine)).toMatchObject({ state: '1', milliseconds: '60000' });
    expect(sent[0]?.message).toBe('41105admin');
  }
  // The length announces five digits but only 60 follows. As state 1 means that a run goes on, the
  // reading has to fail.
  const { service } = serviceWith(ManualStatusQueryService, 'S411001560');
  await expect(service.send(machine)).rejects.toThrow();
  // State 0 alone is enough: nothing runs, so the missing duration is read as empty text.
  const idle = serviceWith(ManualStatusQueryService, 'S411000');
  expect(await idle.service.send(machine)).toMatchObject({ state: '0', milliseconds: '' });
});

test.each([
  ['S40400121113111140^1,3#2,7#', true, ['*总阀', undefined]],
  ['S404001111131^', true, []],
  ['S404001111131', false, []],
])('%s tells the valves and the queue', async (reply, hasQueue, queued) => {
  const session = new HouseSession();
  // The names are keyed by board and index, here 1_3. The queued valve 2_7 has no entry and
  // therefore comes out with an undefined name.
  session.setValvesName(machine, { '1_3': '*总阀' });
  const providers = [{ provide: HouseSession, useValue: session }];
  const { service } = serviceWith(GroupSwitchQueryService, reply, providers);
  const read = await service.send(machine);
  expect(read.valves[0]).toEqual(main);
  expect(read).toMatchObject({ hasQueue });
  expect(read.queued.map(({ name }) => name)).toEqual(queued);
});

test.each(['S4040012111311', 'S40400121113111140^1,3#2,'])(
  'neither valves nor a queue are taken from a cut answer: %s',
  async (reply) => {
    // The first reply announces two valves and brings one whole record. The second has both, but
    // its queue does not end with #.
    const { service } = serviceWith(GroupSwitchQueryService, reply, [HouseSession]);
    await expect(service.send(machine)).rejects.toThrow();
  },
);

test.each([
  ['S002|0', 'done'],
  ['S002|1', 'mixing'],
  ['S002|', 'unknown'],
  ['error', 'no answer'],
])('a recipe is reset only when the machine says so: %s', async (reply, result) => {
  const { service, sent } = serviceWith(MachineCommandService, reply);
  // The recipe items go out in the given order behind 002 and 99. A reply without any | counts as
  // no answer, while an empty result behind the | counts as unknown.
  expect(await service.resetRecipe(machine, ['1500', '1', '0', '0', '0'])).toBe(result);
  expect(sent[0]?.message).toBe('002|99|1500|1|0|0|0');
});

test('the switches of water and liquids are listed apart', async () => {
  // The two counts, 11 and 11, come first and announce one record each. Then follow 11130 for the
  // common switch and 1112130 for the liquid.
  const { service } = serviceWith(SwitchListQueryService, 'S406001111111301112130');
  expect(await service.send(machine)).toEqual({
    normal: [{ board: '1', index: '3', state: '0' }],
    liquid: [{ ldata: '1', ldata_clone1: '2', ldata_clone2: '3', onebyte0: '0' }],
  });
});

test('a run is commanded with its valves between its settings, a stop with the usual ones', async () => {
  const { service, sent } = serviceWith(ManualControlCommandService, 'S41200000000');
  const state = reduce(INITIAL_STATE, { type: 'typed', entry: 'seconds', text: '60' });
  // The typed 60 seconds leave as 60000 milliseconds, packed with their length as 560000.
  await service.run(machine, [main], runSettings(state, 'valves')!);
  await service.run(machine, [], runSettings(state, 'fertilizer')!);
  await service.stop(machine, [main]);
  // The strings are split by groups of fields, so that a shift shows where it begins. In the stop,
  // valve 1_3 is sent as 11130 although it was handed over open.
  expect(sent.map(({ message }) => message)).toEqual([
    '41205admin1' + '11' + '5' + '1010' + '0' + '1010101010' + '56000010' + '11131' + '1010101010',
    '41205admin1' + '10' + '1' + '415000' + '0' + '310011' + '101010' + '56000010' + '1010101010',
    '41205admin0' + '11' + '5' + '410000' + '0' + '1110101010' + '1010' + '11130' + '1010101010',
  ]);
});

test('the queue is replaced as a whole', async () => {
  const { service, sent } = serviceWith(ValveQueueUpdateService, 'S41901');
  // Codes other than 00 behind 419 reject, and the code itself becomes the message of the failure.
  await expect(service.send(machine, [main, { board: '1', index: '4' }])).rejects.toThrow('01');
  expect(sent[0]?.message).toBe('419#admin^1,3#1,4#');
});
