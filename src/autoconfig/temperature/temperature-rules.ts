import { inject, linkedSignal } from '@angular/core';
import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { EMPTY_SWITCH_CODE, readSwitchCode } from '@core/outputs/device-switch-code';
import { itemNumbers, placeItem } from '../list-items';
import { RuleSet } from '../rule-editor';
import { Block, ConfigDraft, ConfigReader, ConfigStore } from '../store/config-store';
import { ControlModes } from './control-modes';
import { periodBlock } from './periods';
import { POLICIES } from './policies';
import { RuleForm, RuleValue } from './rule-form';

/** Stored in tenths. */
const KEYS: Readonly<Record<RuleValue, string>> = {
  temperature: 'value',
  cancel_temperature: 'cancelvalue',
  humi: 'standardwet',
  cancel_humi: 'wetcancelvalue',
};
const VALUES = Object.keys(KEYS) as RuleValue[];

/** The rules of a period, in the order of their start temperatures. */
export const rulesOf = (period: number): Block => `${periodBlock(period)}rule.`;
const ruleBlock = (period: number, rule: number): Block => `${rulesOf(period)}${rule}.`;

/** The rules of the selected period for their editor. `arrangement` changes as periods come, go or move. */
export function temperatureRules(
  selectedPeriod: () => number | undefined,
  arrangement: () => unknown,
): RuleSet<RuleForm> {
  const store = inject(ConfigStore);
  const modes = inject(ControlModes);
  const policy = POLICIES[store.edition];
  /** Rules that were just typed read as they were typed. The keys are the lines that they become. */
  const typedLines = linkedSignal<unknown, ReadonlyMap<string, string>>({
    source: arrangement,
    computation: () => new Map(),
  });

  function write(draft: ConfigDraft, form: RuleForm, edited?: number): void {
    const list = rulesOf(selectedPeriod()!);
    const starts = startsOf(draft, list, edited);
    const hotter = starts.findIndex((start) => start > Number(form.temperature));
    const rule = placeItem(draft, list, edited, hotter < 0 ? undefined : hotter);
    for (const value of VALUES) draft.set(rule + KEYS[value], toScaled(form[value], 10) ?? 0);
    modes.write(draft, rule, form.code);
    const line = typedLine(form) + modeNote(draft, rule);
    typedLines.update((lines) => new Map(lines).set(storedLine(draft, rule), line));
  }

  return {
    empty: {
      temperature: '',
      cancel_temperature: '',
      humi: '',
      cancel_humi: '',
      code: EMPTY_SWITCH_CODE,
    },

    rows() {
      const period = selectedPeriod();
      if (period === undefined) return [];
      return itemNumbers(store, rulesOf(period)).map((entry) => {
        const line = storedLine(store, ruleBlock(period, entry));
        return { entry, columns: [typedLines().get(line) ?? line] };
      });
    },

    read(entry) {
      const rule = ruleBlock(selectedPeriod()!, entry);
      modes.open(rule, entry);
      const value = (key: RuleValue) => fromScaled(store.get(rule + KEYS[key]), 10);
      return {
        temperature: value('temperature'),
        cancel_temperature: value('cancel_temperature'),
        humi: value('humi'),
        cancel_humi: value('cancel_humi'),
        code: readSwitchCode(store.get(`${rule}dev`)),
      };
    },

    hindrance: (action) =>
      action === 'add' && selectedPeriod() === undefined ? '请选择时间' : undefined,

    fault(form, edited) {
      const fault = modes.fault();
      if (fault !== undefined) return fault;
      const start = parseNumber(form.temperature);
      const taken = startsOf(store, rulesOf(selectedPeriod()!), edited);
      if (start !== undefined && taken.includes(start)) {
        return '该时间下已有相同的启动温度配置，请重新输入启动温度';
      }
      if (isBlank(form.temperature)) return '温度需要输入';
      if (isBlank(form.cancel_temperature)) return '回撤温度需要输入';
      const wrong = VALUES.find(
        (value) => !isBlank(form[value]) && parseNumber(form[value]) === undefined,
      );
      return wrong && policy.wrongNumber(wrong, form[wrong]);
    },

    inner: modes.forms,
    add: write,
    modify: write,
    delete: (draft, entry) => draft.removeItem(rulesOf(selectedPeriod()!), entry),

    texts: {
      add: { done: '温度添加成功' },
      modify: { noneSelected: '请选择要修改的温度', done: '温度修改成功' },
      delete: {
        noneSelected: ['错误', '请选择你要删除的温度'],
        question: ['请确定', '您确定要删除该温度:'],
        gone: ['错误', '未找到要删除的温度配置，请重新选择'],
        failed: '删除失败',
      },
    },
  };
}

/** The start temperatures of a period's rules, but for the one that is being edited. */
function startsOf(config: ConfigReader, list: Block, edited?: number): number[] {
  const others = itemNumbers(config, list).filter((rule) => rule !== edited);
  return others.map((rule) => Number(fromScaled(config.get(`${list}${rule}.value`), 10) || NaN));
}

function storedLine(config: ConfigReader, rule: Block): string {
  const [start, cancel, humidity, humidityCancel] = VALUES.map(
    (value) => fromScaled(config.get(rule + KEYS[value]), 10) || '--',
  );
  const values = `温度${start},回差${cancel};湿度${humidity},回撤${humidityCancel}`;
  return values + modeNote(config, rule);
}

function typedLine(form: RuleForm): string {
  const [start, cancel, humidity, humidityCancel] = VALUES.map(
    (value) => form[value].trim() || '0',
  );
  const demand = Number(humidity) === 0 ? ',不要求湿度' : `;湿度${humidity},回撤${humidityCancel}`;
  return `温度${start},回差${cancel}${demand}`;
}

function modeNote(config: ConfigReader, rule: Block): string {
  const mode = config.get(`${rule}pidenabled`);
  return mode === '1' ? ',幕布通风' : mode === '2' ? ',幕布精简通风' : '';
}

const isBlank = (text: string) => text.trim() === '';
