/*
 * Shows the watched zones as a list and, below it, the form for one zone, both drawn from
 * SmsEditor. Opening a line goes to the editor, which marks it and shows the form; typing goes
 * through type() into the editor's deviceForm. No zone data is kept here, so a line that the
 * editor adds or removes shows up in rows by itself. Saving here changes the editor's data and not
 * yet the device.
 */
import { Component, computed, inject } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { SmsDevice, memberOf } from './sms-config';
import { smsConfig } from './sms-config.texts';
import { SmsEditor } from './sms-editor';

/** Columns of series, name and zone: a whole series, and the heading of the zone in either language */
export const ZONE_COLUMNS =
  'calc(5.3 * var(--app-font)) minmax(0, 1fr) calc(2.4 * var(--app-font))';

/** The greenhouse zones that the alarms watch. */
@Component({
  selector: 'app-sms-devices',
  imports: [InputFieldComponent, RuleActionsComponent, RuleListComponent],
  template: `
    <section class="card">
      <app-rule-actions [actions]="listActions()" />
      <app-rule-list
        [headings]="headings"
        [widths]="widths"
        [rows]="rows()"
        [selected]="editor.device()"
        (opened)="editor.onSelectDeivce($event)"
      />
    </section>
    @if (editor.isShowAddDevice()) {
      <section class="card">
        @for (field of fields; track field.member) {
          <app-input-field
            mode="text"
            [label]="field.label"
            [placeholder]="field.placeholder"
            [value]="editor.deviceForm()[field.member]"
            (typed)="type(field.member, $event)"
          />
        }
        <app-rule-actions [actions]="formActions" />
      </section>
    }
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles:
    ':host { display: grid; grid-template-columns: minmax(0, 1fr); gap: var(--app-space-m); }',
})
export class SmsDevicesComponent {
  protected readonly editor = inject(SmsEditor);
  private readonly uis = textsOf(smsConfig);

  protected readonly widths = ZONE_COLUMNS;
  protected readonly headings = [this.uis.sn, this.uis.deviceName, this.uis.zone];
  /**
   * The entry is the place in housedev, the same number that device() and onSelectDeivce use. A
   * series stored as a number is shown as text, and a missing member as an empty column.
   */
  protected readonly rows = computed(() =>
    this.editor.data().housedev.map((device, entry) => ({
      entry,
      columns: ['sn', 'name', 'zone'].map((member) => memberOf(device, member)),
    })),
  );
  /**
   * Adding shows the form without emptying it. Saved with the series and zone of the marked line,
   * it changes that line; with zone 3 typed over 2, it makes a new one.
   */
  protected readonly listActions = computed<readonly RuleAction[]>(() => [
    { text: this.uis.add, run: () => this.editor.isShowAddDevice.set(true) },
    {
      text: this.uis.delete,
      // Once the typed series or zone differs from the marked line, device() is undefined and the
      // button is disabled, so no line is deleted that the form no longer describes.
      run: () => this.editor.deleteDevice(),
      disabled: this.editor.device() === undefined,
      isDanger: true,
    },
  ]);

  protected readonly fields: readonly {
    member: keyof SmsDevice;
    label: string;
    placeholder: string;
  }[] = [
    { member: 'sn', label: this.uis.house_sn, placeholder: this.uis.enter_sn },
    { member: 'ip', label: this.uis.house_ip, placeholder: this.uis.enter_ip },
    { member: 'port', label: this.uis.house_port, placeholder: this.uis.enter_port },
    { member: 'zone', label: this.uis.house_zone, placeholder: this.uis.enter_zone },
    { member: 'name', label: this.uis.house_name, placeholder: this.uis.enter_name },
    { member: 'temp', label: this.uis.house_temp, placeholder: this.uis.enter_address },
    { member: 'humi', label: this.uis.house_humi, placeholder: this.uis.enter_address },
    { member: 'lux', label: this.uis.house_lux, placeholder: this.uis.enter_address },
  ];
  /**
   * Closing only hides the form. Its text stays, but a hidden form does not count as changed for
   * saveOpenForms.
   */
  protected readonly formActions: readonly RuleAction[] = [
    { text: this.uis.save, run: () => void this.editor.onSaveDevice() },
    { text: this.uis.close, run: () => this.editor.isShowAddDevice.set(false) },
  ];

  protected type(member: keyof SmsDevice, text: string): void {
    // A new object each time, so that what is computed from the form, such as device(), is worked
    // out again.
    this.editor.deviceForm.update((form) => ({ ...form, [member]: text }));
  }
}
