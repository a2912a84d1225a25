/*
 * Lets the zone of a staff member be picked from a list that is fetched from the controller on
 * demand. A search fills `roomData`, which opens the list; a tap on a row stores its index in
 * `room_item`. Selecting hands that zone to the shared `UserEditor`, from which the field above
 * the list takes its text. Both selecting and cancelling close the list again.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { DevicePage } from '@core/device-page';
import { UserEditor } from '@core/device-users/user-editor';
import { STAFF } from '@core/device-users/user-policy';
import { userview } from '@core/device-users/userview.texts';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, RuleRow } from '@core/ui/rule-list.component';
import { Zone, ZoneListQueryService } from './zone-list';

/** The zone in which a member of the zone staff works, picked from those that the controller has. */
@Component({
  selector: 'app-working-zone',
  imports: [IonButton, InputFieldComponent, RuleActionsComponent, RuleListComponent],
  providers: [ZoneListQueryService],
  template: `
    <div class="zone">
      <app-input-field mode="text" [label]="uis.working" [value]="shown()" [disabled]="true" />
      <ion-button fill="outline" [disabled]="!isStaff()" (click)="searchhouse()">{{
        uis.find
      }}</ion-button>
    </div>
    @if (roomData(); as zones) {
      <app-rule-list
        [headings]="[uis.areacode, uis.greenhousename]"
        [rows]="rows()"
        [selected]="room_item()"
        (opened)="room_item.set($event)"
      />
      <app-rule-actions [actions]="actions" />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--app-space-m);
    }
    .zone {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: end;
      gap: var(--app-space-s);
    }
  `,
})
export class WorkingZoneComponent {
  private readonly page = inject(DevicePage);
  private readonly editor = inject(UserEditor);
  private readonly zones = inject(ZoneListQueryService);
  private readonly message = inject(AlertToastPresenter);

  protected readonly uis = textsOf(userview);
  /** Undefined while the list is closed */
  protected readonly roomData = this.page.perDevice<readonly Zone[] | undefined>(() => undefined);
  /**
   * Index into `roomData`, not a zone's id; undefined while no row is chosen.
   */
  protected readonly room_item = this.page.perDevice<number | undefined>(() => undefined);

  protected readonly isStaff = computed(() => this.editor.form().type === STAFF);
  /** Others have none, though the controller keeps the one that they had. */
  protected readonly shown = computed(() => (this.isStaff() ? this.editor.form().roomname : ''));
  /**
   * `entry` is the zone's index, the value that comes back through `opened` and that
   * `select_house` looks up.
   */
  protected readonly rows = computed<readonly RuleRow[]>(() =>
    (this.roomData() ?? []).map(({ id, name }, entry) => ({ entry, columns: [id, name] })),
  );
  protected readonly actions: readonly RuleAction[] = [
    { text: this.uis.select, run: () => this.select_house() },
    { text: this.uis.cancel, run: () => this.backlist() },
  ];

  protected async searchhouse(): Promise<void> {
    const found = await this.page.send(
      (device) => this.zones.queryRooms(device),
      (why) => void this.message.toast(why),
    );
    // Without a result the list stays as it was. An empty array still opens it, with headings but
    // no rows.
    if (found) this.roomData.set(found.value);
  }

  private select_house(): void {
    // With no row chosen the index becomes -1, which finds no zone, so the tap does nothing and
    // the list stays open.
    const zone = this.roomData()?.[this.room_item() ?? -1];
    if (!zone) return;
    // Id and name go in together, since the field shows the name while the policy asks for the id.
    this.editor.type({ roomid: zone.id, roomname: zone.name });
    this.backlist();
  }

  private backlist(): void {
    // The index is dropped along with the list, or it would mark a row in the next one that nobody
    // chose.
    this.roomData.set(undefined);
    this.room_item.set(undefined);
  }
}
