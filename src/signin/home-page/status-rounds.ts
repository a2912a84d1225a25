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
 * the newer one counts.
 */
export class StatusRounds {
  /** How far the newest round with a shown progress has come. */
  readonly loading = signal<Loading | undefined>(undefined);
  private readonly running = new Set<Round>();
  private readonly newest = new Map<string, Round>();
  private started = 0;

  constructor(private readonly cancelRequests: (group: string) => void) {}

  /** Without a total the round runs unseen. */
  async run(work: (round: Round) => Promise<unknown>, total = 0): Promise<void> {
    const round = new Round(`home-page-inquiry-${++this.started}`, this.newest);
    this.running.add(round);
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
    for (const round of [...this.running]) this.end(round);
    this.newest.clear();
  }

  private end(round: Round): void {
    if (!round.active) return;
    round.active = false;
    this.running.delete(round);
    if (this.loading()?.round === round) this.loading.set(undefined);
    this.cancelRequests(round.group);
  }
}
