import { computed, inject } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { EntryForm, OpenForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { placeOf } from '../place-of';
import { irrigationStrategy, slotFaults } from './irrigation-strategy.texts';
import { EMPTY_SLOT, FIRST_SLOT, SlotEdit, slotFault, withWholeMinute } from './slot-edit';
import { fieldText } from './slot-lines';
import { editOf, slotOf, startOf } from './slot-settings';
import { StrategyEdit, TimeSlot, startTimeOf, withSlot } from './strategy-file';

const TO_THE_MINUTE = 'HH:mm'.length;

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
  readonly opened = this.typed.entry;

  private readonly list = computed(() => this.strategy.fields().grid_schema_series_data);
  /**
   * The place that saving takes: one slot starts at a time. The slot that has it is marked, and is the one to
   * delete.
   */
  readonly index = computed(() => {
    if (!this.listShow()) return -1;
    const starts = this.list().map((slot) => startTimeOf(slot).slice(0, TO_THE_MINUTE));
    const edit = withWholeMinute(this.edit());
    const start = edit.start_hour && startOf(edit).slice(0, TO_THE_MINUTE);
    return placeOf(starts, start, this.opened());
  });

  constructor(private readonly strategy: EntryForm<StrategyEdit>) {}

  gridSchemaItem(position: number): void {
    const slot = this.list()[position];
    if (!slot) return;
    this.typed.open(editOf(slot), position);
    this.listShow.set(true);
  }

  /** The values stay when the editor closes, and are there again for the next new slot. */
  listControl(mode: 'open' | 'close'): void {
    this.listShow.set(mode === 'open');
  }

  save_time(): void {
    if (this.store()) void this.message.toastWithSeconds(this.uis.saved, 1000);
  }

  isChanged(): boolean {
    return this.listShow() && this.typed.isChanged();
  }

  /** The values may serve for a slot of the next strategy, which has other ones. */
  revert(): void {
    this.typed.openSilently(this.typed.before());
    this.listShow.set(false);
  }

  store(): boolean {
    const edit = withWholeMinute(this.edit());
    this.edit.set(edit);
    const fault = slotFault(edit);
    if (fault !== undefined) return this.refuse(fault);
    const [slots, place] = [this.list(), this.index()];
    const stored = slotOf(edit, slots[place] ?? slots[this.opened() ?? -1]);
    if ('refused' in stored) {
      const { noNumber } = textsOf(slotFaults);
      return this.refuse(`${noNumber}\n${fieldText(this.uis, stored.refused)}`);
    }
    this.setList(withSlot(without(slots, place), stored.slot));
    this.listShow.set(false);
    return true;
  }

  delete_time(): void {
    const [slots, place] = [this.list(), this.index()];
    if (slots[place]) this.setList(without(slots, place));
    else this.refuse(this.uis.noSlot);
  }

  private refuse(text: string): false {
    void this.message.mention(textsOf(common).notice, text);
    return false;
  }

  /** The editor is empty then. */
  private setList(grid_schema_series_data: readonly TimeSlot[]): void {
    this.strategy.change({ grid_schema_series_data });
    this.typed.openSilently(EMPTY_SLOT);
  }
}

function without(slots: readonly TimeSlot[], place: number): readonly TimeSlot[] {
  return slots.filter((_, one) => one !== place);
}
