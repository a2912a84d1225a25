import { Component, computed, input, output, viewChild } from '@angular/core';
import { TextSection, textsOf } from '../i18n/language';
import { FrameComponent } from '../ui/frame.component';
import { LiveValuesComponent } from '../ui/live-values.component';
import { CanvasPageComponent } from './canvas-page.component';
import { DeviceScreen, DeviceScreens } from './device-screens';
import { PageContent } from './page-drawing';
import { memoryKeys } from './screen-file';

const section = { frame: ['设备页面', 'Page of the device'] } as const satisfies TextSection;

/** One screen of a device: a drawing or a web page. */
@Component({
  selector: 'app-device-screen',
  imports: [CanvasPageComponent, FrameComponent, LiveValuesComponent],
  template: `
    @if (screen().page; as page) {
      <app-live-values [isOld]="isOld() && hasValues()">
        <app-canvas-page
          [canvasId]="screen().id"
          [page]="page"
          [width]="width()"
          [pictureHome]="screens().pictureHome()"
          [pictures]="screens().pictures"
          [content]="content()"
          (drawn)="screens().markDrawn(screen())"
          (failed)="failed.emit($event)"
          (gotoConfigedPage)="gotoConfigedPage.emit($event)"
          (actionCommand)="actionCommand.emit($event)"
        />
      </app-live-values>
    } @else if (screen().frame) {
      <app-frame [address]="screen().frame" [label]="uis.frame" [style.height]="screen().height" />
    }
  `,
})
export class DeviceScreenComponent {
  readonly screens = input.required<DeviceScreens>();
  readonly screen = input.required<DeviceScreen>();
  /** Width in pixels in which texts are laid out. */
  readonly width = input.required<number>();
  /** The values and names to draw. Nothing is drawn without them. */
  readonly content = input<PageContent>();
  /** Whether the values on the drawing are old. */
  readonly isOld = input(false);

  readonly failed = output<unknown>();
  readonly gotoConfigedPage = output<string>();
  readonly actionCommand = output<{ action: string; name: string }>();

  protected readonly uis = textsOf(section);
  /** Whether the drawing shows values of the device. Other drawings only lead to further pages. */
  protected readonly hasValues = computed(() => {
    const { page } = this.screen();
    return !!page && memoryKeys(page).length > 0;
  });
  private readonly canvas = viewChild(CanvasPageComponent);

  /** Stops drawing. A page calls this when another page covers it: Angular does not tell the components within. */
  suspend(): void {
    this.canvas()?.suspend();
  }

  resume(): void {
    this.canvas()?.resume();
  }
}
