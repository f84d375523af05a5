import { SEATS, type SeatId } from './table';

/** Where a finger or the mouse is, page px. */
export interface Pointer {
  x: number;
  y: number;
}

export interface Drag extends Pointer {
  /** When the finger went down by the event's own clock, ms: while drawing is slow, events arrive late. */
  time: number;
  /** The way it has gone, px. */
  moved: number;
}

export interface Pinch {
  /** Between the fingers at its start, px. */
  d: number;
  /** The zoom value at its start. */
  dist0: number;
}

/** What gestures on a canvas act on. Whoever clears the first three ends the gesture. */
interface GestureTarget {
  readonly canvas: HTMLCanvasElement;
  readonly ptrs: Map<number, Pointer>;
  drag: Drag | null;
  pinch: Pinch | null;
  readonly enabled: boolean;
  zoomVal(): number;
  setZoom(value: number): void;
  rotate(dyaw: number, dpitch: number): void;
  pinchDist(): number;
  tap(x: number, y: number, time: number): void;
}

/** Radians for a drag across the canvas's shorter side, which counts as this long at least (px). */
const TURN = { across: 2.6, leastSide: 320 };
/** A longer way (px) or time (ms) is no tap. */
const TAP = { way: 8, time: 400 };
const WHEEL = 0.0012;

export function bindGestures(target: GestureTarget): void {
  const { canvas, ptrs } = target;
  // Else the browser takes fingers over for scrolling.
  canvas.style.touchAction = 'none';

  function startPinch(): void {
    target.pinch = ptrs.size < 2 ? null : { d: target.pinchDist(), dist0: target.zoomVal() };
  }

  function lose({ pointerId }: PointerEvent): void {
    if (!ptrs.delete(pointerId)) return;
    target.drag = null;
    target.pinch = null;
  }

  canvas.addEventListener('pointerdown', (event) => {
    if (!target.enabled) return;
    // The first finger down: whatever is still recorded was lifted unseen.
    if (event.isPrimary) ptrs.clear();
    ptrs.set(event.pointerId, { x: event.clientX, y: event.clientY });
    const { clientX: x, clientY: y } = event;
    target.drag = ptrs.size === 1 ? { x, y, time: event.timeStamp, moved: 0 } : null;
    startPinch();
    try {
      canvas.setPointerCapture(event.pointerId);
    } catch {
      // The pointer is up again already.
    }
  });

  canvas.addEventListener('pointermove', (event) => {
    const pointer = ptrs.get(event.pointerId);
    if (!pointer) return;
    if (event.buttons === 0) {
      lose(event);
      return;
    }
    const dx = event.clientX - pointer.x;
    const dy = event.clientY - pointer.y;
    pointer.x = event.clientX;
    pointer.y = event.clientY;
    const { pinch, drag } = target;
    if (pinch && ptrs.size >= 2) {
      target.setZoom((pinch.dist0 * pinch.d) / target.pinchDist());
    } else if (drag) {
      drag.moved += Math.abs(dx) + Math.abs(dy);
      const side = Math.min(canvas.clientWidth, canvas.clientHeight);
      const turn = -TURN.across / Math.max(TURN.leastSide, side);
      target.rotate(turn * dx, turn * dy);
    }
  });

  canvas.addEventListener('pointerup', (event) => {
    if (!ptrs.delete(event.pointerId)) return;
    const { drag } = target;
    target.drag = null;
    startPinch();
    const isTap = drag && drag.moved < TAP.way && event.timeStamp - drag.time < TAP.time;
    if (isTap && event.button === 0) target.tap(event.clientX, event.clientY, event.timeStamp);
  });

  canvas.addEventListener('pointercancel', lose);
  canvas.addEventListener('lostpointercapture', lose);

  canvas.addEventListener(
    'wheel',
    (event) => {
      if (!target.enabled) return;
      event.preventDefault();
      target.setZoom(target.zoomVal() * Math.exp(WHEEL * event.deltaY));
    },
    { passive: false },
  );
}

/** The keys 1 to 5, anywhere on the page but in a field or a dialog. */
export function bindSeatKeys(page: Document, choose: (seat: SeatId) => void, signal: AbortSignal): void {
  const onKey = (event: KeyboardEvent) => {
    const seat = /^[1-5]$/.test(event.key) && SEATS[Number(event.key) - 1];
    if (!seat || event.ctrlKey || event.metaKey || event.altKey) return;
    if ((event.target as Partial<Element> | null)?.closest?.('input, select, textarea, dialog')) return;
    choose(seat.id);
  };
  page.addEventListener('keydown', onKey, { signal });
}
