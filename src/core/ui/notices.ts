import { computed, signal } from '@angular/core';
import { outerWindow } from '../outermost';

interface Notice {
  readonly text: string;
  readonly leftMs: number;
}

/** Notices that disappear by themselves. The newest one is shown, and after it those that it has covered. */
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

  /** Stops the time of the notice on screen, which is about to be covered. */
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

/** The notices of this window, for the app's root component. */
export const ownNotices: Pick<Notices, 'shown' | 'close'> = own;

/**
 * Shows a notice. A page in a frame shows it in the window around the frame, which may be small or hidden by
 * now.
 */
export function tellInPassing(text: string, milliseconds: number): void {
  const { notices = own } = (outerWindow() ?? window) as NoticeKeeper;
  notices.tell(text, milliseconds);
}
