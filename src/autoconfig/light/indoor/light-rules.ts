/*
 * Reads, checks and writes the list of light rules and builds the editor that works on it. The
 * editor shows rules by start time and turns an entry, which is a place on the screen, back into a
 * stored rule by first arranging the list as shown. Checks run on typed text before a draft is
 * written, and the edition's policy decides about negative values, shared times and sorting. Once
 * a change has been stored, the stored order is itself the shown order.
 */
import { inject } from '@angular/core';
import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { ConfigPage } from '../../config-page';
import { itemNumbers } from '../../list-items';
import { Notice, RuleEditor } from '../../rule-editor';
import { Block, ConfigDraft, ConfigReader, ConfigStore } from '../../store/config-store';
import { readTime } from '../../stored-time';
import { IndoorLightPolicy, POLICIES } from './policies';

const LIST: Block = 'rule.3.group.';

/**
 * The field names double as the list of numeric fields: the rule type, the writing loop and the
 * checks take their keys from here.
 */
const NUMBERS = {
  sunMin: 'start_lux',
  sunMax: 'end_lux',
  returnValue: 'error_lux',
  delay: 'delay',
} as const;

/** From its start on, the nets keep the light within the range. In lux and seconds, as typed. */
interface LightRule extends Readonly<Record<keyof typeof NUMBERS, string>> {
  /** `HH:mm` */
  readonly startTime: string;
}

/** What a stored rule lacks is empty. */
function readRule(config: ConfigReader, item: Block): LightRule {
  // Text that is no number, such as `x`, ends up empty and so marks the rule as damaged.
  const number = (field: keyof typeof NUMBERS) => {
    const stored = config.get(item + NUMBERS[field]);
    // The controller takes an empty setting for 0.
    return stored?.trim() === '' ? '0' : fromScaled(stored, 1);
  };
  return {
    startTime: readTime(config.get(`${item}start`) ?? '').slice(0, 5),
    sunMin: number('sunMin'),
    sunMax: number('sunMax'),
    returnValue: number('returnValue'),
    delay: number('delay'),
  };
}

const readRules = (config: ConfigReader) =>
  itemNumbers(config, LIST).map((number) => readRule(config, `${LIST}${number}.`));

/**
 * Expects a rule that `ruleFault` let pass: the `!` below relies on each number being readable.
 */
function writeRule(draft: ConfigDraft, item: Block, rule: LightRule): void {
  draft.set(`${item}start`, `${rule.startTime}:00`);
  draft.set(`${item}end`, '00:00:00');
  for (const field of Object.keys(NUMBERS) as (keyof typeof NUMBERS)[]) {
    draft.set(item + NUMBERS[field], toScaled(rule[field], 1)!);
  }
}

/** The numbers of the stored rules by their start. */
function byStart(config: ConfigReader): number[] {
  const starts = readRules(config).map(({ startTime }) => startTime);
  // Times of the form `HH:mm` sort correctly as text, and an empty start comes first. Starts of
  // 18:00, 06:00, 09:00 give 2, 3, 1. Rules with equal starts keep their stored order, as the sort
  // is stable. Item numbers begin at 1, hence the `- 1`.
  return itemNumbers(config, LIST).sort((a, b) =>
    starts[a - 1]!.localeCompare(starts[b - 1]!, 'en'),
  );
}

/** What the first damaged rule lacks. */
export function damagedRule(config: ConfigReader): string | undefined {
  // Counts in stored order, so the number in the message is that of the stored rule, not its place
  // on the screen.
  const rules = readRules(config);
  const index = rules.findIndex((rule) => Object.values(rule).includes(''));
  if (index < 0) return undefined;
  const fault = rules[index]!.startTime === '' ? '缺少有效开始时间' : '字段不完整或格式错误';
  return `第 ${index + 1} 条光照规则${fault}`;
}

/** Why the rule cannot join the others, or take the place of one. */
function ruleFault(
  rule: LightRule,
  others: readonly LightRule[],
  isNew: boolean,
  { refusesNegatives, keepsPlace, missingStart }: IndoorLightPolicy,
): Notice | undefined {
  // An unreadable number becomes NaN, for which each comparison below is false. It can thus
  // trigger only its own "must be entered" line and never a misleading one about ranges.
  const number = (field: keyof typeof NUMBERS) => parseNumber(rule[field]) ?? NaN;
  const [sunMin, sunMax] = [number('sunMin'), number('sunMax')];
  const [returnValue, delay] = [number('returnValue'), number('delay')];
  const isDark = Math.min(sunMin, sunMax) < 0;
  const isBack = Math.min(returnValue, delay) < 0;
  const isTaken = others.some(({ startTime }) => startTime === rule.startTime);
  // The first fault that applies is the one told, so missing values come before comparisons.
  // Negative values are refused here only for new rules; for changed ones they are handled after
  // the list, with another message.
  const faults: readonly [isFault: boolean, text: string][] = [
    [rule.startTime === '', missingStart],
    [isNaN(sunMin), '必须输入最小光照值'],
    [isNaN(sunMax), '必须输入最大光照值'],
    [isNew && refusesNegatives && isDark, '光照值不能小于 0'],
    [sunMin >= sunMax, '最小光照值必须小于最大光照值'],
    [isNaN(returnValue), '必须输入光照回撤值'],
    [isNaN(delay), '必须输入延时值'],
    [isNew && refusesNegatives && isBack, '光照回撤值和延时值不能小于 0'],
    [isNew && isTaken, '添加的规则时间已存在！'],
    [!isNew && !keepsPlace && isTaken, '该规则时间已存在！'],
  ];
  const fault = faults.find(([isFault]) => isFault);
  if (fault) return ['提示', fault[1]];
  if (!refusesNegatives || !(isDark || isBack)) return undefined;
  // The place the changed rule would take once sorted. With another rule at 12:00 and this one at
  // 13:00, it is 2.
  const place = others.filter(({ startTime }) => startTime < rule.startTime).length + 1;
  return ['修改失败', `第 ${place} 条光照规则字段不完整或格式错误`];
}

/**
 * The rules of the day, by their start when the page opens. Each change stores them in the order in which they
 * are shown, so that an entry of the editor is a place in that order.
 */
export function lightRuleEditor(): RuleEditor<LightRule> {
  // Must run in an injection context, as it injects the store and the page.
  const store = inject(ConfigStore);
  const page = inject(ConfigPage);
  const policy = POLICIES[store.edition];
  // False until the editor has stored a change, then true. Up to then entries follow the start
  // times. Afterwards they follow the stored order, without which a rule that keeps its place
  // after a change of time would jump on the screen and its entry would point to another rule.
  const isStoredAsShown = page.perDevice(() => false);
  const order = () => (isStoredAsShown() ? itemNumbers(store, LIST) : byStart(store));
  const shown = () => order().map((number) => readRule(store, `${LIST}${number}.`));
  const empty: LightRule = {
    startTime: policy.emptyStart,
    sunMin: '',
    sunMax: '',
    returnValue: '',
    delay: '',
  };
  // Sorts by the draft and not by the store, since only the draft holds the rule just written.
  const sort = (draft: ConfigDraft) => draft.arrange(LIST, byStart(draft));

  return new RuleEditor<LightRule>(
    {
      empty,
      choices: ['startTime'],
      rows: () =>
        shown().map(({ startTime, sunMin, sunMax, returnValue, delay }, i) => ({
          entry: i + 1,
          columns: [startTime, `${sunMin}-${sunMax}`, returnValue, delay],
        })),
      // An entry that no longer exists reads as the empty rule.
      read: (entry) => shown()[entry - 1] ?? empty,
      fault: (rule, entry) => {
        // The rule being changed is left out, so keeping its own start is no clash. For a new rule
        // `entry` is undefined and no rule is left out.
        const others = shown().filter((_, i) => i + 1 !== entry);
        return ruleFault(rule, others, entry === undefined, policy);
      },

      add(draft, rule) {
        // The block must be there before a list can grow inside it.
        policy.prepare(draft);
        // The `undefined` at the end asks for a fresh item, whose number is then the new count:
        // with two rules stored, the new one is written to item 3.
        draft.arrange(LIST, [...order(), undefined]);
        writeRule(draft, `${LIST}${draft.count(LIST)}.`, rule);
        sort(draft);
      },
      modify(draft, rule, entry) {
        // Makes the entry equal to the item number. With 18:00, 06:00, 09:00 stored, entry 1 is
        // item 2 until the list is arranged as 2, 3, 1. Writing first would overwrite the rule of
        // 18:00.
        draft.arrange(LIST, order());
        writeRule(draft, `${LIST}${entry}.`, rule);
        if (!policy.keepsPlace) sort(draft);
      },
      // Arranging without the entry's number removes that rule and stores the rest as shown.
      delete: (draft, entry) =>
        draft.arrange(
          LIST,
          order().filter((_, i) => i + 1 !== entry),
        ),

      texts: {
        add: { failed: '添加失败' },
        modify: {
          noneSelected: ['提示', '请选择要修改的配置项'],
          failed: '修改失败',
          done: ['提示', '修改完成！'],
        },
        delete: {
          noneSelected: ['提示', '请选择要删除的配置项'],
          failed: '删除失败',
          done: ['提示', '删除完成！'],
        },
      },
      keepsMark: policy.keepsPlace ? ['modify'] : [],
    },
    () => isStoredAsShown.set(true),
  );
}
