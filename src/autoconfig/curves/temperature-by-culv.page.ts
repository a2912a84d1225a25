/*
 * Draws the day's time points as a chart and lists them below it as buttons. The store's edition
 * picks the points once, when the page is created; pointLines and curveOption turn the same list
 * into words and into chart options, so both show the same order. A button or the add button leads
 * on to the `programme` page, the former with the position of its point. Saving only shows a
 * message.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ChartComponent } from '@core/charts/chart.component';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { programme } from './programme.texts';
import { TIME_POINTS, curveOption, pointLines } from './time-points';
import { UNNAMED_DEVICE } from './unnamed-device';

/** The temperatures of a day as a curve; each of its points leads to the plans that hold from then on. */
@Component({
  selector: 'app-temperature-by-culv',
  imports: [
    ChartComponent,
    IonButton,
    IonContent,
    IonFooter,
    PageHeaderComponent,
    RuleActionsComponent,
  ],
  providers: [CONFIG_PAGE],
  template: `
    <app-page-header [heading]="uis.info1" (back)="page.back()" />

    <ion-content>
      <div class="page">
        <app-chart class="card" theme="dark" [label]="uis.temp_config" [option]="option" />
        <ion-button fill="outline" (click)="page.forward('programme')">{{
          uis.add_time
        }}</ion-button>
        @for (lines of points; track $index; let i = $index) {
          <button type="button" class="card" (click)="select(i)">
            @for (line of lines; track $index) {
              <span>{{ line }}</span>
            }
          </button>
        } @empty {
          <p class="card">{{ uis.noPoints }}</p>
        }
      </div>
    </ion-content>

    <ion-footer><app-rule-actions [actions]="actions" /></ion-footer>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    app-chart {
      height: max(260px, 40vh);
    }
    button {
      gap: var(--app-space-xs);
      text-align: start;
    }
    span:first-child {
      font-weight: bold;
    }
    span:nth-child(2),
    span:nth-child(3) {
      padding-inline-start: var(--app-space-m);
    }
  `,
})
export class TemperatureByCulvPage {
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  protected readonly page = inject(ConfigPage);

  protected readonly uis = textsOf(programme);
  /**
   * Must stand above `points` and `option`, since field initializers run from top to bottom and
   * both read it. For the `pro` edition the list is empty, and the template shows its `noPoints`
   * text instead of buttons.
   */
  private readonly programmeList = TIME_POINTS[this.store.edition];
  protected readonly points = this.programmeList.map((point) => pointLines(point, this.uis));
  protected readonly option = curveOption(this.programmeList, this.uis);
  protected readonly actions: readonly RuleAction[] = [
    { text: this.uis.save, run: () => void this.message.toast(this.uis.notStored) },
  ];

  protected select(index: number): void {
    // The standard edition adds the device keys with undefined values, which leaves them out of
    // the address; any other edition passes only `index`. That index counts from 0, so the 07:00
    // point is opened with 1.
    const device = this.store.edition === 'standard' ? UNNAMED_DEVICE : {};
    this.page.forward('programme', { ...device, index });
  }
}
