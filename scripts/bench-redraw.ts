/** Runs in the browser: how long the renderer takes for a screen of 200 elements with new values. */
import { CanvasPageRenderer } from '../src/core/canvas/canvas-page-renderer';
import { PictureCache } from '../src/core/canvas/picture-cache';
import type { CanvasElement, MemoryValues } from '../src/core/canvas/screen-file';

/**
 * 20 columns of 60 pixels fill the width of 1200, and 200 elements make ten rows, which fill the
 * height of 600.
 */
const COLUMNS = 20;

/** Every kind of element in equal parts. */
function elementAt(index: number): CanvasElement {
  // Element 23, for example, stands at x 180 and y 60. The index is also its address, so each
  // element reads a value of its own.
  const place = {
    x: (index % COLUMNS) * 60,
    y: Math.floor(index / COLUMNS) * 60,
    width: 56,
    height: 56,
    zone: 1,
    address: index,
    offset: -1,
  };
  const text = {
    text: '温度',
    fontSize: 16,
    fontColor: '#ffffff',
    fontName: 'Arial',
    textAlign: 1,
  };
  // Picked by the index modulo five, so 200 elements give 40 of each kind.
  const kinds: CanvasElement[] = [
    { type: 0, color: '#224466' },
    { type: 2, ...text },
    { type: 3, ...text, scale: 10, decimal: 1 },
    {
      type: 4,
      items: [
        { value: 0, pic: 'off.png' },
        { value: 1, pic: 'on.png' },
      ],
    },
    { type: 5, scale: 1, direction: 0, color: '#00ff00', basecolor: '#333333' },
  ];
  return { ...place, ...kinds[index % kinds.length] };
}

async function timeRedraws(count: number): Promise<number[]> {
  const canvas = document.body.appendChild(document.createElement('canvas'));
  canvas.style.width = '1200px';
  const context = canvas.getContext('2d')!;
  const renderer = new CanvasPageRenderer(canvas, new PictureCache(), () => undefined);
  const page = {
    base: { width: 1200, height: 600 },
    element: Array.from({ length: 200 }, (_, index) => elementAt(index)),
  };
  const durations: number[] = [];
  for (let round = 0; round < count; round++) {
    // Adding the round flips each value between 0 and 1 from one round to the next, so no element
    // can be skipped as unchanged. The keys join the zone, 1, and the address.
    const values: MemoryValues = new Map(
      page.element.map((element, index) => [`1.${element.address}`, (round + index) % 2]),
    );
    // Starts after the values are built, so that their cost is not counted.
    const start = performance.now();
    const view = { page, width: 1200, pictureHome: '/pics/10000001' };
    await renderer.update({ ...view, content: { values, names: {} } });
    // Reading a pixel waits for the drawing itself.
    context.getImageData(0, 0, 1, 1);
    durations.push(performance.now() - start);
  }
  renderer.dispose();
  return durations;
}

// Makes the function reachable by name for whoever drives the browser.
Object.assign(globalThis, { timeRedraws });
