import { computed, signal } from '@angular/core';
import { Device, deviceKey } from './device';
import { notSent } from './failure';
import { TextSection, textsOf } from './i18n/language';

const texts = {
  notSent: ['未能读取设备状态，操作未发送', 'The device could not be read: nothing was sent'],
} as const satisfies TextSection;

const orders = new Map<string, CommandOrder>();

/**
 * That of one object of a device: its relays, a task, an air conditioner. It outlives its pages: who comes back
 * finds the command of before still under way.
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
  /** It may come in after whatever is sent from now on. */
  isSent?: boolean;
  /** A stop was tapped after it. */
  isOvertaken?: boolean;
}

/** What the device answered; nothing when the command no longer counts, or was under way already. */
export type Accepted<T> = { readonly value: T } | undefined;

/**
 * The commands for one object. The newest one is not sent again while it is under way, any other goes in its
 * turn, and a stop at once. They go on when their page is left. What the app tells by itself holds up none.
 */
export class CommandOrder {
  private readonly commands = signal<readonly Command[]>([]);
  private readonly awaitsStop = signal(false);
  /** What the app has told by itself, until it is answered. */
  private readonly repeats = new Set<Promise<unknown>>();
  /** Counts the commands of people. */
  private newest = 0;

  readonly isBusy = computed(() => this.commands().length > 0);
  /** Until its own answer, whatever else goes on: then the device can be told again. */
  readonly isStopping = this.awaitsStop.asReadonly();

  isUnderWay(name: string): boolean {
    return this.commands().some((command) => command.name === name && !command.isOvertaken);
  }

  /**
   * Waits for those before it: on slow lines the older one might come in last. What `lookUp` has to find out for
   * it is asked in its turn, too. After a stop it is not sent any more, and its failure says nothing.
   */
  start<T, Known = void>(
    name: string,
    send: (known: Known) => Promise<T>,
    lookUp?: () => Promise<Known>,
  ): Promise<Accepted<T>> {
    // Who has commanded something else in between means it anew: on, off and on again ends with on.
    const newest = this.commands().at(-1);
    if (newest?.name === name && !newest.isOvertaken) return Promise.resolve(undefined);
    this.newest++;
    const before = this.commands().filter(({ isOvertaken }) => !isOvertaken);
    const command: Command = { name };
    return this.follow(command, async () => {
      if (before.length > 0) await Promise.allSettled(before.map(({ ended }) => ended));
      try {
        const failed = (failure: unknown) => notSent(failure, `${textsOf(texts).notSent}\n`);
        const known = (
          lookUp && !command.isOvertaken ? await lookUp().catch(failed) : undefined
        ) as Known;
        if (command.isOvertaken) return undefined;
        command.isSent = true;
        const value = await send(known);
        return command.isOvertaken ? undefined : { value };
      } catch (failure) {
        if (command.isOvertaken) return undefined;
        throw failure;
      }
    });
  }

  /**
   * Waits for nothing. What has left before it may come in after it: then the device is told again, unless
   * another command has left by then. None waits for that.
   */
  async stop<T>(send: () => Promise<T>): Promise<Accepted<T>> {
    if (this.isStopping()) return undefined;
    const mine = ++this.newest;
    const starts = this.commands().filter(({ name }) => name !== STOP);
    starts.forEach((command) => (command.isOvertaken = true));
    const sent = starts.filter(({ isSent }) => isSent).map(({ ended }) => ended);
    const late = [...sent, ...this.repeats];
    let mayComeLate = late.length > 0;
    let isLate = mayComeLate;
    const settled = Promise.allSettled(late).then(() => (isLate = false));
    this.awaitsStop.set(true);
    const stopped = this.follow({ name: STOP }, async () => {
      const answer = send().finally(() => this.awaitsStop.set(false));
      await Promise.allSettled([answer]);
      if (!mayComeLate || isLate) return answer;
      mayComeLate = false;
      return send();
    });
    await Promise.allSettled([stopped]);
    if (mayComeLate) await settled;
    const isLast = mine === this.newest;
    return { value: await (mayComeLate && isLast ? this.follow({ name: STOP }, send) : stopped) };
  }

  /**
   * What the app tells the device by itself, such as its state again and again. It gives way to people and
   * delays nobody. False when somebody has commanded meanwhile: it may have come in after that.
   */
  async repeat(send: () => Promise<unknown>): Promise<boolean> {
    if (this.isBusy() || this.repeats.size > 0) return true;
    const { newest } = this;
    const sent = send();
    this.repeats.add(sent);
    try {
      await sent;
    } catch (failure) {
      if (newest === this.newest) throw failure;
    } finally {
      this.repeats.delete(sent);
    }
    return newest === this.newest;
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
