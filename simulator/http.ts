/*
 * Translates HTTP requests into simulator exchanges and wraps the outcomes as XML. Pictures and
 * web pages are answered first, without a session code; message requests pass through method
 * checks, then their body is read as a SOAP call on a cloud path or as a form on the local path.
 * Either way the result is a channel, a series and a message, which reach the simulator only if
 * the session code fits. The outcome goes back in a SOAP envelope or a house element, together
 * with the granted code.
 */
import { Buffer } from 'node:buffer';
import type { Simulator } from './index';
import type { Channel } from './exchange';
import { picture } from './pictures';
import type { Outcome } from './rules';
import { WEB_PAGES } from './web-pages';

interface HttpRequest {
  method: string;
  /** With host and port: they tell which local device is asked. */
  url: string;
  headers: Record<string, string | string[] | undefined>;
  body?: string;
}

interface HttpResponse {
  status: number;
  headers: Record<string, string>;
  body: string | Uint8Array;
}

const CLOUD_PATHS: Readonly<Record<string, Channel>> = {
  '/fertilizer-api/greenhouse-request': 'greenhouse',
  '/fertilizer-api/request': 'fertilizer',
  '/fertilizer-api/fertilizer-app-request': 'fertilizer',
};

const LOCAL_PATH = '/request';
const MACHINE_PORT = '4005';
const CONTROLLER = '10000001';
const MACHINE = '20000001';

/** Series of the devices at the addresses of the local network. */
const DEVICES: Readonly<Record<string, string>> = {
  '192.168.68.200': CONTROLLER,
  '192.168.68.201': MACHINE,
};

const UNKNOWN_SESSION = 'error:relogin';

/**
 * The ampersand must be replaced first, or the entities made by the later steps would be escaped
 * again. A carriage return becomes a character reference because XML parsers turn a literal one
 * into a line feed.
 */
function escapeXml(text: string): string {
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('\r', '&#13;');
}

const ENTITIES: Readonly<Record<string, string>> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
};

function unescapeXml(text: string): string {
  // A single pass decodes each entity once, so "&amp;lt;" becomes "&lt;" and not "<". Names that
  // are not in the table stay as they were.
  return text.replace(/&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi, (whole, decimal, hex, name: string) => {
    if (decimal) return String.fromCodePoint(Number(decimal));
    if (hex) return String.fromCodePoint(parseInt(hex, 16));
    return ENTITIES[name] ?? whole;
  });
}

/** Returns the series and message of a SOAP call, whatever its namespace prefixes; undefined for any other body. */
function readCall(body: string): { series: string; message: string } | undefined {
  const [, operation] = /<(?:\w+:)?(requestRemote|request)[\s>]/.exec(body) ?? [];
  // A self-closing argument counts as an empty string, so a call with an empty series still has
  // the two values that requestRemote needs.
  const values = [...body.matchAll(/<arg(\d)>([^<]*)<\/arg\1>|<arg\d\/>/g)].map((match) =>
    unescapeXml(match[2] ?? ''),
  );
  const [first, second] = values;
  if (operation === 'request' && values.length === 1) return { series: '', message: first! };
  if (operation === 'requestRemote' && values.length === 2) {
    return { series: first!, message: second! };
  }
  return undefined;
}

function soap(outcome: Outcome): string {
  // The entries are functions so that only the one for the outcome's kind is run.
  const body = {
    reply: () =>
      `<response><return>${escapeXml(outcome.kind === 'reply' ? outcome.text : '')}</return></response>`,
    fault: () =>
      '<soapenv:Fault xmlns:soapenv="http://schemas.xmlsoap.org/soap/envelope/"><faultstring>failed</faultstring></soapenv:Fault>',
    noReturn: () => '<response></response>',
    status: () => '',
  }[outcome.kind]();
  return `<Envelope><Body>${body}</Body></Envelope>`;
}

function house(outcome: Outcome): string {
  if (outcome.kind !== 'reply') return '<house></house>';
  return `<house><content>${escapeXml(outcome.text)}</content></house>`;
}

function corsHeaders(origin: string | undefined): Record<string, string> {
  // The origin is echoed, not given as "*", because browsers reject the wildcard for requests with
  // credentials. Requests without an origin get no such headers.
  if (!origin) return {};
  return {
    'access-control-allow-origin': origin,
    'access-control-allow-credentials': 'true',
    'access-control-allow-headers': 'authcode, content-type, soapaction',
    'access-control-allow-methods': 'GET, POST, OPTIONS',
    'access-control-expose-headers': 'authcode',
    vary: 'Origin',
  };
}

/** Returns the channel and series that a request to a local address is meant for. */
function localTarget(url: URL, series: string): { channel: Channel; series: string } {
  const byFertilizer = url.port === MACHINE_PORT;
  const atAddress = DEVICES[url.hostname] ?? (byFertilizer ? MACHINE : CONTROLLER);
  return { channel: byFertilizer ? 'fertilizer' : 'greenhouse', series: series || atAddress };
}

/**
 * Answers the cloud's paths, the local devices' "/request", the pictures of both and the web pages
 * beside the app; undefined for every other path.
 */
export async function handleHttp(
  simulator: Simulator,
  request: HttpRequest,
): Promise<HttpResponse | undefined> {
  const url = new URL(request.url, 'http://127.0.0.1');
  // Names must be passed in lower case, as the lookup is exact and the callers rely on lower-case
  // keys in the request.
  const header = (name: string) => request.headers[name]?.toString();
  const headers = corsHeaders(header('origin'));
  const cloudChannel = CLOUD_PATHS[url.pathname];
  const local = url.pathname === LOCAL_PATH;

  if (url.pathname.startsWith('/pics/')) {
    const found = picture(url.pathname.split('/').pop()!);
    if (!found) return { status: 404, headers, body: '' };
    // Only a found picture depends on this switch; the 404 above carries the cross-origin headers
    // in either case.
    const readable = simulator.letsPicturesBeRead ? headers : {};
    return { status: 200, headers: { ...readable, 'content-type': found.type }, body: found.body };
  }
  const webPage = WEB_PAGES[url.pathname];
  if (webPage) {
    return { status: 200, headers: { 'content-type': 'text/html; charset=UTF-8' }, body: webPage };
  }
  if (!cloudChannel && !local) return undefined;
  // A browser's preflight carries no session code, so it has to be answered before the code is
  // checked.
  if (request.method === 'OPTIONS') return { status: 204, headers, body: '' };
  if (request.method !== 'POST') return { status: 405, headers, body: '' };

  const body = request.body ?? '';
  let target: { channel: Channel; series: string };
  let message: string;
  if (cloudChannel) {
    const call = readCall(body);
    if (!call) return { status: 500, headers, body: soap({ kind: 'fault' }) };
    target = { channel: cloudChannel, series: call.series };
    message = call.message;
  } else {
    const form = new URLSearchParams(body);
    message = form.get('rq') ?? '';
    // This message goes to the cloud, although it comes as a form like those to local devices.
    target = message.startsWith('905#')
      ? { channel: 'greenhouse', series: '' }
      : localTarget(url, form.get('sn')?.trim() ?? '');
  }

  // On the local network both channels use the session code of the greenhouse channel.
  const codes = simulator.sessionCodes;
  const granted = codes[cloudChannel ?? 'greenhouse'];
  const code = header('authcode');
  // "REQUEST" is accepted in place of a granted code, which lets a client start a session: the
  // reply's authcode header then tells it the code. With any other code the simulator is not
  // called, so the message is neither recorded nor acted on.
  const outcome: Outcome =
    code === 'REQUEST' || code === granted
      ? await simulator.exchange(target.channel, target.series, message)
      : { kind: 'reply', text: UNKNOWN_SESSION };
  if (outcome.kind === 'status') return { status: outcome.status, headers, body: '' };
  return {
    status: 200,
    headers: { ...headers, authcode: granted, 'content-type': 'text/xml; charset=UTF-8' },
    body: Buffer.from(cloudChannel ? soap(outcome) : house(outcome)),
  };
}
