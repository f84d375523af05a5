/*
 * Checks sampling and source changes on tiny series whose results can be worked out by hand. The
 * first group calls sampleIn directly. The second makes its poses with it, sets their source flag
 * itself and steps blendStep through wall times, the state object carrying a running fade from
 * call to call.
 */
import { describe, expect, test } from 'vitest';
import type { Pose, TrackSample } from '../types';
import { type BlendState, blendStep, blendWeight, sampleIn } from './poses';

function at(seconds: number, fields: Partial<TrackSample> = {}): TrackSample {
  return { t: seconds * 1000, x: 0, z: 0, sog: 2, cog: null, hdg: null, heel: null, pitch: null, ...fields };
}

describe('a pose in a series', () => {
  test('is held for 20 s around the data and around a long hole, and missing beyond', () => {
    const series = [at(100, { x: 1 }), at(160, { x: 2 })];
    const xAt = (seconds: number) => sampleIn(series, seconds * 1000, 30_000)?.x ?? null;
    expect([79, 80, 120, 121, 139, 140, 160, 180, 181].map(xAt)).toEqual([
      null,
      1,
      1,
      null,
      null,
      2,
      2,
      2,
      null,
    ]);
    // A gap equal to the limit is no hole, so the midpoint is mixed.
    expect(sampleIn(series, 130_000, 60_000)?.x).toBe(1.5);
    expect(sampleIn([], 0, 30_000)).toBeNull();
  });

  test('follows a curve through near neighbours only', () => {
    const [a, b, c] = [at(10, { x: 0 }), at(11, { x: 1 }), at(12, { x: 2 })];
    const xBetween = (before: TrackSample) => sampleIn([before, a, b, c], 10_500, 30_000)?.x;
    expect(xBetween(at(9, { x: -9 }))).toBeCloseTo(1, 10);
    // 5 s is beyond 2.5 segments of 1 s, so the sample at 10 s stands in for its own neighbour.
    expect(xBetween(at(5, { x: -9 }))).toBeCloseTo(0.4375, 10);
  });

  // Half of a −180 turn from 10 gives −80, wrapped to 280.
  test.each<[string, Partial<TrackSample>, Partial<TrackSample>, number | null]>([
    ['across north', { hdg: 350 }, { hdg: 10 }, 0],
    ['opposite headings turn left', { hdg: 10 }, { hdg: 190 }, 280],
    ['travelling north', {}, { z: -1 }, 0],
    ['travelling east', {}, { x: 1 }, 90],
    ['hardly moved', {}, { x: 0.2 }, null],
  ])('heading: %s', (_what, from, to, hdg) => {
    expect(sampleIn([at(0, from), at(1, to)], 500, 30_000)?.hdg).toBe(hdg);
  });

  test('a boat at rest has no heel, a moving one keeps the heel it has', () => {
    const still = [at(0, { sog: 0.4, heel: 12 }), at(1, { sog: 0.4, heel: 12 })];
    expect(sampleIn(still, 500, 30_000)).toMatchObject({ heel: 0, att: true });
    // An unknown heel on one side leaves the known 10 whole, not faded towards 0.
    expect(sampleIn([at(0, { heel: 10 }), at(1)], 900, 30_000)).toMatchObject({
      heel: 10,
      pitch: 0,
      att: true,
    });
  });
});

describe('a change of source', () => {
  const pose = (x: number, fine: boolean): Pose => ({ ...sampleIn([at(0, { x, hdg: 0 })], 0, 0)!, fine });

  test('eases in and out', () => {
    // A quarter of the way gives 3 × 0.25² − 2 × 0.25³ = 0.15625.
    expect([Number.NaN, 0, 125, 250, 500].map((elapsed) => blendWeight(elapsed))).toEqual([
      0, 0, 0.15625, 0.5, 1,
    ]);
  });

  test('glides from the old source, unless it is near, gone, or the playhead jumped', () => {
    const drawn = (state: BlendState, now: number, other: Pose | null, seek = false) =>
      blendStep(state, pose(10, true), () => other, now, seek).x;
    const coarse = pose(13, false);

    const gliding: BlendState = { src: false };
    // The first call sees the switch and starts the fade at 0; the later ones only continue it.
    expect([0, 250, 500, 501].map((now) => drawn(gliding, now, coarse))).toEqual([13, 11.5, 10, 10]);

    expect(drawn({ src: false }, 0, pose(10.1, false))).toBe(10);
    expect(drawn({ src: false }, 0, null)).toBe(10);
    expect(drawn({}, 0, coarse)).toBe(10);

    const sought: BlendState = { src: false };
    drawn(sought, 0, coarse);
    // The seek drops the running fade, so the next ordinary frame must not resume it.
    expect([drawn(sought, 100, coarse, true), drawn(sought, 200, coarse)]).toEqual([10, 10]);
  });
});
