/**
 * Device files travel as one line: "^" stands for each line break, items are key=value, items that
 * begin with "#" are comments, and "#$" ends the file.
 */
export function parseCaretText(text: string): Map<string, string> {
  return new Map([...caretEntries(text)].map(([key, stored]) => [key, plainValue(stored)]));
}

/** Each key with all that stands behind it: what goes back to a device goes back as it came. */
export function caretEntries(text: string): Map<string, string> {
  const entries = new Map<string, string>();
  for (const item of text.split('^')) {
    const end = item.indexOf('=');
    if (end < 0 || item.startsWith('#')) continue;
    entries.set(item.slice(0, end).trim(), item.slice(end + 1).trim());
  }
  return entries;
}

/** The value as devices take it: up to a second "=" or a comment. */
export function plainValue(stored: string): string {
  const value = stored.split('=', 1)[0]!.trim();
  const hash = value.indexOf('#', 1);
  return hash < 0 ? value : value.slice(0, hash).trim();
}

/** Characters that end a value, an item or a file: a text that holds one would write other settings. */
export function breaksCaretText(text: string): boolean {
  return /[\^=#\r\n]/.test(text);
}
