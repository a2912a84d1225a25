import { Signal, computed, inject } from '@angular/core';
import { EntryForm, OpenForm, OpenForms } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { RuleAction } from '@core/ui/rule-actions.component';
import { RuleRow, askedAbout } from '@core/ui/rule-list.component';
import { SECOND_TAP_MS } from '@core/ui/stray-tap';
import { ConfigPage } from './config-page';
import { ConfigDraft } from './store/config-store';

/** Something to tell the user: a text alone is shown as a toast, a text with a heading as a dialog. */
export type Notice = string | readonly [heading: string, text: string];

type Action = 'add' | 'modify' | 'delete';

interface ActionTexts {
  readonly done?: Notice;
  /** Heading over the reason when the configuration refuses the change. */
  readonly failed?: string;
}

interface EntryTexts extends ActionTexts {
  readonly noneSelected: Notice;
}

/**
 * A list of rules, with all that its editor has to know about them. `Form` is one immutable record that holds
 * texts as typed.
 */
export interface RuleSet<Form> {
  readonly empty: Form;
  /** What the form shows when the page opens, if that is not `empty`. */
  first?(): Form;
  rows(): readonly RuleRow[];
  /** Returns the form for an entry. `before` is what the form held until now. */
  read(entry: number, before: Form): Form;

  /** Returns why the action is not possible now, whatever the form holds. */
  hindrance?(action: Action): Notice | undefined;
  /** Returns why the form cannot be stored in the entry, or as a new one if `entry` is undefined. */
  fault(form: Form, entry?: number): Notice | undefined;

  /** Forms within this form. They are stored together with it, and dropped when another entry is opened. */
  readonly inner?: OpenForms;
  /** Fields that cannot be emptied again, see `EntryForm`. */
  readonly choices?: readonly (keyof Form)[];

  add(draft: ConfigDraft, form: Form): void;
  modify(draft: ConfigDraft, form: Form, entry: number): void;
  delete(draft: ConfigDraft, entry: number): void;

  readonly texts: {
    readonly add: ActionTexts;
    readonly modify: EntryTexts;
    readonly delete: EntryTexts & {
      /** Asked before the entry is deleted, with the entry's line below the text. */
      readonly question?: readonly [heading: string, text: string];
      /** Shown when the marked entry has changed while the question was open. */
      readonly gone?: Notice;
    };
  };
  /**
   * Actions after which the entry stays marked, and can be modified or deleted again, though the form is empty.
   */
  readonly keepsMark?: readonly Action[];
}

/** A list of rules and the form below it. Each action changes the configuration whole or not at all. */
export class RuleEditor<Form extends object> implements OpenForm {
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);

  readonly rows = computed(() => this.rules.rows());
  private readonly typed: EntryForm<Form>;
  readonly form: Signal<Form>;
  /** The entry that modify and delete work on: the marked one. */
  readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  /** True while the form holds an entry of the list, not a new one. */
  private readonly isOpen = computed(() => this.typed.entry() !== undefined);
  private storedAt = -Infinity;

  /** `whenStored` is called after each change that went into the configuration. */
  constructor(
    private readonly rules: RuleSet<Form>,
    private readonly whenStored: () => void = () => undefined,
  ) {
    const { inner, choices } = rules;
    const first = () => rules.first?.() ?? rules.empty;
    this.typed = new EntryForm(first, { inner, choices });
    this.form = this.typed.fields;
  }

  change(part: Partial<Form>): void {
    this.typed.change(part);
  }

  /** Empties the form, for a new entry or because the list is another one. */
  reset(): void {
    this.selected.set(undefined);
    this.typed.open(this.rules.empty);
  }

  open(entry: number): void {
    this.selected.set(entry);
    this.typed.revertWithNotice();
    this.typed.openSilently(this.rules.read(entry, this.form()), entry);
  }

  isChanged(): boolean {
    return this.typed.isChanged();
  }

  revert(): void {
    this.typed.revert();
  }

  /** Stores the form for an outer button, which reports the success itself. */
  store(): boolean {
    return this.isOpen() ? this.modify(true) : this.add(true);
  }

  /** Adds the form as a new entry. Returns false when that is refused, after telling the user why. */
  add(isQuiet = false): boolean {
    if (this.refuses(this.rules.hindrance?.('add'))) return false;
    if (this.rules.inner?.store() === false) return false;
    const form = this.form();
    if (this.refuses(this.rules.fault(form))) return false;
    const { add } = this.rules.texts;
    if (!this.page.save((draft) => this.rules.add(draft, form), add.failed)) return false;
    this.typed.openSilently(this.rules.empty);
    this.finish('add', isQuiet ? undefined : add.done);
    return true;
  }

  modify(isQuiet = false): boolean {
    const { modify } = this.rules.texts;
    const entry = this.selected();
    const hindrance = this.rules.hindrance?.('modify');
    if (this.refuses(hindrance ?? (entry === undefined ? modify.noneSelected : undefined))) {
      return false;
    }
    if (entry === undefined || this.rules.inner?.store() === false) return false;
    const form = this.form();
    if (this.refuses(this.rules.fault(form, entry))) return false;
    if (!this.page.save((draft) => this.rules.modify(draft, form, entry), modify.failed)) {
      return false;
    }
    this.typed.openSilently(this.rules.empty);
    this.finish('modify', isQuiet ? undefined : modify.done);
    return true;
  }

  async delete(): Promise<void> {
    const texts = this.rules.texts.delete;
    if (this.refuses(this.rules.hindrance?.('delete'))) return;
    const entry = this.selected();
    if (entry === undefined) return this.isDone() ? undefined : this.say(texts.noneSelected);
    if (texts.question) {
      const [heading, text] = texts.question;
      if (!(await this.page.ask(heading, askedAbout(text, this.rows(), entry)))) return;
      if (this.selected() !== entry) return this.say(texts.gone);
    }
    if (!this.page.save((draft) => this.rules.delete(draft, entry), texts.failed)) return;
    // What was typed for a new entry stays in the form.
    if (this.isOpen()) {
      this.revert();
      this.typed.openSilently(this.rules.empty);
    }
    this.finish('delete', texts.done);
  }

  /**
   * Returns the buttons of this editor for `<app-rule-actions>`. The main one adds a new entry, or modifies an
   * opened one.
   */
  actions(add: string, modify: string, remove: string): Signal<RuleAction[]> {
    return computed(() => [
      { text: add, run: () => this.isDone() || this.add(), isMain: !this.isOpen() },
      { text: modify, run: () => this.isDone() || this.modify(), isMain: this.isOpen() },
      { text: remove, run: () => this.delete(), isDanger: true },
    ]);
  }

  /**
   * True right after an entry was stored: the second of two quick taps must not bring the message that the form
   * is empty or nothing is chosen.
   */
  private isDone(): boolean {
    return this.form() === this.rules.empty && performance.now() - this.storedAt < SECOND_TAP_MS;
  }

  private refuses(reason: Notice | undefined): boolean {
    this.say(reason);
    return reason !== undefined;
  }

  private finish(action: Action, done: Notice | undefined): void {
    if (!this.rules.keepsMark?.includes(action)) this.selected.set(undefined);
    this.storedAt = performance.now();
    this.whenStored();
    this.say(done);
  }

  private say(notice: Notice | undefined): void {
    if (notice === undefined) return;
    if (typeof notice === 'string') void this.message.toast(notice);
    else void this.message.mention(...notice);
  }
}
