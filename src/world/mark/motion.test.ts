/*
 * Steps marks through simulated time and checks both where they end up and how they get there.
 * makeMark builds a bare group with only the parts that update touches, a flag and two propellers,
 * and run feeds the mark steps of a sixtieth of a second, calling back after each so that a test
 * can watch the whole path.
 */
import { Group, Mesh, PlaneGeometry, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { Mark, type Water } from './motion';
import type { MarkModel } from './types';

const CALM: Water = { height: () => 0 };
/**
 * Blows toward +z, so a mark that faces it has a yaw of half a turn.
 */
const NORTHERLY = { x: 0, z: 1 };
const DT = 1 / 60;

function makeMark(x = 0, z = 0, water = CALM): Mark {
  const flag = new Mesh(new PlaneGeometry(0.26, 0.16, 10, 1).translate(0.13, 0, 0));
  const model = Object.assign(new Group(), {
    userData: {
      flag,
      flagBase: Float32Array.from(flag.geometry.getAttribute('position').array),
      props: [new Group(), new Group()],
    },
  }) as unknown as MarkModel;
  return new Mark(model, water, x, z);
}

/** Runs for some seconds and calls back after every step. */
function run(mark: Mark, seconds: number, windKn: number, look: (t: number) => void = () => {}): void {
  for (let t = 0; t < seconds; t += DT) {
    mark.update(DT, t, NORTHERLY, windKn, true);
    look(t);
  }
}

test('drives to a station behind it: turns first, brakes in time, then holds', () => {
  const mark = makeMark();
  mark.target.z = -60;
  let fastest = 0;
  let furthest = 0;
  run(mark, 20, 0, () => {
    fastest = Math.max(fastest, mark.speed);
    furthest = Math.min(furthest, mark.pos.z);
    // While the bow still points away from the station the wanted speed is zero, so the mark must
    // turn on the spot.
    if (Math.cos(mark.yaw) > 0.1) expect(Math.hypot(mark.pos.x, mark.pos.z)).toBeLessThan(0.01);
  });
  expect(fastest).toBeGreaterThan(8);
  expect(fastest).toBeLessThanOrEqual(10);
  expect(furthest).toBeGreaterThan(-60.5);
  expect(mark.state).toBe('holding');
  expect(Math.hypot(mark.pos.x, mark.pos.z + 60)).toBeLessThan(0.3);
});

test('holds its place in 20 knots, bow to the wind; a small move of its station needs no drive', () => {
  const mark = makeMark(5, 5);
  // One metre is under the 1.2 metres that start a drive. The spring then balances a push of 0.05
  // + 0.008 × 20 = 0.21 at 0.21 / 1.4 = 0.15 metres off, within the 0.3 allowed.
  mark.target.x = 6;
  run(mark, 30, 20, (t) => {
    expect(mark.state).toBe('holding');
    if (t > 10) expect(Math.hypot(mark.pos.x - 6, mark.pos.z - 5)).toBeLessThan(0.3);
  });
  expect(Math.cos(mark.yaw)).toBeLessThan(-0.99);
});

test('rides a slope: bow up, port side up', () => {
  const mark = makeMark(0, 0, { height: (x, z) => 0.1 * z + 0.05 * x });
  // A step of a whole second completes the blends of pitch and roll at once: pitch goes straight
  // to 0.8 × atan(0.12 / 1.2), about 0.08.
  mark.update(1, 0, { x: 0, z: -1 }, 0, false);
  expect(mark.m.rotation.x).toBeLessThan(-0.05);
  expect(mark.m.rotation.z).toBeGreaterThan(0.02);
});

test('the thrusters’ outlets turn with it', () => {
  const mark = makeMark();
  const out: [Vector3, Vector3] = [new Vector3(), new Vector3()];
  const places = () =>
    mark.outlets(out).map((at) => at.toArray().map((value) => Number(value.toFixed(2)) + 0));
  expect(places()).toEqual([
    [-0.46, 0.02, -0.9],
    [0.46, 0.02, -0.9],
  ]);
  mark.yaw = Math.PI / 2;
  expect(places()).toEqual([
    [-0.9, 0.02, 0.46],
    [-0.9, 0.02, -0.46],
  ]);
});
