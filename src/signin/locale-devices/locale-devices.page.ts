import { Component, OnDestroy, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { DEFAULT_MACHINE_ADDRESS, HOUSE_PORT, MACHINE_PORT } from '@settings';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { Device, deviceOf, readDevice } from '@core/device';
import { Latest } from '@core/polling';
import { MachineFileQueryService } from '@core/services/machine-files';
import { TransportService } from '@core/transport/transport.service';
import { IconComponent } from '@core/ui/icon.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { MachineListEntry, readMachineList } from './machine-list';

/** Which page shows the device behind a port. */
const PAGES: Readonly<Record<string, string>> = {
  [MACHINE_PORT]: 'fertilizer',
  [HOUSE_PORT]: 'home-page',
};

/** The devices of one local installation. */
@Component({
  selector: 'app-locale-devices',
  imports: [IonContent, IonButton, IconComponent, PageHeaderComponent],
  templateUrl: './locale-devices.page.html',
  styleUrl: '../../core/ui/cards.scss',
  providers: [TransportService, MachineFileQueryService],
})
export class LocaleDevicesPage implements OnDestroy {
  private readonly nav = inject(NavController);
  private readonly files = inject(MachineFileQueryService);
  private readonly reads = new Latest();

  protected readonly devices = signal<readonly MachineListEntry[]>([]);

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((params) => void this.load(readDevice(params)));
  }

  protected gotoDevice(device: MachineListEntry): void {
    const page = PAGES[device.port];
    if (page) this.open(page, device);
  }

  protected exit(): void {
    void this.nav.navigateRoot('/login');
  }

  /** Without a list, the installation's one machine stands in for it. */
  private async load({ address, series, usercode, local }: Device): Promise<void> {
    // The cloud knows machines by their series only.
    const owner = deviceOf({ address, series, usercode, type: '1' }, local || !series);
    const isNewest = this.reads.next();
    try {
      const devices = readMachineList(await this.files.queryJson(owner, 'config/machines.json'));
      if (isNewest()) this.devices.set(devices);
    } catch (failure) {
      if (!isNewest()) return;
      console.log('config/machines.json:', failure);
      const machine = { name: '本地施肥机', ip: DEFAULT_MACHINE_ADDRESS, user: usercode };
      // Nobody shall come back to a list that is not there.
      this.open('fertilizer', machine, true);
    }
  }

  private open(
    page: string,
    { name, ip, user }: Omit<MachineListEntry, 'port'>,
    replaceUrl = false,
  ): void {
    const queryParams = { address: ip, usercode: user, local: '1', name };
    void this.nav.navigateForward(`/${page}`, { queryParams, replaceUrl });
  }

  ngOnDestroy(): void {
    this.reads.cancel();
  }
}
