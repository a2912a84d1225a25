/*
 * Connects the template to ManualZone, which keeps the relays and carries out what is tapped.
 * Opening the page loads the names and follows the zone, a change refreshes the control, and
 * leaving it tells the control so. Taps come in through the two handlers, which turn visitors away
 * where a tap would act and pass the rest on to the zone.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { nameAt } from '@core/outputs/names';
import { Relay } from '@core/outputs/relays';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { OutputSwitchComponent } from '@core/ui/output-switch.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ZoneNoticeComponent } from '../zone-notice.component';
import { HouseStatusQueryService } from './house-status-query.service';
import { ManualCommandService } from './manual-command.service';
import { manualCommand } from './manual-command.texts';
import { ManualZone } from './manual-zone';
import { RELAY_ROWS, isHandOperated } from './relay-rows';
import { zoneReadings } from './zone-readings';

/** Runs the 32 relays of one zone by hand. */
@Component({
  selector: 'app-manual-command',
  imports: [
    IonContent,
    IonFooter,
    PageHeaderComponent,
    CommandButtonComponent,
    OutputSwitchComponent,
    ZoneNoticeComponent,
  ],
  providers: [DEVICE_PAGE, HouseStatusQueryService, ManualCommandService, ManualZone],
  templateUrl: './manual-command.page.html',
  styleUrls: ['../../core/ui/cards.scss', './manual-command.page.scss'],
})
export class ManualCommandPage {
  protected readonly page = inject(DevicePage);
  protected readonly zone = inject(ManualZone);
  protected readonly control = this.zone.control;

  protected readonly uis = textsOf(manualCommand);
  protected readonly rows = RELAY_ROWS;
  protected readonly readings = computed(() => zoneReadings(this.zone.record(), this.uis));
  /**
   * A stop stays possible whenever it is offered, even if the last reading failed. A start needs a
   * finished reading and the names, by which isLocked tells the relays that may be run by hand.
   */
  protected readonly mayStartOrStop = computed(
    () => this.control.offersStop() || (this.control.reading() === 'done' && this.zone.hasNames()),
  );

  constructor() {
    this.page.whenOpened(() => this.open());
    this.page.whenChanged(() => this.control.refresh());
    this.page.whenLeft(() => this.control.leave());
  }

  protected open(): void {
    void this.page.loadNames();
    this.zone.follow();
  }

  protected nameOf(relay: Relay): string {
    return nameAt(this.zone.names(), relay.nameIndex);
  }

  /**
   * A relay without a known state is shown as off.
   */
  protected isOn({ bank, bit }: Relay): boolean {
    return this.zone.shown()[bank][bit] ?? false;
  }

  /**
   * Until the zone has been read, nothing may be switched, as the position shown could be wrong.
   */
  protected isLocked(relay: Relay): boolean {
    return this.control.reading() !== 'done' || !isHandOperated(relay, this.zone.names());
  }

  protected async button1_clickHandler(): Promise<void> {
    // Comes before the choice below: a second tap just after the button has turned would do the
    // opposite of what the user meant.
    if (this.control.button.hasJustTurned() || this.page.refusesVisitor(this.uis.info2)) return;
    if (this.control.offersStop()) await this.zone.stop();
    else await this.zone.start();
  }

  protected async switchHandler(relay: Relay): Promise<void> {
    // While switches are only being chosen for a later start, visitors may move them; they are
    // refused once a tap acts at once.
    if (this.zone.actsAtOnce() && this.page.refusesVisitor(this.uis.info2)) return;
    await this.zone.tap(relay, !this.isOn(relay));
  }
}
