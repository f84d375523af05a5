/*
 * Drives a `RaceCamera` with hand-made boats and checks where the real three.js camera ends up.
 * `boat` supplies the state, `place` moves the shared camera, and `stand` reads its position back
 * along the boat's own axes. The camera is shared between tests, but each test makes its own eye,
 * whose first `place` snaps to the boat instead of easing. Time comes in two ways: `dt` drives the
 * easing, while the faked page clock decides when a turned view may start back.
 */
import { PerspectiveCamera, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CLASSES } from '#race/sim/classes';
import { makeBoat } from '#race/sim/physics';
import type { Race } from '#race/sim/race';
import type { ClassId } from '#race/sim/types';
import type { View } from '#world/scene/scene';
import { RaceCamera } from './camera';

const camera = new PerspectiveCamera();
const size = { width: 800, height: 600 };
/**
 * With flat water the expected heights count from zero, and the 800 by 600 size selects the `wide`
 * values of the helm view.
 */
const view = { camera, size, swellAt: () => 0 } as unknown as View;

/** A boat at the origin that heads north-east. */
function boat(cls: ClassId = 'optimist', more: object = {}, L = 200): Race {
  // `more` is applied last, so a test can override the heading, the heel and even the boom side
  // given here.
  const st = Object.assign(makeBoat(0, 0, 45, 2), { boomSide: -1 }, more);
  return { me: { st }, cls: CLASSES[cls], course: { u: [0, -1], L } } as unknown as Race;
}

/**
 * At heading 45 forward is (sin 45°, −cos 45°) in x and z, as north is −z. The boat must stay at
 * the origin for the dot products below to be distances from it.
 */
const ahead = new Vector3(Math.SQRT1_2, 0, -Math.SQRT1_2);
const toStarboard = new Vector3(Math.SQRT1_2, 0, Math.SQRT1_2);
/** [forward, starboard, up] of the camera from the boat. */
const stand = () => [camera.position.dot(ahead), camera.position.dot(toStarboard), camera.position.y];
/**
 * Two digits allow an error of less than 0.005.
 */
const near = (values: number[]) => values.map((value) => expect.closeTo(value, 2));

beforeEach(() => {
  // Only `performance` is faked, as the camera reads it for the time of the last turn. It stands
  // still until a test advances it.
  vi.useFakeTimers({ toFake: ['performance'] });
});
afterEach(() => {
  vi.useRealTimers();
});

test('the chasing camera stands behind and above any boat, and swings round after it', () => {
  const eye = new RaceCamera(view);
  eye.place(boat(), 0.016);
  expect(stand()).toEqual(near([-14.854, 0, 5.741]));
  eye.place(boat('platu'), 0.016);
  expect(stand()).toEqual(near([-32.5, 0, 11.45]));

  // With `dt` 0 the share is 1 − exp(0) = 0, so the followed heading must not move at all.
  eye.place(boat('optimist', { hdg: 135 }), 0);
  expect(eye.cam.hdg).toBe(45);
  for (let i = 0; i < 60; i++) eye.place(boat('optimist', { hdg: 135 }), 1 / 60);
  // Sixty steps multiply to one decay over a second, so the result does not depend on the frame
  // rate.
  expect(eye.cam.hdg).toBeCloseTo(135 - 90 * Math.exp(-1 / 0.55), 5);
});

test('a turned view goes back by itself, unless it is locked or the race is paused', () => {
  const eye = new RaceCamera(view);
  const wait = (seconds: number, dt = 1 / 60) => {
    for (let i = 0; i < 60 * seconds; i++) {
      vi.advanceTimersByTime(1000 / 60);
      eye.place(boat(), dt);
    }
    return eye.look.yaw;
  };
  // A drag of −1000 px asks for 300 degrees and is held at 170. After 1.9 s the rest of 2 s is not
  // over; in the paused 5 s it runs out, but a `dt` of 0 still eases nothing.
  eye.turn(-1000, 0);
  expect(wait(1.9)).toBe(170);
  expect(wait(5, 0)).toBe(170);
  expect(wait(2)).toBeCloseTo(170 * Math.exp(-2 / 0.45), 5);
  eye.look.lock = true;
  eye.turn(-100, 0);
  // About 2 degrees are left from before and the drag adds 30, so the lock must keep about 32.
  expect(wait(5)).toBeGreaterThan(30);
});

test.each([
  ['heeled to starboard', { heel: 12 }, -1],
  ['heeled to port', { heel: -12 }, 1],
  ['upright with the boom to port', { heel: 0.5 }, 1],
])('%s, the helmsman sits to windward', (_, state, side) => {
  // A heel of 0.5 is below the least heel of 1, so there the boom decides the side. The first
  // `place` puts the helmsman straight into the seat, with no crossing to wait for.
  const eye = new RaceCamera(view);
  eye.cam.mode = 'helm';
  eye.place(boat('ilca', state), 0.016);
  expect(stand()).toEqual(near([-1.26, side * 0.49, 0.9]));
});

test('after a capsize, the view from the helm comes upright as gently as the drawn boat', () => {
  const eye = new RaceCamera(view);
  eye.cam.mode = 'helm';
  eye.place(boat('ilca', { heel: 80 }), 0.016, 2);
  const before = camera.quaternion.clone();
  const from = stand()[1]!;
  // The drawn heel goes from 2 to 0, which rolls the view by 0.35 × 2 = 0.7 degrees, about 0.012
  // radians. Boom side 1 keeps the seat to port, so only the roll is tested here.
  eye.place(boat('ilca', { heel: 0, boomSide: 1 }), 0.016, 0);
  expect(before.angleTo(camera.quaternion)).toBeLessThan(0.02);
  // Now the boom is to port and the seat changes sides. One frame covers about 6% of the way, some
  // 0.06 m, where a snap would be nearly a metre.
  eye.place(boat('ilca', { heel: 0 }), 0.016, 0);
  expect(Math.abs(stand()[1]! - from)).toBeLessThan(0.1);
});

test.each(['optimist', 'ilca', 'platu'] as const)('the helm of the %s is on board', (cls) => {
  const eye = new RaceCamera(view);
  eye.cam.mode = 'helm';
  eye.place(boat(cls), 0.016);
  expect(Math.abs(stand()[1]!)).toBeLessThan(CLASSES[cls].beam / 2);
});

test('from above the wind blows down the screen, from a height that suits the course', () => {
  const eye = new RaceCamera(view);
  eye.cam.mode = 'top';
  const heights = [84, 290, 2000].map((L) => {
    eye.place(boat('optimist', {}, L), 0.016);
    return camera.position.y;
  });
  // Three quarters of the leg gives 63, 217.5 and 1500 m; the first and last are held at the
  // limits.
  expect(heights).toEqual([110, 217.5, 520]);
  const upwind = new Vector3(0, 0, -10).project(camera);
  const boatOnScreen = new Vector3().project(camera);
  expect(upwind.y).toBeGreaterThan(boatOnScreen.y);
  expect(upwind.x).toBeCloseTo(0);
});

test('the free camera starts behind the boat, keeps its own direction and stays above the water', () => {
  const eye = new RaceCamera(view);
  eye.cam.mode = 'free';
  eye.place(boat(), 0.016);
  expect(eye.orbit.yaw).toBe(225);
  eye.turn(100, -1000);
  eye.zoom(100);
  eye.place(boat('optimist', { hdg: 200 }), 0.016);
  // 225 − 0.4 × 100 = 185, while pitch and zoom stop at their limits. The new heading of 200
  // changes nothing, as the orbit has already started.
  expect(eye.orbit).toMatchObject({ yaw: 185, pitch: 2, zoom: 4 });
  expect(camera.position.y).toBeGreaterThan(0.35);
});
