/** One line of the user's menu. */
export interface MenuEntry {
  /** The label, in both languages. */
  zh: string;
  /** A screen of the web editor when it ends in ".json", else a web page. */
  url: string;
}

export const SITES_ENTRY = '参数配置';
export const PASSWORD_ENTRY = '修改密码';

/** The file's entries, then the two that every menu has. Throws when the text is no list of entries. */
export function readMenu(text: string): MenuEntry[] {
  const [json = ''] = text.split('^');
  const list: unknown = JSON.parse(json);
  if (!Array.isArray(list)) throw new Error('The menu file holds no list.');
  const entries = list
    .filter(isRecord)
    .map(({ zh, url }) => ({ zh: asText(zh), url: asText(url) }));
  return [...entries, { zh: SITES_ENTRY, url: '' }, { zh: PASSWORD_ENTRY, url: '' }];
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}

function asText(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
