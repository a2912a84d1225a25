import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, ParamMap } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { CLOUD, Device, deviceOf, deviceQueryParams } from '@core/device';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import {
  FertilizerLoginService,
  LocalHouseLoginService,
  SignInReply,
} from '@core/services/device-sign-in';
import { CredentialStore } from '@core/session/credential-store';
import { HouseSession } from '@core/session/house-session';
import { writeServer } from '@core/session/last-device';
import {
  LONGEST_SIGN_IN,
  decipherUserRecord,
  passwordRecordOf,
  userRecordPath,
} from '@core/session/user-record';
import { resetAuthcodes } from '@core/transport/authcodes';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { failureText } from '@core/failure';
import { CommandDirective } from '@core/ui/command.directive';
import { IconComponent } from '@core/ui/icon.component';
import { LanguageDialog } from '@core/ui/language-dialog';
import {
  APP_DOWNLOAD_URL,
  DEFAULT_EDITION,
  DEFAULT_HOUSE_ADDRESS,
  DEFAULT_MACHINE_ADDRESS,
  LOGIN_BRANDING,
  LoginBrandingRecord,
  RIGHTS_NOTICE,
} from '@settings';
import { Jump } from '../jump';
import { login } from './login.texts';
import { RememberedSignIn } from './remembered-sign-in';

type Layout = 'mobile' | 'windows';
type Server = 'nimbo' | 'localhouse' | 'localferti';
type SignIn = (usercode: string, password: string, isWanted: () => boolean) => Promise<void>;

/** After this time a sign-in is given up, so that a silent cloud does not lock the page. */
const TIME_LIMIT_MS = 15_000;
const SHORTEST = 6;

/** Signs the user in to the cloud service or to a device of the local network. */
@Component({
  selector: 'app-login',
  imports: [IonContent, CommandDirective, IconComponent],
  templateUrl: './login.page.html',
  styleUrl: './login.page.scss',
  providers: [
    Jump,
    TransportService,
    ConfigFileQueryService,
    LocalHouseLoginService,
    FertilizerLoginService,
  ],
  host: { '(window:resize)': 'onResize()' },
})
export class LoginPage {
  private readonly files = inject(ConfigFileQueryService);
  private readonly house = inject(LocalHouseLoginService);
  private readonly machine = inject(FertilizerLoginService);
  private readonly credentials = inject(CredentialStore);
  private readonly remembered = inject(RememberedSignIn);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly language = inject(LanguageDialog);
  private readonly nav = inject(NavController);

  protected readonly uis = { login: textsOf(login), common: textsOf(common) };
  /** The flag on the language button. Once a language has been chosen, it is that of the other one. */
  protected readonly language_pic = localStorage.getItem('language') === 'zh' ? 'en' : 'cn';
  protected readonly rights = RIGHTS_NOTICE;
  protected readonly longest = LONGEST_SIGN_IN;
  protected readonly downloadUrl = APP_DOWNLOAD_URL;

  private readonly signIns = new Latest();
  private width = innerWidth;
  protected readonly login_type = signal<Layout>(layoutOfWindow());
  protected readonly login_server = signal<Server>('nimbo');
  protected readonly usercode = signal('');
  protected readonly password = signal('');
  /**
   * True once the user has typed, after which the remembered sign-in no longer fills the fields. A slow phone shows the
   * fields before the visit begins, so this may be true from the start.
   */
  private hasTyped = false;
  protected readonly userActive = signal(false);
  protected readonly pwdActive = signal(false);
  protected readonly loginBusy = signal(false);
  protected readonly currentClient = signal<LoginBrandingRecord>(LOGIN_BRANDING[DEFAULT_EDITION]);
  protected readonly logo = computed(
    () => `assets/${encodeURIComponent(this.currentClient().log)}`,
  );

  constructor() {
    resetAuthcodes();
    inject(Jump);
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.currentClient.set(brandingOf(query));
      });
  }

  /** Gives up a sign-in that is under way: a user who leaves the page no longer wants it. */
  ionViewWillLeave(): void {
    this.hasTyped = false;
    this.signIns.cancel();
    this.loginBusy.set(false);
  }

  ionViewWillEnter(): void {
    resetAuthcodes();
    void this.recall();
  }

  protected chooseLayout(value: string): void {
    this.login_type.set(value as Layout);
  }

  protected chooseServer(value: string): void {
    this.login_server.set(value as Server);
  }

  protected user(value: string): void {
    this.hasTyped = true;
    this.usercode.set(value);
    this.userActive.set(value.length < SHORTEST);
  }

  protected passwd(value: string): void {
    this.hasTyped = true;
    this.password.set(value);
    this.pwdActive.set(value.length < SHORTEST);
  }

  protected async cleanPassword(): Promise<void> {
    this.password.set('');
    await this.remembered.forgetPassword();
  }

  protected readonly changeLanguage = () => this.language.changeLanguage();

  /**
   * Chooses the layout anew when the tablet is turned or the window resized. The typed text stays. An opening keyboard
   * changes the height alone, and is ignored.
   */
  protected onResize(): void {
    if (this.width === innerWidth) return;
    this.width = innerWidth;
    if (this.login_type() === 'windows') this.login_type.set(layoutOfWindow());
  }

  protected async onLoginButtonClicked(): Promise<void> {
    const usercode = this.usercode().trim();
    const password = this.password();
    if (this.loginBusy() || usercode === '' || password === '') return;
    this.loginBusy.set(true);
    const isWanted = this.signIns.next();
    try {
      this.session.basesession = { usercode, password };
      await this.remembered.remember(usercode, password);
      await this.signIn[this.login_server()](usercode, password, isWanted);
    } catch (failure) {
      if (isWanted()) void this.message.toast(`签到异常:${failureText(failure)}`);
    } finally {
      if (isWanted()) this.loginBusy.set(false);
    }
  }

  private readonly signIn: Record<Server, SignIn> = {
    nimbo: (user, password, isWanted) => this.logToRemote(user, password, isWanted),
    localhouse: (user, password, isWanted) => this.localToHouse(user, password, isWanted),
    localferti: (user, password, isWanted) => this.localToFertilizer(user, password, isWanted),
  };

  /** The cloud keeps the user's site list under the user's code; its first item is the password. */
  private async logToRemote(...[usercode, password, isWanted]: Parameters<SignIn>): Promise<void> {
    writeServer({ ...CLOUD, kind: 'greenhouse' });
    const { notice, ERROR } = this.uis.common;
    try {
      const path = userRecordPath(usercode);
      const file = path && (await this.files.query(CLOUD, path, { timeoutMs: TIME_LIMIT_MS }));
      if (!isWanted()) return;
      if (!file?.trim()) {
        void this.message.OkCancel(notice, this.uis.login.isadd);
        return;
      }
      const houses = decipherUserRecord(file, usercode);
      if (passwordRecordOf(houses) !== password) {
        void this.message.OkCancel(ERROR, this.uis.login.pwderr);
        return;
      }
      await this.credentials.set('houses', houses);
      localStorage.setItem('user', usercode);
    } catch (failure) {
      if (!isWanted()) return;
      void this.message.toastWithSeconds(`签到失败:\n${failureText(failure)}`, 10_000);
      return;
    }
    await this.nav.navigateForward(this.login_type() === 'windows' ? 'new-desktop' : 'home-page');
  }

  private async localToHouse(...[usercode, password, isWanted]: Parameters<SignIn>): Promise<void> {
    const device = deviceOf(
      { address: DEFAULT_HOUSE_ADDRESS, usercode, name: '本地温室', type: '0' },
      true,
    );
    writeServer(device);
    let reply: SignInReply;
    try {
      reply = await this.house.login(device, password);
    } catch (failure) {
      if (!isWanted()) return;
      void this.message.toastWithSeconds(`温室签到异常:\n${failureText(failure)}`, 3000);
      return;
    }
    if (!isWanted()) return;
    if (reply.responseCode !== '00') {
      void this.message.toast(`签到错误，签到代码不正确:\n${reply.responseCode}`);
      return;
    }
    await this.openLocalDevice(device, password, reply.text);
  }

  private async localToFertilizer(
    ...[usercode, password, isWanted]: Parameters<SignIn>
  ): Promise<void> {
    const device = deviceOf(
      { address: DEFAULT_MACHINE_ADDRESS, usercode, name: '本地施肥机', type: '1' },
      true,
    );
    writeServer(device);
    const { responseCode } = await this.machine.query(device, password);
    if (!isWanted()) return;
    if (responseCode !== '00') {
      void this.message.toast(`签到失败,请检查用户密码:${responseCode}`);
      return;
    }
    await this.openLocalDevice(device, password);
  }

  /** Opens the home page, and keeps the password for it: the home page signs in to the device again and again. */
  private async openLocalDevice(device: Device, password: string, data?: string): Promise<void> {
    await this.credentials.set('pwd', password, { session: true });
    await this.nav.navigateForward('home-page', {
      queryParams: { ...deviceQueryParams(device), data },
    });
  }

  private async recall(): Promise<void> {
    const password = await this.remembered.password();
    if (this.hasTyped) return;
    this.usercode.set(this.remembered.usercode());
    this.password.set(password);
  }
}

function layoutOfWindow(): Layout {
  return innerHeight > innerWidth ? 'mobile' : 'windows';
}

function brandingOf(query: ParamMap): LoginBrandingRecord {
  const edition = LOGIN_BRANDING[DEFAULT_EDITION];
  return {
    log: query.get('log') ?? edition.log,
    name1: query.get('name1') ?? edition.name1,
    name2: query.get('name2') ?? edition.name2,
  };
}
