/*
 * Polls the current day's file of one zone and draws it as a bar chart. Opening the page or
 * pressing the button starts a refresh; each answer goes into a signal from which the chart option
 * is computed, and a failure changes only the status text and perhaps shows a toast. Leaving the
 * page stops the polling. Two further buttons open the daily and monthly reports in their wide
 * layout.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { ChartComponent } from '@core/charts/chart.component';
import { CutReply, failureText } from '@core/failure';
import { deviceQueryParams } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Polling } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { deviceWork } from '@core/ui/device-work.texts';
import { DailyHistory, queryDay } from '../daily-history';
import { setDesktopLayout } from '../layout';
import { todayOption } from './today-option';

/**
 * Ten minutes.
 */
const EVERY_MS = 600_000;

/** Today's climate of a zone, for a frame beside it on a large panel. */
@Component({
  selector: 'app-house-chart',
  imports: [ChartComponent, IonButton],
  providers: [DEVICE_PAGE],
  template: `
    <div class="tools">
      <ion-button fill="outline" (click)="goDaily()">日报</ion-button>
      <ion-button fill="outline" (click)="goMonth()">月报</ion-button>
      <ion-button fill="outline" (click)="refresh()">刷新</ion-button>
      <span role="status">{{ status() }}</span>
    </div>
    <app-chart theme="dark" [option]="option()" label="今日温室环境数据" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template: auto minmax(0, 1fr) / minmax(0, 1fr);
      background: #100c2a;
    }
    .tools {
      display: flex;
      align-items: center;
      gap: var(--app-space-s);
      padding: var(--app-space-xs) var(--app-space-s);
    }
    .tools ion-button {
      flex: none;
    }
  `,
})
export class HouseChartPage {
  private readonly page = inject(DevicePage);
  private readonly nav = inject(NavController);
  private readonly files = inject(ConfigFileQueryService);
  private readonly message = inject(AlertToastPresenter);

  /**
   * Undefined means nothing has been read yet, which differs from a history without records.
   */
  private readonly data_array = this.page.perDevice<DailyHistory | undefined>(() => undefined);
  protected readonly option = computed(() => {
    const history = this.data_array();
    // A history without records gives no option either, rather than a chart with empty axes.
    return history?.moments.length ? todayOption(history) : undefined;
  });

  private readonly uis = textsOf(deviceWork);
  protected readonly status = signal('');

  /** What is drawn stays until there is something newer. */
  private readonly polling = new Polling({
    everyMs: EVERY_MS,
    // No day is passed, so queryDay takes the current date at each call: a poll after midnight
    // asks for the new day's file.
    ask: (asker) => queryDay(this.files, asker(this.page.device())),
    take: ({ history, isWhole }) => {
      // Clears either text the status may hold, the one for reading or the one for a failure.
      this.status.set('');
      this.data_array.set(history);
      // An answer that broke off is still drawn as far as it goes; the toast only tells that its
      // end is lacking.
      if (!isWhole) void this.message.toast(new CutReply());
    },
    fail: (failure, isNews) => {
      // Stays when the toast has gone: on a wall nobody may have seen it.
      this.status.set(this.uis.notRead);
      // The status is set on each failure, the toast only on one that is news, so a device that
      // stays off does not bring one every ten minutes.
      if (isNews) void this.message.toast(failureText(failure));
    },
  });

  constructor() {
    this.page.whenOpened(() => {
      // Tested before the refresh: only a page with nothing to show makes the polling forget what
      // came before.
      if (!this.data_array()) this.polling.forget();
      this.refresh();
    });
    this.page.whenLeft(() => this.polling.stop());
  }

  protected goDaily(): Promise<void> {
    return this.open('daily-report', '打开日报失败');
  }

  protected goMonth(): Promise<void> {
    return this.open('month-report', '打开月报失败');
  }

  protected refresh(): void {
    // Set here and not in `ask`, so the polls that follow on their own do not show the text for
    // reading. `take` or `fail` replaces it.
    this.status.set(this.uis.reading);
    this.polling.refresh();
  }

  private async open(report: string, failure: string): Promise<void> {
    // Must come before the navigation, since the daily report reads the layout once while it is
    // built.
    setDesktopLayout(true);
    const queryParams = { ...deviceQueryParams(this.page.device()), isDesktop: '1' };
    const isOpened = await this.nav
      .navigateForward(`/house-report-menu/${report}`, { queryParams })
      .catch(() => false);
    // A navigation that is refused and one that throws both end as false and give the same toast.
    if (!isOpened) void this.message.toast(failure);
  }
}
