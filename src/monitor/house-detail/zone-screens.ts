import { Injectable, computed, inject, signal } from '@angular/core';
import { DeviceScreens } from '@core/canvas/device-screens';
import { ScreenFile, readScreenFile } from '@core/canvas/screen-file';
import { CutReply, failureText } from '@core/failure';
import { BAD_ZLIB_HEADER } from '@core/codec/zlib-base64';
import { Device } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { pictureHome } from '@core/transport/picture-home';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { PageTrace } from './page-trace';
import { device_detail } from './house-detail.texts';

const APP_PICTURES = 'assets/10000000';

/** Returns the file that describes a zone's screens; undefined when the app's default screen is used. */
export function screenFileOf(
  { type, local }: Pick<Device, 'type' | 'local'>,
  json: string,
): string | undefined {
  if (json) return `config/ui/${json}`;
  // Sites of type 3 have screens of their own. A local controller of type 0 may have some, too, and is asked.
  const drawsItsOwn = type === '3' || (type === '0' && local);
  return drawsItsOwn ? 'config/ui/main.json' : undefined;
}

/** Screen files end with the four characters "^#$^", and a "^" within them stands for a line break. */
export function screenText(file: string): string {
  return file.slice(0, -4).replaceAll('^', '');
}

/** The screens of one zone, and how far they are drawn. */
@Injectable()
export class ZoneScreens extends DeviceScreens {
  private readonly files = inject(ConfigFileQueryService);
  private readonly message = inject(AlertToastPresenter);
  private readonly trace = inject(PageTrace);
  private readonly uis = textsOf(device_detail);
  private readonly latest = new Latest();

  /** The text of the last failure since the zone was opened; empty when there was none. */
  readonly failure = signal('');
  readonly failed = computed(() => this.failure() !== '');
  /** True when no complete answer came from the device, so that another try may succeed. */
  readonly unreachable = signal(false);

  override clear(): void {
    super.clear();
    this.latest.cancel();
    this.failure.set('');
    this.unreachable.set(false);
  }

  drawingFailed(error: unknown): void {
    console.error('绘制界面失败:', error);
    this.fail(this.uis.drawingError);
  }

  /** `json` names a further screen of the device. With `appPictures` its pictures come from the app. */
  async load(device: Device, json: string, appPictures: boolean): Promise<void> {
    const isCurrent = this.latest.next();
    this.unreachable.set(false);
    const path = screenFileOf(device, json);
    const source = path ?? 'assets/main.mjson';
    this.trace.log('ui-start', { source });
    try {
      const file = path && (await this.readDevice(device, path, !json));
      const screens = file || (await readDefaultScreen());
      if (!isCurrent()) return;
      this.trace.log('ui-end', { source, ok: true });
      this.show(screens, file && !appPictures ? pictureHome(device) : APP_PICTURES);
    } catch (failure) {
      if (!isCurrent()) return;
      this.trace.log('ui-end', { source, ok: false, error: failureText(failure) });
      this.notRead(json, failure);
    }
  }

  notRead(json: string, failure: unknown): void {
    this.unreachable.set(typeof failure === 'string' || failure instanceof CutReply);
    const reason = failureText(failure);
    if (failure instanceof DefaultScreenError) this.fail(this.uis.defaultScreenError);
    else if (json) this.fail(this.uis.screenError.replace('%', () => json) + reason);
    else this.fail(this.uis.mainScreenError.replace('%', () => reason));
  }

  /** Resolves to undefined when the device has no main screen or sends one that cannot be unpacked. */
  private async readDevice(
    device: Device,
    path: string,
    isMain: boolean,
  ): Promise<ScreenFile | undefined> {
    try {
      const text = screenText(await this.files.query(device, path));
      return isMain && text === '' ? undefined : readScreenFile(text);
    } catch (failure) {
      if (isMain && failure === BAD_ZLIB_HEADER) return undefined;
      throw failure;
    }
  }

  /** Shows a toast only for the first failure, because further tries run in the background. */
  private fail(text: string): void {
    if (!this.failed()) void this.message.toast(text);
    this.failure.set(text);
  }
}

class DefaultScreenError extends Error {}

async function readDefaultScreen(): Promise<ScreenFile> {
  try {
    return readScreenFile(await (await fetch('assets/main.mjson')).text());
  } catch (error) {
    console.error('Failed to load main.mjson:', error);
    throw new DefaultScreenError();
  }
}
