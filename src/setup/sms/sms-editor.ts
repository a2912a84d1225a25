/*
 * Holds one alarm configuration as a working copy, with forms for a zone, a user and an entry of
 * that user's watch list. replace() fills it, components type into the forms, the save methods
 * check a form and write it into data, and the page then reads data() whole. A chosen line is
 * remembered by its place in a list, so deleting or replacing lines must also reset the form that
 * remembers one. Whether a save changes a line or adds one depends on whether such a place is
 * still valid for the form.
 */
import { Injectable, computed, inject } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { EntryForm, OpenForm, OpenForms } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import {
  NO_DEVICE,
  NO_SMS_CONFIG,
  NO_USER,
  NO_WATCH,
  SmsConfig,
  SmsDevice,
  SmsRecord,
  SmsUser,
  SmsWatch,
  breaksSmsFile,
  formOf,
  limitsOf,
  meaningOf,
  memberOf,
  newUser,
  watchForm,
  watchName,
  watchOf,
  withChosen,
  withRecord,
  withoutRecord,
} from './sms-config';
import { smsConfig } from './sms-config.texts';

/** The alarms while they are edited. Nothing of it reaches the device before the page submits it whole. */
@Injectable()
export class SmsEditor {
  private readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(smsConfig);

  private readonly config = new EntryForm<SmsConfig>(() => NO_SMS_CONFIG, {
    stored: meaningOf,
  });
  readonly data = this.config.fields;
  /** As the device had it when the edits began. */
  readonly before = this.config.before;

  private readonly typedDevice = new EntryForm<SmsDevice>(() => NO_DEVICE);
  readonly deviceForm = this.typedDevice.fields;
  /** Another series or zone makes another entry: none is marked then. */
  readonly device = computed(() => {
    // The remembered place itself is kept: typing 3 over zone 2 gives undefined, and typing 2
    // again brings the place back.
    const { sn, zone } = this.deviceForm();
    return placeIn(this.data().housedev, this.typedDevice.entry(), { sn, zone });
  });
  readonly isShowAddDevice = this.page.perDevice(() => false);

  /**
   * Handed to typedUser while still empty; the constructor adds the watch form to it.
   */
  private readonly ofUser = new OpenForms();
  private readonly typedUser = new EntryForm<SmsUser>(() => NO_USER, {
    inner: this.ofUser,
  });
  readonly userForm = this.typedUser.fields;
  /**
   * Place of the chosen user in data().users, undefined while a new one is typed.
   */
  readonly user = this.typedUser.entry;
  readonly isShowUserSetup = this.page.perDevice(() => false);

  /** What the chosen user is told about */
  readonly watched = computed(() => watchOf(this.data().users[this.user() ?? -1]));
  private readonly typedWatch = new EntryForm<SmsWatch>(() => NO_WATCH);
  readonly watchForm = this.typedWatch.fields;
  /** Another zone makes another entry, too. */
  readonly watch = computed(() => {
    const { dev, zone } = this.watchForm();
    return placeIn(this.watched(), this.typedWatch.entry(), { dev, zone });
  });
  /** Place of the watched zone that was chosen for the form, as text */
  readonly whichHouseDev = computed(() => {
    const { dev: sn, zone } = this.watchForm();
    const place = this.data().housedev.findIndex((one) => isOf(one, { sn, zone }));
    // Empty text also for a zone that is no longer among the devices, although the user's entry
    // still names it.
    return place < 0 ? '' : String(place);
  });
  readonly showAddDev2User = this.page.perDevice(() => false);

  private readonly forms = new OpenForms();

  constructor() {
    const watch: OpenForm = {
      // Without a chosen user onSaveUserDevices refuses, so the form must not count as changed
      // then, or it would hold up a submit.
      isChanged: () =>
        this.user() !== undefined && this.showAddDev2User() && this.typedWatch.isTyped(),
      store: () => this.onSaveUserDevices(),
      revert: () => this.typedWatch.revert(),
    };
    this.ofUser.add(watch);
    this.forms.add({
      isChanged: () => this.isShowAddDevice() && this.typedDevice.isTyped(),
      store: () => this.onSaveDevice(),
      revert: () => this.typedDevice.revert(),
    });
    this.forms.add({
      isChanged: () => this.isShowUserSetup() && this.typedUser.isTyped(),
      // One form serves new and chosen users, and the place tells which of the two is meant.
      store: () => (this.user() === undefined ? this.saveUser() : this.modifyUser()),
      revert: () => this.typedUser.revert(),
    });
    // The watch form is registered here a second time so that saveOpenForms reaches it.
    // closeEditors leaves showAddDev2User as it is, so the flag of the user form has to be asked
    // as well.
    this.forms.add({ ...watch, isChanged: () => this.isShowUserSetup() && watch.isChanged() });
  }

  /** The lines chosen before may be others now. */
  replace(data: SmsConfig): void {
    // Closing comes first, so that typed text is reverted with its notice before the silent
    // opening below replaces it.
    this.closeEditors();
    this.config.open(data);
    this.typedDevice.openSilently(NO_DEVICE);
    this.openUser(NO_USER);
  }

  /** Gives nothing when it was not saved: then it is still to be submitted. */
  whileSaving<T>(save: () => Promise<T | undefined>): Promise<T | undefined> {
    return this.config.whileSaving(save);
  }

  /**
   * Saves what stands typed in the open forms, as their own buttons do. False, with the reason shown, when that
   * is not possible.
   */
  saveOpenForms(): boolean {
    return this.forms.store();
  }

  closeEditors(): void {
    this.typedDevice.revertWithNotice();
    this.typedUser.revertWithNotice();
    this.isShowAddDevice.set(false);
    this.isShowUserSetup.set(false);
  }

  onSelectDeivce(place: number): void {
    // The mark is written into data itself, because other programs read it from the file.
    // meaningOf leaves it out, so choosing a line is no edit when the page compares.
    this.setDevices(withChosen(this.data().housedev, place));
    this.typedDevice.open(formOf(NO_DEVICE, this.data().housedev[place]!), place);
    this.isShowAddDevice.set(true);
  }

  /** One just added is marked: whoever then corrects it does not add another one. */
  onSaveDevice(): boolean {
    const form = this.deviceForm();
    if (this.refuses(form)) return false;
    const [place, devices] = [this.device(), this.data().housedev];
    if (place === undefined) {
      this.setDevices([...withChosen(devices, undefined), { ...form, color: '' }]);
    } else {
      // A place is given only while the series reads the same, so sn has nothing to change.
      // Leaving it out keeps a series stored as the number 10000001 from turning into text.
      const { sn: _, ...change } = form;
      this.setDevices(withRecord(devices, place, change));
    }
    // devices is still the list from before the append, so its length is the place of the new
    // line: 2 when there were two zones.
    this.typedDevice.openSilently(form, place ?? devices.length);
    void this.message.toast(place === undefined ? this.uis.added : this.uis.modified);
    return true;
  }

  deleteDevice(): void {
    const place = this.device();
    if (place === undefined) return;
    this.setDevices(withoutRecord(this.data().housedev, place));
    // Deleting place 1 moves the line at place 2 up to 1, so the remembered place is dropped
    // together with the form.
    this.typedDevice.openSilently(NO_DEVICE);
    this.isShowAddDevice.set(false);
  }

  onselectUser(place: number): void {
    // The form holds texts: a period stored as the number 30 opens as "30", and modifyUser then
    // stores it as text.
    this.openUser(formOf(NO_USER, this.data().users[place]!), place);
    this.setUsers(withChosen(this.data().users, place));
    this.isShowUserSetup.set(true);
  }

  /** What is already typed for a new one stays. */
  openNewUser(): void {
    if (this.user() !== undefined) this.openUser(NO_USER);
    this.setUsers(withChosen(this.data().users, undefined));
    this.isShowUserSetup.set(true);
  }

  /** The new user is chosen: whoever then corrects the phone number does not make another one. */
  saveUser(): boolean {
    const form = this.userForm();
    if (this.refusesUser(form)) return false;
    // Marked as saved before the form is opened again, so that the text just saved is not reported
    // as given up.
    this.typedUser.markSaved();
    // The length is read before the append and is therefore the place of the new user: 1 when one
    // user was there.
    this.openUser(form, this.data().users.length);
    this.setUsers([...this.data().users, newUser(form)]);
    void this.message.toast(this.uis.added);
    return true;
  }

  modifyUser(): boolean {
    const place = this.user();
    const form = this.userForm();
    if (place === undefined || this.refusesUser(form)) return false;
    this.typedUser.markSaved();
    // The form has only name, phone and period, so the watch list and unknown members of the
    // record stay.
    this.setUsers(withRecord(this.data().users, place, form));
    void this.message.toast(this.uis.modified);
    return true;
  }

  deleteUser(): void {
    const place = this.user();
    if (place === undefined) return;
    // Reverted first, so that opening the empty form finds nothing typed to give notice of.
    this.typedUser.revert();
    // The choice is dropped before the list shrinks, or user() would for a moment point at the
    // next user, who moves up. From here on only the local place is valid.
    this.openUser(NO_USER);
    this.setUsers(withoutRecord(this.data().users, place));
    this.isShowUserSetup.set(false);
  }

  /** What is marked among one user's entries is none of another's. */
  private openUser(form: SmsUser, place?: number): void {
    // Has to be compared before open sets the new place, after which both would be equal.
    if (place !== this.user()) this.typedWatch.entry.set(undefined);
    this.typedUser.open(form, place);
  }

  /** Every second tap closes the form again. */
  onSelectUserDevice(place: number): void {
    this.setWatched(withChosen(this.watched(), place));
    // watchForm turns stored tenths into degrees, so 255 opens as 25.5.
    this.typedWatch.open(watchForm(this.watched()[place]!), place);
    this.showAddDev2User.update((isShown) => !isShown);
  }

  onSelectHouseDev(place: string): void {
    const device = this.data().housedev[Number(place)];
    // For a place beyond the list both members become empty, and onSaveUserDevices then refuses
    // because dev is missing.
    this.typedWatch.change({ dev: memberOf(device, 'sn'), zone: memberOf(device, 'zone') });
  }

  onSaveUserDevices(): boolean {
    const form = this.watchForm();
    const { dev, zone } = form;
    const limits = limitsOf(form);
    // The first check that fails supplies the message. When all pass, the value is false.
    const refusal =
      (this.user() === undefined && this.uis.saveUserFirst) ||
      (dev === '' && this.uis.choose) ||
      (!limits && this.uis.noNumber);
    if (refusal) {
      void this.message.toast(refusal);
      return false;
    }
    const [place, watched] = [this.watch(), this.watched()];
    if (place === undefined) {
      // The name is worked out only when an entry is added. Renaming the zone later does not
      // change it here.
      const name = watchName(this.data().housedev, dev, zone);
      this.setWatched([...watched, { dev, zone, ...limits, name }]);
    } else {
      // A place is given only while series and zone match, so the limits are all that can differ.
      // They are present, since missing ones were refused above.
      this.setWatched(withRecord(watched, place, limits!));
    }
    this.typedWatch.openSilently(form, place ?? watched.length);
    void this.message.toast(place === undefined ? this.uis.watchAdded : this.uis.watchModified);
    return true;
  }

  deleteWatch(): void {
    const place = this.watch();
    if (place === undefined) return;
    this.setWatched(withoutRecord(this.watched(), place));
    // Opened without a place, because the next entry moves up into the deleted one's and must not
    // count as chosen.
    this.typedWatch.openSilently(this.typedWatch.before());
    this.showAddDev2User.set(false);
  }

  private refusesUser(form: SmsUser): boolean {
    // Only the first missing member is named, and the forbidden characters are checked only when
    // nothing is missing, so one attempt shows one message.
    const missing =
      (!form.name && this.uis.noUserName) ||
      (!form.mobile && this.uis.noMobile) ||
      (!form.break && this.uis.noBreak);
    if (missing) void this.message.mention(this.uis.wrongEntry, missing);
    return !!missing || this.refuses(form);
  }

  private refuses(form: Readonly<Record<string, string>>): boolean {
    const isRefused = breaksSmsFile(form);
    if (isRefused) void this.message.toast(this.uis.breaks);
    return isRefused;
  }

  private setDevices(housedev: readonly SmsRecord[]): void {
    // The spread keeps the users and the members that the app does not know, such as a version
    // beside the lists.
    this.data.update((data) => ({ ...data, housedev }));
  }

  private setUsers(users: readonly SmsRecord[]): void {
    this.data.update((data) => ({ ...data, users }));
  }

  private setWatched(watch: readonly SmsRecord[]): void {
    // Needs a chosen user: without one no place matches in withRecord, and the change would get
    // lost without a message.
    this.setUsers(withRecord(this.data().users, this.user()!, { watch }));
  }
}

function isOf(record: SmsRecord | undefined, members: Readonly<Record<string, string>>): boolean {
  // Compared as texts, so the series 10000001 equals "10000001", and a missing member equals an
  // empty text.
  return (
    !!record && Object.entries(members).every(([member, text]) => memberOf(record, member) === text)
  );
}

/** The place that a form was opened for, while it is still about the same. */
function placeIn(
  records: readonly SmsRecord[],
  place: number | undefined,
  members: Readonly<Record<string, string>>,
): number | undefined {
  // No array has a record at -1, so an undefined place matches nothing. The ?? lets place 0
  // through, which || would turn into -1.
  return isOf(records[place ?? -1], members) ? place : undefined;
}
