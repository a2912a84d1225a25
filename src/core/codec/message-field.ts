import { takeUtf8, utf8End, utf8Length } from './utf8';

/** For each kind of field, the number of decimal digits that announce a value's length; FIX announces none. */
const HEAD_DIGITS = {
  FIX: 0,
  LVAR: 1,
  LLVAR: 2,
  LLLVAR: 3,
  LLLLVAR: 4,
  LLLLLVAR: 5,
  LLLLLLVAR: 6,
} as const;

export type FieldKind = keyof typeof HEAD_DIGITS;

interface UnpackedField {
  value: string;
  /** The text behind the field; undefined when it ran out inside the field. */
  rest: string | undefined;
}

/**
 * The definition of one field of a packed message. It holds no value: every exchange packs and reads
 * values of its own, so none can leak from one message into another.
 */
export class MessageField {
  constructor(
    readonly kind: FieldKind,
    /** The number of characters in a FIX field; for the other kinds the largest number of bytes. */
    readonly length: number,
    readonly name: string,
  ) {}

  get headDigits(): number {
    return HEAD_DIGITS[this.kind];
  }

  pack(value = ''): string {
    return this.kind === 'FIX' ? this.packFix(value) : this.packVar(value);
  }

  unpack(text: string | undefined): UnpackedField {
    if (!text) {
      console.log(`${this.name}未能解析到字段，数据为空`);
      return { value: '', rest: '' };
    }
    return this.kind === 'FIX' ? this.unpackFix(text) : this.unpackVar(text);
  }

  private packFix(value: string): string {
    if (value === '') return '0'.repeat(this.length);
    if (value.length > this.length) console.log(`${this.name}太长，截断`);
    return value.slice(0, this.length).padEnd(this.length, ' ');
  }

  private packVar(value: string): string {
    const digits = this.headDigits;
    const trimmed = value.trim();
    const limit = 10 ** digits - 1;
    const sent = takeUtf8(trimmed, limit);
    if (sent !== trimmed) {
      // A shortened name would mean something else, and a shortened file would replace the whole one.
      if (digits > 1) throw `${this.name}太长，未发送`;
      console.log(`${this.name}太长，截断`);
    }
    return String(utf8Length(sent)).padStart(digits, '0') + sent;
  }

  private unpackFix(text: string): UnpackedField {
    if (text.length >= this.length) {
      return { value: text.slice(0, this.length), rest: text.slice(this.length) };
    }
    console.log(`${this.name}字段长度不足`);
    return { value: text, rest: undefined };
  }

  private unpackVar(text: string): UnpackedField {
    const digits = this.headDigits;
    const head = text.slice(0, digits);
    const body = text.slice(digits);
    const end = /^\d+$/.test(head) && head.length === digits ? utf8End(body, Number(head)) : -1;
    if (end < 0) {
      console.log(`${this.name}字段长度不足, length${utf8Length(text)}, need${head}`);
      return { value: '', rest: undefined };
    }
    return { value: body.slice(0, end), rest: body.slice(end) };
  }
}
