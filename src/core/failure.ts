import { TextSection, textsOf } from './i18n/language';

const texts = {
  cut: ['回复数据不完整', 'The answer is incomplete'],
  unknown: [
    '没有收到应答，不知道修改是否已生效，请重新读取后确认',
    'No answer came: it is not known whether the change was made. Read again to see',
  ],
} as const satisfies TextSection;

/** The device has understood the message and refused it. */
export class Refusal extends Error {
  constructor(
    readonly code: string,
    readonly reason = '',
  ) {
    super(reason || `code=${code}`);
  }
}

/** The answer is incomplete or no answer at all, so the state of the device is unknown. */
export class CutReply extends Error {
  constructor() {
    super(textsOf(texts).cut);
  }
}

/** The texts with which the transport rejects when a message fails. */
export type TransportErrorText = 'abort' | 'timeout' | 'error' | 'parsererror' | 'soap-fault';

const LOST: readonly unknown[] = [
  'timeout',
  'error',
  'parsererror',
  'abort',
] satisfies TransportErrorText[];

export const GIVEN_UP: TransportErrorText = 'abort';

/** True for a query that was given up because its page was left. The user is not told of it. */
export function isGivenUp(failure: unknown): boolean {
  return failure === GIVEN_UP;
}

/** True when the message was sent but no proper answer came: the device may have carried it out. */
export function isAnswerLost(failure: unknown): boolean {
  return failure instanceof CutReply || LOST.includes(failure);
}

/** Returns a failure as text. Transport and services reject with texts, the platform with errors. */
export function failureText(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure ?? '');
}

/**
 * Returns `failed` with the reason why a change failed. When the answer was lost, the text says instead that the change
 * may have been made, and the page has to read again.
 */
export function changeFailureText(failure: unknown, failed = ''): string {
  return isAnswerLost(failure) ? textsOf(texts).unknown : failed + failureText(failure);
}

/**
 * Rethrows a failure of what a change reads before it writes. As a plain error it no longer looks like a lost answer
 * to the change, which was never sent. `told` stands before the reason.
 */
export function notSent(failure: unknown, told = ''): never {
  if (isGivenUp(failure)) throw failure;
  throw new Error(told + failureText(failure));
}
