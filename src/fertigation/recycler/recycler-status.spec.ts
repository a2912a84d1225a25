import { expect, it } from 'vitest';
import { deviceOf } from '@core/device';
import { serviceWith } from '@core/testing/service';
import { RecyclerSkipService } from './recycler-command';
import { heatingTanks, readRecyclerStatus } from './recycler-status';

const machine = deviceOf({ series: '20000001', usercode: 'admin' });

const STATUS =
  'S416#00#0#30#2500#65#100#200#300#0#0#0#0#1#0#1000#就绪#0#7000#200#1000' +
  '|A#1500#65#200#500#600#1#20240501#0#0#0#0#1000#7000#0';

it('reads what the recycler mixes, for whom, and what heating its tanks depends on', () => {
  const status = readRecyclerStatus(STATUS);
  expect(status).toMatchObject({
    state: '0',
    target: { waterPercent: '30', ec: '2.5', ph: '6.5', shares: ['1', '2', '3', '0', '0', '0'] },
    notice: '就绪',
    skipsToday: false,
    groups: [{ name: 'A', ec: '1.5', temperature: '20', tankLevel: '0.60', isWorking: true }],
  });
  expect(heatingTanks(status)).toEqual([
    { height: '1000', wattage: '7000', temperature: '200', diameter: '1000' },
    { height: '600', wattage: '7000', temperature: '200', diameter: '1000' },
  ]);
});

it('takes a shorter status for one without heaters, and a refusal or half an answer for none', () => {
  const short = readRecyclerStatus(
    'S416#00#0#30#2500#65#1#1#1#0#0#0#0#1#0#1000##1|A#1#1#1#1#1#1##0#0#0#0',
  );
  expect(short.skipsToday).toBe(true);
  for (const tank of heatingTanks(short))
    expect(tank).toMatchObject({ wattage: '0', diameter: '0' });
  for (const none of ['S416#01', STATUS.slice(0, 40), STATUS.slice(0, 80)])
    expect(() => readRecyclerStatus(none)).toThrow();
});

it('shows a recycler that announces more groups than it has', () => {
  const status = readRecyclerStatus(STATUS.replace('#1#0#1000#就绪', '#3#0#1000#就绪'));
  expect(status.groups).toHaveLength(1);
});

it('has skipped a recipe only when the machine says so', async () => {
  const { service, sent } = serviceWith(RecyclerSkipService, 'S44301');
  await expect(service.send(machine)).rejects.toMatchObject({ code: '01' });
  expect(sent[0]?.message).toBe('44305admin');
});
