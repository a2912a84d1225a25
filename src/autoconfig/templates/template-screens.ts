import { utf8Length } from '@core/codec/utf8';
import { TextSection, textsOf } from '@core/i18n/language';
import { HUB_POLICIES } from '../hub/hub-policy';
import { isKnownLegacyKey } from '../store/config-keys';
import { ConfigStore } from '../store/config-store';

const texts = {
  otherEdition: [
    '其中没有本型号控制器的配置',
    'It holds no configuration for a controller of this kind',
  ],
} as const satisfies TextSection;

export interface TemplateScreen {
  collection: 'enterprise' | 'cloud';
  saves: boolean;
}

/** In the order of the entries that open them. */
export const SCREENS: readonly TemplateScreen[] = [
  { collection: 'enterprise', saves: true },
  { collection: 'enterprise', saves: false },
  { collection: 'cloud', saves: true },
  { collection: 'cloud', saves: false },
];

/** What is said when a copy has become the configuration being edited. */
export const LOADED: Record<ConfigStore['edition'], string> = {
  standard: '可查看当前模板配置',
  pro: '模板 JSON 配置已经载入',
};

const MOST_NAME_BYTES = 99;

/** Why a copy cannot bear the name; lists of names are parted by "^". */
export function nameFault(name: string): string | undefined {
  if (name === '') return '输入框不能为空！';
  if (/[\^\r\n]/.test(name)) return '配置名称不能包含 ^';
  if (utf8Length(name) > MOST_NAME_BYTES) return `配置名称不能超过 ${MOST_NAME_BYTES} 字节`;
  return undefined;
}

/**
 * A copy as the store reads it. Throws for what is no configuration of this edition: the standard one would
 * take any text with a "=" in it.
 */
export function readTemplate(text: string, store: ConfigStore): string {
  const template = HUB_POLICIES[store.edition].open(text);
  if (!store.parse(template).keys().some(isKnownLegacyKey)) {
    throw new Error(textsOf(texts).otherEdition);
  }
  return template;
}
