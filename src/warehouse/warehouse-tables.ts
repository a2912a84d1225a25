import { Injectable, inject, signal } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { Reading } from '@core/reading';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { NO_TABLES, goodsTables } from './goods-tables';
import { ParameterQueryService, TABLE } from './warehouse-messages';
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
      () => this.parameters.query(names.map((name) => TABLE[name])),
      (tables) => this.all.set(goodsTables(tables)),
      (why) => void this.message.toast(this.uis.tablesFailed + why),
    );
  }
}
