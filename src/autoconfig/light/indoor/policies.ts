import { ConfigDraft, ConfigStore } from '../../store/config-store';

/** In what the editions differ about nets that follow the indoor light. */
export interface IndoorLightPolicy {
  /** Brings the configuration into the state in which it can hold the light's settings. */
  prepare(draft: ConfigDraft): void;
  /** With the light control off its settings are stored all the same, unchecked and empty ones as 0. */
  readonly storesWhenOff: boolean;
  readonly refusesNegatives: boolean;
  /** A changed rule stays where it stands, and chosen, even at another rule's time. */
  readonly keepsPlace: boolean;
  /** Damaged rules are named when the page opens. */
  readonly namesDamaged: boolean;
  readonly emptyStart: '' | '00:00';
  readonly missingStart: string;
  readonly hasMoreHeadings: boolean;
}

const BLOCK = 3;

export const POLICIES: Readonly<Record<ConfigStore['edition'], IndoorLightPolicy>> = {
  pro: {
    prepare(draft) {
      if (draft.count('rule.') < BLOCK) draft.set('size', BLOCK);
    },
    storesWhenOff: false,
    refusesNegatives: true,
    keepsPlace: false,
    namesDamaged: true,
    emptyStart: '',
    missingStart: '开始时间格式必须为 HH:mm 或有效日期时间',
    hasMoreHeadings: false,
  },
  standard: {
    // The hub counts the blocks when it sends them.
    prepare: () => undefined,
    storesWhenOff: true,
    refusesNegatives: false,
    keepsPlace: true,
    namesDamaged: false,
    emptyStart: '00:00',
    missingStart: '请选择开始时间',
    hasMoreHeadings: true,
  },
};
