/** A press that goes further (px) or lasts longer (ms) steers. */
const TAP = { reach: 10, ms: 400 };

/** Hears taps without taking them from whoever has the element. */
export function hearTaps(element: HTMLElement, onTap: (x: number, y: number) => void): void {
  let pressed: PointerEvent | null = null;
  element.addEventListener(
    'pointerdown',
    (event) => {
      pressed = event;
    },
    { capture: true },
  );
  element.addEventListener(
    'pointerup',
    ({ clientX, clientY, timeStamp }) => {
      const press = pressed;
      pressed = null;
      if (!press || timeStamp - press.timeStamp > TAP.ms) return;
      if (Math.hypot(clientX - press.clientX, clientY - press.clientY) <= TAP.reach) onTap(clientX, clientY);
    },
    { capture: true },
  );
}
