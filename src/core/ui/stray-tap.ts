export const SECOND_TAP_MS = 500;
const FINGER_PX = 30;
/** Elements in which a tap ticks a box or opens a list of choices. */
const BOX = 'label, app-choice';

interface Place {
  readonly time: number;
  readonly x: number;
  readonly y: number;
}

const NONE: Place = { time: -Infinity, x: 0, y: 0 };
let last: Place & { readonly meaning?: unknown } = NONE;

/**
 * The last click of a finger or mouse, and where the boxes of the same layer (the pages or a dialog) stood
 * then.
 */
let click = NONE;
let boxes = new WeakMap<Element, DOMRect>();

globalThis.addEventListener?.(
  'click',
  (event) => {
    if (!event.isTrusted || isByKey(event)) return;
    // After a tap elsewhere, the next tap on the first spot is no double tap.
    if (!isNear(event, last)) last = NONE;
    if (hitsMovedBox(event)) {
      event.preventDefault();
      event.stopPropagation();
      return;
    }
    click = placeOf(event);
    const layer = targetOf(event).closest('ion-app > *') ?? document;
    boxes = new WeakMap(
      Array.from(layer.querySelectorAll(BOX), (box) => [box, box.getBoundingClientRect()]),
    );
  },
  { capture: true },
);

/**
 * True for a quick second tap on a box that the first tap has brought beneath the finger. A tap on a box that
 * stood there before is meant, however quick it is.
 */
function hitsMovedBox(event: MouseEvent): boolean {
  const box = targetOf(event).closest(BOX);
  if (!box || !isSoon(event, click)) return false;
  const { clientX: x, clientY: y } = event;
  const before = boxes.get(box);
  return !before || x < before.left || x > before.right || y < before.top || y > before.bottom;
}

/** True for the second tap of a double tap. */
export function isSecondTap(event: MouseEvent): boolean {
  const isSecond = isSoon(event, last);
  if (!isSecond) last = placeOf(event);
  return isSecond;
}

/**
 * True for a tap that quickly follows another one on the same spot, when something else has appeared there: the
 * tap was meant for what stood there before. `meaning` tells the targets apart. It is the button's text, or the
 * row that the button works on.
 */
export function isStrayTap(event: MouseEvent, meaning: unknown): boolean {
  if (isByKey(event)) return false;
  const isStray = isSoon(event, last) && meaning !== last.meaning;
  if (!isStray) last = { ...placeOf(event), meaning };
  return isStray;
}

/**
 * Guards a button that both starts and stops something. When a run ends by itself, or is started or stopped by
 * somebody else, the button changes its meaning: a tap right after that was meant for the earlier one.
 */
export class TurningButton {
  private turnedAt = -Infinity;

  turn(): void {
    this.turnedAt = performance.now();
  }

  hasJustTurned(): boolean {
    return performance.now() - this.turnedAt < SECOND_TAP_MS;
  }
}

/** Clicks by keyboard have no place on the screen. */
const isByKey = ({ detail }: MouseEvent) => detail === 0;

const targetOf = ({ target }: MouseEvent) => target as Element;

function isSoon(event: MouseEvent, before: Place): boolean {
  return isNear(event, before) && event.timeStamp - before.time < SECOND_TAP_MS;
}

function isNear({ clientX, clientY }: MouseEvent, { x, y }: Place): boolean {
  return Math.hypot(clientX - x, clientY - y) < FINGER_PX;
}

function placeOf({ timeStamp: time, clientX: x, clientY: y }: MouseEvent): Place {
  return { time, x, y };
}
