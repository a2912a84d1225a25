import { Injectable, inject } from '@angular/core';
import { FieldCatalog } from '../codec/field-catalog';
import { packMessage, replyBody, unpackFields } from '../codec/packed-message';
import { CredentialStore } from '../session/credential-store';
import { SiteRecord, isFertilizer, isGreenhouse, readSiteList, siteOf } from '../session/site-list';
import { rememberUserType } from '../session/user-types';
import { serverMode } from '../transport/server-mode';
import { TransportService, leaveForSignIn } from '../transport/transport.service';
import { dayNumber, inDays, sameDayNextMonth } from './sign-in-dates';

/** What a device answers to a sign-in; "00" is accepted. */
export interface SignInReply {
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

/** An accepted user's type belongs to the device; the local one has no series. */
function takeSignInReply(answer: string, series = ''): SignInReply {
  const signIn = readSignInReply(replyBody(answer));
  if (signIn.responseCode === '00') rememberUserType(series, signIn.usertype);
  return signIn;
}

function signInMessage(user: string, password: string): string {
  return packMessage('040', [FieldCatalog.usercode, user], [FieldCatalog.userpsswd, password]);
}

/** Asks the greenhouse controller of the local network to accept the user. */
@Injectable()
export class LocalHouseLoginService {
  private readonly transport = inject(TransportService);

  async login(user: string, password: string, timeoutMs?: number): Promise<SignInReply> {
    const answer = await this.transport.request(signInMessage(user, password), { timeoutMs });
    return takeSignInReply(answer);
  }
}

/** Signs in to fertigation machines; for those of the site list it also tells whether they are there. */
@Injectable()
export class FertilizerLoginService {
  private readonly transport = inject(TransportService);

  /** The machine of the local network. */
  loginlocal(user: string, password: string, timeoutMs?: number): Promise<SignInReply> {
    return this.send(user, password, { timeoutMs });
  }

  /** Any reply means that the machine is there, whatever its response code. */
  query(
    { series, user, password }: Pick<SiteRecord, 'series' | 'user' | 'password'>,
    group?: string,
    timeoutMs?: number,
  ): Promise<SignInReply> {
    return this.send(user, password, { series, group, timeoutMs });
  }

  private async send(
    user: string,
    password: string,
    options: { series?: string; group?: string | undefined; timeoutMs?: number | undefined },
  ): Promise<SignInReply> {
    const answer = await this.transport.requestFertilizer(signInMessage(user, password), options);
    return takeSignInReply(answer, options.series);
  }
}

/** Pages wait for these answers: a silent device must not hold them up for good. */
const HOUSE_TIMEOUT_MS = 15_000;
const MACHINE_TIMEOUT_MS = 10_000;

/** Signs in to the devices of the site list and remembers until which day that counts. */
@Injectable()
export class DeviceAuthService {
  private readonly transport = inject(TransportService);
  private readonly credentials = inject(CredentialStore);

  /** True while the last sign-in holds; a local device was signed in to on the login page. */
  checkDeviceAuth(series: string): boolean {
    if (serverMode() !== 'cloud') return true;
    const until = localStorage.getItem(series);
    return !!until && until !== 'null' && dayNumber(new Date()) <= Number(until);
  }

  /**
   * For pages that work on one device: signs in where that is due. When the device refuses its user, the
   * app starts anew at its sign-in page, unless the page has gone on to another device.
   */
  async signInOrLeave(
    series: string,
    type: string,
    isCurrent: () => boolean = () => true,
  ): Promise<boolean> {
    if (this.checkDeviceAuth(series)) return true;
    try {
      await this.loginDevice(series, type);
      return true;
    } catch {
      if (isCurrent()) leaveForSignIn('签到错误\n设备用户检测错误，请重新登陆!');
      return false;
    }
  }

  /** Signs in with the user and password that the site list holds. Rejects with a text. */
  async loginDevice(series: string, type: string, group?: string): Promise<void> {
    const { user, password } = await this.siteOf(series);
    await this.loginDeviceWithUser(series, type, user, password, group);
  }

  /** The same for a user of the caller's; without a password the site list's is taken. */
  async loginDevice2(series: string, type: string, user: string, password?: string): Promise<void> {
    const known = password ?? (await this.siteOf(series)).password;
    await this.loginDeviceWithUser(series, type, user, known);
    remember(series, sameDayNextMonth(new Date()));
  }

  async loginDeviceWithUser(
    series: string,
    type: string,
    user: string,
    password: string,
    group?: string,
  ): Promise<void> {
    const message = signInMessage(user, password);
    let answer: string;
    // Some links leave the type out for greenhouses, as old site lists do.
    if (type === '' || isGreenhouse(type)) {
      const timeoutMs = HOUSE_TIMEOUT_MS;
      answer = await this.transport.request(message, { series, group, timeoutMs });
    } else if (isFertilizer(type)) {
      const timeoutMs = MACHINE_TIMEOUT_MS;
      answer = await this.transport.requestFertilizer(message, { series, group, timeoutMs });
    } else {
      throw `该类型的设备不能签到:${type}`;
    }
    const { responseCode } = takeSignInReply(answer, series);
    if (responseCode !== '00') throw `签到失败,code=${responseCode}`;
    remember(series, inDays(new Date(), 60));
  }

  private async siteOf(series: string): Promise<SiteRecord> {
    const houses = (await this.credentials.get('houses')) ?? '';
    const site = siteOf(readSiteList(houses), series);
    if (!site) throw `no machine[${series}] configed!`;
    return site;
  }
}

function remember(series: string, until: number): void {
  localStorage.setItem(series, String(until));
}
