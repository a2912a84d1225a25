import { utf8Length } from '../codec/utf8';

/** Replies of devices and of the cloud, reduced to the forms that the app tells apart. */

export const RELOGIN = 'error:relogin';

export class UnreadableReply extends Error {}

/** Error replies become one of three fixed texts; any other text stays as it came. */
export function sanitizeBusinessResponse(text: string): string {
  const bare = text.replace(/^\^+/, '').trim();
  if (!/^e?rror(?=[:\s[]|$)/i.test(bare)) return text;
  if (/^e?rror:relogin(?=[\s[]|$)/i.test(bare)) return RELOGIN;
  return /no such machine/i.test(bare) ? 'error:no such machine' : 'error';
}

/** Removes the device's wrapper where a reply still has one. Returns "error" for a wrapper that cannot be read. */
export function unwrapHouseContent(text: string): string {
  if (!text.includes('<house') || !text.includes('<content')) return text;
  return parseXml(text)?.getElementsByTagName('content')[0]?.textContent ?? 'error';
}

/** Returns the text inside a local device's wrapper; error replies may come without one. */
export function parseLocalHouseResponse(answer: string): string {
  const bare = answer.trim().replace(/^\^+/, '').trim();
  const asError = sanitizeBusinessResponse(bare);
  if (isSanitizedError(asError)) return asError;
  const document = parseXml(answer);
  const content = document?.getElementsByTagName('content')[0];
  if (!document?.getElementsByTagName('house')[0] || !content) throw new UnreadableReply();
  return sanitizeBusinessResponse(content.textContent ?? '');
}

function isSanitizedError(text: string): boolean {
  return text === 'error' || text === RELOGIN || text === 'error:no such machine';
}

export function parseXml(text: string): Document | undefined {
  const document = new DOMParser().parseFromString(text, 'text/xml');
  return document.getElementsByTagName('parsererror').length > 0 ? undefined : document;
}

/**
 * Returns a file's text without its head: up to two lead characters, the message code and the length of the
 * text. Where the length is wrong, the digits belong to the text itself, except before XML, whose length
 * devices may count differently.
 */
export function withoutFileHead(reply: string): string {
  const head = /^[^]{0,2}?010(\d{6})/.exec(reply);
  const text = reply.slice(head?.[0].length ?? 0);
  const isFile = text.startsWith('<') || utf8Length(text) === Number(head?.[1]);
  return head && isFile ? text : reply;
}
