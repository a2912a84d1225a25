import { TextSection, textsOf } from './i18n/language';

const texts = {
  cut: ['回复数据不完整', 'The answer is incomplete'],
  unknown: [
    '没有收到应答，不知道修改是否已生效，请重新读取后确认',
    'No answer came: it is not known whether the change was made. Read again to see',
  ],
} as const satisfies TextSection;

/** The device has understood, and said no. */
export class Refusal extends Error {
  constructor(
    readonly code: string,
    readonly reason = '',
  ) {
    super(reason || `code=${code}`);
  }
}

/** Something other than a whole answer has arrived: nobody knows what the device holds. */
export class CutReply extends Error {
  constructor() {
    super(textsOf(texts).cut);
  }
}

/** How a message fails in the transport: these texts reach the caller as the promise's rejection. */
export type TransportErrorText = 'abort' | 'timeout' | 'error' | 'parsererror' | 'soap-fault';

const LOST: readonly unknown[] = [
  'timeout',
  'error',
  'parsererror',
  'abort',
] satisfies TransportErrorText[];

export const GIVEN_UP: TransportErrorText = 'abort';

/** Its page has been left: nobody waits for the answer, and nobody is to be told. */
export function isGivenUp(failure: unknown): boolean {
  return failure === GIVEN_UP;
}

/** The message has left, but nobody knows what became of it. */
export function isAnswerLost(failure: unknown): boolean {
  return failure instanceof CutReply || LOST.includes(failure);
}

/** What was caught, in words: transport and services reject with texts, the platform with errors. */
export function failureText(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure ?? '');
}

/**
 * Why a change failed, behind `failed`. Where the answer was lost the change may have been made all the same:
 * the user is told so instead, and the page reads again.
 */
export function changeFailureText(failure: unknown, failed = ''): string {
  return isAnswerLost(failure) ? textsOf(texts).unknown : failed + failureText(failure);
}

/**
 * For what a change reads before it writes: when that fails, nothing was sent, and no answer to the change is
 * lost. `told` stands before the reason.
 */
export function notSent(failure: unknown, told = ''): never {
  if (isGivenUp(failure)) throw failure;
  throw new Error(told + failureText(failure));
}
