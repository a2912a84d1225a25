import { Component, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { HouseSession } from '@core/session/house-session';
import { CommandDirective } from '@core/ui/command.directive';
import { IconComponent } from '@core/ui/icon.component';
import { restart } from '@core/ui/restart';
import { ENTRY_PATH, PRIVILEGED_USERS } from '@settings';
import { VIEW_MODE_LABELS, ViewMode, ViewModeChoice } from './view-mode';

/** The home page's menu. */
@Component({
  selector: 'app-home-detail-menu',
  imports: [CommandDirective, IconComponent],
  templateUrl: './home-detail-menu.component.html',
  styleUrl: './home-detail-menu.component.scss',
})
export class HomeDetailMenuComponent {
  private readonly popovers = inject(PopoverController);
  private readonly nav = inject(NavController);
  private readonly viewMode = inject(ViewModeChoice);

  protected readonly currentViewMode = this.viewMode.mode;
  protected readonly labels = VIEW_MODE_LABELS;
  protected readonly modes = Object.keys(VIEW_MODE_LABELS) as ViewMode[];
  protected readonly isViewModeMenuOpen = signal(false);
  /** Only the first two may register others. */
  protected readonly isShowRegist = PRIVILEGED_USERS.slice(0, 2).includes(
    inject(HouseSession).basesession.usercode,
  );

  protected toggleViewModeMenu(): void {
    this.isViewModeMenuOpen.update((open) => !open);
  }

  protected async setHomeViewMode(mode: ViewMode): Promise<void> {
    this.viewMode.choose(mode);
    await this.close();
  }

  protected async goto(route: string): Promise<void> {
    await this.close();
    await this.nav.navigateForward(route);
  }

  /** Starts the app again at its sign-in page. */
  protected async exit(): Promise<void> {
    await this.close();
    restart(() => {
      window.opener = null;
      location.assign(ENTRY_PATH);
    });
  }

  protected async close(): Promise<void> {
    await this.popovers.dismiss();
  }
}
