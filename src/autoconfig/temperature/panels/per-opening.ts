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
