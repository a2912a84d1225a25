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
  /** True when something is typed in the form that is not stored yet. */
  isChanged(): boolean;
  /** Does what the form's own button does. Returns false when that is impossible, and has told the user why. */
  store(): boolean;
  /** Puts the form back to what was last stored. */
  revert(): void;
}

/**
 * The forms that are open within a page or another form. Since the user expects that what stands on the screen is
 * saved, an outer button first stores them, with their checks: `if (!this.forms.store()) return;`.
 */
export class OpenForms {
  private readonly forms = new Set<OpenForm>();

  /** Adds a form until the component that shows it is destroyed. */
  add(form: OpenForm): void {
    this.forms.add(form);
    // When the whole page is destroyed, the outer form still has to find the unsaved inner ones after this.
    inject(DestroyRef).onDestroy(() => queueMicrotask(() => this.forms.delete(form)));
  }

  /** Adds fields that have no class of their own. `store` does what their button does. */
  addFields(fields: Omit<OpenForm, 'store'>, store: () => boolean): void {
    this.add({ isChanged: () => fields.isChanged(), store, revert: () => fields.revert() });
  }

  areChanged(): boolean {
    return [...this.forms].some((form) => form.isChanged());
  }

  /** Stores all changed forms. Returns false when one can't be stored: the outer button then does nothing. */
  store(): boolean {
    return [...this.forms].every((form) => !form.isChanged() || form.store());
  }

  revert(): void {
    for (const form of this.forms) form.revert();
  }
}

interface Parts<Fields> {
  /** Forms that are open within this one. They are dropped with its entry. */
  readonly inner?: OpenForms;
  /**
   * Fields that can't be emptied again, such as pickers. A new entry in which only one of them was touched counts as
   * unchanged: it may have been touched by mistake.
   */
  readonly choices?: readonly (keyof Fields)[];
  /** Returns the part of the fields that is stored, where others only control what the screen shows. */
  stored?(fields: Fields): unknown;
  /** Creates the signals that hold the fields. By default they last while the page shows the same device. */
  readonly state?: <T>(initial: () => T) => WritableSignal<T>;
  /** The signal with the fields, where the caller creates it. */
  readonly fields?: WritableSignal<Fields>;
}

/**
 * The fields of one entry as the user types them. They belong to the entry that they were opened for: when another
 * entry is opened, or the page or panel closes, unsaved changes are dropped and a toast tells the user.
 */
export class EntryForm<Fields extends object> {
  private readonly message = inject(AlertToastPresenter);
  private readonly page = inject(DevicePage, { optional: true });
  private readonly visit = inject(Visit, { optional: true });

  /** The fields as they were opened or last saved. */
  readonly before: WritableSignal<Fields>;
  readonly fields: WritableSignal<Fields>;
  /** The number of the entry that is open. Undefined for a new one. */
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
    inject(DestroyRef).onDestroy(() => this.revertWithNotice());
  }

  change(part: Partial<Fields>): void {
    this.fields.update((fields) => ({ ...fields, ...part }));
  }

  /** Opens another entry, or a new one. Unsaved changes are dropped with a toast. */
  open(fields: Fields, entry?: number): void {
    this.revertWithNotice();
    this.openSilently(fields, entry);
  }

  revertWithNotice(): void {
    if (this.isChanged()) void this.message.toast(textsOf(texts).dropped);
    this.revert();
  }

  /** Opens an entry without a toast, where the typed text is stored already or the user gave it up. */
  openSilently(fields: Fields, entry?: number): void {
    this.markSaved(fields);
    this.fields.set(fields);
    this.entry.set(entry);
  }

  /** Notes that the fields are saved: from now on they count as unchanged. */
  markSaved(fields: Fields = this.fields()): void {
    this.before.set(fields);
  }

  /**
   * Runs a save, during which the fields count as saved. If `save` resolves to undefined or fails, they count as
   * changed again, unless another entry was opened meanwhile.
   */
  async whileSaving<T>(save: () => Promise<T | undefined>): Promise<T | undefined> {
    const [fields, before] = [this.fields(), this.before()];
    const isCurrent = this.visit?.moment() ?? (() => true);
    this.markSaved();
    let saved: T | undefined;
    try {
      return (saved = await save());
    } finally {
      // After the visit has ended, the page itself reports the failure.
      if (saved === undefined && isCurrent() && this.before() === fields) this.markSaved(before);
    }
  }

  revert(): void {
    this.parts.inner?.revert();
    this.fields.set(this.before());
  }

  isChanged(): boolean {
    return this.isTyped() || !!this.parts.inner?.areChanged();
  }

  /** True when the fields themselves are changed, whatever the forms within them hold. */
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

/** JSON alone would write every set and map as an empty object. */
function textOf(value: unknown): string | undefined {
  return JSON.stringify(value, (_, part: unknown) => {
    if (part instanceof Map) return [...part];
    return part instanceof Set ? [...part].sort() : part;
  });
}
