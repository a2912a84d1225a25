import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { DevicePage } from '../device-page';
import { textsOf } from '../i18n/language';
import { InputFieldComponent } from '../ui/input-field.component';
import { PageHeaderComponent } from '../ui/page-header.component';
import { RadioChoiceComponent } from '../ui/radio-choice.component';
import { ReadingNoticeComponent } from '../ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '../ui/rule-actions.component';
import { RuleListComponent, RuleRow } from '../ui/rule-list.component';
import { UserEditor } from './user-editor';
import { userview } from './userview.texts';

/** A device's list of users has no room for a longer user code. */
const LONGEST_CODE = 9;

/** The whole page of a device's accounts. Fields that only some devices have are passed in as its content. */
@Component({
  selector: 'app-user-accounts',
  imports: [
    IonContent,
    IonFooter,
    InputFieldComponent,
    PageHeaderComponent,
    RadioChoiceComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    RuleListComponent,
  ],
  template: `
    <app-page-header [heading]="uis.usermanagement" (back)="page.back(editor.policy.home)" />
    <ion-content>
      <div class="page">
        <section class="card">
          @let user = editor.form();
          <app-input-field
            mode="text"
            placeholder="请输入账号"
            [label]="uis.usercode"
            [maxLength]="longestCode"
            [value]="user.id"
            (typed)="editor.type({ id: $event })"
          />
          <app-input-field
            mode="text"
            placeholder="请输入密码"
            secret="new-password"
            [label]="uis.userpasswd"
            [value]="user.password"
            (typed)="editor.type({ password: $event })"
          />
          @if (editor.policy.keepsLowerCase) {
            <small>{{ uis.lowerCase }}</small>
          }
          <app-input-field
            mode="text"
            placeholder="请输入名称"
            [label]="uis.username"
            [value]="user.name"
            (typed)="editor.type({ name: $event })"
          />
          <app-radio-choice
            [inARow]="1"
            [label]="uis.usertype"
            [choices]="types"
            [value]="user.type"
            (chosen)="editor.type({ type: $event })"
          />
        </section>
        <ng-content />
        <section class="card">
          @if (editor.reading.state() !== 'done') {
            <app-reading-notice [reading]="editor.reading.state()" (again)="page.open()" />
          }
          @if (rows().length > 0) {
            <app-rule-list
              [headings]="[uis.usercode, uis.user, uis.area]"
              [rows]="rows()"
              [selected]="editor.Index()"
              (opened)="editor.itemClick($event)"
            />
          }
        </section>
      </div>
    </ion-content>
    <ion-footer><app-rule-actions [actions]="actions()" /></ion-footer>
  `,
  styleUrl: '../ui/cards.scss',
  styles: `
    :host {
      display: contents;
    }
    small {
      color: var(--app-text-soft);
    }
  `,
})
export class UserAccountsComponent {
  protected readonly page = inject(DevicePage);
  protected readonly editor = inject(UserEditor);

  protected readonly uis = textsOf(userview);
  protected readonly longestCode = LONGEST_CODE;
  protected readonly types = [
    { value: '0', text: this.uis.staff },
    { value: '1', text: this.uis.greenhouse },
    { value: '2', text: this.uis.visitors },
  ];
  protected readonly rows = computed<readonly RuleRow[]>(() =>
    this.editor.userData().map((user, entry) => ({
      entry,
      columns: [user.id, user.name, this.editor.policy.areaOf(user)],
    })),
  );
  protected readonly actions = computed<readonly RuleAction[]>(() => {
    const disabled = this.page.isSaving() || this.editor.reading.state() !== 'done';
    return [
      { text: this.uis.save, run: () => this.editor.saveuser(), disabled },
      {
        text: this.uis.delete,
        run: () => this.editor.deleteuser(),
        disabled,
        isDanger: true,
      },
      { text: this.uis.refresh, run: () => this.editor.refreshuser() },
    ];
  });
}
