import type { Pointer } from '../seats/gestures';
import { isDoubleTap, type Tap } from '../taps';

/** A single pointer that may become a tap. */
export interface Press extends Pointer {
  /** When the finger went down by the event's own clock, ms: while drawing is slow, events arrive late. */
  t: number;
  /** The way it has gone, px. */
  moved: number;
}

export interface MapPinch {
  /** Between the fingers at its start, px. */
  d: number;
  /** The zoom at its start. */
  mpp: number;
}

/** Two fingers that may become a two-finger tap: when the second came down, how far apart, and the middle. */
export interface TwoTap extends Pointer {
  t: number;
  d: number;
}

export interface MapTap extends Tap {
  boat: string | null;
}

/** What the gestures act on. Whoever clears `ptrs`, `down` and `pinch` ends the gesture. Points are page px. */
interface MapGestureTarget {
  readonly canvas: HTMLCanvasElement;
  readonly on: boolean;
  readonly mpp: number;
  readonly ptrs: Map<number, Pointer>;
  down: Press | null;
  pinch: MapPinch | null;
  twoTap: TwoTap | null;
  lastTap: MapTap | null;
  readonly onDoubleBoat: ((id: string) => void) | null;
  pinchDist(): number;
  /** Moves the ground along with a finger. From then on it stays where the viewer has put it. */
  drag(dx: number, dy: number): void;
  /** The ground moves along with two fingers, unless it follows a boat. */
  carry(dx: number, dy: number): void;
  zoomAt(x: number, y: number, mpp: number): void;
  dblZoom(x: number, y: number, direction: number): void;
  tap(x: number, y: number): void;
  boatUnder(x: number, y: number): string | null;
  /** Whether a clip's camera is drawn there, over the boats. */
  isVideoUnder(x: number, y: number): boolean;
}

/** A longer way (px) or time (ms) is no tap. */
const TAP = { way: 8, time: 500 };
/** Of two fingers: the time until both are up, and how much their distance may change. */
const TWO_TAP = { time: 350, spread: 12 };
const LEAST_PINCH = 10;
const WHEEL = 0.0015;

export function bindMapGestures(map: MapGestureTarget): void {
  const { canvas, ptrs } = map;
  // Else the browser takes fingers over for scrolling.
  canvas.style.touchAction = 'none';

  function press({ clientX: x, clientY: y, timeStamp: t }: PointerEvent): void {
    map.down = null;
    map.twoTap = null;
    map.pinch = null;
    if (ptrs.size === 1) {
      map.down = { x, y, t, moved: 0 };
      return;
    }
    const d = map.pinchDist();
    map.pinch = { d, mpp: map.mpp };
    if (ptrs.size === 2) map.twoTap = { t, d, ...middle(ptrs) };
  }

  /** The finger that is left of a pinch may go on to drag, but is no tap, and its own lifting moves nothing. */
  function goOn(): void {
    const [left] = ptrs.values();
    map.pinch = ptrs.size < 2 ? null : { d: map.pinchDist(), mpp: map.mpp };
    map.down = left && ptrs.size === 1 ? { ...left, t: Number.NEGATIVE_INFINITY, moved: 0 } : null;
  }

  function lose({ pointerId }: PointerEvent): void {
    if (!ptrs.delete(pointerId)) return;
    map.twoTap = null;
    goOn();
  }

  canvas.addEventListener('pointerdown', (event) => {
    if (!map.on) return;
    // The first finger down: whatever is still recorded was lifted unseen.
    if (event.isPrimary) ptrs.clear();
    ptrs.set(event.pointerId, { x: event.clientX, y: event.clientY });
    press(event);
    try {
      canvas.setPointerCapture(event.pointerId);
    } catch {
      // The pointer is up again already.
    }
  });

  canvas.addEventListener('pointermove', (event) => {
    const pointer = ptrs.get(event.pointerId);
    if (!pointer || !map.on) return;
    if (event.buttons === 0) {
      lose(event);
      return;
    }
    const before = middle(ptrs);
    const dx = event.clientX - pointer.x;
    const dy = event.clientY - pointer.y;
    pointer.x = event.clientX;
    pointer.y = event.clientY;
    if (map.pinch && ptrs.size > 1) pinchOn(map, map.pinch, before);
    else dragOn(map, dx, dy);
  });

  canvas.addEventListener('pointerup', (event) => {
    if (!ptrs.delete(event.pointerId)) return;
    const { down, twoTap } = map;
    goOn();
    if (twoTap) {
      if (ptrs.size) return;
      map.twoTap = null;
      map.lastTap = null;
      if (event.timeStamp - twoTap.t < TWO_TAP.time) map.dblZoom(twoTap.x, twoTap.y, -1);
    } else if (down && down.moved < TAP.way && event.timeStamp - down.t < TAP.time && event.button === 0) {
      tapOnce(map, event);
    }
  });

  canvas.addEventListener('pointercancel', lose);
  canvas.addEventListener('lostpointercapture', lose);

  canvas.addEventListener(
    'wheel',
    (event) => {
      if (!map.on) return;
      event.preventDefault();
      map.zoomAt(event.clientX, event.clientY, map.mpp * Math.exp(WHEEL * event.deltaY));
    },
    { passive: false },
  );
}

/** Between the first two pointers, px. */
export function spread(ptrs: ReadonlyMap<number, Pointer>): number {
  const [a, b] = ptrs.values();
  return a && b ? Math.hypot(a.x - b.x, a.y - b.y) : 0;
}

/** Of the first two pointers, or the only one. */
function middle(ptrs: ReadonlyMap<number, Pointer>): Pointer {
  const [a, b = a] = ptrs.values();
  return { x: (a!.x + b!.x) / 2, y: (a!.y + b!.y) / 2 };
}

function pinchOn(map: MapGestureTarget, pinch: MapPinch, before: Pointer): void {
  const d = map.pinchDist();
  if (map.twoTap && Math.abs(d - map.twoTap.d) > TWO_TAP.spread) map.twoTap = null;
  const { x, y } = middle(map.ptrs);
  map.carry(x - before.x, y - before.y);
  map.zoomAt(x, y, (pinch.mpp * pinch.d) / Math.max(LEAST_PINCH, d));
}

function dragOn(map: MapGestureTarget, dx: number, dy: number): void {
  const { down } = map;
  if (down) {
    down.moved += Math.abs(dx) + Math.abs(dy);
    if (down.moved < TAP.way) return;
  }
  map.twoTap = null;
  if (dx || dy) map.drag(dx, dy);
}

function tapOnce(
  map: MapGestureTarget,
  { clientX: x, clientY: y, timeStamp: t, shiftKey }: PointerEvent,
): void {
  const isVideo = map.isVideoUnder(x, y);
  const boat = isVideo ? null : map.boatUnder(x, y);
  const first = map.lastTap;
  const tap = { t, x, y, boat };
  if (!isDoubleTap(first, tap)) {
    map.lastTap = tap;
    map.tap(x, y);
    return;
  }
  map.lastTap = null;
  // The first tap has set the map moving: its boat is no longer where it was tapped.
  const chosen = isVideo ? null : (first?.boat ?? boat);
  if (chosen && map.onDoubleBoat) map.onDoubleBoat(chosen);
  else map.dblZoom(x, y, shiftKey ? -1 : 1);
}
