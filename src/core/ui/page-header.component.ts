import { Component, computed, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { DevicePage } from '../device-page';
import { common } from '../i18n/common';
import { textsOf } from '../i18n/language';
import { Visit } from '../visit';
import { CommandDirective } from './command.directive';
import { IconComponent } from './icon.component';

/**
 * The bar at the top of a page. Content of the component, such as the page's own buttons, stands at the bar's
 * end. On a device's page the bar says which greenhouse and zone the page is for.
 */
@Component({
  selector: 'app-page-header',
  imports: [
    CommandDirective,
    IonHeader,
    IonToolbar,
    IonButtons,
    IonButton,
    IonTitle,
    IconComponent,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        @if (showBack()) {
          <ion-buttons slot="start">
            <ion-button [appCommand]="goBack" aria-label="返回 / Back">
              <app-icon name="back" />{{ backText() }}
            </ion-button>
          </ion-buttons>
        }
        @if (heading()) {
          <ion-title>
            <span>{{ heading() }}</span>
            @if (device(); as device) {
              <small
                ><span class="name">{{ device.name }}</span
                >{{ zone() }}
                @if (isOld()) {
                  <b>{{ old }}</b>
                }
              </small>
            }
          </ion-title>
        }
        <ion-buttons slot="end"><ng-content /></ion-buttons>
      </ion-toolbar>
    </ion-header>
  `,
  styles: `
    :host {
      display: block;
      z-index: 10;
    }
    ion-title {
      padding-block: var(--app-space-xs);
    }
    span {
      display: block;
      line-height: 1.2;
      white-space: normal;
    }
    small {
      display: flex;
      color: var(--app-text-soft);
      font-size: var(--app-font-small);
      font-weight: normal;
      line-height: 1.3;
    }
    /* A long name is cut, the zone's number never. */
    .name {
      overflow: hidden;
      line-height: inherit;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    b {
      margin-inline-start: var(--app-space-s);
      color: var(--app-trouble);
      white-space: nowrap;
    }
  `,
})
export class PageHeaderComponent {
  readonly heading = input.required<string>();
  readonly showBack = input(true);
  /** Text beside the arrow, and part of the back button */
  readonly backText = input('');
  /**
   * Whether the page shows old values of its device. The mark stands in the bar, where it moves nothing on the
   * page.
   */
  readonly isOld = input(false);
  protected readonly old = textsOf(common).old;
  readonly back = output();
  /**
   * For `appCommand`, which ignores the second half of a double tap: that half would hit the page beneath and
   * leave that one, too.
   */
  protected readonly goBack = () => this.back.emit();

  private readonly page = inject(DevicePage, { optional: true });
  protected readonly device = computed(() => {
    const device = this.page?.device();
    // The heading of a machine's own page is the machine's name already.
    return device?.name === this.heading() && !device.serial ? undefined : device;
  });
  protected readonly zone = computed(() => {
    const serial = this.device()?.serial;
    return serial ? `-${serial}${textsOf(common).zone}` : '';
  });

  constructor() {
    const visit = inject(Visit, { optional: true });
    if (visit) visit.heading = this.heading;
  }
}
