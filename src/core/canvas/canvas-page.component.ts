import {
  Component,
  DestroyRef,
  ElementRef,
  afterRenderEffect,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { CanvasPageRenderer } from './canvas-page-renderer';
import { ClickZone, PageContent } from './page-drawing';
import { PictureCache } from './picture-cache';
import { CanvasPageDefinition } from './screen-file';

/** One drawn page of a device's screens, as wide as its place. */
@Component({
  selector: 'app-canvas-page',
  template: ` <div [id]="canvasId() + '_div'"><canvas #canvas [id]="canvasId()"></canvas></div> `,
  styles: `
    :host {
      display: block;
    }
    canvas {
      display: block;
      width: 100%;
      min-height: 50px;
    }
    canvas:focus-within {
      outline: 2px solid var(--app-accent);
    }
  `,
})
export class CanvasPageComponent {
  readonly canvasId = input.required<string>();
  readonly page = input.required<CanvasPageDefinition>();
  /** Width in pixels in which texts are laid out. */
  readonly width = input.required<number>();
  /** Address of the folder with the device's pictures. */
  readonly pictureHome = input.required<string>();
  /** Shared by all the screens of a page. */
  readonly pictures = input.required<PictureCache>();
  /** The values and names to draw. Nothing is drawn without them. */
  readonly content = input<PageContent>();

  /** Emits once the content is on screen. */
  readonly drawn = output();
  /** Emits the error when the page's definition cannot be drawn. */
  readonly failed = output<unknown>();
  /** Emits when a tap asks for another page of the device. */
  readonly gotoConfigedPage = output<string>();
  /** Emits when a tap asks for a command. */
  readonly actionCommand = output<{ action: string; name: string }>();

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  private renderer?: CanvasPageRenderer;

  constructor() {
    afterRenderEffect({ read: () => this.resume() });
    inject(DestroyRef).onDestroy(() => this.renderer?.dispose());
  }

  /** Stops drawing. A page calls this when another page covers it: Angular does not tell the components within. */
  suspend(): void {
    this.renderer?.suspend();
  }

  resume(): void {
    const canvas = this.canvas().nativeElement;
    this.renderer ??= new CanvasPageRenderer(canvas, this.pictures(), (zone) => this.tap(zone));
    const content = this.content();
    const view = { page: this.page(), width: this.width(), pictureHome: this.pictureHome() };
    if (content) void this.draw(this.renderer.update({ ...view, content }));
  }

  private async draw(update: Promise<boolean>): Promise<void> {
    try {
      if (await update) this.drawn.emit();
    } catch (failure) {
      this.failed.emit(failure);
    }
  }

  private tap(zone: ClickZone): void {
    if (zone.acttype === '1') this.gotoConfigedPage.emit(zone.ui);
    else this.actionCommand.emit({ action: zone.action, name: zone.name });
  }
}
