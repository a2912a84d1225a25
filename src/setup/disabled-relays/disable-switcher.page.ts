/*
 * Shows a switch for each relay of a zone and writes the turned ones into the controller's file.
 * Opening the page downloads that file into a form that keeps two lists: the base that edits are
 * measured against, and what the switches show now. A download and a submit both merge by
 * comparing the two, so that just the relays turned here override what the controller has. The
 * footer's submit is locked until a reading is done.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Refusal, changeFailureText } from '@core/failure';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { TextSection, textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { nameAt } from '@core/outputs/names';
import { Reading } from '@core/reading';
import { ConfigFileQueryService, ConfigFileUpdateService } from '@core/services/config-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { OutputSwitchComponent } from '@core/ui/output-switch.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { setup } from '../setup.texts';
import {
  disabledRelaysPath,
  disabledRelaysText,
  readDisabledRelays,
  withTurned,
} from './disabled-relays';

const disabledRelays = {
  title: ['停用开关', 'Disable switches'],
  note: [
    '注意：默认为自动系统控制，当选择了停用，则该开关的所有自动操作全部被屏蔽(电盘手动控制)',
    'Note: switches are under automatic control. Once one is disabled, all automatic operations of it are blocked (manual control at the panel)',
  ],
  disabled: ['停用', 'disabled'],
  automatic: ['自动', 'automatic'],
  notRead: ['配置查询失败', 'The configuration could not be read'],
  done: ['提交成功', 'Submitted'],
  failed: ['提交失败:', 'Not submitted: '],
} as const satisfies TextSection;

/** Takes relays of one zone out of the automatic control. */
@Component({
  selector: 'app-disable-switcher',
  imports: [
    IonContent,
    IonFooter,
    OutputSwitchComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
  ],
  providers: [DEVICE_PAGE, ConfigFileUpdateService],
  template: `
    <app-page-header [heading]="uis.title" (back)="page.back()" />
    <ion-content>
      <div class="page">
        <p>{{ uis.note }}</p>
        @if (reading.state() !== 'done') {
          <section class="card">
            <app-reading-notice
              [reading]="reading.state()"
              [text]="uis.notRead"
              (again)="downloadConfig()"
            />
          </section>
        }
        <div class="pair">
          @for (isDisabled of switches(); track $index) {
            <app-output-switch
              [label]="nameOf($index)"
              [on]="isDisabled"
              [onText]="uis.disabled"
              [offText]="uis.automatic"
              [disabled]="reading.state() !== 'done'"
              (pressed)="turn($index)"
            />
          }
        </div>
      </div>
    </ion-content>
    <ion-footer><app-rule-actions [actions]="actions()" /></ion-footer>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    /* On means that something is off: it must not look like a running device. */
    .pair {
      --app-on: var(--app-warning);
      --app-switch-on: var(--app-warning);
      --app-switch-on-knob: var(--app-ground);
    }
  `,
})
export class DisableSwitcherPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly files = inject(ConfigFileQueryService);
  private readonly writer = inject(ConfigFileUpdateService);

  protected readonly uis = textsOf(disabledRelays);
  private readonly common = textsOf(setup);
  protected readonly reading = new Reading();
  /**
   * `fields` is what the switches show and `before()` the base; a relay counts as turned when the
   * two differ at its place.
   */
  private readonly turned = new EntryForm(() => readDisabledRelays(''));
  protected readonly switches = this.turned.fields;

  /**
   * A submit before a finished reading would be measured against a base that did not come from the
   * controller, so the button waits for one. It is locked during a save, too.
   */
  protected readonly actions = computed<readonly RuleAction[]>(() => [
    {
      text: this.common.submit,
      run: () => this.submit(),
      disabled: this.reading.state() !== 'done' || this.page.isSaving(),
    },
    { text: this.common.back, run: () => this.page.back() },
  ]);

  constructor() {
    // Names and flags are fetched side by side: neither call is awaited, so the switches don't
    // depend on the names having come.
    this.page.whenOpened(() => {
      void this.page.loadNames();
      void this.downloadConfig();
    });
  }

  protected async downloadConfig(): Promise<void> {
    // Reading again goes through the same merge as the first time, with the base taken at the
    // moment the file arrives.
    await this.reading.read(
      () => this.page.readToEdit((zone) => this.readFile(zone)),
      (present) => this.rebase(present, this.turned.before()),
      (why) => void this.message.mention(this.uis.notRead, why),
    );
  }

  /**
   * Used for the download and again by the submit, so both see the flags cut or filled to the same
   * 32 places.
   */
  private async readFile(zone: Device): Promise<readonly boolean[]> {
    return readDisabledRelays(await this.files.queryFlags(zone, disabledRelaysPath(zone.serial)));
  }

  /** What was turned since `before` stays. */
  private rebase(present: readonly boolean[], before: readonly boolean[]): void {
    // A relay that was false in the base, is true on its switch and false in the file stays true;
    // one that is false in both lists but true in the file becomes true. The file, not the merged
    // list, is the next base, so a turn that is not yet sent still counts as one.
    this.switches.update((edited) => withTurned(present, before, edited));
    this.turned.markSaved(present);
  }

  protected nameOf(relay: number): string {
    return nameAt(this.page.relayNames(), relay);
  }

  protected turn(relay: number): void {
    // Makes a new list, because a signal tells its readers nothing when it gets the same array
    // back. `relay` counts from 0, like the places in the file.
    this.switches.update((all) => all.map((one, place) => (place === relay ? !one : one)));
  }

  /** Somebody else may have turned others since the page was opened. */
  private async submit(): Promise<void> {
    if (this.page.refusesVisitor(this.common.visitor)) return;
    // Both lists are held as they were at the press. The merge runs later, and a switch turned
    // meanwhile must not slip into this save.
    const [before, edited] = [this.turned.before(), this.switches()];
    const saved = await this.turned.whileSaving(() =>
      this.page.saveOnto<readonly boolean[]>(
        {
          path: 'disabled relays',
          read: (zone) => this.readFile(zone),
          // With the base 000, the switches 010 and 001 in the file, this gives 011: the own turn
          // and the other person's both survive.
          merge: (present) => ({ file: withTurned(present, before, edited) }),
          text: disabledRelaysText,
          write: (zone, file) =>
            this.writer.update(
              zone,
              zone.usercode,
              disabledRelaysPath(zone.serial),
              disabledRelaysText(file),
            ),
        },
        (_, failure) => {
          // A refusal is passed on as its bare code; another failure goes whole to the function
          // that words it.
          const why = failure instanceof Refusal ? failure.code : failure;
          void this.message.toast(changeFailureText(why, this.uis.failed));
        },
      ),
    );
    // Without a saved file the switches and their base are left alone here, so the next submit
    // sends the same turns.
    if (!saved) return;
    // What was sent is the base this time, since it is now in the file. A relay turned after the
    // press differs from it, stays turned and waits for the next submit.
    this.rebase(saved.file, edited);
    void this.message.toast(this.uis.done);
  }
}
