import { Injectable, computed, inject, signal } from '@angular/core';
import { Peer } from '@core/device';
import { CutReply } from '@core/failure';
import { textsOf } from '@core/i18n/language';
import { Reading } from '@core/reading';
import { Saved, saveOnto } from '@core/save-onto';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { CloudPage } from '@core/visit';
import { NO_TABLES, entryOf, goodsTables, mergedEntry } from './goods-tables';
import {
  CHANGE,
  Code,
  ParameterChange,
  ParameterEntry,
  ParameterQueryService,
  ParameterUpdateService,
  TABLE,
} from './warehouse-messages';
import { warehouse } from './warehouse.texts';

/** A change of one entry. */
export interface EntryChange {
  readonly type: Code;
  readonly change: ParameterChange;
  /** The table that it was edited in */
  readonly before: readonly ParameterEntry[];
  /** The entry as it shall be; its code may depend on those that the table has by now. */
  readonly edited: (present: readonly ParameterEntry[]) => ParameterEntry;
}

/** What a page knows of the warehouse's tables, and how it changes them. */
@Injectable()
export class WarehouseTables {
  private readonly page = inject(CloudPage);
  private readonly parameters = inject(ParameterQueryService);
  private readonly updates = inject(ParameterUpdateService);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(warehouse);

  readonly reading = new Reading();
  readonly all = signal(NO_TABLES);
  /** Those that are there already serve while they are read again: nothing moves then. */
  readonly notice = computed(() => {
    const state = this.reading.state();
    return state === 'done' || (state === 'under way' && this.all() !== NO_TABLES)
      ? undefined
      : state;
  });

  async load(...names: (keyof typeof TABLE)[]): Promise<void> {
    await this.reading.read(
      () =>
        this.page.readToEdit((cloud) =>
          this.parameters.query(
            names.map((name) => TABLE[name]),
            cloud,
          ),
        ),
      (tables) => this.all.set(goodsTables(tables)),
      (why) => void this.message.toast(this.uis.tablesFailed + why),
    );
  }

  async read(type: Code, cloud: Peer): Promise<readonly ParameterEntry[]> {
    const [table] = await this.parameters.query([type], cloud);
    if (!table) throw new CutReply();
    return table.data;
  }

  /** Changes an entry as the cloud has it now: others work with the tables, too. */
  async save(
    cloud: Peer,
    { type, change, before, edited }: EntryChange,
    questions: Questions,
  ): Promise<Saved<ParameterEntry | undefined> | undefined> {
    let mine: ParameterEntry | undefined;
    return saveOnto<ParameterEntry | undefined, Peer>(
      cloud,
      {
        path: `table ${type}`,
        read: async (cloud) => {
          const table = await this.read(type, cloud);
          mine ??= edited(table);
          return entryOf(table, mine.p_value);
        },
        merge: (present, winner) => {
          if (change === CHANGE.delete) return { file: undefined };
          if (change === CHANGE.add || !present) return { file: mine };
          const known = entryOf(before, present.p_value);
          const { entry, isDisputed } = mergedEntry(known, mine!, present, winner);
          const disputed = isDisputed ? this.uis.changedElsewhere + present.p_desc : undefined;
          return { file: entry, disputed };
        },
        text: (entry) => (entry ? [entry.p_value, entry.p_desc, entry.p_remark].join('^') : ''),
        write: (_, entry) => this.updates.update(type, entry ?? mine!, change),
      },
      questions,
    );
  }
}
