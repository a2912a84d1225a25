/*
 * Lists the constraints of one kind and adds, modifies or deletes them through a form. Opening an
 * entry selects it and fills the form; modify and delete then work on that selection, while add
 * appends behind the last entry. Changes go through the page's `save`, and form and selection are
 * touched only after it has succeeded. What differs between the two lists comes from `kind`, what
 * differs between the editions from `policy`.
 */
import { computed, inject } from '@angular/core';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ConfigPage } from '../config-page';
import { RuleRow } from '../rule-list.component';
import { Block, ConfigDraft, ConfigStore } from '../store/config-store';
import { ConstraintEdit, ConstraintKind } from './constraint-kind';
import { POLICIES } from './policies';

/** One list of constraints with the form below it. The list is read from the store and never differs from it. */
export class ConstraintEditor<Edit extends ConstraintEdit> {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly policy = POLICIES[this.store.edition];

  readonly rows = computed<readonly RuleRow[]>(() =>
    Array.from({ length: this.store.count(this.kind.list) }, (_, i) => i + 1).flatMap((entry) => {
      // An entry without columns gets no row, but those behind it keep their numbers. Use `entry`,
      // not the position of the row, to reach the store.
      const columns = this.kind.columns(this.store, this.blockOf(entry));
      return columns ? [{ entry, columns }] : [];
    }),
  );

  /** The entry that modify and delete work on. */
  private readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  /** The selected entry until a modify empties the form: then it loses its mark and stays selected. */
  readonly highlighted = this.page.perDevice<number | undefined>(() => undefined);

  /** Begins with the outputs of the last constraint. */
  readonly edit = this.page.perDevice<Edit>(() => {
    // This is the last entry with a row, so one at the end that the app does not know is passed
    // over.
    const last = this.rows().at(-1);
    const { empty } = this.kind;
    if (!last) return empty;
    return { ...empty, code: this.kind.read(this.store, this.blockOf(last.entry), empty).code };
  });

  constructor(private readonly kind: ConstraintKind<Edit>) {}

  change(part: Partial<Edit>): void {
    this.edit.update((edit) => ({ ...edit, ...part }));
  }

  reset(): void {
    this.select(undefined);
    this.edit.set(this.kind.empty);
  }

  open(entry: number): void {
    this.select(entry);
    // The current form goes in as the fallback: a field that the entry does not set keeps what the
    // form held before.
    this.edit.update((edit) => this.kind.read(this.store, this.blockOf(entry), edit));
  }

  add(): void {
    const entry = this.store.count(this.kind.list) + 1;
    if (this.isRefused(entry)) return;
    // Size and contents are written in one change, so a failure cannot leave a size that counts an
    // unwritten entry. With 2 entries stored, the size becomes 3 and the block ends in "3.".
    const isSaved = this.page.save((draft) => {
      draft.set(`${this.kind.list}size`, entry);
      this.kind.write(draft, this.blockOf(entry), this.edit());
    });
    if (isSaved) this.finish('添加成功');
  }

  modify(): void {
    const entry = this.selected();
    if (entry === undefined) {
      void this.message.mention('错误', this.kind.texts.noneToModify);
      return;
    }
    if (this.isRefused(entry)) return;
    const isSaved = this.page.save((draft) =>
      this.kind.write(draft, this.blockOf(entry), this.edit()),
    );
    if (!isSaved) return;
    this.highlighted.set(undefined);
    this.finish('修改成功');
  }

  async delete(): Promise<void> {
    if (this.selected() === undefined) {
      void this.message.mention('错误', '请选择你要删除的约束');
      return;
    }
    if (!(await this.message.OkCancel('请确定', '您确定要删除该约束:'))) return;
    // A second question may have stood behind the first.
    const entry = this.selected();
    if (entry === undefined) {
      void this.message.mention('错误', this.kind.texts.notFound);
      return;
    }
    if (!this.page.save((draft) => this.remove(draft, entry))) return;
    this.select(undefined);
    this.finish(this.policy.deleted);
  }

  private remove(draft: ConfigDraft, removed: number): void {
    const { list } = this.kind;
    draft.removeItem(list, removed);
    if (this.policy.movesWholeEntries) return;
    // Entries from the removed position on have moved up, and keys that their condition does not
    // use are cleared from them. After deleting entry 2 of 4, these are entries 2 and 3. Where
    // `keysOf` gives undefined, the entry is left as it is.
    for (let entry = removed; entry <= draft.count(list); entry++) {
      const block = this.blockOf(entry);
      const used = this.kind.keysOf(draft, block)?.map((key) => block + key);
      for (const key of draft.keys(block)) if (used && !used.includes(key)) draft.remove(key);
    }
  }

  /**
   * Tells the user the first obstacle and returns true if there is one. The rules of the kind come
   * first, then the number of entries, then the form of the codes; the interlock is asked last, so
   * it sees an edit that has passed the others.
   */
  private isRefused(entry: number): boolean {
    const edit = this.edit();
    const { texts } = this.kind;
    const fault =
      this.kind.fault(edit, this.policy) ??
      (entry > this.policy.mostEntries ? texts.tooMany : undefined) ??
      (this.policy.checksCodes && !this.kind.codes(edit).every(isWellFormed)
        ? texts.wrongCode
        : undefined);
    if (fault !== undefined) {
      void this.message.toast(fault);
      return true;
    }
    const interlock = this.kind.interlock?.(edit);
    if (interlock !== undefined) void this.message.mention('错误', interlock);
    return interlock !== undefined;
  }

  /**
   * A policy may have no text for a deletion; the form is then emptied without a toast.
   */
  private finish(text: string | undefined): void {
    this.edit.set(this.kind.empty);
    if (text !== undefined) void this.message.toast(text);
  }

  private select(entry: number | undefined): void {
    this.selected.set(entry);
    this.highlighted.set(entry);
  }

  private blockOf(entry: number): Block {
    return `${this.kind.list}${entry}.`;
  }
}

function isWellFormed(code: string): boolean {
  return /^[0-9A-Z]{32}$/.test(code);
}
