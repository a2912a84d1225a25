/*
 * Lets a user start, change and end a temporary control of one zone. Two copies of the settings
 * carry the work: `draft` is what the screen shows and `confirmed` what the controller was last
 * known to have, so their difference is the user's edits. Each reading lays these edits over the
 * new settings. A command does the same with a fresh reading before it sends, then makes the
 * result the confirmed copy. Answers change the page only while isCurrent holds.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { isSpareName, nameAt } from '@core/outputs/names';
import { Curtain, CurtainField, OutputField, isCurtain, outputOf } from '@core/outputs/outputs';
import { POSITION_CODES, PositionCode, positionPercent } from '@core/outputs/position-code';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { changeFailureText } from '@core/failure';
import { ChoiceComponent } from '@core/ui/choice.component';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { OutputSwitchComponent } from '@core/ui/output-switch.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ZONE_CONTROL, ZoneControl } from '../zone-control';
import { ZoneNoticeComponent } from '../zone-notice.component';
import { halfAuto } from './half-auto.texts';
import { CURTAIN_ROWS, SWITCH_ROWS } from './rows';
import {
  Draft,
  EMPTY_DRAFT,
  Entry,
  TemporarySwitch,
  draftFrom,
  settingsOf,
  withCurtainSwitched,
  withEdits,
  withSentRemembered,
} from './settings';
import { TemporaryControl, TemporaryControlService } from './temporary-control.service';

const EVERY_MS = 15_000;

/**
 * The same names start a command and ask whether it is under way, so isStarting and isUpdating
 * depend on them.
 */
const COMMANDS = { start: 'temporary start', update: 'temporary update' } as const;

/** Overrides the automatic control of one zone with thresholds and positions of the user's. */
@Component({
  selector: 'app-half-auto',
  imports: [
    IonContent,
    IonButton,
    ChoiceComponent,
    PageHeaderComponent,
    CommandButtonComponent,
    InputFieldComponent,
    OutputSwitchComponent,
    ZoneNoticeComponent,
  ],
  providers: [DEVICE_PAGE, DeviceAuthService, TemporaryControlService],
  templateUrl: './half-auto.page.html',
  styleUrls: ['../../core/ui/cards.scss', './half-auto.page.scss'],
})
export class HalfAutoPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly auth = inject(DeviceAuthService);
  private readonly service = inject(TemporaryControlService);

  protected readonly uis = textsOf(halfAuto);
  protected readonly curtains = CURTAIN_ROWS.map((field): Curtain => outputOf(field));
  /**
   * textOf reads uis, which therefore has to be initialised above this field.
   */
  protected readonly positions = POSITION_CODES.map((code) => ({
    value: code,
    text: this.textOf(code),
  }));
  protected readonly switches = SWITCH_ROWS;
  protected readonly thresholds: readonly { entry: Entry; label: string; unit: string }[] = [
    { entry: 'temperature', label: this.uis.temperature, unit: '℃' },
    { entry: 'humidity', label: this.uis.wet, unit: '%' },
    { entry: 'cancelTemperature', label: this.uis.retracement, unit: '℃' },
    { entry: 'cancelHumidity', label: this.uis.retracement, unit: '%' },
  ];
  protected readonly cycle: readonly { entry: Entry; label: string }[] = [
    { entry: 'runSeconds', label: this.uis.once },
    { entry: 'breakSeconds', label: this.uis.Cycle_interval },
  ];

  protected readonly zone = this.page.device;
  /**
   * The callbacks use draft and confirmed, which are initialised further down. They must not run
   * before the constructor does, which opens the control in whenOpened.
   */
  protected readonly control = new ZoneControl<TemporaryControl>({
    page: this.page,
    everyMs: EVERY_MS,
    ask: (zone) => this.service.query(zone),
    isRunning: ({ running }) => running,
    turned: (isRunning) => {
      if (!isRunning) void this.message.toast(this.uis.ended);
    },
    // The response code is not checked: a controller that never ran a temporary control answers with another
    // code than "00".
    take: ({ settings }) => {
      const read = draftFrom(settings, this.draft());
      // Needs the old confirmed settings to tell the edits apart, so confirmed is replaced only
      // afterwards. With 25 confirmed, 28 typed and 26 read, the screen keeps 28, while an
      // untouched field takes what was read.
      this.draft.update((draft) => withEdits(read, this.confirmed(), draft));
      this.confirmed.set(read);
    },
  });
  protected readonly draft = this.page.perDevice<Draft>(() => EMPTY_DRAFT);
  /** The settings that the controller has. */
  private readonly confirmed = this.page.perDevice<Draft>(() => EMPTY_DRAFT);
  /**
   * Compared as text, so both drafts must hold their keys in the same order. Spreading a draft and
   * overwriting one key keeps that order.
   */
  private readonly isEdited = computed(
    () => JSON.stringify(this.draft()) !== JSON.stringify(this.confirmed()),
  );
  /**
   * True while a control runs with other settings than those on the screen. The update button shows then:
   * without it the edited settings would look as if the controller had them.
   */
  protected readonly hasEdits = computed(() => this.control.isRunning() && this.isEdited());
  protected readonly order = computed(() => this.page.orderOf(ZONE_CONTROL));

  /**
   * Settings are locked until the zone is read and the controller has told the names of its outputs: nobody
   * shall move an output by a wrong name.
   */
  protected readonly isLocked = computed(
    () => this.control.reading() !== 'done' || this.page.naming() !== 'done',
  );

  protected readonly isStarting = computed(() => this.order().isUnderWay(COMMANDS.start));
  protected readonly isUpdating = computed(() => this.order().isUnderWay(COMMANDS.update));
  /**
   * Ending is possible even while the settings are locked, as it needs neither a reading nor the
   * names.
   */
  protected readonly mayStartOrEnd = computed(() => this.control.offersStop() || !this.isLocked());

  constructor() {
    // None of these waits for another: the zone is read while names and sign-in are still under
    // way, and isLocked holds the settings back until both reading and names are done.
    this.page.whenOpened(() => {
      void this.page.loadNames();
      void this.auth.signInOrLeave(this.zone(), 'greenhouse', this.page.moment());
      this.control.open();
    });
    this.page.whenChanged(() => this.control.refresh());
    this.page.whenLeft(() => this.control.leave());
  }

  protected nameOf(field: OutputField): string {
    return nameAt(this.page.toldNames().devices, outputOf(field).nameIndex);
  }

  /**
   * Nobody knows what an output without a name would move. The last five curtains do not exist on every site,
   * and are then named as spare.
   */
  protected isUnused(field: OutputField): boolean {
    const output = outputOf(field);
    const name = this.page.toldNames().devices[output.nameIndex]?.trim() ?? '';
    // A spare name counts from curtain 7 on. A lower curtain or a switch with such a name is still
    // in use.
    return name === '' || (isCurtain(output) && output.number >= 7 && isSpareName(name));
  }

  protected type(entry: Entry, text: string): void {
    // Keeps the text as typed, even if it is no number. settingsOf judges it when a command is
    // tapped.
    this.draft.update((draft) => ({ ...draft, entries: { ...draft.entries, [entry]: text } }));
  }

  protected switchOutput(field: TemporarySwitch): void {
    this.draft.update((draft) => {
      const switches = { ...draft.switches, [field]: !draft.switches[field] };
      return { ...draft, switches };
    });
  }

  protected switchCurtain(field: CurtainField): void {
    this.draft.update((draft) => withCurtainSwitched(draft, field));
  }

  protected select(field: CurtainField, value: PositionCode): void {
    this.draft.update((draft) => {
      const curtain = { ...draft.curtains[field], value };
      return { ...draft, curtains: { ...draft.curtains, [field]: curtain } };
    });
  }

  protected async AddControlButton_clickHandler(): Promise<void> {
    if (this.control.button.hasJustTurned() || this.page.refusesVisitor(this.uis.info5)) return;
    // One button both starts and ends, and what it does is decided at the tap.
    if (this.control.offersStop()) await this.endControl();
    else await this.startControl('start');
  }

  protected async button_update_clickHandler(): Promise<void> {
    if (!this.page.refusesVisitor(this.uis.info5)) await this.startControl('update');
  }

  /**
   * Sends the user's changes on top of the settings that the controller has at that moment: a colleague may
   * have changed the others.
   */
  private async startControl(what: keyof typeof COMMANDS): Promise<void> {
    const isCurrent = this.page.moment();
    // Both are kept as they were at the tap, since readings and typing can change the signals
    // while the command runs. They are the basis of the two merges below.
    const [before, tapped] = [this.confirmed(), this.draft()];
    const settings = settingsOf(tapped);
    // `refused` names the entry that is at fault, or is 'position' for a curtain, which has no
    // label to look up.
    if ('refused' in settings) {
      const { refused } = settings;
      if (refused === 'position') void this.message.mention(this.uis.info6, '');
      else void this.message.mention(this.uis.noNumber, this.labelOf(refused));
      return;
    }
    this.control.begin(what === 'start');
    const texts = [this.uis.info3, this.uis.info4] as const;
    // What `again` sends: the settings as tapped, until a send has been accepted and the merged
    // ones replace them.
    let told = settings;
    let isEnded = false;
    await this.page.command(
      ZONE_CONTROL,
      {
        name: COMMANDS[what],
        lookUp: (zone) => this.service.query(zone),
        send: async (zone, now) => {
          // An update must not start a control that has ended meanwhile. The thrown text comes
          // back as `why` below and leads to the question whether to start again.
          if (what === 'update' && !now.running) throw this.uis.ended;
          const theirs = draftFrom(now.settings, tapped);
          // If 25 was confirmed, the user typed 28 and a colleague changed the humidity to 70,
          // then 28 and 70 are sent. Without a running control there is nothing to merge with, and
          // the tapped draft goes out whole.
          const draft = now.running ? withEdits(theirs, before, tapped) : tapped;
          // Checked again, as the merge can bring in values that the check at the tap did not see.
          const present = settingsOf(draft);
          if ('refused' in present) throw this.uis.info6;
          accept(await this.service.startControl(zone, present), texts);
          told = present;
          if (!isCurrent()) return;
          const sent = withSentRemembered(draft);
          // What was typed since the tap is laid over the sent settings. As confirmed gets the
          // sent ones alone, these late entries still count as edits.
          this.draft.update((typed) => withEdits(sent, tapped, typed));
          this.confirmed.set(sent);
          this.control.accept(true);
        },
        again: async (zone) => accept(await this.service.startControl(zone, told), texts),
      },
      (why, failure) => {
        isEnded = why === this.uis.ended;
        this.fail(why, failure, texts);
      },
    );
    if (!isCurrent()) return;
    this.control.follow();
    // Asked only after an update found the control ended. The new start takes the draft as it is
    // by then, and cannot end in this question again, as the check above is for updates.
    if (isEnded && (await this.page.ask(this.uis.ended, this.uis.startAgain))) {
      await this.startControl('start');
    }
  }

  private async endControl(): Promise<void> {
    const isCurrent = this.page.moment();
    this.control.begin();
    const texts = [this.uis.info8, this.uis.info9] as const;
    await this.page.stop(
      ZONE_CONTROL,
      async (zone) => {
        accept(await this.service.endControl(zone), texts);
        // A refusal is thrown in any case, but the page is changed only if it still shows the same
        // visit.
        if (isCurrent()) this.control.accept(false);
      },
      (why, failure) => this.fail(why, failure, texts),
    );
    if (isCurrent()) this.control.follow();
  }

  private fail(why: string, failure: unknown, texts: Refusals): void {
    this.control.fail();
    // The question in startControl answers this case, so a toast would tell it twice.
    if (why === this.uis.ended) return;
    // A toast, as a dialog that comes late would lie over the stop button.
    void this.message.toast(
      texts.includes(why) ? why : changeFailureText(failure, `${texts[1]}\n`),
    );
  }

  private labelOf(entry: Entry): string {
    return [...this.thresholds, ...this.cycle].find((one) => one.entry === entry)?.label ?? '';
  }

  private textOf(code: PositionCode): string {
    // A code without a percentage means that the position does not matter, which differs from 0
    // percent.
    const percent = positionPercent(code);
    if (percent === undefined) return this.uis.irrelevant;
    return percent === 0 ? '0 %' : `${percent}%`;
  }
}

/** The texts for a controller that has no such zone, and for any other refusal. */
type Refusals = readonly [noZone: string, other: string];

function accept({ responseCode }: TemporaryControl, [noZone, other]: Refusals): void {
  // Throws the text itself and not an Error, so that `fail` can recognise it among its texts. Code
  // '04' gives the text for a missing zone, and any code but '00' and '04' the general one.
  if (responseCode !== '00') throw responseCode === '04' ? noZone : other;
}
