import { Injectable, computed, inject } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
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
  readonly deviceForm = this.page.perDevice<SmsDevice>(() => NO_DEVICE);
  readonly isShowAddDevice = this.page.perDevice(() => false);

  readonly user = this.page.perDevice<number | undefined>(() => undefined);
  readonly userForm = this.page.perDevice<SmsUser>(() => NO_USER);
  readonly isShowUserSetup = this.page.perDevice(() => false);

  /** Among what the chosen user is told about */
  readonly watch = this.page.perDevice<number | undefined>(() => undefined);
  readonly watchForm = this.page.perDevice<SmsWatch>(() => NO_WATCH);
  /** Place of the watched zone that was chosen for the form, as text */
  readonly whichHouseDev = this.page.perDevice(() => '');
  readonly showAddDev2User = this.page.perDevice(() => false);

  readonly watched = computed(() => watchOf(this.data().users[this.user() ?? -1]));

  /** The lines chosen before may be others now. */
  replace(data: SmsConfig): void {
    this.data.set(data);
    for (const choice of [this.device, this.user, this.watch]) choice.set(undefined);
    this.whichHouseDev.set('');
    this.closeEditors();
  }

  closeEditors(): void {
    this.isShowAddDevice.set(false);
    this.isShowUserSetup.set(false);
  }

  onSelectDeivce(place: number): void {
    this.device.set(place);
    this.setDevices(withChosen(this.data().housedev, place));
    this.deviceForm.set(formOf(NO_DEVICE, this.data().housedev[place]!));
    this.isShowAddDevice.set(true);
  }

  /** Another series or zone makes another entry. */
  onSaveDevice(): void {
    const form = this.deviceForm();
    if (this.refuses(form)) return;
    const place = this.device();
    const devices = this.data().housedev;
    const chosen = devices[place ?? -1];
    if (place !== undefined && isSame(chosen, 'sn', form.sn) && isSame(chosen, 'zone', form.zone)) {
      const { sn: _, ...change } = form;
      this.setDevices(withRecord(devices, place, change));
      void this.message.toast(this.uis.modified);
      return;
    }
    this.setDevices([...withChosen(devices, undefined), { ...form, color: '' }]);
    this.device.set(undefined);
    void this.message.toast(this.uis.added);
  }

  deleteDevice(): void {
    const place = this.device();
    if (place === undefined) return;
    this.setDevices(withoutRecord(this.data().housedev, place));
    this.device.set(undefined);
    this.deviceForm.set(NO_DEVICE);
    // The zones behind it have moved up.
    this.whichHouseDev.set('');
    this.isShowAddDevice.set(false);
  }

  onselectUser(place: number): void {
    if (place !== this.user()) this.watch.set(undefined);
    this.user.set(place);
    this.setUsers(withChosen(this.data().users, place));
    this.userForm.set(formOf(NO_USER, this.data().users[place]!));
    this.isShowUserSetup.set(true);
  }

  saveUser(): void {
    const form = this.userForm();
    if (this.refusesUser(form)) return;
    this.setUsers([...this.data().users, newUser(form)]);
    void this.message.toast(this.uis.added);
  }

  modifyUser(): void {
    const place = this.user();
    const form = this.userForm();
    if (place === undefined || this.refusesUser(form)) return;
    this.setUsers(withRecord(this.data().users, place, form));
    void this.message.toast(this.uis.modified);
  }

  deleteUser(): void {
    const place = this.user();
    if (place === undefined) return;
    this.setUsers(withoutRecord(this.data().users, place));
    this.user.set(undefined);
    this.watch.set(undefined);
    this.userForm.set(NO_USER);
    this.isShowUserSetup.set(false);
  }

  /** Every second tap closes the form again. */
  onSelectUserDevice(place: number): void {
    this.watch.set(place);
    this.setWatched(withChosen(this.watched(), place));
    const form = watchForm(this.watched()[place]!);
    this.watchForm.set(form);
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
  onSaveUserDevices(): void {
    const { dev, zone } = this.watchForm();
    const limits = limitsOf(this.watchForm());
    const refusal =
      (this.user() === undefined && this.uis.saveUserFirst) ||
      (dev === '' && this.uis.choose) ||
      (!limits && this.uis.noNumber);
    if (refusal) {
      void this.message.toast(refusal);
      return;
    }
    const place = this.watch();
    const chosen = this.watched()[place ?? -1];
    if (place !== undefined && isSame(chosen, 'dev', dev) && isSame(chosen, 'zone', zone)) {
      this.setWatched(withRecord(this.watched(), place, limits!));
      void this.message.toast(this.uis.watchModified);
      return;
    }
    const name = watchName(this.data().housedev, dev, zone);
    this.setWatched([...this.watched(), { dev, zone, ...limits, name }]);
    void this.message.toast(this.uis.watchAdded);
  }

  deleteWatch(): void {
    const place = this.watch();
    if (place === undefined) return;
    this.setWatched(withoutRecord(this.watched(), place));
    this.watch.set(undefined);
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
