import { Injectable, computed, inject, signal } from '@angular/core';
import {
  ScreenFile,
  canvasPageOf,
  frameAddressOf,
  memoryKeys,
  readScreenFile,
} from '@core/canvas/screen-file';
import { CutReply } from '@core/codec/packed-message';
import { BAD_ZLIB_HEADER } from '@core/codec/zlib-base64';
import { Device } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { pictureHome } from '@core/transport/picture-home';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { PageTrace } from './page-trace';
import { device_detail } from './house-detail.texts';

const APP_PICTURES = 'assets/10000000';

/** Large screens take their time on a slow line; a lost answer is asked for again. */
const TIMEOUT_MS = 30_000;

/** The file that describes a zone's screens; undefined where the app's own screen serves. */
export function screenFileOf(
  { type, local }: Pick<Device, 'type' | 'local'>,
  json: string,
): string | undefined {
  if (json) return `config/ui/${json}`;
  // A local controller is asked for screens of its own whatever its type says.
  const drawsItsOwn = type === '3' || (type === '0' && local);
  return drawsItsOwn ? 'config/ui/main.json' : undefined;
}

/** Device files end with four marks behind the description, and "^" stands for each line break. */
export function screenText(file: string): string {
  return file.slice(0, -4).replaceAll('^', '');
}

interface LoadedScreens {
  file: ScreenFile;
  pictureHome: string;
}

/** The screens of one zone, and how far they are drawn. */
@Injectable()
export class ZoneScreens {
  private readonly files = inject(ConfigFileQueryService);
  private readonly message = inject(AlertToastPresenter);
  private readonly trace = inject(PageTrace);
  private readonly uis = textsOf(device_detail);
  private readonly latest = new Latest();

  private readonly loaded = signal<LoadedScreens | undefined>(undefined);
  private readonly drawn = signal<ReadonlySet<number>>(new Set());
  /** What went wrong since the zone was opened, in words; empty when nothing did. */
  readonly failure = signal('');
  readonly failed = computed(() => this.failure() !== '');
  /** The device could not be asked, so that it is worth another try. */
  readonly unreachable = signal(false);

  readonly pictureHome = computed(() => this.loaded()?.pictureHome ?? '');
  readonly list = computed(() =>
    this.loaded()?.file.list.map((entry, index) => ({
      id: entry.id ?? `page${index}`,
      page: canvasPageOf(entry),
      frame: frameAddressOf(entry),
      height: `${Number(entry.height) || 0}vw`,
    })),
  );
  readonly areDrawn = computed(
    () => this.list()?.every(({ page }, index) => !page || this.drawn().has(index)) ?? false,
  );
  readonly showValues = computed(
    () => this.list()?.some(({ page }) => page && memoryKeys(page).length > 0) ?? false,
  );

  clear(): void {
    this.latest.cancel();
    this.loaded.set(undefined);
    this.drawn.set(new Set());
    this.failure.set('');
    this.unreachable.set(false);
  }

  markDrawn(index: number): void {
    if (!this.drawn().has(index)) this.drawn.update((drawn) => new Set(drawn).add(index));
  }

  drawingFailed(error: unknown): void {
    console.error('绘制界面失败:', error);
    this.fail(this.uis.drawingError);
  }

  /** `json` names a further screen of the device; the app's pictures serve devices without any. */
  async load(device: Device, json: string, appPictures: boolean): Promise<void> {
    const isCurrent = this.latest.next();
    this.unreachable.set(false);
    const path = screenFileOf(device, json);
    const source = path ?? 'assets/main.mjson';
    this.trace.log('ui-start', { source });
    try {
      const file = path && (await this.readDevice(device, path, !json));
      const screens = file
        ? { file, pictureHome: appPictures ? APP_PICTURES : pictureHome(device) }
        : { file: await readDefaultScreen(), pictureHome: APP_PICTURES };
      if (!isCurrent()) return;
      this.trace.log('ui-end', { source, ok: true });
      this.loaded.set(screens);
    } catch (failure) {
      if (!isCurrent()) return;
      this.unreachable.set(typeof failure === 'string' || failure instanceof CutReply);
      const reason = failureText(failure);
      this.trace.log('ui-end', { source, ok: false, error: reason });
      if (failure instanceof DefaultScreenError) this.fail(this.uis.defaultScreenError);
      else if (json) this.fail(this.uis.screenError.replace('%', () => json) + reason);
      else this.fail(this.uis.mainScreenError.replace('%', () => reason));
    }
  }

  /** Undefined when the device has no main screen or sends one that cannot be unpacked. */
  private async readDevice(
    device: Device,
    path: string,
    isMain: boolean,
  ): Promise<ScreenFile | undefined> {
    try {
      const text = screenText(await this.files.query(device, path, { timeoutMs: TIMEOUT_MS }));
      return isMain && text === '' ? undefined : readScreenFile(text);
    } catch (failure) {
      if (isMain && failure === BAD_ZLIB_HEADER) return undefined;
      throw failure;
    }
  }

  /** Further tries run in the background: the user has been told. */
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
