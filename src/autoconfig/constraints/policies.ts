import { breaksCaretText } from '@core/codec/caret-text';
import { MAX_ITEMS } from '../store/config-keys';
import { ConfigStore } from '../store/config-store';

/** In what the editions differ. All else about constraints is the same in both. */
export interface ConstraintPolicy {
  /** Said when a limit of the wind speed is missing or no number. */
  readonly missingWindLimit: Readonly<Record<'max_value' | 'min_value', string>>;
  /** An empty rainfall limit is stored as 0. */
  readonly takesEmptyRainfall: boolean;
  /** Switch codes must hold 32 digits or capital letters. */
  readonly checksCodes: boolean;
  readonly mostEntries: number;
  nameFault(name: string): string | undefined;
  /** Entries behind a deleted one move up whole, or with the keys of their condition alone. */
  readonly movesWholeEntries: boolean;
  readonly deleted: string | undefined;
}

const NO_NAME = '请输入设备名称';

export const POLICIES: Readonly<Record<ConfigStore['edition'], ConstraintPolicy>> = {
  pro: {
    missingWindLimit: {
      max_value: '最大风速和回撤风速必须是有效数值',
      min_value: '最大风速和回撤风速必须是有效数值',
    },
    takesEmptyRainfall: false,
    checksCodes: true,
    mostEntries: MAX_ITEMS,
    nameFault: (name) => (name.trim() === '' ? NO_NAME : undefined),
    movesWholeEntries: true,
    deleted: '删除成功',
  },
  standard: {
    missingWindLimit: { max_value: '最大值需要输入', min_value: '回撤值需要输入' },
    takesEmptyRainfall: true,
    checksCodes: false,
    mostEntries: Infinity,
    nameFault: (name) => {
      if (name === '') return NO_NAME;
      return breaksCaretText(name) ? '约束名称不能包含 ^ = #' : undefined;
    },
    movesWholeEntries: false,
    deleted: undefined,
  },
};
