import { Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NoticeComponent } from '@core/ui/notice.component';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet, NoticeComponent],
  template: `
    <ion-app><ion-router-outlet [attr.aria-busy]="isOpeningPage()" /></ion-app>
    <app-notice />
  `,
})
export class AppComponent {
  private readonly router = inject(Router);
  /** True while the code of a new page is loaded. The old page still stands there then. */
  protected readonly isOpeningPage = computed(() => this.router.currentNavigation() !== null);
}
