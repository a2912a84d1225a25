/*
 * Runs the page for timed and conditional tasks along two separate paths. Adding, editing and
 * deleting go through `tasks`, a rule editor over the stored configuration, while stop and reset
 * are sent to the controller at once, after working out which number the task has there. `mode`
 * tells whether the form is open and for what, `showSumDiv` whether the list shows. The editor's
 * callback closes the form, and `save` takes the cleared `mode` as success. `refresh` fills
 * `states`, which the rules of the list are given.
 */
import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Refusal, changeFailureText, isAnswerLost } from '@core/failure';
import { Device } from '@core/device';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { RuntimePropertiesQueryService } from '@core/services/config-files';
import { ConfigUploadService } from '@core/services/config-upload';
import { TaskControlService } from '@core/services/configuration-commands';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleEditor } from '../rule-editor';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ConfigTransfer } from '../hub/config-transfer';
import { ConfigStore } from '../store/config-store';
import { job_config } from './job-config.texts';
import { POLICIES } from './policies';
import { numberOnController, taskCodes } from './task';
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
    ConfigNoticeComponent,
    NamingNoticeComponent,
    PageHeaderComponent,
    RuleActionsComponent,
    RuleListComponent,
    TaskFormComponent,
  ],
  providers: [
    CONFIG_PAGE,
    ConfigTransfer,
    ConfigUploadService,
    RuntimePropertiesQueryService,
    TaskControlService,
  ],
  templateUrl: './job-config.page.html',
  styleUrl: '../../core/ui/cards.scss',
})
export class JobConfigPage {
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  private readonly runtime = inject(RuntimePropertiesQueryService);
  private readonly control = inject(TaskControlService);
  private readonly transfer = inject(ConfigTransfer);
  private readonly injector = inject(Injector);
  protected readonly page = inject(ConfigPage);

  protected readonly uis = textsOf(job_config);
  protected readonly none = textsOf(common).none;
  protected readonly needsChoice = POLICIES[this.store.edition].needsChoice;

  private readonly states = this.page.perDevice<ReadonlyMap<string, string>>(() => new Map());
  /**
   * The callback clears `mode` through `close`, which is how `save` learns that a change was
   * taken, and then asks the controller for fresh states.
   */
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

  /**
   * Stays false in the standard edition, where the buttons can be pressed with nothing selected;
   * `open` and `command` therefore check the selection themselves.
   */
  private readonly needsTask = computed(
    () => this.needsChoice && this.tasks.selected() === undefined,
  );
  /**
   * Names the task by its code, not its place. `orderOf`, `stop` and `command` must all get this
   * same key, or the buttons would not follow the order. Selections count from 1: 2 reads
   * `codes[1]`, and no selection reads index -1, which is undefined and leaves nothing behind
   * `task `.
   */
  private readonly object = computed(() => {
    const code = taskCodes(this.store)[(this.tasks.selected() ?? 0) - 1];
    return `task ${code ?? ''}`;
  });
  /** At once, on the controller. */
  protected readonly commands = computed<RuleAction[]>(() => {
    const order = this.page.orderOf(this.object());
    const needsTask = this.needsTask();
    const { stop, reset, refresh } = this.uis;
    const commands: RuleAction[] = [
      {
        text: stop,
        run: () => this.command('stop'),
        disabled: needsTask || order.isStopping(),
        isMain: true,
        isDanger: true,
      },
      {
        text: reset,
        run: () => this.command('reset'),
        disabled: needsTask || order.isUnderWay('reset'),
      },
    ];
    return this.needsChoice
      ? commands
      : [...commands, { text: refresh, run: () => this.refresh() }];
  });
  /** In the configuration. */
  protected readonly edits = computed<RuleAction[]>(() => {
    const disabled = this.needsTask();
    const { see, edit, add, delete: remove } = this.uis;
    return [
      { text: see, run: () => this.open('see'), disabled, isMain: false },
      { text: edit, run: () => this.open('edit'), disabled },
      { text: add, run: () => this.begin() },
      { text: remove, run: () => this.tasks.delete(), disabled, isDanger: true },
    ];
  });

  protected readonly formActions = computed<RuleAction[]>(() => [
    { text: this.uis.cancel_back, run: () => this.cancel(), isMain: false },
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
      // A dialog that comes late could lie over the button that stops a task.
      (why) => void this.message.toast(`刷新失败\n${why}`),
    );
    // Without a result the last known states stay; a result with an empty map still replaces them.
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

  private cancel(): void {
    this.tasks.revert();
    this.close();
  }

  private close(): void {
    this.mode.set(undefined);
    this.showSumDiv.set(true);
    this.tab.set('filing');
  }

  private save(): void {
    if (this.mode() === 'add') this.tasks.add();
    else this.tasks.modify();
    // If the editor accepted the task, its callback has already cleared `mode`. A mode that is
    // still set means a refusal, so the form stays open and the list is shown with it.
    if (!this.mode()) return;
    this.showSumDiv.set(true);
    // The list has come in above what has to be mended.
    const show = () => this.formElement()?.nativeElement.scrollIntoView();
    // The list takes up room only once it is rendered; scrolling earlier would miss the form's
    // final place. The injector is passed because this runs outside an injection context.
    afterNextRender({ read: show }, { injector: this.injector });
  }

  private async command(action: 'stop' | 'reset'): Promise<void> {
    if (this.page.refusesVisitor('游客没有权限操作')) return;
    const task = this.tasks.selected();
    if (task === undefined) {
      const missing = action === 'stop' ? '请选择要停止的任务' : '请选择要重置的任务';
      return void this.message.mention(missing, '');
    }
    // Codes and selection are taken before the first wait, so choosing another task meanwhile does
    // not turn the command to that one.
    const codes = taskCodes(this.store);
    const send = async (device: Device) => {
      // A task's place in the edited list may differ from its place on the controller, so its
      // number is looked up among the tasks there. If the lookup finds none, nothing is sent and
      // false comes back.
      const onController = this.store.originalTasks() ?? (await this.readTasks(device));
      const number = numberOnController(onController, codes, task);
      if (number !== undefined) await this.control.update(device, number, action);
      return number !== undefined;
    };
    const object = this.object();
    const failed = (_: string, failure: unknown) => {
      const heading = failure instanceof Refusal ? '执行失败：' : '执行异常：';
      void this.message.toast(heading + changeFailureText(failure));
      // With the answer lost, the command may still have been carried out, so the states are read
      // anew.
      if (isAnswerLost(failure)) void this.refresh();
    };
    const answer =
      action === 'stop'
        ? await this.page.stop(object, send, failed)
        : await this.page.command(object, { name: action, send }, failed);
    // `answer` wraps the boolean from `send`: without it there is nothing more to report here, and
    // a false value means that the task has no number on the controller.
    if (!answer) return;
    if (answer.value) void this.message.toast('执行成功');
    else void this.message.mention('提示', '任务列表已修改，请先返回上一级保存并生效');
  }

  /** After an upload without an answer only the controller knows in which places its tasks are. */
  private async readTasks(device: Device): Promise<readonly string[]> {
    const text = await this.transfer.fetch(device);
    // Tasks without a code keep their place as '': `['A', undefined, 'B']` becomes `['A', '',
    // 'B']`, so B is still the third. Dropping them would shift the numbers of those behind.
    return taskCodes(this.store.parse(text)).map((code) => code ?? '');
  }
}
