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

  readonly data = this.page.perDevice<SmsConfig>(() => NO_SMS_CONFIG);

  readonly device = this.page.perDevice<number | undefined>(() => undefined);
  private readonly typedDevice = new EntryForm<SmsDevice>(() => NO_DEVICE);
  readonly deviceForm = this.typedDevice.fields;
  readonly isShowAddDevice = this.page.perDevice(() => false);

  readonly user = this.page.perDevice<number | undefined>(() => undefined);
  private readonly ofUser = new OpenForms();
  private readonly typedUser = new EntryForm<SmsUser>(() => NO_USER, { inner: this.ofUser });
  readonly userForm = this.typedUser.fields;
  readonly isShowUserSetup = this.page.perDevice(() => false);

  /** Among what the chosen user is told about */
  readonly watch = this.page.perDevice<number | undefined>(() => undefined);
  private readonly typedWatch = new EntryForm<SmsWatch>(() => NO_WATCH);
  readonly watchForm = this.typedWatch.fields;
  /** Place of the watched zone that was chosen for the form, as text */
  readonly whichHouseDev = this.page.perDevice(() => '');
  readonly showAddDev2User = this.page.perDevice(() => false);

  private readonly forms = new OpenForms();

  readonly watched = computed(() => watchOf(this.data().users[this.user() ?? -1]));

  constructor() {
    const watch: OpenForm = {
      isChanged: () =>
        this.user() !== undefined && this.showAddDev2User() && this.typedWatch.isTyped(),
      store: () => this.onSaveUserDevices(),
      drop: () => this.typedWatch.drop(),
    };
    this.ofUser.add(watch);
    this.forms.add({
      isChanged: () => this.isShowAddDevice() && this.typedDevice.isTyped(),
      store: () => this.onSaveDevice(),
      drop: () => this.typedDevice.drop(),
    });
    this.forms.add({
      isChanged: () => this.isShowUserSetup() && this.typedUser.isTyped(),
      store: () => (this.user() === undefined ? this.saveUser() : this.modifyUser()),
      drop: () => this.typedUser.drop(),
    });
    this.forms.add({ ...watch, isChanged: () => this.isShowUserSetup() && watch.isChanged() });
  }

  /** The lines chosen before may be others now. */
  replace(data: SmsConfig): void {
    this.closeEditors();
    this.typedDevice.fill(NO_DEVICE);
    this.typedUser.fill(NO_USER);
    this.data.set(data);
    for (const choice of [this.device, this.user, this.watch]) choice.set(undefined);
    this.whichHouseDev.set('');
  }

  /**
   * Saves what stands typed in the open forms, as their own buttons do. False, with the reason shown, when that
   * is not possible.
   */
  saveOpenForms(): boolean {
    return this.forms.store();
  }

  closeEditors(): void {
    this.typedDevice.leave();
    this.typedUser.leave();
    this.isShowAddDevice.set(false);
    this.isShowUserSetup.set(false);
  }

  onSelectDeivce(place: number): void {
    this.device.set(place);
    this.setDevices(withChosen(this.data().housedev, place));
    this.typedDevice.open(formOf(NO_DEVICE, this.data().housedev[place]!));
    this.isShowAddDevice.set(true);
  }

  /** Another series or zone makes another entry. */
  onSaveDevice(): boolean {
    const form = this.deviceForm();
    if (this.refuses(form)) return false;
    this.typedDevice.settle();
    const place = this.device();
    const devices = this.data().housedev;
    const chosen = devices[place ?? -1];
    if (place !== undefined && isSame(chosen, 'sn', form.sn) && isSame(chosen, 'zone', form.zone)) {
      const { sn: _, ...change } = form;
      this.setDevices(withRecord(devices, place, change));
      void this.message.toast(this.uis.modified);
      return true;
    }
    this.setDevices([...withChosen(devices, undefined), { ...form, color: '' }]);
    this.device.set(undefined);
    void this.message.toast(this.uis.added);
    return true;
  }

  deleteDevice(): void {
    const place = this.device();
    if (place === undefined) return;
    this.setDevices(withoutRecord(this.data().housedev, place));
    this.device.set(undefined);
    this.typedDevice.fill(NO_DEVICE);
    // The zones behind it have moved up.
    this.whichHouseDev.set('');
    this.isShowAddDevice.set(false);
  }

  onselectUser(place: number): void {
    this.typedUser.open(formOf(NO_USER, this.data().users[place]!));
    this.choose(place);
    this.setUsers(withChosen(this.data().users, place));
    this.isShowUserSetup.set(true);
  }

  /** What is already typed for a new one stays. */
  openNewUser(): void {
    if (this.user() !== undefined) this.typedUser.open(NO_USER);
    this.choose(undefined);
    this.setUsers(withChosen(this.data().users, undefined));
    this.isShowUserSetup.set(true);
  }

  /** The new user is chosen: whoever then corrects the phone number does not make another one. */
  saveUser(): boolean {
    const form = this.userForm();
    if (this.refusesUser(form)) return false;
    this.typedUser.settle();
    this.setUsers([...this.data().users, newUser(form)]);
    this.choose(this.data().users.length - 1);
    void this.message.toast(this.uis.added);
    return true;
  }

  modifyUser(): boolean {
    const place = this.user();
    const form = this.userForm();
    if (place === undefined || this.refusesUser(form)) return false;
    this.typedUser.settle();
    this.setUsers(withRecord(this.data().users, place, form));
    void this.message.toast(this.uis.modified);
    return true;
  }

  /** Limits typed for one user are not another one's. */
  private choose(user: number | undefined): void {
    if (user !== this.user()) {
      this.watch.set(undefined);
      this.typedWatch.leave();
    }
    this.user.set(user);
  }

  deleteUser(): void {
    const place = this.user();
    if (place === undefined) return;
    this.setUsers(withoutRecord(this.data().users, place));
    this.typedUser.drop();
    this.typedUser.fill(NO_USER);
    this.choose(undefined);
    this.isShowUserSetup.set(false);
  }

  /** Every second tap closes the form again. */
  onSelectUserDevice(place: number): void {
    this.watch.set(place);
    this.setWatched(withChosen(this.watched(), place));
    const form = watchForm(this.watched()[place]!);
    this.typedWatch.open(form);
    const house = this.data().housedev.findIndex(
      (one) => isSame(one, 'sn', form.dev) && isSame(one, 'zone', form.zone),
    );
    this.whichHouseDev.set(house < 0 ? '' : String(house));
    this.showAddDev2User.update((isShown) => !isShown);
  }

  onSelectHouseDev(place: string): void {
    const device = this.data().housedev[Number(place)];
    this.whichHouseDev.set(place);
    this.watchForm.update((form) => ({
      ...form,
      dev: memberOf(device, 'sn'),
      zone: memberOf(device, 'zone'),
    }));
  }

  /** Another zone makes another entry. */
  onSaveUserDevices(): boolean {
    const { dev, zone } = this.watchForm();
    const limits = limitsOf(this.watchForm());
    const refusal =
      (this.user() === undefined && this.uis.saveUserFirst) ||
      (dev === '' && this.uis.choose) ||
      (!limits && this.uis.noNumber);
    if (refusal) {
      void this.message.toast(refusal);
      return false;
    }
    this.typedWatch.settle();
    const place = this.watch();
    const chosen = this.watched()[place ?? -1];
    if (place !== undefined && isSame(chosen, 'dev', dev) && isSame(chosen, 'zone', zone)) {
      this.setWatched(withRecord(this.watched(), place, limits!));
      void this.message.toast(this.uis.watchModified);
      return true;
    }
    const name = watchName(this.data().housedev, dev, zone);
    this.setWatched([...this.watched(), { dev, zone, ...limits, name }]);
    void this.message.toast(this.uis.watchAdded);
    return true;
  }

  deleteWatch(): void {
    const place = this.watch();
    if (place === undefined) return;
    this.setWatched(withoutRecord(this.watched(), place));
    this.watch.set(undefined);
    this.typedWatch.drop();
    this.showAddDev2User.set(false);
  }

  private refusesUser(form: SmsUser): boolean {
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
    this.data.update((data) => ({ ...data, housedev }));
  }

  private setUsers(users: readonly SmsRecord[]): void {
    this.data.update((data) => ({ ...data, users }));
  }

  private setWatched(watch: readonly SmsRecord[]): void {
    this.setUsers(withRecord(this.data().users, this.user()!, { watch }));
  }
}

function isSame(record: SmsRecord | undefined, member: string, text: string): boolean {
  return !!record && memberOf(record, member) === text;
}
