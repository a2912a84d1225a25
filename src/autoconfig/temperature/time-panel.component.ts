import { Component, inject } from '@angular/core';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { PeriodEditor } from './period-editor';
import { auto_temperature } from './temperature-config.texts';

/** Adds, copies and deletes periods of the day. */
@Component({
  selector: 'app-time-panel',
  imports: [RuleActionsComponent, TimeFieldComponent],
  template: `
    <section class="card">
      <app-rule-actions [actions]="actions" />
    </section>
    @if (periods.dialog(); as dialog) {
      <section class="card">
        <h2>
          {{ dialog === 'add' ? '添加新的时间配置:' : '复制当前选中配置到以下时间:' }}
        </h2>
        <app-time-field
          [label]="uis.start_time"
          [value]="periods.newTime()"
          (valueChange)="periods.newTime.set($event + ':00')"
        />
        <app-rule-actions [actions]="dialog === 'add' ? addActions : copyActions" />
      </section>
    }
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    :host {
      display: contents;
    }
    /* Room for "temperature" in a third of a card on a narrow phone */
    @media (width < 500px) {
      app-rule-actions {
        margin-inline: calc(-1 * var(--app-space-s));
      }
    }
  `,
})
export class TimePanelComponent {
  protected readonly periods = inject(PeriodEditor);
  protected readonly uis = textsOf(auto_temperature);

  protected readonly actions = [
    { text: this.uis.add_time, run: () => this.periods.dialog.set('add') },
    { text: this.uis.copy_time, run: () => this.periods.dialog.set('copy') },
    { text: this.uis.del_time, run: () => this.periods.delete(), isDanger: true },
  ];
  private readonly cancel = {
    text: textsOf(common).cancel,
    run: () => this.periods.dialog.set(undefined),
  };
  protected readonly addActions = [{ text: '确定', run: () => this.periods.add() }, this.cancel];
  protected readonly copyActions = [{ text: '确定', run: () => this.periods.copy() }, this.cancel];
}
