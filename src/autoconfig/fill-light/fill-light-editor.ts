import { inject, linkedSignal } from '@angular/core';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { FillLight, FillLightForm, POLICIES, faultOf, storeFillLight } from './fill-light';

/** The form of one fill light. */
export class FillLightEditor<Form extends FillLightForm> {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly policy = POLICIES[this.store.edition];

  readonly form = linkedSignal(() => this.light.read(this.store, this.policy));

  constructor(private readonly light: FillLight<Form>) {}

  change(part: Partial<Form>): void {
    this.form.update((form) => ({ ...form, ...part }));
  }

  save(): void {
    const form = this.form();
    const fault = faultOf(this.light, form, this.policy);
    if (fault !== undefined) return void this.message.mention('输入错误', fault);
    if (!this.page.save((draft) => storeFillLight(draft, this.light, form, this.policy))) return;
    void this.message.mention('确定', '已保存所有数据');
  }
}
