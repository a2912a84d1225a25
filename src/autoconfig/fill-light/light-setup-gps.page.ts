/*
 * Shows the position remembered for the current device and lets the user ask for a new one.
 * Opening the page loads the record from this browser's localStorage; the button calls locate(),
 * shows the result and stores it under the device. The numbers and the map address both follow the
 * position signal, so setting it is enough to update the view.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { failureText } from '@core/failure';
import { FrameComponent } from '@core/ui/frame.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { Position, locate, mapAddress, remember, remembered } from './device-position';
import { feed_light_config } from './feed-light-config.texts';

/** Where the device stands on earth: found by the phone beside it, and remembered there. */
@Component({
  selector: 'app-light-setup-gps',
  imports: [IonButton, IonContent, FrameComponent, PageHeaderComponent],
  template: `
    <app-page-header [heading]="uis.light_GPS" (back)="page.back('feed-light-config')" />
    <ion-content>
      <div class="page">
        <ion-button size="large" [disabled]="isLocating()" (click)="getGPS()">
          {{ isLocating() ? '定位中...' : uis.refresh }}
        </ion-button>
        @if (position(); as found) {
          @if (mapUrl(); as address) {
            <app-frame label="GPS地图" [address]="address" />
          }
          <section class="card">
            <p>纬度：{{ found.latitude }}</p>
            <p>经度：{{ found.longitude }}</p>
          </section>
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    app-frame {
      height: 55vw;
      max-height: 60vh;
    }
  `,
  providers: [CONFIG_PAGE],
})
export class LightSetupGPSPage {
  private readonly message = inject(AlertToastPresenter);
  protected readonly page = inject(ConfigPage);

  protected readonly uis = textsOf(feed_light_config);
  protected readonly isLocating = signal(false);
  protected readonly position = this.page.perDevice<Position | undefined>(() => undefined);
  /** Greenhouses often have no way to the internet: then the numbers alone are shown. */
  protected readonly mapUrl = computed(() => {
    // navigator.onLine is no signal: it is looked at when the position changes, not when the
    // connection does.
    const position = this.position();
    return position && navigator.onLine ? mapAddress(position) : undefined;
  });

  constructor() {
    this.page.whenOpened(() => this.loadStoredGPS());
  }

  private loadStoredGPS(): void {
    try {
      // A device without a record gives undefined, which hides the map and the numbers. A record
      // that is no valid JSON throws, and the failure is shown as a message.
      this.position.set(remembered(this.page.device()));
    } catch (failure) {
      void this.message.mention('GPS读取失败', failureText(failure));
    }
  }

  /** A position that comes late is remembered for the device that it was asked for. */
  protected async getGPS(): Promise<void> {
    if (this.isLocating()) return;
    // The device and the moment are both taken before the wait, because another device may be
    // current by the time the position arrives.
    const device = this.page.device();
    const isCurrent = this.page.moment();
    // Failures are reported only while the user is still where the request was made.
    const say = (header: string, failure: unknown) => {
      if (isCurrent()) void this.message.mention(header, failureText(failure));
    };
    this.isLocating.set(true);
    // `say` returns nothing, so a failed request leaves the position undefined, and the next line
    // still runs and frees the button.
    const position = await locate().catch((failure) => say('GPS定位失败', failure));
    this.isLocating.set(false);
    if (!position) return;
    // Shown before it is stored, so the user sees the position even when localStorage refuses it.
    if (isCurrent()) this.position.set(position);
    try {
      remember(device, position);
    } catch (failure) {
      say('GPS保存失败', failure);
    }
  }
}
