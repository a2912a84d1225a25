import { Injectable, inject, signal } from '@angular/core';
import { CLOUD, Peer } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { Reading } from '@core/reading';
import { notSent } from '@core/failure';
import { changesEnded } from '@core/transport/changes';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { NO_TABLES, goodsTables } from './goods-tables';
import { ParameterEntry, ParameterQueryService, TABLE } from './warehouse-messages';
import { warehouse } from './warehouse.texts';

/** What a page knows of the warehouse's tables. */
@Injectable()
export class WarehouseTables {
  private readonly parameters = inject(ParameterQueryService);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(warehouse);

  readonly reading = new Reading();
  readonly all = signal(NO_TABLES);

  async load(...names: (keyof typeof TABLE)[]): Promise<void> {
    await this.reading.read(
      async () => {
        await changesEnded(CLOUD);
        return this.parameters.query(names.map((name) => TABLE[name]));
      },
      (tables) => this.all.set(goodsTables(tables)),
      (why) => void this.message.toast(this.uis.tablesFailed + why),
    );
  }

  /** The goods as the cloud has them now, for a change of them. */
  async goods(cloud: Peer): Promise<readonly ParameterEntry[]> {
    const tables = await this.parameters.query([TABLE.goods], cloud).catch(notSent);
    return goodsTables(tables).goods;
  }
}
