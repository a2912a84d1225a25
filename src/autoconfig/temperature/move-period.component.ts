import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { PeriodEditor } from './period-editor';

/** Gives the selected period another start. */
@Component({
  selector: 'app-move-period',
  imports: [IonButton, TimeFieldComponent],
  template: `
    <section class="card">
      <app-time-field label="修改为:" [value]="periods.movedTime()" (valueChange)="pick($event)" />
      <ion-button (click)="periods.move()">确定</ion-button>
    </section>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class MovePeriodComponent {
  protected readonly periods = inject(PeriodEditor);

  /** The seconds stay. */
  protected pick(time: string): void {
    this.periods.movedTime.update((before) => `${time}:${before.slice(6) || '00'}`);
  }
}
