/*
 * Joins the polled site list with the detail of one greenhouse zone or machine and turns both into
 * what the template draws: gauges, a history line, a player address and captions. A click on a
 * list line goes to `showDetial`, which picks the zone or the machine; the computed values follow
 * from there. Entering the page starts the polling and leaving it stops it. The services are
 * provided on the component, so each page instance has its own connections and state. Other pages
 * are opened through `open`, which marks them as called from here.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Params, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { STREAM_PLAYER } from '@settings';
import { ChartComponent } from '@core/charts/chart.component';
import { deviceOfSite, deviceQueryParams } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { MachineComponent } from '@core/machine-diagram/machine.component';
import { parseNumber } from '@core/numbers';
import { ConfigFileQueryService } from '@core/services/config-files';
import { DeviceAuthService, FertilizerLoginService } from '@core/services/device-sign-in';
import { NameConfigService } from '@core/services/name-config';
import {
  DailyHistoryQueryService,
  HouseMemoriesQueryService,
  MemDetailQueryService,
  SerialDetailQueryService,
} from '@core/services/zone-queries';
import { lastDevice } from '@core/session/last-device';
import { siteOf } from '@core/session/site-list';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { FrameComponent } from '@core/ui/frame.component';
import { IconComponent } from '@core/ui/icon.component';
import { NoSitesComponent } from '@core/ui/no-sites.component';
import { LiveValuesComponent } from '@core/ui/live-values.component';
import { DayFieldComponent } from './day-field.component';
import { DashboardSites } from './dashboard-sites';
import { DesktopGreenhouseData } from './desktop-greenhouse-data';
import { desktopTexts } from './desktop.texts';
import { FertigationPanelComponent } from './fertigation-panel.component';
import { GaugeName, gaugeOption, lineOption } from './chart-options';
import { QUANTITIES, recordLabel } from './history';
import { HouseviserComponent } from './houseviser.component';
import { OperationViewComponent } from './operation-view.component';
import { DashboardListLine, DashboardSite, firstStream, playerAddress } from './sites';

type View = 'product' | 'realtime' | 'history';

const NO_ZONE = '请选择一个温室';

/** The wall display: all sites of the user, and one greenhouse zone or machine of them in detail. */
@Component({
  selector: 'app-desktop',
  imports: [
    ChartComponent,
    DayFieldComponent,
    FertigationPanelComponent,
    FrameComponent,
    HouseviserComponent,
    IconComponent,
    IonContent,
    IonHeader,
    LiveValuesComponent,
    MachineComponent,
    NoSitesComponent,
    OperationViewComponent,
  ],
  providers: [
    TransportService,
    ConfigFileQueryService,
    DailyHistoryQueryService,
    DeviceAuthService,
    FertilizerLoginService,
    HouseMemoriesQueryService,
    MemDetailQueryService,
    NameConfigService,
    SerialDetailQueryService,
    DashboardSites,
    DesktopGreenhouseData,
  ],
  templateUrl: './desktop.page.html',
  styleUrl: './desktop.page.scss',
})
export class DesktopPage {
  private readonly router = inject(Router);
  private readonly message = inject(AlertToastPresenter);
  private readonly transport = inject(TransportService);
  protected readonly board = inject(DashboardSites);
  protected readonly greenhouse = inject(DesktopGreenhouseData);

  protected readonly uis = textsOf(desktopTexts);
  protected readonly view = signal<View>('realtime');
  /** What stands beside the site list. */
  protected readonly detail = signal<'zone' | 'machine' | 'none'>('zone');
  /**
   * The site as it was when clicked: later polls don't change it. It is remembered when the view
   * changes, and `openMachine` then hides it.
   */
  private readonly machine = signal<DashboardSite | undefined>(undefined);
  protected readonly openMachine = computed(() =>
    this.detail() === 'machine' ? this.machine() : undefined,
  );

  protected readonly quantities = QUANTITIES;
  /**
   * The `key` of an entry in `QUANTITIES`; `t` is the temperature.
   */
  protected readonly house_map_type = signal<string>('t');

  /**
   * For zone 3 of `一号温室` this is the name, then 3, then the word for zone in the user's language.
   */
  protected readonly caption = computed(() => {
    const site = this.greenhouse.site();
    return site ? site.name + this.greenhouse.chosen()?.serial + this.uis.zone : '';
  });

  protected readonly isOld = computed(() => !!this.greenhouse.site()?.isOld);

  /** Empty until a zone is chosen; a greenhouse without a camera shows the player without a stream. */
  protected readonly player = computed(() => {
    const site = this.greenhouse.site();
    return site ? playerAddress(STREAM_PLAYER, firstStream(site.video)) : '';
  });

  /**
   * Empty until the zone has answered once; afterwards the last values stay, as `zone` keeps them.
   */
  protected readonly sensor_item = computed(() => {
    const zone = this.greenhouse.zone();
    if (!zone) return [];
    return [
      { name: '温度℃', en: 'Temperature', value: zone.temperature },
      { name: '湿度%', en: 'Humility', value: zone.humi },
      { name: '光照Lux', en: 'Light', value: zone.light },
      { name: 'Co2', en: 'PPM', value: zone.co2 },
    ];
  });

  /**
   * Light is shown in thousands and CO2 in hundreds: 12000 lux stands at 12 and 450 ppm at 4.5.
   * These fields use `greenhouse` and must stay below it, as fields are set up in order.
   */
  protected readonly gauges = [
    this.gauge('temperature', '温度', () => this.greenhouse.zone()?.temperature, 1),
    this.gauge('humidity', '湿度', () => this.greenhouse.zone()?.humi, 1),
    this.gauge('lux', '光照', () => this.greenhouse.zone()?.light, 1000),
    this.gauge('co2', 'CO2', () => this.greenhouse.zone()?.co2, 100),
  ];

  /**
   * Undefined without records, so there is no empty chart. Labels use the day stored with the
   * records and not the date field, which may have moved on. An unknown key falls back to the
   * first quantity.
   */
  protected readonly historyOption = computed(() => {
    const { day, records } = this.greenhouse.history();
    if (records.length === 0) return undefined;
    const quantity = QUANTITIES.find(({ key }) => key === this.house_map_type()) ?? QUANTITIES[0];
    const labels = records.map((record) => recordLabel(day, record));
    return lineOption(quantity.zh, labels, records.map(quantity.of));
  });

  /**
   * Ionic keeps a page alive while another covers it, so the constructor won't run again on
   * return; this hook does.
   */
  ionViewWillEnter(): void {
    // The site list editor opens from here: its changes show on the way back.
    void this.board.start();
    this.greenhouse.start();
  }

  /**
   * The polls are stopped before the open queries are ended, so that no poll sends a new one in
   * between.
   */
  ionViewWillLeave(): void {
    this.board.stop();
    this.greenhouse.stop();
    this.transport.endQueries();
  }

  protected onProduct(): void {
    this.show('product');
  }

  protected onRealtime(): void {
    this.show('realtime');
  }

  /**
   * History belongs to a zone. Without one the user gets a message and the view stays as it was.
   */
  protected onHistory(): void {
    if (this.greenhouse.chosen()) this.show('history');
    else void this.message.OkCancel('操作错误', NO_ZONE);
  }

  /**
   * An open machine gives way to the picked view, and then no list line is marked. An open zone
   * stays, since the views show its data.
   */
  private show(view: View): void {
    this.view.set(view);
    if (this.detail() === 'machine') this.detail.set('none');
  }

  /**
   * A machine is known by its series alone, whereas zones of one greenhouse share a series and
   * need the serial too. A line without a target is never open.
   */
  protected isOpen({ target }: DashboardListLine): boolean {
    if (!target || this.detail() === 'none') return false;
    if (this.detail() === 'machine') return target.series === this.machine()?.series;
    const chosen = this.greenhouse.chosen();
    return target.series === chosen?.series && target.serial === chosen.serial;
  }

  /**
   * Type `0` is a greenhouse and anything else a machine. Nothing happens for a line without a
   * target or a site that has left the list. Opening a machine leaves the chosen zone in place,
   * and its polls run on.
   */
  protected showDetial({ target }: DashboardListLine): void {
    const site = target && siteOf(this.board.sites(), target.series);
    if (site?.type === '0') {
      this.detail.set('zone');
      this.greenhouse.choose(deviceOfSite(site, target!.serial));
    } else if (site) {
      this.detail.set('machine');
      this.machine.set(site);
    }
  }

  protected onShowDataClicked(): void {
    this.greenhouse.queryHouseRealMap();
  }

  protected onDailyReport(): void {
    this.openReport('daily-report');
  }

  protected onMonthReport(): void {
    this.openReport('month-report');
  }

  /** The reports take their zone from the selected device. */
  private openReport(report: string): void {
    const chosen = this.greenhouse.chosen();
    if (!chosen) {
      void this.message.toast(NO_ZONE);
      return;
    }
    // Has to precede the navigation, because the report looks up its device there.
    lastDevice.write(chosen);
    this.open(`house-report-menu/${report}`);
  }

  protected onManageDevice(): void {
    this.open('manage-houses');
  }

  protected onChangePassword(): void {
    this.open('change-password');
  }

  /**
   * Does nothing until a zone is chosen.
   */
  protected onShowHideGreenhouse(): void {
    const chosen = this.greenhouse.chosen();
    if (chosen) this.open('house-detail', { ...deviceQueryParams(chosen), data: '' });
  }

  /** Opens the machine that feeds the chosen greenhouse. */
  protected onOpenFertilizer(): void {
    // A greenhouse names its machine by series. If it names none, or one that isn't in the user's
    // list, nothing opens.
    const machine = siteOf(this.board.sites(), this.greenhouse.site()?.fertilizer ?? '');
    // There the type would be the machine's view.
    if (machine) this.open('fertilizer', deviceQueryParams(deviceOfSite({ ...machine, type: '' })));
  }

  /**
   * `desktop` tells the opened page where it was called from. `query` is spread last, so a
   * caller's own `desktop` would win.
   */
  private open(route: string, query: Params = {}): void {
    void this.router.navigate([`/${route}`], { queryParams: { desktop: '1', ...query } });
  }

  /**
   * `value` is a function so that the signals behind it are read inside `computed`; a plain value
   * would freeze the gauge at its first state.
   */
  private gauge(name: GaugeName, label: string, value: () => string | undefined, scale: number) {
    const shown = computed(() => {
      // Missing or unreadable text gives undefined and is not divided, so the gauge can tell no
      // value from zero.
      const number = parseNumber(value());
      return number === undefined ? undefined : number / scale;
    });
    return { label, option: computed(() => gaugeOption(name, shown())) };
  }
}
