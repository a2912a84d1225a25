import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { distinctUntilChanged, filter, firstValueFrom, map } from 'rxjs';
import { jumpTarget } from './jump-target';

/** Lets an outside link open a page of the app behind the one that provides this. */
@Injectable()
export class Jump {
  private readonly router = inject(Router);
  private readonly nav = inject(NavController);

  constructor() {
    // The same parameter comes again when the user comes back: that is no new jump.
    inject(ActivatedRoute)
      .queryParamMap.pipe(
        map((query) => query.get('jmp')),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((jmp) => {
        if (jmp) void this.follow(jmp);
      });
  }

  /** Waits until the page that asks is in the history. */
  private async follow(jmp: string): Promise<void> {
    const routes = this.router.config.map((route) => route.path ?? '');
    const target = jumpTarget(jmp, routes);
    if (!target) return;
    if (this.router.currentNavigation()) {
      const ends = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
      await firstValueFrom(ends);
    }
    // Behind the route the address may hand over a password.
    console.log(`To jump[${target.slice(1).split('?')[0]}]`);
    await this.nav.navigateForward(target);
  }
}
