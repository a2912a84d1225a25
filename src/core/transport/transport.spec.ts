// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sanitizeBusinessResponse, withoutFileHead } from './replies';
import { CLOUD, Peer, deviceOf } from '../device';
import { isPackagedApp } from './packaged-app';
import { TransportService } from './transport.service';

const fetched = vi.fn<(url: string, request: RequestInit) => Promise<Response>>();

const soap = (text: string) =>
  `<e:Envelope xmlns:e="urn:e"><e:Body><r><return>${text}</return></r></e:Body></e:Envelope>`;
const house = (text: string) => `<house><content>${text}</content></house>`;

/**
 * Builds a new Response for each call, because a body can be read only once and some tests send
 * several messages.
 */
function answer(body: string, headers: Record<string, string> = {}, status = 200): void {
  fetched.mockImplementation(async () => new Response(body, { status, headers }));
}

/** A server that keeps the request until it is aborted. */
function hang(): void {
  // Rejects with the signal's reason, as the real fetch does. Without the listener an aborted
  // request would stay pending, and the test would hang with it.
  fetched.mockImplementation(
    (_, { signal }) =>
      new Promise((_resolve, reject) =>
        signal?.addEventListener('abort', () => reject(signal.reason)),
      ),
  );
}

/**
 * The body is turned into text, so that the form data of a local request can be compared as
 * "rq=001&sn=12".
 */
function lastRequest() {
  const [url, { headers, body, credentials }] = fetched.mock.lastCall ?? ['', {}];
  return { url, headers: headers as Record<string, string>, body: String(body), credentials };
}

const SITE: Peer = { way: 'cloud', series: '12' };
const HOUSE: Peer = { ...deviceOf({}, true), series: '12' };

let transport: TransportService;

// Only the service is new for each test. The cloud queue and the flag that the app is leaving
// belong to their modules and carry over from one test to the next.
beforeEach(() => {
  fetched.mockReset();
  vi.stubGlobal('fetch', fetched);
  vi.spyOn(console, 'log').mockReturnValue();
  transport = new TransportService();
});

// Fake timers, stubbed globals and spies are undone by separate calls; one left out would leak
// into the tests that follow.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('a message for a device travels to the cloud with its series, unchanged by the envelope', async () => {
  // The XML parser decodes "&lt;" in the result, hence the plain "<" expected below.
  answer(soap('S00^a&lt;b'));
  expect(await transport.request(SITE, `31005"a"&<'`)).toBe('S00^a<b');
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
      '<soapenv:Header/><soapenv:Body><mob:requestRemote><arg0>12</arg0>' +
      '<arg1>31005&quot;a&quot;&amp;&lt;&apos;</arg1></mob:requestRemote></soapenv:Body></soapenv:Envelope>',
  );
});

test('a message without a series is for the cloud itself', async () => {
  answer(soap('S701{}'));
  await transport.request(CLOUD, '701');
  expect(lastRequest().body).toContain('<mob:request><arg0>701</arg0></mob:request>');
});

test.each([
  ['', '0', 'request', 'http://192.168.68.200:4000/request', 'rq=001&sn=12', 'include'],
  ['', '1', 'request', 'http://192.168.68.201:4000/request', 'rq=001&sn=12', 'include'],
  [
    'http://192.168.68.7:80/x',
    '0',
    'request',
    'http://192.168.68.7:4000/request',
    'rq=001&sn=12',
    'include',
  ],
  ['10.0.0.9', '1', 'request', 'http://192.168.68.201:4000/request', 'rq=001&sn=12', 'include'],
  ['10.0.0.9', '1', 'requestFertilizer', 'http://10.0.0.9:4005/request', 'rq=001&sn=', 'omit'],
  [
    'localhost:8100',
    '0',
    'requestFertilizer',
    'http://192.168.68.200:4005/request',
    'rq=001&sn=',
    'omit',
  ],
] as const)(
  'the local device at "%s" of type %s gets a %s at %s',
  async (address, type, channel, url, body, credentials) => {
    answer(house('S00'));
    const device = deviceOf({ address, type, series: '12' }, true);
    expect(await transport[channel](device, '001')).toBe('S00');
    expect(lastRequest()).toEqual({ url, body, credentials, headers: { authcode: 'REQUEST' } });
  },
);

// Carets and blanks are ignored only for the comparison, so " S00 " comes back with its blanks.
// The word must end at a colon, blank, bracket or the end of the text: "errors" is ordinary text,
// while "error:reloginx" is an error, but not the one that ends the session.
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

// The first answer holds an empty result beside the fault, so it fails only if the fault is looked
// for first. The last one fails by its status before its body is parsed.
test.each([
  ['a fault', soap('').replace('<r>', '<e:Fault/><r>'), 200, 'soap-fault'],
  ['an answer without a result', '<Envelope/>', 200, 'parsererror'],
  ['no XML', 'Bad gateway', 200, 'parsererror'],
  ['an error status', 'Bad gateway', 502, 'error'],
])('the cloud answering with %s fails the message', async (_, body, status, failure) => {
  // Keeps the line that the service logs for the error status out of the test output.
  vi.spyOn(console, 'error').mockReturnValue();
  answer(body, {}, status);
  await expect(transport.requestFertilizer(SITE, '001')).rejects.toBe(failure);
});

// An empty body is no XML, and the second one lacks the content element; both end as an unreadable
// reply.
test.each([
  ['', 'parsererror'],
  ['<house/>', 'parsererror'],
])('a device answering "%s" fails the message', async (body, failure) => {
  answer(body);
  await expect(transport.request(HOUSE, '001')).rejects.toBe(failure);
});

test('codes that the cloud grants go along with later messages of their channel', async () => {
  answer(soap('S'), { authcode: 'A1' });
  await transport.request(SITE, '1');
  // From the cloud this value grants nothing, so the code A1 has to survive it.
  answer(soap('S'), { authcode: 'REQUEST' });
  await transport.request(SITE, '2');
  await transport.requestFertilizer(SITE, '3');
  // The fertigation channel keeps a code of its own, which A1 must not reach.
  expect(lastRequest().headers['authcode']).toBe('REQUEST');
  await transport.request(SITE, '4');
  expect(lastRequest().headers['authcode']).toBe('A1');

  // From a local controller the same word is stored like any other code, and it replaces A1.
  answer(house('S'), { authcode: 'REQUEST' });
  await transport.request(HOUSE, '5');
  expect(sessionStorage.getItem('authcode')).toBe('REQUEST');
});

// The flag behind the single alert is never reset, so a later test in this file would see neither
// an alert nor a change of page.
test('an ended session is announced once and leads back to the start', async () => {
  const [alert, replace] = [vi.fn(), vi.fn()];
  vi.stubGlobal('alert', alert);
  vi.stubGlobal('location', { protocol: 'http:', hostname: 'farm', port: '', replace });
  answer(soap('error:relogin'));
  const all = await Promise.allSettled([
    transport.request(SITE, '1'),
    transport.request(SITE, '2'),
  ]);
  expect(all).toEqual(Array(2).fill({ status: 'rejected', reason: 'error:relogin' }));
  expect(alert.mock.calls).toEqual([['访问错误，需要重新签到']]);
  expect(replace.mock.calls).toEqual([['/pelquincenter']]);
  // The fertigation channel hands the sign-in error back as text and does not leave the page.
  expect(await transport.requestFertilizer(SITE, '3')).toBe('error:relogin');
});

test('a cancelled group ends silently and leaves other requests alone', async () => {
  const errors = vi.spyOn(console, 'error');
  hang();
  // The request is registered before its first await, so the cancel that follows directly already
  // finds it.
  const left = transport.request(SITE, '1', { group: 'page' });
  const other = transport.request(SITE, '2', { group: 'other' });
  transport.cancelRequestGroup('page');
  await expect(left).rejects.toBe('abort');
  expect(errors).not.toHaveBeenCalled();
  // Ends the second request as well, which also proves that it was still pending until now.
  transport.cancelRequestGroup('other');
  await expect(other).rejects.toBe('abort');
});

test('a timeout is told apart and leaves one line for whoever looks for the cause', async () => {
  vi.useFakeTimers();
  const errors = vi.spyOn(console, 'error').mockReturnValue();
  hang();
  // The expectation is attached before the clock moves; otherwise the rejection would come while
  // nobody handles it. The one character of the message adds 0.1 ms to the limit, which timers cut
  // to whole milliseconds, so 12000 is enough.
  const failed = expect(
    transport.request(SITE, '1', { group: 'home', timeoutMs: 12_000 }),
  ).rejects.toBe('timeout');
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

// The length counts UTF-8 bytes: two Chinese characters make the 6 of the second row. The XML row
// states 9 for a text of 13 bytes and still loses its head, because it starts with "<".
test.each([
  ['S010000009size=8^#$', 'size=8^#$'],
  ['S^010000006温室', '温室'],
  ['010000000', ''],
  ['^010000009<a cn="温"/>', '<a cn="温"/>'],
  // The flags of switched-off relays may look like a head.
  ['01000000000000000000000000000000#$', '01000000000000000000000000000000#$'],
])('the file in "%s" is "%s"', (reply, text) => {
  expect(withoutFileHead(reply)).toBe(text);
});

test('an XML file comes without its line breaks', async () => {
  // The stated 11 includes the four carets, so the head is taken off before they are removed.
  answer(soap('^010000011&lt;a&gt;^&lt;b/&gt;^^^'));
  expect(await transport.requestAndCutCaret(SITE, '010')).toBe('<a><b/>');
});

// A localhost page counts as packaged only without a port, in whatever case the host is written;
// for "file:" the scheme alone decides.
test.each([
  ['http:', 'farm.example', '', false],
  ['http:', 'localhost', '4200', false],
  ['http:', 'localhost', '8080', false],
  ['http:', 'LOCALHOST', '', true],
  ['file:', '', '', true],
])('a page at %s//%s:%s runs in the packaged app: %s', (protocol, hostname, port, packaged) => {
  expect(isPackagedApp({ protocol, hostname, port })).toBe(packaged);
});
