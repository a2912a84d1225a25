export const SECOND_TAP_MS = 500;
const FINGER_PX = 30;

let last = { time: -Infinity, x: 0, y: 0, meaning: undefined as unknown };

/**
 * True for a tap that follows another one on the same spot at once, though what stands there has another
 * meaning by now: it was meant for what stood there before. `meaning` is the button's text, or the row that
 * it works on.
 */
export function isStrayTap(event: MouseEvent, meaning: unknown): boolean {
  const { timeStamp: time, clientX: x, clientY: y } = event;
  const isSecond =
    time - last.time < SECOND_TAP_MS && Math.hypot(x - last.x, y - last.y) < FINGER_PX;
  if (isSecond && meaning !== last.meaning) return true;
  last = { time, x, y, meaning };
  return false;
}
