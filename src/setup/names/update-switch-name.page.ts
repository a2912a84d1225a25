/*
 * Shows a controller's relays and devices in a table, lets their names be edited and writes them
 * back to its name file. Each reading and each submit goes through `withTypedNames`, which
 * compares the form's base with its fields and puts just the typed names onto the file as it is
 * now. Names changed on both sides are handed to the save as a dispute that one side wins. Names
 * that the controller has taken are then passed to the session, the name cache and the cloud's
 * copy.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Refusal, changeFailureText, failureText } from '@core/failure';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { TextSection, textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { Reading } from '@core/reading';
import { ConfigFileQueryService, ConfigFileUpdateService } from '@core/services/config-files';
import { nameCache } from '@core/services/name-cache';
import { ControllerNames, NameConfigService } from '@core/services/name-config';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ScrollToDirective } from '@core/ui/scroll-to.directive';
import { setup } from '../setup.texts';
import { NameCacheClearService } from './name-cache-clear.service';
import {
  EditedNames,
  NAME_FILE,
  hasBreakingName,
  nameFileText,
  nameRows,
  namesToStore,
  readNames,
  withName,
  withTypedNames,
} from './name-file';

const switchNames = {
  title: ['修改开关名称', 'Switch names'],
  no: ['序', 'No.'],
  old: ['原名', 'Original'],
  new: ['现名', 'Name'],
  dev: ['设备名', 'Device'],
  oldName: ['开关原名:', 'Original name of the switch:'],
  newName: ['开关现名:', 'Name of the switch:'],
  deviceName: ['设备名称:', 'Name of the device:'],
  namedBy: ['设备名称在这一行修改：', 'The device is named in the line of '],
  breaks: ['名称不能包含 ^ = #', 'Names may not contain ^ = #'],
  changedElsewhere: [
    '以下名称在您编辑期间已被他人修改：',
    'These names were changed by somebody else while you were editing: ',
  ],
  done: ['更新完成，请返回上一页确认结果', 'Updated. Go back one page to see the result'],
  failed: ['执行异常:', 'Not updated: '],
  notCleared: [
    '名称已更新，但云端的旧名称未能清除',
    'The names are updated, but the cloud still has the old ones',
  ],
} as const satisfies TextSection;

/**
 * Compared by identity below: while the form holds this very object no file has been merged in,
 * and the table stays empty instead of showing blank names.
 */
const NOT_READ = readNames('');

/** Names a controller's relays and the devices that they drive. */
@Component({
  selector: 'app-update-switch-name',
  imports: [
    IonContent,
    IonFooter,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    RuleListComponent,
    ScrollToDirective,
  ],
  providers: [DEVICE_PAGE, ConfigFileUpdateService, NameCacheClearService],
  templateUrl: './update-switch-name.page.html',
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    app-rule-list {
      --rows-height: none;
    }
    .form {
      display: grid;
      gap: var(--app-space-s);
      padding-block: var(--app-space-s) var(--app-space-m);
    }
  `,
})
export class UpdateSwitchNamePage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly files = inject(ConfigFileQueryService);
  private readonly writer = inject(ConfigFileUpdateService);
  private readonly session = inject(NameConfigService);
  private readonly cloudCopy = inject(NameCacheClearService);

  protected readonly uis = textsOf(switchNames);
  private readonly common = textsOf(setup);
  protected readonly headings = [this.uis.no, this.uis.old, this.uis.new, this.uis.dev];
  protected readonly reading = new Reading();
  /**
   * Gives the form the two name lists without the map of raw entries, which is carried along but
   * not edited here.
   */
  private readonly typed = new EntryForm<EditedNames>(() => NOT_READ, {
    stored: ({ relays, devices }) => [relays, devices],
  });
  private readonly items = computed(() => {
    const names = this.typed.fields();
    return names === NOT_READ ? [] : nameRows(names);
  });
  protected readonly rows = computed(() =>
    this.items().map((row) => ({
      entry: row.no,
      columns: [String(row.no), row.old, row.new, row.dev],
    })),
  );
  protected readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  /**
   * Place -1 does not exist, so no selection gives undefined, as does an empty table. Row 0 is a
   * real choice, which `??` keeps.
   */
  protected readonly row = computed(() => this.items()[this.selected() ?? -1]);
  /**
   * Row 10 drives device 10, which row 9 names, so row 9 is returned for it; for row 9 itself the
   * result is undefined and the device can be named there.
   */
  protected readonly namedElsewhere = computed(() => {
    const row = this.row();
    return row && row.namedBy !== row.no ? this.items()[row.namedBy] : undefined;
  });

  /**
   * Before a finished reading there is no file to measure the typed names against, hence the lock.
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
    this.page.whenOpened(() => {
      void this.read();
    });
  }

  protected async read(): Promise<void> {
    await this.reading.read(
      () => this.page.readToEdit((controller) => this.readFile(controller)),
      (present) => this.rebase(present, this.typed.before()),
    );
  }

  /**
   * The whole file is needed, not just the names, because its other entries are written back with
   * them.
   */
  private async readFile(controller: Device): Promise<EditedNames> {
    return readNames(await this.files.queryWhole(controller, NAME_FILE));
  }

  /** What was typed since `old` stays. */
  private rebase(present: EditedNames, old: EditedNames): void {
    // Both results are worked out before the form changes, since the merge reads the current
    // fields. For a controller without names both hold the factory's, so names that were merely
    // offered don't count as typed.
    const { names, before } = withTypedNames(present, old, this.typed.fields());
    // With the base b, "mine" typed and "theirs" in the file, the field keeps "mine" and the base
    // stays b, so the next submit still finds the clash.
    this.typed.markSaved(before);
    this.typed.fields.set(names);
  }

  /**
   * `number` counts from 1, as in the file, while a row's `no` counts from 0: the relay in row 0
   * has number 1. Spaces around a name stay in the field until a merge trims them.
   */
  protected rename(kind: 'relays' | 'devices', number: number, name: string): void {
    this.typed.fields.update((names) => withName(names, kind, number, name));
  }

  private async submit(): Promise<void> {
    // Fixes what this submit stands for; names typed during the save are left for the next one.
    const [before, edited] = [this.typed.before(), this.typed.fields()];
    if (this.page.refusesVisitor(this.common.visitor)) return;
    // Has to come before the write: a name typed as "a^vars=" would end its own entry and start
    // one called vars. Stored names that were not changed pass.
    if (hasBreakingName(edited)) {
      void this.message.toast(this.uis.breaks);
      return;
    }
    const saved = await this.typed.whileSaving(() =>
      this.page.saveOnto<EditedNames>(
        {
          path: NAME_FILE,
          read: (controller) => this.readFile(controller),
          // A clash gives a text that names the other person's versions. Unless "mine" wins, the
          // present file is kept as a whole, so even typed names without a clash are left out.
          merge: (present, winner) => {
            const { names, clashes } = withTypedNames(present, before, edited);
            return {
              file: winner === 'mine' ? names : present,
              disputed: clashes.length > 0 ? this.uis.changedElsewhere + clashes.join(', ') : '',
            };
          },
          text: nameFileText,
          write: (controller, names) =>
            this.writer.update(controller, controller.usercode, NAME_FILE, nameFileText(names)),
          // `namesToStore` trims the names and marks undriven devices as spare, just as the file's
          // text does, so the copies agree with the controller.
          taken: (controller, names) => this.spread(controller, namesToStore(names)),
        },
        (_, failure) => {
          const why = failure instanceof Refusal ? failure.code : failure;
          void this.message.toast(changeFailureText(why, this.uis.failed));
        },
      ),
    );
    if (!saved) return;
    // What was sent is the base now, so names typed since the press stay. If the other side won,
    // the remaining fields take over the names in its file.
    this.rebase(saved.file, edited);
    // When the other side wins, none of the typed names was stored, so no success is told.
    if (saved.winner === 'mine') void this.message.toast(this.uis.done);
  }

  /** To all who keep the controller's names. */
  private spread(controller: Device, names: ControllerNames): void {
    // The controller has the names already. The call to the cloud is therefore not awaited, and
    // its failure is only mentioned, without undoing the save or holding up the other two.
    this.session.feedNames(controller, names);
    nameCache.renew(controller, names);
    this.cloudCopy
      .clear(controller)
      .catch((why) => void this.message.mention(this.uis.notCleared, failureText(why)));
  }
}
