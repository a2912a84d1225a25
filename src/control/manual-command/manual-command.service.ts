import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { packMessage, replyBody, responseCodeOf } from '@core/codec/packed-message';
import { RelayStates, switchStateString } from '@core/outputs/relays';
import { DeviceQuery } from '@core/session/device-query';
import { TransportService } from '@core/transport/transport.service';
import { COMMAND_TIMEOUT_MS } from '../command-timeout';

export type ManualControl = 'run' | 'stop';

const CONTROL: Record<ManualControl, string> = { run: '1', stop: '9' };

/** Takes a zone under manual control with the given relays, or gives it back to automatic control. */
@Injectable()
export class ManualCommandService {
  private readonly transport = inject(TransportService);

  /** Rejects when the controller does not confirm. */
  async execute(
    { series, serial, usercode }: DeviceQuery,
    control: ManualControl,
    relays: RelayStates,
    netsSetUp: boolean,
  ): Promise<void> {
    // Ten watering times and the relay whose time changed: manual control leaves them alone.
    const noWatering = Array.from({ length: 11 }, () => [F.ldata, '0'] as const);
    const message = packMessage(
      '015',
      [F.serial, serial],
      [F.control_status, CONTROL[control]],
      [F.switcher_status, switchStateString(relays.switcher)],
      [F.water_status, switchStateString(relays.water)],
      [F.usercode, usercode],
      [F.onebyte0, netsSetUp ? '1' : '0'],
      [F.option, '0'],
      ...noWatering,
    );
    const body = replyBody(
      await this.transport.request(message, { series, timeoutMs: COMMAND_TIMEOUT_MS }),
    );
    const responseCode = responseCodeOf(body);
    if (responseCode !== '00') throw `code=${responseCode}`;
  }
}
