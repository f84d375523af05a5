/*
 * Checks the sail trim by running `trim` frame by frame on a bare boat and reading back its boom,
 * vane and cloth. `boat` fills in just enough of a boat, and `sail` plays seconds at 60 frames
 * each, so that easing and waiting take their real course. The pure helpers are tested directly
 * with numbers.
 */
import { Object3D } from 'three';
import { expect, test } from 'vitest';
import type { Pose } from '#session/types';
import { apparentWind, jibDrawing, trim, wantedBoom } from './trim';
import type { FleetBoat } from './types';

const DEG = Math.PI / 180;
const WEST_WIND = { twd: 270, mps: 5 };

/** Under sail with its boom to starboard, heading `hdg` degrees. */
function boat(hdg: number, more: Partial<FleetBoat> = {}): FleetBoat {
  const sailing = { sail: new Object3D(), vane: new Object3D(), cloth: new Object3D(), jib: null };
  // With no speed the apparent wind is the true one, and with no `awa` or `boom` in the pose
  // `trim` has to work out both.
  const pose = { sog: 0 } as Pose;
  return {
    ...sailing,
    hdg,
    s: pose,
    heel: 0,
    length: 2.3,
    boom: 0.25,
    flipT: 0,
    jolts: null,
    ...more,
  } as FleetBoat;
}

function sail(b: FleetBoat, seconds: number, wind: typeof WEST_WIND | null = WEST_WIND): void {
  for (let frame = 0; frame < seconds * 60; frame++) trim(b, wind, 1 / 60, frame / 60);
}

test('the wind over a boat is the true one less its own way', () => {
  expect(apparentWind({ twd: 0, mps: 4 }, 0, 2)).toEqual({ awa: 0, aws: 6 });
  const abeam = apparentWind({ twd: 90, mps: 3 }, 0, 3)!;
  expect(abeam.awa).toBeCloseTo(45);
  expect(abeam.aws).toBeCloseTo(Math.hypot(3, 3));
  // Only 0.1 m/s is left over the boat, under the 0.2 that gives a direction.
  expect(apparentWind({ twd: 180, mps: 4 }, 0, 3.9)).toBeNull();
  expect(apparentWind({ twd: null, mps: 4 }, 0, 1)).toBeNull();
});

// Beyond 30 degrees the boom eases evenly from 6 to 80: at 105, halfway to 180, it is 6 + 0.5 * 74
// = 43. Its sign is opposite to the wind's.
test.each([
  { awa: 30, boom: -6 },
  { awa: -30, boom: 6 },
  { awa: -105, boom: 43 },
  { awa: 180, boom: -80 },
])('wind from $awa puts the boom at $boom degrees', ({ awa, boom }) => {
  expect(wantedBoom(awa, 0, 0, 0) / DEG).toBeCloseTo(boom);
});

test('boom and vane settle to the wind on either tack', () => {
  const onPort = boat(0);
  sail(onPort, 5);
  expect(onPort.boom).toBeGreaterThan(0.5);
  expect(onPort.sail!.rotation.y).toBe(onPort.boom);
  expect(onPort.vane!.rotation.y).toBeCloseTo(90 * DEG);
  expect(onPort.cloth!.scale.x).toBe(1);

  const onStarboard = boat(180);
  sail(onStarboard, 5);
  expect(onStarboard.boom).toBeCloseTo(-onPort.boom);
  expect(onStarboard.cloth!.scale.x).toBe(-1);
});

test('without a wind the boom hangs on the side the boat heels to', () => {
  const b = boat(0, { heel: -8 });
  sail(b, 5, null);
  expect(b.boom).toBeCloseTo(-0.35);
  expect(b.vane!.rotation.y).toBe(0);
});

test('in a tack the boom waits for the sailor to duck', () => {
  const b = boat(315);
  sail(b, 5);
  const before = b.boom;
  // The wind goes from 45 degrees on port to 45 on starboard at once; 0.35 s is still within the
  // wait, though the wanted side has already changed.
  b.hdg = 225;
  sail(b, 0.35);
  expect(b.boom).toBe(before);
  expect(b.wantSide).toBe(-1);
  sail(b, 3);
  expect(b.boom).toBeLessThan(0);
});

test('a boom that the pose brings along is drawn as it is', () => {
  const pose = { awa: 10, aws: 4, boom: -0.6, boomSide: -1, boomWant: -0.05 } as Pose;
  const b = boat(0, { s: pose, wantSide: 1 });
  trim(b, null, 1 / 60, 0);
  expect(b).toMatchObject({ boom: -0.6, aws: 4, wantSide: 1, wantMag: 0.12 });
  // At 10 degrees the wind is too far ahead to tell the side, so `wantSide` stayed 1; `boomSure`
  // overrules that.
  b.s = { ...pose, boomSure: true };
  trim(b, null, 1 / 60, 0);
  expect(b.wantSide).toBe(-1);
});

test('the jib fills between 18 and 26 degrees', () => {
  expect([18, 20, 22, -26, null].map(jibDrawing)).toEqual([0, 0.15625, 0.5, 1, 1]);
});
