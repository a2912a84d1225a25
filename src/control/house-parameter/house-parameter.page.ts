/*
 * Shows a button for each curtain motor and opens the setup page for the chosen one. Names are
 * loaded when the page opens; labels and the disabled state are both worked out from them, so a
 * button cannot be pressed before its name is there. The button for the system parameters takes
 * the same way with the first motor.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { nameAt } from '@core/outputs/names';
import { CURTAINS, Curtain } from '@core/outputs/outputs';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';

/** Lists the curtain motors of a zone under the controller's own names. */
@Component({
  selector: 'app-house-parameter',
  imports: [IonContent, NamingNoticeComponent, PageHeaderComponent],
  providers: [DEVICE_PAGE],
  template: `
    <app-page-header heading=" 温室参数" (back)="nav.back()" />
    <ion-content>
      <div class="page">
        <h2>系统参数</h2>
        <nav>
          <button
            type="button"
            class="wide"
            [disabled]="!hasName(motors[0]!)"
            (click)="onSetup(motors[0]!)"
          >
            系统参数
          </button>
        </nav>
        <h2>幕布参数</h2>
        <app-naming-notice [isAwaited]="true" />
        <nav>
          @for (motor of motors; track motor.motor) {
            <button type="button" [disabled]="!hasName(motor)" (click)="onSetup(motor)">
              {{ nameOf(motor) }}
            </button>
          }
        </nav>
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class HouseParameterPage {
  protected readonly nav = inject(NavController);
  private readonly page = inject(DevicePage);

  /**
   * The template takes motors[0] for the system parameters, so the list must not be empty and its
   * first entry matters.
   */
  protected readonly motors = CURTAINS;

  constructor() {
    this.page.whenOpened(() => void this.page.loadNames());
  }

  protected nameOf({ nameIndex }: Curtain): string {
    return nameAt(this.page.toldNames().devices, nameIndex);
  }

  /** Nobody can tell which motor an unnamed one is. */
  protected hasName({ nameIndex }: Curtain): boolean {
    // A missing name and one of blanks only both count as no name, since trim leaves an empty
    // string.
    return !!this.page.toldNames().devices[nameIndex]?.trim();
  }

  protected onSetup(motor: Curtain): void {
    const { name: DName, type: DType } = this.page.device();
    // Two names and two types travel together: name and type belong to the motor, DName and DType
    // to the device.
    const place = { name: this.nameOf(motor), type: motor.motor, DName, DType };
    this.page.forward('/set-net', place);
  }
}
