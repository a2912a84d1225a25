import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { Params } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/** What browsers tell of their history. Older ones don't: there no page is known to lie before. */
interface BrowserHistory {
  readonly currentEntry: NavigationHistoryEntry | null;
  entries(): NavigationHistoryEntry[];
}

/** The way back from a page by its own arrow. The phone's back key shall not open again what was left by it. */
@Injectable({ providedIn: 'root' })
export class WayBack {
  private readonly nav = inject(NavController);
  private readonly location = inject(Location);

  /** A step back where the page lies just before; otherwise it opens in this one's place. */
  to(path: string, queryParams: Params = {}): void {
    // Ionic's own way back to a page that is not open would close all beneath, the hub with its edits too.
    if (liesBefore(path, queryParams)) {
      this.nav.setDirection('forward', true, 'back');
      this.location.back();
      return;
    }
    const way = { queryParams, replaceUrl: true, animationDirection: 'back' } as const;
    void this.nav.navigateForward(path, way);
  }
}

/** Whether a step back in the browser's history leads there. */
export function liesBefore(path: string, queryParams: Params): boolean {
  const { navigation } = window as { navigation?: BrowserHistory };
  // Frames have one history together: a step back might be taken in another one.
  if (!navigation?.currentEntry || window.parent !== window) return false;
  const before = navigation.entries()[navigation.currentEntry.index - 1];
  if (!before?.url || !before.sameDocument) return false;
  const [page, query] = new URL(before.url).hash.slice(1).split('?');
  const known = new URLSearchParams(query);
  // A zone's state is handed over for a page that has none yet.
  const { data: _, ...asked } = queryParams;
  return (
    page === path &&
    Object.entries(asked).every(([key, value]) => (known.get(key) ?? '') === String(value ?? ''))
  );
}
