import { Injectable } from '@angular/core';

let instances = 0;

/** Tells on the console how long a page takes from stage to stage. */
@Injectable()
export class PageTrace {
  private readonly id = ++instances;

  log(stage: string, detail: Record<string, unknown> = {}): void {
    const line = { id: this.id, stage, time: Date.now(), detail };
    console.log(`[PERF][house-detail] ${JSON.stringify(line)}`);
  }
}
