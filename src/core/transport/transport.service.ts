import { Injectable, OnDestroy } from '@angular/core';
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
import { TransportErrorText } from '../failure';
import { outerWindow } from '../outermost';
import { authcodes } from './authcodes';
import { noteChange } from './changes';
import { RANK, Rank } from './cloud-queue';
import { HttpAnswer, HttpError, HttpRequest, PendingRequest } from './http';
import { isQuery } from './queries';
import {
  RELOGIN,
  parseLocalHouseResponse,
  sanitizeBusinessResponse,
  unwrapHouseContent,
  withoutFileHead,
} from './replies';
import { cloudQueue } from './shared-queue';
import { isPackagedApp } from './packaged-app';
import { SoapFault, createNimboSoapEnvelope, parseNimboSoapResponse } from './soap';

export interface RequestOptions {
  /** Requests of one group can be cancelled together. */
  group?: string | undefined;
  /** Time limit, counted from when the message leaves; 15 seconds by default. */
  timeoutMs?: number | undefined;
}

const TIMEOUT_MS = 15_000;
/** A long message gets extra time by its length, so that whole files get through on a slow line. */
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

type Pending = Pick<PendingRequest, 'answer' | 'abort'>;

interface Sending {
  readonly pending: Pending;
  readonly group: string | undefined;
  readonly endsWithPage: boolean;
}

/** The address at which a device of the local network takes messages, and what is sent along with them. */
interface DevicePort {
  host: string;
  port: number;
  series: string;
  credentials: boolean;
}

/**
 * The only way to a device or to the cloud service: one text out, one text back. Each page has its own
 * instance, so that its queries can end with the page. Failures reject with a `TransportErrorText`.
 */
@Injectable()
export class TransportService implements OnDestroy {
  private readonly underWay = new Set<Sending>();
  /** True once the page is destroyed: a query that it sends after that is given up at once. */
  private isOver = false;

  /** Sends a message on the greenhouse channel. */
  async request(peer: Peer, message: string, options: RequestOptions = {}): Promise<string> {
    const { way, series } = peer;
    const answer =
      way === 'cloud'
        ? await this.sendToCloud('greenhouse', peer, message, options)
        : await this.sendToDevice(
            { host: way.house, port: HOUSE_PORT, series, credentials: true },
            peer,
            message,
            options,
          );
    if (answer.text === RELOGIN) return signInAgain();
    adoptAuthcode('greenhouse', answer.headers, way === 'cloud');
    return answer.text;
  }

  /**
   * Sends a message on the fertigation channel. On the local network the machine has a port of its own, so
   * the message needs no series.
   */
  async requestFertilizer(
    peer: Peer,
    message: string,
    options: RequestOptions = {},
  ): Promise<string> {
    if (peer.way !== 'cloud') {
      const port = { host: peer.way.machine, port: MACHINE_PORT, series: '', credentials: false };
      return (await this.sendToDevice(port, peer, message, options)).text;
    }
    const answer = await this.sendToCloud('fertilizer', peer, message, options);
    adoptAuthcode('fertilizer', answer.headers, true);
    return answer.text;
  }

  /** Reads a file on the greenhouse channel; its head and every "^" are removed. */
  async requestAndCutCaret(peer: Peer, message: string): Promise<string> {
    const { way, series } = peer;
    const answer =
      way === 'cloud'
        ? await this.sendToCloud('greenhouse', peer, message, {})
        : await this.sendToDevice(
            { host: way.machine, port: HOUSE_PORT, series, credentials: false },
            peer,
            message,
            {},
          );
    return withoutFileHead(answer.text).replace(/\^/g, '');
  }

  /** Lets the next poll go out to long silent sites, too: the user asks how all sites are now. */
  wakeSilentSites(): void {
    cloudQueue().wake();
  }

  cancelRequestGroup(group: string): void {
    this.giveUp((sending) => sending.group === group);
  }

  /** Gives up the page's queries, whose answers nobody needs once the page is left. Its commands go on. */
  endQueries(): void {
    this.giveUp((sending) => sending.endsWithPage);
  }

  ngOnDestroy(): void {
    this.isOver = true;
    this.endQueries();
  }

  private giveUp(isMeant: (sending: Sending) => boolean): void {
    [...this.underWay].filter(isMeant).forEach(({ pending }) => pending.abort());
  }

  private async sendToCloud(
    channel: Channel,
    peer: Peer,
    message: string,
    options: RequestOptions,
  ): Promise<HttpAnswer> {
    const { series } = peer;
    const { web, app, namespace } = CLOUD[channel];
    const url = REALSERVER && isPackagedApp() ? app : web;
    const startedAt = Date.now();
    const request: HttpRequest = {
      url,
      body: createNimboSoapEnvelope(message, series, namespace),
      headers: {
        'Content-Type': 'text/xml; charset=UTF-8',
        authcode: authcodes[channel].get(),
        SOAPAction: '""',
      },
      credentials: true,
      timeoutMs: timeLimit(message, options),
    };
    try {
      const pending = cloudQueue().send(series, rankOf(peer, message), request);
      const answer = await this.track(pending, peer, message, options);
      const text = sanitizeBusinessResponse(parseNimboSoapResponse(answer.text));
      return { ...answer, text: sanitizeBusinessResponse(unwrapHouseContent(text)) };
    } catch (error) {
      if (error instanceof HttpError && error.failure !== 'abort' && error.failure !== 'silent') {
        console.error(cloudFailureLine(error, url, Date.now() - startedAt, options.group));
      }
      throw errorText(error);
    }
  }

  private async sendToDevice(
    { host, port, series, credentials }: DevicePort,
    peer: Peer,
    message: string,
    options: RequestOptions,
  ): Promise<HttpAnswer> {
    const pending = new PendingRequest({
      url: `http://${host}:${port}/request`,
      body: new URLSearchParams({ rq: message, sn: series }),
      headers: { authcode: authcodes.greenhouse.get() },
      credentials,
      timeoutMs: timeLimit(message, options),
    });
    try {
      const answer = await this.track(pending, peer, message, options);
      return { ...answer, text: parseLocalHouseResponse(answer.text) };
    } catch (error) {
      if (error instanceof HttpError && port === HOUSE_PORT) {
        console.log(error.status);
        console.log(error.failure);
      }
      throw errorText(error);
    }
  }

  private async track(
    pending: Pending,
    peer: Peer,
    message: string,
    { group }: RequestOptions,
  ): Promise<HttpAnswer> {
    const isCommand = rankOf(peer, message) === RANK.command;
    if (isCommand) noteChange(peer, pending.answer);
    const endsWithPage = !peer.isNeeded && !isCommand;
    const sending = { pending, group, endsWithPage };
    this.underWay.add(sending);
    if (this.isOver && endsWithPage) pending.abort();
    try {
      return await pending.answer;
    } finally {
      this.underWay.delete(sending);
    }
  }
}

function rankOf({ isPolled }: Peer, message: string): Rank {
  if (isPolled) return RANK.poll;
  return isQuery(message) ? RANK.query : RANK.command;
}

function timeLimit(message: string, { timeoutMs = TIMEOUT_MS }: RequestOptions): number {
  return timeoutMs + message.length / CHARACTERS_PER_MS;
}

function errorText(error: unknown): TransportErrorText {
  if (error instanceof HttpError) return error.failure === 'silent' ? 'timeout' : error.failure;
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

/** Stores the code that a reply grants. The cloud's "REQUEST" grants none; a local controller's is stored as it is. */
function adoptAuthcode(channel: Channel, headers: Headers, fromCloud: boolean): void {
  const code = headers.get('authcode');
  if (code === null || code === 'null' || (fromCloud && code === 'REQUEST')) return;
  authcodes[channel].set(code);
}

let isLeaving = false;

/** Called when the other side has ended the session: only the user can start a new one. */
function signInAgain(): never {
  leaveForSignIn('访问错误，需要重新签到');
  throw RELOGIN;
}

/** Says why, then starts the app anew at its sign-in page. */
export function leaveForSignIn(reason: string): void {
  // Every request under way may fail for the same reason, but the user needs to hear it only once.
  if (isLeaving) return;
  isLeaving = true;
  alert(reason);
  // In a frame the whole app starts anew: a sign-in page inside a panel would leave the rest signed out.
  (outerWindow() ?? window).location.replace(ENTRY_PATH);
}
