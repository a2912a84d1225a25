import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { feed_light_config } from './feed-light-config.texts';
import {
  PhotoperiodForm,
  photoperiodFault,
  readDarkness,
  readPhotoperiods,
  removePhotoperiod,
  writePhotoperiod,
} from './photoperiods';

/** What the configuration keeps for an empty field. */
const EMPTY_DARKNESS: Readonly<Record<ConfigStore['edition'], string | undefined>> = {
  standard: '0',
  pro: undefined,
};

/** How long a day each lamp's plants shall have. */
@Component({
  selector: 'app-light-period',
  imports: [
    IonContent,
    IonFooter,
    ChoiceComponent,
    ConfigNoticeComponent,
    InputFieldComponent,
    PageHeaderComponent,
    RuleActionsComponent,
    RuleListComponent,
  ],
  templateUrl: './light-period.page.html',
  styleUrl: '../../core/ui/cards.scss',
  providers: [CONFIG_PAGE],
})
export class LightPeriodPage {
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  protected readonly page = inject(ConfigPage);

  protected readonly uis = textsOf(feed_light_config);
  protected readonly lamps = Array.from('12345678', (value) => ({
    value,
    text: this.uis.LED + value,
  }));

  private readonly light_period = computed(() => readPhotoperiods(this.store));
  protected readonly rows = computed(() =>
    this.light_period()
      .filter(({ lamp }, i, all) => all.findIndex((other) => other.lamp === lamp) === i)
      .map(({ lamp, name, hours, minutes }) => ({
        entry: lamp,
        columns: [name, `${hours}:${minutes}`],
      })),
  );
  /** The lamp whose line is marked */
  protected readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  protected readonly current_edit = this.page.perDevice<PhotoperiodForm>(() => ({
    light_min: readDarkness(this.store),
    device: '',
    light_hour: '',
    light_minute: '',
  }));

  protected readonly actions: readonly RuleAction[] = [
    { text: this.uis.save, run: () => this.onSave() },
    { text: this.uis.del, run: () => void this.onDelDate(), isDanger: true },
  ];

  protected change(part: Partial<PhotoperiodForm>): void {
    this.current_edit.update((edit) => ({ ...edit, ...part }));
  }

  protected onLightPeriodSelected(lamp: number): void {
    const period = this.light_period().find((one) => one.lamp === lamp);
    if (!period) return;
    this.selected.set(lamp);
    this.change({
      device: String(lamp),
      light_hour: period.hours,
      light_minute: period.minutes,
    });
  }

  private onSave(): void {
    const edit = this.current_edit();
    const fault = photoperiodFault(edit);
    if (fault !== undefined) return void this.message.mention('输入错误', fault);
    const emptyDarkness = EMPTY_DARKNESS[this.store.edition];
    if (this.page.save((draft) => writePhotoperiod(draft, edit, emptyDarkness))) {
      this.change({ light_min: readDarkness(this.store) });
    }
  }

  private async onDelDate(): Promise<void> {
    const lamp = this.selected();
    if (lamp === undefined) return void this.message.mention('错误', '请选择你要删除的设备');
    if (!(await this.page.ask('请确定', '您确定要删除该设备:'))) return;
    if (this.page.save((draft) => removePhotoperiod(draft, lamp), '删除失败')) {
      this.selected.set(undefined);
    }
  }
}
