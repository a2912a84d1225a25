/*
 * Draws the curve of one sensor for one day, with the sensor named by the query parameters of the
 * address. An inquiry builds a message from them and the chosen day, sends it and stores the curve
 * that it reads from the reply. The chart option is computed from that curve, so storing it is all
 * that a redraw takes. Changing the address drops the curve, and an answer that arrives for an
 * earlier address or inquiry is ignored.
 */
import { Component, DestroyRef, computed, inject, linkedSignal, signal } from '@angular/core';
import { ParamMap } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { ChartComponent, ChartOption } from '@core/charts/chart.component';
import { EXTREMES, REPORT_TITLE, ZOOM_SLIDER, reportToolbox } from '@core/charts/report-parts';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { SensorCurve, readSensorCurve, sensorCurveMessage } from '@core/services/sensor-curve';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { deviceWork } from '@core/ui/device-work.texts';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { EmbeddedMessageService } from '../embedded-message';
import { pageQuery } from '../page-query';
import { curveLabels, curveValues } from '../widgets/widget-settings';

/** One sensor over a day. Other programs open it by its address. */
@Component({
  selector: 'app-sensor-report',
  imports: [ChartComponent, IonButton, IonContent, PageHeaderComponent, TimeFieldComponent],
  providers: [TransportService, EmbeddedMessageService],
  template: `
    <app-page-header [heading]="reportname()" [showBack]="false" />
    <ion-content>
      <div class="report">
        <app-time-field
          label="日期"
          format="yyyy-MM-dd"
          placeholder="Select Date"
          [(value)]="date"
        />
        <div class="actions">
          <ion-button (click)="inquiry()">查询</ion-button>
          <ion-button fill="outline" (click)="back()">返回</ion-button>
        </div>
        <p role="status">{{ isAsking() ? uis.reading : '' }}</p>
        <app-chart [option]="option()" [label]="reportname()" [merge]="true" />
      </div>
    </ion-content>
  `,
  styles: 'app-time-field { align-self: start; }',
  styleUrl: '../report.scss',
})
export class SensorReportPage {
  private readonly nav = inject(NavController);
  private readonly messages = inject(EmbeddedMessageService);
  private readonly message = inject(AlertToastPresenter);

  /**
   * Its ParamMap also serves as a mark of identity: inquiry compares it to notice that the address
   * has changed.
   */
  private readonly query = pageQuery();
  /**
   * A missing number or divisor counts as "1". A parameter that is present but empty stays empty,
   * since ?? replaces only what is absent.
   */
  private readonly myparam = computed(() => {
    const text = (key: string, absent = '') => this.query().get(key) ?? absent;
    return {
      series: text('series'),
      code: text('code'),
      number: text('number', '1'),
      divisor: text('divisor', '1'),
    };
  });
  protected readonly reportname = computed(() => this.query().get('name') ?? '');
  /**
   * The time field writes yyyy-MM-dd here. It belongs to the page, not to the sensor, so it
   * outlives a change of address.
   */
  protected readonly date = signal('');
  /** Another sensor begins without one. */
  private readonly curve = linkedSignal<ParamMap, SensorCurve | undefined>({
    source: this.query,
    // Runs again whenever the query changes, which clears the curve and with it the chart option.
    // In between, inquiry can set the signal like any other.
    computation: () => undefined,
  });
  /**
   * Turned by the toolbox; whether the highest and lowest points are marked.
   */
  private readonly isMarked = signal(false);
  /**
   * Depends on the curve, the marks, the name and the divisor, so turning the marks redraws
   * without asking the device again.
   */
  protected readonly option = computed(() => this.showreport(this.curve()));

  protected readonly uis = textsOf(deviceWork);
  protected readonly isAsking = signal(false);
  private readonly latest = new Latest();

  constructor() {
    // Ends the newest inquiry as well, so that a late answer no longer touches a page that is
    // gone.
    inject(DestroyRef).onDestroy(() => this.latest.cancel());
  }

  /** Without a date, today. */
  protected async inquiry(): Promise<void> {
    const { series, code, number } = this.myparam();
    // Kept from before the wait, to be compared with the address after it.
    const query = this.query();
    const isNewest = this.latest.next();
    // Two things can outdate an answer: a newer inquiry, or another address during the wait. The
    // second starts no inquiry of its own, so isNewest alone would let the old sensor's curve
    // appear under the new name.
    const isCurrent = () => isNewest() && query === this.query();
    // 2024-03-03 is sent as 20240303, and an empty date as T.
    const day = this.date().replaceAll('-', '') || 'T';
    this.isAsking.set(true);
    try {
      const message = sensorCurveMessage(code, day, number);
      const reply = await this.messages.send(series, message);
      // Without a reply the curve before stays. The reading is inside the try, so a reply that
      // cannot be read ends in a toast, too.
      if (reply !== undefined && isCurrent()) this.curve.set(readSensorCurve(reply));
    } catch (failure) {
      if (isCurrent()) void this.message.toast(failure);
    } finally {
      // Asks isNewest and not isCurrent: after a change of address no other inquiry would take the
      // reading notice away. If a newer one runs, the notice is left to it.
      if (isNewest()) this.isAsking.set(false);
    }
  }

  protected back(): void {
    this.nav.back();
  }

  private showreport(curve: SensorCurve | undefined): ChartOption | undefined {
    // Without a curve there is no option, as at the start and after a change of address.
    if (!curve) return undefined;
    return {
      backgroundColor: '#ffffff',
      title: { ...REPORT_TITLE, text: this.reportname() },
      toolbox: reportToolbox({}, () => this.isMarked.update((isMarked) => !isMarked)),
      grid: { outerBoundsMode: 'same', top: 56, left: 8, right: 16, bottom: 60 },
      dataZoom: [{ type: 'inside' }, ZOOM_SLIDER],
      xAxis: { type: 'category', data: curveLabels(curve.labels) },
      yAxis: { type: 'value' },
      series: [
        {
          type: 'line',
          data: curveValues(curve.values, this.myparam().divisor),
          markPoint: this.isMarked() ? EXTREMES : undefined,
        },
      ],
    };
  }
}
