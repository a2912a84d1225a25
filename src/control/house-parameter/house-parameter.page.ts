import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { nameAt } from '@core/outputs/names';
import { CURTAINS, Curtain } from '@core/outputs/outputs';
import { HouseSession } from '@core/session/house-session';
import { PageHeaderComponent } from '@core/ui/page-header.component';

/** Lists the curtain motors of a zone under the controller's own names. */
@Component({
  selector: 'app-house-parameter',
  imports: [IonContent, IonButton, PageHeaderComponent],
  providers: [DEVICE_PAGE],
  template: `
    <app-page-header heading=" 温室参数" (back)="nav.back()" />
    <ion-content>
      <main>
        <h2>系统参数</h2>
        <ion-button class="wide" (click)="onSetup(motors[0]!)">系统参数</ion-button>
        <h2>幕布参数</h2>
        @for (motor of motors; track motor.motor) {
          <ion-button fill="outline" (click)="onSetup(motor)">{{ nameOf(motor) }}</ion-button>
        }
      </main>
    </ion-content>
  `,
  styles: `
    main {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: var(--app-space-m);
      max-width: var(--app-form-width);
      margin: 0 auto;
      padding: var(--app-space-m);
    }
    h2,
    .wide {
      grid-column: 1 / -1;
    }
    h2 {
      margin: var(--app-space-s) 0 0;
      font-size: var(--app-font-large);
    }
    ion-button {
      min-height: var(--app-touch-large);
      margin: 0;
      font-size: var(--app-font);
      white-space: normal;
    }
  `,
})
export class HouseParameterPage {
  protected readonly nav = inject(NavController);
  private readonly page = inject(DevicePage);
  private readonly session = inject(HouseSession);

  protected readonly motors = CURTAINS;

  constructor() {
    this.page.whenOpened(() => this.page.loadNames());
  }

  protected nameOf({ nameIndex }: Curtain): string {
    return nameAt(this.session.getDeviceName(), nameIndex);
  }

  protected onSetup(motor: Curtain): void {
    this.page.forward('/set-net', { name: this.nameOf(motor), type: motor.motor });
  }

  ionViewWillEnter(): void {
    this.page.enter();
  }
}
