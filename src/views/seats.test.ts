/*
 * Drives the cameras as a page would, with synthetic pointer and key events and a clock moved by
 * hand, and checks where the camera ends up and which callbacks fire. Each test builds its own
 * page, canvas, fleet and boats through one set-up function, so no state passes between tests.
 * Easing advances with the frame time given to each update, whereas flights and long presses need
 * the faked clock to move.
 */
import { Group, Mesh, MeshBasicMaterial, PerspectiveCamera, SphereGeometry, Vector3 } from 'three';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { FleetBoat } from '#world/fleet/boats';
import { Cameras, mastShiftY, SEATS } from './seats';

const SIZE = { clientWidth: 800, clientHeight: 600 };
const FRAME = 1 / 60;

// Only performance is faked, so time stands still until a test advances it; other timers stay
// real.
beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));
afterEach(() => void vi.useRealTimers());

describe('places', () => {
  // The heading of 250 keeps north away from the bow, so a camera that merely looks ahead would
  // fail.
  test.each(SEATS.map(({ id }) => id))('%s faces north when asked to, with the boat or without', (seat) => {
    const { cameras, boats } = setUp({ hdg: 250 });
    cameras.set(seat, 'a');
    cameras.update(FRAME);
    cameras.rotate(0.7, 0);
    for (const isThere of [true, false]) {
      boats.a.visible = isThere;
      expect(cameras.update(FRAME)).toBe(isThere);
      cameras.faceNorth();
      // 300 frames are 5 s, time enough for the turn to settle before the bearing is compared.
      for (let i = 0; i < 300; i++) cameras.update(FRAME);
      expect(cameras.bearing()).toBeCloseTo(0, 3);
    }
  });

  test('the helm sits to windward and rolls with a share of the heel', () => {
    const { cameras, boats, camera } = setUp({ heel: 20 });
    cameras.set('helm', 'a');
    cameras.update(FRAME);
    // The sign of x in the heeled frame tells the side: with the bow along +z and y up, +1 is
    // port.
    const side = () => Math.sign(boats.a.att.worldToLocal(camera.position.clone()).x);
    expect(side()).toBe(1);
    const right = new Vector3(1, 0, 0).applyQuaternion(camera.quaternion);
    // The camera's right-hand axis dips by the sine of its roll: a heel of 20° should give 8°.
    expect((Math.asin(-right.y) * 180) / Math.PI).toBeCloseTo(20 * 0.4, 1);

    heel(boats.a, -20);
    cameras.update(FRAME);
    // One frame after the heel flips the helm is still on the old side; it has crossed over within
    // another second.
    expect(side()).toBe(1);
    for (let i = 0; i < 60; i++) cameras.update(FRAME);
    expect(side()).toBe(-1);
  });

  test('a boat that loses its position is looked at from behind its last place, then ridden again at once', () => {
    const { cameras, boats, camera } = setUp();
    // The anchor is 500 m from the boat itself, so the camera's x shows which of the two it
    // follows.
    cameras.anchorFn = () => ({ x: 500, z: 0, hdg: 90 });
    cameras.set('helm', 'a');
    cameras.update(FRAME);
    const aboard = camera.position.clone();
    boats.a.visible = false;
    cameras.update(FRAME);
    // Heading 90 is east, so behind means a smaller x: 20 m back, at a pitch of 0.22 rad, gives
    // about 480.5.
    expect(camera.position.x).toBeCloseTo(500 - 20 * Math.cos(0.22));
    cameras.zoomStep(-1);
    for (let i = 0; i < 300; i++) cameras.update(FRAME);
    expect(camera.position.x).toBeCloseTo(500 - 27 * Math.cos(0.22));
    boats.a.visible = true;
    cameras.update(FRAME);
    expect(camera.position.distanceTo(aboard)).toBeCloseTo(0);
  });

  test('the camera flies to another boat in an arc', () => {
    const { cameras, boats, camera } = setUp();
    boats.b.root.position.set(400, 0, 0);
    cameras.set('chase', 'a');
    cameras.update(FRAME);
    const { x, y } = camera.position;
    cameras.moveTo('b');
    cameras.update(FRAME);
    expect(camera.position.x).toBeCloseTo(x);
    // Half of the 550 ms flight: 200 of the 400 m are covered, and the camera is 80 m above its
    // starting height.
    vi.advanceTimersByTime(275);
    cameras.update(FRAME);
    expect(camera.position.x).toBeCloseTo(x + 200);
    expect(camera.position.y).toBeCloseTo(y + 80);
    vi.advanceTimersByTime(275);
    cameras.update(FRAME);
    expect(camera.position.x).toBeCloseTo(x + 400);
    expect(camera.position.y).toBeCloseTo(y);
  });

  test('the mast seat has its horizon between the bars', () => {
    const camera = new PerspectiveCamera(82, 1.5, 0.03, 1e7);
    camera.rotation.x = -0.21;
    camera.setViewOffset(1200, 800, 0, -mastShiftY(800, 60, 660), 1200, 800);
    camera.updateMatrixWorld();
    const horizon = new Vector3(0, 0, -1e6).project(camera);
    // Turns the projected height, which runs from 1 at the top to −1 at the bottom, into px. The
    // free band from 60 to 660 is 600 px high, so the horizon belongs at 60 + 168 = 228.
    expect(((1 - horizon.y) / 2) * 800).toBeCloseTo(60 + 0.28 * 600);
  });
});

describe('gestures', () => {
  test('a short touch is a tap; a drag, a long press and a pinch are not', () => {
    const { cameras, touch } = setUp();
    const tap = vi.spyOn(cameras, 'tap');
    // About 4 px of movement still counts as a tap; the 8 px drag below does not.
    touch('down', 1, 100, 100);
    touch('move', 1, 103, 103);
    touch('up', 1, 103, 103);
    expect(tap).toHaveBeenCalledOnce();

    touch('down', 1, 100, 100);
    touch('move', 1, 108, 100);
    touch('up', 1, 108, 100);
    touch('down', 1, 100, 100);
    vi.advanceTimersByTime(400);
    touch('up', 1, 100, 100);
    touch('down', 1, 100, 100);
    touch('down', 2, 200, 100);
    touch('up', 2, 200, 100);
    // The finger left over from a pinch must not count as a tap when it lifts either.
    touch('up', 1, 100, 100);
    expect(tap).toHaveBeenCalledOnce();
  });

  test('spread fingers come closer, and a finger lifted unseen does not stay', () => {
    const { cameras, touch } = setUp();
    cameras.set('chase', 'a');
    const yaw = cameras.chase.yaw;
    const before = cameras.zoomVal();
    touch('down', 1, 100, 100);
    touch('down', 2, 200, 100);
    touch('move', 2, 300, 100);
    // The fingers go from 100 to 200 px apart, which halves the zoom value.
    expect(cameras.zoomVal()).toBeCloseTo(before / 2);
    expect(cameras.chase.yaw).toBe(yaw);

    // Pointers 1 and 2 were never lifted. A new primary touch has to drop them, or this drag would
    // be taken for a pinch.
    touch('down', 3, 100, 100, { isPrimary: true });
    touch('move', 3, 200, 100);
    expect(cameras.zoomVal()).toBeCloseTo(before / 2);
    // A drag over the canvas's full height of 600 px turns by 2.6 rad, so 100 px turn by about
    // 0.43.
    expect(cameras.chase.yaw).toBeCloseTo(yaw - (2.6 / 600) * 100);
    // A move with no button held means the release was missed, so the drag ends.
    touch('move', 3, 300, 100, { buttons: 0 });
    expect(cameras.drag).toBeNull();
  });

  test('the boat tapped first is the one that a double tap means', () => {
    const { cameras } = setUp();
    const chosen: string[] = [];
    cameras.onPickBoat = (id) => chosen.push(`pick ${id}`);
    cameras.onDoubleBoat = (id) => chosen.push(`card ${id}`);
    cameras.onTapEmpty = () => chosen.push('water');
    cameras.set('chase', 'a');
    cameras.update(FRAME);
    // b lies to the right of a.
    const right = new Vector3(6, 1, 0).project(cameras.cam);
    // From the −1 to 1 range of the projection to px on the 800 × 600 canvas.
    const [x, y] = [(1 + right.x) * 400, (1 - right.y) * 300];
    cameras.tap(x, y, 1000);
    cameras.tap(x + 20, 20, 1200);
    cameras.tap(x, y, 1300);
    // Stands in for the choice that the first tap leads to. The second tap must still open b's
    // card, though b is now the boat being followed.
    cameras.boatId = 'b';
    cameras.tap(x + 5, y + 5, 1500);
    cameras.tap(400, 590, 3000);
    expect(chosen).toEqual(['pick b', 'water', 'pick b', 'card b', 'water']);
  });

  test('seat keys act in both views, not in text fields', () => {
    const { cameras, press } = setUp();
    press('3');
    expect(cameras.seat).toBe('mast');
    // Typed in a text field, this key must leave the seat alone.
    press('1', 'textarea');
    press('6');
    expect(cameras.seat).toBe('mast');
    cameras.setEnabled(false);
    cameras.onSeatKey = vi.fn();
    press('5');
    expect(cameras.seat).toBe('mast');
    expect(cameras.onSeatKey).toHaveBeenCalledWith('orbit');
  });
});

/** Two dinghies side by side, a at the origin and b 6 m east of it, on an 800 × 600 canvas. */
function setUp({ hdg = 0, heel: degrees = 0 } = {}) {
  // Keys are dispatched on this object, which the canvas names as its document.
  const page = new EventTarget();
  const canvas = Object.assign(new EventTarget(), SIZE, {
    style: {},
    ownerDocument: page,
    setPointerCapture: () => {},
    // With the canvas in the page's corner, client coordinates equal canvas coordinates.
    getBoundingClientRect: () => ({ left: 0, top: 0 }),
  }) as unknown as HTMLCanvasElement;
  const boats = { a: dinghy('a', 0, hdg), b: dinghy('b', 6, hdg) };
  heel(boats.a, degrees);
  const all = new Map(Object.entries(boats));
  const fleet = {
    boats: all,
    get: (id: string) => all.get(id),
    labelAt: () => null,
    pickTargets: () => [boats.a.pick, boats.b.pick],
  };
  const camera = new PerspectiveCamera(60, SIZE.clientWidth / SIZE.clientHeight, 0.1, 1000);
  const cameras = new Cameras(camera, canvas, fleet, () => {});

  const touch = (kind: string, pointerId: number, clientX: number, clientY: number, more = {}) => {
    const event = Object.assign(new Event(`pointer${kind}`), { pointerId, clientX, clientY });
    // An event's timeStamp is read-only and comes from the real clock, so an own property puts the
    // faked time in its place.
    Object.defineProperty(event, 'timeStamp', { value: performance.now() });
    canvas.dispatchEvent(Object.assign(event, { button: 0, buttons: 1 }, more));
  };
  const press = (key: string, field?: string) => {
    const event = Object.assign(new Event('keydown'), { key });
    // Answers like an element inside the given field; without a field nothing matches.
    const target = { closest: (selector: string) => field && selector.includes(field) };
    page.dispatchEvent(Object.defineProperty(event, 'target', { value: target }));
  };
  return { cameras, camera, boats, touch, press };
}

function dinghy(id: string, x: number, hdg: number): FleetBoat {
  const root = new Group();
  const att = new Group();
  const model = new Group();
  const pick = new Mesh(new SphereGeometry(2.5), new MeshBasicMaterial());
  pick.userData.boatId = id;
  // The pick sphere hangs on the root, beside the heeling group, so it doesn't tilt with the boat.
  root.add(att.add(model), pick);
  root.position.x = x;
  // The bow points along +z in the boat's frame and north is −z, so heading 0 needs half a turn;
  // heading 90 leaves a quarter turn, toward +x.
  root.rotation.y = Math.PI - (hdg * Math.PI) / 180;
  // Nothing is rendered here, so the world matrices have to be brought up to date by hand.
  root.updateMatrixWorld();
  const mastTop = new Vector3(0, 2.6, 0);
  const info = { model: 'optimist' };
  const boat = {
    info,
    root,
    att,
    model,
    sail: new Group(),
    pick,
    mastTop,
    hdg,
    heel: 0,
    pitch: 0,
    boom: 0.2,
  };
  return { ...boat, visible: true, length: 2.3, beam: 1.1, vane: null } as unknown as FleetBoat;
}

function heel(boat: FleetBoat, degrees: number): void {
  // The number and the group's tilt are set together, so that code reading either sees the same
  // heel. Positive leans to starboard.
  boat.heel = degrees;
  boat.att.rotation.z = (degrees * Math.PI) / 180;
}
