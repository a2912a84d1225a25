import { HttpAnswer, HttpError, HttpRequest, PendingRequest } from './http';

/** What a message is worth where connections are few; the higher goes first. */
export const RANK = { poll: 0, query: 1, command: 2 } as const;

export type Rank = (typeof RANK)[keyof typeof RANK];

/** Browsers hold so many connections to one host. */
const CONNECTIONS = 6;
/** One is left to commands, and to what the app itself loads. */
const FOR_QUERIES = CONNECTIONS - 1;
/** However much a silent site is asked, others can be asked beside it. */
const QUERIES_PER_SITE = 4;

/** How long a poll may take before it gives way to others, at its first turn, its second and so on. */
const SHORT_TURN_MS = 500;
const TURNS_MS = [SHORT_TURN_MS, 2000, 8000];
/** When so many have given way with no answer to any, all turns become twice as long. */
const MANY = 20;
/** From this turn on, only so many polls at a time: the other connections are for those that answer. */
const LONG_TURN = 2;
const LONG_TURNS = 3;

/** A silent site is not polled for this time, then for twice as long, and so on. */
const REST_MS = 30_000;
/** Less than the slowest round of a page, so that a site that is back shows within two of them. */
const LONGEST_REST_MS = 110_000;

/** What is known of a site's answers. */
interface Habit {
  answeredAt: number;
  /** The turn that its polls have next: the sooner it answers, the earlier. */
  turn: number;
  /** Messages in a row without an answer. */
  misses: number;
  restsUntil: number;
}

/** A message to the cloud that waits for its connection or for its answer. */
interface Errand {
  readonly site: string;
  readonly habit: Habit;
  readonly rank: Rank;
  readonly request: HttpRequest;
  readonly settle: (answer: Promise<HttpAnswer>) => void;
  /** Undefined while it waits. */
  sent?: PendingRequest | undefined;
  sentAt: number;
  firstSentAt: number;
  isTurnOver: boolean;
  turnTimer?: ReturnType<typeof setTimeout>;
  /** For how long it was under way in its earlier turns. */
  spentMs: number;
}

/**
 * All messages to the cloud pass here. Commands leave at once. What people ask leaves before what pages
 * ask again and again; that takes turns, so that sites which do not answer hold up nobody.
 */
export class CloudQueue {
  private readonly waiting = new Set<Errand>();
  private readonly underWay = new Set<Errand>();
  private readonly habits = new Map<string, Habit>();
  private answeredAt = 0;
  /** How long polls take that are answered. */
  private usualMs = 0;
  /** Polls that have given way since the last answer. */
  private inVain = 0;

  /** Fails with "silent", with nothing sent, where a poll would only meet silence again. */
  send(site: string, rank: Rank, request: HttpRequest): Pick<PendingRequest, 'answer' | 'abort'> {
    const habit = this.habitOf(site);
    // Who opens a site wants to see whether it is back.
    if (rank !== RANK.poll) habit.restsUntil = 0;
    let settle!: Errand['settle'];
    const answer = new Promise<HttpAnswer>((resolve) => (settle = resolve));
    const errand: Errand = {
      site,
      rank,
      request,
      settle,
      habit,
      isTurnOver: false,
      sentAt: 0,
      firstSentAt: 0,
      spentMs: 0,
    };
    if (habit.restsUntil > Date.now()) settle(Promise.reject(new HttpError('silent')));
    else this.waiting.add(errand);
    // A page asks all its sites in one go: those that answer are to leave before those that may not.
    if (rank === RANK.poll) queueMicrotask(() => this.advance());
    else this.advance();
    return { answer, abort: (failure) => this.giveUp(errand, failure) };
  }

  /** Somebody wants to know how things are now: no site is left out any longer. */
  wake(): void {
    for (const habit of this.habits.values()) habit.restsUntil = 0;
  }

  private giveUp(errand: Errand, failure: HttpError['failure'] = 'abort'): void {
    errand.settle(Promise.reject(new HttpError(failure)));
    this.waiting.delete(errand);
    this.recall(errand);
    this.advance();
  }

  /** Sends what may leave: the most urgent first, then what is likely to be answered soon. */
  private advance(): void {
    const inOrder = [...this.waiting].sort(
      (a, b) => b.rank - a.rank || likelyTurns(a.habit) - likelyTurns(b.habit),
    );
    for (const errand of inOrder) if (this.makeRoomFor(errand)) this.start(errand);
  }

  /** Others may have to give way. False when too few of them do. */
  private makeRoomFor(errand: Errand): boolean {
    // One poll at a time may take longer: where all sites are slow, that is soon known by it.
    const patient = [...this.underWay].find((one) => one.isTurnOver);
    const givesWay = (one: Errand) =>
      one.rank < errand.rank ||
      (errand.rank === RANK.poll &&
        one.isTurnOver &&
        (one !== patient || one.site === errand.site));
    const yielding = new Set<Errand>();
    for (const [limit, isRival] of limitsOf(errand)) {
      const rivals = [...this.underWay].filter((one) => isRival(one) && !yielding.has(one));
      if (rivals.length < limit) continue;
      const [weakest] = rivals
        .filter(givesWay)
        .sort((a, b) => a.rank - b.rank || b.habit.turn - a.habit.turn);
      if (weakest) yielding.add(weakest);
      else if (errand.rank !== RANK.command) return false;
    }
    for (const one of yielding) {
      if (one.isTurnOver) this.inVain++;
      this.recall(one);
      this.waiting.add(one);
    }
    return true;
  }

  private start(errand: Errand): void {
    const { request, spentMs, habit, rank } = errand;
    const sent = new PendingRequest({ ...request, timeoutMs: request.timeoutMs - spentMs });
    errand.sent = sent;
    errand.sentAt = Date.now();
    errand.firstSentAt ||= errand.sentAt;
    this.waiting.delete(errand);
    this.underWay.add(errand);
    const turnMs = TURNS_MS[habit.turn] && Math.max(TURNS_MS[habit.turn]!, this.likelyMs());
    errand.isTurnOver = false;
    if (rank === RANK.poll && turnMs) {
      errand.turnTimer = setTimeout(() => {
        errand.isTurnOver = true;
        habit.turn++;
        this.advance();
      }, turnMs);
    }
    const ended = (note: () => void) => {
      if (errand.sent !== sent) return;
      note();
      this.recall(errand);
      errand.settle(sent.answer);
      this.advance();
    };
    sent.answer.then(
      () => ended(() => this.noteAnswer(errand)),
      (error) => ended(() => error.failure === 'timeout' && this.noteSilence(errand)),
    );
  }

  /** Frees the connection. What was under way for nothing counts against a poll's time limit. */
  private recall(errand: Errand): void {
    const { sent } = errand;
    if (!sent) return;
    clearTimeout(errand.turnTimer);
    this.underWay.delete(errand);
    errand.sent = undefined;
    if (errand.rank === RANK.poll) errand.spentMs += Date.now() - errand.sentAt;
    sent.abort();
  }

  /** Within this time sites answer that answer at all. Where none does for long, all may be slow. */
  private likelyMs(): number {
    return Math.max(2 * this.usualMs, SHORT_TURN_MS * 2 ** Math.floor(this.inVain / MANY));
  }

  private habitOf(site: string): Habit {
    const known = this.habits.get(site);
    if (known) return known;
    const habit = { answeredAt: 0, turn: 0, misses: 0, restsUntil: 0 };
    this.habits.set(site, habit);
    return habit;
  }

  private noteAnswer({ habit, rank, sentAt }: Errand): void {
    const now = Date.now();
    this.answeredAt = habit.answeredAt = now;
    habit.misses = habit.restsUntil = 0;
    if (rank !== RANK.poll) return;
    this.inVain = 0;
    habit.turn = TURNS_MS.filter((ms) => now - sentAt > ms).length;
    this.usualMs += (now - sentAt - this.usualMs) / (this.usualMs ? 4 : 1);
  }

  private noteSilence({ habit, firstSentAt }: Errand): void {
    // A site that answers other queries is there; where nobody answers, the line is down.
    if (habit.answeredAt >= firstSentAt || this.answeredAt < firstSentAt) return;
    habit.restsUntil = Date.now() + Math.min(REST_MS * 2 ** habit.misses++, LONGEST_REST_MS);
    habit.turn = LONG_TURN;
  }
}

/** Who has answered before is likely to do so again, even if it was late for once. */
function likelyTurns({ turn, answeredAt }: Habit): number {
  return answeredAt ? turn : 2 * turn;
}

/** How many others at most may be under way beside a message, and which. */
function limitsOf({
  site,
  rank,
  habit,
}: Errand): (readonly [number, (other: Errand) => boolean])[] {
  const atSite = (other: Errand) => other.site === site && other.rank === rank;
  if (rank === RANK.command) return [[CONNECTIONS, () => true]];
  if (rank === RANK.query) {
    return [
      [QUERIES_PER_SITE, atSite],
      [FOR_QUERIES, () => true],
    ];
  }
  const isLong = (other: Errand) => other.rank === RANK.poll && other.habit.turn >= LONG_TURN;
  return [
    [1, atSite],
    ...(habit.turn >= LONG_TURN ? [[LONG_TURNS, isLong] as const] : []),
    [FOR_QUERIES, () => true],
  ];
}
