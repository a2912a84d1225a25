/*
 * Edits an ordered list of curtains with one form that serves both adding and modifying. The list
 * is a two-way model and is replaced as a whole on each change, while the form belongs to the
 * parent and is handed in. Selection goes by object identity, so whatever replaces a curtain in
 * the list must also move the selection. The panel registers itself with the control modes, which
 * reach a pending entry through isChanged, store and revert.
 */
import { Component, computed, inject, input, model, signal } from '@angular/core';
import { EntryForm, OpenForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CurtainChoiceComponent } from '@core/ui/curtain-choice.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ConfigPage } from '../../config-page';
import { ControlModes } from '../control-modes';
import { curtainName } from './curtain-name';

/**
 * The panel itself needs nothing but the number; the other fields of a curtain are carried along
 * for the parent's content, fault and note.
 */
interface OrderedCurtain {
  /** The curtain's number; '' while none is chosen. */
  readonly i: string;
}

/** Curtains in the order in which they are moved. The fields of the one in the form are the content. */
@Component({
  selector: 'app-curtain-order',
  imports: [CurtainChoiceComponent, RuleActionsComponent, RuleListComponent],
  template: `
    <section class="card">
      <h2>幕布调节次序</h2>
      @if (rows().length > 0) {
        <app-rule-list [rows]="rows()" [selected]="selectedLine()" (opened)="open($event - 1)" />
      }
      <app-rule-actions [actions]="actions" />
    </section>
    @if (formAction(); as action) {
      <section class="card">
        <app-curtain-choice
          label="幕布:"
          placeholder="请选择"
          [names]="names()"
          [value]="form().fields().i"
          (chosen)="choose($event)"
        />
        <ng-content />
        <app-rule-actions [actions]="action === '添加' ? addActions : modifyActions" />
      </section>
    }
  `,
  styleUrl: './panels.scss',
  // What the panel adds takes the whole line.
  styles: '.card { grid-template-columns: minmax(0, 1fr); }',
})
export class CurtainOrderComponent<Curtain extends OrderedCurtain> implements OpenForm {
  private readonly message = inject(AlertToastPresenter);

  readonly curtains = model.required<readonly Curtain[]>();
  readonly form = input.required<EntryForm<Curtain>>();
  /** Why the curtain cannot be listed as it is in the form. */
  readonly fault = input.required<(curtain: Curtain) => string | undefined>();
  /** Behind the curtain's name in the list. */
  readonly note = input<(curtain: Curtain) => string>(() => '');

  protected readonly names = inject(ConfigPage).deviceNames;
  /** The curtain itself: with another list none is selected. */
  private readonly selected = signal<Curtain | undefined>(undefined);
  /**
   * Undefined hides the form. Otherwise it decides which buttons are shown and whether store
   * modifies the selected curtain or looks for a listed one first.
   */
  protected readonly formAction = signal<'添加' | '修改' | undefined>(undefined);

  /**
   * Counted from 1, with 0 for no selection: findIndex gives -1 for a curtain that is not in the
   * list.
   */
  protected readonly selectedLine = computed(
    () => this.curtains().findIndex((curtain) => curtain === this.selected()) + 1,
  );
  protected readonly rows = computed(() =>
    this.curtains().map((curtain, position) => ({
      entry: position + 1,
      columns: [curtainName(this.names(), curtain.i) + this.note()(curtain)],
    })),
  );

  protected readonly actions = [
    { text: '增加', run: () => this.startAdding() },
    { text: '修改', run: () => this.startModifying() },
    { text: '删除', run: () => this.delete(), isDanger: true },
  ];
  private readonly close = { text: '关闭', run: () => this.giveUp() };
  protected readonly addActions = [{ text: '添加', run: () => this.add() }, this.close];
  protected readonly modifyActions = [{ text: '修改', run: () => this.modify() }, this.close];

  constructor() {
    inject(ControlModes).forms.add(this);
  }

  isChanged(): boolean {
    // While the form is hidden, what its fields hold does not count as a change.
    return !!this.formAction() && this.form().isChanged();
  }

  /** A curtain that the form was opened with, or has just added, is listed already: it is changed there. */
  store(): boolean {
    // While adding, the number decides. If the form began with a listed '3' and still says '3',
    // that entry is modified; if it now says '4', the curtain is added.
    if (this.formAction() === '修改') return this.modify();
    const { i } = this.form().before();
    const listed = this.curtains().find((curtain) => curtain.i === i);
    return listed && i === this.form().fields().i ? this.modify(listed) : this.add();
  }

  revert(): void {
    this.formAction.set(undefined);
    this.form().revert();
  }

  private giveUp(): void {
    // The notice has to come first, while there are still changes to give up; revert then also
    // closes the form.
    this.form().revertWithNotice();
    this.revert();
  }

  protected choose(i: string): void {
    // Replaces the number alone, so the other values typed stay when another curtain is chosen.
    this.form().fields.update((curtain) => ({ ...curtain, i }));
  }

  /**
   * The position counts from 0, the template having taken 1 off the line. Opening fills the form
   * even while it is hidden, so adding can start from the selected curtain's values.
   */
  protected open(position: number): void {
    const curtain = this.curtains()[position]!;
    this.selected.set(curtain);
    this.form().open(curtain);
  }

  private startAdding(): void {
    // Edits meant for the selected curtain must not slip into a new one. Pressing the button again
    // while adding keeps what was typed.
    if (this.formAction() === '修改') this.form().revertWithNotice();
    this.formAction.set('添加');
  }

  private startModifying(): void {
    // With no selection the line is 0 and the index -1, which finds nothing and leads to the
    // message.
    const curtain = this.curtains()[this.selectedLine() - 1];
    if (!curtain) return void this.message.toast('请选择要修改得幕布记录');
    // Reopening would discard what is typed, so a second press leaves the form alone.
    if (this.formAction() !== '修改') this.form().open(curtain);
    this.formAction.set('修改');
  }

  private delete(): void {
    // Without a selection nothing equals undefined, so the list keeps all its curtains.
    this.curtains.update((curtains) => curtains.filter((curtain) => curtain !== this.selected()));
    // The curtain being modified is gone, so its form closes. A form for adding stays open.
    if (this.formAction() === '修改') this.revert();
  }

  private add(): boolean {
    if (this.isRefused()) return false;
    // A copy gives the entry an identity of its own, by which the selection finds it.
    const added = { ...this.form().fields() };
    if (this.curtains().some(({ i }) => i === added.i)) {
      void this.message.toast('已经添加了该幕布');
      return false;
    }
    this.curtains.update((curtains) => [...curtains, added]);
    this.selected.set(added);
    this.form().markSaved();
    return true;
  }

  /**
   * Works on the selected curtain unless store passes the listed one it found. The replacement
   * keeps its place, since the place is the order of moving.
   */
  private modify(before = this.selected()): boolean {
    if (this.isRefused()) return false;
    const changed = { ...this.form().fields() };
    this.curtains.update((curtains) => curtains.map((one) => (one === before ? changed : one)));
    // The changed curtain is a new object; with the old one still selected, the selected line
    // would fall to 0.
    this.selected.set(changed);
    this.form().markSaved();
    return true;
  }

  /**
   * Shows the reason itself, so callers just stop. The number is checked first, and the parent's
   * check therefore sees only curtains that have one.
   */
  private isRefused(): boolean {
    const curtain = this.form().fields();
    const fault = curtain.i === '' ? '请选择幕布' : this.fault()(curtain);
    if (fault !== undefined) void this.message.toast(fault);
    return fault !== undefined;
  }
}
