export const SECOND_TAP_MS = 500;
const FINGER_PX = 30;

const NONE = { time: -Infinity, x: 0, y: 0, meaning: undefined as unknown };
let last = NONE;

// Who has tapped elsewhere in between means each of the taps.
globalThis.addEventListener?.(
  'click',
  (event) => {
    if (event.isTrusted && !isNear(event)) last = NONE;
  },
  { capture: true },
);

/**
 * True for the second tap of a double one. `meaning` is for those that may follow at once, see `isStrayTap`.
 */
export function isSecondTap(event: MouseEvent, meaning?: unknown): boolean {
  const isSecond = isSoon(event);
  if (!isSecond) remember(event, meaning);
  return isSecond;
}

/**
 * True for a tap that follows another one on the same spot at once, though what stands there has another
 * meaning by now: it was meant for what stood there before. `meaning` is the button's text, or the row that
 * it works on.
 */
export function isStrayTap(event: MouseEvent, meaning: unknown): boolean {
  const isStray = isSoon(event) && meaning !== last.meaning;
  if (!isStray) remember(event, meaning);
  return isStray;
}

function isSoon(event: MouseEvent): boolean {
  return isNear(event) && event.timeStamp - last.time < SECOND_TAP_MS;
}

function isNear({ clientX, clientY }: MouseEvent): boolean {
  return Math.hypot(clientX - last.x, clientY - last.y) < FINGER_PX;
}

function remember({ timeStamp: time, clientX: x, clientY: y }: MouseEvent, meaning: unknown): void {
  last = { time, x, y, meaning };
}
