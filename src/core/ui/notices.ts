import { computed, signal } from '@angular/core';
import { outerWindow } from '../outermost';

interface Notice {
  readonly text: string;
  readonly leftMs: number;
}

/** What the app tells in passing. One notice at a time: the newest, then what it has covered. */
export class Notices {
  private readonly all = signal<readonly Notice[]>([]);
  readonly shown = computed(() => this.all().at(-1)?.text);
  private timer?: ReturnType<typeof setTimeout>;
  private shownAt = 0;

  tell(text: string, milliseconds: number): void {
    this.pause();
    this.all.update((all) => [
      ...all.filter((notice) => notice.text !== text),
      { text, leftMs: milliseconds },
    ]);
    this.resume();
  }

  close(): void {
    clearTimeout(this.timer);
    this.all.update((all) => all.slice(0, -1));
    this.resume();
  }

  /** The time of a covered notice does not run. */
  private pause(): void {
    clearTimeout(this.timer);
    const spentMs = Date.now() - this.shownAt;
    this.all.update((all) =>
      all.map((notice, i) =>
        i === all.length - 1 ? { ...notice, leftMs: notice.leftMs - spentMs } : notice,
      ),
    );
  }

  private resume(): void {
    const notice = this.all().at(-1);
    this.shownAt = Date.now();
    if (notice) this.timer = setTimeout(() => this.close(), Math.max(0, notice.leftMs));
  }
}

type NoticeKeeper = Window & { notices?: Pick<Notices, 'tell'> };

const own = new Notices();
if (globalThis.window) (window as NoticeKeeper).notices = own;

/** Those of this window, for the app's root. */
export const ownNotices: Pick<Notices, 'shown' | 'close'> = own;

/** A frame may be small, or out of sight by now: its page tells in the window around it. */
export function tellInPassing(text: string, milliseconds: number): void {
  const { notices = own } = (outerWindow() ?? window) as NoticeKeeper;
  notices.tell(text, milliseconds);
}
