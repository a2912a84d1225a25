/**
 * Device files travel as one line: "^" stands for each line break, items are key=value, items that
 * begin with "#" are comments, and "#$" ends the file.
 */
export function parseCaretText(text: string): Map<string, string> {
  return new Map([...caretEntries(text)].map(([key, stored]) => [key, plainValue(stored)]));
}

/** Returns each key with its whole stored text, remarks included, so that it can go back to the device unchanged. */
export function caretEntries(text: string): Map<string, string> {
  const entries = new Map<string, string>();
  for (const item of text.split('^')) {
    const end = item.indexOf('=');
    if (end < 0 || item.startsWith('#')) continue;
    entries.set(item.slice(0, end).trim(), item.slice(end + 1).trim());
  }
  return entries;
}

/** Returns the value as devices read it: up to a second "=" or a comment. */
export function plainValue(stored: string): string {
  const value = stored.split('=', 1)[0]!.trim();
  const hash = value.indexOf('#', 1);
  return hash < 0 ? value : value.slice(0, hash).trim();
}

/** Returns whether a text would change other settings, because it ends the value, the item or the file early. */
export function breaksCaretText(text: string): boolean {
  return /[\^=#\r\n]/.test(text);
}
