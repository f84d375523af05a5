/*
 * Runs each case through `reading` and then `labelText`, as the name labels do, and checks the
 * text together with the stale flag. Times are given in seconds.
 */
import { expect, test } from 'vitest';
import { makeUnits } from '#base/units';
import type { Pose, TrackSample } from '#session/types';
import { labelText, reading } from './speedtext';

const knots = makeUnits('kn');
const samples = (...times: number[]): TrackSample[] =>
  times.map((t) => ({ t: t * 1000, x: 0, z: 0, sog: 2, cog: 0, hdg: 0, heel: -17.6, pitch: 0 }));
/**
 * The heel differs from that of the samples, so the text tells the source: 0° is the drawn pose,
 * 18° a sample.
 */
const drawn: Pose = { x: 0, z: 0, hdg: 0, cog: 0, sog: 2, heel: 0.4, pitch: 0, att: true };

// Across the hole, the boat is held from 10 s because the next fix is 40 s later, over the 30 s
// limit; at 16 s its age of 6 s exceeds 5 s and it is stale.
test.each([
  ['sailing', drawn, [samples(0, 10, 20)], 12, '3.9 kn · 0°', false],
  ['just past its last fix', drawn, [samples(0, 10)], 13, '3.9 kn · 0°', false],
  ['long past its last fix', drawn, [samples(0, 10)], 16, '3.9 kn · 0°', true],
  ['held across a hole', drawn, [samples(0, 10, 50)], 16, '3.9 kn · 0°', true],
  ['detail not read here yet', drawn, [samples(0), samples(0, 95, 100)], 97, '3.9 kn · 0°', false],
  ['not drawn any more', null, [samples(0, 10)], 60, '3.9 kn · 18°', true],
  ['before its first fix', null, [samples(100)], 60, '', undefined],
])('%s', (_, pose, tracks, t, text, stale) => {
  const last = reading(pose, tracks, t * 1000);
  expect([labelText(last, knots), last?.stale]).toEqual([text, stale]);
});
