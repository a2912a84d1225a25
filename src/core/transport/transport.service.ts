import { Injectable } from '@angular/core';
import {
  DEFAULT_HOUSE_ADDRESS,
  DEFAULT_MACHINE_ADDRESS,
  ENTRY_PATH,
  HOUSE_PORT,
  MACHINE_PORT,
  NIMBO_FERTILIZER_APP_PROXY_URL,
  NIMBO_FERTILIZER_SERVICE_NAMESPACE,
  NIMBO_FERTILIZER_WEB_PROXY_URL,
  NIMBO_GREENHOUSE_APP_PROXY_URL,
  NIMBO_GREENHOUSE_SERVICE_NAMESPACE,
  NIMBO_GREENHOUSE_WEB_PROXY_URL,
} from '@settings';
import { authcodes } from './authcodes';
import { HttpAnswer, HttpError, PendingRequest } from './http';
import {
  RELOGIN,
  parseLocalHouseResponse,
  sanitizeBusinessResponse,
  unwrapHouseContent,
  withoutFileHead,
} from './replies';
import { isPackagedApp, localDeviceAddress, serverMode } from './server-mode';
import { SoapFault, createNimboSoapEnvelope, parseNimboSoapResponse } from './soap';

/** How a message fails: these texts reach the caller as the promise's rejection. */
export type TransportErrorText = 'abort' | 'timeout' | 'error' | 'parsererror' | 'soap-fault';

export interface RequestOptions {
  /** The site's series; absent for messages that the cloud service answers itself. */
  series?: string | undefined;
  /** Requests of one group can be cancelled together. */
  group?: string | undefined;
  timeoutMs?: number | undefined;
}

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
  async request(message: string, options: RequestOptions = {}): Promise<string> {
    const mode = serverMode();
    const answer =
      mode === 'cloud'
        ? await this.sendToCloud('greenhouse', message, options)
        : await this.sendToDevice(
            mode === 'house' ? DEFAULT_HOUSE_ADDRESS : DEFAULT_MACHINE_ADDRESS,
            HOUSE_PORT,
            message,
            { ...options, credentials: true },
          );
    if (answer.text === RELOGIN) return signInAgain();
    adoptAuthcode('greenhouse', answer.headers, mode === 'cloud');
    return answer.text;
  }

  /** The fertigation channel: on the local network the port names the machine, so no series goes along. */
  async requestFertilizer(message: string, options: RequestOptions = {}): Promise<string> {
    if (serverMode() !== 'cloud') {
      const local = { ...options, series: '', credentials: false };
      return (await this.sendToDevice(localDeviceAddress(), MACHINE_PORT, message, local)).text;
    }
    const answer = await this.sendToCloud('fertilizer', message, options);
    adoptAuthcode('fertilizer', answer.headers, true);
    return answer.text;
  }

  /** Reads a file on the greenhouse channel; its head and every "^" are removed. */
  async requestAndCutCaret(message: string, series?: string): Promise<string> {
    const answer =
      serverMode() === 'cloud'
        ? await this.sendToCloud('greenhouse', message, { series })
        : await this.sendToDevice(localDeviceAddress(), HOUSE_PORT, message, {
            series,
            credentials: false,
          });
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
    { series = '', group, timeoutMs }: RequestOptions,
  ): Promise<HttpAnswer> {
    const { web, app, namespace } = CLOUD[channel];
    const url = isPackagedApp() ? app : web;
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
      timeoutMs,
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
    address: string | null,
    port: number,
    message: string,
    options: RequestOptions & { credentials: boolean },
  ): Promise<HttpAnswer> {
    if (!address) throw 'error';
    const pending = new PendingRequest({
      url: `http://${address}:${port}/request`,
      body: new URLSearchParams({ rq: message, sn: options.series ?? '' }),
      headers: { authcode: authcodes.greenhouse.get() },
      credentials: options.credentials,
      timeoutMs: options.timeoutMs,
    });
    try {
      const answer = await this.track(options.group, pending);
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
  location.replace(ENTRY_PATH);
}
