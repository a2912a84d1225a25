import { Injectable, inject } from '@angular/core';
import { isErrorReply } from '@core/codec/packed-message';
import { Peer } from '@core/device';
import { SiteRecord } from '@core/session/site-list';
import { TransportService } from '@core/transport/transport.service';

/** One query to the cloud for all zones of all greenhouses. */
@Injectable()
export class HouseBatchStatusQueryService {
  private readonly transport = inject(TransportService);

  async query(cloud: Peer, sites: readonly SiteRecord[], group: string): Promise<string> {
    const message = `320#${sites.map((site) => `${site.series}#`).join('')}`;
    const reply = await this.transport.request(cloud, message, { group });
    if (isErrorReply(reply)) throw reply;
    return reply;
  }
}
