import { Component, computed, inject, input, model, signal } from '@angular/core';
import { OpenForm, isUntouched } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CurtainChoiceComponent } from '@core/ui/curtain-choice.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ConfigPage } from '../../config-page';
import { ControlModes } from '../control-modes';
import { curtainName } from './curtain-name';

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
          [value]="form().i"
          (chosen)="form.set({ ...form(), i: $event })"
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
  readonly form = model.required<Curtain>();
  /** Why the curtain cannot be listed as it is in the form. */
  readonly fault = input.required<(curtain: Curtain) => string | undefined>();
  /** Behind the curtain's name in the list. */
  readonly note = input<(curtain: Curtain) => string>(() => '');

  protected readonly names = inject(ConfigPage).deviceNames;
  /** The curtain itself: with another list none is selected. */
  private readonly selected = signal<Curtain | undefined>(undefined);
  /** What the form held when it was opened or last stored. */
  private readonly before = signal<Curtain | undefined>(undefined);
  protected readonly formAction = signal<'添加' | '修改' | undefined>(undefined);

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
    { text: '增加', run: () => this.openForm('添加') },
    { text: '修改', run: () => this.startModifying() },
    { text: '删除', run: () => this.delete(), isDanger: true },
  ];
  private readonly close = { text: '关闭', run: () => this.formAction.set(undefined) };
  protected readonly addActions = [{ text: '添加', run: () => this.add() }, this.close];
  protected readonly modifyActions = [{ text: '修改', run: () => this.modify() }, this.close];

  constructor() {
    inject(ControlModes).forms.add(this);
  }

  isChanged(): boolean {
    const before = this.before();
    return !!this.formAction() && !!before && !isUntouched(this.form(), before);
  }

  store(): boolean {
    return this.formAction() === '修改' ? this.modify() : this.add();
  }

  protected open(position: number): void {
    // The form turns to another curtain: this one keeps what was typed for it.
    if (this.formAction() === '修改' && this.isChanged() && !this.modify()) return;
    const curtain = this.curtains()[position]!;
    this.selected.set(curtain);
    this.form.set(curtain);
    this.before.set(curtain);
  }

  private openForm(action: '添加' | '修改'): void {
    this.formAction.set(action);
    this.before.set(this.form());
  }

  private startModifying(): void {
    if (this.selectedLine() > 0) this.openForm('修改');
    else void this.message.toast('请选择要修改得幕布记录');
  }

  private delete(): void {
    this.curtains.update((curtains) => curtains.filter((curtain) => curtain !== this.selected()));
  }

  private add(): boolean {
    if (this.isRefused()) return false;
    const added = { ...this.form() };
    if (this.curtains().some(({ i }) => i === added.i)) {
      void this.message.toast('已经添加了该幕布');
      return false;
    }
    this.curtains.update((curtains) => [...curtains, added]);
    this.before.set(this.form());
    return true;
  }

  private modify(): boolean {
    if (this.isRefused()) return false;
    const before = this.selected();
    if (this.selectedLine() === 0) {
      void this.message.toast('请选择需要修改的幕布');
      return false;
    }
    const changed = { ...this.form() };
    this.curtains.update((curtains) => curtains.map((one) => (one === before ? changed : one)));
    this.selected.set(changed);
    this.before.set(this.form());
    return true;
  }

  private isRefused(): boolean {
    const fault = this.form().i === '' ? '请选择幕布' : this.fault()(this.form());
    if (fault !== undefined) void this.message.toast(fault);
    return fault !== undefined;
  }
}
