import type { Channel } from './exchange';

export type Match =
  string | RegExp | { code?: string; series?: string; channel?: Channel; message?: RegExp };

export interface Action {
  reply?: string | ((message: string, next: () => Promise<string>) => string | Promise<string>);
  /** How long the reply is held back; Infinity for a peer that never answers. */
  delayMs?: number;
  /** An HTTP status instead of an answer. */
  status?: number;
  /** How many messages the rule applies to; all when it is left out. */
  times?: number;
  /** A SOAP fault under a success status. */
  fault?: boolean;
  /** A SOAP answer without a return value. */
  noReturn?: boolean;
}

export type Outcome =
  | { kind: 'reply'; text: string }
  | { kind: 'status'; status: number }
  | { kind: 'fault' }
  | { kind: 'noReturn' };

interface Incoming {
  channel: Channel;
  series: string;
  message: string;
  code: string;
}

interface Rule {
  match: Match;
  action: Action;
  left: number;
}

function applies(match: Match, incoming: Incoming): boolean {
  if (typeof match === 'string') return incoming.message.startsWith(match);
  if (match instanceof RegExp) return match.test(incoming.message);
  return (
    (match.code === undefined || match.code === incoming.code) &&
    (match.series === undefined || match.series === incoming.series) &&
    (match.channel === undefined || match.channel === incoming.channel) &&
    (match.message === undefined || match.message.test(incoming.message))
  );
}

function wait(milliseconds: number): Promise<void> {
  if (milliseconds === Infinity) return new Promise(() => undefined);
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** Replies that a test has changed, delayed or failed; the newest rule that applies wins. */
export class Rules {
  private rules: Rule[] = [];

  add(match: Match, action: Action): () => void {
    const rule = { match, action, left: action.times ?? Infinity };
    this.rules.unshift(rule);
    return () => (this.rules = this.rules.filter((other) => other !== rule));
  }

  async run(incoming: Incoming, answer: () => string): Promise<Outcome> {
    const rule = this.rules.find((one) => one.left > 0 && applies(one.match, incoming));
    if (!rule) return { kind: 'reply', text: answer() };
    rule.left--;
    const { reply, delayMs, status, fault, noReturn } = rule.action;
    let outcome: Outcome;
    if (status !== undefined) outcome = { kind: 'status', status };
    else if (fault) outcome = { kind: 'fault' };
    else if (noReturn) outcome = { kind: 'noReturn' };
    else if (typeof reply === 'function') {
      const text = await reply(incoming.message, async () => answer());
      outcome = { kind: 'reply', text };
    } else outcome = { kind: 'reply', text: reply ?? answer() };
    if (delayMs) await wait(delayMs);
    return outcome;
  }
}
