// Ionic's services need it when no build has compiled them.
import '@angular/compiler';
import { beforeEach, expect, test } from 'vitest';
import { toZlibBase64 } from '../codec/zlib-base64';
import { HouseSession } from '../session/house-session';
import { serviceWith } from '../testing/service';
import { setServerMode } from '../transport/server-mode';
import { AlertToastPresenter } from '../ui/alert-toast-presenter';
import { ProgressOverlay } from '../ui/progress-overlay';
import { CloudConfigService } from './config-copies';
import { ConfigFileQueryService, ConfigFileUpdateService } from './config-files';
import { ConfigUploadService } from './config-upload';
import { NameConfigService } from './name-config';

const S = '10000001';
const MAIN = 'config/ui/main.json';

/** What the overlay says, step by step; "" once it is gone. */
let shown: string[];
const overlay = {
  provide: ProgressOverlay,
  useValue: {
    during: async (text: string, work: (show: (text: string) => void) => Promise<unknown>) => {
      shown.push(text);
      return work((next) => void shown.push(next)).finally(() => shown.push(''));
    },
  },
};

let session: HouseSession;
let houseSession: { provide: typeof HouseSession; useValue: HouseSession };

beforeEach(() => {
  shown = [];
  session = new HouseSession();
  houseSession = { provide: HouseSession, useValue: session };
});

test('the cloud sends the main screen compressed, a local device and other files plain', async () => {
  const plain = serviceWith(ConfigFileQueryService, 'S010000009size=8^#$');
  expect(await plain.service.query(S, '1', 'config/menu.properties')).toBe('size=8^#$');
  const screen = toZlibBase64('S010000000{"text":"%u6e29%41é温"}^#$^');
  const packed = serviceWith(ConfigFileQueryService, screen);
  expect(await packed.service.query(S, '1', MAIN)).toBe('{"text":"温Aé温"}^#$^');
  setServerMode('house');
  await plain.service.query(S, '1', MAIN);
  expect([...plain.sent, ...packed.sent].map(({ message }) => message)).toEqual([
    '0101122config/menu.properties0',
    '0101119config/ui/main.json0',
    '0101119config/ui/main.json0CM',
  ]);
});

test('a device without a screen of its own is told from a failure', async () => {
  const { service } = serviceWith(ConfigFileQueryService, 'S010000000');
  await expect(service.query(S, '1', MAIN)).rejects.toBe('incorrect header check');
});

const upload = (probe: string | Error, reply: string | Error) =>
  serviceWith(
    ConfigUploadService,
    async (message) => {
      const answer = message === '317' ? probe : reply;
      if (answer instanceof Error) throw answer.message;
      return answer;
    },
    [overlay],
  );

test.each([
  ['takes', 'S317std', '316', '检查成功,正在压缩上传...', '压缩提交失败:timeout'],
  [
    'refuses',
    'error',
    '011',
    '不能压缩，正在进行普通上传，建议联系供应商升级后台系统',
    '提交失败:timeout',
  ],
  [
    'ignores',
    new Error('timeout'),
    '011',
    '不能压缩，正在普通上传，建议联系供应商升级后台系统',
    '提交失败:timeout',
  ],
])('a controller that %s compressed uploads gets its form', async (_, probe, code, step, lost) => {
  const { service, sent } = upload(probe, '版本冲突');
  expect(await service.update(S, '1', 'admin', 'size=8^#$', ' ')).toBe('版本冲突');
  const body = '11000009size=8^#$24config/auto/1.properties105admin';
  const message = code === '011' ? `011${body}` : `316${toZlibBase64(`316${body}`)}`;
  expect(sent.map((request) => request.message)).toEqual(['317', message]);
  expect(shown).toEqual(['检查能否压缩', step, '']);

  const failing = upload(probe, new Error('timeout')).service;
  await expect(failing.update(S, '1', 'admin', 'a=1^#$')).rejects.toBe(lost);
  expect(shown.at(-1)).toBe('');
});

test('a file that arrived incompletely is reported by its code', async () => {
  const { service, sent } = serviceWith(ConfigFileUpdateService, 'S02005');
  expect(await service.update(S, 'admin', 'a.properties', 'x#$')).toBe('05');
  expect(sent[0]?.message).toBe('02005admin12a.properties000003x#$');
});

test('copies are listed, and loaded with their code', async () => {
  session.setDevseSsion({ series: S, usercode: 'admin', serial: '1' });
  const copies = (reply: string) => serviceWith(CloudConfigService, reply, [houseSession, overlay]);
  const list = copies('S04600000013夏季^冬季');
  expect(await list.service.list()).toEqual(['夏季', '冬季']);
  expect(list.sent).toMatchObject([{ message: '04605admin11000000000', series: S }]);
  const load = copies('S04601000000').service.load('夏季');
  expect(await load).toEqual({ responseCode: '01', text: '' });
  await expect(copies('error').service.list()).rejects.toBe('error');
  expect(shown.at(-1)).toBe('');
});

function names(reply: string | ((message: string) => Promise<string>)) {
  const toasts: string[] = [];
  const presenter = { toast: (text: string) => toasts.push(text) };
  const { service, sent } = serviceWith(NameConfigService, reply, [
    houseSession,
    { provide: AlertToastPresenter, useValue: presenter },
    { provide: ConfigFileQueryService, useFactory: () => new ConfigFileQueryService() },
  ]);
  return { service, sent, toasts };
}

test('a name file is read once, and belongs to the device it was read for', async () => {
  const file = 'switch.size=2^switch.2=风机2^device.size=1^device.1=风机^vars=8.48.4|^#$';
  session.setDevseSsion({ series: S, serial: '1' });
  const { service, sent } = names(async () => {
    session.setDevseSsion({ series: '10000002' });
    return `S010000000${file}`;
  });
  await service.AndLoadNameConfig();
  expect([session.getSwichName(), session.getDeviceName(), session.getVars()]).toEqual([
    [],
    [],
    {},
  ]);
  session.setDevseSsion({ series: S });
  expect(session.getSwichName()).toEqual(['', '风机2']);
  expect(session.getDeviceName()).toEqual(['风机']);
  expect(session.getVars()).toEqual({ '8.48.4': '' });
  await service.AndLoadNameConfig();
  expect(sent).toHaveLength(1);
});

test('names asked for by message are taken, or the user hears why not', async () => {
  const good = names('S00^A#B^C');
  await good.service.inquiryAndLoadNameConfig2(S, 'admin');
  session.setDevseSsion({ series: S });
  expect([session.getSwichName(), session.getDeviceName()]).toEqual([['A', 'B'], ['C']]);
  const refused = names('S01离线');
  await expect(refused.service.inquiryAndLoadNameConfig2(S, 'admin')).rejects.toBe('01离线');
  expect(refused.toasts).toEqual(['解析名称配置异常:01离线']);
  const failed = names('error');
  await expect(failed.service.inquiryAndLoadNameConfig2(S, 'admin')).rejects.toBe('error');
  expect(failed.toasts).toEqual(['查询名称配置异常:error']);
});
