// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sanitizeBusinessResponse, withoutFileHead } from './replies';
import { isPackagedApp, setServerMode } from './server-mode';
import { TransportService } from './transport.service';

const fetched = vi.fn<(url: string, request: RequestInit) => Promise<Response>>();

const soap = (text: string) =>
  `<e:Envelope xmlns:e="urn:e"><e:Body><r><return>${text}</return></r></e:Body></e:Envelope>`;
const house = (text: string) => `<house><content>${text}</content></house>`;

function answer(body: string, headers: Record<string, string> = {}, status = 200): void {
  fetched.mockImplementation(async () => new Response(body, { status, headers }));
}

/** A server that keeps the request until it is aborted. */
function hang(): void {
  fetched.mockImplementation(
    (_, { signal }) =>
      new Promise((_resolve, reject) =>
        signal?.addEventListener('abort', () => reject(signal.reason)),
      ),
  );
}

function lastRequest() {
  const [url, { headers, body, credentials }] = fetched.mock.lastCall ?? ['', {}];
  return { url, headers: headers as Record<string, string>, body: String(body), credentials };
}

let transport: TransportService;

beforeEach(() => {
  fetched.mockReset();
  vi.stubGlobal('fetch', fetched);
  vi.spyOn(console, 'log').mockReturnValue();
  transport = new TransportService();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('a message for a device travels to the cloud with its series, unchanged by the envelope', async () => {
  answer(soap('S00^a&lt;b'));
  expect(await transport.request(`31005"a"&<'`, { series: ' 12 ' })).toBe('S00^a<b');
  const { url, headers, body } = lastRequest();
  expect(url).toBe('/fertilizer-api/greenhouse-request');
  expect(headers).toEqual({
    'Content-Type': 'text/xml; charset=UTF-8',
    authcode: 'REQUEST',
    SOAPAction: '""',
  });
  expect(body).toBe(
    '<?xml version="1.0" encoding="UTF-8"?><soapenv:Envelope ' +
      'xmlns:soapenv="http://schemas.xmlsoap.org/soap/envelope/" xmlns:mob="urn:greenhouse-service">' +
      '<soapenv:Header/><soapenv:Body><mob:requestRemote><arg0> 12 </arg0>' +
      '<arg1>31005&quot;a&quot;&amp;&lt;&apos;</arg1></mob:requestRemote></soapenv:Body></soapenv:Envelope>',
  );
});

test('a message without a series is for the cloud itself', async () => {
  answer(soap('S701{}'));
  await transport.request('701', { series: '  ' });
  expect(lastRequest().body).toContain('<mob:request><arg0>701</arg0></mob:request>');
});

test.each([
  ['house', 'request', 'http://192.168.68.200:4000/request', 'rq=001&sn=12', 'include'],
  ['machine', 'request', 'http://192.168.68.201:4000/request', 'rq=001&sn=12', 'include'],
  ['machine', 'requestFertilizer', 'http://10.0.0.9:4005/request', 'rq=001&sn=', 'omit'],
] as const)('on the local %s %s posts to %s', async (mode, channel, url, body, credentials) => {
  setServerMode(mode, '10.0.0.9');
  answer(house('S00'));
  expect(await transport[channel]('001', { series: '12' })).toBe('S00');
  expect(lastRequest()).toEqual({ url, body, credentials, headers: { authcode: 'REQUEST' } });
});

test.each([
  ['^^ error : x', 'error'],
  ['ERROR: no such machine', 'error:no such machine'],
  ['error[3]', 'error'],
  ['rror', 'error'],
  ['error:relogin now', 'error:relogin'],
  ['error:reloginx', 'error'],
  ['^^errorx', '^^errorx'],
  ['errors', 'errors'],
  [' S00 ', ' S00 '],
])('the reply "%s" counts as "%s"', (reply, result) => {
  expect(sanitizeBusinessResponse(reply)).toBe(result);
});

test.each([
  ['a fault', soap('').replace('<r>', '<e:Fault/><r>'), 200, 'soap-fault'],
  ['an answer without a result', '<Envelope/>', 200, 'parsererror'],
  ['no XML', 'Bad gateway', 200, 'parsererror'],
  ['an error status', 'Bad gateway', 502, 'error'],
])('the cloud answering with %s fails the message', async (_, body, status, failure) => {
  vi.spyOn(console, 'error').mockReturnValue();
  answer(body, {}, status);
  await expect(transport.requestFertilizer('001')).rejects.toBe(failure);
});

test.each([
  ['', 'parsererror'],
  ['<house/>', 'parsererror'],
])('a device answering "%s" fails the message', async (body, failure) => {
  setServerMode('house');
  answer(body);
  await expect(transport.request('001')).rejects.toBe(failure);
});

test('codes that the cloud grants go along with later messages of their channel', async () => {
  answer(soap('S'), { authcode: 'A1' });
  await transport.request('1');
  answer(soap('S'), { authcode: 'REQUEST' });
  await transport.request('2');
  await transport.requestFertilizer('3');
  expect(lastRequest().headers['authcode']).toBe('REQUEST');
  await transport.request('4');
  expect(lastRequest().headers['authcode']).toBe('A1');

  setServerMode('house');
  answer(house('S'), { authcode: 'REQUEST' });
  await transport.request('5');
  expect(sessionStorage.getItem('authcode')).toBe('REQUEST');
});

test('an ended session is announced once and leads back to the start', async () => {
  const [alert, replace] = [vi.fn(), vi.fn()];
  vi.stubGlobal('alert', alert);
  vi.stubGlobal('location', { protocol: 'http:', hostname: 'farm', port: '', replace });
  answer(soap('error:relogin'));
  const all = await Promise.allSettled([transport.request('1'), transport.request('2')]);
  expect(all).toEqual(Array(2).fill({ status: 'rejected', reason: 'error:relogin' }));
  expect(alert.mock.calls).toEqual([['访问错误，需要重新签到']]);
  expect(replace.mock.calls).toEqual([['/pelquincenter']]);
  expect(await transport.requestFertilizer('3')).toBe('error:relogin');
});

test('a cancelled group ends silently and leaves other requests alone', async () => {
  const errors = vi.spyOn(console, 'error');
  hang();
  const left = transport.request('1', { group: 'page' });
  const other = transport.request('2', { group: 'other' });
  transport.cancelRequestGroup('page');
  await expect(left).rejects.toBe('abort');
  expect(errors).not.toHaveBeenCalled();
  transport.cancelRequestGroup('other');
  await expect(other).rejects.toBe('abort');
});

test('a timeout is told apart and leaves one line for whoever looks for the cause', async () => {
  vi.useFakeTimers();
  const errors = vi.spyOn(console, 'error').mockReturnValue();
  hang();
  const failed = expect(transport.request('1', { group: 'home', timeoutMs: 12_000 })).rejects.toBe(
    'timeout',
  );
  await vi.advanceTimersByTimeAsync(12_000);
  await failed;
  expect(errors.mock.calls).toEqual([
    [
      '[nimbo-soap] path=/fertilizer-api/greenhouse-request status=0 readyState=0 ' +
        'textStatus=timeout error=timeout durationMs=12000 requestGroup=home ' +
        'proxy=null requestId=null serverTiming=null',
    ],
  ]);
});

test.each([
  ['S010000009size=8^#$', 'size=8^#$'],
  ['S^010000006温室', '温室'],
  ['010000000', ''],
  // The flags of switched-off relays may look like a head.
  ['01000000000000000000000000000000#$', '01000000000000000000000000000000#$'],
])('the file in "%s" is "%s"', (reply, text) => {
  expect(withoutFileHead(reply)).toBe(text);
});

test('an XML file comes without its line breaks', async () => {
  answer(soap('^010000011&lt;a&gt;^&lt;b/&gt;^^^'));
  expect(await transport.requestAndCutCaret('010', '12')).toBe('<a><b/>');
});

test.each([
  ['http:', 'farm.example', '', false],
  ['http:', 'localhost', '4200', false],
  ['http:', 'LOCALHOST', '8080', true],
  ['file:', '', '', true],
])('a page at %s//%s:%s runs in the packaged app: %s', (protocol, hostname, port, packaged) => {
  expect(isPackagedApp({ protocol, hostname, port })).toBe(packaged);
});
