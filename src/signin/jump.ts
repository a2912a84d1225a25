import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { jumpTarget } from './jump-target';

/** Lets an outside link open a page of the app behind the first one. */
@Injectable({ providedIn: 'root' })
export class Jump {
  private readonly router = inject(Router);
  private readonly nav = inject(NavController);

  /** Waits until the page that asks is in the history, so that the user can come back to it. */
  async follow(jmp: string): Promise<void> {
    const routes = this.router.config.map((route) => route.path ?? '');
    const target = jumpTarget(jmp, routes);
    if (!target) return;
    if (this.router.currentNavigation()) {
      await firstValueFrom(
        this.router.events.pipe(filter((event) => event instanceof NavigationEnd)),
      );
    }
    console.log(`To jump[${target.slice(1)}]`);
    await this.nav.navigateForward(target);
  }
}
