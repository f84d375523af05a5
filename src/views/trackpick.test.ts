/*
 * Tests TrackPick without a browser: a fake canvas takes plain events dressed up as pointer
 * events, and fake timers drive frames, holds and refreshes. `setUp` builds a pick over a simple
 * straight track on which one pixel is one second, so expected times and places can be worked out
 * from x. The page stubs have to be in place before `setUp`, because TrackPick creates its
 * elements as it is constructed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { TrackHit } from './tails';
import { TrackPick } from './trackpick';

/**
 * Without a `TF` on the global object, times are worded in UTC, so x = 200 reads 09:30:00.
 */
const NOW = Date.UTC(2025, 6, 5, 9, 30);
const FRAME_MS = 20;

/**
 * A real EventTarget, so listeners and their abort signal work as usual. The canvas lies at the
 * page's corner, which makes page and canvas coordinates equal, and the tip's 200 px in a canvas
 * of 400 leave it a rightmost left edge of 400 − 200 − 6 = 194.
 */
class FakeElement extends EventTarget {
  id = '';
  className = '';
  hidden = false;
  textContent = '';
  clientWidth = 400;
  offsetWidth = 200;
  style: Record<string, string> = { cursor: '' };
  setAttribute(): void {}
  getBoundingClientRect = () => ({ left: 0, top: 0 });
}

let page: FakeElement[];

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('requestAnimationFrame', (step: () => void) => setTimeout(step, FRAME_MS));
  vi.stubGlobal('cancelAnimationFrame', (id: number) => clearTimeout(id));
  page = [];
  vi.stubGlobal('document', {
    createElement: () => new FakeElement(),
    body: { append: (element: FakeElement) => page.push(element) },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A track runs along y = 100, 1 px a second, and is now at x = 200. A boat's name lies at x from 300 on. */
function setUp() {
  const canvas = new FakeElement();
  const jumps: number[] = [];
  // Hits within 25 px of the track. At x = 75 the moment is 125 s before NOW.
  const picked = vi.fn((x: number, y: number): TrackHit | null =>
    Math.abs(y - 100) > 25 ? null : { id: 'a', t: NOW + (x - 200) * 1000, d: 0, x, y: 100 },
  );
  const cancelGesture = vi.fn();
  new TrackPick({
    canvas: canvas as unknown as HTMLCanvasElement,
    pick: picked,
    blocked: (x) => x >= 300,
    boatAt: (x) => (x >= 300 ? 'b' : null),
    name: (id) => id.toUpperCase(),
    now: () => NOW,
    onJump: ({ t }) => jumps.push((t - NOW) / 1000),
    cancelGesture,
    // The two answers tell the callers apart: a track asks with a moment, a boat without one.
    speed: (_id, t) => (t === undefined ? '3.0 kn' : '2.0 kn'),
  });
  // The tip comes first because TrackPick makes it first. `page` is emptied between tests but not
  // between calls, so after a second `setUp` in one test these are still the first pick's
  // elements.
  const [tip, dot] = page as [FakeElement, FakeElement];
  const send = (type: string, x: number, y = 100, more = {}) =>
    canvas.dispatchEvent(
      Object.assign(new Event(`pointer${type}`), {
        clientX: x,
        clientY: y,
        buttons: 0,
        isPrimary: true,
        ...more,
      }),
    );
  return {
    canvas,
    jumps,
    picked,
    cancelGesture,
    dot,
    // Hiding the tip leaves its old text in place, so `hidden` has to be looked at first.
    said: () => (tip.hidden ? '' : tip.textContent),
    where: () => tip.style.transform,
    mouse: (type: string, x: number, y?: number, buttons = 0) =>
      send(type, x, y, { pointerType: 'mouse', buttons }),
    finger: (type: string, x: number, y?: number, isPrimary = true) =>
      send(type, x, y, { pointerType: 'touch', isPrimary }),
  };
}

test('the mouse over a track shows where a click would jump, once a frame', () => {
  const { canvas, mouse, said, where, picked, dot } = setUp();
  // Three moves ask for one frame, and the last point wins.
  for (const x of [40, 60, 75]) mouse('move', x);
  vi.advanceTimersByTime(FRAME_MS);
  expect(picked).toHaveBeenCalledTimes(1);
  expect(said()).toBe('A · 2.0 kn · 09:27:55 · −2:05');
  // 14 px to the right of the mouse and 34 above it: 75 + 14 = 89 and 100 − 34 = 66.
  expect([where(), dot.hidden, canvas.style.cursor]).toEqual(['translate(89px, 66px)', false, 'pointer']);
  mouse('move', 290);
  vi.advanceTimersByTime(FRAME_MS);
  // 290 + 14 = 304 would run over the edge, so the tip stops at 194.
  expect([said(), where()]).toEqual(['A · 2.0 kn · 09:31:30 · +1:30', 'translate(194px, 66px)']);
  mouse('move', 290, 300);
  vi.advanceTimersByTime(FRAME_MS);
  expect([said(), dot.hidden, canvas.style.cursor]).toEqual(['', true, '']);
});

test('a mouse that drags the view shows nothing, not even what it had asked for before', () => {
  const { mouse, said } = setUp();
  mouse('move', 75);
  // Pressing cancels the frame that the move before had asked for.
  mouse('down', 75, 100, 1);
  mouse('move', 80, 100, 1);
  vi.advanceTimersByTime(1000);
  expect(said()).toBe('');
});

test('a boat under the mouse says its speed', () => {
  const { mouse, said, dot } = setUp();
  mouse('move', 320);
  vi.advanceTimersByTime(FRAME_MS);
  expect([said(), dot.hidden]).toEqual(['B · 3.0 kn', true]);
  mouse('leave', 320);
  // Longer than the 500 ms refresh, which would bring the tip back if leaving had not stopped it.
  vi.advanceTimersByTime(1000);
  expect(said()).toBe('');
});

test('a cursor that another part of the page has set stays', () => {
  const { canvas, mouse } = setUp();
  canvas.style.cursor = 'pointer';
  // Off the track with no earlier hit, so the pick has no cursor of its own to take back.
  mouse('move', 75, 300);
  vi.advanceTimersByTime(FRAME_MS);
  expect(canvas.style.cursor).toBe('pointer');
});

test('a held finger previews, follows the track over names, and jumps when lifted', () => {
  const { finger, said, jumps, cancelGesture } = setUp();
  finger('down', 75);
  // 8 px is just within the slop, so the hold goes on.
  finger('move', 83);
  vi.advanceTimersByTime(449);
  expect([said(), cancelGesture.mock.calls.length]).toEqual(['', 0]);
  // 450 ms in all. The preview starts where the finger went down, at 75, not at 83.
  vi.advanceTimersByTime(1);
  expect(cancelGesture).toHaveBeenCalledOnce();
  expect(said()).toContain('−2:05');
  // x = 310 is blocked for a mouse, but a finger in preview still gets the track: 110 s after NOW.
  finger('move', 310);
  vi.advanceTimersByTime(FRAME_MS);
  expect(said()).toContain('+1:50');
  finger('up', 310);
  expect([jumps, said()]).toEqual([[110], '']);
});

test.each<[string, (finger: ReturnType<typeof setUp>['finger']) => void]>([
  ['dragged away', (finger) => finger('move', 84)],
  ['joined by a second one', (finger) => finger('down', 200, 200, false)],
  ['taken over by the browser', (finger) => finger('cancel', 75)],
])('a finger that was %s jumps nowhere', (_what, happen) => {
  const { finger, said, jumps } = setUp();
  finger('down', 75);
  happen(finger);
  vi.advanceTimersByTime(1000);
  expect(said()).toBe('');
  // The hold is gone by now, so lifting finds nothing to jump to.
  finger('up', 75);
  expect(jumps).toEqual([]);
});

test('a finger held on a boat or on open water is the view’s own', () => {
  for (const [x, y] of [
    [320, 100],
    [75, 300],
  ] as const) {
    const { finger, jumps, cancelGesture } = setUp();
    finger('down', x, y);
    // Past the hold time the pick gives up without taking the gesture, and the late lift is no tap
    // either.
    vi.advanceTimersByTime(1000);
    finger('up', x, y);
    expect([jumps, cancelGesture.mock.calls]).toEqual([[], []]);
  }
});

test('a tapped boat says its speed for a moment, a tapped track nothing', () => {
  const { finger, said } = setUp();
  const tap = (x: number) => {
    finger('down', x);
    vi.advanceTimersByTime(100);
    finger('up', x);
    // A lifted finger also leaves the canvas; that must not hide the tip as it does for a mouse.
    finger('leave', x);
  };
  tap(320);
  vi.advanceTimersByTime(2400);
  expect(said()).toBe('B · 3.0 kn');
  // Completes the 2500 ms for which the speed is shown.
  vi.advanceTimersByTime(100);
  expect(said()).toBe('');
  tap(75);
  expect(said()).toBe('');
});
