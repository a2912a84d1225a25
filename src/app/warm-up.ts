import { Injectable, inject } from '@angular/core';
import { PreloadingStrategy, Route, Router } from '@angular/router';
import { EMPTY, Observable, catchError, switchMap, timer } from 'rxjs';

/** What the page itself asks its device for goes first. */
const DELAY_MS = 2000;

/**
 * The signal is weak in a greenhouse: pages that command come with the one that leads to them, whose route their
 * own names as `data.from`.
 */
@Injectable({ providedIn: 'root' })
export class WarmUp implements PreloadingStrategy {
  private readonly router = inject(Router);

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    const from: unknown = route.data?.['from'];
    const [, room] = this.router.url.split(/[/?]/);
    if (!from || from !== room) return EMPTY;
    // If they don't come now, they do when they are opened.
    return timer(DELAY_MS).pipe(
      switchMap(load),
      catchError(() => EMPTY),
    );
  }
}
