import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Refusal } from '@core/codec/packed-message';
import { Device } from '@core/device';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { ConfigFileQueryService, RuntimePropertiesQueryService } from '@core/services/config-files';
import { TaskControlService } from '@core/services/configuration-commands';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { HUB_POLICIES } from '../hub/hub-policy';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleEditor } from '../rule-editor';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ConfigStore } from '../store/config-store';
import { job_config } from './job-config.texts';
import { POLICIES } from './policies';
import { haveSamePlaces } from './task';
import { TaskFormComponent, TaskTab } from './task-form.component';
import { taskRules } from './task-rules';

/**
 * Tasks that switch outputs for a while, at a time of day or when readings call for it. Either their list is
 * on screen or the form of one; after a refused save both are.
 */
@Component({
  selector: 'app-job-config',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    PageHeaderComponent,
    RuleActionsComponent,
    RuleListComponent,
    TaskFormComponent,
  ],
  providers: [CONFIG_PAGE, RuntimePropertiesQueryService, TaskControlService],
  templateUrl: './job-config.page.html',
  styleUrl: '../../core/ui/cards.scss',
})
export class JobConfigPage {
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  private readonly files = inject(ConfigFileQueryService);
  private readonly runtime = inject(RuntimePropertiesQueryService);
  private readonly control = inject(TaskControlService);
  private readonly injector = inject(Injector);
  protected readonly page = inject(ConfigPage);

  protected readonly uis = textsOf(job_config);
  protected readonly none = textsOf(common).none;
  protected readonly buttonsInARow = POLICIES[this.store.edition].buttonsInARow;

  private readonly states = this.page.perDevice<ReadonlyMap<string, string>>(() => new Map());
  protected readonly tasks = new RuleEditor(taskRules(this.store, this.states), () => {
    this.close();
    void this.refresh();
  });
  /** What the form is open for. */
  protected readonly mode = this.page.perDevice<'add' | 'edit' | 'see' | undefined>(
    () => undefined,
  );
  protected readonly showSumDiv = this.page.perDevice(() => true);
  protected readonly tab = this.page.perDevice<TaskTab>(() => 'filing');
  private readonly formElement = viewChild(TaskFormComponent, { read: ElementRef });

  private readonly isCommanding = signal(false);
  protected readonly actions = computed(() => {
    const { see, edit, add, delete: remove, stop, reset, refresh } = this.uis;
    const isPro = this.buttonsInARow === 3;
    const disabled = isPro && this.tasks.selected() === undefined;
    const isBusy = disabled || this.isCommanding();
    const actions: RuleAction[] = [
      { text: see, run: () => this.open('see'), disabled },
      { text: edit, run: () => this.open('edit'), disabled },
      { text: add, run: () => this.begin() },
      { text: remove, run: () => void this.tasks.delete(), disabled, isDanger: true },
      { text: stop, run: () => void this.command('stop'), disabled: isBusy, isDanger: true },
      { text: reset, run: () => void this.command('reset'), disabled: isBusy },
    ];
    return isPro ? actions : [...actions, { text: refresh, run: () => void this.refresh() }];
  });

  protected readonly formActions = computed<RuleAction[]>(() => [
    { text: this.uis.cancel_back, run: () => this.close(), isMain: false },
    {
      text: this.uis.save_back,
      run: () => this.save(),
      isMain: true,
      disabled: this.mode() === 'see',
    },
  ]);

  constructor() {
    this.page.whenOpened(() => void this.refresh());
  }

  /** Asks the controller how its tasks are getting on; the list itself stands in the configuration. */
  protected async refresh(): Promise<void> {
    const read = await this.page.send(
      (device) => this.runtime.query(device),
      (why) => void this.message.mention('刷新失败', why),
    );
    if (read) this.states.set(read.value);
  }

  private begin(): void {
    this.tasks.reset();
    this.tab.set('filing');
    this.show('add');
  }

  private open(mode: 'see' | 'edit'): void {
    const task = this.tasks.selected();
    if (task === undefined) {
      const missing = mode === 'see' ? '请选择要查看的任务' : '请选择要编辑的任务';
      return void this.message.mention(missing, '');
    }
    this.tasks.open(task);
    this.show(mode);
  }

  private show(mode: 'add' | 'edit' | 'see'): void {
    this.mode.set(mode);
    this.showSumDiv.set(false);
  }

  private close(): void {
    this.mode.set(undefined);
    this.showSumDiv.set(true);
    this.tab.set('filing');
  }

  private save(): void {
    if (this.mode() === 'add') this.tasks.add();
    else this.tasks.modify();
    if (!this.mode()) return;
    this.showSumDiv.set(true);
    // The list has come in above what has to be mended.
    const show = () => this.formElement()?.nativeElement.scrollIntoView();
    afterNextRender({ read: show }, { injector: this.injector });
  }

  private async command(action: 'stop' | 'reset'): Promise<void> {
    if (this.page.refusesVisitor('游客没有权限操作')) return;
    const task = this.tasks.selected();
    if (task === undefined) {
      const missing = action === 'stop' ? '请选择要停止的任务' : '请选择要重置的任务';
      return void this.message.mention(missing, '');
    }
    this.isCommanding.set(true);
    await this.send(action, task);
    this.isCommanding.set(false);
  }

  private async send(action: 'stop' | 'reset', task: number): Promise<void> {
    const failed = (why: string, failure: unknown) =>
      void this.message.toast(`${failure instanceof Refusal ? '执行失败：' : '执行异常：'}${why}`);

    const found = await this.page.send((device) => this.isOnController(device, task), failed);
    if (!found) return;
    if (!found.value) {
      return void this.message.mention('提示', '任务列表已修改，请先返回上一级保存并生效');
    }
    const sent = await this.page.send(
      (device) => this.control.update(device, task, action),
      failed,
    );
    if (sent) void this.message.toast('执行成功');
  }

  /** The command names a task by its number, and the controller counts the tasks that it has. */
  private async isOnController(device: Device, task: number): Promise<boolean> {
    const { fileOf, open } = HUB_POLICIES[this.store.edition];
    const file = await this.files.queryWhole(device, fileOf(device.serial));
    return haveSamePlaces(this.store.parse(open(file)), this.store, task);
  }
}
