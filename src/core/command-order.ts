import { computed, signal } from '@angular/core';
import { Device, deviceKey } from './device';
import { notSent } from './failure';
import { TextSection, textsOf } from './i18n/language';

const texts = {
  notSent: ['未能读取设备状态，操作未发送', 'The device could not be read: nothing was sent'],
} as const satisfies TextSection;

const orders = new Map<string, CommandOrder>();

/**
 * Returns the order of commands for one object of a device, such as its relays, a task or an air conditioner. The
 * order outlives the pages, so that a reopened page knows of commands that are still under way.
 */
export function commandOrderOf(device: Device, object: string): CommandOrder {
  const key = JSON.stringify([deviceKey(device), device.serial, object]);
  const order = orders.get(key) ?? new CommandOrder();
  orders.set(key, order);
  return order;
}

const STOP = 'stop';

interface Command {
  readonly name: string;
  ended?: Promise<unknown>;
  /** True once the command has left. Until it is answered, the device may receive it after later ones. */
  isSent?: boolean;
  /** Older messages without an answer when this command was sent: the device may receive them after it. */
  late?: readonly Promise<unknown>[];
  /** True once a stop was tapped after this command: it no longer counts. */
  isOvertaken?: boolean;
}

/** The device's answer. Undefined when the command no longer counts, or was already under way. */
export type Accepted<T> = { readonly value: T } | undefined;

/**
 * Sends the commands for one object of a device. Commands go one after another, a stop goes at once, and a command
 * that equals the newest one is dropped while that is under way. Commands go on when their page is left.
 *
 * On a slow line an older message may reach the device after a newer one, and undo it. So when the last unanswered
 * older message has ended, the newest command is sent once more, if it may be repeated. This happens in the
 * background: neither later commands nor the command's own result wait for it, and `failed` is called if it fails.
 */
export class CommandOrder {
  private readonly commands = signal<readonly Command[]>([]);
  private readonly unansweredStop = signal<Command | undefined>(undefined);
  /** Messages that the app repeats without a tap of the user, until they are answered. */
  private readonly repeats = new Set<Promise<unknown>>();
  /** The last command that the user gave. */
  private newest?: Command;

  /** True while a command is under way that still counts. Commands that a stop has overtaken don't. */
  readonly isBusy = computed(() => this.commands().some(({ isOvertaken }) => !isOvertaken));
  /** True until the stop is answered or something newer is commanded: then the device can be stopped again. */
  readonly isStopping = computed(() => this.unansweredStop() !== undefined);

  isUnderWay(name: string): boolean {
    return this.commands().some((command) => command.name === name && !command.isOvertaken);
  }

  /**
   * Sends a command when the commands before it have ended, because on a slow line the older one might arrive last.
   * `lookUp` reads what the command needs to know, also in its turn. A command that is stopped while it waits is not
   * sent, and resolves to undefined.
   *
   * `again` sends the command once more, where that does no harm (see the class). If `again` reads something first,
   * it has to call `isDue` before it sends: a newer command may have been given meanwhile.
   */
  async start<T, Known = void>(
    name: string,
    send: (known: Known) => Promise<T>,
    lookUp?: () => Promise<Known>,
    again?: (isDue: () => boolean) => Promise<unknown>,
    failed: (failure: unknown) => void = () => undefined,
  ): Promise<Accepted<T>> {
    // Only the newest command is compared, so that on, off and on again ends with on.
    const last = this.commands().at(-1);
    if (last?.name === name && !last.isOvertaken) return undefined;
    const before = this.commands().filter(({ isOvertaken }) => !isOvertaken);
    const command: Command = { name };
    this.newest = command;
    this.unansweredStop.set(undefined);
    const accepted = await this.follow(command, async () => {
      if (before.length > 0) await Promise.allSettled(before.map(({ ended }) => ended));
      try {
        const refuse = (failure: unknown) => notSent(failure, `${textsOf(texts).notSent}\n`);
        const known = (
          lookUp && !command.isOvertaken ? await lookUp().catch(refuse) : undefined
        ) as Known;
        if (command.isOvertaken) return undefined;
        command.late = [...before.flatMap(({ late = [] }) => late), ...this.unanswered()];
        command.isSent = true;
        const value = await send(known);
        return command.isOvertaken ? undefined : { value };
      } catch (failure) {
        if (command.isOvertaken) return undefined;
        throw failure;
      }
    });
    if (again) {
      const isDue = () => this.newest === command;
      this.hold(command, () => this.tell(() => again(isDue))).catch(failed);
    }
    return accepted;
  }

  /** Sends a stop without waiting for earlier commands. Those not sent yet are dropped. */
  async stop<T>(
    send: () => Promise<T>,
    failed: (failure: unknown) => void = () => undefined,
  ): Promise<Accepted<T>> {
    if (this.isStopping()) return undefined;
    const late = this.unanswered();
    const command: Command = { name: STOP, late };
    this.newest = command;
    for (const start of this.commands()) start.isOvertaken = start.name !== STOP;
    this.commands.update((all) => [...all]);
    this.unansweredStop.set(command);
    let isUndone = false;
    if (late.length > 0) void Promise.allSettled(late).then(() => (isUndone = true));
    const stopped = this.follow(command, async () => {
      const answer = send().finally(() =>
        this.unansweredStop.update((stop) => (stop === command ? undefined : stop)),
      );
      await Promise.allSettled([answer]);
      if (!isUndone) {
        this.hold(command, () => this.follow({ name: STOP }, send)).catch(failed);
        return answer;
      }
      // An older command may have arrived after the stop, so the stop is repeated before the next start has its turn.
      return send();
    });
    return { value: await stopped };
  }

  /** Sends what the app repeats by itself. Does nothing while the user's commands are under way, and delays none. */
  async repeat(send: () => Promise<unknown>): Promise<void> {
    if (this.commands().length > 0 || this.repeats.size > 0) return;
    const { newest } = this;
    try {
      await this.tell(send);
    } catch (failure) {
      if (newest === this.newest) throw failure;
    }
  }

  /** Repeats the command when the older unanswered messages have ended, unless a newer command was given. */
  private async hold(command: Command, again: () => Promise<unknown>): Promise<void> {
    if (!command.late?.length) return;
    await Promise.allSettled(command.late);
    if (this.newest === command) await again();
  }

  private async tell(send: () => Promise<unknown>): Promise<void> {
    const told = send();
    this.repeats.add(told);
    try {
      await told;
    } finally {
      this.repeats.delete(told);
    }
  }

  private unanswered(): Promise<unknown>[] {
    const sent = this.commands().filter(({ name, isSent }) => isSent && name !== STOP);
    return [...sent.map(({ ended }) => ended!), ...this.repeats];
  }

  private async follow<T>(command: Command, run: () => Promise<T>): Promise<T> {
    this.commands.update((all) => [...all, command]);
    command.ended = run();
    try {
      return (await command.ended) as T;
    } finally {
      this.commands.update((all) => all.filter((one) => one !== command));
    }
  }
}
