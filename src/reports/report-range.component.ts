/*
 * Shows two date fields, for the start and the end of a report, and hands changes back to the
 * parent through two-way bindings.
 */
import { Component, input, model } from '@angular/core';
import { TimeFieldComponent } from '@core/ui/time-field.component';

/** From when to when a report goes; without a start it is its end alone. */
@Component({
  selector: 'app-report-range',
  imports: [TimeFieldComponent],
  template: `
    <app-time-field
      [label]="'开始' + unit()"
      [format]="format()"
      placeholder="Select Date"
      [(value)]="start"
    />
    <app-time-field
      [label]="'结束' + unit()"
      [format]="format()"
      placeholder="Select Date"
      [(value)]="end"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--app-space-s) var(--app-space-l);
    }
  `,
})
export class ReportRangeComponent {
  /**
   * Completes both labels, as in 开始日期 or 开始月份, and has to suit the format, which is set
   * separately.
   */
  readonly unit = input.required<'日期' | '月份'>();
  readonly format = input.required<'yyyy-MM-dd' | 'yyyy-MM'>();
  /**
   * An empty text means no start. Nothing here puts the two ends in order; daysOf and monthsOf
   * swap them.
   */
  readonly start = model.required<string>();
  readonly end = model.required<string>();
}
