/*
 * Lists the irrigations of one valve, with separate results for days and for months. The query
 * form emits what is wanted, `query` sends it, and the parsed rows go into `days` or `months`,
 * while `shown` tells which of the two was asked for last. Both results are kept per device, so
 * switching between them does not discard the other.
 */
import { Component, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { ValveHistoryQueryService } from '@core/services/machine-valves';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { BusyComponent } from '@core/ui/busy.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { HistoryQuery, HistoryQueryComponent } from './history-query.component';
import { history } from './history.texts';
import { IrrigationRow, readIrrigations, shortDate } from './irrigation-history';

/** The irrigations of one valve of a fertigation machine, one by one or month by month. */
@Component({
  selector: 'app-history',
  imports: [IonContent, BusyComponent, HistoryQueryComponent, PageHeaderComponent],
  providers: [DEVICE_PAGE, ValveHistoryQueryService],
  templateUrl: './history.page.html',
  styleUrls: ['../../core/ui/cards.scss', './history.page.scss'],
})
export class HistoryPage {
  protected readonly page = inject(DevicePage);
  private readonly records = inject(ValveHistoryQueryService);
  private readonly message = inject(AlertToastPresenter);

  protected readonly uis = textsOf(history);
  protected readonly shortDate = shortDate;
  protected readonly shown = this.page.perDevice<'day' | 'month' | undefined>(() => undefined);
  /**
   * Undefined until an answer has come, which sets it apart from an empty list, where the machine
   * answered without any rows.
   */
  protected readonly days = this.page.perDevice<readonly IrrigationRow[] | undefined>(
    () => undefined,
  );
  protected readonly months = this.page.perDevice<readonly IrrigationRow[] | undefined>(
    () => undefined,
  );
  /**
   * One for each kind, since each fills its own list: a query by month does not make one by day
   * outdated.
   */
  private readonly latest = { day: new Latest(), month: new Latest() };
  /** Still to be answered */
  protected readonly queries = signal(0);
  private readonly form = viewChild.required(HistoryQueryComponent);

  constructor() {
    // The form exists only once the view does, hence the callback.
    this.page.whenOpened(() => void this.form().readValves());
  }

  protected async query({ by, range }: HistoryQuery): Promise<void> {
    // A query by month switches over even without a range, whereas one by day does so only if it
    // can be sent.
    if (range || by === 'month') this.shown.set(by);
    if (!range) return;
    const { first, last, valve } = range;
    const isCurrent = this.latest[by].next();
    // Serves both a failed request and a broken answer, and stays silent once a newer query of the
    // same kind is under way.
    const fail = () => isCurrent() && void this.message.toast('查询名称配置异常');
    this.queries.update((count) => count + 1);
    // The days are sent whole for months too; only the `'0'` or `'1'` tells the two kinds apart.
    const answer = await this.page.send(
      (machine) => this.records.send(machine, first, last, by === 'day' ? '0' : '1', `${valve}|`),
      fail,
    );
    // Comes before the check for newer queries, or overtaken ones would keep the count above zero.
    this.queries.update((count) => count - 1);
    if (!answer || !isCurrent()) return;
    const { rows, isWhole } = readIrrigations(answer.value);
    (by === 'day' ? this.days : this.months).set(rows);
    // The rows up to the broken one are shown nevertheless.
    if (!isWhole) fail();
  }
}
