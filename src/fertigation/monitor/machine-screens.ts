/*
 * Loads the screens that a machine describes and shows them through DeviceScreens. load() starts a
 * polling whose read() signs in and fetches the file and the valve names; the first success goes
 * to take(), which ends the polling and draws. Failures go to fail(), which keeps the reason in
 * words while the tries go on every 15 seconds.
 */
import { Location } from '@angular/common';
import { Injectable, inject, signal } from '@angular/core';
import { DeviceScreens } from '@core/canvas/device-screens';
import { ScreenFile } from '@core/canvas/screen-file';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { GIVEN_UP, failureText, isGivenUp } from '@core/failure';
import { textsOf } from '@core/i18n/language';
import { Polling } from '@core/polling';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { pictureHome } from '@core/transport/picture-home';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { hideQuery } from '@core/ui/hidden-query';
import { PageFilesService } from '../page-files';
import { ValveNameConfigService } from '../valve-names';
import { fertilizer } from './fertilizer.texts';

const MAIN_SCREENS = 'main.json';
const RETRY_MS = 15_000;

/** The screens that a machine describes. One that is silent when it is opened is asked until it tells them. */
@Injectable()
export class MachineScreens extends DeviceScreens {
  private readonly page = inject(DevicePage);
  private readonly location = inject(Location);
  private readonly auth = inject(DeviceAuthService);
  private readonly files = inject(PageFilesService);
  private readonly valveNames = inject(ValveNameConfigService);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(fertilizer);

  /** Why there are no screens, in words */
  readonly failure = signal('');
  private json = '';
  private whenShown?: () => void;
  private readonly loading: Polling<ScreenFile> = new Polling({
    everyMs: RETRY_MS,
    ask: (asker) => this.read(asker(this.page.device())),
    take: (file) => this.take(file),
    fail: (failure) => {
      // Giving up is no failure to tell: the sign-in was not accepted, or the page has moved on.
      if (!isGivenUp(failure)) this.fail(this.uis.loadFailed + failureText(failure));
    },
  });

  /** `json` names a further list of screens. */
  load(json: string, whenShown: () => void): void {
    // Both are set before the polling starts, as read() and take() pick them up from here.
    this.json = json;
    this.whenShown = whenShown;
    this.failure.set('');
    this.clear();
    this.loading.start();
  }

  stop(): void {
    this.loading.stop();
  }

  drawingFailed(error: unknown): void {
    // Drawing comes after the polling has stopped, so no further try follows by itself. The stored
    // files are dropped, or the next load() could meet the same ones again.
    console.error(error);
    // The next try shall read them from the machine.
    this.files.clear(this.page.device());
    this.fail(this.uis.drawingError);
  }

  private async read(machine: Device): Promise<ScreenFile> {
    // Taken before the first await, so that it stands for the page as it was when the reading
    // began.
    const isCurrent = this.page.moment();
    // A missing parameter gives null, which becomes undefined. One that is there is taken out of
    // the address before the sign-in starts.
    const password = this.page.query().get('xpwd') ?? undefined;
    if (password !== undefined) hideQuery(this.location, 'xpwd');
    const isAccepted = await this.auth.signInOrLeave(machine, 'machine', isCurrent, password);
    if (!isAccepted || !isCurrent()) throw GIVEN_UP;
    const file = this.files.screens(machine, this.json || MAIN_SCREENS);
    // Started beside the file, not after it. The result is unused but awaited, so screens are not
    // drawn before the names are in, and a failure of either fails the try.
    const names = this.valveNames.inquiryAndLoadNameConfig2(machine);
    return (await Promise.all([file, names]))[0];
  }

  private take(file: ScreenFile): void {
    this.loading.stop();
    this.failure.set('');
    try {
      this.show(file, pictureHome(this.page.device()));
      this.whenShown?.();
    } catch (error) {
      // Whatever was drawn before the error is removed. An error thrown by whenShown ends up here
      // as well.
      this.clear();
      this.drawingFailed(error);
    }
  }

  /** Further tries run in the background: the user has been told. */
  private fail(why: string): void {
    // The toast appears only for the first failure; later ones just replace the text. load() and
    // take() clear it, and then the next failure is told again.
    if (!this.failure()) void this.message.toast(why);
    this.failure.set(why);
  }
}
