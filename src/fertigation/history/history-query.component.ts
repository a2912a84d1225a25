/*
 * Lets the user pick a valve and a span of days, and emits them as a query by day or by month. The
 * page around it has to call `readValves` when it opens, which fills the list of valves, and
 * listens to `queried` for the rest. The form itself never asks for irrigations. What is typed is
 * kept per device.
 */
import { Component, computed, inject, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { dateText } from '@core/dates';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { ValveListQueryService } from '@core/services/machine-valves';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { history } from './history.texts';
import { HistoryValve, readHistoryValves } from './irrigation-history';

export interface HistoryQuery {
  readonly by: 'day' | 'month';
  /** `yyyyMMdd`; undefined while no valve or no first day is chosen */
  readonly range?: { readonly valve: string; readonly first: string; readonly last: string };
}

/** Asks of which valve and which days the irrigations are wanted. */
@Component({
  selector: 'app-history-query',
  imports: [IonButton, ChoiceComponent, TimeFieldComponent],
  providers: [ValveListQueryService],
  template: `
    <app-choice
      label="请选择阀门"
      [choices]="choices()"
      [value]="valve()"
      (chosen)="valve.set($event)"
    />
    <app-time-field
      format="yyyy-MM-dd"
      placeholder="Select Date"
      [label]="uis.start_date"
      [(value)]="first"
    />
    <app-time-field
      format="yyyy-MM-dd"
      placeholder="Select Date"
      [label]="uis.end_date"
      [(value)]="last"
    />
    <div class="pair">
      <ion-button (click)="query('day')">{{ uis.query_daily }}</ion-button>
      <ion-button (click)="query('month')">{{ uis.query_mon }}</ion-button>
    </div>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 300px), 1fr));
      gap: var(--app-space-m) var(--app-space-columns);
    }
    app-choice,
    .pair {
      grid-column: 1 / -1;
    }
  `,
})
export class HistoryQueryComponent {
  /**
   * Not among the providers of this component, so it comes from the page around it, and both work
   * on the same device.
   */
  private readonly page = inject(DevicePage);
  private readonly list = inject(ValveListQueryService);
  private readonly message = inject(AlertToastPresenter);

  readonly queried = output<HistoryQuery>();

  protected readonly uis = textsOf(history);
  private readonly valves = this.page.perDevice<readonly HistoryValve[]>(() => []);
  /**
   * A valve whose name is blank is listed by its id, such as `#7`; the value handed on is the id
   * in either case.
   */
  protected readonly choices = computed(() =>
    this.valves().map(({ id, name }) => ({ value: id, text: name.trim() || `#${id}` })),
  );
  protected readonly valve = this.page.perDevice(() => '');
  /**
   * Empty at first, unlike the last day, which starts as today. A query therefore has no range
   * until a first day is picked.
   */
  protected readonly first = this.page.perDevice(() => '');
  protected readonly last = this.page.perDevice(() => dateText(new Date()));

  /** For the page to call when it opens */
  async readValves(): Promise<void> {
    // If this fails, the list read earlier stays as it is.
    const answer = await this.page.send(
      (machine) => this.list.send(machine),
      () => void this.message.toast('查询名称配置异常'),
    );
    if (answer) this.valves.set(readHistoryValves(answer.value));
  }

  /**
   * Reading the valves again is not awaited: the query goes on at once with what is chosen now.
   */
  protected query(by: HistoryQuery['by']): void {
    // There was nothing to choose from: perhaps the machine answers now.
    if (this.valves().length === 0) void this.readValves();
    const [valve, first, last] = [this.valve(), this.first(), this.last()];
    // A missing last day stops the query here, whereas a missing valve or first day is still
    // emitted, without a range, for the page to deal with.
    if (!last) {
      void this.message.toast('请选择结束日期');
      return;
    }
    // Turns `2020-03-19` into `20200319`, the form in which the days travel.
    const day = (date: string) => date.replaceAll('-', '');
    const range = valve && first ? { valve, first: day(first), last: day(last) } : undefined;
    this.queried.emit({ by, range });
  }
}
