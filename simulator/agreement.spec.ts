/*
 * Checks that the simulator's answers fit together: a change made by one message has to show in
 * later messages, in its files and in its zones. Tests build an installation of their own, send it
 * device messages as text and compare the replies. Where time matters, the test moves a clock by
 * hand, so curtains, watering and mixing advance by exact seconds without waiting. The order of
 * messages within a test counts, because each one works on the state that the earlier ones left.
 * The last group goes through the HTTP handler, to check how a request finds its device and its
 * session.
 */
import { describe, expect, it } from 'vitest';
import { handleHttp } from './http';
import { Simulator } from './index';
import { short } from './wire';

const HOUSE = '10000001';
const MACHINE = '20000001';

/** An installation whose clock moves only when a test lets time `pass`. */
function installation(frozen = false) {
  // Months count from 0, so this is 12 May 2026, 13:00 local time. The dates and times expected
  // further down depend on it.
  let now = new Date(2026, 4, 12, 13, 0, 0);
  const simulator = new Simulator({ now: () => now, frozen });
  return {
    simulator,
    house: (message: string) => simulator.handle('greenhouse', HOUSE, message),
    machine: (message: string) => simulator.handle('fertilizer', MACHINE, message),
    // The empty series is for messages that concern no single device, such as the list of
    // installations or the warehouse.
    cloud: (message: string) => simulator.handle('greenhouse', '', message),
    // Replaces the date instead of changing it. The simulator was given a function, so it sees the
    // new time at its next question.
    pass: (seconds: number) => (now = new Date(now.getTime() + seconds * 1000)),
  };
}

/**
 * One digit for each of 16 relays, with the third one on.
 */
const RELAY_3 = '0010000000000000';
const NO_RELAY = '0000000000000000';
/**
 * Builds a manual command for the first relay board and leaves the second one off. Control 1 takes
 * the relays over, and 9 gives them back to automatic control.
 */
const manual = (control: string, relays: string) =>
  `01511${control}${relays}${NO_RELAY}05admin00` + '10'.repeat(11);

describe('what the simulated devices say of themselves agrees', () => {
  it('shows manual relays everywhere, and the automatic ones afterwards', async () => {
    const { house, cloud } = installation(true);
    // The same fact is then asked for in four ways. The zone's flag reads 1 in each short form,
    // where an untouched zone gives 0, and the relays come back as they were sent.
    await house(manual('1', RELAY_3));
    expect(await house('31005admin11')).toMatch(
      /^S00\^1#1\^.*\^0010000000000000#0000000000000000$/,
    );
    expect(await house('0096902413005admin')).toContain(`${NO_RELAY}${RELAY_3}11`);
    expect(await house('05405admin')).toMatch(/^S1#1#1\|/);
    expect(await cloud('320#10000001#')).toMatch(/^S320#10000001,1,0,1,1,/);
    await house(manual('9', NO_RELAY));
    // After handing back, the flag is 0 and the first relay is on: the automatic choice, not the
    // 16 zeros sent with the command.
    expect(await house('31005admin11')).toMatch(/^S00\^0#1\^.*\^1000000000000000#/);
  });

  it('moves a curtain while its relay is on, and calibrates its ends', async () => {
    const { simulator, house, pass } = installation();
    const sideForward = '0010000000000000';
    await house(manual('1', sideForward));
    // Nothing moves by itself: the position asked for next follows from the 115 seconds that the
    // relay has been on.
    pass(115);
    expect(await house('016110200')).toMatch(/^S01600.*250/);
    // The two calibrations differ in one digit of the message: 6 declares the curtain fully open
    // at 100, 5 fully closed at 0, wherever it stood before.
    await house('016116200');
    expect(simulator.zone(HOUSE, 1).positions[3]).toBe(100);
    await house('016115200');
    expect(simulator.zone(HOUSE, 1).positions[3]).toBe(0);
  });

  it('is half-automatic as long as a temporary control runs', async () => {
    const { house } = installation();
    const nothing = '0'.repeat(16);
    // The first figure of the status is 0 for automatic, 1 for manual and 2 for a temporary
    // control. It has to return to 0 when the control is ended below.
    await house('0471123255380010005A2102501230ZZZ26005adminZ010100ZZZZZ');
    expect(await house('31005admin11')).toMatch(/^S00\^2#1/);
    await house(`047113${nothing}05admin0000000000`);
    expect(await house('31005admin11')).toMatch(/^S00\^0#1/);
  });

  it('reads files back as they were written', async () => {
    const { house, machine } = installation();
    // Lengths are counted in UTF-8 bytes, not characters. The path has 28, and the content has 27
    // characters but 29 bytes, because 泵 takes three.
    await house('02005admin28config/nameconfig.properties000029switch.size=1^switch.1=泵^#$');
    expect(await house('010028config/nameconfig.properties0')).toBe(
      'S010000029switch.size=1^switch.1=泵^#$',
    );
    expect(await house('31105admin')).toBe('S00^泵^');
    await machine('41505admin15config/sms.json000006a=1^#$');
    expect(await machine('40205admin15config/sms.json')).toBe('S40200000006a=1^#$');
  });

  it('keeps watering jobs through postponing, copying and clearing', async () => {
    const { house } = installation();
    const job = '0050job.1.end=09:00:00^job.size=1^job.1.start=08:00:00';
    // Cuts off the ten characters before the list: S01300 and a four-digit length. What remains is
    // eight digits for each day.
    const days = async () => (await house('013110720200101')).slice(10);
    await house(`014110720260131${job}11010`);
    // The digit after the job chooses the action. Here 3 postpones by one day, across the end of
    // the month: 20260131 becomes 20260201.
    await house(`014110720260131${job}31010`);
    expect(await days()).toBe('20260201');
    // Action 4 copies. The two twos, each with its length 1 before it, give two copies two days
    // apart: 3 and 5 February.
    await house(`014110720260201${job}41212`);
    expect(await days()).toBe('202602012026020320260205');
    // Action 5 clears the later days and keeps 1 February itself. That day goes when it is stored
    // again with no jobs in it.
    await house(`014110720260201${job}51010`);
    expect(await days()).toBe('20260201');
    await house('0141107202602010010job.size=021010');
    expect(await days()).toBe('');
  });

  it('stops and resets a task in the runtime file', async () => {
    const { simulator, house } = installation();
    // The last digit decides: 1 stops the task and leaves status 3 in the file, 0 resets it to 1.
    await house('01711111');
    expect(simulator.readFile(HOUSE, 'runtime/1.properties')).toBe('37.status=3^#$');
    await house('01711110');
    expect(simulator.readFile(HOUSE, 'runtime/1.properties')).toBe('37.status=1^#$');
  });

  it('waters by turns until the queue is empty, then stands still', async () => {
    const { machine, pass } = installation();
    await machine('45805admin11');
    // Each valve is a house and a number, both with their length before them, and a final 1: 12151
    // is house 2, valve 5.
    const valves = ['11131', '11141', '12151'].join('');
    const recipe = `1${short(1500, 65)}0${short(0, 1, 1, 0, 0)}`;
    await machine(
      `41205admin1${short(3)}${recipe}${short(60000, 0)}${valves}${short(0, 0, 0, 0, 1)}`,
    );
    expect(await machine('41105admin')).toBe(`S411001${short(60000, 0, 1)}`);
    // Valves 1_3 and 1_4 are open at once, and 2_5 is shut and waits in the queue after the ^.
    expect(await machine('40405admin')).toBe('S4040013111311114112150^2,5#');
    expect((await machine('001')).split('|')[11]).toBe('1');
    // One turn lasts 60000 ms. After it 1_4 shuts and 2_5 opens, while 1_3, the main valve, stays
    // open until the last turn is over.
    pass(60);
    expect(await machine('40405admin')).toBe('S4040013111311114012151^');
    pass(60);
    expect(await machine('41105admin')).toBe('S411000101010');
    expect(await machine('40405admin')).toBe('S4040013111301114012150^');
    expect((await machine('001')).split('|')[11]).toBe('0');
    const today = await machine('460^admin^20260512^20260512^0^3|');
    // The second turn began one minute after 13:00 and is recorded with its 60 seconds and the
    // recipe's 1500 and 65.
    expect(today).toMatch(/3\|西1\|20260512 13:01:00\|1\|60\|12\|1500\|65\|1$/);
  });

  it('shows a group its new last start, and ends its job', async () => {
    const { machine } = installation();
    await machine('45705admin111720200512 08:30:00');
    await machine('45805admin11');
    expect(await machine('45605admin')).toContain('06东区01720200512 08:30:00');
  });

  it('mixes until the job is done, and tests outputs as they were sent', async () => {
    const { machine, pass } = installation();
    // The codes used here are 2 to start mixing, 4 to set the outputs, 3 to read them back and 1
    // to end the test. Reading changes nothing, so it can be asked twice.
    const command = (code: string, board = NO_RELAY) =>
      `44405admin${board}${NO_RELAY}${NO_RELAY}1${code}0${'10'.repeat(13)}0`;
    await machine(command('2'));
    pass(15);
    expect((await machine('41605admin')).split('#')[14]).toBe('1');
    pass(600);
    expect((await machine('41605admin')).split('#')[14]).toBe('0');
    await machine(command('4', RELAY_3));
    expect(await machine(command('3'))).toContain(`S44400210`);
    expect(await machine(command('3'))).toContain(RELAY_3);
    expect(await machine(command('1'))).toContain('S44400211');
  });

  it('signs in whoever its user list holds', async () => {
    const { house } = installation();
    await house('043004wang03abc06王五20');
    expect(await house('04004wang03abc')).toBe('S040002011');
    // Removes the user again, after which the same name and password get the refusal that a wrong
    // password gets.
    await house('043204wang0006王五00');
    expect(await house('04004wang03abc')).toBe('S040010010');
  });

  it('reads variables as they were set, and knows its new version', async () => {
    const { machine, cloud } = installation();
    await machine('462|admin|{{2.5.0}}_1,');
    expect(await machine('461|admin|2.5.0#')).toBe('S00|2.5.0=1#');
    // Orders an update to 1.0.2. The installation list and the device's own answer must both name
    // that version afterwards.
    await machine('902|1|host|zazidediviv|1.0.2');
    expect(await cloud('321#1#E1')).toContain('20000001,水肥机,1.0.2,1|');
    expect(await machine('903')).toContain('1.0.2');
  });

  it('counts what is taken into the warehouse and out of it', async () => {
    const { cloud } = installation();
    await cloud('706^1^3^12^^2^5');
    await cloud('707^1^3^12^^1^2');
    // Starts from a stock of 5: 5 put in and 2 taken out leave 8. Taking 9 is then refused, and a
    // stock of nothing is no longer listed.
    expect(await cloud('709^1^^^!')).toContain('"num":8');
    expect(await cloud('707^1^3^12^^1^9')).toBe('S70701');
    await cloud('706^1^3^12^^222^0');
    expect(await cloud('709^1^^^!')).toBe('S709{"data":[]}');
  });
});

// The lengths inside the file messages are right, such as 08 for a.config, so a miscount is not
// what makes them fail. The constant assertion keeps the channel names as literal types that
// handle accepts.
it.each([
  ['greenhouse', HOUSE, '319#3#2#0#0#0'],
  ['greenhouse', HOUSE, '3170'],
  ['greenhouse', HOUSE, '02005admin08a.config000003a=1'],
  ['greenhouse', HOUSE, '02005admin32config/auto/disable_1.properties0000060010#$'],
  ['fertilizer', MACHINE, '41505admin08a.config000003a=1'],
  ['fertilizer', MACHINE, '461|admin|2.1'],
  ['fertilizer', MACHINE, '45505admin19undefined'],
] as const)('no device understands %s %s %s', async (channel, series, message) => {
  const { simulator } = installation();
  expect(await simulator.handle(channel, series, message)).toBe('error');
  // The reply alone tells little, so the simulator must also have noted a problem with the
  // message.
  expect(simulator.messages[0]?.problem).toBeDefined();
});

describe('a living installation', () => {
  it('is warm at noon, cold at night, and cooler with open vents', async () => {
    const { simulator, house, pass } = installation();
    const temperature = async () => {
      // The zone is read after a request, so that the simulator has brought its climate up to the
      // current time first.
      await house('05405admin');
      return simulator.zone(HOUSE, 1).climate.temperature;
    };
    const noon = await temperature();
    // Shuts the vent by hand; with the same sun and the same moment, only the position explains
    // the warmer air.
    simulator.zone(HOUSE, 1).positions[4] = 0;
    expect(await temperature()).toBeGreaterThan(noon);
    // Fourteen hours after 13:00 it is 03:00 of the next day.
    pass(14 * 3600);
    expect(await temperature()).toBeLessThan(noon);
  });

  it('has a past, page by page, and no future', async () => {
    const { simulator, house } = installation();
    const page = (day: string, first: number) =>
      house(`01205admin${short('902413', 1)}${day}${short(first)}`);
    expect(await page('20260511', 0)).toMatch(/^S012230/);
    // The first page holds 30 readings, shown as 230: the length 2, then 30. From 90 on there are
    // 6 left, so a past day has 96, as many as it has quarter hours.
    expect(await page('20260511', 90)).toMatch(/^S01216/);
    // The clock stands at 12 May, so the 13th has no readings and no file.
    expect(await page('20260513', 0)).toBe('S01210');
    expect(simulator.readFile(HOUSE, 'data/1/20260511.dat')!.split('^')).toHaveLength(98);
    expect(simulator.readFile(HOUSE, 'data/1/20260513.dat')).toBeUndefined();
  });
});

describe('the ways to the simulated devices', () => {
  // Without another code it sends REQUEST, which asks for a new session; the code granted comes
  // back in the headers of the answer.
  const post = (simulator: Simulator, url: string, body: string, authcode = 'REQUEST') =>
    handleHttp(simulator, { method: 'POST', url, headers: { authcode }, body });
  const text = async (answer: ReturnType<typeof post>) => String((await answer)?.body);

  it('finds a local device by its address and port', async () => {
    const simulator = new Simulator({ frozen: true });
    await post(simulator, 'http://192.168.68.200:4000/request', 'rq=317&sn=');
    await post(simulator, 'http://192.168.68.201:4005/request', 'rq=001&sn=');
    await post(simulator, 'http://192.168.68.200:4005/request', 'rq=461%7Cadmin%7C0.2%23&sn=');
    // The address chooses the device and the port its channel: 4000 is the greenhouse, 4005 the
    // fertilizer. The third request therefore reaches the greenhouse controller's series on the
    // fertilizer channel.
    expect(simulator.messages.map(({ channel, series }) => [channel, series])).toEqual([
      ['greenhouse', HOUSE],
      ['fertilizer', MACHINE],
      ['fertilizer', HOUSE],
    ]);
  });

  it('sends a session that it does not know back to sign in', async () => {
    const simulator = new Simulator({ frozen: true });
    const url = 'http://192.168.68.200:4000/request';
    const granted = (await post(simulator, url, 'rq=317&sn='))!.headers['authcode'];
    expect(await text(post(simulator, url, 'rq=317&sn=', granted))).toContain('S317std');
    expect(await text(post(simulator, url, 'rq=317&sn=', 'other'))).toContain('error:relogin');
  });
});
