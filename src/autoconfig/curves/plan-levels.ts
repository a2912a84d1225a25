import { WritableSignal, computed, inject } from '@angular/core';
import { EMPTY_SWITCH_CODE, readSwitchCode } from '@core/outputs/device-switch-code';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ConfigPage } from '../config-page';
import { hot_cool_config } from './hot-cool-config.texts';
import { HotCoolPlan } from './hot-cool-plan';

/** Edits a plan's switch codes one at a time: that of a level, or the one against humid air. */
export class PlanLevels {
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(hot_cool_config);

  /** What the panel edits; without one it is closed. */
  readonly mode = this.page.perDevice<'level' | 'humidity' | undefined>(() => undefined);
  readonly title = this.page.perDevice(() => '');
  /** It lasts from one edit to the next: levels mostly differ in little. */
  readonly code = this.page.perDevice(() => EMPTY_SWITCH_CODE);
  /** What the panel began with, or has last given to the plan. */
  private readonly before = this.page.perDevice(() => EMPTY_SWITCH_CODE);
  /** It was opened for a level of the list, not to add one. */
  private readonly isOpened = this.page.perDevice(() => false);
  /** Positions in the list. The level last opened stays the one to change when another is added. */
  readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  readonly highlighted = this.page.perDevice<number | undefined>(() => undefined);

  readonly rows = computed(() =>
    this.plan().levels.values.map((code, entry) => ({ entry, columns: [String(entry), code] })),
  );

  constructor(private readonly plan: WritableSignal<HotCoolPlan>) {}

  begin(mode: 'level' | 'humidity'): void {
    this.mode.set(mode);
    this.settle(false);
    this.title.set(mode === 'level' ? this.uis.addLevel : this.uis.addHumidity);
  }

  open(level: number): void {
    const code = this.plan().levels.values[level] ?? '';
    this.select(level);
    this.code.set(readSwitchCode(code));
    this.settle(true);
    this.title.set(`${this.uis.editLevel}[${code}]`);
    this.mode.set('level');
  }

  close(mode: 'level' | 'humidity'): void {
    if (this.mode() === mode) this.mode.set(undefined);
  }

  /** For the plan's own button: what the open panel shows is part of the plan. */
  store(): void {
    if (!this.mode() || this.code() === this.before()) return;
    if (this.isOpened()) this.replace();
    else this.append();
  }

  add(): void {
    this.append();
    void this.message.toast(this.uis.added);
  }

  update(): void {
    if (this.replace()) void this.message.toast(this.uis.updated);
  }

  delete(): void {
    const level = this.chosen();
    if (level === undefined) return;
    this.change({ levels: this.plan().levels.remove(level) });
    this.select(undefined);
    this.settle(false);
    void this.message.toast(this.uis.deleted);
  }

  move(by: 1 | -1): void {
    const level = this.chosen();
    if (level === undefined) return;
    const place = level + by;
    if (this.plan().levels.values[place] === undefined) {
      return void this.message.toast(by < 0 ? this.uis.atTop : this.uis.atBottom);
    }
    this.change({ levels: this.plan().levels.move(level, by) });
    this.select(place);
  }

  private append(): void {
    if (this.mode() === 'humidity') {
      this.change({ humi_code: this.code() });
    } else {
      this.change({ levels: this.plan().levels.add(this.code()) });
      this.highlighted.set(undefined);
    }
    this.settle(false);
  }

  private replace(): boolean {
    if (this.mode() === 'humidity') {
      this.change({ humi_code: this.code() });
    } else {
      const level = this.chosen();
      if (level === undefined) return false;
      this.change({ levels: this.plan().levels.replace(level, this.code()) });
    }
    this.settle(this.isOpened());
    return true;
  }

  private settle(isOpened: boolean): void {
    this.before.set(this.code());
    this.isOpened.set(isOpened);
  }

  private chosen(): number | undefined {
    const level = this.selected();
    if (level === undefined) void this.message.toast(this.uis.noneSelected);
    return level;
  }

  private select(level: number | undefined): void {
    this.selected.set(level);
    this.highlighted.set(level);
  }

  private change(part: Partial<HotCoolPlan>): void {
    this.plan.update((plan) => ({ ...plan, ...part }));
  }
}
