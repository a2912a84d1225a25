/**
 * Decodes the text of a compressed screen file. The cloud writes its characters as UTF-8 of at most three bytes,
 * and some of them as percent escapes. Longer sequences carry no text and are skipped.
 */
export function decodeScreenText(bytes: Uint8Array): string {
  let text = '';
  for (let i = 0; i < bytes.length;) {
    const lead = bytes[i++] ?? 0;
    if (lead < 0x80) {
      text += String.fromCharCode(lead);
    } else if (lead >= 0xc0 && lead < 0xe0) {
      text += String.fromCharCode(((lead & 31) << 6) | tail(bytes[i++]));
    } else if (lead >= 0xe0 && lead < 0xf0) {
      text += String.fromCharCode(((lead & 15) << 12) | (tail(bytes[i++]) << 6) | tail(bytes[i++]));
    }
  }
  return text.replace(/%u([0-9a-f]{4})|%([0-9a-f]{2})/gi, (_, long: string, short: string) =>
    String.fromCharCode(parseInt(long ?? short, 16)),
  );
}

function tail(byte = 0): number {
  return byte & 63;
}
