import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { IconComponent } from '@core/ui/icon.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { PRIVILEGED_USERS } from '@settings';
import { ACCOUNT_PAGE, AccountPage } from './account-page';
import { passwordFault } from './password-rules';
import { SignedInUser } from './signed-in-user';
import { RESET_FAILURES, USER_RECORD_FILE, UserRecordFile, tellFailure } from './user-record-file';

/** The signed-in user's own password for the cloud. */
@Component({
  selector: 'app-change-password',
  imports: [
    IonButton,
    IonContent,
    CommandButtonComponent,
    IconComponent,
    InputFieldComponent,
    PageHeaderComponent,
  ],
  providers: [ACCOUNT_PAGE, USER_RECORD_FILE],
  template: `
    @if (!page.isEmbedded()) {
      <app-page-header [heading]="title" (back)="page.back()">
        @if (show) {
          <ion-button aria-label="用户管理" (click)="onManagerUser()">
            <app-icon name="user" />
          </ion-button>
        }
      </app-page-header>
    }
    <ion-content>
      <div class="page">
        <section class="card">
          <app-input-field
            label="请输入原密码:"
            placeholder="请输入原密码"
            mode="text"
            secret="current-password"
            [value]="old_pwd()"
            (typed)="old_pwd.set($event)"
          />
          <app-input-field
            label="请输入新密码:"
            placeholder="请输入新密码"
            mode="text"
            secret="new-password"
            [value]="new_pwd()"
            (typed)="new_pwd.set($event)"
          />
          <app-input-field
            label="请再次输入密码:"
            placeholder="请再次输入密码"
            mode="text"
            secret="new-password"
            [value]="repeat_pwd()"
            (typed)="repeat_pwd.set($event)"
          />
        </section>
        <app-command-button label="确定" [busy]="page.isSaving()" (pressed)="onSure()" />
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class ChangePasswordPage {
  protected readonly page = inject(AccountPage);
  private readonly user = inject(SignedInUser);
  private readonly file = inject(UserRecordFile);
  private readonly message = inject(AlertToastPresenter);
  private readonly nav = inject(NavController);

  protected readonly title = '修改密码';
  protected readonly show = PRIVILEGED_USERS.includes(this.user.code);
  protected readonly old_pwd = signal('');
  protected readonly new_pwd = signal('');
  protected readonly repeat_pwd = signal('');

  constructor() {
    this.page.heading = () => this.title;
  }

  protected onManagerUser(): void {
    void this.nav.navigateForward('/add-user');
  }

  protected async onSure(): Promise<void> {
    const fault = this.fault();
    if (fault) return this.message.toast(fault);
    const { code } = this.user;
    const [before, after] = [this.old_pwd(), this.new_pwd()];
    const changed = await this.page.submit(
      (cloud, questions) => this.file.changePassword(cloud, code, after, questions, before),
      (_, failure) => tellFailure(this.message, failure, RESET_FAILURES),
    );
    if (changed) void this.message.toast('密码已修改');
  }

  private fault(): string | undefined {
    if (!this.old_pwd()) return '请输入原密码';
    if (!this.new_pwd()) return '请输入新密码';
    if (!this.repeat_pwd()) return '请重复新密码';
    if (this.new_pwd() !== this.repeat_pwd()) return '二次密码输入不一致';
    return passwordFault(this.new_pwd());
  }
}
