import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { breaksCaretText } from '@core/codec/caret-text';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { MachineFile } from '@core/machine-file';
import { fromScaled, parseNumber } from '@core/numbers';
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
  protected readonly form = new ListForm<HeatingGroup>({
    file: this.file,
    empty: NEW_GROUP,
    choices: ['begin', 'end'],
    itemsOf: heatingGroupsOf,
    refusalOf: ({ name, target }) => {
      if (parseNumber(target) === undefined) return ['提示', '请输入合法的目标温度'];
      return breaksCaretText(name) ? ['提示', '名称不能包含 ^ = #'] : undefined;
    },
    put: withHeatingGroup,
    isLocked: () => !this.isOn(),
    texts: {
      noneToDelete: ['提示', '请选择要删除的数据'],
      visitor: ['失败', '游客无此权限'],
      failed: '失败',
      saved: ['成功', '配置已生效'],
    },
  });
  /** The first is the tank of clean water, the others belong to the recycler's groups. */
  private readonly tanks = this.page.perDevice<readonly HeatingTank[]>(() => []);
  protected readonly rows = computed(() =>
    this.form.items().map((group, i) => {
      const tank = this.tanks()[i];
      return {
        ...group,
        current: tank && `${fromScaled(tank.temperature, 10)}℃`,
        minutes: tank && `${Number(heatingMinutes(tank, group.target).toFixed(1))}'`,
      };
    }),
  );

  protected readonly actions = computed<readonly RuleAction[]>(() => {
    const disabled = !this.file.mayEdit() || !this.isOn();
    return [
      {
        text: this.uis.active,
        run: () => this.form.submit(),
        disabled: !this.file.mayEdit(),
      },
      { text: this.uis.add, run: () => this.form.putAt(), disabled },
      { text: this.uis.update, run: () => this.update(), disabled },
      { text: this.uis.delete, run: () => this.form.delete(), disabled, isDanger: true },
    ];
  });

  constructor() {
    this.page.whenOpened(() => {
      void this.form.read();
      void this.readTanks();
    });
  }

  /** A failure is not shown: the schedule can be edited without the temperatures of the tanks. */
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
}
