import { clamp } from '#base/numbers';
import { THUMB_WIDTH } from './slidermap';

/** A finger that went no farther has tapped, px. */
const TAP_REACH = 5;

/** What lies over a slider takes its taps; a drag that begins there still moves the slider. */
export function passDrags(over: HTMLElement, slider: HTMLInputElement): void {
  let downAt: number | null = null;
  let isDragged = false;

  over.addEventListener('pointerdown', (event) => {
    if (!event.isPrimary || event.button !== 0) return;
    downAt = event.clientX;
    isDragged = false;
    slider.dispatchEvent(new PointerEvent('pointerdown'));
  });
  // On the window: a fast mouse has left a narrow element before its way counts as a drag.
  window.addEventListener('pointermove', ({ isPrimary, clientX, pointerId }) => {
    if (!isPrimary || downAt === null) return;
    if (!isDragged) {
      if (Math.abs(clientX - downAt) <= TAP_REACH) return;
      isDragged = true;
      over.setPointerCapture(pointerId);
    }
    const { left, width } = slider.getBoundingClientRect();
    const share = (clientX - left - THUMB_WIDTH / 2) / Math.max(1, width - THUMB_WIDTH);
    slider.value = String(clamp(share, 0, 1) * Number(slider.max));
    slider.dispatchEvent(new Event('input', { bubbles: true }));
  });
  const letGo = () => {
    if (downAt === null) return;
    downAt = null;
    if (isDragged) slider.dispatchEvent(new Event('change', { bubbles: true }));
  };
  window.addEventListener('pointerup', letGo);
  window.addEventListener('pointercancel', letGo);
  // The click that follows a drag is no tap.
  over.addEventListener(
    'click',
    (event) => {
      if (isDragged) event.stopPropagation();
      isDragged = false;
    },
    { capture: true },
  );
}
