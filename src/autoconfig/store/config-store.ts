import { signal } from '@angular/core';
import { Device } from '@core/device';
import type { FlatConfig } from './flat-config';

/** A prefix of keys with its closing dot, such as `triggerjob.3.`: task 3 is not task 30. */
export type Block = `${string}.`;

export interface ConfigReader {
  get(key: string): string | undefined;
  /** Full keys in the configuration's order, all or those of one block. */
  keys(block?: Block): string[];
  /** How many items a list has: `count('warn.')`, `count('rule.1.group.2.rule.')`. */
  count(list: Block): number;
}

/** The configuration inside an edit. A refused key or value throws, and the whole edit is undone. */
export interface ConfigDraft extends ConfigReader {
  /** Setting a list's length drops the items beyond it. */
  set(key: string, value: string | number | boolean): void;
  /** A value that is missing or blank removes the key. */
  setOptional(key: string, value: string | number | boolean | null | undefined): void;
  remove(key: string): void;
  removeBlock(block: Block): void;
  /** Replaces everything under `to` by a copy of what stands under `from`. */
  copyBlock(from: Block, to: Block): void;
  moveBlock(from: Block, to: Block): void;
  /**
   * Rebuilds a list, its length included. `order` names each new item's old number, as in the keys,
   * or `undefined` for an item still to be filled; a number that is left out is deleted, one that
   * stands twice is copied: `arrange('warn.', [2, 1, undefined])`.
   */
  arrange(list: Block, order: readonly (number | undefined)[]): void;
  /** Those behind it move up. */
  removeItem(list: Block, item: number): void;
}

interface Held {
  /** Which device and zone the configuration belongs to. */
  identity: string;
  stored: string;
  config: FlatConfig;
}

/**
 * The configuration being edited, whichever way the controller keeps it. It is held for one device
 * and zone at a time and survives a reload of the app. Reads work in templates and `computed`.
 * Pages activate their device each time they are entered.
 */
export abstract class ConfigStore implements ConfigReader {
  private readonly device = signal<Device | undefined>(undefined);
  private readonly held = signal<Held | undefined>(undefined);
  /** Another number for each configuration that came from outside: what was typed for the one before is void. */
  readonly source = signal(0);
  private readonly pageStates = new Map<string, Map<string, unknown>>();

  abstract readonly edition: 'standard' | 'pro';

  /** Tells devices and zones apart; throws when the device's data is incomplete. */
  abstract identityOf(device: Device): string;
  abstract parse(text: string): FlatConfig;
  protected abstract recall(identity: string): string | undefined;
  /** Throws and keeps the old text when the browser's storage is full. */
  protected abstract keep(identity: string, text: string): void;
  protected abstract drop(identity: string): void;

  /**
   * Makes the device the current one, with the configuration that was read from it in this session.
   * A stored text that cannot be read is dropped, and its fault thrown.
   */
  activate(device: Device): void {
    this.device.set(device);
    let held: Held | undefined;
    try {
      held = this.heldFor(this.identityOf(device));
    } finally {
      // Once, so that what pages have made of an unchanged configuration stays.
      this.held.set(held);
    }
  }

  /** Whether the configuration that is being edited is this device's. */
  isOf(device: Device): boolean {
    try {
      return this.identity() === this.identityOf(device);
    } catch {
      return false;
    }
  }

  /** Whether the current device's configuration was read: without it there is nothing to edit. */
  isLoaded(): boolean {
    return this.held() !== undefined;
  }

  get(key: string): string | undefined {
    return this.held()?.config.get(key);
  }

  keys(block?: Block): string[] {
    return this.held()?.config.keys(block) ?? [];
  }

  count(list: Block): number {
    return this.held()?.config.count(list) ?? 0;
  }

  /** Runs the change whole or not at all: a fault in it, or a full storage, leaves all as it was. */
  edit(change: (draft: ConfigDraft) => void): void {
    const { identity, config } = this.current();
    const draft = config.copy();
    change(draft);
    this.hold(identity, draft);
  }

  /**
   * The configuration as the controller keeps it. With a change: as it would read after that
   * change, which is not kept.
   */
  text(change?: (draft: ConfigDraft) => void): string {
    const { config, stored } = this.current();
    if (!change) return stored;
    const draft = config.copy();
    change(draft);
    return draft.toText();
  }

  /** Puts a text from the current device or a template in the configuration's place; '' is a new one. */
  replace(text: string): void {
    this.hold(this.identity(), this.parse(text));
    this.source.update((number) => number + 1);
  }

  /** Drops the current device's configuration: it must be read again before the next edit. */
  forget(): void {
    this.drop(this.identity());
    this.held.set(undefined);
  }

  /** What a page remembers between its visits to the current device, until the app is reloaded. */
  getPageState<T>(name: string): T | undefined {
    const identity = this.identity();
    return structuredClone(this.pageStates.get(identity)?.get(name)) as T | undefined;
  }

  setPageState(name: string, value: unknown): void {
    const identity = this.identity();
    const states = this.pageStates.get(identity) ?? new Map<string, unknown>();
    this.pageStates.set(identity, states.set(name, structuredClone(value)));
  }

  private identity(): string {
    const device = this.device();
    if (!device) throw new Error('尚未选择设备');
    return this.identityOf(device);
  }

  private heldFor(identity: string): Held | undefined {
    const before = this.held();
    const stored = this.recall(identity);
    if (stored === undefined) return undefined;
    if (before?.identity === identity && before.stored === stored) return before;
    try {
      return { identity, stored, config: this.parse(stored) };
    } catch (fault) {
      this.drop(identity);
      throw fault;
    }
  }

  private current(): Held {
    const held = this.held();
    if (!held) throw new Error('尚未读取该设备的配置，请返回自动控制页面读取后再修改');
    return held;
  }

  private hold(identity: string, config: FlatConfig): void {
    const stored = config.toText();
    this.keep(identity, stored);
    this.held.set({ identity, stored, config });
  }
}

/** Session storage refuses a text that does not fit and keeps the old one. */
export function storeInSession(key: string, text: string): void {
  try {
    sessionStorage.setItem(key, text);
  } catch (cause) {
    throw new Error('浏览器存储空间不足，修改没有保存', { cause });
  }
}
