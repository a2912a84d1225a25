import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { CutReply, Refusal, changeFailureText } from '@core/failure';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { MachinePasswordUpdateService } from '@core/device-users/user-messages';
import { userview } from '@core/device-users/userview.texts';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';

const EMPTY = { old_password: '', new_password: '', rpt_password: '' };

type Field = keyof typeof EMPTY;

/** A user's own password on the fertigation machine. The site list keeps the one that it has. */
@Component({
  selector: 'app-modify-password',
  imports: [IonContent, CommandButtonComponent, InputFieldComponent, PageHeaderComponent],
  providers: [DEVICE_PAGE, MachinePasswordUpdateService],
  template: `
    <app-page-header [heading]="uis.changePassword" (back)="page.back('/fertilizer')" />
    <ion-content>
      <div class="page">
        <section class="card">
          @for (field of fields; track field.key) {
            <app-input-field
              mode="text"
              [secret]="field.key === 'old_password' ? 'current-password' : 'new-password'"
              [label]="field.label"
              [value]="form()[field.key]"
              (typed)="type(field.key, $event)"
            />
          }
        </section>
        <app-command-button [label]="uis.sure" [busy]="page.isSaving()" (pressed)="saveuser()" />
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class ModifyPasswordPage {
  protected readonly page = inject(DevicePage);
  private readonly users = inject(MachinePasswordUpdateService);
  private readonly message = inject(AlertToastPresenter);

  protected readonly uis = textsOf(userview);
  protected readonly fields: readonly { key: Field; label: string }[] = [
    { key: 'old_password', label: this.uis.enterPassword },
    { key: 'new_password', label: this.uis.newPassword },
    { key: 'rpt_password', label: this.uis.repeatPassword },
  ];
  protected readonly form = this.page.perDevice(() => EMPTY);

  protected type(field: Field, text: string): void {
    this.form.update((form) => ({ ...form, [field]: text }));
  }

  protected async saveuser(): Promise<void> {
    const { old_password, new_password, rpt_password } = this.form();
    if (!old_password) return this.mention('请输入原密码');
    // Blanks would arrive as none: the account would stand open.
    if (!new_password.trim()) return this.mention('请输入新密码');
    if (!rpt_password) return this.mention('请再次输入新密码');
    if (new_password !== rpt_password) return this.mention('两次输入的新密码不一致');
    const sent = await this.page.submit(
      (machine) => this.users.updateUserPassword(machine, old_password, new_password),
      (_, failure) => {
        const why = changeFailureText(failure);
        void this.message.toast(refusalText(failure) ?? `密码修改失败\n${why}`);
      },
    );
    if (!sent) return;
    this.form.set(EMPTY);
    this.mention('密码已修改成功');
  }

  private mention(text: string): void {
    void this.message.mention('提示', text);
  }
}

function refusalText(failure: unknown): string | undefined {
  if (failure instanceof CutReply) return '后台没有查到用户信息';
  return failure instanceof Refusal && failure.code === '05' ? '输入的旧密码不正确' : undefined;
}
