/*
 * Drives a real Map2D with made-up boats, pointer events and a drawing context that records
 * strokes, and checks mostly where things land in px. setUp builds all this on an 800 by 600
 * canvas and, unless told otherwise, activates, updates and draws the map once, so that the fleet
 * is framed and the hits are filled before a test begins. After that, update moves the map and its
 * camera, while draw refreshes the hits that taps look up, so a test calls whichever it depends
 * on.
 */
import { Vector3 } from 'three';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { FleetBoat } from '#world/fleet/boats';
import { overlap } from '#world/fleet/labels/layout';
import type { ScreenBox } from '#world/fleet/types';
import { Map2D, type MapHit } from './map2d';
import type { PointTaker, Tails } from './tails';

const W = 800;
const H = 600;
const FRAME = 1 / 60;
const LETTER_PX = 7;

// Only the performance clock is faked, and it stands still until a test advances it. Glides and
// the events' time stamps read it.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});
afterEach(() => {
  vi.useRealTimers();
});

describe('what the map shows', () => {
  test('the followed boat stands over the page’s bars, or amid what a video leaves free, at any zoom', () => {
    const { map, boats, placeOf } = setUp();
    // The default reserve is 40 px above and 150 below, so the free part's middle lies (40 - 150)
    // / 2 = -55 px off the canvas's: 300 - 55 = 245.
    expect(placeOf(boats[0]!)).toEqual([400, 245]);
    // While the map follows, it zooms about the boat, so the point (10, 10) has no say.
    map.zoomAt(10, 10, map.mpp / 3);
    map.update(FRAME);
    expect(placeOf(boats[0]!)).toEqual([400, 245]);
    const zoom = map.mpp;
    map.reserve = { top: 0, bottom: 0, left: 0, right: 200 };
    map.refit();
    // One second of frames. The slide of 100 px shrinks by a factor of e every 0.12 s and snaps
    // into place below half a px, so it has ended by then.
    for (let i = 0; i < 60; i++) map.update(FRAME);
    expect(placeOf(boats[0]!)).toEqual([300, 300]);
    expect(map.mpp, 'the viewer’s own zoom').toBe(zoom);
  });

  test('a place that the viewer went to stays in the middle of what is free, and comes back as it was', () => {
    const { map, under } = setUp();
    const { reserve } = map;
    // The drag ends the following. From here only the slide moves the map, and no boat pulls it
    // back.
    map.drag(-120, 40);
    map.zoomAt(10, 10, map.mpp / 3);
    const [before, middle] = [{ cx: map.cx, cz: map.cz, mpp: map.mpp }, under(400, 245)];
    const cover = (covered: typeof reserve) => {
      map.reserve = covered;
      map.refit();
      for (let i = 0; i < 60; i++) map.update(FRAME);
    };
    // The free middle is now at x = 400 + (0 - 200) / 2 = 300 and y = 300 + (300 - 100) / 2 = 400.
    cover({ top: 300, bottom: 100, left: 0, right: 200 });
    expect(under(300, 400)[0]).toBeCloseTo(middle[0]!);
    expect(under(300, 400)[1]).toBeCloseTo(middle[1]!);
    cover(reserve);
    expect(map.cx).toBeCloseTo(before.cx);
    expect(map.cz).toBeCloseTo(before.cz);
    expect(map.mpp).toBe(before.mpp);
  });

  test('on a phone, whose bars are taller, all boats still lie between them', () => {
    const { map, boats, placeOf } = setUp({ count: 64, follow: false });
    // The bars leave y from 120 to 380 free. The 64 boats form a square of 8 by 8, 700 m each way,
    // so its height decides the zoom.
    map.reserve = { top: 120, bottom: H - 380, left: 0, right: 0 };
    map.refit();
    map.update(FRAME);
    const heights = boats.map((b) => placeOf(b)[1]!);
    expect(Math.min(...heights)).toBeGreaterThan(120);
    expect(Math.max(...heights)).toBeLessThan(380);
  });

  test('a zoom asked for before the map is first shown holds in its first picture', () => {
    const { map } = setUp({ active: false });
    // Nothing is framed yet, so the zoom is put by for the next framing, which uses it up. The
    // later fit therefore picks its own.
    map.zoomClose(0.15);
    map.setActive(true);
    map.update(FRAME);
    expect(map.mpp).toBe(0.15);
    map.fit();
    expect(map.mpp).toBeGreaterThan(0.5);
  });

  test('it flies to the boat that becomes mine', () => {
    const { map, boats, placeOf } = setUp();
    const from = map.cx;
    map.myId = 'b1';
    map.flyTo();
    // Half of the 500 ms glide, where the easing also gives exactly one half. The free part has no
    // sideways offset, so the glide aims at the boat's own x.
    vi.advanceTimersByTime(250);
    map.update(FRAME);
    expect(map.cx).toBeCloseTo((from + boats[1]!.root.position.x) / 2);
    vi.advanceTimersByTime(250);
    map.update(FRAME);
    expect(placeOf(boats[1]!)).toEqual([400, 245]);
  });
});

describe('gestures', () => {
  test('pinching keeps the water under the fingers, wherever they go, within the zoom’s ends', () => {
    const { map, touch, under } = setUp({ follow: false });
    touch('down', 1, 200, 200);
    touch('down', 2, 300, 300);
    const held = under(250, 250);
    // The fingers go from 141 to 424 px apart, a threefold zoom, while the point midway between
    // them moves from (250, 250) to (450, 250).
    touch('move', 1, 300, 100);
    touch('move', 2, 600, 400);
    const now = under(450, 250);
    expect(now[0]).toBeCloseTo(held[0]!);
    expect(now[1]).toBeCloseTo(held[1]!);
    for (const [direction, end] of [
      [-1, 25],
      [1, 0.08],
    ] as const) {
      // The whole range, 25 / 0.08, is about 313 times, which takes 13 steps of 1.6. Twenty steps
      // must run into either end and stay there.
      for (let i = 0; i < 20; i++) map.zoomStep(direction);
      expect(map.mpp).toBe(end);
    }
  });

  test('a drag moves the map and picks nothing; what stays within 8 px is a tap', () => {
    const { map, touch, boats, placeOf } = setUp();
    map.onPickBoat = vi.fn();
    map.onTapEmpty = vi.fn();
    const [x, y] = placeOf(boats[1]!) as [number, number];
    const { cx, mpp } = map;
    touch('down', 1, x, y);
    for (let step = 1; step <= 30; step++) touch('move', 1, x + step, y);
    touch('up', 1, x + 30, y);
    expect(map.onPickBoat).not.toHaveBeenCalled();
    expect(map.follow).toBe(false);
    // The first 7 px only decide that this is a drag and are not made up for, so the map moves 23
    // of the 30.
    expect((cx - map.cx) / mpp).toBeCloseTo(30 - 7);

    // A tap looks among the hits of the last drawing, so the map is drawn again. The boat now
    // stands 23 px farther right, and 5 px of wobble still make a tap.
    map.draw(0);
    touch('down', 1, x + 23, y);
    touch('move', 1, x + 28, y);
    touch('up', 1, x + 28, y);
    expect(map.onPickBoat).toHaveBeenCalledExactlyOnceWith('b1');
    expect(map.onTapEmpty).not.toHaveBeenCalled();
  });

  test('a map that follows goes on following after a pinch, however the fingers leave', () => {
    const { map, touch } = setUp();
    const tap = vi.spyOn(map, 'tap');
    touch('down', 1, 200, 200);
    touch('down', 2, 300, 300);
    touch('move', 2, 400, 400);
    touch('up', 1, 200, 200);
    // The finger left over from the pinch moves so little that, taken by itself, it would pass for
    // a tap.
    touch('move', 2, 403, 402);
    touch('up', 2, 403, 402);
    expect(map.follow).toBe(true);
    expect(tap).not.toHaveBeenCalled();
  });

  test('a double tap opens the boat first tapped, though the map has moved on; on water it zooms in there', () => {
    const { map, touch, boats, placeOf, under } = setUp();
    map.onDoubleBoat = vi.fn();
    // Picking the boat carries the map 500 m away and renews the hits, so the second tap must rely
    // on what the first one found.
    map.onPickBoat = (id) => {
      map.myId = id;
      map.cx += 500;
      map.draw(0);
    };
    const tap = (x: number, y: number, more = {}) => {
      touch('down', 1, x, y);
      touch('up', 1, x, y, more);
    };
    const [x, y] = placeOf(boats[1]!) as [number, number];
    tap(x, y);
    tap(x, y);
    expect(map.onDoubleBoat).toHaveBeenCalledExactlyOnceWith('b1');

    const { mpp } = map;
    const water = under(700, 500);
    tap(700, 500);
    tap(700, 500);
    expect(map.mpp).toBeCloseTo(mpp / 1.6);
    expect(under(700, 500)[0]).toBeCloseTo(water[0]!);
    // With shift on the second tap the step goes outward, which undoes the division by 1.6 above.
    tap(700, 500);
    tap(700, 500, { shiftKey: true });
    expect(map.mpp).toBeCloseTo(mpp);
  });

  test('a tap of two fingers zooms out, unless a third joins or one is cancelled', () => {
    const { map, touch } = setUp();
    const { mpp } = map;
    const tapWith = (fingers: number, last = 'up') => {
      // All fingers are down before the first one leaves. Only the last event differs, so a cancel
      // comes when the others have already been lifted.
      for (let i = 1; i <= fingers; i++) touch('down', i, 100 * i, 100);
      for (let i = 1; i < fingers; i++) touch('up', i, 100 * i, 100);
      touch(last, fingers, 100 * fingers, 100);
    };
    tapWith(3);
    tapWith(2, 'cancel');
    expect(map.mpp).toBe(mpp);
    tapWith(2);
    expect(map.mpp).toBeCloseTo(mpp * 1.6);
  });

  test('a clip’s camera is tapped before the boat under it', () => {
    const { map, boats, placeOf } = setUp();
    const clip = {};
    map.videoAt = () => clip;
    map.onPickVideo = vi.fn();
    map.onPickBoat = vi.fn();
    const [x, y] = placeOf(boats[1]!) as [number, number];
    map.tap(x, y);
    expect(map.onPickVideo).toHaveBeenCalledWith(clip, x, y);
    expect(map.onPickBoat).not.toHaveBeenCalled();
  });
});

describe('names', () => {
  test('in a crowd of 60 they cover neither one another nor a boat, and mine is there', () => {
    const { map, pills } = setUp({ count: 60, apart: 14 });
    expect(pills().length).toBeGreaterThan(3);
    for (const { box, id } of pills()) {
      for (const other of pills()) if (other.id !== id) expect(overlap(box, other.box)).toBe(false);
      const [left, top, right, bottom] = box;
      const covered = map.hits.filter(({ x, y }) => x > left && x < right && y > top && y < bottom);
      // My own name is exempt, as it is shown even where it has to cover a boat.
      if (id !== map.myId) expect(covered).toEqual([]);
    }
    expect(pills().map(({ id }) => id)).toContain(map.myId);
    map.showLabels = false;
    map.draw(0);
    expect(map.hits).toHaveLength(60);
    expect(pills()).toEqual([]);
  });

  test('they keep off what the map itself says', () => {
    const { map, pills } = setUp();
    const [first] = pills();
    // The first name's box, 2 px smaller on each side, so the text lies wholly where that name was
    // and forces it to move.
    const text = first!.box.map((side, i) => side + (i < 2 ? 2 : -2)) as ScreenBox;
    map.extras = { draw2d: () => {}, texts: [text] };
    map.draw(0);
    expect(pills()).toHaveLength(2);
    for (const { box } of pills()) expect(overlap(box, text)).toBe(false);
  });

  test('boats a little beyond the edge are still there to tap', () => {
    const { map, boats } = setUp({ follow: false });
    const idsWithFirstAt = (px: number) => {
      // Puts the boat at a canvas x of so many px by turning the map's scale around. Between 30
      // and 50 px outside the edge it stops being a hit.
      boats[0]!.root.position.x = map.cx + (px - W / 2) * map.mpp;
      map.draw(0);
      return map.hits.map(({ id }) => id);
    };
    expect(idsWithFirstAt(-30)).toContain('b0');
    expect(idsWithFirstAt(-50)).not.toContain('b0');
  });
});

test('tails are drawn with few strokes, true to the track, and broken where it is', () => {
  const hole = 200;
  const trackAt = (i: number) => [i, 40 * Math.sin(i / 30)] as const;
  const eachPoint = (id: string, _t: number, _max: number, take: PointTaker) => {
    if (id !== 'b0') return;
    for (let i = 0; i < 400; i++) {
      // A point that is not a number marks the break in the track.
      const [x, z] = i === hole ? [Number.NaN, Number.NaN] : trackAt(i);
      take(x, z, 1 - i / 400, i, false, false, i);
    }
  };
  const { map, g } = setUp({ tails: { eachPoint, cssColor: () => '#f00' } as unknown as Tails });
  // Forgets the strokes of the drawing made in setUp.
  g.lines.length = 0;
  map.draw(1);
  const edge = g.lines.find(({ width }) => width === 5)!.path;
  const corners = edge.map(([x, y]) => [(x - W / 2) * map.mpp + map.cx, (y - H / 2) * map.mpp + map.cz]);
  expect(edge.filter(([, , isStart]) => isStart)).toHaveLength(2);
  expect(edge.length).toBeLessThan(150);
  for (let i = 0; i < 400; i++) {
    // No line joins the two sides of the break, so there is nothing to compare beside it.
    if (Math.abs(i - hole) < 2) continue;
    const after = corners.findIndex(([x]) => x! >= i);
    const [[x0, z0], [x1, z1]] = [corners[Math.max(0, after - 1)]!, corners[after]!] as [number[], number[]];
    // How far along the straight piece between two corners the sample lies. The track's own z
    // there may differ from that piece by less than 1 px.
    const share = x1! === x0! ? 0 : (i - x0!) / (x1! - x0!);
    expect(Math.abs(z0! + (z1! - z0!) * share - trackAt(i)[1]) / map.mpp).toBeLessThan(1);
  }
  expect(g.lines.filter(({ width }) => width === 3).length).toBeLessThan(20);
});

interface Options {
  count?: number;
  /** Metres between neighbours. */
  apart?: number;
  follow?: boolean;
  active?: boolean;
  tails?: Tails;
}

function setUp({ count = 2, apart = 100, follow = true, active = true, tails }: Options = {}) {
  const g = new Pen();
  const canvas = canvasWith(null);
  const boats = Array.from({ length: count }, (_, i) => boat(i, (i % 8) * apart, Math.floor(i / 8) * apart));
  const all = new Map(boats.map((b) => [b.info.id, b]));
  const fleet = { boats: all, get: (id: string) => all.get(id) };
  const map = new Map2D({
    canvas,
    overlay: canvasWith(g),
    fleet,
    tracks: { coarse: new Map() },
    myId: 'b0',
    tails,
  });
  // Must come before setActive, which copies it into follow for the first framing.
  map.startFollow = follow;
  if (active) {
    map.setActive(true);
    map.update(FRAME);
    map.draw(0);
  }
  const touch = (kind: string, pointerId: number, clientX: number, clientY: number, more = {}) => {
    const event = Object.assign(new Event(`pointer${kind}`), { pointerId, clientX, clientY });
    // An event's own time stamp can't be assigned, so a property on the event hides it and takes
    // the faked clock's time.
    Object.defineProperty(event, 'timeStamp', { value: performance.now() });
    canvas.dispatchEvent(Object.assign(event, { button: 0, buttons: 1 }, more));
  };
  // Goes through the camera, so it is right only after an update; under reads the map's fields and
  // holds at once after a drag or zoom.
  const placeOf = ({ root }: FleetBoat) => {
    const { x, y } = new Vector3(root.position.x, 0, root.position.z).project(map.camera);
    return [Math.round(((x + 1) / 2) * W), Math.round(((1 - y) / 2) * H)];
  };
  const under = (x: number, y: number) => [map.cx + (x - W / 2) * map.mpp, map.cz + (y - H / 2) * map.mpp];
  // A hit has a rectangle only where a name was drawn. It reaches 11 px above and below the name's
  // box, which is taken off here.
  const pills = () =>
    map.hits.flatMap(({ id, r }: MapHit) =>
      r ? [{ id, box: [r[0], r[1] + 11, r[2], r[3] - 11] as ScreenBox }] : [],
    );
  return { map, boats, touch, placeOf, under, pills, g };
}

function boat(i: number, x: number, z: number): FleetBoat {
  const info = { id: `b${i}`, name: `LTU ${i}`, color: '#f00', model: 'optimist' };
  const root = { position: new Vector3(x, 0, z) };
  return { info, root, hdg: 0, visible: true, sfx: '', sfxStale: false } as unknown as FleetBoat;
}

function canvasWith(g: Pen | null): HTMLCanvasElement {
  return Object.assign(new EventTarget(), {
    clientWidth: W,
    clientHeight: H,
    style: {},
    getContext: () => g,
    setPointerCapture: () => {},
    getBoundingClientRect: () => ({ left: 0, top: 0, width: W, height: H }),
  }) as unknown as HTMLCanvasElement;
}

/** A drawing surface that remembers its strokes. */
class Pen {
  lineWidth = 1;
  readonly lines: { width: number; path: [x: number, y: number, isStart: boolean][] }[] = [];
  private path: [number, number, boolean][] = [];

  beginPath() {
    // A new array, not an emptied one, since the recorded strokes keep the old.
    this.path = [];
  }
  moveTo(x: number, y: number) {
    this.path.push([x, y, true]);
  }
  lineTo(x: number, y: number) {
    this.path.push([x, y, false]);
  }
  stroke() {
    this.lines.push({ width: this.lineWidth, path: this.path });
  }
  measureText(text: string) {
    // Fixed letter widths make the layout of names the same everywhere: "LTU 0" is 5 * 7 = 35 px
    // wide.
    return { width: LETTER_PX * text.length };
  }
  setTransform() {}
  save() {}
  restore() {}
  clearRect() {}
  closePath() {}
  arc() {}
  arcTo() {}
  fill() {}
  fillText() {}
  strokeText() {}
}
