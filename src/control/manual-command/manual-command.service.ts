import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { acceptedReply, packMessage } from '@core/codec/packed-message';
import { RelayStates, switchStateString } from '@core/outputs/relays';
import { Device } from '@core/device';
import { TransportService } from '@core/transport/transport.service';

type ManualControl = 'run' | 'stop';

const CONTROL: Record<ManualControl, string> = { run: '1', stop: '9' };

/** Takes a zone under manual control with the given relays, or gives it back to automatic control. */
@Injectable()
export class ManualCommandService {
  private readonly transport = inject(TransportService);

  /** Rejects when the controller does not confirm. */
  async execute(
    zone: Device,
    control: ManualControl,
    relays: RelayStates,
    netsSetUp: boolean,
  ): Promise<void> {
    // Ten watering times and the relay whose time changed: manual control leaves them alone.
    const noWatering = Array.from({ length: 11 }, () => [F.ldata, '0'] as const);
    const message = packMessage(
      '015',
      [F.serial, zone.serial],
      [F.control_status, CONTROL[control]],
      [F.switcher_status, switchStateString(relays.switcher)],
      [F.water_status, switchStateString(relays.water)],
      [F.usercode, zone.usercode],
      [F.onebyte0, netsSetUp ? '1' : '0'],
      [F.option, '0'],
      ...noWatering,
    );
    acceptedReply(await this.transport.request(zone, message), '015');
  }
}
