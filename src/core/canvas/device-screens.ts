import { computed, signal } from '@angular/core';
import { PictureCache } from './picture-cache';
import {
  CanvasPageDefinition,
  ScreenFile,
  canvasPageOf,
  frameAddressOf,
  memoryKeys,
} from './screen-file';

export interface DeviceScreen {
  /** The kind of screen, in the device's own terms. */
  type: string;
  id: string;
  /** The drawing, for a screen that is drawn. */
  page: CanvasPageDefinition | undefined;
  /** Address of the web page, for a screen that is one; otherwise empty. */
  frame: string;
  height: string;
}

/** The screens that a device describes, and how far they are drawn. */
export class DeviceScreens {
  private readonly loaded = signal<{ file: ScreenFile; pictureHome: string } | undefined>(
    undefined,
  );
  private readonly drawn = signal<ReadonlySet<DeviceScreen>>(new Set());

  readonly pictures = new PictureCache();
  readonly pictureHome = computed(() => this.loaded()?.pictureHome ?? '');
  readonly title = computed(() => this.loaded()?.file.titlename ?? '');
  readonly list = computed(() =>
    this.loaded()?.file.list.map((entry, index): DeviceScreen => ({
      type: String(entry.type),
      id: entry.id ?? `page${index}`,
      page: canvasPageOf(entry),
      frame: frameAddressOf(entry),
      height: `${Number(entry.height) || 0}vw`,
    })),
  );
  readonly areDrawn = computed(
    () => this.list()?.every((screen) => !screen.page || this.drawn().has(screen)) ?? false,
  );
  /** Memory keys of all values that the screens show, each once. */
  readonly variables = computed(() => [
    ...new Set(this.list()?.flatMap(({ page }) => (page ? memoryKeys(page) : []))),
  ]);

  show(file: ScreenFile, pictureHome: string): void {
    this.loaded.set({ file, pictureHome });
    this.drawn.set(new Set());
  }

  clear(): void {
    this.loaded.set(undefined);
    this.drawn.set(new Set());
  }

  markDrawn(screen: DeviceScreen): void {
    if (!this.drawn().has(screen)) this.drawn.update((drawn) => new Set(drawn).add(screen));
  }
}
