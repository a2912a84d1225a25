import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TextSection, textsOf } from '../i18n/language';

const section = {
  none: ['还没有设备', 'There are no devices yet'],
  byMenu: ['菜单中的“$1”可以添加', '“$1” in the menu adds them'],
  add: ['添加设备', 'Add devices'],
} as const satisfies TextSection;

/** Shown in place of the site list to a user who has no sites yet. */
@Component({
  selector: 'app-no-sites',
  imports: [IonButton],
  template: `
    <p>{{ uis.none }}</p>
    @if (menu()) {
      <p class="way">{{ uis.byMenu.replace('$1', menu()) }}</p>
    }
    <ion-button (click)="add.emit()">{{ uis.add }}</ion-button>
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: var(--app-space-m);
      padding: var(--app-space-l) var(--app-space-m);
      text-align: center;
      /* The notice appears with a delay: mostly the list is read by then, and nothing flickers. */
      animation: app-appear 0.2s 0.4s both;
    }
    p {
      margin: 0;
      font-size: var(--app-font-large);
    }
    .way {
      color: var(--app-text-soft);
      font-size: var(--app-font);
    }
  `,
})
export class NoSitesComponent {
  /** Name of the menu entry that leads to the user's own list */
  readonly menu = input('');
  readonly add = output();

  protected readonly uis = textsOf(section);
}
