import { Component, input, output } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { MenuEntry } from '@core/canvas/device-menu';
import { textsOf } from '@core/i18n/language';
import { CommandDirective } from '@core/ui/command.directive';
import { detail_menu } from './house-detail.texts';
import { MenuRow } from './zone-actions';

/** The zone's menu: the pages of the app, then what the controller adds. */
@Component({
  selector: 'app-detail-list-menu',
  imports: [CommandDirective, IonItem, IonList],
  template: `
    <ion-list lines="full">
      @for (row of rows; track row) {
        <ion-item button detail [appCommand]="() => rowChosen.emit(row)">{{ uis[row] }}</ion-item>
      }
      @for (entry of entries(); track entry) {
        <ion-item button detail [appCommand]="() => entryChosen.emit(entry)">{{
          entry.name
        }}</ion-item>
      }
    </ion-list>
  `,
  styles: `
    ion-list {
      padding: 0;
    }
    ion-item {
      --min-height: var(--app-touch);
      --background: var(--app-raised);
    }
  `,
})
export class DetailListMenuComponent {
  readonly entries = input.required<readonly MenuEntry[]>();
  readonly rowChosen = output<MenuRow>();
  readonly entryChosen = output<MenuEntry>();

  protected readonly uis = textsOf(detail_menu);
  protected readonly rows = Object.keys(detail_menu) as MenuRow[];
}
