/*
 * Shows two pages with a header that leads back through `NavController`. One lists the fixed names
 * in `rows`; the other has a button whose click runs through `test` to `publishMessage`, which
 * writes to the console. Neither page loads data or shares state with the other.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonListHeader } from '@ionic/angular/ion-list-header';
import { NavController } from '@ionic/angular/nav-controller';
import { PageHeaderComponent } from '@core/ui/page-header.component';

@Component({
  selector: 'app-wendix',
  imports: [PageHeaderComponent, IonContent, IonList, IonListHeader, IonItem, IonLabel],
  template: `
    <app-page-header heading="浇水机器人" (back)="nav.back()" />
    <ion-content>
      <ion-list>
        <ion-list-header>待浇水清单</ion-list-header>
        @for (row of rows; track row) {
          <ion-item>
            <ion-label>{{ row }}</ion-label>
          </ion-item>
        }
      </ion-list>
    </ion-content>
  `,
})
export class WendixPage {
  protected readonly nav = inject(NavController);
  /**
   * The template tracks each row by its text, so the names must differ: with `5排前` in the list
   * twice, Angular would meet the same key twice and could not tell the rows apart.
   */
  protected readonly rows = ['5排前', '5排后', '6排前', '6排后'];
}

/** Test page of the robot's joints. */
@Component({
  selector: 'app-onecontroller',
  imports: [PageHeaderComponent, IonContent, IonButton],
  template: `
    <app-page-header heading="机器人关节控制测试" (back)="nav.back()" />
    <ion-content class="ion-padding">
      <ion-button (click)="test()">测试</ion-button>
    </ion-content>
  `,
})
export class OnecontrollerPage {
  protected readonly nav = inject(NavController);

  protected test(): void {
    this.publishMessage("{'params':{'minEC':2100}}");
  }

  private publishMessage(_text: string): void {
    console.log('publishMessage');
  }
}
