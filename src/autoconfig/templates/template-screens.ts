import { CutReply } from '@core/codec/packed-message';
import { utf8Length } from '@core/codec/utf8';
import { ConfigStore } from '../store/config-store';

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

/** Throws for a copy that is empty or cut; half a document is refused when it is read. */
export function wholeTemplate(text: string, edition: ConfigStore['edition']): string {
  const isCut = edition === 'standard' && !/(\^|#\$)\s*$/.test(text);
  if (text.trim() === '' || isCut) throw new CutReply();
  return text;
}
