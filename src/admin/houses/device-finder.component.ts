import { Component, computed, inject, output, signal } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { ChoiceComponent } from '@core/ui/choice.component';
import { RuleListComponent, RuleRow } from '@core/ui/rule-list.component';
import { SignedInUser } from '../account/signed-in-user';
import {
  EnterpriseAdminService,
  EnterpriseDeviceRecord,
  EnterpriseRecord,
} from '../enterprises/enterprise-admin.service';
import { manageHouses } from './manage-houses.texts';
import { typeText } from './site-entries';

/** Picks a device from the lists of the user's enterprises. */
@Component({
  selector: 'app-device-finder',
  imports: [ChoiceComponent, RuleListComponent],
  template: `
    <app-choice
      [label]="uis.enterprise"
      [placeholder]="uis.choose"
      [choices]="choices()"
      [value]="enterprise()"
      (chosen)="ask($event)"
    />
    <app-rule-list [rows]="rows()" (opened)="choose($event)" />
  `,
})
export class DeviceFinderComponent {
  private readonly service = inject(EnterpriseAdminService);

  readonly chosen = output<EnterpriseDeviceRecord>();

  protected readonly uis = textsOf(manageHouses);
  private readonly queries = new Latest();
  private readonly enterprises = signal<readonly EnterpriseRecord[]>([]);
  private readonly devices = signal<readonly EnterpriseDeviceRecord[]>([]);
  protected readonly enterprise = signal('');

  protected readonly choices = computed(() =>
    this.enterprises().map(({ id, name }) => ({ value: id, text: `${id}-${name}` })),
  );
  protected readonly rows = computed<readonly RuleRow[]>(() =>
    this.devices().map(({ serias, name, version, type }, entry) => ({
      entry,
      columns: [`${name}[${typeText(type)}]${serias}${this.uis.version}${version}`],
    })),
  );

  constructor() {
    this.service.queryEnterprises(inject(SignedInUser).code).then(
      (enterprises) => this.enterprises.set(enterprises),
      () => undefined,
    );
  }

  protected async ask(enterprise: string): Promise<void> {
    this.enterprise.set(enterprise);
    const isCurrent = this.queries.next();
    const devices = await this.service.queryDevices(enterprise).catch(() => undefined);
    if (devices && isCurrent()) this.devices.set(devices);
  }

  protected choose(entry: number): void {
    const device = this.devices()[entry];
    if (device) this.chosen.emit(device);
  }
}
