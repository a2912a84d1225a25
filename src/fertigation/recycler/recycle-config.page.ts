import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { breaksCaretText } from '@core/codec/caret-text';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { Texts, textsOf } from '@core/i18n/language';
import { MachineFile } from '@core/machine-file';
import { parseNumber } from '@core/numbers';
import { MachineFileQueryService, MachineFileWriteService } from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { ListForm } from './list-form';
import {
  NEW_RECIPE,
  Recipe,
  RecipeValue,
  WindowEnd,
  recipeFile,
  recipesOf,
  windowOf,
  withRecipe,
  withWindow,
  wrongValues,
} from './recipe-file';
import { recycleConfig } from './recycle-config.texts';

interface Setting {
  readonly label: string;
  readonly value: RecipeValue;
  readonly unit?: string;
}

/** Shorter circulation leaves the water unmixed. */
const ADVISED_CIRCULATION_SECONDS = 300;

/** The recipes of a machine's recycler, and the hours in which it mixes none. */
@Component({
  selector: 'app-recycle-config',
  imports: [
    IonContent,
    IonFooter,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    TimeFieldComponent,
  ],
  providers: [DEVICE_PAGE, MachineFileQueryService, MachineFileWriteService],
  templateUrl: './recycle-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './recycle-config.page.scss'],
})
export class RecycleConfigPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);

  protected readonly uis = textsOf(recycleConfig);
  protected readonly columns: readonly { heading: string; value: RecipeValue }[] = [
    { heading: this.uis.purity, value: 'scale' },
    { heading: 'EC', value: 'ec' },
    { heading: 'pH', value: 'ph' },
    { heading: 'A', value: 'scale1' },
    { heading: 'B', value: 'scale2' },
    { heading: 'C', value: 'scale3' },
    { heading: 'D', value: 'scale4' },
    { heading: 'E', value: 'scale5' },
    { heading: 'F', value: 'scale6' },
  ];
  protected readonly shares = this.columns.slice(3).map(({ value }) => value);
  protected readonly settings = settingsOf(this.uis);

  private readonly writer = inject(MachineFileWriteService);
  protected readonly file = new MachineFile({
    path: 'config/auto/recycler.properties',
    // Machines keep this file with an empty last line.
    writer: { send: (machine, text, path) => this.writer.send(machine, `${text}^`, path) },
    list: 'group.',
    settings: this.uis.time_without_fertilizer,
    complete: recipeFile,
    reader: 'admin',
  });
  protected readonly form = new ListForm<Recipe>({
    file: this.file,
    empty: NEW_RECIPE,
    itemsOf: recipesOf,
    refusalOf: (recipe, place) => this.refusalOf(recipe, place),
    put: withRecipe,
    texts: {
      noneToDelete: ['操作失误', '请选择需要删除的数据'],
      visitor: ['操作失败', '游客无权操控系统'],
      failed: '更新失败',
      saved: ['更新成功', '成功更新数据'],
    },
  });

  protected readonly editActions = computed<readonly RuleAction[]>(() => {
    const disabled = !this.file.mayEdit();
    return [
      { text: this.uis.add, run: () => this.form.putAt(), disabled, isMain: false },
      { text: this.uis.save, run: () => this.save(), disabled },
      { text: this.uis.delete, run: () => this.form.delete(), disabled, isDanger: true },
    ];
  });
  protected readonly fileActions = computed<readonly RuleAction[]>(() => [
    { text: this.uis.submit, run: () => this.form.submit(), disabled: !this.file.mayEdit() },
    { text: this.uis.refresh, run: () => this.form.read() },
    { text: this.uis.back, run: () => this.page.back('/fertilizer') },
  ]);

  constructor() {
    this.page.whenOpened(() => void this.form.read());
  }

  protected windowOf(end: WindowEnd): string {
    return windowOf(this.file.content(), end);
  }

  protected setWindow(end: WindowEnd, time: string): void {
    this.file.edit((file) => withWindow(file, end, time));
  }

  protected type(value: RecipeValue, text: string): void {
    this.form.change({ [value]: text });
  }

  private save(): void {
    const place = this.form.selected();
    if (this.form.items().length > 0 && place === undefined) {
      void this.message.mention('操作失误', '请选择需要保存的数据');
      return;
    }
    const isPut = this.form.putAt(place);
    if (isPut && Number(this.form.value().send_after_addwater) < ADVISED_CIRCULATION_SECONDS) {
      void this.message.mention('提醒', '保存成功，但建议加水后至少循环5分钟以上');
    }
  }

  private refusalOf(
    form: Recipe,
    place: number | undefined,
  ): readonly [header: string, text: string] | undefined {
    const name = form.name.trim();
    if ((parseNumber(form.scale) ?? 0) > 100) {
      return ['操作失误', '100以上的纯水，如果回水不足，系统自动用纯净水'];
    }
    if (this.form.items().some((recipe, i) => recipe.name === name && i + 1 !== place)) {
      return ['名称重复', name];
    }
    if (breaksCaretText(name)) return ['操作失误', '名称不能包含 ^ = #'];
    if (wrongValues(form).length > 0) return ['操作失误', '请输入有效的数字'];
    return undefined;
  }
}

/** Returns two groups of fields: the targets of the solution, then how it is mixed. */
function settingsOf(uis: Texts<typeof recycleConfig>): readonly (readonly Setting[])[] {
  // These two texts begin with the unit of the field before them, which is cut off here.
  const [, after = ''] = uis.Second_after_the_cycle.split(/[，,]\s*/);
  const [, pulse = ''] = uis.Second_basic_pulse.split(/[，,]\s*/);
  const targets: readonly Setting[] = [
    { label: `${uis.EC_target}：(0.01)`, value: 'ec' },
    { label: `${uis.PH_target}：(0.1)`, value: 'ph' },
  ];
  const mixing: readonly Setting[] = [
    { label: uis.Tank_diameter_, value: 'storage_diameter' },
    { label: uis.Minimum_height_of_tank_circulation_, value: 'storage_min' },
    { label: uis.Tank_circulation_target_height_, value: 'storage_wanted' },
    { label: uis.Maximum_height_of_reservoir_circulation_, value: 'storage_max' },
    { label: uis.Circulation_before_matching, value: 'send_after_addwater', unit: uis.second },
    { label: after, value: 'mother_step_times', unit: uis.second },
    { label: uis.Mother_liquor_cycle, value: 'step_break_seconds', unit: uis.second },
    { label: pulse, value: 'min_pluse' },
    { label: uis.Acid_base_pulse, value: 'ph_pluse' },
  ];
  return [targets, mixing];
}
