/*
 * Holds the standard edition's rules for its properties file, which are looser than a strict check
 * of the schedule: missing versions get a default, and periods without a rule count are passed
 * over. `findFault` and `complete` walk the same list of periods from `periodsOf`, the one only
 * reading, the other changing the draft. The reading flag is shared, so raising or lowering it for
 * one device does so for all.
 */
import { hasEndMark } from '@core/codec/packed-message';
import { ConfigDraft, ConfigReader } from '../store/config-draft';
import { Fault, HubPolicy } from './edition-policy';
import { nextVersion } from './next-version';

/** One flag for all devices; the page of the house raises it. */
const NEEDS_READING = 'needrenew';

/** The controller expects at least so many rule blocks. */
const RULE_BLOCKS = 8;

export const standardPolicy: HubPolicy = {
  fileOf: (serial) => `config/auto/${serial}.properties`,
  // The end mark may follow the last value without a break.
  open: (reply) => reply.replace(/#\$[\^\s]*$/, ''),
  // Adds the mark without looking for one, so it must be given opened text.
  seal: (text) => `${text}#$`,
  hasEnd: hasEndMark,
  newConfig: '',
  needsReading: () => localStorage.getItem(NEEDS_READING) === '1',
  setNeedsReading: (_, needed) => localStorage.setItem(NEEDS_READING, needed ? '1' : '0'),

  findFault(config) {
    // Wrong numbers in any period are told before an empty period is, even if the empty one comes
    // first.
    const periods = periodsOf(config);
    for (const period of periods) {
      const fault = faultOfRules(config, period);
      if (fault) return fault;
    }
    const empty = periods.find((period) => {
      // An empty text counts as 0 rules too, but a missing size does not.
      const rules = config.get(`${period}.rule.size`);
      return rules !== undefined && Number(rules) === 0;
    });
    if (!empty) return undefined;
    const start = config.get(`${empty}.start`);
    return {
      title: '提示',
      text: `温湿度设定中的[${start}]时间点没有设定规则，请设定该时间点的规则或删除该时间点，否则不能提交保存！`,
    };
  },

  complete(draft, versionThere) {
    for (const period of periodsOf(draft)) dropFailedNumbers(draft, period);
    // Never below 8; a key such as `rule.12.start` raises it to 12.
    draft.set('size', Math.max(RULE_BLOCKS, highestRuleBlock(draft)));
    // A configuration without a version counts as 1 and goes out as 2 or higher.
    draft.set('version', nextVersion(draft.get('version')?.trim() || '1', versionThere));
  },
};

function periodsOf(config: ConfigReader): string[] {
  // Without this entry the schedule counts as absent, whatever group keys there are.
  if (config.get('rule.1.groupsize') === undefined) return [];
  const count = config.count('rule.1.group.');
  return Array.from({ length: count }, (_, i) => `rule.1.group.${i + 1}`);
}

function highestRuleBlock(config: ConfigReader): number {
  // The block number is the second part of the key; a part that is no number counts as 0.
  return Math.max(0, ...config.keys('rule.').map((key) => Number(key.split('.')[1]) || 0));
}

/** Older versions of the app stored the outcome of a failed calculation here. */
function dropFailedNumbers(draft: ConfigDraft, period: string): void {
  for (const key of [`${period}.stop_frequency`, `${period}.target_temperature`]) {
    // The word "undefined" itself is stored here; a missing key is left missing.
    if (draft.get(key) === 'undefined') draft.set(key, '0');
  }
}

function faultOfRules(config: ConfigReader, period: string): Fault | undefined {
  if (config.get(`${period}.rule.size`) === undefined) return undefined;
  const start = config.get(`${period}.start`);
  for (let i = 1; i <= config.count(`${period}.rule.`); i++) {
    const rule = `${period}.rule.${i}`;
    const [value, cancel, dev, humidity, humidityCancel] = [
      'value',
      'cancelvalue',
      'dev',
      'standardwet',
      'wetcancelvalue',
    ].map((field) => config.get(`${rule}.${field}`));
    // Values are kept in tenths: 255 is shown as 25.5. A value that is no number makes this NaN in
    // the lines that follow.
    const name = `${start}之${Number(value) / 10}`;
    // All faults of one rule are told together, but the first faulty rule ends the search. For
    // `dev` only the words "NaN" and "undefined" count as faults; a missing one passes.
    const lines = [
      isNumber(value) ? '' : `${start}之${value}温度配置错误`,
      isNumber(cancel) ? '' : `${name}温度回差错误:${cancel}`,
      dev === 'NaN' || dev === 'undefined' ? `${name}控制配置错误:${dev}` : '',
      isNumber(humidity) ? '' : `${name}标准湿度错误:${humidity}`,
      isNumber(humidityCancel) ? '' : `${name}湿度回差错误:${humidityCancel}`,
    ].filter((line) => line !== '');
    if (lines.length > 0) {
      const text = [...lines, '', '以上错误请在温湿度配置中矫正'].join('\n');
      return { title: `检查错误no.${rule}`, text };
    }
  }
  return undefined;
}

/** The controller takes an empty setting for 0. */
function isNumber(text: string | undefined): boolean {
  // `Number('')` is 0, so empty text passes, while a missing entry does not.
  return text !== undefined && !Number.isNaN(Number(text));
}
