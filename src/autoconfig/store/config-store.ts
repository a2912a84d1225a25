import { signal } from '@angular/core';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8Bytes } from '@core/codec/utf8';
import { bytesToBase64 } from '@core/codec/base64';
import { Device } from '@core/device';
import type { Block, ConfigDraft, ConfigReader } from './config-draft';
import type { FlatConfig } from './flat-config';

export type { Block, ConfigDraft, ConfigReader } from './config-draft';

interface Held {
  /** Which device and zone the configuration belongs to. */
  identity: string;
  stored: string;
  config: FlatConfig;
}

/** What the controller is known to have: the edits began from there. */
interface Origin {
  version?: string;
  /** In their order. Commands name a task by its place there. */
  tasks?: readonly string[];
  /** More than one while an answer is missing that would say which of them it has. */
  marks: readonly string[];
}

/** A configuration on its way to the controller, as it was when it was submitted. */
export interface Submitted {
  /** The version that the edits began from. */
  readonly version: string | undefined;
  /** Whether nothing is lost when it takes the place of the text, which the controller has now. */
  isUpToDate(text: string): boolean;
  /** As it reads after a last change. */
  text(change: (draft: ConfigDraft) => void): string;
  /** The text leaves now: it may arrive, and the answer may not. */
  noteSent(text: string): void;
  /** The device has taken the text, which came by the change. What was edited meanwhile stays an edit. */
  noteTaken(text: string, change: (draft: ConfigDraft) => void): void;
  /** It was taken, refused or given up. */
  end(): void;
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
  /** What was submitted and is not decided yet, by identity. */
  private readonly underWay = new Map<string, string>();
  private readonly pageStates = new Map<string, Map<string, unknown>>();

  abstract readonly edition: 'standard' | 'pro';

  /** Tells devices and zones apart; throws when the device's data is incomplete. */
  abstract identityOf(device: Device): string;
  abstract parse(text: string): FlatConfig;
  protected abstract recall(identity: string): string | undefined;
  /** Throws and keeps the old text when the browser's storage is full. */
  protected abstract keep(identity: string, text: string): void;
  protected abstract drop(identity: string): void;
  /** What the names of all its entries in the browser's storage begin with. */
  protected abstract readonly place: string;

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

  /** The configuration as the controller keeps it. */
  text(): string {
    return this.current().stored;
  }

  /**
   * Puts a template, or '' for a new one, in the configuration's place. That is an edit like any other: the
   * controller still has what it had.
   */
  replace(text: string): void {
    this.hold(this.identity(), this.parse(text));
    this.source.update((number) => number + 1);
  }

  /** The same with what the current device has: edits begin from there. */
  load(text: string): void {
    this.replace(text);
    this.beginFrom(text);
  }

  /** The device has the text, as far as is known. */
  private beginFrom(text: string, identity = this.identity()): void {
    const config = this.parse(text);
    const tasks = Array.from(
      { length: config.count('triggerjob.') },
      (_, i) => config.get(`triggerjob.${i + 1}.id`) ?? '',
    );
    this.keepOrigin(
      { version: config.get('version'), tasks, marks: [this.markOf(text)] },
      identity,
    );
  }

  /**
   * What is to be sent, with all that the edits began from. It lasts, also when the current device is another
   * one by then. They are up to date with the controller when they began from what it has, or hold the same.
   */
  submit(): Submitted {
    const { identity, config, stored } = this.current();
    const origin = this.origin();
    this.underWay.set(identity, stored);
    const submitted = config.copy();
    const marks = [...origin.marks, this.markOf(submitted.toText())];
    return {
      version: origin.version,
      isUpToDate: (text) => marks.includes(this.markOf(text)),
      text: (change) => {
        const draft = submitted.copy();
        change(draft);
        return draft.toText();
      },
      noteSent: (text) => {
        if (this.recall(identity) === undefined) return;
        this.keepOrigin({ ...origin, marks: [...origin.marks, this.markOf(text)] }, identity);
      },
      noteTaken: (text, change) => {
        if (this.held()?.identity === identity) this.edit(change);
        // Nobody is looking at it: the next visit reads the device again.
        else if (this.recall(identity) === stored) return this.drop(identity);
        this.beginFrom(text, identity);
      },
      end: () => this.underWay.delete(identity),
    };
  }

  /** The codes of the current device's tasks in its own order; undefined while only the device knows them. */
  originalTasks(): readonly string[] | undefined {
    const { tasks, marks } = this.origin();
    return marks.length > 1 ? undefined : tasks;
  }

  /** Whether there is anything that the current device does not have yet. */
  isEdited(identity = this.held()?.identity): boolean {
    const text = identity && this.recall(identity);
    if (text === undefined) return false;
    const { marks } = this.origin(identity);
    const mark = this.markOf(text);
    return marks.length === 0 || marks.some((one) => one !== mark);
  }

  /** Whether any of that is not on its way there either. */
  isUnsubmitted(): boolean {
    const held = this.held();
    return !!held && this.underWay.get(held.identity) !== held.stored && this.isEdited();
  }

  /** Drops the current device's configuration: it must be read again before the next edit. */
  forget(): void {
    this.drop(this.identity());
    this.held.set(undefined);
  }

  /**
   * Nobody edits any more. What a device does not have yet waits for the next visit, whichever zone it is for; all
   * else is read again then.
   */
  close(): void {
    const names = Array.from({ length: sessionStorage.length }, (_, i) => sessionStorage.key(i)!);
    const origins = this.originName('');
    for (const name of names.filter((one) => one.startsWith(origins))) {
      const identity = name.slice(origins.length);
      if (this.isEdited(identity)) continue;
      this.drop(identity);
      sessionStorage.removeItem(name);
    }
    this.device.set(undefined);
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

  /** Tells configurations apart. The whole text a second time would fill the browser's storage. */
  markOf(text: string): string {
    const config = this.parse(text);
    // A version alone is no change that anybody could miss.
    config.remove('version');
    return bytesToBase64(sha256(utf8Bytes(config.toText())));
  }

  private originName(identity = this.identity()): string {
    return `${this.place}:origin:${identity}`;
  }

  private origin(identity?: string): Origin {
    const stored = sessionStorage.getItem(this.originName(identity));
    return stored ? (JSON.parse(stored) as Origin) : { marks: [] };
  }

  private keepOrigin(origin: Origin, identity?: string): void {
    storeInSession(this.originName(identity), JSON.stringify(origin));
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
