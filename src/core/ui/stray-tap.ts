export const SECOND_TAP_MS = 500;
const FINGER_PX = 30;
/** Whatever a tap ticks, or opens to choose from. */
const BOX = 'label, app-choice';

interface Place {
  readonly time: number;
  readonly x: number;
  readonly y: number;
}

const NONE: Place = { time: -Infinity, x: 0, y: 0 };
let last: Place & { readonly meaning?: unknown } = NONE;

/** The last click of a finger or mouse, and where the boxes of the same layer stood then. */
let click = NONE;
let boxes = new WeakMap<Element, DOMRect>();

globalThis.addEventListener?.(
  'click',
  (event) => {
    if (!event.isTrusted || isByKey(event)) return;
    // Who has tapped elsewhere in between means each of the taps.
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
 * The second half of a double tap would hit the box that the first half has brought beneath the finger. One
 * that stood there before is meant, however quick the tap.
 */
function hitsMovedBox(event: MouseEvent): boolean {
  const box = targetOf(event).closest(BOX);
  if (!box || !isSoon(event, click)) return false;
  const { clientX: x, clientY: y } = event;
  const before = boxes.get(box);
  return !before || x < before.left || x > before.right || y < before.top || y > before.bottom;
}

/** True for the second tap of a double one. */
export function isSecondTap(event: MouseEvent): boolean {
  const isSecond = isSoon(event, last);
  if (!isSecond) last = placeOf(event);
  return isSecond;
}

/**
 * True for a tap that follows another one on the same spot at once, though what stands there has another
 * meaning by now: it was meant for what stood there before. `meaning` is the button's text, or the row that
 * it works on.
 */
export function isStrayTap(event: MouseEvent, meaning: unknown): boolean {
  if (isByKey(event)) return false;
  const isStray = isSoon(event, last) && meaning !== last.meaning;
  if (!isStray) last = { ...placeOf(event), meaning };
  return isStray;
}

/**
 * For a button that starts and stops. Somebody else may do either, or a run may end by itself: a tap right
 * after that was meant for what the button did before.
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

/** Keys have no place on the screen. */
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
