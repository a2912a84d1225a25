import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { ConfigDraft, ConfigReader, ConfigStore } from '../store/config-store';

/** Settings of the whole zone, with what the controller counts in one shown unit. */
export const COMMON_VALUES = [
  { key: 'ascending_threshold', label: '强降温开始温度', unit: '℃', scale: 10 },
  { key: 'descending_threshold', label: '保温开始温度', unit: '℃', scale: 10 },
  { key: 'min_duration', label: '每级别延迟时间', unit: '秒', scale: 1000 },
] as const;

export type CommonKey = (typeof COMMON_VALUES)[number]['key'];
type CommonEntries = Record<CommonKey, string>;

interface CommonPolicy {
  /** Shown where the configuration has no value. */
  defaults: CommonEntries;
  /** What an emptied field means; undefined refuses it. */
  blank: string | undefined;
}

const POLICIES: Record<ConfigStore['edition'], CommonPolicy> = {
  standard: {
    defaults: { ascending_threshold: '27', descending_threshold: '22', min_duration: '20' },
    blank: '0',
  },
  pro: {
    defaults: { ascending_threshold: '', descending_threshold: '', min_duration: '' },
    blank: undefined,
  },
};

export function readCommonValues(
  config: ConfigReader,
  edition: ConfigStore['edition'],
): CommonEntries {
  const entries = { ...POLICIES[edition].defaults };
  for (const { key, scale } of COMMON_VALUES) {
    const stored = config.get(key);
    if (stored !== undefined) entries[key] = fromScaled(stored, scale);
  }
  return entries;
}

/** The change that stores the entries; undefined when one of them is no number. */
export function commonValuesChange(
  entries: CommonEntries,
  edition: ConfigStore['edition'],
): ((draft: ConfigDraft) => void) | undefined {
  const { blank } = POLICIES[edition];
  const typed = COMMON_VALUES.map(({ key, scale }) => ({
    key,
    scale,
    text: entries[key].trim() || blank,
  }));
  if (typed.some(({ text }) => parseNumber(text) === undefined)) return undefined;
  return (draft) => {
    for (const { key, scale, text } of typed) draft.set(key, toScaled(text, scale)!);
  };
}
