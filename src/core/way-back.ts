import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { Params } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/** The part of the browser's Navigation API that is used here. Older browsers lack it. */
interface BrowserHistory {
  readonly currentEntry: NavigationHistoryEntry | null;
  entries(): NavigationHistoryEntry[];
}

/** Leads back from a page by its own arrow. The phone's back key must not open the left page again after that. */
@Injectable({ providedIn: 'root' })
export class WayBack {
  private readonly nav = inject(NavController);
  private readonly location = inject(Location);

  /** Takes a step back if the page lies just before in the history, otherwise opens it in place of the present one. */
  to(path: string, queryParams: Params = {}): void {
    // Ionic's navigateBack to a page that is not open would close all pages beneath, also a hub with unsaved edits.
    if (liesBefore(path, queryParams)) {
      this.nav.setDirection('forward', true, 'back');
      this.location.back();
      return;
    }
    const way = { queryParams, replaceUrl: true, animationDirection: 'back' } as const;
    void this.nav.navigateForward(path, way);
  }
}

/** Tells whether a step back in the browser's history leads to the page. */
export function liesBefore(path: string, queryParams: Params): boolean {
  const { navigation } = window as { navigation?: BrowserHistory };
  // Frames share one history: the step back might be taken in another frame.
  if (!navigation?.currentEntry || window.parent !== window) return false;
  const before = navigation.entries()[navigation.currentEntry.index - 1];
  if (!before?.url || !before.sameDocument) return false;
  const [page, query] = new URL(before.url).hash.slice(1).split('?');
  const known = new URLSearchParams(query);
  // `data` hands the zone's state to a newly opened page, and does not tell pages apart.
  const { data: _, ...asked } = queryParams;
  return (
    page === path &&
    Object.entries(asked).every(([key, value]) => (known.get(key) ?? '') === String(value ?? ''))
  );
}
