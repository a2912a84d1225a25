import { Injectable, computed, inject, linkedSignal } from '@angular/core';
import { OpenForms } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ConfigPage } from '../config-page';
import { RuleEditor } from '../rule-editor';
import { ConfigStore } from '../store/config-store';
import { addPeriod, periodBlock, readStarts, removePeriod, sortPeriods } from './periods';
import { POLICIES } from './policies';
import { temperatureRules } from './temperature-rules';

/** The periods of the day: which one is worked on, and the dialogs that add, copy, delete and move one. */
@Injectable()
export class PeriodEditor {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly policy = POLICIES[this.store.edition];

  /** The rules of the selected period. */
  readonly rules = new RuleEditor(
    temperatureRules(
      () => this.selected(),
      () => this.arrangement(),
    ),
  );

  /** What the period has beside its rules. Buttons of their own store them, and they end with the opening. */
  readonly settings = new OpenForms();

  private readonly starts = computed(() => readStarts(this.store));
  readonly rows = computed(() =>
    this.starts().map((start, i) => ({ entry: i + 1, columns: [start] })),
  );

  /** Another object each time periods come, go or move: what is not stored ends with it. */
  readonly arrangement = this.page.perDevice(() => ({}));
  /** The number of the period that is worked on. It stays while the overview is shown. */
  readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  readonly selectedStart = computed(() => this.starts()[(this.selected() ?? 0) - 1] ?? '');
  /** Another object each time a period is opened: what was typed for the one before ends with it. */
  readonly opening = this.page.perDevice(() => ({}));
  /** Whether that period is open; else all are shown. */
  readonly isOpen = this.page.perDevice(() => false);

  readonly isPanelOpen = this.page.perDevice(() => false);
  readonly dialog = this.page.perDevice<'add' | 'copy' | undefined>(() => undefined);
  /** "HH:mm:ss" for a new period or a copy. */
  readonly newTime = this.page.perDevice(() => this.policy.firstTime);

  readonly isMoveOpen = this.page.perDevice(() => false);
  readonly movedTime = linkedSignal(this.selectedStart);

  async open(period: number): Promise<void> {
    if (this.settings.areChanged() && !(await this.dropsSettings())) return;
    if (period !== this.selected()) this.rules.reset();
    this.selected.set(period);
    this.opening.set({});
    this.isOpen.set(true);
    this.isPanelOpen.set(false);
    this.movedTime.set(this.selectedStart());
  }

  async showAll(): Promise<void> {
    if (this.settings.areChanged() && !(await this.dropsSettings())) return;
    this.isOpen.set(false);
    this.isPanelOpen.set(true);
  }

  /** Whether the page may be left: what is typed in the settings would be lost. */
  async mayLeave(): Promise<boolean> {
    return !this.settings.areChanged() || (await this.dropsSettings());
  }

  async add(): Promise<void> {
    const start = this.newTime();
    await this.insert(start, `您确定要添加时间控制档:${start}`);
  }

  async copy(): Promise<void> {
    const copied = this.selected();
    if (copied === undefined) {
      void this.message.mention('错误', '请选择你要复制的时间');
      return;
    }
    const start = this.newTime();
    const question = `您确定要复制时间${this.selectedStart()}的温度配置到${start}吗？`;
    await this.insert(start, question, copied);
  }

  async delete(): Promise<void> {
    const period = this.selected();
    if (period === undefined) {
      void this.message.mention('错误', '请选择你要删除的时间');
      return;
    }
    const question = `您确定要删除时间:${this.selectedStart()}吗？删除之后会丢失该时间的所有温度配置`;
    if (!(await this.page.ask('请确定', question))) return;
    if (!this.page.save((draft) => removePeriod(draft, period))) return;
    this.rearranged(undefined);
    this.opening.set({});
    this.rules.reset();
  }

  /** Gives the selected period another start. */
  move(): void {
    const start = this.movedTime();
    const period = this.selected();
    if (period === undefined) {
      const text = '未检查到选择数据，请选择所有时间，并选择目标时间，重新输入新时间';
      void this.message.toast(text);
      return;
    }
    if (!isTime(start)) {
      void this.message.toast('目标时间格式必须为 HH:mm:ss');
      return;
    }
    if (this.starts().includes(start)) {
      void this.message.toast('您修改的目标时间重复，请重新确定');
      return;
    }
    let moved = period;
    const isSaved = this.page.save((draft) => {
      draft.set(`${periodBlock(period)}start`, start);
      if (this.policy.sortsPeriods) moved = sortPeriods(draft, period);
    });
    if (!isSaved) return;
    this.rearranged(moved);
    this.isMoveOpen.set(false);
    void this.message.toast('本地修改成功，请检查后注意提交');
  }

  private async dropsSettings(): Promise<boolean> {
    const question = '通风、空调或风机的设置已修改但没有保存，离开后会丢失。确定离开吗？';
    const isDropped = await this.page.ask('请确定', question);
    if (isDropped) this.settings.revert();
    return isDropped;
  }

  private async insert(start: string, question: string, copied?: number): Promise<void> {
    if (!isTime(start)) {
      void this.message.mention('错误', '时间格式必须为 HH:mm:ss');
      return;
    }
    if (!(await this.page.ask('请确定', question))) {
      this.dialog.set(undefined);
      return;
    }
    if (this.policy.closesOnRefusal) this.dialog.set(undefined);
    if (this.starts().includes(start)) {
      void this.message.mention('错误', '这个时间档已经存在配置');
      return;
    }
    let added = 0;
    if (!this.page.save((draft) => (added = addPeriod(draft, start, copied)))) return;
    const selected = this.selected();
    this.rearranged(selected !== undefined && selected >= added ? selected + 1 : selected);
    this.rules.reset();
    this.dialog.set(undefined);
  }

  private rearranged(selected: number | undefined): void {
    this.selected.set(selected);
    this.arrangement.set({});
  }
}

function isTime(text: string): boolean {
  return /^([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/.test(text);
}
