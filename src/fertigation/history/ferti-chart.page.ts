import { Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, ParamMap } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ChartComponent } from '@core/charts/chart.component';
import { dayText } from '@core/dates';
import { deviceOf } from '@core/device';
import { readSensorCurve, sensorCurveMessage } from '@core/services/sensor-curve';
import { TransportService } from '@core/transport/transport.service';
import { failureText, isGivenUp } from '@core/failure';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { Curves, QUANTITIES, QuantityCode, todayOption } from './today';

const RELOAD_MS = 600_000;

/** What a fertigation machine has measured today, for a frame beside its panel. */
@Component({
  selector: 'app-ferti-chart',
  imports: [IonButton, ChartComponent],
  providers: [TransportService],
  template: `
    <ion-button fill="outline" (click)="refresh()">刷新</ion-button>
    <app-chart theme="dark" [option]="option()" label="设备跟踪数据" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      grid-template-rows: auto minmax(0, 1fr);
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
  private readonly machine = machineOf(inject(ActivatedRoute).snapshot.queryParamMap);

  private readonly curves = signal<Curves>(new Map());
  protected readonly option = computed(() => todayOption(this.curves(), dayText(new Date())));

  private reload?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.reload));
    for (const { code } of QUANTITIES) void this.read(code);
  }

  /** The frame begins anew, also on a new day. */
  protected refresh(): void {
    location.reload();
  }

  ionViewWillEnter(): void {
    this.reload = setTimeout(() => this.refresh(), RELOAD_MS);
  }

  ionViewWillLeave(): void {
    clearTimeout(this.reload);
  }

  private async read(code: QuantityCode): Promise<void> {
    try {
      const message = sensorCurveMessage(code);
      const reply = await this.transport.requestFertilizer(this.machine, message);
      const { labels, values } = readSensorCurve(reply);
      const curve = new Map(labels.map((label, i) => [label, Number(values[i])]));
      this.curves.update((curves) => new Map(curves).set(code, curve));
    } catch (failure) {
      if (!isGivenUp(failure)) void this.message.toast(failureText(failure));
    }
  }
}

/** On the local network only a web address names the machine; for any other one the default is asked. */
function machineOf(query: ParamMap) {
  const [series, address] = [query.get('series') ?? '', query.get('address') ?? ''];
  const isNamed = address.startsWith('http');
  return deviceOf(
    { series, address: isNamed ? address : '' },
    query.get('local') === '1',
    'machine',
  );
}
