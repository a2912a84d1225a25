import { Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { encipherUserRecord, newUserRecordText } from '@core/session/user-record';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { PRIVILEGED_USERS } from '@settings';
import { accountFault } from './password-rules';
import { SignedInUser } from './signed-in-user';
import { USER_RECORD_FILE, UserRecordFile, tellFailure } from './user-record-file';

const FAILURES = {
  add: { read: '用户添加失败', write: '用户添加失败' },
  reset: { read: '更改密码失败:', write: '密码修改失败' },
};

type Work = keyof typeof FAILURES;

/** Privileged users register others here, and give a new password to whoever has lost the own one. */
@Component({
  selector: 'app-add-user',
  imports: [IonContent, CommandButtonComponent, InputFieldComponent, PageHeaderComponent],
  providers: [TransportService, USER_RECORD_FILE],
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
  private readonly user = inject(SignedInUser);
  private readonly file = inject(UserRecordFile);
  private readonly message = inject(AlertToastPresenter);
  private readonly nav = inject(NavController);

  protected readonly user_code = signal('');
  protected readonly password = signal('');
  protected readonly work = signal<Work | undefined>(undefined);

  protected onBack(): void {
    this.nav.back();
  }

  protected onAddUser(): Promise<void> {
    return this.run('add', async (usercode, password) => {
      const file = await this.file.readUserRecord(usercode);
      if (file.trim()) return '该用户已存在';
      const record = newUserRecordText(password);
      await this.file.writeUserRecord(usercode, encipherUserRecord(record, usercode));
      return '用户已添加';
    });
  }

  protected onReset(): Promise<void> {
    return this.run('reset', (usercode, password) => this.file.changePassword(usercode, password));
  }

  /** `change` gives the outcome in words. */
  private async run(
    work: Work,
    change: (usercode: string, password: string) => Promise<string>,
  ): Promise<void> {
    if (this.work()) return;
    const usercode = this.user_code().trim();
    const password = this.password();
    const refusal = PRIVILEGED_USERS.includes(this.user.code)
      ? accountFault(usercode, password)
      : '您无权限';
    if (refusal) return this.message.toast(refusal);
    this.work.set(work);
    try {
      void this.message.toast(await change(usercode, password));
    } catch (failure) {
      void tellFailure(this.message, failure, FAILURES[work]);
    } finally {
      this.work.set(undefined);
    }
  }
}
