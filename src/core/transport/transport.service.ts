import { Injectable } from '@angular/core';
import {
  ENTRY_PATH,
  HOUSE_PORT,
  MACHINE_PORT,
  NIMBO_FERTILIZER_APP_PROXY_URL,
  NIMBO_FERTILIZER_SERVICE_NAMESPACE,
  NIMBO_FERTILIZER_WEB_PROXY_URL,
  NIMBO_GREENHOUSE_APP_PROXY_URL,
  NIMBO_GREENHOUSE_SERVICE_NAMESPACE,
  NIMBO_GREENHOUSE_WEB_PROXY_URL,
  REALSERVER,
} from '@settings';
import type { Peer } from '../device';
import { authcodes } from './authcodes';
import { HttpAnswer, HttpError, PendingRequest } from './http';
import {
  RELOGIN,
  parseLocalHouseResponse,
  sanitizeBusinessResponse,
  unwrapHouseContent,
  withoutFileHead,
} from './replies';
import { isPackagedApp } from './packaged-app';
import { SoapFault, createNimboSoapEnvelope, parseNimboSoapResponse } from './soap';

/** How a message fails: these texts reach the caller as the promise's rejection. */
export type TransportErrorText = 'abort' | 'timeout' | 'error' | 'parsererror' | 'soap-fault';

export interface RequestOptions {
  /** Requests of one group can be cancelled together. */
  group?: string | undefined;
  /** Without one, a message waits as long as its length allows. */
  timeoutMs?: number | undefined;
}

/** A browser has few connections to one host: what is never answered must give its own back. */
const TIMEOUT_MS = 15_000;
/** For whole files, on a slow line */
const CHARACTERS_PER_MS = 10;

type Channel = 'greenhouse' | 'fertilizer';

const CLOUD = {
  greenhouse: {
    web: NIMBO_GREENHOUSE_WEB_PROXY_URL,
    app: NIMBO_GREENHOUSE_APP_PROXY_URL,
    namespace: NIMBO_GREENHOUSE_SERVICE_NAMESPACE,
  },
  fertilizer: {
    web: NIMBO_FERTILIZER_WEB_PROXY_URL,
    app: NIMBO_FERTILIZER_APP_PROXY_URL,
    namespace: NIMBO_FERTILIZER_SERVICE_NAMESPACE,
  },
} as const;

/**
 * The only way to a device or to the cloud service: one text out, one text back. Each page has its own
 * instance, so that leaving it can cancel its requests. Failures reject with a `TransportErrorText`.
 */
@Injectable()
export class TransportService {
  private readonly groups = new Map<string, Set<PendingRequest>>();

  /** The greenhouse channel. */
  async request(peer: Peer, message: string, options: RequestOptions = {}): Promise<string> {
    const { way, series } = peer;
    const answer =
      way === 'cloud'
        ? await this.sendToCloud('greenhouse', message, series, options)
        : await this.sendToDevice(way.house, HOUSE_PORT, message, series, true, options);
    if (answer.text === RELOGIN) return signInAgain();
    adoptAuthcode('greenhouse', answer.headers, way === 'cloud');
    return answer.text;
  }

  /** The fertigation channel: on the local network the port names the machine, so no series goes along. */
  async requestFertilizer(
    { way, series }: Peer,
    message: string,
    options: RequestOptions = {},
  ): Promise<string> {
    if (way !== 'cloud') {
      return (await this.sendToDevice(way.machine, MACHINE_PORT, message, '', false, options)).text;
    }
    const answer = await this.sendToCloud('fertilizer', message, series, options);
    adoptAuthcode('fertilizer', answer.headers, true);
    return answer.text;
  }

  /** Reads a file on the greenhouse channel; its head and every "^" are removed. */
  async requestAndCutCaret({ way, series }: Peer, message: string): Promise<string> {
    const answer =
      way === 'cloud'
        ? await this.sendToCloud('greenhouse', message, series, {})
        : await this.sendToDevice(way.machine, HOUSE_PORT, message, series, false, {});
    return withoutFileHead(answer.text).replace(/\^/g, '');
  }

  cancelRequestGroup(group: string): void {
    const requests = this.groups.get(group);
    this.groups.delete(group);
    requests?.forEach((request) => request.abort());
  }

  private async sendToCloud(
    channel: Channel,
    message: string,
    series: string,
    { group, timeoutMs }: RequestOptions,
  ): Promise<HttpAnswer> {
    const { web, app, namespace } = CLOUD[channel];
    const url = REALSERVER && isPackagedApp() ? app : web;
    const startedAt = Date.now();
    const pending = new PendingRequest({
      url,
      body: createNimboSoapEnvelope(message, series, namespace),
      headers: {
        'Content-Type': 'text/xml; charset=UTF-8',
        authcode: authcodes[channel].get(),
        SOAPAction: '""',
      },
      credentials: true,
      timeoutMs: timeoutMs ?? timeLimit(message),
    });
    try {
      const answer = await this.track(group, pending);
      const text = sanitizeBusinessResponse(parseNimboSoapResponse(answer.text));
      return { ...answer, text: sanitizeBusinessResponse(unwrapHouseContent(text)) };
    } catch (error) {
      if (error instanceof HttpError && error.failure !== 'abort') {
        console.error(cloudFailureLine(error, url, Date.now() - startedAt, group));
      }
      throw errorText(error);
    }
  }

  private async sendToDevice(
    host: string,
    port: number,
    message: string,
    series: string,
    credentials: boolean,
    { group, timeoutMs }: RequestOptions,
  ): Promise<HttpAnswer> {
    const pending = new PendingRequest({
      url: `http://${host}:${port}/request`,
      body: new URLSearchParams({ rq: message, sn: series }),
      headers: { authcode: authcodes.greenhouse.get() },
      credentials,
      timeoutMs: timeoutMs ?? timeLimit(message),
    });
    try {
      const answer = await this.track(group, pending);
      return { ...answer, text: parseLocalHouseResponse(answer.text) };
    } catch (error) {
      if (error instanceof HttpError && port === HOUSE_PORT) {
        console.log(error.status);
        console.log(error.failure);
      }
      throw errorText(error);
    }
  }

  private async track(group: string | undefined, request: PendingRequest): Promise<HttpAnswer> {
    if (!group) return request.answer;
    const requests = this.groups.get(group) ?? new Set();
    this.groups.set(group, requests.add(request));
    try {
      return await request.answer;
    } finally {
      requests.delete(request);
      if (requests.size === 0 && this.groups.get(group) === requests) this.groups.delete(group);
    }
  }
}

function timeLimit(message: string): number {
  return TIMEOUT_MS + message.length / CHARACTERS_PER_MS;
}

function errorText(error: unknown): TransportErrorText {
  if (error instanceof HttpError) return error.failure;
  return error instanceof SoapFault ? 'soap-fault' : 'parsererror';
}

function cloudFailureLine(
  error: HttpError,
  path: string,
  durationMs: number,
  group: string | undefined,
): string {
  const header = (name: string) => error.headers.get(name);
  return (
    `[nimbo-soap] path=${path} status=${error.status} readyState=${error.status ? 4 : 0} ` +
    `textStatus=${error.failure} error=${error.failure} durationMs=${durationMs} ` +
    `requestGroup=${group ?? ''} proxy=${header('X-Fertilizer-Proxy')} ` +
    `requestId=${header('X-Request-ID')} serverTiming=${header('Server-Timing')}`
  );
}

/** The cloud's "REQUEST" grants nothing; a local controller's is stored as it comes. */
function adoptAuthcode(channel: Channel, headers: Headers, fromCloud: boolean): void {
  const code = headers.get('authcode');
  if (code === null || code === 'null' || (fromCloud && code === 'REQUEST')) return;
  authcodes[channel].set(code);
}

let isLeaving = false;

/** The session has ended on the other side: only the user can start a new one. */
function signInAgain(): never {
  leaveForSignIn('访问错误，需要重新签到');
  throw RELOGIN;
}

/** Says why, then starts the app anew at its sign-in page. */
export function leaveForSignIn(reason: string): void {
  // Every request under way is told so, but the user needs to hear it only once.
  if (isLeaving) return;
  isLeaving = true;
  alert(reason);
  // In a frame the whole app starts anew: a sign-in page inside a panel would leave the rest signed out.
  outermostPage().replace(ENTRY_PATH);
}

function outermostPage(): Location {
  try {
    // Throws for a frame on a page of another host.
    if (top?.location.origin === location.origin) return top.location;
  } catch {
    // There this page is the whole app.
  }
  return location;
}
