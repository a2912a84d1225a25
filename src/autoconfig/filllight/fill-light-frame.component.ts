import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { textsOf } from '@core/i18n/language';
import { TickComponent } from '@core/ui/tick.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ConfigPage } from '../config-page';
import { feed_light_config } from './feed-light-config.texts';

/** What the pages of the three fill lights have in common: the switch above their settings, and saving. */
@Component({
  selector: 'app-fill-light-frame',
  imports: [IonButton, IonContent, TickComponent, PageHeaderComponent],
  template: `
    <app-page-header [heading]="heading()" (back)="page.back('feed-light-config')" />
    <ion-content>
      <div class="page">
        <section class="card">
          <app-tick
            name="enable"
            [on]="isOn()"
            (ticked)="switched.emit($event)"
            [label]="switchText()"
          />
        </section>
        <ng-content />
        <ion-button size="large" (click)="save.emit()">{{ uis.save }}</ion-button>
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    /* Header and content are laid out by the page around them. */
    :host {
      display: contents;
    }
  `,
})
export class FillLightFrameComponent {
  readonly heading = input.required<string>();
  readonly switchText = input.required<string>();
  readonly isOn = input.required<boolean>();
  readonly switched = output<boolean>();
  readonly save = output();

  protected readonly page = inject(ConfigPage);
  protected readonly uis = textsOf(feed_light_config);
}
