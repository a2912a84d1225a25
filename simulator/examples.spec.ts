/*
 * Pins the exact text that the simulated devices answer to single messages. A table pairs each
 * request with its reply and, where needed, a step that prepares the state first. Every row runs
 * on its own frozen simulator, so rows do not influence each other and can be moved or added
 * freely. Besides the reply, the log of the simulator must show that the message was understood.
 * One reply that comes compressed is unpacked and checked on its own.
 */
import { inflateSync } from 'node:zlib';
import { describe, expect, it } from 'vitest';
import { type Channel, type Controller, type Machine, Simulator } from './index';

/**
 * The first two are greenhouse controllers that differ in kind, as their answers to 317 show: std
 * for the one and pro for the other.
 */
const HOUSE = '10000001';
const PRO = '10000002';
const MACHINE = '20000001';
const G: Channel = 'greenhouse';
const F: Channel = 'fertilizer';

/**
 * One row of the table. The reply is compared as a whole, so a changed default in the simulator
 * shows up here as a failed row.
 */
interface Example {
  /**
   * Spread into the first two arguments of handle. An empty series addresses the installation as a
   * whole and not a device.
   */
  to: [channel: Channel, series: string];
  request: string;
  reply: string;
  /**
   * Runs before the request on the same simulator. Its result is awaited and then ignored, so it
   * may return anything, including the promise of an earlier message.
   */
  given?: (simulator: Simulator) => unknown;
}

/**
 * Removes the zones after the first from the controller's own list, for replies that would
 * otherwise go on with a part for each further zone.
 */
const oneZone = (simulator: Simulator) => simulator.controller().zones.splice(1);

/**
 * Two switches and one device with short names, so the order in the reply can be seen: A and B,
 * then C.
 */
const nameFileOf = (simulator: Simulator) =>
  simulator.writeFile(
    HOUSE,
    'config/nameconfig.properties',
    'switch.size=2^switch.1=A^switch.2=B^device.size=1^device.1=C^#$',
  );

/**
 * Adds a user straight to the site's list, without a message. The name matches the 06甲乙 of the
 * requests: two characters of three bytes each.
 */
const users = (site: Controller | Machine, code: string, password = '') =>
  site.users.push({ code, password, name: '甲乙', type: '0', zone: '' });

const twoValves = (simulator: Simulator) => {
  const path = 'config/garden_ui.properties';
  // Lowers the stated number of valves and leaves the entries themselves. The reply then lists 1_3
  // and 1_4 and stops before the third; its length 000020 counts bytes, with three for each
  // Chinese character.
  const text = simulator.readFile(MACHINE, path)!.replace('switch.size=3', 'switch.size=2');
  simulator.writeFile(MACHINE, path, text);
};

/**
 * Many messages put a length before each text, counted in UTF-8 bytes: 05admin, or 09管理员 for three
 * characters of three bytes. Numbers often carry a single digit for their length, so 560000 is the
 * five-digit number 60000 and 10 is a zero. Parts of a reply can be checked by hand this way when
 * a row has to change.
 */
const examples: Example[] = [
  {
    to: [F, MACHINE],
    request: '001',
    reply:
      'S001|1520|215|375|62|0|0|0|0|1000000000|0^0^0^0^0^0^0^0^0^0^0^0^0^0^0|0|1500|65|0|1|1|1|0|0|0|0|0|0|0|000|0|0|0|0|0',
  },
  { to: [F, MACHINE], request: '002|99|1500|1|0|0|0', reply: 'S002|0' },
  {
    to: [G, HOUSE],
    given: oneZone,
    request: '0096902413005admin',
    reply:
      'S0091111041区32353618512000025001001002800100000000000000000100000000000000010000000000000000000003182355552000022503210335531202301032103355312023010321033553120230103450101010101010101010190^0^0^0^0^0^0^0^0^0',
  },
  {
    to: [G, HOUSE],
    // Written beforehand because the read must find it. The nine characters of the content, with
    // its end mark, give the 000009 of the reply; a file that does not exist gives the length
    // 000000 in the next row.
    given: (simulator) => simulator.writeFile(HOUSE, 'config/menu.properties', 'size=8^#$'),
    request: '0101122config/menu.properties0',
    reply: 'S010000009size=8^#$',
  },
  { to: [G, HOUSE], request: '0101112config/none0', reply: 'S010000000' },
  {
    to: [G, HOUSE],
    // The content is 32 digits and the two characters of the end mark, hence 000034. This reply
    // starts with ^ where the other reads of a file start with S.
    given: (simulator) =>
      simulator.writeFile(
        HOUSE,
        'config/auto/disable_1.properties',
        '00000000000000000000000000000000#$',
      ),
    request: '0101132config/auto/disable_1.properties512345',
    reply: '^01000003400000000000000000000000000000000#$',
  },
  {
    to: [G, HOUSE],
    request: '01111000009size=8^#$24config/auto/1.properties105admin',
    reply: 'Sok',
  },
  {
    to: [G, HOUSE],
    request: '01205admin6902413112024050110',
    reply: 'S01211081532353618512000321033553120321033553120321033553120',
  },
  {
    to: [G, HOUSE],
    request: '013110320240501',
    reply: 'S013000050job.1.end=09:30:00^job.size=1^job.1.start=08:00:00',
  },
  {
    to: [G, HOUSE],
    // Adds a second day to a job list that already has 1 May. The reply gives both days in order,
    // 16 characters in all, hence 0016; the next row asks another list, which is empty.
    given: (simulator) =>
      simulator
        .zone(HOUSE, 1)
        .jobs.get('03')!
        .set('20240503', { start: '08:00:00', end: '09:00:00' }),
    request: '013110320240507',
    reply: 'S0130000162024050120240503',
  },
  { to: [G, HOUSE], request: '013110420240507', reply: 'S013000000' },
  {
    to: [G, HOUSE],
    request: '0141101202401010050job.1.end=09:00:00^job.size=1^job.1.start=08:00:0011010',
    reply: 'S014000000',
  },
  {
    to: [G, HOUSE],
    request: '0151111000000000000000000000000000000005admin101010101010101010101010',
    reply: 'S0150032353618512000',
  },
  {
    to: [G, HOUSE],
    given: (simulator) => (simulator.zone(HOUSE, 1).positions[10] = 50),
    request: '016117a230245',
    reply: 'S016001023010250102750245',
  },
  { to: [G, HOUSE], request: '01711111', reply: 'S01700' },
  { to: [G, PRO], request: '01711111', reply: 'S01700' },
  { to: [G, HOUSE], request: '01711131', reply: 'S017010015没有该任务' },
  {
    to: [G, HOUSE],
    request: '02005admin32config/auto/disable_1.properties00003400100000000000000000000000000000#$',
    reply: 'S02000',
  },
  { to: [G, HOUSE], request: '04005admin06123456', reply: 'S040001011' },
  { to: [F, MACHINE], request: '04005admin06123456', reply: 'S040001111000010' },
  { to: [G, HOUSE], request: '04005admin0512345', reply: 'S040010010' },
  {
    to: [G, HOUSE],
    request: '0411041000',
    reply: 'S04112125admin09管理员100004lisi06李四0130043区',
  },
  { to: [G, PRO], request: '042', reply: 'S0421号2号' },
  { to: [G, HOUSE], request: '043004lisi04abc106李四013', reply: 'S04300000' },
  {
    to: [F, MACHINE],
    // The user has to exist before the message can remove it.
    given: (simulator) => users(simulator.machine(), 'abc'),
    request: '043203abc0006甲乙0005admin',
    reply: 'S04300000',
  },
  {
    to: [F, MACHINE],
    // The stored password is the old one that the message names, old1, which it then exchanges for
    // new12.
    given: (simulator) => users(simulator.machine(), 'zhang', 'old1'),
    request: '043305zhang04old105new120000',
    reply: 'S04300000',
  },
  {
    to: [G, HOUSE],
    // Stores two entries one after the other, since the reply lists the names in the order they
    // were stored. The length 13 is six bytes for each name and one for the ^ between them.
    given: async (simulator) => {
      await simulator.handle(G, HOUSE, '04605admin11306夏季000004a=1^');
      await simulator.handle(G, HOUSE, '04605admin11306冬季000004b=1^');
    },
    request: '04605admin11000000000',
    reply: 'S04600000013夏季^冬季',
  },
  {
    to: [G, HOUSE],
    // Stores the entry that the request then asks for by name. The reply is its content, a=1^,
    // after the length 4.
    given: (simulator) => simulator.handle(G, HOUSE, '04605admin11306夏季000004a=1^'),
    request: '04605admin11106夏季000000',
    reply: 'S04600000004a=1^',
  },
  {
    to: [G, HOUSE],
    request: '0471123255380010005A2102501230ZZZ26005adminZ010100ZZZZZ',
    reply: 'S0473255380010005A2002102501230ZZZ260Z010100ZZZZZZZ',
  },
  { to: [G, HOUSE], request: '04805admin11301A000004a=1^', reply: 'S04800000000' },
  { to: [G, HOUSE], request: '050111', reply: 'S050000512345' },
  { to: [G, HOUSE], request: '05105admin', reply: 'S051001106温度00032350003℃' },
  {
    to: [G, HOUSE],
    request: '05205admin6902413112024100110',
    reply: 'S052110131853253316081234567833013-15',
  },
  {
    to: [G, HOUSE],
    given: oneZone,
    request: '05405admin',
    reply: 'S1#1#0|235#618#450#12000#0#50#0#80#0#0#0#0#0#0#0^',
  },
  { to: [G, HOUSE], request: '30711110223227', reply: 'S30700' },
  {
    to: [G, HOUSE],
    request: '30805admin11',
    reply: 'S00^0^235|235#618|618#450|450#12000|12000',
  },
  {
    to: [G, HOUSE],
    request: '31005admin11',
    reply:
      'S00^0#1^235|1|235#618|1|618#450|1|450#12000|1|12000#210|1|210#355|1|355#120|1|120#30|1|30^182#555#25#0#0#0#0#0#0#0^0#50#0#0#80#0#0#0#0#0#0^1000000000000000#0000000000000000',
  },
  { to: [G, HOUSE], given: nameFileOf, request: '31105admin', reply: 'S00^A#B^C' },
  {
    to: [F, MACHINE],
    request: "315{'usercode':'admin','code':0,date:'T','number':1,'serial':'1','type':'0'}",
    reply: 'S{"Axisdata":["08:00","09:00"],"series_data":[215,198]}',
  },
  {
    to: [G, HOUSE],
    request: '316eNozNjQzNDQAAcvizKpUW4s4ZRUjk+T8vLTMdP3E0pJ8fUO9gqL8gtSikszUYkMD08SU3Mw8AKy5ETk=',
    reply: 'Sok',
  },
  { to: [G, PRO], request: '317', reply: '    pro' },
  { to: [G, HOUSE], request: '317', reply: 'S317std' },
  {
    to: [G, HOUSE],
    request: '318#3#5#',
    reply: 'S318#00#3,0,1,24,2,1,0,#5,2,0,0,0,0,1,通讯故障#',
  },
  { to: [G, HOUSE], request: '319#3#1#1#24#2#', reply: 'S319#00#' },
  { to: [G, HOUSE], request: '319#5#1#1#24#2#', reply: 'S319#01#设备离线#' },
  {
    to: [G, ''],
    given: oneZone,
    request: '320#10000001#',
    reply: 'S320#10000001,1,0,1,0,235,618,12000,450,0,50,0,80,0,0,0,0,0,0,0|',
  },
  {
    to: [G, ''],
    request: '321#0#13900000001',
    reply: 'S321#00#E1,示范园,13900000001/13900000002,13900000001|',
  },
  {
    to: [G, ''],
    request: '321#1#E1',
    reply: 'S321#00#10000001,一号温室,1.0.0,0|20000001,水肥机,1.0.0,1|',
  },
  { to: [G, ''], request: '321#4#E1#13900000001#1|2', reply: 'S321#00#' },
  { to: [G, ''], request: '321#4#E1#13900000002#1|2', reply: 'S321#01#无权限' },
  {
    to: [F, MACHINE],
    // The braces in the value must come back exactly as written. The 45 in the reply is the length
    // of the whole text including its end mark.
    given: (simulator) =>
      simulator.writeFile(
        MACHINE,
        'config/auto/garden.properties',
        'size=1^menu.1.name=Flush^menu.1.file={{1}}^#$',
      ),
    request: '40205admin29config/auto/garden.properties',
    reply: 'S40200000045size=1^menu.1.name=Flush^menu.1.file={{1}}^#$',
  },
  { to: [F, MACHINE], request: '40205admin06config', reply: 'S40205000000' },
  {
    to: [F, MACHINE],
    request: '40305admin29config/auto/garden.properties000027group.size=1^group.1.name=A010010',
    reply: 'S40300000000',
  },
  {
    to: [F, MACHINE],
    // Puts the valves into a known state: 1_4 open, 1_3 waiting. In the reply 11141 is the open
    // valve with a final 1, 11130 is shut, and the part after the ^ is the queue.
    given: (simulator) => {
      simulator.machine().open.clear();
      simulator.machine().open.add('1_4');
      simulator.machine().queue.push('1_3');
    },
    request: '40405admin',
    reply: 'S4040013111301114112150^1,3#',
  },
  {
    to: [F, MACHINE],
    // Empties the set so that the reply does not depend on what a new installation has open.
    given: (simulator) => simulator.machine().open.clear(),
    request: '40605admin',
    reply: 'S406001111111301112130',
  },
  {
    to: [F, MACHINE],
    // Starts a job through the same message that a row further down checks for its reply. The
    // state then begins with 1 and gives the time 60000; the row after this one asks without a job
    // and gets 0 and no such time.
    given: (simulator) =>
      simulator.handle(F, MACHINE, '41205admin111510100101010101056000010111311010101010'),
    request: '41105admin',
    reply: 'S4110015600001010',
  },
  { to: [F, MACHINE], request: '41105admin', reply: 'S411000101010' },
  {
    to: [F, MACHINE],
    request: '41205admin111510100101010101056000010111311010101010',
    reply: 'S41200000000',
  },
  {
    to: [F, MACHINE],
    request: '41505admin31config/auto/recycler.properties000006a=1^#$',
    reply: 'S41500000000',
  },
  {
    to: [F, MACHINE],
    request: '41605admin',
    reply:
      'S416#00#0#30#2500#65#100#200#300#0#0#0#0#1#0#1000#就绪#0#7000#200#1000|A#1500#65#200#500#600#1#20240501#0#0#0#0#1000#7000#0',
  },
  {
    to: [F, MACHINE],
    request: '41705admin39config/auto/recycler_heating.properties000006a=1^#$',
    reply: 'S41700000000',
  },
  {
    to: [F, MACHINE],
    given: twoValves,
    request: '41805admin',
    reply: 'S418000000201_3=*总阀|1_4=东1',
  },
  { to: [F, MACHINE], request: '419#admin^1,4#', reply: 'S41900' },
  { to: [F, MACHINE], request: '44305admin', reply: 'S44300' },
  {
    to: [F, MACHINE],
    request:
      '44405admin000000000000000000000000000000000000000000000000130101010101010101010101010100',
    reply: 'S4440010101010104150026541200260',
  },
  {
    to: [F, MACHINE],
    request:
      '44405admin000000001000000010000000000000000000000000000000140101010101010101010101010100',
    reply:
      'S444002101010101041500265412002601000000000010000000100000000000000010101010101010101010',
  },
  {
    to: [F, MACHINE],
    request: '45505admin11',
    reply:
      'S45500232353618512000225034505120003345331243550434001105-12 08:301105-12 08:400808:30:00121113111140',
  },
  {
    to: [F, MACHINE],
    request: '45605admin',
    reply: 'S456000001101106东区21720240512 08:30:00110011001000100010',
  },
  { to: [F, MACHINE], request: '45705admin111720200512 08:30:00', reply: 'S45700' },
  { to: [F, MACHINE], request: '45705admin110800:00:00', reply: 'S45701' },
  { to: [F, MACHINE], request: '45805admin11', reply: 'S45800' },
  { to: [F, MACHINE], request: '459', reply: 'S4591|*总阀^2|东1^3|西1' },
  {
    to: [F, MACHINE],
    request: '460^admin^20240501^20240505^0^2|',
    reply: 'S4602|东1|20240501 10:20:30|1|600|120|1500|65|0',
  },
  { to: [F, MACHINE], request: '460^admin^20230501^20230505^0^2|', reply: 'S460' },
  { to: [F, MACHINE], request: '461|admin|2.1#2.5.0#', reply: 'S00|2.1=1520#2.5.0=0#' },
  { to: [F, HOUSE], request: '462|admin|{{0.2}}_15,{{0.6}}_1,', reply: 'S00|' },
  {
    to: [G, ''],
    request: '701',
    reply:
      'S701{"data":[{"p_id":1,"p_name":"仓库"},{"p_id":2,"p_name":"货架"},{"p_id":3,"p_name":"货物"},{"p_id":4,"p_name":"入库原因"},{"p_id":5,"p_name":"出库原因"}]}',
  },
  {
    to: [G, ''],
    request: '702^1^2^3^5^4',
    reply:
      'S702{"data":[{"code":1,"data":[{"p_value":1,"p_desc":"主仓","p_remark":""}]},{"code":2,"data":[{"p_value":3,"p_desc":"a架","p_remark":""}]},{"code":3,"data":[{"p_value":12,"p_desc":"螺栓","p_remark":""}]},{"code":5,"data":[{"p_value":1,"p_desc":"领用","p_remark":""}]},{"code":4,"data":[{"p_value":2,"p_desc":"采购","p_remark":""}]}]}',
  },
  { to: [G, ''], request: '706^1^3^12^^2^5', reply: 'S70600' },
  { to: [G, ''], request: '707^1^3^12^^1^2', reply: 'S70700' },
  { to: [G, ''], request: '708^3^13^bolt^^0', reply: 'S70800' },
  {
    to: [G, ''],
    // Renames the goods first, because the search is for a Latin word. %bolt% finds Bolt M8 and A%
    // finds the shelf a架, so the search ignores case. The untouched stock of 5 is what the reply
    // counts.
    given: (simulator) => simulator.handle(G, '', '708^3^12^Bolt M8^^2'),
    request: '709^1^%bolt%^A%^!',
    reply: 'S709{"data":[{"store_id":1,"rack_id":3,"goods_id":12,"num":5}]}',
  },
  {
    to: [G, ''],
    request: '710^2^%a%^',
    reply: 'S710{"code":"00","data":[{"p_value":3,"p_desc":"a架"}]}',
  },
  { to: [G, HOUSE], request: '711#0#1#一号', reply: 'S^00' },
  {
    to: [G, HOUSE],
    request: '902|1|cloud.example|greenhouse|1.0.1',
    reply: 'S902|升级命令已接收',
  },
  { to: [F, MACHINE], request: '903', reply: 'S903|升级成功' },
  { to: [G, ''], request: '905#1#10000001_010_ui_nameconfig', reply: 'ok' },
  { to: [G, '99999999'], request: '31005admin11', reply: 'error:no such machine' },
];

describe('the simulated installation', () => {
  it.each(examples)('answers $request', async ({ to, request, reply, given }) => {
    // Made anew for each row, so a row that writes files, users or stock leaves nothing behind for
    // the next.
    const simulator = new Simulator({ frozen: true });
    await given?.(simulator);
    expect(await simulator.handle(...to, request)).toBe(reply);
    // Looks at the last message, because the preparation may have sent others before it. An error
    // reply can still pass here: an unknown series is answered with an error and not noted as a
    // problem.
    expect(simulator.messages.at(-1)?.problem).toBeUndefined();
  });

  it('sends the main screen compressed when asked to', async () => {
    const simulator = new Simulator({ frozen: true });
    simulator.writeFile(HOUSE, 'config/ui/main.json', '{"titlename":"","list":[]}^#$^');
    // The CM at the end asks for compression. The reply is then zlib data in base64, and it has to
    // be unpacked before the usual form with its length shows: 26 characters of JSON and 4 of end
    // mark give 000030.
    const reply = await simulator.handle(G, HOUSE, '0101119config/ui/main.json0CM');
    expect(inflateSync(Buffer.from(reply, 'base64')).toString()).toBe(
      'S010000030{"titlename":"","list":[]}^#$^',
    );
  });
});
