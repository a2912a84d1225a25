import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { Block, ConfigDraft, ConfigReader, ConfigStore } from '../store/config-store';

/** A rule as the form shows it; '' is what is missing or not understood. */
export interface AlarmRule {
  /** 0 temperature, 1 humidity, 2 light */
  type: string;
  /** 0 remind, 1 alarm, 2 error */
  level: string;
  /** 0 above the threshold, 1 below it */
  symbol: string;
  /** `HH:mm` */
  start: string;
  end: string;
  value: string;
}

export const EMPTY_RULE: AlarmRule = {
  type: '',
  level: '',
  symbol: '',
  start: '',
  end: '',
  value: '',
};

const MOST_RULES = 1000;
const LIGHT = '2';

/** Degrees and percents are kept in tenths, light in whole lux. */
const scaleOf = (type: string) => (type === LIGHT ? 1 : 10);

export function readRules(config: ConfigReader): AlarmRule[] {
  return Array.from({ length: config.count('warn.') }, (_, i) => {
    const get = (field: string) => config.get(`warn.${i + 1}.${field}`) ?? '';
    const type = get('type');
    return {
      type,
      level: get('level'),
      symbol: get('symbol'),
      start: hourAndMinute(get('start_time')),
      end: hourAndMinute(get('end_time')),
      value: fromScaled(get('value'), scaleOf(type)),
    };
  });
}

/** Some stored times carry their seconds, some a date as well. */
function hourAndMinute(text: string): string {
  const time = /^(?:.*T)?((?:[01]\d|2[0-3]):[0-5]\d)(?!\d)/.exec(text.trim());
  return time?.[1] ?? '';
}

export function writeRule(draft: ConfigDraft, entry: Block, rule: AlarmRule): void {
  const set = (field: string, text: string) => draft.set(entry + field, text);
  set('type', rule.type);
  set('level', rule.level);
  set('symbol', rule.symbol);
  set('start_time', `${rule.start}:00`);
  set('end_time', `${rule.end}:00`);
  set('value', toScaled(rule.value, scaleOf(rule.type)) ?? '');
}

interface Check {
  fails(rule: AlarmRule, rules: readonly AlarmRule[]): boolean;
  text: string;
}

const START: Check = { fails: ({ start }) => start === '', text: '请选择开始时间！' };
const END: Check = { fails: ({ end }) => end === '', text: '请选择结束时间！' };
const ORDER: Check = {
  fails: ({ start, end }) => start >= end,
  text: '开始时间必须小于结束时间！',
};
const VALUE: Check = {
  fails: ({ value }) => parseNumber(value) === undefined,
  text: '请输入检测值！',
};
const TYPE: Check = { fails: ({ type }) => !/^[012]$/.test(type), text: '请选择警告类型！' };
const LEVEL: Check = { fails: ({ level }) => !/^[012]$/.test(level), text: '请设置警告级别！' };
const SYMBOL: Check = { fails: ({ symbol }) => !/^[01]$/.test(symbol), text: '请设置警告条件！' };
const LIMIT: Check = {
  fails: (_, rules) => rules.length >= MOST_RULES,
  text: `警告配置数量不能超过 ${MOST_RULES} 条！`,
};
/** The threshold does not count: two of them for one alarm would contradict each other. */
const DUPLICATE: Check = {
  fails: (rule, rules) =>
    rules.some((other) =>
      (['type', 'start', 'end', 'level', 'symbol'] as const).every(
        (field) => rule[field] === other[field],
      ),
    ),
  text: '添加的警告已存在！',
};

interface AlarmPolicy {
  add: readonly Check[];
  change: readonly Check[];
  /** Rules that are not whole keep the block from being edited. */
  needsWholeRules: boolean;
}

const POLICIES: Record<ConfigStore['edition'], AlarmPolicy> = {
  standard: {
    add: [START, END, ORDER, VALUE, TYPE, LEVEL, SYMBOL, DUPLICATE],
    change: [START, END, VALUE, TYPE, LEVEL, SYMBOL],
    needsWholeRules: false,
  },
  pro: {
    add: [
      { ...TYPE, text: '请选择有效的警告类型！' },
      { ...LEVEL, text: '请选择有效的警告级别！' },
      { ...SYMBOL, text: '请选择有效的警告条件！' },
      LIMIT,
      START,
      END,
      ORDER,
      VALUE,
      DUPLICATE,
    ],
    change: [START, END, VALUE, TYPE, LEVEL, SYMBOL, ORDER],
    needsWholeRules: true,
  },
};

/** Why the rule cannot be added or put in another's place. */
export function refusal(
  edition: ConfigStore['edition'],
  action: 'add' | 'change',
  rule: AlarmRule,
  rules: readonly AlarmRule[],
): string | undefined {
  return POLICIES[edition][action].find((check) => check.fails(rule, rules))?.text;
}

/** What keeps the stored rules from being edited. */
export function blockFault(
  edition: ConfigStore['edition'],
  rules: readonly AlarmRule[],
): string | undefined {
  if (!POLICIES[edition].needsWholeRules) return undefined;
  const broken = rules.findIndex((rule) => Object.values(rule).includes(''));
  return broken < 0 ? undefined : `第 ${broken + 1} 条警告规则字段不完整或格式错误`;
}
