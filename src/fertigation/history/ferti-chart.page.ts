/*
 * Asks a machine at intervals for today's EC, pH and water temperature and draws them as bars.
 * Polling runs only while the page is entered, and the button asks for a refresh in between. Each
 * reading goes into `curves` by itself, and the chart option is computed from there. Which machine
 * is asked follows from the query string.
 */
import { Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, ParamMap } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ChartComponent } from '@core/charts/chart.component';
import { dayText } from '@core/dates';
import { Device, deviceOf } from '@core/device';
import { Polling } from '@core/polling';
import { readSensorCurve, sensorCurveMessage } from '@core/services/sensor-curve';
import { TransportService } from '@core/transport/transport.service';
import { failureText } from '@core/failure';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { LiveValuesComponent } from '@core/ui/live-values.component';
import { Curves, QUANTITIES, QuantityCode, todayOption } from './today';

/**
 * Ten minutes
 */
const EVERY_MS = 600_000;

/** What a fertigation machine has measured today, for a frame beside its panel. */
@Component({
  selector: 'app-ferti-chart',
  imports: [IonButton, ChartComponent, LiveValuesComponent],
  providers: [TransportService],
  template: `
    <app-live-values [isOld]="curves().size > 0 && polling.isOld()" />
    <ion-button fill="outline" (click)="polling.refresh()">刷新</ion-button>
    <app-chart theme="dark" [option]="option()" label="设备跟踪数据" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      grid-template-rows: auto auto minmax(0, 1fr);
      background: var(--app-ground);
    }
    ion-button {
      justify-self: start;
      margin: var(--app-space-xs);
    }
  `,
})
export class FertiChartPage {
  private readonly transport = inject(TransportService);
  private readonly message = inject(AlertToastPresenter);
  /**
   * Taken from a snapshot, so the machine stays the same for the life of this component, even if
   * the query string changes.
   */
  private readonly machine = machineOf(inject(ActivatedRoute).snapshot.queryParamMap);

  protected readonly curves = signal<Curves>(new Map());
  /**
   * The day is worked out again whenever `curves` changes, not by the clock.
   */
  protected readonly option = computed(() => todayOption(this.curves(), dayText(new Date())));

  /** What is drawn stays until there is something newer. */
  protected readonly polling = new Polling({
    everyMs: EVERY_MS,
    // The three requests start together. `Promise.all` rejects with the first failure, but the
    // others still run on and store their curves.
    ask: (asker) => {
      const machine = asker(this.machine);
      return Promise.all(QUANTITIES.map(({ code }) => this.read(machine, code)));
    },
    // Nothing is left to take over here, as `read` has already stored each curve.
    take: () => undefined,
    fail: (failure, isNews) => {
      if (isNews) void this.message.toast(failureText(failure));
    },
  });

  constructor() {
    // Ends the polling even if the component is destroyed without the leave hook having run.
    inject(DestroyRef).onDestroy(() => this.polling.stop());
  }

  ionViewWillEnter(): void {
    this.polling.start();
  }

  ionViewWillLeave(): void {
    this.polling.stop();
  }

  /** Each is drawn as soon as it is there, whatever the others do. */
  private async read(machine: Device, code: QuantityCode): Promise<void> {
    // Labels and values belong together by position. An empty value becomes 0, and a label without
    // a value becomes NaN; a repeated label keeps its last value.
    const reply = await this.transport.requestFertilizer(machine, sensorCurveMessage(code));
    const { labels, values } = readSensorCurve(reply);
    const curve = new Map(labels.map((label, i) => [label, Number(values[i])]));
    // Builds a new map from the current one: a signal does not notice a map changed in place, and
    // the reads may finish in any order without undoing each other. The whole curve of this
    // quantity is replaced.
    this.curves.update((curves) => new Map(curves).set(code, curve));
  }
}

/** On the local network only a web address names the machine; for any other one the default is asked. */
function machineOf(query: ParamMap) {
  // Missing parameters count as empty. `https` addresses pass the check below too, since they also
  // begin with `http`.
  const [series, address] = [query.get('series') ?? '', query.get('address') ?? ''];
  const isNamed = address.startsWith('http');
  return deviceOf(
    { series, address: isNamed ? address : '' },
    query.get('local') === '1',
    'machine',
  );
}
