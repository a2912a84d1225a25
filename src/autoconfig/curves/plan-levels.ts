import { WritableSignal, computed, inject } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { EntryForm, OpenForm } from '@core/open-forms';
import {
  DeviceSwitchCode,
  EMPTY_SWITCH_CODE,
  readSwitchCode,
} from '@core/outputs/device-switch-code';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ConfigPage } from '../config-page';
import { hot_cool_config } from './hot-cool-config.texts';
import { HotCoolPlan } from './hot-cool-plan';

type Mode = 'level' | 'humidity';

/** Edits a plan's switch codes one at a time: that of a level, or the one against humid air. */
export class PlanLevels implements OpenForm {
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(hot_cool_config);

  /** What the panel edits; without one it is closed. */
  readonly mode = this.page.perDevice<Mode | undefined>(() => undefined);
  /** It lasts from one edit to the next: levels mostly differ in little. */
  private readonly typed = new EntryForm(() => ({ code: EMPTY_SWITCH_CODE }));
  readonly code = computed(() => this.typed.fields().code);
  /** The marked level, by its position. It stays the one to change when another is added. */
  readonly selected = this.page.perDevice<number | undefined>(() => undefined);

  readonly title = computed(() => {
    if (this.mode() === 'humidity') return this.uis.addHumidity;
    const level = this.typed.entry();
    if (level === undefined) return this.uis.addLevel;
    return `${this.uis.editLevel}[${this.plan().levels.values[level]}]`;
  });
  readonly rows = computed(() =>
    this.plan().levels.values.map((code, entry) => ({ entry, columns: [String(entry), code] })),
  );

  constructor(private readonly plan: WritableSignal<HotCoolPlan>) {}

  change(code: DeviceSwitchCode): void {
    this.typed.change({ code });
  }

  begin(mode: Mode): void {
    // A second tap is no other edit.
    if (this.mode() === mode && this.typed.entry() === undefined) return;
    this.typed.revertWithNotice();
    this.typed.openSilently(this.typed.fields());
    this.mode.set(mode);
  }

  open(level: number): void {
    this.selected.set(level);
    this.typed.open({ code: readSwitchCode(this.plan().levels.values[level]) }, level);
    this.mode.set('level');
  }

  close(mode: Mode): void {
    if (this.mode() !== mode) return;
    this.typed.revertWithNotice();
    this.mode.set(undefined);
  }

  isChanged(): boolean {
    return this.typed.isChanged();
  }

  /** For the plan's own button: what the open panel shows is part of the plan. */
  store(): boolean {
    const level = this.typed.entry();
    if (level === undefined) this.append();
    else this.replace(level);
    return true;
  }

  revert(): void {
    this.typed.revert();
  }

  add(): void {
    this.append();
    void this.message.toast(this.uis.added);
  }

  update(): void {
    if (this.mode() === 'humidity') this.append();
    else {
      const level = this.chosen();
      if (level === undefined) return;
      this.replace(level);
    }
    void this.message.toast(this.uis.updated);
  }

  delete(): void {
    const level = this.chosen();
    if (level === undefined) return;
    this.edit({ levels: this.plan().levels.remove(level) });
    this.selected.set(undefined);
    // What is typed for a new level stays.
    if (this.typed.entry() === level) this.typed.openSilently(this.typed.fields());
    void this.message.toast(this.uis.deleted);
  }

  move(by: 1 | -1): void {
    const level = this.chosen();
    if (level === undefined) return;
    const place = level + by;
    if (this.plan().levels.values[place] === undefined) {
      return void this.message.toast(by < 0 ? this.uis.atTop : this.uis.atBottom);
    }
    this.edit({ levels: this.plan().levels.move(level, by) });
    this.selected.set(place);
    if (this.typed.entry() === level) this.typed.entry.set(place);
  }

  /** There is one code against humid air: it takes the place of the one before. */
  private append(): void {
    const code = this.code();
    if (this.mode() === 'humidity') this.edit({ humi_code: code });
    else this.edit({ levels: this.plan().levels.add(code) });
    this.typed.openSilently({ code });
  }

  private replace(level: number): void {
    const code = this.code();
    this.edit({ levels: this.plan().levels.replace(level, code) });
    this.typed.openSilently({ code }, level);
  }

  private chosen(): number | undefined {
    const level = this.selected();
    if (level === undefined) void this.message.toast(this.uis.noneSelected);
    return level;
  }

  private edit(part: Partial<HotCoolPlan>): void {
    this.plan.update((plan) => ({ ...plan, ...part }));
  }
}
