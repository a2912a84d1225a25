import { Signal, WritableSignal, computed, inject } from '@angular/core';
import { toScaled } from '@core/numbers';
import { EntryForm, OpenForm } from '@core/open-forms';
import { Curtain } from '@core/outputs/outputs';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { SECOND_TAP_MS } from '@core/ui/stray-tap';
import { ConfigPage } from '../../config-page';
import { Notice } from '../../rule-editor';
import { WeatherLightPolicy } from './policies';
import {
  WeatherLight,
  WeatherRule,
  correctRule,
  currentSegment,
  hasDarkness,
  isForSame,
  keepDelays,
  putRule,
  shownRules,
  withRules,
} from './weather-light';

const BRIEF_MS = 2000;
const EMPTY_RULE: WeatherRule = { lux: '', netid: '', percent: '' };

/** The rules of the daily window or of the chosen segment, and the form of one of them or of a new one. */
export class WeatherRuleForm implements OpenForm {
  private readonly message = inject(AlertToastPresenter);
  private readonly typed = new EntryForm(() => EMPTY_RULE, { choices: ['netid', 'percent'] });
  readonly fields = this.typed.fields;
  /** The marked one: the rule itself, as its place changes with those of the others. */
  private readonly chosen = inject(ConfigPage).perDevice<WeatherRule | undefined>(() => undefined);

  readonly rules = computed(() => shownRules(this.light()).values);
  readonly chosenRow = computed(() => {
    const chosen = this.chosen();
    return chosen && this.rules().indexOf(chosen);
  });

  private doneAt = -Infinity;

  /** The curtains are those that a new rule can be for. */
  constructor(
    private readonly light: WritableSignal<WeatherLight>,
    private readonly policy: WeatherLightPolicy,
    private readonly curtains: Signal<readonly Curtain[]>,
  ) {}

  change(part: Partial<WeatherRule>): void {
    this.typed.change(part);
  }

  /** None where other rules are shown. */
  open(position?: number): void {
    const rule = position === undefined ? undefined : this.rules()[position];
    this.chosen.set(rule);
    this.typed.open(rule ?? EMPTY_RULE);
  }

  isChanged(): boolean {
    return this.typed.isChanged();
  }

  revert(): void {
    this.typed.revert();
  }

  add(): void {
    if (!this.isDone() && this.put(undefined)) this.confirm('添加成功！');
  }

  /** For the page's own button: a corrected rule takes the place of the one that it was. */
  store(): boolean {
    return this.put(this.isOpened() ? this.chosen() : undefined);
  }

  delete(): void {
    const row = this.chosenRow() ?? -1;
    if (this.rules().length === 0) return;
    if (row < 0) return this.isDone() ? undefined : this.say(['', '请选中要删除的数据！']);
    this.light.update((light) => withRules(light, shownRules(light).remove(row)));
    // What is typed for a new rule stays.
    if (this.isOpened()) this.clear();
    this.chosen.set(undefined);
    void this.message.toast('删除成功！');
  }

  /** In one toast with what is still missing: a second one would cover it. */
  confirm(done: string): void {
    const isComplete = hasDarkness(shownRules(this.light()));
    void this.message.toast(isComplete ? done : `${done}\n请注意设置0lux`);
  }

  say(notice: Notice): void {
    if (typeof notice === 'string') void this.message.toastWithSeconds(notice, BRIEF_MS);
    else void this.message.mention(...notice);
  }

  /** False when the rule in the form cannot be one of those shown, which has been said. */
  private put(old: WeatherRule | undefined): boolean {
    const light = this.light();
    const fault: Notice | undefined =
      light.time_control === '1' && !currentSegment(light)
        ? ['配置不完整', '请先选择一个光照控制时间段']
        : this.policy.ruleFault(this.fields(), this.curtains());
    if (fault !== undefined) {
      this.say(fault);
      return false;
    }
    const rule = { ...this.fields(), lux: toScaled(this.fields().lux, 1)! };
    const isListed = !!old || this.rules().some((other) => isForSame(rule, other));
    const rules = shownRules(light);
    const changed = withRules(light, old ? correctRule(rules, old, rule) : putRule(rules, rule));
    if (isListed) {
      this.light.set(changed);
      this.chosen.set(rule);
      this.typed.openSilently(rule);
    } else {
      this.light.set(keepDelays(changed));
      this.clear();
    }
    return true;
  }

  /** The form holds the marked rule, not a new one. */
  private isOpened(): boolean {
    return this.typed.before() === this.chosen();
  }

  /** The second of two quick taps must not be told that the form is empty or nothing is chosen. */
  private isDone(): boolean {
    return this.fields() === EMPTY_RULE && performance.now() - this.doneAt < SECOND_TAP_MS;
  }

  private clear(): void {
    this.typed.openSilently(EMPTY_RULE);
    this.doneAt = performance.now();
  }
}
