/*
 * Checks the services that read, write and list configuration files by giving each a canned reply
 * and comparing both its result and the messages it sent. Replies are written out as the device
 * sends them: a lead character, the message code, for some codes a two-digit result, then a
 * six-digit length and the text. Many cases turn on that length, because a text that is written
 * back later must not be accepted when cut. Failures are often turned into text with
 * `failureText`, so that results and rejections can be compared alike.
 */
import { expect, test } from 'vitest';
import { toZlibBase64 } from '../codec/zlib-base64';
import { HouseSession } from '../session/house-session';
import { deviceOf } from '../device';
import { ZONE, serviceWith } from '../testing/service';
import { failureText } from '../failure';
import { CloudConfigService } from './config-copies';
import { ConfigFileQueryService, ConfigFileUpdateService } from './config-files';
import { ConfigUploadService } from './config-upload';
import { NameConfigService } from './name-config';

const MAIN = 'config/ui/main.json';

test('the cloud sends the main screen compressed, a local device and other files plain', async () => {
  // Without 'S010' there remain the length 000009 and the nine characters of 'size=8^#$'.
  const plain = serviceWith(ConfigFileQueryService, 'S010000009size=8^#$');
  expect(await plain.service.query(ZONE, 'config/menu.properties')).toBe('size=8^#$');
  // The screen text mixes `%u6e29`, `%41` and unescaped characters; decoding must turn the first
  // two into 温 and A and leave the others as they are.
  const screen = toZlibBase64('S010000000{"text":"%u6e29%41é温"}^#$^');
  const packed = serviceWith(ConfigFileQueryService, screen);
  expect(await packed.service.query(ZONE, MAIN)).toBe('{"text":"温Aé温"}^#$^');
  // The same path asked of a local device must go out without 'CM', since only the cloud is asked
  // to compress.
  await plain.service.query({ ...deviceOf({}, true), serial: '1' }, MAIN);
  expect([...plain.sent, ...packed.sent].map(({ message }) => message)).toEqual([
    '0101122config/menu.properties0',
    '0101119config/ui/main.json0',
    '0101119config/ui/main.json0CM',
  ]);
  // Reads from the cloud get 30 seconds; for the local device no time limit is passed on.
  expect(plain.sent.map(({ timeoutMs }) => timeoutMs)).toEqual([30_000, undefined]);
});

test('a device without a screen of its own is told from a failure', async () => {
  // The reply is plain although compression was asked for, so inflating it fails. That particular
  // text is how a caller can tell a missing screen from, say, a timeout.
  const { service } = serviceWith(ConfigFileQueryService, 'S010000000');
  await expect(service.query(ZONE, MAIN)).rejects.toBe('incorrect header check');
});

// In 'half a file' the length promises nine characters and four arrive. A wrong length is
// tolerated when the text has its end mark, and a missing end mark when the length fits:
// 'name=东区^a' is nine characters long, though more bytes.
test.each([
  ['nothing', 'S', '回复数据不完整'],
  ['a refusal', 'S01', '回复数据不完整'],
  ['an error page', '<html>Bad gateway</html>', '回复数据不完整'],
  ['the head alone', 'S010000009', '回复数据不完整'],
  ['half a file', 'S010000009size', '回复数据不完整'],
  ['an empty file', 'S010000000', ''],
  ['a file counted differently', 'S010000002size=8^#$', 'size=8^#$'],
  ['a file without an end mark', 'S010000006size=8', 'size=8'],
  ['one counted in characters', 'S010000009name=东区^a', 'name=东区^a'],
])('a file that is written back, answered by %s, reads as "%s"', async (_, reply, expected) => {
  const { service } = serviceWith(ConfigFileQueryService, reply);
  expect(await service.queryWhole(ZONE, 'a.properties').catch(failureText)).toBe(expected);
});

/**
 * Answers the probe '317' with `probe` and every other message with `reply`. An `Error` in either
 * place stands for a rejection.
 */
const upload = (probe: string | Error, reply: string | Error) =>
  serviceWith(ConfigUploadService, async (message) => {
    const answer = message === '317' ? probe : reply;
    // Throws the bare message, because the service appends the failure to its own text: an `Error`
    // object would read 'Error: busy' there.
    if (answer instanceof Error) throw answer.message;
    return answer;
  });

// A refused and an unanswered probe both lead to the plain form 011, but the step shown to the
// user differs slightly in wording.
test.each([
  ['takes', 'S317std', '316', '检查成功,正在压缩上传...', '压缩提交失败:busy'],
  [
    'refuses',
    'error',
    '011',
    '不能压缩，正在进行普通上传，建议联系供应商升级后台系统',
    '提交失败:busy',
  ],
  [
    'ignores',
    new Error('timeout'),
    '011',
    '不能压缩，正在普通上传，建议联系供应商升级后台系统',
    '提交失败:busy',
  ],
])(
  'a controller that %s compressed uploads gets its form',
  async (_, probe, code, step, failed) => {
    const { service, sent } = upload(probe, '版本冲突');
    const shown: string[] = [];
    const show = (text: string) => shown.push(text);
    // The blank file name falls back to the path built from the zone, `config/auto/1.properties`.
    // The controller's reason is a normal result here, not a rejection.
    expect(await service.update(ZONE, 'size=8^#$', ' ', show)).toBe('版本冲突');
    const body = '11000009size=8^#$24config/auto/1.properties105admin';
    // In the compressed form the code 316 occurs twice: inside the compressed message and again,
    // readable, in front of it.
    const message = code === '011' ? `011${body}` : `316${toZlibBase64(`316${body}`)}`;
    expect(sent.map((request) => request.message)).toEqual(['317', message]);
    expect(shown).toEqual(['检查能否压缩', step]);

    // Only 'busy' gets the prefix. A lost answer must stay exactly 'timeout', or the caller could
    // not recognise it and check whether the file arrived.
    for (const [failure, told] of [
      ['busy', failed],
      ['timeout', 'timeout'],
    ] as const) {
      const failing = upload(probe, new Error(failure)).service;
      await expect(failing.update(ZONE, 'a=1^#$')).rejects.toBe(told);
    }
  },
);

test('a file that arrived incompletely is no success', async () => {
  // The '05' behind the message code 020 is the refusal code that says the file did not arrive
  // whole.
  const { service, sent } = serviceWith(ConfigFileUpdateService, 'S02005');
  await expect(service.update(ZONE, 'admin', 'a.properties', 'x#$')).rejects.toMatchObject({
    code: '05',
  });
  expect(sent[0]?.message).toBe('02005admin12a.properties000003x#$');
});

test('copies are listed, and loaded unless the cloud refuses', async () => {
  const copies = (reply: string) => serviceWith(CloudConfigService, reply);
  // The length 13 counts the UTF-8 bytes of these five characters, so a length in bytes must be
  // accepted as well.
  const list = copies('S04600000013夏季^冬季');
  expect(await list.service.list(ZONE)).toEqual(['夏季', '冬季']);
  expect(list.sent).toMatchObject([{ message: '04605admin11000000000', peer: ZONE }]);
  const load = (reply: string) => copies(reply).service.load(ZONE, '夏季').catch(failureText);
  expect(await load('S04600000004a=1^')).toBe('a=1^');
  // Eight are promised and four arrive, so the copy must not be loaded. The next reply carries the
  // result 01, and its text becomes the reason for the refusal.
  expect(await load('S04600000008a=1^')).toBe('回复数据不完整');
  expect(await load('S04601000012没有配置')).toBe('没有配置');
  expect(await load('error')).toBe('error');
});

test('names belong to the controller that was asked, and stay when it does not answer', async () => {
  const session = new HouseSession();
  const files = {
    provide: ConfigFileQueryService,
    // Built in a factory so that its `inject` call runs within an injection context.
    useFactory: () => new ConfigFileQueryService(),
  };
  // Each call makes a new service with its own reply but the same session, so names loaded by one
  // call are still there after the next.
  const names = (reply: string) =>
    serviceWith(NameConfigService, reply, [{ provide: HouseSession, useValue: session }, files])
      .service;
  // Two switches are declared and only the second is named; the first must keep its place as an
  // empty name.
  const file = 'switch.size=2^switch.2=风机2^device.size=1^device.1=风机^vars=8.48.4|^#$';
  await names(`S010000000${file}`).AndLoadNameConfig(ZONE);
  await expect(names('S010000000').AndLoadNameConfig(ZONE)).rejects.toBe('no data');
  // This reply breaks off within the device name and also names switch 1. Had any of it been taken
  // over, the lists below would show 风机1 or 外.
  const cut = 'S010000090switch.size=2^switch.1=风机1^switch.2=风机2^device.size=2^device.1=外';
  await expect(names(cut).AndLoadNameConfig(ZONE)).rejects.toThrow();
  expect(session.getSwichName(ZONE)).toEqual(['', '风机2']);
  expect(session.getDeviceName(ZONE)).toEqual(['风机']);
  expect(session.getVars(ZONE)).toEqual({ '8.48.4': '' });
  expect(session.getSwichName({ ...ZONE, series: '10000002' })).toEqual([]);
});
