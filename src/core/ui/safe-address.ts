/** Base for parsing relative addresses. Only its scheme matters. */
const ANY_PAGE = 'http://page.invalid/';

/**
 * Returns an address from outside if it is safe to open, otherwise undefined. Only http, https and relative
 * addresses pass: a script address in a frame or a link would run as the app itself.
 */
export function safeAddress(address: string): string | undefined {
  if (!URL.canParse(address, ANY_PAGE)) return undefined;
  return ['http:', 'https:'].includes(new URL(address, ANY_PAGE).protocol) ? address : undefined;
}

/** Adds a query to an address. Values are encoded, so that the opened page receives them unchanged. */
export function withQuery(address: string, query: Readonly<Record<string, string>>): string {
  const pairs = Object.entries(query).map(([key, value]) => `${key}=${encodeURIComponent(value)}`);
  return `${address}?${pairs.join('&')}`;
}
