/** How a controller sends and takes a JSON file: "#$" ends it, "^" stands for its line breaks. */
const TERMINATOR = '#$';

export function encode(json: string): string {
  return json.endsWith(TERMINATOR) ? json : json + TERMINATOR;
}

export function decode(reply: string): string {
  const text = reply.startsWith('\uFEFF') ? reply.slice(1) : reply;
  const end = text.lastIndexOf(TERMINATOR);
  const isClosed = end >= 0 && /^[\^\s]*$/.test(text.slice(end + TERMINATOR.length));
  return restoreLineBreaks(isClosed ? text.slice(0, end) : text);
}

/** Inside a JSON string a "^" is the user's own. */
function restoreLineBreaks(text: string): string {
  const lines: string[] = [];
  let start = 0;
  let isString = false;
  for (let i = 0; i < text.length; i++) {
    const character = text[i];
    if (character === '"') isString = !isString;
    else if (isString && character === '\\') i++;
    else if (!isString && character === '^') {
      lines.push(text.slice(start, i));
      start = i + 1;
    }
  }
  return [...lines, text.slice(start)].join('\n');
}
