import { Injectable, inject } from '@angular/core';
import { isErrorReply } from '@core/codec/packed-message';
import { CLOUD } from '@core/device';
import { isFertilizer } from '@core/session/site-list';
import { cloudHost } from '@core/transport/cloud-host';
import { TransportService } from '@core/transport/transport.service';

export type UpgradeMode = 'upgrade' | 'forced';

/** Under these names the cloud keeps the firmware of greenhouse controllers and fertigation machines. */
export type Product = 'greenhouse' | 'zazidediviv';

/** Tells single devices to fetch another firmware from the cloud. */
@Injectable()
export class DeviceUpgradeService {
  private readonly transport = inject(TransportService);

  /** What the device says of its last upgrade. */
  queryUpgradeResult(series: string, type: string): Promise<string> {
    return this.send(series, type, '903');
  }

  /** What the device says to the order. */
  updateDeviceVersion(
    series: string,
    type: string,
    mode: UpgradeMode,
    product: Product,
    version: string,
  ): Promise<string> {
    const order = ['902', mode === 'upgrade' ? '1' : '2', cloudHost(), product, version];
    return this.send(series, type, order.join('|'));
  }

  private async send(series: string, type: string, message: string): Promise<string> {
    const device = { ...CLOUD, series };
    const reply = await (isFertilizer(type)
      ? this.transport.requestFertilizer(device, message)
      : this.transport.request(device, message));
    if (isErrorReply(reply)) throw reply;
    return reply.split('|')[1] ?? '';
  }
}
