import { utf8Length } from '@core/codec/utf8';

/** A message announces a file's length with six digits. */
const MOST_BYTES = 999_999;

/** Gives the text back when it can be sent whole, and throws otherwise. */
export function sendable(text: string): string {
  if (utf8Length(text) > MOST_BYTES) throw new Error(`配置超过 ${MOST_BYTES} 字节，不能发送`);
  return text;
}
