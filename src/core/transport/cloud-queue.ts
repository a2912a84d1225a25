import { HttpAnswer, HttpError, HttpRequest, PendingRequest } from './http';

/** How urgent a message is. Where connections are few, the higher rank goes first. */
export const RANK = { poll: 0, query: 1, command: 2 } as const;

export type Rank = (typeof RANK)[keyof typeof RANK];

/** Browsers open at most so many connections to one host. */
const CONNECTIONS = 6;
/** Polls and queries leave one connection to commands, and to what the app itself loads. */
const FOR_QUERIES = CONNECTIONS - 1;
/** At most so many queries wait for one site, so that a silent one leaves connections for the others. */
const QUERIES_PER_SITE = 4;

/** How long a poll may be under way before it gives way to others: in its first turn, its second and so on. */
const SHORT_TURN_MS = 500;
const TURNS_MS = [SHORT_TURN_MS, 2000, 8000];
/** Each time that so many polls have given way and none was answered, the shortest turn doubles. */
const MANY = 20;
/** From this turn on, a poll counts as long. */
const LONG_TURN = 2;
/** At most so many long polls at a time: the other connections are for sites that answer. */
const LONG_TURNS = 3;

/** A silent site is not polled for this time, then for twice as long, and so on. */
const REST_MS = 30_000;
/** Less than the slowest polling round of a page, so that a site that is back shows within two rounds. */
const LONGEST_REST_MS = 110_000;

/** What is known of a site's answers. */
interface Habit {
  answeredAt: number;
  /** The turn with which the site's next poll begins: the sooner the site answers, the earlier the turn. */
  turn: number;
  /** How many times in a row the site was found silent. */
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
  /** The request under way; undefined while the message waits for a connection. */
  sent?: PendingRequest | undefined;
  sentAt: number;
  firstSentAt: number;
  isTurnOver: boolean;
  turnTimer?: ReturnType<typeof setTimeout>;
  /** How long a poll was under way in its earlier turns. */
  spentMs: number;
}

/**
 * The queue of all messages to the cloud. Commands leave at once, and people's queries before the polls that
 * pages repeat by themselves. Polls take turns, so that sites which do not answer hold up nobody.
 */
export class CloudQueue {
  private readonly waiting = new Set<Errand>();
  private readonly underWay = new Set<Errand>();
  private readonly habits = new Map<string, Habit>();
  private answeredAt = 0;
  /** A running average of how long answered polls take. */
  private usualMs = 0;
  /** How many polls have given way since one was answered. */
  private inVain = 0;

  /** Sends a message in its turn. A poll to a site that has been silent may fail at once, with "silent". */
  send(site: string, rank: Rank, request: HttpRequest): Pick<PendingRequest, 'answer' | 'abort'> {
    const habit = this.habitOf(site);
    // A person who opens a silent site wants to see whether it is back.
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
    // A page polls all its sites in one go. Once all are queued, those that are likely to answer leave first.
    if (rank === RANK.poll) queueMicrotask(() => this.advance());
    else this.advance();
    return { answer, abort: (failure) => this.giveUp(errand, failure) };
  }

  /** Lets silent sites be polled again at once: somebody wants to know how all sites are now. */
  wake(): void {
    for (const habit of this.habits.values()) habit.restsUntil = 0;
  }

  private giveUp(errand: Errand, failure: HttpError['failure'] = 'abort'): void {
    errand.settle(Promise.reject(new HttpError(failure)));
    this.waiting.delete(errand);
    this.recall(errand);
    this.advance();
  }

  /** Sends the messages that may leave: the most urgent first, and of these the likeliest to be answered soon. */
  private advance(): void {
    const inOrder = [...this.waiting].sort(
      (a, b) => b.rank - a.rank || likelyTurns(a.habit) - likelyTurns(b.habit),
    );
    for (const errand of inOrder) if (this.makeRoomFor(errand)) this.start(errand);
  }

  /** Makes others give way where necessary. Returns false when the message has to go on waiting. */
  private makeRoomFor(errand: Errand): boolean {
    // One poll at a time may exceed its turn: where all sites are slow, its answer soon tells how slow.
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

  /** Frees the message's connection. The time that a poll has used in vain counts against its time limit. */
  private recall(errand: Errand): void {
    const { sent } = errand;
    if (!sent) return;
    clearTimeout(errand.turnTimer);
    this.underWay.delete(errand);
    errand.sent = undefined;
    if (errand.rank === RANK.poll) errand.spentMs += Date.now() - errand.sentAt;
    sent.abort();
  }

  /**
   * Returns the time within which a site that answers at all is likely to do so. It grows while no poll is
   * answered: then all sites may be slow.
   */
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
    // A site that has answered another message meanwhile is there. Where no site has, the line is down.
    if (habit.answeredAt >= firstSentAt || this.answeredAt < firstSentAt) return;
    habit.restsUntil = Date.now() + Math.min(REST_MS * 2 ** habit.misses++, LONGEST_REST_MS);
    habit.turn = LONG_TURN;
  }
}

/**
 * Ranks a site for the order of messages: the lower, the sooner it is likely to answer. A site that has
 * answered before is likely to do so again, even if it was late for once.
 */
function likelyTurns({ turn, answeredAt }: Habit): number {
  return answeredAt ? turn : 2 * turn;
}

/** Returns the limits that a message has to keep: how many may be under way at once, and which ones count. */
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
