import { clickForSecondFingers } from './secondtaps';

const FIELDS = 'input, select, textarea, [contenteditable]:not([contenteditable="false"])';
const BUTTONS = 'button, a[href], summary, label, [role="button"]';
/** Two taps within this time zoom the page, ms. */
const DOUBLE_TAP = 300;

const guarded = new WeakSet<Document>();

/** Keeps a page from being zoomed by a pinch or a double tap. Typing, scrolling and quick taps on buttons work on. */
export function installTouchGuard(page: Document | undefined = globalThis.document): void {
  if (!page || guarded.has(page)) return;
  guarded.add(page);
  const listen = <Kind extends Event>(kind: string, hear: (event: Kind) => void) => {
    page.addEventListener(kind, hear as EventListener, { capture: true, passive: false });
  };

  // What iPhones send for a pinch.
  for (const kind of ['gesturestart', 'gesturechange', 'gestureend']) listen(kind, prevent);
  for (const kind of ['touchstart', 'touchmove']) {
    listen<TouchEvent>(kind, (event) => {
      if (event.touches.length > 1 && !isWithin(event, FIELDS)) prevent(event);
    });
  }
  let last = Number.NEGATIVE_INFINITY;
  listen<TouchEvent>('touchend', (event) => {
    const since = event.timeStamp - last;
    last = event.timeStamp;
    if (since > 0 && since < DOUBLE_TAP && !isWithin(event, `${FIELDS}, ${BUTTONS}`)) prevent(event);
  });
  clickForSecondFingers(page, BUTTONS);
}

function isWithin({ target }: Event, selector: string): boolean {
  return target instanceof Element && target.closest(selector) !== null;
}

/** A touch that scrolls already can't be stopped any more. */
function prevent(event: Event): void {
  if (event.cancelable) event.preventDefault();
}
