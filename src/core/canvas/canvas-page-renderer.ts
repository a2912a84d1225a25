import { delay } from '../delay';
import { Latest } from '../polling';
import { isSecondTap } from '../ui/stray-tap';
import { AnimatedPicture, FRAME_MS } from './animated-picture';
import {
  ClickZone,
  PageContent,
  Rect,
  Shape,
  allPictures,
  clickZones,
  pageShapes,
  zoneAt,
} from './page-drawing';
import { Picture, PictureCache } from './picture-cache';
import { CanvasPageDefinition, toNumber } from './screen-file';

interface CanvasPageView {
  page: CanvasPageDefinition;
  /** Width in which texts are laid out; the canvas has more pixels where the display shows more. */
  width: number;
  /** Address of the folder with the device's pictures. The app's own pictures stand in for missing ones. */
  pictureHome: string;
  content: PageContent;
}

interface Scene {
  width: number;
  height: number;
  pictureHome: string;
  shapes: Shape[];
  zones: ClickZone[];
}

/** How long a drawing waits for its pictures. Later ones are added when they come. */
const PICTURES_WITHIN_MS = 200;

/** Draws one page of a device's screens, plays its animated pictures and tells where it was tapped. */
export class CanvasPageRenderer {
  private readonly renders = new Latest();
  private readonly stopListening: () => void;
  private scene?: Scene;
  private images: ReadonlyMap<string, Picture | undefined> = new Map();
  /** What the canvas shows; an equal scene is not drawn again. */
  private drawn = '';
  private described = '';
  private suspended = false;
  private pendingPaint = 0;
  private animation?: ReturnType<typeof setInterval>;

  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly pictures: PictureCache,
    private readonly tapped: (zone: ClickZone) => void,
  ) {
    this.stopListening = pictures.onArrival(() => this.repaintSoon());
    canvas.addEventListener('click', this.onClick);
  }

  /**
   * Draws a view. Resolves to true once the view is on screen, or to false when a newer one or a pause overtook
   * it.
   */
  async update(view: CanvasPageView): Promise<boolean> {
    const isCurrent = this.renders.next();
    this.suspended = false;
    const loading = allPictures(view.page).map((name) =>
      this.pictures.load(pictureAddresses(view.pictureHome, name)),
    );
    await Promise.race([Promise.all(loading), delay(PICTURES_WITHIN_MS)]);
    if (!isCurrent()) return false;
    this.scene = sceneOf(view);
    this.paint();
    return true;
  }

  /** Stops drawing until the next update. */
  suspend(): void {
    this.suspended = true;
    this.renders.cancel();
    cancelAnimationFrame(this.pendingPaint);
    this.pendingPaint = 0;
    clearInterval(this.animation);
  }

  dispose(): void {
    this.suspend();
    this.stopListening();
    this.canvas.removeEventListener('click', this.onClick);
  }

  private repaintSoon(): void {
    if (this.suspended || !this.scene || this.pendingPaint) return;
    this.pendingPaint = requestAnimationFrame(() => {
      this.pendingPaint = 0;
      this.drawn = '';
      this.paint();
    });
  }

  private paint(): void {
    const { scene, canvas } = this;
    if (!scene) return;
    const pixels = Math.round(Math.max(scene.width, canvas.clientWidth * devicePixelRatio));
    const key = JSON.stringify([pixels, scene]);
    if (key !== this.drawn) {
      this.drawn = key;
      // Setting a size clears the canvas, but nothing shows before this function has ended.
      canvas.width = pixels;
      canvas.height = Math.round((pixels * scene.height) / scene.width);
      this.images = new Map(
        scene.shapes.flatMap((shape) =>
          shape.kind === 'picture'
            ? [[shape.name, this.pictures.get(pictureAddresses(scene.pictureHome, shape.name))]]
            : [],
        ),
      );
      this.draw(scene);
      this.describe(scene);
    }
    this.animate(scene);
  }

  private draw(scene: Scene, within?: readonly Rect[]): void {
    const context = this.canvas.getContext('2d')!;
    context.save();
    const scale = this.canvas.width / scene.width;
    context.scale(scale, scale);
    if (within) {
      context.beginPath();
      for (const { x, y, width, height } of within) context.rect(x, y, width, height);
      context.clip();
      context.clearRect(0, 0, scene.width, scene.height);
    }
    for (const shape of scene.shapes) this.drawShape(context, shape);
    context.restore();
  }

  private drawShape(context: CanvasRenderingContext2D, shape: Shape): void {
    // The canvas ignores a text that is no colour: the one before stays in force.
    if ('color' in shape && shape.color !== undefined) context.fillStyle = shape.color;
    if (shape.kind === 'fill') {
      context.fillRect(shape.x, shape.y, shape.width, shape.height);
    } else if (shape.kind === 'text') {
      context.font = shape.font;
      context.fillText(shape.text, shape.x, shape.y);
    } else {
      const picture = this.images.get(shape.name);
      const image = picture instanceof AnimatedPicture ? picture.surface : picture;
      if (image) context.drawImage(image, shape.x, shape.y, shape.width, shape.height);
    }
  }

  private animate(scene: Scene): void {
    clearInterval(this.animation);
    const moving = scene.shapes.flatMap((shape) => {
      if (shape.kind !== 'picture') return [];
      const picture = this.images.get(shape.name);
      return picture instanceof AnimatedPicture && picture.moves ? [{ shape, picture }] : [];
    });
    if (moving.length === 0) return;
    const places = moving.map(({ shape }) => shape);
    this.animation = setInterval(() => {
      for (const { picture } of moving) picture.showFrameAt(performance.now());
      // The whole scene is drawn again within these places, so that what covers a picture still does.
      this.draw(scene, places);
    }, FRAME_MS);
  }

  /** Repeats the drawn texts and tap zones as elements within the canvas, for screen readers and keyboards. */
  private describe(scene: Scene): void {
    const texts = scene.shapes.flatMap((shape) => (shape.kind === 'text' ? [shape.text] : []));
    const zones = JSON.stringify(scene.zones);
    if (zones !== this.described) {
      this.described = zones;
      const buttons = scene.zones.map((zone) => {
        const button = document.createElement('button');
        button.textContent = zone.name || zone.ui;
        button.addEventListener('click', (event) => this.tap(event, zone));
        return button;
      });
      this.canvas.replaceChildren(document.createElement('p'), ...buttons);
    }
    if (this.canvas.firstElementChild) this.canvas.firstElementChild.textContent = texts.join(' ');
  }

  private readonly onClick = (event: MouseEvent): void => {
    // Clicks on the zones' buttons bubble up to here.
    if (event.target !== this.canvas || !this.scene) return;
    event.preventDefault();
    // The two scales may differ: a very flat page is stretched to the least height of a canvas.
    const x = (event.offsetX * this.scene.width) / this.canvas.clientWidth;
    const y = (event.offsetY * this.scene.height) / this.canvas.clientHeight;
    const zone = zoneAt(this.scene.zones, x, y);
    if (zone) this.tap(event, zone);
  };

  /** Many zones send a command: a double tap shall not send it twice. */
  private tap(event: MouseEvent, zone: ClickZone): void {
    if (!isSecondTap(event)) this.tapped(zone);
  }
}

function sceneOf({ page, width, pictureHome, content }: CanvasPageView): Scene {
  const scale = width / toNumber(page.base.width);
  return {
    width,
    height: toNumber(page.base.height) * scale,
    pictureHome,
    shapes: pageShapes(page, scale, content),
    zones: clickZones(page, scale, content.values),
  };
}

/** Returns where a picture may be found: in the device's folder, or else among the app's own pictures. */
function pictureAddresses(home: string, name: string): string[] {
  const addresses = [home, 'assets/10000000', 'assets'].map((folder) => `${folder}/${name}`);
  return [...new Set(addresses)];
}
