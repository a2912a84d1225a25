import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CLOUD_PAGE, CloudPage } from '@core/visit';
import { PRIVILEGED_USERS } from '@settings';
import { accountFault } from './password-rules';
import { SignedInUser } from './signed-in-user';
import { RESET_FAILURES, USER_RECORD_FILE, UserRecordFile, tellFailure } from './user-record-file';

type Work = 'add' | 'reset';

/** Privileged users register others here, and give a new password to whoever has lost the own one. */
@Component({
  selector: 'app-add-user',
  imports: [IonContent, CommandButtonComponent, InputFieldComponent, PageHeaderComponent],
  providers: [CLOUD_PAGE, USER_RECORD_FILE],
  template: `
    <app-page-header heading="用户管理" (back)="onBack()" />
    <ion-content>
      <div class="page">
        <section class="card">
          <app-input-field
            label="手机号:"
            mode="text"
            [value]="user_code()"
            (typed)="user_code.set($event)"
          />
          <app-input-field
            label="密 码:"
            mode="text"
            secret="new-password"
            [value]="password()"
            (typed)="password.set($event)"
          />
        </section>
        <div class="pair">
          <app-command-button
            label="添加用户"
            [busy]="work() === 'add'"
            [disabled]="work() === 'reset'"
            (pressed)="onAddUser()"
          />
          <app-command-button
            label="重置密码"
            [outlined]="true"
            [busy]="work() === 'reset'"
            [disabled]="work() === 'add'"
            (pressed)="onReset()"
          />
        </div>
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class AddUserPage {
  private readonly page = inject(CloudPage);
  private readonly user = inject(SignedInUser);
  private readonly file = inject(UserRecordFile);
  private readonly message = inject(AlertToastPresenter);
  private readonly nav = inject(NavController);

  protected readonly user_code = signal('');
  protected readonly password = signal('');
  private readonly latest = signal<Work>('add');
  protected readonly work = computed(() => (this.page.isSaving() ? this.latest() : undefined));

  protected onBack(): void {
    this.nav.back();
  }

  protected onAddUser(): Promise<void> {
    const failures = { read: '用户添加失败', write: '用户添加失败' };
    return this.run('add', '用户已添加', failures);
  }

  protected onReset(): Promise<void> {
    return this.run('reset', '密码已修改', RESET_FAILURES);
  }

  private async run(work: Work, done: string, failures: typeof RESET_FAILURES): Promise<void> {
    if (this.work()) return;
    const usercode = this.user_code().trim();
    const password = this.password();
    const refusal = PRIVILEGED_USERS.includes(this.user.code)
      ? accountFault(usercode, password)
      : '您无权限';
    if (refusal) return this.message.toast(refusal);
    this.latest.set(work);
    const changed = await this.page.submit(
      (cloud, questions) =>
        work === 'add'
          ? this.file.add(cloud, usercode, password, questions)
          : this.file.changePassword(cloud, usercode, password, questions),
      (_, failure) => tellFailure(this.message, failure, failures),
    );
    if (changed) void this.message.toast(done);
  }
}
