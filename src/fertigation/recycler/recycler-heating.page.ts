import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { breaksCaretText } from '@core/codec/caret-text';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { MachineFile } from '@core/machine-file';
import { fromScaled, parseNumber } from '@core/numbers';
import { OpenForms } from '@core/open-forms';
import { MachineFileQueryService, MachineFileWriteService } from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import {
  HeatingGroup,
  HeatingTank,
  NEW_GROUP,
  heatingFile,
  heatingGroupsOf,
  heatingMinutes,
  isHeatingOn,
  withHeating,
  withHeatingGroup,
} from './heating-file';
import { ListForm } from './list-form';
import { RecyclerStatusQueryService, heatingTanks } from './recycler-status';
import { recyclerHeating } from './recycler-heating.texts';

/** When a machine's recycler heats its water, and how warm. */
@Component({
  selector: 'app-recycler-heating',
  imports: [
    IonContent,
    IonFooter,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    TimeFieldComponent,
  ],
  providers: [
    DEVICE_PAGE,
    MachineFileQueryService,
    MachineFileWriteService,
    RecyclerStatusQueryService,
  ],
  templateUrl: './recycler-heating.page.html',
  styleUrls: ['../../core/ui/cards.scss', './recycler-heating.page.scss'],
})
export class RecyclerHeatingPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly recycler = inject(RecyclerStatusQueryService);

  protected readonly uis = textsOf(recyclerHeating);
  private readonly writer = inject(MachineFileWriteService);
  protected readonly file = new MachineFile({
    path: 'config/auto/recycler_heating.properties',
    writer: { send: (machine, text, path) => this.writer.send(machine, text, path, '417') },
    list: 'group.',
    settings: this.uis.enale,
    complete: heatingFile,
    reader: 'admin',
  });
  protected readonly isOn = computed(() => isHeatingOn(this.file.content()));
  private readonly groups = computed(() => heatingGroupsOf(this.file.content()));
  /** The first is the tank of clean water, the others belong to the recycler's groups. */
  private readonly tanks = this.page.perDevice<readonly HeatingTank[]>(() => []);
  protected readonly rows = computed(() =>
    this.groups().map((group, i) => {
      const tank = this.tanks()[i];
      return {
        ...group,
        current: tank && `${fromScaled(tank.temperature, 10)}℃`,
        minutes: tank && `${Number(heatingMinutes(tank, group.target).toFixed(1))}'`,
      };
    }),
  );
  protected readonly form = new ListForm<HeatingGroup>({
    empty: NEW_GROUP,
    choices: ['begin', 'end'],
    items: this.groups,
    refusalOf: ({ name, target }) => {
      if (parseNumber(target) === undefined) return ['提示', '请输入合法的目标温度'];
      return breaksCaretText(name) ? ['提示', '名称不能包含 ^ = #'] : undefined;
    },
    put: (group, place) => this.file.edit((file) => withHeatingGroup(file, group, place)),
  });
  private readonly forms = new OpenForms();

  protected readonly actions = computed<readonly RuleAction[]>(() => {
    const disabled = !this.file.mayEdit() || !this.isOn();
    return [
      {
        text: this.uis.active,
        run: () => this.commit(),
        disabled: !this.file.mayEdit(),
      },
      { text: this.uis.add, run: () => this.form.putAt(), disabled },
      { text: this.uis.update, run: () => this.update(), disabled },
      { text: this.uis.delete, run: () => this.delete(), disabled, isDanger: true },
    ];
  });

  constructor() {
    // It is locked while heating is off.
    this.forms.add({
      isChanged: () => this.isOn() && this.form.isChanged(),
      store: () => this.form.store(),
      drop: () => this.form.drop(),
    });
    this.page.whenOpened(() => {
      void this.read();
      void this.readTanks();
    });
    this.page.whenLeft(() => this.file.reading.cancel());
  }

  protected read(): Promise<boolean> {
    return this.form.reread(() => this.file.read());
  }

  /** Without them, the schedule is there all the same. */
  private async readTanks(): Promise<void> {
    const read = await this.page.send((machine) => this.recycler.send(machine));
    if (read) this.tanks.set(heatingTanks(read.value));
  }

  protected turn(isOn: boolean): void {
    this.file.edit((file) => withHeating(file, isOn));
  }

  private update(): void {
    const place = this.form.selected();
    if (place === undefined) void this.message.mention('提示', '请选择要修改的数据');
    else this.form.putAt(place);
  }

  private delete(): void {
    const place = this.form.selected();
    if (place === undefined) {
      void this.message.mention('提示', '请选择要删除的数据');
      return;
    }
    this.file.edit((file) => file.edit((draft) => draft.removeItem('group.', place)));
    this.form.release();
  }

  private async commit(): Promise<void> {
    if (this.page.refusesVisitor('失败', '游客无此权限')) return;
    if (!this.forms.store()) return;
    const before = this.groups();
    const failed = (why: string) => void this.message.mention('失败', why);
    const saved = await this.file.write({ failed });
    if (!saved) return;
    void this.message.mention('成功', '配置已生效');
    this.form.follow(before);
  }
}
