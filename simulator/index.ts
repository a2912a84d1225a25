import { randomUUID } from 'node:crypto';
import { decrypt } from '../src/core/session/text-cipher';
import type { Channel, Site } from './exchange';
import { answer } from './messages';
import { readSiteFile } from './messages/files';
import { NAME_FILE } from './samples/controller-files';
import { type Action, type Match, type Outcome, Rules } from './rules';
import { type Cloud, sealedRecord, userFile } from './state/cloud';
import { type Controller, type Zone, newController } from './state/controller';
import type { Machine } from './state/machine';
import { type World, advance, newWorld } from './state/world';
import { UnreadableMessage, sized } from './wire';

export { CLOUD_USER } from './state/cloud';
export type { Channel, Controller, Machine };

interface ReceivedMessage {
  channel: Channel;
  /** Empty for a message to the cloud itself. */
  series: string;
  message: string;
  code: string;
  at: number;
  /** Why the peer could not read the message. It always means a fault of the app. */
  problem?: string;
}

export interface SimulatorOptions {
  now?: () => Date;
  /** Keeps readings and histories at their sample values, instead of letting them change with time. */
  frozen?: boolean;
}

/** A cloud service, controllers and a fertigation machine that live in memory. */
export class Simulator {
  readonly messages: ReceivedMessage[] = [];
  /** The codes by which the two channels recognise a session. */
  readonly sessionCodes: Readonly<Record<Channel, string>> = {
    greenhouse: `G${randomUUID().slice(0, 8)}`,
    fertilizer: `F${randomUUID().slice(0, 8)}`,
  };
  /**
   * Whether devices send their pictures with cross-origin headers. Without these a browser shows the pictures, but
   * does not let the app read them.
   */
  letsPicturesBeRead = true;
  private readonly now: () => Date;
  private readonly rules = new Rules();
  private readonly world: World;
  private last: Date;

  constructor(options: SimulatorOptions = {}) {
    this.now = options.now ?? (() => new Date());
    this.last = this.now();
    this.world = newWorld(options.frozen ?? false, this.last);
  }

  /**
   * Resolves to the reply as the app receives it, including the lead character. Rejects when a rule makes the
   * exchange fail.
   */
  async handle(channel: Channel, series: string, message: string): Promise<string> {
    const outcome = await this.exchange(channel, series, message);
    if (outcome.kind === 'reply') return outcome.text;
    throw new Error(`no reply: ${outcome.kind}`);
  }

  async exchange(channel: Channel, series: string, message: string): Promise<Outcome> {
    const now = this.now();
    advance(this.world, now, Math.max(0, (now.getTime() - this.last.getTime()) / 1000));
    this.last = now;
    const site = series.trim();
    const code = message.slice(0, 3);
    const received: ReceivedMessage = { channel, series: site, message, code, at: now.getTime() };
    this.messages.push(received);
    return this.rules.run(received, () => {
      try {
        return answer(channel, site, { world: this.world, message, now });
      } catch (error) {
        if (!(error instanceof UnreadableMessage)) throw error;
        received.problem = error.message;
        return 'error';
      }
    });
  }

  /** Replaces, delays or fails replies. Returns a function that ends this. */
  intercept(match: Match, action: Action): () => void {
    return this.rules.add(match, action);
  }

  /** The messages of one code, such as "310", in the order of their arrival. */
  received(code: string, series?: string): string[] {
    return this.messages
      .filter((one) => one.code === code && (series === undefined || one.series === series))
      .map((one) => one.message);
  }

  // The state of the sites, to look at and to change.

  get cloud(): Cloud {
    return this.world.cloud;
  }

  controller(series = '10000001'): Controller {
    const site = this.site(series);
    if (site.kind !== 'controller') throw new Error(`${series} is no controller`);
    return site;
  }

  machine(series = '20000001'): Machine {
    const site = this.site(series);
    if (site.kind !== 'machine') throw new Error(`${series} is no machine`);
    return site;
  }

  zone(series: string, number: string | number): Zone {
    const zone = this.controller(series).zones.find((one) => one.number === String(number));
    if (!zone) throw new Error(`${series} has no zone ${number}`);
    return zone;
  }

  private site(series: string): Site {
    const site = this.world.sites.get(series);
    if (!site) throw new Error(`no site ${series}`);
    return site;
  }

  /** A file of a site, or of the cloud when the series is empty. */
  readFile(series: string, path: string): string | undefined {
    if (series === '') return this.cloud.files.get(path);
    const exchange = { world: this.world, message: '', now: this.now() };
    return readSiteFile(this.site(series), path, exchange);
  }

  writeFile(series: string, path: string, text: string): void {
    const files = series === '' ? this.cloud.files : this.site(series).files;
    files.set(path, text);
  }

  removeFile(series: string, path: string): void {
    const files = series === '' ? this.cloud.files : this.site(series).files;
    files.delete(path);
  }

  /** Removes all files of a site, as on a new device that nobody has set up. */
  makeNew(series: string): void {
    this.site(series).files.clear();
  }

  /** Returns the decrypted record of a cloud user: password, sites, operation data. */
  readUserRecord(user: string): string | undefined {
    const text = this.cloud.files.get(userFile(user));
    return text === undefined ? undefined : decrypt(text.replace(/\^?#\$\^?$/, ''), user);
  }

  writeUserRecord(user: string, record: string): void {
    this.cloud.files.set(userFile(user), sealedRecord(user, record));
  }

  // Behaviours of peers that are in trouble or old. Where a method returns a function, calling it ends the behaviour.

  /** One more greenhouse, with one zone. */
  addController(series: string): void {
    this.world.sites.set(series, newController(series, 'standard', ['1']));
  }

  setZoneOnline(series: string, zone: string | number, online: boolean): void {
    this.zone(series, zone).online = online;
  }

  unplug(series: string): void {
    this.site(series).reachable = false;
  }

  plugIn(series: string): void {
    this.site(series).reachable = true;
  }

  refuseZoneQuery(series: string, reason = '离线'): () => void {
    return this.intercept({ code: '310', series }, { reply: `S01${reason}` });
  }

  /** The peer neither acts on the message nor replies until the returned function is called. */
  hold(match: Match, { reply, times }: { reply?: string; times?: number } = {}): () => void {
    let release = (): void => undefined;
    const isDue = new Promise<void>((resolve) => (release = resolve));
    const late = (_: string, next: () => Promise<string>) => isDue.then(() => reply ?? next());
    this.intercept(match, { reply: late, times: times ?? Infinity });
    return release;
  }

  /** The peer takes the message and never answers. */
  neverAnswer(match: Match): () => void {
    return this.intercept(match, { delayMs: Infinity });
  }

  /** The true reply breaks off in the middle. */
  answerCut(match: Match): () => void {
    return this.intercept(match, {
      reply: async (_message, next) => {
        const whole = await next();
        return whole.slice(0, Math.ceil(whole.length / 2));
      },
    });
  }

  answerNothing(match: Match): () => void {
    return this.intercept(match, { reply: '' });
  }

  /** An output of a controller gets another name. */
  renameOutput(series: string, output: number, name: string): void {
    const names = this.readFile(series, NAME_FILE) ?? '';
    const entry = new RegExp(`(?<=^|\\^)(switch|device)\\.${output}=[^^]*`, 'g');
    this.writeFile(series, NAME_FILE, names.replace(entry, `$1.${output}=${name}`));
  }

  refuseSignIn(series: string): () => void {
    return this.intercept({ code: '040', series }, { reply: 'S040010010' });
  }

  refuseConfiguration(series: string, reason = '版本冲突'): () => void {
    return this.intercept({ series, message: /^(011|316)/ }, { reply: reason });
  }

  /** File writes to a site, or to the cloud for an empty series, arrive incomplete. */
  writeIncompletely(series: string): () => void {
    return this.intercept({ code: '020', series }, { reply: 'S02005' });
  }

  refuseCommands(series: string, reason = '设备忙'): () => void {
    return this.intercept({ code: '462', series }, { reply: `S01|${reason}` });
  }

  /** A machine refuses all messages that write files: "403", "415" and "417". */
  refuseFileWrites(series: string, reason = '磁盘已满', result = '01'): () => void {
    return this.intercept(
      { series, message: /^(403|415|417)/ },
      { reply: (message) => `S${message.slice(0, 3)}${result}${sized(6, reason)}` },
    );
  }

  setQueue(series: string, supported: boolean): void {
    this.machine(series).queues = supported;
  }

  /** Fault codes by slot, such as { 10: 1, 13: 99 }. */
  setMachineFaults(series: string, faults: Record<number, number>): void {
    this.machine(series).faults = faults;
  }
}
