/*
 * Edits how curtains follow the light measured by the weather station, either directly or in
 * segments of the day with rules of their own. The whole configuration is one value that the
 * functions for segments, rules and delays replace step by step; the store sees it only on submit.
 * Forms are nested: the page's entry holds the form of the segment's start, which in turn holds
 * the form of a rule. Turning to other rules therefore drops what was typed for the previous ones.
 * A submit first takes in open input, then checks, orders, saves and shows what was stored.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { toScaled } from '@core/numbers';
import { nameAt } from '@core/outputs/names';
import { CURTAINS } from '@core/outputs/outputs';
import { EntryForm, OpenForms } from '@core/open-forms';
import { Choice, ChoiceComponent } from '@core/ui/choice.component';
import { CurtainChoiceComponent } from '@core/ui/curtain-choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { ConfigNoticeComponent } from '../../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../../config-page';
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
  addSegment,
  contentOf,
  currentSegment,
  curtainId,
  curtainOf,
  keepDelays,
  openSegment,
  removeSegment,
  startSegmentAt,
  withMode,
} from './weather-light';
import { WeatherRuleForm } from './weather-rule-form';

const SPARE = '备用';
/**
 * Eleven steps from 0 to 10 in tenths, so the value 5 reads 50%.
 */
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

  protected readonly policy = POLICIES[this.store.edition];
  protected readonly uis = textsOf(light_byout_config);
  protected readonly none = textsOf(common).none;
  protected readonly modes: Choice<Mode>[] = [
    { value: '0', text: '直接控制' },
    { value: '1', text: '分时间控制' },
  ];
  protected readonly positions = POSITIONS;
  protected readonly curtainId = curtainId;

  private readonly forms = new OpenForms();
  /**
   * The nested forms are handed in here, so that open input in a segment or rule belongs to this
   * entry as well.
   */
  private readonly edited = new EntryForm(() => readWeatherLight(this.store, this.policy), {
    stored: contentOf,
    inner: this.forms,
  });
  protected readonly light = this.edited.fields;

  protected readonly curtains = computed(() => {
    const names = this.page.deviceNames();
    // Curtains whose device name marks them as spare are not offered. Being computed, the list
    // follows a change of names.
    return CURTAINS.filter(({ nameIndex }) => names[nameIndex] !== SPARE);
  });
  protected readonly rule = new WeatherRuleForm(this.light, this.policy, this.curtains);
  private readonly withinSegment = new OpenForms();
  /** The start of the chosen segment, or of one that is added next. */
  protected readonly segment = new EntryForm<{ start: string }>(
    () => ({ start: this.policy.emptyTime }),
    { choices: ['start'], inner: this.withinSegment },
  );

  /**
   * Entries here are positions from 0, the same that `openTime` compares with `current`.
   */
  protected readonly segments = computed(() =>
    this.light().segments.values.map(({ start_time }, entry) => ({ entry, columns: [start_time] })),
  );
  /**
   * The percentage is held in tenths: 5 is shown as 50%. One that cannot be read leaves a bare
   * percent sign.
   */
  protected readonly rows = computed(() =>
    this.rule.rules().map(({ lux, netid, percent }, entry) => ({
      entry,
      columns: [lux, this.nameOf(netid), `${toScaled(percent, 10) ?? ''}%`],
    })),
  );
  protected readonly segmentActions = [
    { text: '添加', run: () => this.addTime() },
    { text: '删除', run: () => this.delTime(), isDanger: true },
  ];
  protected readonly ruleActions = [
    { text: this.uis.add, run: () => this.rule.add() },
    { text: this.uis.delete, run: () => this.rule.delete(), isDanger: true },
  ];
  protected readonly delayActions = [{ text: '保存', run: () => this.saveDelays() }];
  protected readonly submitting = [{ text: this.uis.submit, run: () => this.submit() }];

  constructor() {
    // The rule form belongs to the segment on screen, so it is nested there and not directly in
    // the page's forms.
    this.withinSegment.add(this.rule);
    // A typed start moves the chosen segment before the rule inside is stored. If the start is
    // refused, the `&&` stops there and the submit with it. An untyped start is skipped, as it
    // would be refused as a duplicate of itself.
    this.forms.addFields(
      this.segment,
      () => (!this.segment.isTyped() || this.moveSegment()) && this.withinSegment.store(),
    );
  }

  protected change(part: Partial<WeatherLight>): void {
    this.edited.change(part);
  }

  protected chooseMode(mode: Mode): void {
    // Choosing the mode that is already on must do nothing, or what is typed would be dropped for
    // no reason.
    if (mode !== this.light().time_control) this.turnTo(withMode(this.light(), mode));
  }

  protected openTime(position: number): void {
    const opened = openSegment(this.light(), position);
    // Another segment brings other rules and needs the full turn; the same one keeps the rule form
    // as it is.
    if (position !== this.light().current) return this.turnTo(opened);
    this.light.set(opened);
    // Its own start comes back: another one that stood there would move it when all is submitted.
    this.segment.fields.set(this.segment.before());
  }

  /** Where other rules are shown: what was typed belongs to those before. */
  private turnTo(light: WeatherLight): void {
    // The order matters: typed input is dropped while the old segment is still shown, then the
    // light changes, then the start and the rule form are filled from the new state.
    this.segment.revertWithNotice();
    this.light.set(light);
    this.showStart(this.segment.fields().start);
    this.rule.open();
  }

  private addTime(): void {
    const { start } = this.segment.fields();
    // A refused start stays in the field, where it can be corrected.
    if (this.refusesStart(start)) return;
    this.light.update((light) => addSegment(light, start));
    // Called after the update, as it reads the new current segment.
    this.showStart(start);
  }

  /**
   * Gives false when the start is refused, which halts the submit that called it.
   */
  private moveSegment(): boolean {
    const { start } = this.segment.fields();
    if (this.refusesStart(start)) return false;
    this.light.update((light) => startSegmentAt(light, start));
    this.showStart(start);
    return true;
  }

  /**
   * Says the reason itself, so callers only have to stop. The policy's check comes before the
   * search for a duplicate, so an invalid time is not told as a repeated one.
   */
  private refusesStart(start: string): boolean {
    const isThere = this.light().segments.values.some(({ start_time }) => start_time === start);
    const fault = this.policy.segmentFault(start) ?? (isThere ? '时间重复' : undefined);
    if (fault !== undefined) this.rule.say(fault);
    return fault !== undefined;
  }

  /** What is shown as the chosen segment's start is its own. */
  private showStart(next: string): void {
    const light = this.light();
    // Without a chosen segment there is no own start, and the given text is kept for the next one
    // to add.
    const start = currentSegment(light)?.start_time ?? next;
    this.segment.openSilently({ start }, light.current);
  }

  private delTime(): void {
    // Nothing is chosen, so there is nothing to remove.
    if (!currentSegment(this.light())) return;
    // Dropped quietly first, so that `turnTo` finds no typed input to give notice of: the segment
    // it belonged to is going away anyway.
    this.segment.revert();
    this.turnTo(removeSegment(this.light()));
    // Has to follow `turnTo`, which fills in the start itself.
    if (this.policy.clearsStart) this.showStart('');
  }

  private saveDelays(): void {
    // Delays are kept for a chosen segment only.
    if (!currentSegment(this.light())) return;
    const fault = this.policy.delayFault(this.light());
    if (fault !== undefined) return this.rule.say(fault);
    this.light.update(keepDelays);
    this.rule.confirm('已经保存');
  }

  private submit(): void {
    // Stores what is still typed in the segment and rule forms; `light` is complete only after
    // this, so it is read below and not before.
    if (!this.forms.store()) return;
    // Else the screen would show other delays than were stored.
    const shown = keepDelays(this.light());
    // Checked in the order shown on screen, before the segments are put into stored order.
    const fault = this.policy.fault(shown);
    if (fault !== undefined) return this.rule.say(fault);
    const light = inStoredOrder(shown, this.policy);
    // The screen takes over the stored form only after a successful save; on failure the input
    // stays as it was.
    if (!this.page.save((draft) => writeWeatherLight(draft, light, this.policy))) return;
    this.edited.openSilently(asStored(light));
    this.rule.say(this.policy.stored(light));
  }

  private nameOf(id: string): string {
    const curtain = curtainOf(id);
    // An id that belongs to no curtain gives an empty name, so the row still appears.
    return curtain ? nameAt(this.page.deviceNames(), curtain.nameIndex) : '';
  }
}
