import { signal } from '@angular/core';

/** Questions to all sites that belong together and can be cancelled together. */
export class Round {
  active = true;

  constructor(
    readonly group: string,
    private readonly newest: Map<string, Round>,
  ) {}

  /** To be called before a device is asked; tells later whether the answer still counts. */
  ask(series: string): () => boolean {
    this.newest.set(series, this);
    return () => this.active && this.newest.get(series) === this;
  }
}

export interface Loading {
  round: Round;
  completed: number;
  total: number;
}

/**
 * Rounds may overlap: a slow device must not hold up the others. Of two rounds that ask the same device
 * the newer one counts, and none outlives its deadline.
 */
export class StatusRounds {
  /** How far the newest round with a shown progress has come. */
  readonly loading = signal<Loading | undefined>(undefined);
  private readonly running = new Map<Round, ReturnType<typeof setTimeout>>();
  private readonly newest = new Map<string, Round>();
  private started = 0;

  constructor(private readonly cancelRequests: (group: string) => void) {}

  /** Without a total the round runs unseen. */
  async run(
    work: (round: Round) => Promise<unknown>,
    { deadlineMs, total = 0 }: { deadlineMs: number; total?: number },
  ): Promise<void> {
    const round = new Round(`home-page-inquiry-${++this.started}`, this.newest);
    const deadline = setTimeout(() => this.end(round), deadlineMs);
    this.running.set(round, deadline);
    if (total > 0) this.loading.set({ round, completed: 0, total });
    try {
      await work(round);
    } finally {
      this.end(round);
    }
  }

  advance(round: Round, count: number): void {
    this.loading.update((loading) =>
      loading?.round === round
        ? { ...loading, completed: Math.min(loading.total, loading.completed + count) }
        : loading,
    );
  }

  cancelAll(): void {
    for (const round of [...this.running.keys()]) this.end(round);
    this.newest.clear();
  }

  private end(round: Round): void {
    if (!round.active) return;
    round.active = false;
    clearTimeout(this.running.get(round));
    this.running.delete(round);
    if (this.loading()?.round === round) this.loading.set(undefined);
    this.cancelRequests(round.group);
  }
}

/** Two machines are asked at a time, each in up to two exchanges of 12 seconds. */
export function roundDeadline(machines: number): number {
  return Math.min(60_000, Math.max(13_000, Math.ceil(machines / 2) * 24_000 + 1000));
}

/** Starts two machines further on each time, so that none is always the last to be asked. */
export function rotated<T>(items: readonly T[], round: number): T[] {
  const start = items.length > 1 ? (round * 2) % items.length : 0;
  return [...items.slice(start), ...items.slice(0, start)];
}
