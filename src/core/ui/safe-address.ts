/** What a relative address is read against: only its scheme counts. */
const ANY_PAGE = 'http://page.invalid/';

/**
 * An address from outside when it may be opened, else undefined: a script address in a frame or a link
 * would run as the app itself. Only http, https and relative addresses pass.
 */
export function safeAddress(address: string): string | undefined {
  if (!URL.canParse(address, ANY_PAGE)) return undefined;
  return ['http:', 'https:'].includes(new URL(address, ANY_PAGE).protocol) ? address : undefined;
}

/** An address with its query; whatever stands in a value reaches the opened page whole. */
export function withQuery(address: string, query: Readonly<Record<string, string>>): string {
  const pairs = Object.entries(query).map(([key, value]) => `${key}=${encodeURIComponent(value)}`);
  return `${address}?${pairs.join('&')}`;
}
