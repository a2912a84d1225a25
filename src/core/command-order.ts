import { computed, signal } from '@angular/core';
import { Device, deviceKey } from './device';
import { TextSection, textsOf } from './i18n/language';
import { notSent } from './failure';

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
 * turn, and a stop at once. They go on when their page is left.
 */
export class CommandOrder {
  private readonly commands = signal<readonly Command[]>([]);
  private readonly awaitsStop = signal(false);

  readonly isBusy = computed(() => this.commands().length > 0);
  /** Until its own answer, whatever else goes on: then the device can be told again. */
  readonly isStopping = this.awaitsStop.asReadonly();

  isUnderWay(name: string): boolean {
    return this.commands().some((command) => command.name === name && !command.isOvertaken);
  }

  /**
   * Waits for those before it: on slow lines the older one might come in last. What `ask` has to find out for
   * it is asked in its turn, too. After a stop it is not sent any more, and its failure says nothing.
   */
  start<T, Known = void>(
    name: string,
    send: (known: Known) => Promise<T>,
    ask?: () => Promise<Known>,
  ): Promise<Accepted<T>> {
    // Who has commanded something else in between means it anew: on, off and on again ends with on.
    const newest = this.commands().at(-1);
    if (newest?.name === name && !newest.isOvertaken) return Promise.resolve(undefined);
    const before = this.commands().map(({ ended }) => ended);
    const command: Command = { name };
    return this.follow(command, async () => {
      if (before.length > 0) await Promise.allSettled(before);
      try {
        const known = (
          ask && !command.isOvertaken
            ? await ask().catch((failure) => notSent(failure, `${textsOf(texts).notSent}\n`))
            : undefined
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

  /** Waits for nothing. What has left before it may come in after it: then the device is told again. */
  stop<T>(send: () => Promise<T>): Promise<Accepted<T>> {
    if (this.isStopping()) return Promise.resolve(undefined);
    const starts = this.commands().filter(({ name }) => name !== STOP);
    starts.forEach((command) => (command.isOvertaken = true));
    const late = starts.filter(({ isSent }) => isSent).map(({ ended }) => ended);
    return this.follow({ name: STOP }, async () => {
      this.awaitsStop.set(true);
      const stopped = send().finally(() => this.awaitsStop.set(false));
      if (late.length === 0) return { value: await stopped };
      await Promise.allSettled([stopped, ...late]);
      return { value: await send() };
    });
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
