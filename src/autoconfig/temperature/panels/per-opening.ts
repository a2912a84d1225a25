import { WritableSignal, inject, linkedSignal, untracked } from '@angular/core';
import { EntryForm } from '@core/open-forms';
import { Block } from '../../store/config-store';
import { PeriodEditor } from '../period-editor';
import { periodBlock } from '../periods';

/**
 * What is typed for the selected period: it begins anew each time a period is opened, and stays with it when
 * that gets another place in the day. `before` is what was there for the last one.
 */
export function perOpening<T>(initial: (period: Block, before?: T) => T): WritableSignal<T> {
  const periods = inject(PeriodEditor);
  return linkedSignal<unknown, T>({
    source: periods.opening,
    // Period 0 has no settings.
    computation: (_, previous) =>
      untracked(() => initial(periodBlock(periods.selected() ?? 0), previous?.value)),
  });
}

/**
 * Settings that a button of their own stores, as `perOpening`. `save` does so, or says why it cannot. The page
 * asks before it drops what is typed and not stored; a panel that goes by itself tells of it.
 */
export function savedSettings<T extends object>(
  read: (period: Block) => T,
  save: (edit: T) => boolean,
): { edit: WritableSignal<T>; save: () => boolean } {
  const periods = inject(PeriodEditor);
  const typed = new EntryForm(() => read(periodBlock(periods.selected() ?? 0)), {
    state: perOpening,
  });
  const store = () => {
    const isStored = save(typed.fields());
    if (isStored) typed.markSaved();
    return isStored;
  };
  periods.settings.addFields(typed, store);
  return { edit: typed.fields, save: store };
}
