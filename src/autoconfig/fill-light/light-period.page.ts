/*
 * Edits the light period of each lamp, next to one darkness value that holds for all. The rows are
 * computed from the store, and choosing one opens it in the lamp form. Saving checks both forms
 * together and writes them in a single draft; deleting takes the stored line whose lamp stands in
 * the form. The forms are brought up to date only after the store has taken the change.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { EntryForm, OpenForms } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, askedAbout } from '@core/ui/rule-list.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { feed_light_config } from './feed-light-config.texts';
import {
  photoperiodFault,
  readDarkness,
  readPhotoperiods,
  removePhotoperiod,
  writePhotoperiod,
} from './photoperiods';

const NO_LAMP = { device: '', light_hour: '', light_minute: '' };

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
  /**
   * The values are the texts '1' to '8', while stored lines carry the lamp as a number, hence the
   * String() calls where the two meet.
   */
  protected readonly lamps = Array.from('12345678', (value) => ({
    value,
    text: this.uis.LED + value,
  }));

  private readonly light_period = computed(() => readPhotoperiods(this.store));
  /**
   * A lamp that is stored more than once gets one row, from its first line. For lamps 1, 2, 1 the
   * first places are 0, 1, 0, so the third line fails 0 === 2 and is dropped. Selecting a row also
   * finds the first line, so the row and the form agree.
   */
  protected readonly rows = computed(() =>
    this.light_period()
      .filter(({ lamp }, i, all) => all.findIndex((other) => other.lamp === lamp) === i)
      .map(({ lamp, name, hours, minutes }) => ({
        entry: lamp,
        columns: [name, `${hours}:${minutes}`],
      })),
  );
  /**
   * Has to be declared before `darkness`, which takes it as its inner forms. The lamp form joins
   * in the constructor, once all fields exist.
   */
  private readonly lampForm = new OpenForms();
  /** It holds for all lamps. */
  protected readonly darkness = new EntryForm(() => ({ light_min: readDarkness(this.store) }), {
    inner: this.lampForm,
  });
  protected readonly lamp = new EntryForm(() => NO_LAMP, { choices: ['device'] });
  /** The lamp in the form, if it has a line: so it is the one that is replaced or deleted. */
  protected readonly selected = computed(
    () => this.rows().find(({ entry }) => String(entry) === this.lamp.fields().device)?.entry,
  );

  protected readonly actions: readonly RuleAction[] = [
    { text: this.uis.save, run: () => this.onSave() },
    { text: this.uis.del, run: () => void this.onDelDate(), isDanger: true },
  ];

  constructor() {
    this.lampForm.addFields(this.lamp, () => this.onSave());
  }

  protected onLightPeriodSelected(lamp: number): void {
    const period = this.light_period().find((one) => one.lamp === lamp);
    if (!period) return;
    const { hours: light_hour, minutes: light_minute } = period;
    this.lamp.open({ device: String(lamp), light_hour, light_minute }, lamp);
  }

  /**
   * Tells whether the data was stored. The result matters to the lamp form's registration in the
   * constructor, which uses this method as its save handler.
   */
  private onSave(): boolean {
    // The field names of the two forms don't overlap, so they can be merged into one object that
    // is checked and written as a whole.
    const edit = { ...this.darkness.fields(), ...this.lamp.fields() };
    const fault = photoperiodFault(edit);
    if (fault !== undefined) {
      void this.message.mention('输入错误', fault);
      return false;
    }
    // Standard stores '0' for an empty darkness field, pro has undefined for it.
    const emptyDarkness = EMPTY_DARKNESS[this.store.edition];
    if (!this.page.save((draft) => writePhotoperiod(draft, edit, emptyDarkness))) return false;
    this.lamp.markSaved();
    // Read back from the store, so the field follows what is now kept there and not what was
    // typed.
    this.darkness.openSilently({ light_min: readDarkness(this.store) });
    return true;
  }

  private async onDelDate(): Promise<void> {
    // Fixed before the question is asked, so the lamp removed is the one named in the question,
    // whatever happens to the form while the dialog is open.
    const lamp = this.selected();
    if (lamp === undefined) return void this.message.mention('错误', '请选择你要删除的设备');
    const question = askedAbout('您确定要删除该设备:', this.rows(), lamp);
    if (!(await this.page.ask('请确定', question))) return;
    // What is typed of it goes with it.
    if (this.page.save((draft) => removePhotoperiod(draft, lamp), '删除失败'))
      this.lamp.markSaved();
  }
}
