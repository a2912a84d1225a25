/*
 * Reads one fill light into an editable form, and checks and stores it by the policy of the
 * store's edition. It calls inject() itself, so it must be created in an injection context, such
 * as a field initializer of a page.
 */
import { Signal, inject, linkedSignal } from '@angular/core';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import {
  FillLight,
  FillLightForm,
  POLICIES,
  faultOf,
  isStoredWhole,
  storeFillLight,
} from './fill-light';

/** The form of one fill light. */
export class FillLightEditor<Form extends FillLightForm> {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly policy = POLICIES[this.store.edition];

  private readonly typed: EntryForm<Form>;
  readonly form: Signal<Form>;

  constructor(private readonly light: FillLight<Form>) {
    this.typed = new EntryForm(() => light.read(this.store, this.policy), {
      state: (initial) => linkedSignal(initial),
    });
    this.form = this.typed.fields;
  }

  change(part: Partial<Form>): void {
    this.typed.change(part);
  }

  save(): void {
    // Taken before saving, because `before` is still needed afterwards to tell stored values from
    // typed ones.
    const [form, before] = [this.form(), this.typed.before()];
    const fault = faultOf(this.light, form, this.policy);
    if (fault !== undefined) return void this.message.mention('输入错误', fault);
    if (!this.page.save((draft) => storeFillLight(draft, this.light, form, this.policy))) return;
    this.typed.markSaved();
    // With the pro policy, a light that is off has only its enable key written.
    if (!isStoredWhole(form, this.policy)) {
      // All but the switch is still only typed.
      this.typed.openSilently({ ...before, isOn: form.isOn });
      // Lays the typed values over the old ones again, so they remain unsaved edits.
      this.typed.change(form);
    }
    void this.message.mention('确定', '已保存所有数据');
  }
}
