import './draggable/draggable.css';

import { make } from '#base/elements';
import { bounds, within } from './draggable/bounds';
import { isFirstHint, keepPlace, type Place, readPlace } from './draggable/place';

export { insets } from './draggable/bounds';

interface DragOptions {
  /** The storage key of its place. */
  key: string;
  /** How high on the page the piece may go: px from the top. */
  top?: () => number;
  /** Hears where a drag has left the piece, and null when it is back at the page's own place. */
  onChange?: (rect: DOMRect | null) => void;
  onTap?: (event: PointerEvent) => void;
  /** False leaves out the mark that shows that the piece can be moved. */
  grip?: boolean;
}

interface Press {
  id: number;
  x: number;
  y: number;
  /** From the piece's corner. */
  dx: number;
  dy: number;
}

interface Tap {
  t: number;
  x: number;
  y: number;
}

/** A press that goes less far is a tap, px. */
const TAP_REACH = 6;
/** Two taps so near in time (ms) and place (px) are a double tap. */
const DOUBLE_TAP = { time: 350, reach: 30 };
const CAPTION_MS = 4000;
const OWN_TAPS = 'button, a, input, select, textarea';
const PLACING = ['left', 'top', 'right', 'bottom', 'margin-top', 'transform'];

/** Lets the player drag a piece of the page to another place, which the device remembers. A double tap puts it back. */
export function makeDraggable(el: HTMLElement, options: DragOptions): DragHandle {
  return new DragHandle(el, options);
}

export class DragHandle {
  /** It stands elsewhere than the page would put it. */
  moved = false;
  dragging = false;
  private place: Place | null;
  private press: Press | null = null;
  private lastTap: Tap | null = null;
  /** The last press has become a drag: the click that the browser makes of it does not count. */
  private wasDrag = false;

  constructor(
    readonly el: HTMLElement,
    private readonly options: DragOptions,
  ) {
    this.place = readPlace(options.key);
    el.classList.add('dp-on');
    if (options.grip !== false) {
      el.append(make('span', { className: 'dp-grip', ariaHidden: 'true', textContent: '⠿' }));
    }
    if (getComputedStyle(el).position === 'static') el.style.position = 'fixed';
    this.listen();
    this.relayout();
  }

  /** Puts a moved piece back inside the screen. Whoever lays out the page calls this whenever the window or the piece may
   *  have another size. */
  relayout(): void {
    const { place, el, options } = this;
    if (!place || el.hidden) return;
    const area = bounds(options.top);
    this.putAt(...within(area, sizeOf(el), place.fx * area.vw, place.fy * area.vh));
  }

  /** Back to where the page puts it. */
  reset(): void {
    this.place = null;
    keepPlace(this.options.key, null);
    for (const property of PLACING) this.el.style.removeProperty(property);
    this.moved = false;
    this.options.onChange?.(null);
  }

  rect(): DOMRect {
    return this.el.getBoundingClientRect();
  }

  /** Shows a few words on the piece's lower edge. */
  caption(text: string, ms = CAPTION_MS): void {
    const caption = make('div', { className: 'dp-cap', textContent: text });
    this.el.querySelector(':scope > .dp-cap')?.remove();
    this.el.append(caption);
    setTimeout(() => caption.remove(), ms);
  }

  /** Has a hint shown, the first time on this device that any piece asks for it. */
  hintOnce(text: string, show: (text: string, ms: number) => void): void {
    if (isFirstHint()) show(text, CAPTION_MS);
  }

  private listen(): void {
    const { el } = this;
    // Captured, as a button in the piece may stop its presses from bubbling up.
    el.addEventListener('pointerdown', (event) => this.down(event), { capture: true });
    el.addEventListener('pointermove', (event) => this.move(event));
    el.addEventListener('pointerup', (event) => {
      if (this.end(event) && !this.wasDrag) this.tap(event);
    });
    el.addEventListener('pointercancel', (event) => this.end(event));
    el.addEventListener('lostpointercapture', (event) => this.end(event));
    el.addEventListener(
      'click',
      (event) => {
        // A click by keyboard (detail 0) has nothing to do with the last drag.
        if (!this.wasDrag || event.detail === 0) return;
        event.stopPropagation();
        event.preventDefault();
      },
      { capture: true },
    );
    el.addEventListener('dblclick', ({ target }) => {
      if (this.moved && !this.wasDrag && !hasOwnTaps(target, el)) this.reset();
    });
    el.addEventListener('dragstart', (event) => event.preventDefault());
  }

  private down(event: PointerEvent): void {
    const { el } = this;
    if (this.dragging) return;
    this.wasDrag = false;
    this.press = null;
    if (event.button !== 0 || hasOwnTaps(event.target, el)) return;
    const { left, top } = el.getBoundingClientRect();
    const { pointerId: id, clientX: x, clientY: y } = event;
    this.press = { id, x, y, dx: x - left, dy: y - top };
  }

  private move(event: PointerEvent): void {
    const { press, el, options } = this;
    const { clientX: x, clientY: y } = event;
    if (press?.id !== event.pointerId) return;
    if (!this.dragging) {
      // A mouse that was let go of beside the piece.
      if (event.pointerType === 'mouse' && event.buttons === 0) this.press = null;
      if (!this.press || Math.hypot(x - press.x, y - press.y) < TAP_REACH) return;
      this.start(press);
    }
    event.preventDefault();
    const area = bounds(options.top);
    const [left, top] = within(area, sizeOf(el), x - press.dx, y - press.dy);
    this.place = { fx: left / area.vw, fy: top / area.vh };
    this.putAt(left, top);
  }

  private start({ id }: Press): void {
    this.dragging = true;
    this.wasDrag = true;
    this.el.classList.add('dp-drag');
    try {
      this.el.setPointerCapture(id);
    } catch {
      // The pointer is up again already.
    }
  }

  /** False for a pointer that had nothing to do with the piece. */
  private end({ pointerId }: PointerEvent): boolean {
    if (this.press?.id !== pointerId) return false;
    this.press = null;
    if (!this.dragging) return true;
    this.dragging = false;
    this.lastTap = null;
    this.el.classList.remove('dp-drag');
    keepPlace(this.options.key, this.place);
    this.options.onChange?.(this.rect());
    return true;
  }

  private tap(event: PointerEvent): void {
    const { timeStamp: t, clientX: x, clientY: y } = event;
    const last = this.lastTap;
    const isSecond =
      last && t - last.t < DOUBLE_TAP.time && Math.hypot(x - last.x, y - last.y) < DOUBLE_TAP.reach;
    this.lastTap = isSecond ? null : { t, x, y };
    if (isSecond) this.reset();
    else this.options.onTap?.(event);
  }

  private putAt(left: number, top: number): void {
    const { style } = this.el;
    style.left = `${left.toFixed(1)}px`;
    style.top = `${top.toFixed(1)}px`;
    style.right = style.bottom = 'auto';
    style.marginTop = '0';
    style.transform = 'none';
    this.moved = true;
  }
}

function sizeOf(el: HTMLElement): { width: number; height: number } {
  const rect = el.getBoundingClientRect();
  return rect.width && rect.height ? rect : { width: el.offsetWidth, height: el.offsetHeight };
}

/** A button in the piece keeps its taps. */
function hasOwnTaps(target: EventTarget | null, el: HTMLElement): boolean {
  const control = target instanceof Element ? target.closest(OWN_TAPS) : null;
  return control !== null && control !== el && el.contains(control);
}
