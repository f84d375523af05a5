/** Farther than this a finger has slid, px. */
const TAP_REACH = 12;

/** A browser clicks for the first finger only. So that a button can be tapped while the other thumb steers, the click
 *  for every further finger is made here. */
export function clickForSecondFingers(page: Document, buttons: string): void {
  const pressed = new Map<number, { button: HTMLElement; x: number; y: number }>();

  page.addEventListener(
    'pointerdown',
    ({ pointerType, isPrimary, pointerId, target, clientX: x, clientY: y }) => {
      if (pointerType !== 'touch') return;
      if (isPrimary) pressed.clear();
      const button = target instanceof Element ? target.closest<HTMLElement>(buttons) : null;
      if (button && !isPrimary) pressed.set(pointerId, { button, x, y });
    },
    { capture: true },
  );
  page.addEventListener('pointerup', ({ pointerId, clientX, clientY }) => {
    const press = pressed.get(pointerId);
    pressed.delete(pointerId);
    if (press && Math.hypot(clientX - press.x, clientY - press.y) < TAP_REACH) press.button.click();
  });
  page.addEventListener('pointercancel', ({ pointerId }) => pressed.delete(pointerId));
}
