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

  protected gotoDevice({ name, ip, port, user }: MachineListEntry): void {
    const page = PAGES[port];
    if (page) this.open(page, ip, user, name);
  }

  protected exit(): void {
    void this.nav.navigateRoot('/login');
  }

  /** Without a list, the installation's one machine stands in for it. */
  private async load({ address, series, usercode, local }: Device): Promise<void> {
    // The cloud knows machines by their series only.
    const machine = deviceOf({ address, series, usercode, type: '1' }, local || !series);
    const isNewest = this.reads.next();
    try {
      const devices = readMachineList(await this.files.queryJson(machine, 'config/machines.json'));
      if (isNewest()) this.devices.set(devices);
    } catch (failure) {
      if (!isNewest()) return;
      console.log('config/machines.json:', failure);
      this.open('fertilizer', DEFAULT_MACHINE_ADDRESS, usercode, '本地施肥机');
    }
  }

  private open(page: string, address: string, usercode: string, name: string): void {
    const queryParams = { address, usercode, local: '1', name };
    void this.nav.navigateForward(`/${page}`, { queryParams });
  }

  ngOnDestroy(): void {
    this.reads.cancel();
  }
}
