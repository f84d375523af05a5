/** Called with 1 for a shorter window, −1 for a longer one. */
type ZoomStep = (direction: 1 | -1) => void;

/** How far a wheel turns and by how much fingers spread or close for one step. */
const STEP = { wheel: 40, spread: 1.6, close: 0.6 };

/** Zooms with Ctrl or Cmd and the wheel (a touchpad's pinch arrives so, too), and with two fingers. `onPinch` hears
 *  when a second finger joins the first, and when the last one is up. */
export function bindZoomGestures(
  element: HTMLElement,
  zoom: ZoomStep,
  onPinch?: (isOn: boolean) => void,
): void {
  bindWheel(element, zoom);
  bindPinch(element, zoom, onPinch);
}

function bindWheel(element: HTMLElement, zoom: ZoomStep): void {
  let turned = 0;
  const onWheel = (event: WheelEvent) => {
    if (!event.ctrlKey && !event.metaKey) return;
    event.preventDefault();
    turned += event.deltaY;
    if (Math.abs(turned) < STEP.wheel) return;
    zoom(turned < 0 ? 1 : -1);
    turned = 0;
  };
  element.addEventListener('wheel', onWheel, { passive: false });
}

function bindPinch(element: HTMLElement, zoom: ZoomStep, onPinch?: (isOn: boolean) => void): void {
  const fingers = new Map<number, number>();
  let reference = 0;
  const distance = () => {
    const [a, b] = fingers.values();
    return Math.abs(a! - b!);
  };

  element.addEventListener('pointerdown', (event) => {
    if (event.pointerType !== 'touch') return;
    fingers.set(event.pointerId, event.clientX);
    if (fingers.size !== 2) return;
    reference = distance();
    onPinch?.(true);
  });
  element.addEventListener('pointermove', (event) => {
    if (!fingers.has(event.pointerId)) return;
    fingers.set(event.pointerId, event.clientX);
    if (fingers.size !== 2) return;
    const now = distance();
    const ratio = now / Math.max(1, reference);
    if (ratio <= STEP.spread && ratio >= STEP.close) return;
    zoom(ratio > 1 ? 1 : -1);
    reference = now;
  });
  // A finger may leave anywhere on the page.
  const lift = (event: PointerEvent) => {
    if (!fingers.delete(event.pointerId)) return;
    if (fingers.size === 2) reference = distance();
    if (fingers.size === 0) onPinch?.(false);
  };
  window.addEventListener('pointerup', lift);
  window.addEventListener('pointercancel', lift);
}
