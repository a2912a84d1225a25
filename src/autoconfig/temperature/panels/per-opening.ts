import { WritableSignal, inject, linkedSignal, untracked } from '@angular/core';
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
 * asks before it drops what is typed and not stored.
 */
export function savedSettings<T extends object>(
  read: (period: Block) => T,
  save: (edit: T) => boolean,
): { edit: WritableSignal<T>; save: () => boolean } {
  const edit = perOpening(read);
  const stored = perOpening(read);
  const store = () => {
    const isStored = save(edit());
    if (isStored) stored.set(edit());
    return isStored;
  };
  const isChanged = () => JSON.stringify(edit()) !== JSON.stringify(stored());
  const drop = () => edit.set(stored());
  inject(PeriodEditor).settings.add({ isChanged, store, drop });
  return { edit, save: store };
}
