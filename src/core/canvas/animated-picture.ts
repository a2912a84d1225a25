import type { ParsedFrame } from 'gifuct-js';

/** How long each frame is shown, whatever the file says. */
export const FRAME_MS = 40;

/** A GIF played by hand, because a canvas draws only its first frame. */
export class AnimatedPicture {
  readonly surface = document.createElement('canvas');
  private readonly context = this.surface.getContext('2d')!;
  private readonly patches: HTMLCanvasElement[];
  private index = 0;
  private before?: ImageData;

  constructor(
    private readonly frames: readonly ParsedFrame[],
    width: number,
    height: number,
  ) {
    this.surface.width = width;
    this.surface.height = height;
    this.patches = frames.map(patchOf);
    this.draw();
  }

  get moves(): boolean {
    return this.frames.length > 1;
  }

  /** Shows the frame that is due by the clock, so that several screens which share the picture do not hurry it. */
  showFrameAt(ms: number): void {
    const wanted = Math.floor(ms / FRAME_MS) % this.frames.length;
    while (this.index !== wanted) this.advance();
  }

  private advance(): void {
    this.disposeFrame();
    this.index = (this.index + 1) % this.frames.length;
    if (this.index === 0) this.context.clearRect(0, 0, this.surface.width, this.surface.height);
    this.draw();
  }

  /**
   * Ends the current frame as the file says: the frame stays, or its area is cleared, or the picture before it
   * is restored.
   */
  private disposeFrame(): void {
    const { disposalType, dims } = this.frames[this.index]!;
    if (disposalType === 2) this.context.clearRect(dims.left, dims.top, dims.width, dims.height);
    if (disposalType === 3 && this.before) this.context.putImageData(this.before, 0, 0);
  }

  private draw(): void {
    const { disposalType, dims } = this.frames[this.index]!;
    if (disposalType === 3) {
      const { width, height } = this.surface;
      this.before = this.context.getImageData(0, 0, width, height);
    }
    this.context.drawImage(this.patches[this.index]!, dims.left, dims.top);
  }
}

function patchOf({ patch, dims }: ParsedFrame): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = dims.width;
  canvas.height = dims.height;
  const pixels = new ImageData(new Uint8ClampedArray(patch), dims.width, dims.height);
  canvas.getContext('2d')!.putImageData(pixels, 0, 0);
  return canvas;
}

export async function loadAnimatedPicture(address: string): Promise<AnimatedPicture> {
  const [{ decodeGif }, response] = await Promise.all([import('./gif-decoder'), fetch(address)]);
  if (!response.ok) throw new Error(`${response.status} ${address}`);
  const { frames, width, height } = decodeGif(await response.arrayBuffer());
  if (frames.length === 0) throw new Error(`no frames in ${address}`);
  return new AnimatedPicture(frames, width, height);
}
