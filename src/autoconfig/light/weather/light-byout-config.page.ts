import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { toScaled } from '@core/numbers';
import { hasName, nameAt } from '@core/outputs/names';
import { CURTAINS } from '@core/outputs/outputs';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { Choice, ChoiceComponent } from '@core/ui/choice.component';
import { CurtainChoiceComponent } from '@core/ui/curtain-choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { SECOND_TAP_MS } from '@core/ui/stray-tap';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { ConfigNoticeComponent } from '../../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../../config-page';
import { Notice } from '../../rule-editor';
import { ConfigStore } from '../../store/config-store';
import { light_byout_config } from './light-byout-config.texts';
import { POLICIES } from './policies';
import {
  asStored,
  inStoredOrder,
  readWeatherLight,
  writeWeatherLight,
} from './stored-weather-light';
import {
  Mode,
  WeatherLight,
  WeatherRule,
  addSegment,
  currentSegment,
  curtainId,
  curtainOf,
  hasDarkness,
  isForSame,
  keepDelays,
  openSegment,
  putRule,
  removeSegment,
  shownRules,
  withMode,
  withRules,
} from './weather-light';

const SPARE = '备用';
const BRIEF_MS = 2000;
const EMPTY_RULE: WeatherRule = { lux: '', netid: '', percent: '' };
const POSITIONS: readonly Choice[] = Array.from({ length: 11 }, (_, tenths) => ({
  value: String(tenths),
  text: `${tenths * 10}%`,
}));

/** How the curtains follow the light that the weather station measures. */
@Component({
  selector: 'app-light-byout-config',
  imports: [
    IonContent,
    IonFooter,
    ChoiceComponent,
    ConfigNoticeComponent,
    CurtainChoiceComponent,
    InputFieldComponent,
    NamingNoticeComponent,
    PageHeaderComponent,
    RuleActionsComponent,
    RuleListComponent,
    TimeFieldComponent,
  ],
  providers: [CONFIG_PAGE],
  templateUrl: './light-byout-config.page.html',
  styleUrl: '../../../core/ui/cards.scss',
})
export class LightByoutConfigPage {
  protected readonly page = inject(ConfigPage);
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);

  protected readonly policy = POLICIES[this.store.edition];
  protected readonly uis = textsOf(light_byout_config);
  protected readonly none = textsOf(common).none;
  protected readonly modes: Choice<Mode>[] = [
    { value: '0', text: '直接控制' },
    { value: '1', text: '分时间控制' },
  ];
  protected readonly positions = POSITIONS;
  protected readonly curtainId = curtainId;

  protected readonly light = this.page.perDevice(() => readWeatherLight(this.store, this.policy));
  /** Start of the segment that is added next. */
  protected readonly nextStart = this.page.perDevice<string>(() => this.policy.emptyTime);
  /** One of the rules shown, or one that is added next. */
  private readonly typed = new EntryForm(() => EMPTY_RULE, { choices: ['netid', 'percent'] });
  protected readonly form = this.typed.fields;
  private readonly chosen = this.page.perDevice<WeatherRule | undefined>(() => undefined);

  protected readonly curtains = computed(() => {
    const names = this.page.deviceNames();
    return CURTAINS.filter(
      ({ nameIndex }) => hasName(names, nameIndex) && names[nameIndex] !== SPARE,
    );
  });
  protected readonly segments = computed(() =>
    this.light().segments.values.map(({ start_time }, entry) => ({ entry, columns: [start_time] })),
  );
  private readonly rules = computed(() => shownRules(this.light()).values);
  protected readonly rows = computed(() =>
    this.rules().map(({ lux, netid, percent }, entry) => ({
      entry,
      columns: [lux, this.nameOf(netid), `${toScaled(percent, 10) ?? ''}%`],
    })),
  );
  protected readonly chosenRow = computed(() => {
    const chosen = this.chosen();
    return chosen && this.rules().indexOf(chosen);
  });

  protected readonly segmentActions = [
    { text: '添加', run: () => this.addTime() },
    { text: '删除', run: () => this.delTime(), isDanger: true },
  ];
  protected readonly ruleActions = [
    { text: this.uis.add, run: () => this.isDone() || this.addRule() },
    { text: this.uis.delete, run: () => this.deleteRule(), isDanger: true },
  ];
  protected readonly delayActions = [{ text: '保存', run: () => this.saveDelays() }];
  protected readonly submitting = [{ text: this.uis.submit, run: () => this.submit() }];

  private doneAt = -Infinity;

  protected change(part: Partial<WeatherLight>): void {
    this.light.update((light) => ({ ...light, ...part }));
  }

  protected type(part: Partial<WeatherRule>): void {
    this.typed.change(part);
  }

  protected chooseMode(mode: Mode): void {
    if (mode !== this.light().time_control) this.openRule();
    this.light.update((light) => withMode(light, mode));
  }

  protected openTime(position: number): void {
    if (position !== this.light().current) this.openRule();
    this.light.update((light) => openSegment(light, position));
    this.nextStart.set(currentSegment(this.light())?.start_time ?? '');
  }

  private addTime(): void {
    const start = this.nextStart();
    const isThere = this.light().segments.values.some(({ start_time }) => start_time === start);
    const fault = this.policy.segmentFault(start) ?? (isThere ? '时间重复' : undefined);
    if (fault !== undefined) return this.say(fault);
    this.light.update((light) => addSegment(light, start));
  }

  private delTime(): void {
    if (!currentSegment(this.light())) return;
    this.openRule();
    this.light.update(removeSegment);
    if (this.policy.clearsStart) this.nextStart.set('');
  }

  private saveDelays(): void {
    if (!currentSegment(this.light())) return;
    const fault = this.policy.delayFault(this.light());
    if (fault !== undefined) return this.say(fault);
    this.light.update(keepDelays);
    this.confirm('已经保存');
  }

  /** None where other rules are to be shown: what was typed belongs to those before. */
  protected openRule(position?: number): void {
    const rule = position === undefined ? undefined : this.rules()[position];
    this.chosen.set(rule);
    this.typed.open(rule ?? EMPTY_RULE);
  }

  /** The second of two quick taps must not be told that the form is empty or nothing is chosen. */
  private isDone(): boolean {
    return this.form() === EMPTY_RULE && performance.now() - this.doneAt < SECOND_TAP_MS;
  }

  private addRule(): void {
    if (this.storeRule()) this.confirm('添加成功！');
  }

  /** False when the rule in the form cannot be one of those shown, which has been said. */
  private storeRule(): boolean {
    const light = this.light();
    const fault: Notice | undefined =
      light.time_control === '1' && !currentSegment(light)
        ? ['配置不完整', '请先选择一个光照控制时间段']
        : this.policy.ruleFault(this.form(), this.curtains());
    if (fault !== undefined) {
      this.say(fault);
      return false;
    }
    const rule = { ...this.form(), lux: toScaled(this.form().lux, 1)! };
    const replaced = this.rules().find((other) => isForSame(rule, other));
    const changed = withRules(light, putRule(shownRules(light), rule));
    if (replaced) {
      this.light.set(changed);
      if (replaced === this.chosen()) this.chosen.set(rule);
      this.typed.settle();
    } else {
      this.light.set(keepDelays(changed));
      this.clearForm();
    }
    return true;
  }

  private deleteRule(): void {
    const row = this.chosenRow() ?? -1;
    if (this.rules().length === 0) return;
    if (row < 0) return this.isDone() ? undefined : this.say(['', '请选中要删除的数据！']);
    this.light.update((light) => withRules(light, shownRules(light).remove(row)));
    this.chosen.set(undefined);
    this.clearForm();
    void this.message.toast('删除成功！');
  }

  private clearForm(): void {
    this.typed.fill(EMPTY_RULE);
    this.doneAt = performance.now();
  }

  private submit(): void {
    if (this.typed.isChanged() && !this.storeRule()) return;
    // Else the screen would show other delays than were stored.
    const shown = keepDelays(this.light());
    const fault = this.policy.fault(shown);
    if (fault !== undefined) return this.say(fault);
    const light = inStoredOrder(shown, this.policy);
    if (!this.page.save((draft) => writeWeatherLight(draft, light, this.policy))) return;
    this.light.set(asStored(light));
    this.say(this.policy.stored(light));
  }

  private nameOf(id: string): string {
    const curtain = curtainOf(id);
    return curtain ? nameAt(this.page.deviceNames(), curtain.nameIndex) : '';
  }

  /** In one toast with what is still missing: a second one would cover it. */
  private confirm(done: string): void {
    const isComplete = hasDarkness(shownRules(this.light()));
    void this.message.toast(isComplete ? done : `${done}\n请注意设置0lux`);
  }

  private say(notice: Notice): void {
    if (typeof notice === 'string') void this.message.toastWithSeconds(notice, BRIEF_MS);
    else void this.message.mention(...notice);
  }
}
