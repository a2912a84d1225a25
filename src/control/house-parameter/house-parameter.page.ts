import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { nameAt } from '@core/outputs/names';
import { Curtain, CurtainField, outputOf } from '@core/outputs/outputs';
import { ConfigFileQueryService } from '@core/services/config-files';
import { NameConfigService } from '@core/services/name-config';
import { deviceQueryParams, readDeviceQuery } from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { TransportService } from '@core/transport/transport.service';
import { PageHeaderComponent } from '@core/ui/page-header.component';

const ORDER: readonly CurtainField[] = [
  'outnet',
  'innet',
  'keepwarm',
  'side',
  'sky',
  'keepwarm2',
  'ext1',
  'ext2',
  'spare1',
  'spare2',
  'spare3',
];

/** Lists the curtain motors of a zone under the controller's own names. */
@Component({
  selector: 'app-house-parameter',
  imports: [IonContent, IonButton, PageHeaderComponent],
  providers: [TransportService, ConfigFileQueryService, NameConfigService],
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
  private readonly session = inject(HouseSession);
  private readonly names = inject(NameConfigService);

  protected readonly motors = ORDER.map((field): Curtain => outputOf(field));
  private zone = readDeviceQuery(inject(ActivatedRoute).snapshot.queryParamMap);

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.zone = readDeviceQuery(query);
        this.session.setDevseSsion(this.zone);
        this.names.AndLoadNameConfig().catch(() => undefined);
      });
  }

  protected nameOf({ nameIndex }: Curtain): string {
    return nameAt(this.session.getDeviceName(), nameIndex);
  }

  protected onSetup(motor: Curtain): void {
    const queryParams = deviceQueryParams({
      ...this.zone,
      name: this.nameOf(motor),
      type: motor.motor,
    });
    void this.nav.navigateForward('/set-net', { queryParams });
  }
}
