import { Component, computed, inject } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { SmsUser, SmsWatch, memberOf, zoneName } from './sms-config';
import { smsConfig } from './sms-config.texts';
import { ZONE_COLUMNS } from './sms-devices.component';
import { SmsEditor } from './sms-editor';

/** Who gets the alarms, and about which zones. */
@Component({
  selector: 'app-sms-users',
  imports: [ChoiceComponent, InputFieldComponent, RuleActionsComponent, RuleListComponent],
  templateUrl: './sms-users.component.html',
  styleUrl: '../../core/ui/cards.scss',
  styles:
    ':host { display: grid; grid-template-columns: minmax(0, 1fr); gap: var(--app-space-m); }',
})
export class SmsUsersComponent {
  protected readonly editor = inject(SmsEditor);
  protected readonly uis = textsOf(smsConfig);

  protected readonly headings = [this.uis.mobile, this.uis.userName];
  protected readonly rows = computed(() =>
    this.editor.data().users.map((user, entry) => ({
      entry,
      columns: [memberOf(user, 'mobile'), memberOf(user, 'name')],
    })),
  );
  private readonly isOpen = computed(
    () => this.editor.isShowUserSetup() && this.editor.user() !== undefined,
  );
  protected readonly listActions = computed<readonly RuleAction[]>(() => [
    { text: this.uis.add, run: () => this.editor.openNewUser(), isMain: !this.isOpen() },
    {
      text: this.uis.delete,
      run: () => this.editor.deleteUser(),
      disabled: this.editor.user() === undefined,
      isDanger: true,
    },
    {
      text: this.uis.view,
      run: () => this.editor.onselectUser(this.editor.user()!),
      disabled: this.editor.user() === undefined,
    },
  ]);

  protected readonly fields: readonly {
    member: keyof SmsUser;
    label: string;
    placeholder: string;
  }[] = [
    { member: 'mobile', label: this.uis.user_mobile, placeholder: this.uis.enter_mobile },
    { member: 'name', label: this.uis.user_name, placeholder: this.uis.enter_user },
    { member: 'break', label: this.uis.user_break, placeholder: this.uis.enter_break },
  ];
  /** The main one changes the user who is open: a corrected phone number makes no second one. */
  protected readonly formActions = computed<readonly RuleAction[]>(() => {
    const add = { text: this.uis.saveUser, run: () => void this.editor.saveUser() };
    const modify = { text: this.uis.modify, run: () => void this.editor.modifyUser() };
    return this.editor.user() === undefined ? [add, { ...modify, disabled: true }] : [modify, add];
  });

  protected readonly watchWidths = ZONE_COLUMNS;
  protected readonly watchHeadings = [this.uis.dev, this.uis.deviceName, this.uis.zone];
  protected readonly watchRows = computed(() =>
    this.editor.watched().map((watch, entry) => ({
      entry,
      columns: ['dev', 'name', 'zone'].map((member) => memberOf(watch, member)),
    })),
  );
  protected readonly watchActions = computed<readonly RuleAction[]>(() => [
    { text: this.uis.add, run: () => this.editor.showAddDev2User.set(true) },
    {
      text: this.uis.delete,
      run: () => this.editor.deleteWatch(),
      disabled: this.editor.watch() === undefined,
      isDanger: true,
    },
  ]);

  protected readonly houses = computed(() =>
    this.editor.data().housedev.map((device, place) => ({
      value: String(place),
      text: zoneName(memberOf(device, 'name'), memberOf(device, 'zone')),
    })),
  );
  protected readonly limits: readonly { member: keyof SmsWatch; label: string; unit: string }[] = [
    { member: 'max_temp', label: this.uis.max_temp, unit: '℃' },
    { member: 'min_temp', label: this.uis.min_temp, unit: '℃' },
    { member: 'max_humi', label: this.uis.max_humi, unit: '%' },
    { member: 'min_humi', label: this.uis.min_humi, unit: '%' },
    { member: 'max_lux', label: this.uis.max_lux, unit: 'lux' },
  ];
  protected readonly limitActions: readonly RuleAction[] = [
    { text: this.uis.save, run: () => void this.editor.onSaveUserDevices() },
    { text: this.uis.close, run: () => this.editor.showAddDev2User.set(false) },
  ];

  protected type(member: keyof SmsUser, text: string): void {
    this.editor.userForm.update((form) => ({ ...form, [member]: text }));
  }

  protected typeLimit(member: keyof SmsWatch, text: string): void {
    this.editor.watchForm.update((form) => ({ ...form, [member]: text }));
  }
}
