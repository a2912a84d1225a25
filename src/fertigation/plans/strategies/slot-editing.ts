import { WritableSignal, computed, inject } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { irrigationStrategy, slotFaults } from './irrigation-strategy.texts';
import { EMPTY_SLOT, FIRST_SLOT, SlotEdit, slotFault, withWholeMinute } from './slot-edit';
import { fieldText } from './slot-lines';
import { editOf, slotOf, startOf } from './slot-settings';
import { StrategyEdit, TimeSlot, startTimeOf, withSlot } from './strategy-file';

/** The time slots of the edited strategy, and the editor in which one of them is open. */
export class SlotEditing {
  private readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(irrigationStrategy);

  readonly listShow = this.page.perDevice(() => false);
  readonly tab = this.page.perDevice<'irrigation' | 'limit'>(() => 'irrigation');
  readonly edit = this.page.perDevice<SlotEdit>(() => FIRST_SLOT);
  /** The slot that the editor's values come from. */
  private readonly origin = this.page.perDevice<TimeSlot | undefined>(() => undefined);
  /** Position of the highlighted slot. */
  readonly index = this.page.perDevice<number | undefined>(() => undefined);

  private readonly list = computed(() => this.strategy().grid_schema_series_data);

  constructor(private readonly strategy: WritableSignal<StrategyEdit>) {}

  gridSchemaItem(position: number): void {
    const slot = this.list()[position];
    if (!slot) return;
    this.index.set(position);
    this.origin.set(slot);
    this.edit.set(editOf(slot));
    this.listShow.set(true);
  }

  /** The values stay when the editor closes, and are there again for the next new slot. */
  listControl(mode: 'open' | 'close'): void {
    this.listShow.set(mode === 'open');
    if (mode === 'close') this.index.set(undefined);
  }

  /** One slot starts at a time: another start time makes another slot. */
  save_time(): void {
    const edit = withWholeMinute(this.edit());
    this.edit.set(edit);
    const fault = slotFault(edit);
    if (fault !== undefined) return this.mention(fault);
    const replaced = this.list().find((slot) => startTimeOf(slot) === startOf(edit));
    const stored = slotOf(edit, replaced ?? this.origin());
    if ('refused' in stored) {
      const { noNumber } = textsOf(slotFaults);
      return this.mention(`${noNumber}\n${fieldText(this.uis, stored.refused)}`);
    }
    this.setList(withSlot(this.list(), stored.slot));
    void this.message.toastWithSeconds(this.uis.saved, 1000);
    this.clear_time_select();
    this.listShow.set(false);
  }

  delete_time(): void {
    const index = this.index();
    if (index === undefined || index >= this.list().length) {
      return this.mention(this.uis.noSlot);
    }
    this.setList(this.list().filter((_, position) => position !== index));
    this.clear_time_select();
  }

  private mention(text: string): void {
    void this.message.mention(textsOf(common).notice, text);
  }

  private clear_time_select(): void {
    this.index.set(undefined);
    this.origin.set(undefined);
    this.edit.set(EMPTY_SLOT);
  }

  private setList(slots: readonly TimeSlot[]): void {
    this.strategy.update((strategy) => ({ ...strategy, grid_schema_series_data: slots }));
  }
}
