/*
 * Follows spray from a heel curve to droplets in the ring. Made-up curves show which rolls give an
 * event, how strong and on which side; then a Splash is fired and stepped by hand. Droplets start
 * at random, so those tests check bounds and counts, not exact places.
 */
import { Object3D } from 'three';
import { expect, test } from 'vitest';
import type { JumpRecord, Pose } from '#session/types';
import { Splash } from './splash';
import { boatSplashes, eventsBetween, type SplashEvent, windowSplash } from './splash/events';

/** A boat held at `heel` degrees for a second, then rolling through upright at `rate` degrees a second. */
function rollBack(heel: number, rate: number, start = 100_000): JumpRecord {
  // A sample stands for 50 ms, so each one takes off rate / 20 degrees: 2.5 at a rate of 50. The
  // curve comes to rest 4 degrees over on the other side.
  const h = Float32Array.from({ length: 60 }, (_, k) =>
    k < 20 ? heel : Math.sign(heel) * Math.max(-4, Math.abs(heel) - ((k - 20) * rate) / 20),
  );
  return { h, step: 50, w0: start, t0: start, t1: start + 3000 } as JumpRecord;
}

test.each([
  { name: 'never heeled far', heel: 19, rate: 120, strength: undefined },
  { name: 'too slow', heel: 30, rate: 49, strength: undefined },
  { name: 'just fast enough', heel: 30, rate: 50, strength: 1 },
  { name: 'fast', heel: -30, rate: 90, strength: 2 },
])('a roll back that $name', ({ heel, rate, strength }) => {
  const [event] = windowSplash(rollBack(heel, rate));
  expect(event?.i).toBe(strength);
  if (event) expect(event).toMatchObject({ side: Math.sign(heel), slap: rate });
});

test('spray comes after the slap, on the side that was down before it', () => {
  // Heeled to starboard, over to port at 60 degrees a second, then slapped back upright at 90.
  const heel = [...Array(20).fill(24), 21, 18, 15, 12, 9, 6, 3, 0, -3, -6, -9, -9, -4, 0, 0, 0];
  const jolt = { ...rollBack(24, 0), h: Float32Array.from(heel) };
  // Around sample 32 the heel goes from -9 to 0 in two steps of 50 ms, which is 90 degrees a
  // second; the spray follows 300 ms later. Its side is that of the long 24 degrees, not of the
  // short -9.
  expect(windowSplash(jolt)).toEqual([{ t_ms: 100_000 + 32 * 50 + 300, i: 2, side: 1, slap: 90 }]);
  expect(windowSplash({ ...jolt, h: jolt.h.subarray(0, 9) })).toEqual([]);
  expect(windowSplash(null)).toEqual([]);
});

test('one return found by two windows is one splash, the stronger', () => {
  const weak = rollBack(30, 60);
  const strong = rollBack(30, 100, 100_200);
  const later = rollBack(30, 60, 110_000);
  // Weak and strong start 200 ms apart and merge; later starts 10 s after weak and, though passed
  // first, comes out last.
  const events = boatSplashes([later, strong, weak]);
  expect(events.map((event) => event.slap)).toEqual([100, 60]);
  expect(boatSplashes(null)).toEqual([]);
});

test('events are crossed once, and never by a pause, a seek or a step back', () => {
  const events = [10, 20, 30].map((t_ms) => ({ t_ms }) as SplashEvent);
  const crossed = (from: number | null, to: number) => eventsBetween(events, from, to).map((ev) => ev.t_ms);
  // A step leaves out its start and includes its end, so the event at 10 belongs to the step from
  // 0 to 10 and not to this one.
  expect(crossed(10, 30)).toEqual([20, 30]);
  expect(crossed(0, 10)).toEqual([10]);
  expect(crossed(30, 40)).toEqual([]);
  expect(crossed(20, 20)).toEqual([]);
  expect(crossed(30, 0)).toEqual([]);
  expect(crossed(null, 40)).toEqual([]);
  expect(eventsBetween(undefined, 0, 40)).toEqual([]);
});

function boatHeading(hdg: number) {
  const root = new Object3D();
  root.position.set(100, 0.2, -50);
  // Heading north gives half a turn, which lays the boat's own -x, starboard, on the world's +x.
  root.rotation.y = Math.PI - (hdg * Math.PI) / 180;
  return { root, length: 2.3, beam: 1.1, hdg, s: { sog: 0 } as Pose };
}

function flying(splash: Splash): number[][] {
  const positions = splash.pts.geometry.attributes.position!;
  return Array.from({ length: splash.n }, (_, i) => [
    positions.getX(i),
    positions.getY(i),
    positions.getZ(i),
  ]).filter((point) => point[1]! > -999);
}

test('spray flies off the low side, lands, and leaves nothing behind', () => {
  const splash = new Splash(new Object3D());
  // Heading north with starboard down: the spray is to the east.
  splash.burst(boatHeading(0), { i: 2, side: 1 });
  // Of 60 droplets 11 go to the stern, after the 49 along the side.
  const beside = flying(splash).slice(0, 49);
  expect(flying(splash)).toHaveLength(60);
  expect(beside.every(([x, , z]) => x! > 100.5 && z! <= -50)).toBe(true);
  splash.update(0.1);
  expect(flying(splash)[0]![0]).toBeGreaterThan(beside[0]![0]!);
  // One second in all outlasts the longest life, 0.8 s.
  for (let i = 0; i < 9; i++) splash.update(0.1);
  expect(flying(splash)).toHaveLength(0);
  expect(splash.dirty).toBe(false);
});

test('hidden spray is not fired, and a full ring reuses its oldest droplets', () => {
  const splash = new Splash(new Object3D(), 40);
  splash.show(false);
  splash.burst(boatHeading(0), { i: 1, side: 1 });
  expect(flying(splash)).toHaveLength(0);
  splash.show(true);
  splash.burst(boatHeading(0), { i: 1, side: 1 });
  splash.burst(boatHeading(0), { i: 1, side: -1 });
  // Two bursts of 25 need 50 slots, so the last ten droplets take over slots 0 to 9.
  expect(flying(splash)).toHaveLength(40);
});
