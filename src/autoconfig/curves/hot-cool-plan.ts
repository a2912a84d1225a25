import { breaksCaretText } from '@core/codec/caret-text';
import { textsOf } from '@core/i18n/language';
import { parseNumber, toScaled } from '@core/numbers';
import { itemNumbers } from '../list-items';
import { Block, ConfigDraft, ConfigReader, ConfigStore } from '../store/config-store';
import { WorkingList } from '../working-list';
import { hot_cool_config } from './hot-cool-config.texts';

/** The controller's keep-warm, cooling and ventilation plans. */
export const PLANS: Block = 'hc.';

export const STEP_KEYS = ['chgtemp', 'canceltemp', 'min_minute'] as const;
const HUMIDITY_KEYS = ['humi_run_sec', 'humi_break_sec'] as const;
type NumberKey = (typeof STEP_KEYS | typeof HUMIDITY_KEYS)[number];

/** One plan as it is edited: numbers are texts as typed, '' stands for none. */
export interface HotCoolPlan extends Readonly<Record<NumberKey, string>> {
  readonly name: string;
  readonly isWarm: boolean;
  /** What the outputs do against humid air while it is kept warm. */
  readonly humi_code: string;
  /** The switch code of each level, the mildest first. */
  readonly levels: WorkingList<string>;
}

type PlanFault = readonly [heading: string, text: string];

/** In what the editions differ. */
interface PlanPolicy {
  /** How long humidity control runs, and pauses, in a new plan. */
  readonly newSeconds: string;
  readonly keepsBlankLevels: boolean;
  /** Numbers that the page edits; those of the stored plan that are not among them stay as they are. */
  readonly numbers: readonly NumberKey[];
  /** As the configuration keeps it, to be found again by it. */
  nameOf(text: string): string;
  numberOf(text: string): string;
  /** `opened` is the plan as it was before it was edited. */
  faultOf(plan: HotCoolPlan, opened: HotCoolPlan): PlanFault | undefined;
}

export const PLAN_POLICIES: Readonly<Record<ConfigStore['edition'], PlanPolicy>> = {
  pro: {
    newSeconds: '',
    keepsBlankLevels: false,
    numbers: [...STEP_KEYS, ...HUMIDITY_KEYS],
    nameOf: (text) => text,
    numberOf: (text) => toScaled(text, 1) ?? text,
    faultOf: checkWhole,
  },
  standard: {
    newSeconds: '0',
    keepsBlankLevels: true,
    numbers: HUMIDITY_KEYS,
    nameOf: (text) => text.trim(),
    numberOf: (text) => text,
    faultOf: checkTyped,
  },
};

export function newPlan({ newSeconds }: PlanPolicy): HotCoolPlan {
  return {
    ...{ name: '', isWarm: false, humi_code: '', levels: WorkingList.empty() },
    ...{ chgtemp: '', canceltemp: '', min_minute: '' },
    ...{ humi_run_sec: newSeconds, humi_break_sec: newSeconds },
  };
}

export function readPlan(
  config: ConfigReader,
  number: number,
  { keepsBlankLevels }: PlanPolicy,
): HotCoolPlan {
  const plan: Block = `${PLANS}${number}.`;
  const get = (key: string) => config.get(plan + key) ?? '';
  const levels = itemNumbers(config, plan).map((level) => get(String(level)));
  return {
    name: get('name'),
    isWarm: get('isWarm') === '1',
    chgtemp: get('chgtemp'),
    canceltemp: get('canceltemp'),
    min_minute: get('min_minute'),
    humi_run_sec: get('humi_run_sec'),
    humi_break_sec: get('humi_break_sec'),
    humi_code: get('humi_code'),
    levels: WorkingList.of(levels.filter((code) => keepsBlankLevels || code.trim() !== '')),
  };
}

/** Plans go by their names: it takes the place of the first one that is called alike, or is added. */
export function writePlan(
  draft: ConfigDraft,
  plan: HotCoolPlan,
  { numbers, nameOf, numberOf }: PlanPolicy,
): void {
  const name = nameOf(plan.name);
  const count = draft.count(PLANS);
  const isNamesake = (number: number) => draft.get(`${PLANS}${number}.name`) === name;
  const number = itemNumbers(draft, PLANS).find(isNamesake) ?? count + 1;
  draft.set(`${PLANS}size`, Math.max(count, number));

  const item: Block = `${PLANS}${number}.`;
  draft.set(`${item}name`, name);
  draft.set(`${item}isWarm`, plan.isWarm ? '1' : '0');
  for (const key of numbers) draft.setOptional(item + key, numberOf(plan[key]));
  draft.setOptional(`${item}humi_code`, plan.humi_code);
  const codes = plan.levels.values;
  draft.set(`${item}size`, codes.length);
  codes.forEach((code, i) => draft.set(`${item}${i + 1}`, code));
}

/** Standard controllers take plans that are not finished, and what they hold goes back as it came. */
function checkTyped(plan: HotCoolPlan, opened: HotCoolPlan): PlanFault | undefined {
  const uis = textsOf(hot_cool_config);
  if (plan.name !== opened.name && breaksCaretText(plan.name)) {
    return [uis.incomplete, uis.brokenName];
  }
  const isWrong = (key: NumberKey) =>
    plan[key] !== opened[key] && plan[key] !== '' && parseNumber(plan[key]) === undefined;
  return HUMIDITY_KEYS.some(isWrong) ? [uis.wrongNumber, uis.wrongSeconds] : undefined;
}

function checkWhole(plan: HotCoolPlan): PlanFault | undefined {
  const uis = textsOf(hot_cool_config);
  const isNumber = (key: NumberKey) => parseNumber(plan[key]) !== undefined;
  const isDuration = (key: NumberKey) => (parseNumber(plan[key]) ?? -1) >= 0;
  const isCode = (code: string) => /^[0-9A-Z]{32}$/.test(code);

  if (plan.name.trim() === '') return [uis.incomplete, uis.noName];
  if (!isNumber('chgtemp') || !isNumber('canceltemp') || !isDuration('min_minute')) {
    return [uis.wrongNumber, uis.wrongSteps];
  }
  if (!HUMIDITY_KEYS.every(isDuration)) return [uis.wrongNumber, uis.wrongSeconds];
  if (plan.humi_code.trim() !== '' && !isCode(plan.humi_code)) {
    return [uis.incomplete, uis.wrongHumidityCode];
  }
  const level = plan.levels.values.findIndex((code) => !isCode(code));
  if (level < 0) return undefined;
  return [uis.incomplete, uis.wrongLevel.replace('#', String(level + 1))];
}
