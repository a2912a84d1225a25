/*
 * Keeps the ordered list of ventilation curtains and opens one of them for editing. Everything
 * hangs on `candidate`, the chosen curtain number: `place` is derived from it, and the open editor
 * and the marked row follow from `place`. Adding, changing and deleting each put a new list into
 * `curtains`.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CurtainChoiceComponent } from '@core/ui/curtain-choice.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, askedAbout } from '@core/ui/rule-list.component';
import { ConfigPage } from '../../config-page';
import { curtainName } from './curtain-name';
import { perOpening } from './per-opening';
import { VentilationCurtainConfig } from './ventilation';
import { ParameterTab, VentilationCurtainComponent } from './ventilation-curtain.component';

/** The curtains that hold a temperature or a humidity, in the order in which they are moved. */
@Component({
  selector: 'app-ventilation-curtains',
  imports: [
    CurtainChoiceComponent,
    RuleActionsComponent,
    RuleListComponent,
    VentilationCurtainComponent,
  ],
  template: `
    <section class="card">
      <app-curtain-choice
        label="幕布:"
        placeholder="请选择"
        [names]="names()"
        [value]="candidate()"
        (chosen)="candidate.set($event)"
      />
      <h2>幕布调节次序</h2>
      @if (curtains().length > 0) {
        <app-rule-list [rows]="rows()" [selected]="place()" (opened)="open($event)" />
      } @else {
        <p>暂无幕布</p>
      }
      <app-rule-actions [actions]="actions" />
    </section>
    @if (curtains()[place() - 1]; as curtain) {
      <app-ventilation-curtain [curtain]="curtain" (curtainChange)="change($event)" [(tab)]="tab" />
    }
  `,
  styleUrl: './panels.scss',
})
export class VentilationCurtainsComponent<Curtain extends VentilationCurtainConfig> {
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);

  readonly curtains = model.required<readonly Curtain[]>();
  /** A new one for the curtain with that number. */
  readonly create = input.required<(curtainId: string) => Curtain>();

  protected readonly names = this.page.deviceNames;
  /** The curtain that is chosen; one that is in the list is thereby open. */
  protected readonly candidate = perOpening(() => '');
  /**
   * Shared by all curtains of the list, so switching between them keeps the tab; opening a period
   * returns it to the windward face.
   */
  protected readonly tab = perOpening<ParameterTab>(() => 'windward');
  /**
   * Counts from 1, and 0 means not in the list, as `findIndex` then gives -1. Index `place() - 1`
   * is then -1 and yields undefined, which closes the editor.
   */
  protected readonly place = computed(
    () => this.curtains().findIndex(({ curtainId }) => curtainId === this.candidate()) + 1,
  );
  protected readonly rows = computed(() =>
    this.curtains().map(({ curtainId }, i) => ({
      entry: i + 1,
      columns: [curtainName(this.names(), curtainId)],
    })),
  );

  protected readonly actions = [
    { text: '增加', run: () => this.add() },
    { text: '删除', run: () => void this.delete(), isDanger: true },
  ];

  /**
   * Sets only the choice; `place` and the editor follow.
   */
  protected open(place: number): void {
    this.candidate.set(this.curtains()[place - 1]!.curtainId);
  }

  protected change(changed: Curtain): void {
    const edited = this.curtains()[this.place() - 1];
    // Finds the curtain by identity, so the order stays and the other curtains remain the same
    // objects.
    this.curtains.update((all) => all.map((one) => (one === edited ? changed : one)));
  }

  private add(): void {
    const curtain = this.candidate();
    // A curtain may be listed only once, because `place` finds just the first with its number.
    const fault = curtain === '' ? '请选择幕布' : this.place() > 0 ? '已经添加了该幕布' : undefined;
    // The choice stays, so the new curtain, last in the order, is open at once.
    if (fault === undefined) this.curtains.update((all) => [...all, this.create()(curtain)]);
    else void this.message.toast(fault);
  }

  private async delete(): Promise<void> {
    // Taken before the question, so that the answer applies to the curtain that was asked about,
    // even if places shift while it is open.
    const curtain = this.curtains()[this.place() - 1];
    if (!curtain) {
      void this.message.toast('请选择要删除的幕布');
      return;
    }
    const question = askedAbout('您确定要删除该幕布吗？', this.rows(), this.place());
    if (!(await this.page.ask('请确定', question))) return;
    this.curtains.update((all) => all.filter((one) => one !== curtain));
    // Otherwise the deleted curtain would remain chosen, and adding would put it straight back.
    this.candidate.set('');
  }
}
