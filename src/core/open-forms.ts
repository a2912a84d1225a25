import { DestroyRef, WritableSignal, inject, signal } from '@angular/core';
import { DevicePage } from './device-page';
import { TextSection, textsOf } from './i18n/language';
import { AlertToastPresenter } from './ui/alert-toast-presenter';
import { Visit } from './visit';

const texts = {
  dropped: [
    '刚才输入的内容没有保存，已放弃',
    'What you had typed before was not saved, and is dropped',
  ],
} as const satisfies TextSection;

/** A form within a page that has a button of its own, such as that of one curtain within a rule. */
export interface OpenForm {
  /** Something is typed in it that is not stored yet. */
  isChanged(): boolean;
  /** Does what its own button does. False when it cannot: then it has said why. */
  store(): boolean;
  /** Forgets what is typed and not stored: the entry that it was typed for is left. */
  drop(): void;
}

/**
 * What stands on the screen is what is saved. An outer button first stores the forms that are open within, with
 * their checks: `if (!this.forms.store()) return;`.
 */
export class OpenForms {
  private readonly forms = new Set<OpenForm>();

  /** It counts for as long as the component that shows it. */
  add(form: OpenForm): void {
    this.forms.add(form);
    // When all of the page goes, the outer form is yet to tell what is lost.
    inject(DestroyRef).onDestroy(() => queueMicrotask(() => this.forms.delete(form)));
  }

  /** For fields without a class of their own: `store` is what their button does. */
  addFields(fields: Omit<OpenForm, 'store'>, store: () => boolean): void {
    this.add({ isChanged: () => fields.isChanged(), store, drop: () => fields.drop() });
  }

  areChanged(): boolean {
    return [...this.forms].some((form) => form.isChanged());
  }

  /** False when one of them cannot be stored: the outer button does nothing then. */
  store(): boolean {
    return [...this.forms].every((form) => !form.isChanged() || form.store());
  }

  drop(): void {
    for (const form of this.forms) form.drop();
  }
}

interface Parts<Fields> {
  /** Forms that are open within this one: they go with its entry. */
  readonly inner?: OpenForms;
  /** Fields that nobody can empty again. One of them alone, touched by mistake, is no entry. */
  readonly choices?: readonly (keyof Fields)[];
  /** What of them is stored, where others only say what is on the screen. */
  stored?(fields: Fields): unknown;
  /** How the fields are held, where they last for less than the page shows the device. */
  readonly state?: <T>(initial: () => T) => WritableSignal<T>;
  /** The fields themselves, where something else than their entry ends them. */
  readonly fields?: WritableSignal<Fields>;
}

/**
 * The fields of one entry as they are typed. They belong to the entry that they were opened for: with another one,
 * or with the page or panel that shows them, they go, and all that is open within. A toast says so if something was
 * typed.
 */
export class EntryForm<Fields extends object> {
  private readonly message = inject(AlertToastPresenter);
  private readonly page = inject(DevicePage, { optional: true });
  private readonly visit = inject(Visit, { optional: true });

  /** What they began with or were last stored as. */
  readonly before: WritableSignal<Fields>;
  readonly fields: WritableSignal<Fields>;
  /** The number of the entry that they were opened for; a new one has none. */
  readonly entry: WritableSignal<number | undefined>;

  constructor(
    initial: () => Fields,
    private readonly parts: Parts<Fields> = {},
  ) {
    const usual = <T>(first: () => T) => this.page?.perDevice(first) ?? signal(first());
    const { state = usual } = parts;
    this.before = state(initial);
    this.fields = parts.fields ?? state(() => this.before());
    this.entry = state<number | undefined>(() => undefined);
    inject(DestroyRef).onDestroy(() => this.leave());
  }

  change(part: Partial<Fields>): void {
    this.fields.update((fields) => ({ ...fields, ...part }));
  }

  /** Turns to another entry, or to a new one. */
  open(fields: Fields, entry?: number): void {
    this.leave();
    this.fill(fields, entry);
  }

  leave(): void {
    if (this.isChanged()) void this.message.toast(textsOf(texts).dropped);
    this.drop();
  }

  /** As `open`, where what was typed is stored or was given up. */
  fill(fields: Fields, entry?: number): void {
    this.settle(fields);
    this.fields.set(fields);
    this.entry.set(entry);
  }

  /** These are stored now. */
  settle(fields: Fields = this.fields()): void {
    this.before.set(fields);
  }

  /** Another entry may be opened, and typed for, before the device has answered. Nothing means: not saved. */
  async whileSaving<T>(save: () => Promise<T | undefined>): Promise<T | undefined> {
    const [fields, before] = [this.fields(), this.before()];
    const isCurrent = this.visit?.moment() ?? (() => true);
    this.settle();
    let saved: T | undefined;
    try {
      return (saved = await save());
    } finally {
      // Who has left hears of a failure from the page.
      if (saved === undefined && isCurrent() && this.before() === fields) this.settle(before);
    }
  }

  drop(): void {
    this.parts.inner?.drop();
    this.fields.set(this.before());
  }

  isChanged(): boolean {
    return this.isTyped() || !!this.parts.inner?.areChanged();
  }

  /** The fields alone, without what is open within. */
  isTyped(): boolean {
    const { choices = [], stored } = this.parts;
    const [fields, before] = [this.fields(), this.before()];
    if (stored) return !isSame(stored(fields), stored(before));
    const names = Object.keys(fields) as (keyof Fields)[];
    const [changed, ...others] = names.filter((name) => !isSame(fields[name], before[name]));
    if (changed === undefined) return false;
    const isOneChoice = others.length === 0 && choices.includes(changed);
    if (!isOneChoice || this.entry() !== undefined) return true;
    return names.some((name) => !choices.includes(name) && fields[name] !== '');
  }
}

function isSame(one: unknown, other: unknown): boolean {
  return textOf(one) === textOf(other);
}

/** Sets and maps would be empty objects. */
function textOf(value: unknown): string | undefined {
  return JSON.stringify(value, (_, part: unknown) => {
    if (part instanceof Map) return [...part];
    return part instanceof Set ? [...part].sort() : part;
  });
}
