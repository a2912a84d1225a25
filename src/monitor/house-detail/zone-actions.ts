/*
 * Turns choices in a zone's menu and on its screens into navigation or into commands to the
 * controller. Whatever leads forward ends in open, which adds the device's parameters to the
 * address. The configuration pages need a question to the controller first, and isAskingEdition
 * holds back a second one meanwhile. The ways back to the first screen and to the sites go through
 * WayBack instead and do not expire the cached state.
 */
import { Injectable, inject, signal } from '@angular/core';
import { Params } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { MenuEntry } from '@core/canvas/device-menu';
import {
  PageTarget,
  destination,
  isCommand,
  pageTarget,
  screenOrForm,
} from '@core/canvas/page-target';
import { Device, deviceQueryParams } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { ScreenCommands } from '@core/services/screen-commands';
import { TransportService } from '@core/transport/transport.service';
import { WayBack } from '@core/way-back';
import { isProEdition, isProForScreens } from './edition';
import { detail_menu, device_detail } from './house-detail.texts';
import { zoneCache } from './zone-cache';
import { ZoneLive } from './zone-live';

export type MenuRow = keyof typeof detail_menu;

/**
 * The row auto has no route here because its page depends on the controller's edition. The Record
 * type makes a new menu row without a route a compile error.
 */
const ROUTES: Record<Exclude<MenuRow, 'auto'>, string> = {
  manu: 'manual-command',
  hauto: 'half-auto',
  disablesw: 'disable-switcher',
  renamesw: 'update-switch-name',
  houseparam: 'house-parameter',
  setledhead: 'set-led-head',
  history: 'house-report-menu',
  userview: 'user-view',
};

/** Where the menu and the screens of a zone lead, and the commands that they send. */
@Injectable()
export class ZoneActions {
  private readonly page = inject(DevicePage);
  private readonly nav = inject(NavController);
  private readonly wayBack = inject(WayBack);
  private readonly transport = inject(TransportService);
  private readonly commands = inject(ScreenCommands);
  private readonly live = inject(ZoneLive);
  private readonly uis = textsOf(device_detail);

  readonly isAskingEdition = signal(false);

  async openRow(device: Device, row: MenuRow): Promise<void> {
    if (row === 'auto') return this.openConfiguration(device, isProEdition);
    // Half-auto and history are handed the live text. For the other rows more[row] is undefined,
    // so open falls back to its empty default.
    const data = this.live.text();
    const more: Partial<Record<MenuRow, Params>> = {
      hauto: { data },
      history: { data, returnDetail: '1' },
    };
    await this.open(ROUTES[row], device, more[row]);
  }

  /** Resolves to true when the entry was a command that the device accepted. */
  async openEntry(device: Device, { file, name }: MenuEntry): Promise<boolean> {
    if (isCommand(file)) return this.commands.send(file, name);
    // An entry without a file opens nothing and resolves to false.
    if (file) await this.openTarget(device, screenOrForm(file));
    return false;
  }

  async gotoConfigedPage(device: Device, ui: string): Promise<void> {
    // Screens read the edition reply by another rule than the menu: a bare "pro" counts as pro
    // here, but not in openRow.
    if (ui === '/auto-config' || ui === 'auto-config.mu') {
      return this.openConfiguration(device, isProForScreens);
    }
    if (ui) await this.openTarget(device, pageTarget(ui));
  }

  private async openTarget(device: Device, target: PageTarget): Promise<void> {
    const { route, query } = destination(target, 'house-detail');
    await this.open(route, device, query);
  }

  /** Opens the configuration page for the controller's edition. Without an answer it counts as standard. */
  private async openConfiguration(
    device: Device,
    isPro: (reply: string) => boolean,
  ): Promise<void> {
    // The menu and the screens share this flag, so a second tap during the question is dropped and
    // does not open a second page.
    if (this.isAskingEdition()) return;
    this.isAskingEdition.set(true);
    // A failed request becomes an empty reply, which still arrives wrapped in an object and so
    // opens a page. No page opens when send itself resolves to nothing.
    const asked = await this.page.send(() => this.transport.request(device, '317').catch(() => ''));
    this.isAskingEdition.set(false);
    if (asked) await this.open(isPro(asked.value) ? 'auto-config2' : 'auto-config', device);
  }

  backToFirstScreen(device: Device): void {
    const queryParams = { ...deviceQueryParams(device), json: '', data: this.live.text() };
    this.wayBack.to('/house-detail', queryParams);
  }

  backToSites(device: Device, fromDashboard: boolean): void {
    const { address, usercode, local } = device;
    const site = { address, usercode, name: this.uis.localHouse, local: '1' };
    const queryParams = local ? { ...site, data: '', series: '', serial: '' } : {};
    // A local device leads to the home page even when the user came from the dashboard, and takes
    // its address and usercode along.
    const isDashboard = fromDashboard && !local;
    this.wayBack.to(isDashboard ? '/desktop' : '/home-page', queryParams);
  }

  /**
   * Parameters in `more` replace the device's own ones of the same name, because they are spread
   * last.
   */
  private async open(route: string, device: Device, more: Params = {}): Promise<void> {
    // The user may change the zone on the next page: its state is asked for again on the way back.
    if (route !== 'house-detail') zoneCache.expire(device);
    // Empty parts are dropped, so "/a/b" and "a/b" both give the path "/", "a", "b".
    const path = ['/', ...route.split('/').filter((part) => part !== '')];
    await this.nav.navigateForward(path, {
      queryParams: { ...deviceQueryParams(device), ...more },
    });
  }
}
