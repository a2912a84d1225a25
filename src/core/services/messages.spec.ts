import { Type } from '@angular/core';
import { expect, test } from 'vitest';
import { MachineUserUpdateService } from '../device-users/user-messages';
import { HouseSession } from '../session/house-session';
import { ZONE, serviceWith } from '../testing/service';
import * as commands from './configuration-commands';
import * as files from './machine-files';
import * as valves from './machine-valves';
import * as zones from './zone-queries';
import { failureText } from '../failure';

interface Exchange {
  sent: string;
  reply: string;
  result?: unknown;
  refusal?: unknown;
}

/** One literal message and its reply for each service: what it sends, and what the page gets. */
function exchange<T>(service: Type<T>, call: (service: T) => Promise<unknown>, texts: Exchange) {
  test(`${service.name}: ${texts.sent} brings ${texts.reply}`, async () => {
    const session = new HouseSession();
    session.setValvesName(ZONE, { '1_3': '总阀' });
    const providers = [{ provide: HouseSession, useValue: session }];
    const device = serviceWith(service, texts.reply, providers);
    const answer = call(device.service);
    if ('refusal' in texts) expect(await answer.catch(failureText)).toEqual(texts.refusal);
    else expect(await answer).toEqual(texts.result);
    expect(device.sent.map(({ message, peer }) => [message, peer])).toEqual([[texts.sent, ZONE]]);
  });
}

exchange(zones.SerialDetailQueryService, (s) => s.inquiry(ZONE), {
  sent: '31005admin11',
  reply: 'S01离线',
  result: 'S01离线',
});
exchange(zones.HouseMemoriesQueryService, (s) => s.query(ZONE), {
  sent: '05405admin',
  reply: 'S1#1#0|215#650#400#12000#5#10^^2#0#1|0#0#0#0^',
  result: [
    {
      zone: '1',
      online: true,
      manual: false,
      temperature: '215',
      humidity: '650',
      co2: '400',
      light: '12000',
      positions: ['5', '10'],
    },
    expect.objectContaining({ zone: '2', online: false, manual: true, positions: [] }),
  ],
});
exchange(zones.NamedValueListQueryService, (s) => s.inquiry(ZONE), {
  sent: '05105admin',
  reply: 'S051001106温度00032350003℃',
  result: [{ name: '温度', value: '235', second: '℃' }],
});

exchange(commands.WaterJobQueryService, (s) => s.query(ZONE, '1', '20240101'), {
  sent: '013111 20240101',
  reply: 'S013000050job.1.end=09:30:00^job.size=1^job.1.start=08:00:00',
  result: { job: { number: '1', start: '08:00:00', end: '09:30:00' } },
});
exchange(commands.WaterJobQueryService, (s) => s.query(ZONE, '1', '20240101'), {
  sent: '013111 20240101',
  reply: 'S0130000162024050320240507',
  result: { days: ['20240503', '20240507'] },
});
exchange(commands.WaterJobQueryService, (s) => s.query(ZONE, '1', '20240101'), {
  sent: '013111 20240101',
  reply: 'S013000050job.1.end=09:30:00^job.size=1^job.1.start=08:',
  refusal: '回复数据不完整',
});
const job = new Map([
  ['job.1.end', '09:00:00'],
  ['job.days', '20240101'],
  ['job.size', '1'],
  ['job.1.start', '08:00:00'],
]);
exchange(commands.WaterJobUpdateService, (s) => s.update(ZONE, '1', '20240101', job, 'add'), {
  sent: '014111 202401010050job.1.end=09:00:00^job.size=1^job.1.start=08:00:0011010',
  reply: 'S014000000',
  result: undefined,
});
exchange(commands.TaskControlService, (s) => s.update(ZONE, 3, 'stop'), {
  sent: '01711131',
  reply: 'S017010015没有该任务',
  refusal: '没有该任务',
});
exchange(commands.LightSumQueryService, (s) => s.select_umol(ZONE), {
  sent: '050111',
  reply: 'S050000512345',
  result: '12345',
});
exchange(commands.LightSumQueryService, (s) => s.select_umol(ZONE), {
  sent: '050111',
  reply: 'S0500005123',
  refusal: '回复数据不完整',
});
const conditioner = { address: '1', control: '1', temperature: '22', wind: '27' };
exchange(commands.AirConditionerCommandService, (s) => s.send(ZONE, true, conditioner), {
  sent: '30711111222227',
  reply: 'S30700',
  result: undefined,
});
exchange(commands.IrAcStatusQueryService, (s) => s.queryDevStatus(ZONE, ['3', '5']), {
  sent: '318#3#5#',
  reply: 'S318#00#3,0,1,24,2,1,0,#5,2,0,0,0,0,1,通讯故障#',
  result: [
    {
      address: '3',
      status: '0',
      mode: '1',
      temperature: '24',
      wind: '2',
      power: '1',
      fault: undefined,
    },
    expect.objectContaining({ address: '5', fault: '通讯故障' }),
  ],
});
exchange(commands.IrAcCommandService, (s) => s.command(ZONE, '3', '2'), {
  sent: '319#3#2#0#0#0#',
  reply: 'S319#01#设备离线#',
  refusal: '设备离线',
});
exchange(commands.IrAcCommandService, (s) => s.command(ZONE, '3', '2'), {
  sent: '319#3#2#0#0#0#',
  reply: 'S319#',
  refusal: '回复数据不完整',
});
for (const [reply, refusal] of [
  ['S318#00#3,0,1,24,2,1,0,#5,2,0,2', '回复数据不完整'],
  ['', '回复数据不完整'],
  ['S318#01#设备离线#', '设备离线'],
] as const) {
  exchange(commands.IrAcStatusQueryService, (s) => s.queryDevStatus(ZONE, ['3', '5']), {
    sent: '318#3#5#',
    reply,
    refusal,
  });
}

exchange(files.MemoryQueryService, (s) => s.query(ZONE, ['1.31', '8.48.3']), {
  sent: '461|admin|1.31#8.48.3#',
  reply: 'S00|1.31=235##8.48.3=a=b#x#',
  result: new Map([['1.31', '235']]),
});
exchange(files.MemoryQueryService, (s) => s.query(ZONE, ['1.31']), {
  sent: '461|admin|1.31#',
  reply: 'S00|1.31=2',
  refusal: '回复数据不完整',
});
exchange(files.MemoryQueryService, (s) => s.query(ZONE, []), {
  sent: '461|admin|',
  reply: 'S01|读取失败',
  refusal: '读取失败',
});
exchange(files.MemoryUpdateService, (s) => s.updateMem(ZONE, '{{0.2}}_15,'), {
  sent: '462|admin|{{0.2}}_15,',
  reply: 'S01|设备忙',
  refusal: '设备忙',
});
exchange(files.MachineFileQueryService, (s) => s.queryAnother(ZONE, files.GARDEN_FILES.schema), {
  sent: '40205admin29config/auto/schema.properties',
  reply: 'S40200000010size=1^a=2',
  result: new Map([
    ['size', '1'],
    ['a', '2'],
  ]),
});
exchange(files.MachineFileQueryService, (s) => s.queryAnother(ZONE, 'a.properties'), {
  sent: '40205admin12a.properties',
  reply: 'error',
  refusal: 'error',
});
test.each([
  ['05000000', ''],
  ['00000000', ''],
  ['01000000', 'code=01'],
  ['0', '回复数据不完整'],
  ['00000009size', '回复数据不完整'],
])('a machine that answers "%s" to a file gives "%s"', async (reply, expected) => {
  const { service } = serviceWith(files.MachineFileQueryService, `S402${reply}`);
  expect(await service.read(ZONE, 'a.properties').catch(failureText)).toBe(expected);
  const shown = service.queryDescription(ZONE, 'a.json').catch(failureText);
  expect(await shown).toBe(expected || '设备上还没有这个界面：a.json');
});
exchange(files.MachineFileQueryService, (s) => s.queryJson(ZONE, 'a.json'), {
  sent: '40205admin06a.json',
  reply: 'S40200000008{^"a"^#$',
  result: '{\n"a"',
});
const groups = 'group.size=1^group.1.name=A';
exchange(files.GardenConfigWriteService, (s) => s.send(ZONE, groups, files.GARDEN_FILES.groups), {
  sent: '40305admin29config/auto/garden.properties000027group.size=1^group.1.name=A010010',
  reply: 'S40301000000',
  refusal: 'code=01',
});
exchange(files.MachineFileWriteService, (s) => s.send(ZONE, 'a=1'), {
  sent: '41505admin31config/auto/recycler.properties000006a=1^#$',
  reply: 'S41505000012磁盘已满',
  refusal: '磁盘已满',
});

exchange(valves.ValveHistoryQueryService, (s) => s.send(ZONE, '202405', '202406', '1', '2|'), {
  sent: '460^admin^202405^202406^1^2|',
  reply: 'S460',
  result: '460',
});
const removed = { id: 'abc', password: '', name: '甲乙', type: '0', roomid: ' ' };
exchange(MachineUserUpdateService, (s) => s.updateUser(ZONE, 'delete', removed), {
  sent: '043203abc0006甲乙0005admin',
  reply: 'S043it000',
  refusal: 'code=it',
});

test('a recorded day holds what the reply reached, outdoor values where it has them', () => {
  const indoors = '0815' + '3215' + '3618' + '512000' + '321033553150'.repeat(3);
  const outdoors = '250' + '10' + '3182' + '3555' + '520000' + '225' + '0' + '3450';
  const rest = `${'10'.repeat(10)}3503` + '10';
  const read = (body: string) => zones.readDailyHistory(body).records;
  expect(read(`01213${indoors}${indoors}`)).toHaveLength(2);
  const [inside] = read(`01211${indoors}`);
  expect(inside).toMatchObject({ hour: '08', temperature: 21.5, lux: '12000', gnd3_ec: 1.5 });
  expect(inside).not.toHaveProperty('co2');
  const [both] = read(`01211${indoors}${outdoors}${rest}`);
  expect(both).toMatchObject({ wet: 61.8, innet: '50', air_temp: 18.2, co2: '450', radi: '503' });
});
