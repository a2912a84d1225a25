/**
 * Device files travel as one line: "^" stands for each line break, items are key=value, items that
 * begin with "#" are comments, and "#$" ends the file.
 */
export function parseCaretText(text: string): Map<string, string> {
  const entries = new Map<string, string>();
  for (const item of text.split('^')) {
    if (item.trim() === '' || item.startsWith('#')) continue;
    const [key, value] = item.split('=');
    if (key === undefined || value === undefined) continue;
    entries.set(key.trim(), withoutComment(value.trim()));
  }
  return entries;
}

function withoutComment(value: string): string {
  const hash = value.indexOf('#', 1);
  return hash < 0 ? value : value.slice(0, hash).trim();
}

/** Characters that end a value, an item or a file: a text that holds one would write other settings. */
export function breaksCaretText(text: string): boolean {
  return /[\^=#\r\n]/.test(text);
}
