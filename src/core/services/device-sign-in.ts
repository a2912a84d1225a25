import { Injectable, inject } from '@angular/core';
import { FieldCatalog } from '../codec/field-catalog';
import { packMessage, replyBody, unpackFields } from '../codec/packed-message';
import { CutReply, Refusal } from '../failure';
import { Device, DeviceKind } from '../device';
import { CredentialStore } from '../session/credential-store';
import { readSiteList, siteOf } from '../session/site-list';
import { rememberUserType } from '../session/user-types';
import { RequestOptions, TransportService, leaveForSignIn } from '../transport/transport.service';
import { dayNumber, inDays, sameDayNextMonth } from './sign-in-dates';

/** What a device answers to a sign-in. */
export interface SignInReply {
  /** "00" when the device has accepted the user. */
  responseCode: string;
  usertype: string;
  /** Which kind of fertigation machine it is; "0" for all other devices. */
  fertilizerType: string;
  /** The whole answer behind its lead character. */
  text: string;
}

const reply = {
  messageCode: FieldCatalog.messageCode,
  responseCode: FieldCatalog.responseCode,
  usertype: FieldCatalog.usertype,
  housetype: FieldCatalog.housetype,
  houseid: FieldCatalog.houseid,
  unused: FieldCatalog.onebyte0,
};

function readSignInReply(body: string): SignInReply {
  const { values, rest } = unpackFields(body, reply);
  const machine = rest && unpackFields(rest, { type: FieldCatalog.lllldata }).values.type;
  return {
    responseCode: values.responseCode,
    usertype: values.usertype,
    fertilizerType: machine || '0',
    text: body,
  };
}

/** Reads a sign-in reply, and remembers the user type that an accepting device tells in it. */
function takeSignInReply(answer: string, device: Device): SignInReply {
  const signIn = readSignInReply(replyBody(answer));
  if (signIn.responseCode === '00') rememberUserType(device, signIn.usertype);
  return signIn;
}

function signInMessage({ usercode }: Device, password: string): string {
  return packMessage('040', [FieldCatalog.usercode, usercode], [FieldCatalog.userpsswd, password]);
}

/** Asks a greenhouse controller of the local network to accept the user. */
@Injectable()
export class LocalHouseLoginService {
  private readonly transport = inject(TransportService);

  async login(house: Device, password: string): Promise<SignInReply> {
    const answer = await this.transport.request(house, signInMessage(house, password));
    return takeSignInReply(answer, house);
  }
}

/** Signs in to fertigation machines, which also tells whether they are there. */
@Injectable()
export class FertilizerLoginService {
  private readonly transport = inject(TransportService);

  /** Any reply means that the machine is there, whatever its response code. */
  async query(machine: Device, password: string, options?: RequestOptions): Promise<SignInReply> {
    const message = signInMessage(machine, password);
    const answer = await this.transport.requestFertilizer(machine, message, options);
    return takeSignInReply(answer, machine);
  }
}

/** Signs in to the devices of the site list and remembers until which day that counts. */
@Injectable()
export class DeviceAuthService {
  private readonly transport = inject(TransportService);
  private readonly credentials = inject(CredentialStore);

  /** Returns whether the user's last sign-in still counts. On a local device the login page has signed the user in. */
  checkDeviceAuth(device: Device): boolean {
    if (device.way !== 'cloud') return true;
    const until = localStorage.getItem(dateKey(device));
    return !!until && dayNumber(new Date()) <= Number(until);
  }

  /**
   * For pages that work on one device: signs in to it where that is due. Resolves to false when the device refuses
   * its user: then the app starts anew at its sign-in page, unless the page has gone on to another device. A
   * device that does not answer has refused nobody: its pages say by themselves that they cannot read it.
   */
  async signInOrLeave(
    device: Device,
    kind: DeviceKind = 'greenhouse',
    isCurrent: () => boolean = () => true,
    password?: string,
  ): Promise<boolean> {
    if (this.checkDeviceAuth(device)) return true;
    try {
      if (password === undefined) await this.loginDevice(device, kind);
      else await this.loginDevice2(device, kind, password);
      return true;
    } catch (failure) {
      if (!(failure instanceof Refusal)) return true;
      if (isCurrent()) leaveForSignIn('签到错误\n设备用户检测错误，请重新登陆!');
      return false;
    }
  }

  /** Signs in with the password that the site list holds. */
  async loginDevice(device: Device, kind: DeviceKind): Promise<void> {
    await this.loginDeviceWithUser(device, kind, await this.passwordOf(device));
  }

  async loginDeviceWithUser(
    device: Device,
    kind: DeviceKind,
    password: string,
    group?: string,
  ): Promise<void> {
    await this.signIn(device, kind, password, group);
    remember(device, inDays(new Date(), 60));
  }

  /** Signs in with the given password, or else with that of the site list. */
  async loginDevice2(device: Device, kind: DeviceKind, password?: string): Promise<void> {
    await this.signIn(device, kind, password ?? (await this.passwordOf(device)));
    remember(device, sameDayNextMonth(new Date()));
  }

  private async signIn(
    device: Device,
    kind: DeviceKind,
    password: string,
    group?: string,
  ): Promise<void> {
    const message = signInMessage(device, password);
    const answer = await (kind === 'greenhouse'
      ? this.transport.request(device, message, { group })
      : this.transport.requestFertilizer(device, message, { group }));
    const { responseCode, text } = takeSignInReply(answer, device);
    // A cut reply is no refusal, so it must not send the user back to the sign-in page.
    if (!text.startsWith('040') || responseCode.length < 2) throw new CutReply();
    if (responseCode !== '00') throw new Refusal(responseCode, `签到失败,code=${responseCode}`);
  }

  private async passwordOf({ series }: Device): Promise<string> {
    const houses = (await this.credentials.get('houses')) ?? '';
    const site = siteOf(readSiteList(houses), series);
    if (!site) throw new Refusal('', `no machine[${series}] configed!`);
    return site.password;
  }
}

/** The key holds the user code, too: a sign-in counts only for the user who made it. */
function dateKey({ series, usercode }: Device): string {
  return `${series}_${usercode}`;
}

function remember(device: Device, until: number): void {
  localStorage.setItem(dateKey(device), String(until));
}
