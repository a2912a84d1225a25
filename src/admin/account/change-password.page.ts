import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { IconComponent } from '@core/ui/icon.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { PRIVILEGED_USERS } from '@settings';
import { AccountPage } from './account-page';
import { passwordFault } from './password-rules';
import { SignedInUser } from './signed-in-user';
import { USER_RECORD_FILE, UserRecordFile, tellFailure } from './user-record-file';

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
  providers: [AccountPage, TransportService, USER_RECORD_FILE],
  template: `
    @if (!page.isEmbedded()) {
      <app-page-header heading="修改密码" (back)="page.back()">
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
        <app-command-button label="确定" [busy]="isBusy()" (pressed)="onSure()" />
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

  protected readonly show = PRIVILEGED_USERS.includes(this.user.code);
  protected readonly old_pwd = signal('');
  protected readonly new_pwd = signal('');
  protected readonly repeat_pwd = signal('');
  protected readonly isBusy = signal(false);

  protected onManagerUser(): void {
    void this.nav.navigateForward('/add-user');
  }

  protected async onSure(): Promise<void> {
    if (this.isBusy()) return;
    const fault = this.fault();
    if (fault) {
      void this.message.toast(fault);
      return;
    }
    this.isBusy.set(true);
    try {
      const [before, after] = [this.old_pwd(), this.new_pwd()];
      void this.message.toast(await this.file.changePassword(this.user.code, after, before));
    } catch (failure) {
      void tellFailure(this.message, failure, { read: '更改密码失败:', write: '密码修改失败' });
    } finally {
      this.isBusy.set(false);
    }
  }

  private fault(): string | undefined {
    if (!this.old_pwd()) return '请输入原密码';
    if (!this.new_pwd()) return '请输入新密码';
    if (!this.repeat_pwd()) return '请重复新密码';
    if (this.new_pwd() !== this.repeat_pwd()) return '二次密码输入不一致';
    return passwordFault(this.new_pwd());
  }
}
