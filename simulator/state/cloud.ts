/*
 * Builds the sample state of the simulated cloud: user records, enterprises, numbered tables and
 * stock, all held in memory. newCloud makes new maps and arrays on each call, so changes to one
 * cloud do not reach another. User records are stored encrypted under the path from userFile, and
 * the user's code serves as both file name and key, so the two have to agree. The other files are
 * kept as plain text.
 */
import { encrypt } from '../../src/core/session/text-cipher';

/**
 * Users and admins hold user codes, and being an admin is recorded apart from being a user: the
 * sample admin is in both lists. A device's series and type repeat fields of SITES, where 10000001
 * also has type 0 and 20000001 type 1.
 */
export interface Enterprise {
  id: string;
  name: string;
  users: string[];
  admins: string[];
  devices: { series: string; name: string; address: string; type: string }[];
}

/**
 * The value is the number by which stock lines refer to the entry, not its position in the table.
 */
export interface Parameter {
  value: number;
  name: string;
  remark: string;
}

interface StockLine {
  store: number;
  rack: number;
  goods: number;
  quantity: number;
}

/**
 * The readonly fields fix which map or array a cloud holds, not what is in it, so entries can
 * still be added, changed or removed in place.
 */
export interface Cloud {
  readonly files: Map<string, string>;
  readonly enterprises: Enterprise[];
  readonly tables: Map<string, { name: string; entries: Parameter[] }>;
  readonly stock: StockLine[];
  /** Named copies of configurations: of one site, or templates for all sites of an edition. */
  readonly copies: Map<string, Map<string, string>>;
  /** Cached name files that were dropped, in order. */
  readonly dropped: string[];
}

/**
 * The code names the user's files, is the key of the user's record and is written into the served
 * page as a privileged user. The password stands again as a literal at the start of SITES, so the
 * two have to change together.
 */
export const CLOUD_USER = { code: '13900000001', password: 'abc123' };
const COLLEAGUE = '13900000002';

/**
 * Sections start at '#': after the password come the sites, then one last section of figures that
 * is not a site. A site's fields are split by '|': series, address, user, password, name and type.
 * Site 10000001 goes on with the series of another site, 20000001, and a video entry whose parts
 * are split by '$'. The pieces are joined without a separator, so each needs its own leading '#'.
 */
const SITES =
  'abc123' +
  '#10000001|192.168.68.200|admin|123456|一号温室|0|20000001|现场$http://127.0.0.1/live.m3u8$$$$$$,' +
  '#10000002|192.168.68.200|admin|123456|二号温室|3|' +
  '#20000001|192.168.68.201|admin|123456|水肥机|1|' +
  '#30000001|192.168.68.202|admin|123456|气象站|2|' +
  '#A/40/10,B/60/30|广告/30,人工/10|营销投入量/销售量,1月/2/2.6,2月/4.9/5.9';

export function userFile(user: string): string {
  return `user/${user}.properties`;
}

/** Encrypts a user's record as the cloud keeps it, with the user's code as the key. */
export function sealedRecord(user: string, record: string): string {
  // The ending is added after encryption, so it stays readable and is no part of the cipher text.
  return encrypt(record, user) + '#$';
}

/**
 * The colleague's record stops right after its first '#', so that user has no sites, yet belongs
 * to the enterprise without being an admin. This gives a second user with fewer rights and less
 * data than CLOUD_USER.
 */
export function newCloud(): Cloud {
  const menu = [
    { zh: '大屏', en: 'Screen', url: 'demo.json' },
    // Without a host, the browser asks the one that served the app.
    { zh: '说明', en: 'Help', url: 'http:/help.html' },
  ];
  const user = CLOUD_USER.code;
  return {
    files: new Map([
      [userFile(user), sealedRecord(user, SITES)],
      [userFile(COLLEAGUE), sealedRecord(COLLEAGUE, 'abc123#')],
      [`userconf/${user}/${user}.json`, JSON.stringify(menu) + '^#$'],
      ['config/ver.json', JSON.stringify({ house: '1.0.1', garden: '1.0.2' })],
    ]),
    enterprises: [
      {
        id: 'E1',
        name: '示范园',
        users: [user, COLLEAGUE],
        admins: [user],
        devices: [
          { series: '10000001', name: '一号温室', address: '192.168.68.200', type: '0' },
          { series: '20000001', name: '水肥机', address: '192.168.68.201', type: '1' },
        ],
      },
    ],
    tables: new Map([
      ['1', table('仓库', 1, '主仓')],
      ['2', table('货架', 3, 'a架')],
      ['3', table('货物', 12, '螺栓')],
      ['4', table('入库原因', 2, '采购')],
      ['5', table('出库原因', 1, '领用')],
    ]),
    stock: [{ store: 1, rack: 3, goods: 12, quantity: 5 }],
    copies: new Map(),
    dropped: [],
  };
}

/**
 * Makes a table with a single entry and an empty remark: table('货架', 3, 'a架') gives one rack with
 * the value 3, though it is the first in its list.
 */
function table(name: string, value: number, entry: string) {
  return { name, entries: [{ value, name: entry, remark: '' }] };
}
