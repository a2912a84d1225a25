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
  /** What had left before it, or before those whose turn it waited for, and was not answered then. */
  late?: readonly Promise<unknown>[];
  /** A stop was tapped after it. */
  isOvertaken?: boolean;
}

/** What the device answered; nothing when the command no longer counts, or was under way already. */
export type Accepted<T> = { readonly value: T } | undefined;

/**
 * The commands for one object. The newest one is not sent again while it is under way, any other goes in its
 * turn, and a stop at once. They go on when their page is left.
 *
 * What has left earlier and is not answered may come in after them: the newest command is then told once more,
 * if it can be. None waits for that, nor does its answer; `failed` is told when that fails.
 */
export class CommandOrder {
  private readonly commands = signal<readonly Command[]>([]);
  private readonly awaitsStop = signal(false);
  /** What the app tells by itself, until it is answered. */
  private readonly repeats = new Set<Promise<unknown>>();
  /** That of a person. */
  private newest?: Command;

  /** With what counts: after a stop nobody waits for what was sent before it. */
  readonly isBusy = computed(() => this.commands().some(({ isOvertaken }) => !isOvertaken));
  /** Until its own answer, whatever else goes on: then the device can be told again. */
  readonly isStopping = this.awaitsStop.asReadonly();

  isUnderWay(name: string): boolean {
    return this.commands().some((command) => command.name === name && !command.isOvertaken);
  }

  /**
   * Waits for those before it: on slow lines the older one might come in last. What `lookUp` has to find out for
   * it is asked in its turn, too. After a stop it is not sent any more, and its failure says nothing. `again` is
   * for what may be told twice; if it looks something up first, it asks `isDue` before it sends.
   */
  async start<T, Known = void>(
    name: string,
    send: (known: Known) => Promise<T>,
    lookUp?: () => Promise<Known>,
    again?: (isDue: () => boolean) => Promise<unknown>,
    failed: (failure: unknown) => void = () => undefined,
  ): Promise<Accepted<T>> {
    // Who has commanded something else in between means it anew: on, off and on again ends with on.
    const last = this.commands().at(-1);
    if (last?.name === name && !last.isOvertaken) return undefined;
    const before = this.commands().filter(({ isOvertaken }) => !isOvertaken);
    const command: Command = { name };
    this.newest = command;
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

  /** Waits for nothing. */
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
    this.awaitsStop.set(true);
    let isUndone = false;
    if (late.length > 0) void Promise.allSettled(late).then(() => (isUndone = true));
    const stopped = this.follow(command, async () => {
      const answer = send().finally(() => this.awaitsStop.set(false));
      await Promise.allSettled([answer]);
      if (!isUndone) {
        this.hold(command, () => this.follow({ name: STOP }, send)).catch(failed);
        return answer;
      }
      // Before anybody's next start has its turn.
      return send();
    });
    return { value: await stopped };
  }

  /** What the app tells the device by itself, such as its state again and again. It delays nobody. */
  async repeat(send: () => Promise<unknown>): Promise<void> {
    if (this.commands().length > 0 || this.repeats.size > 0) return;
    const { newest } = this;
    try {
      await this.tell(send);
    } catch (failure) {
      if (newest === this.newest) throw failure;
    }
  }

  /** When all that may have undone the command is in, it is told once more, unless a newer one counts. */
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
