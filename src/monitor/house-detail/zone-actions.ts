import { Injectable, inject, signal } from '@angular/core';
import { Params } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { PageTarget, isCommand, pageTarget, screenOrForm } from '@core/canvas/page-target';
import { Device, deviceQueryParams } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { MemoryUpdateService } from '@core/services/machine-files';
import { HouseSession } from '@core/session/house-session';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { isProEdition, isProForScreens } from './edition';
import { detail_menu, device_detail } from './house-detail.texts';
import { zoneCache } from './zone-cache';
import { ZoneLive } from './zone-live';
import { MenuEntry } from './zone-menu';

export type MenuRow = keyof typeof detail_menu;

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

const timeoutMs = 12_000;

/** Where the menu and the screens of a zone lead, and the commands that they send. */
@Injectable()
export class ZoneActions {
  private readonly nav = inject(NavController);
  private readonly transport = inject(TransportService);
  private readonly memory = inject(MemoryUpdateService);
  private readonly session = inject(HouseSession);
  private readonly live = inject(ZoneLive);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(device_detail);
  private readonly openings = new Latest();

  /** The device is being asked for what was tapped last: until it answers, no other tap counts. */
  readonly isUnderWay = signal(false);

  /** The user has gone elsewhere: what was still to open stays closed. */
  cancel(): void {
    this.openings.cancel();
    this.isUnderWay.set(false);
  }

  async openRow(device: Device, row: MenuRow): Promise<void> {
    if (row === 'auto') return this.openConfiguration(device, isProEdition);
    const data = this.live.text();
    const more: Partial<Record<MenuRow, Params>> = {
      hauto: { data },
      history: { data, returnDetail: '1' },
    };
    await this.open(ROUTES[row], device, more[row]);
  }

  /** True when the entry was a command that the device accepted. */
  async openEntry(device: Device, { file, name }: MenuEntry): Promise<boolean> {
    if (isCommand(file)) return this.actionCommand(device, file, name);
    if (file) await this.openTarget(device, screenOrForm(file));
    return false;
  }

  async gotoConfigedPage(device: Device, ui: string): Promise<void> {
    if (ui === '/auto-config' || ui === 'auto-config.mu') {
      return this.openConfiguration(device, isProForScreens);
    }
    if (ui) await this.openTarget(device, pageTarget(ui));
  }

  /** True when the device accepted the command. */
  async actionCommand(device: Device, command: string, name: string): Promise<boolean> {
    if (this.session.isVisitor(device)) {
      void this.message.toast(this.uis.visitor);
      return false;
    }
    if (this.isUnderWay()) return false;
    const isCurrent = this.openings.next();
    this.isUnderWay.set(true);
    try {
      await this.memory.updateMem(device, command.trim());
      void this.message.toast(this.uis.commandSent.replace('%', () => name));
      return true;
    } catch (failure) {
      const text = this.uis.commandFailed.replace('%', () => name);
      void this.message.toast(text + failureText(failure));
      return false;
    } finally {
      if (isCurrent()) this.isUnderWay.set(false);
    }
  }

  private async openTarget(device: Device, target: PageTarget): Promise<void> {
    if (target.kind === 'screen') await this.open('house-detail', device, { json: target.file });
    else if (target.kind === 'route') await this.open(target.path, device);
    else {
      const { configname, initname } = target;
      await this.open('system-config', device, { configname, initname });
    }
  }

  /** A controller that does not say its edition is a standard one. */
  private async openConfiguration(
    device: Device,
    isPro: (reply: string) => boolean,
  ): Promise<void> {
    if (this.isUnderWay()) return;
    const isCurrent = this.openings.next();
    this.isUnderWay.set(true);
    const reply = await this.transport.request(device, '317', { timeoutMs }).catch(() => '');
    if (!isCurrent()) return;
    this.isUnderWay.set(false);
    await this.open(isPro(reply) ? 'auto-config2' : 'auto-config', device);
  }

  async backToFirstScreen(device: Device): Promise<void> {
    const queryParams = { ...deviceQueryParams(device), data: this.live.text() };
    await this.nav.navigateBack('/house-detail', { queryParams });
  }

  async backToSites(device: Device, fromDashboard: boolean): Promise<void> {
    const { address, usercode, local } = device;
    const site = { address, usercode, name: this.uis.localHouse, local: '1' };
    const queryParams = local ? { ...site, data: '', series: '', serial: '' } : {};
    const isDashboard = fromDashboard && !local;
    await this.nav.navigateBack(isDashboard ? '/desktop' : '/home-page', { queryParams });
  }

  private async open(route: string, device: Device, more: Params = {}): Promise<void> {
    // What the user changes elsewhere has to show on the way back.
    if (route !== 'house-detail') zoneCache.expire(device);
    const path = ['/', ...route.split('/').filter((part) => part !== '')];
    await this.nav.navigateForward(path, {
      queryParams: { ...deviceQueryParams(device), ...more },
    });
  }
}
