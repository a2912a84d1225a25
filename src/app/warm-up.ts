import { Injectable, inject } from '@angular/core';
import { PreloadingStrategy, Route, Router } from '@angular/router';
import { EMPTY, Observable, catchError, switchMap, timer } from 'rxjs';

/** Gives the queries of the page on screen a head start. */
const DELAY_MS = 2000;

/**
 * Loads the pages with commands early, as the signal may be weak in the greenhouse. A route names in `data.from` the
 * page that leads to it, and is loaded when that page is open.
 */
@Injectable({ providedIn: 'root' })
export class WarmUp implements PreloadingStrategy {
  private readonly router = inject(Router);

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    const from: unknown = route.data?.['from'];
    const [, room] = this.router.url.split(/[/?]/);
    if (!from || from !== room) return EMPTY;
    // A page that can't be loaded now is tried again when it is opened.
    return timer(DELAY_MS).pipe(
      switchMap(load),
      catchError(() => EMPTY),
    );
  }
}
