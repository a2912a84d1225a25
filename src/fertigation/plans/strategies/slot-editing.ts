import { WritableSignal, computed, inject } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { EntryForm, OpenForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { irrigationStrategy, slotFaults } from './irrigation-strategy.texts';
import { EMPTY_SLOT, FIRST_SLOT, SlotEdit, slotFault, withWholeMinute } from './slot-edit';
import { fieldText } from './slot-lines';
import { editOf, slotOf, startOf } from './slot-settings';
import { StrategyEdit, TimeSlot, startTimeOf, withSlot } from './strategy-file';

/** The time slots of the edited strategy, and the editor in which one of them is open. */
export class SlotEditing implements OpenForm {
  private readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(irrigationStrategy);

  readonly listShow = this.page.perDevice(() => false);
  readonly tab = this.page.perDevice<'irrigation' | 'limit'>(() => 'irrigation');
  private readonly typed = new EntryForm<SlotEdit>(() => FIRST_SLOT);
  readonly edit = this.typed.fields;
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
    this.typed.open(editOf(slot));
    this.listShow.set(true);
  }

  /** The values stay when the editor closes, and are there again for the next new slot. */
  listControl(mode: 'open' | 'close'): void {
    this.listShow.set(mode === 'open');
    if (mode === 'close') this.index.set(undefined);
  }

  save_time(): void {
    if (this.store()) void this.message.toastWithSeconds(this.uis.saved, 1000);
  }

  isChanged(): boolean {
    return this.listShow() && this.typed.isChanged();
  }

  drop(): void {
    this.typed.drop();
    this.listControl('close');
  }

  /** One slot starts at a time: another start time makes another slot. */
  store(): boolean {
    const edit = withWholeMinute(this.edit());
    this.edit.set(edit);
    const fault = slotFault(edit);
    if (fault !== undefined) return this.refuse(fault);
    const replaced = this.list().find((slot) => startTimeOf(slot) === startOf(edit));
    const stored = slotOf(edit, replaced ?? this.origin());
    if ('refused' in stored) {
      const { noNumber } = textsOf(slotFaults);
      return this.refuse(`${noNumber}\n${fieldText(this.uis, stored.refused)}`);
    }
    this.setList(withSlot(this.list(), stored.slot));
    this.clear_time_select();
    this.listShow.set(false);
    return true;
  }

  delete_time(): void {
    const index = this.index();
    if (index === undefined || index >= this.list().length) {
      this.refuse(this.uis.noSlot);
      return;
    }
    this.setList(this.list().filter((_, position) => position !== index));
    this.clear_time_select();
  }

  private refuse(text: string): false {
    void this.message.mention(textsOf(common).notice, text);
    return false;
  }

  private clear_time_select(): void {
    this.index.set(undefined);
    this.origin.set(undefined);
    this.typed.fill(EMPTY_SLOT);
  }

  private setList(slots: readonly TimeSlot[]): void {
    this.strategy.update((strategy) => ({ ...strategy, grid_schema_series_data: slots }));
  }
}
