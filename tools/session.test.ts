/*
 * Makes the sample session and checks it from several sides: that a second run gives the same
 * bytes, that the boats sail plausibly and round the marks, and that the manoeuvre finder and the
 * jolt calibration agree with it. The recording is read once before the tests and turned into a
 * series of samples per boat, which most of them share.
 */
import { createHash } from 'node:crypto';
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeAll, expect, test } from 'vitest';
import { makeProjector } from '#base/geo';
import { dirOf } from '#race/sim/angles';
import { calibrateBoat, parseJolts } from '#session/jolts';
import { findManoeuvres } from '#session/manoeuvres';
import type { TrackSample } from '#session/types';
import { type Fix, type Recording, readRecording } from '../service/recording';
import { make } from './session';
import { lakeGalve } from './session/lake';
import { sampleSession } from './site/data';

let sample: string;
let recording: Recording;
/**
 * By boat id, and the marks are in it as well, since passes needs to know where they were.
 */
const series = new Map<string, TrackSample[]>();

beforeAll(async () => {
  sample = await sampleSession();
  recording = await readRecording(sample);
  const projector = makeProjector(...recording.center);
  for (const [boat, fixes] of Object.entries(recording.fixes)) {
    // The position in a fix is stored the other way round from what toXZ takes, hence index 2
    // before 1.
    series.set(
      boat,
      fixes.map((fix) => sampleOf(fix, projector.toXZ(fix[2], fix[1]))),
    );
  }
});

/**
 * Fields are picked by their place in the fix. A missing heading, heel or pitch becomes null, and
 * t stays in milliseconds.
 */
function sampleOf([t, , , sog, cog, heel, pitch, , hdg]: Fix, [x, z]: [number, number]): TrackSample {
  return { t, x, z, sog: sog!, cog: cog!, hdg: hdg ?? null, heel: heel ?? null, pitch: pitch ?? null };
}

/**
 * A function, because the recording is not there until beforeAll has run. Boats without fixes are
 * left out.
 */
const optimists = () =>
  recording.boats.filter(({ boat_id, row }) => row.boat_type === 'optimist' && recording.fixes[boat_id]);

test('every run writes the same bytes', { timeout: 120_000 }, async () => {
  const again = await mkdtemp(join(tmpdir(), 'session-'));
  await make(again);
  // The names are sorted because readdir promises no order, and they are compared along with the
  // hashes, so an extra or missing file fails too.
  const hashes = async (folder: string) =>
    Promise.all(
      (await readdir(folder)).sort().map(async (name) => [
        name,
        createHash('sha256')
          .update(await readFile(join(folder, name)))
          .digest('hex'),
      ]),
    );
  expect(await hashes(again)).toEqual(await hashes(sample));
  await rm(again, { recursive: true });
});

test('everybody stays afloat, sails at a dinghy’s pace and round the marks', () => {
  const { map } = lakeGalve();
  for (const [boat, samples] of series) {
    for (const { x, z, t } of samples) expect(map.clearance(x, z), `${boat} at ${t}`).toBeGreaterThan(10);
  }
  let missed = 0;
  // Relies on the course listing the windward mark first and the leeward mark second.
  const [windward, leeward] = recording.course.marks.map(({ boat_id }) => series.get(boat_id)!);
  for (const { boat_id } of optimists()) {
    const race = recording.timelines[boat_id]!.find(({ kind }) => kind === 'race')!;
    const sailed = series.get(boat_id)!.filter(({ t }) => t >= race.t0_ms && t <= race.t1_ms);
    const speeds = sailed.map(({ sog }) => sog!).sort((a, b) => a - b);
    // The speeds are in ascending order, so the middle one is the median and the last one the
    // fastest.
    expect(speeds[speeds.length >> 1]).toBeGreaterThan(1.3);
    expect(speeds.at(-1)).toBeLessThan(3.5);
    // One boat's phone sleeps through a part of the race.
    if (boat_id === 'pol-2041') continue;
    const above = passes(sailed, windward!, WIND_FROM);
    const between = ({ t }: Pass) => t > above[0]!.t && t < above.at(-1)!.t;
    // Leeward crossings count between the first and the last windward one, which leaves out those
    // near the start and on the way to the finish.
    const below = passes(sailed, leeward!, WIND_FROM + 180).filter(between);
    // Two laps mean two windward roundings with one leeward rounding between them.
    if (net(above) !== 2 || net(below) !== 1) missed++;
  }
  // When the computer sailors have changed and more of them go astray, another seed in session.ts may do.
  expect(missed).toBeLessThanOrEqual(1);
});

/**
 * The same direction as the wind of the outing in session.ts, so the two must change together.
 */
const WIND_FROM = 236;

interface Pass {
  t: number;
  /** +1 leaving the mark to port. */
  way: 1 | -1;
}

/**
 * Crossings back and forth cancel out: +1, -1, +1 is still one rounding.
 */
const net = (all: Pass[]) => all.reduce((sum, { way }) => sum + way, 0);

/** Where a boat crosses the line that runs from a mark in a compass direction, within 40 m of it. */
function passes(sailed: TrackSample[], mark: TrackSample[], direction: number): Pass[] {
  // The marks drift, so the boat is compared with the mark at the same instant; the mark needs a
  // sample for every t of the boat.
  const at = new Map(mark.map((sample) => [sample.t, sample]));
  const [ux, uz] = dirOf(direction);
  let before = 0;
  return sailed.flatMap(({ t, x, z }): Pass[] => {
    const { x: mx, z: mz } = at.get(t)!;
    // Splits the offset from the mark into a part along the direction and a part to its right.
    // With (ux, uz) = (0, -1), a boat at (5, -20) from the mark has out 20 and right 5.
    const out = (x - mx) * ux + (z - mz) * uz;
    const right = (z - mz) * ux - (x - mx) * uz;
    // Zero means there is no earlier sample, so the first one cannot count as a crossing. The
    // bound on out drops crossings on the far side of the mark.
    const crossed = before !== 0 && right > 0 !== before > 0 && out > 0 && out < 40;
    before = right;
    return crossed ? [{ t, way: right < 0 ? 1 : -1 }] : [];
  });
}

test('the finder sees the tacks and gybes that were sailed in the race', async () => {
  type Sailed = { boat: string; kind: string; t_ms: number };
  const sailed: Sailed[] = JSON.parse(await readFile(join(sample, 'manoeuvres.json'), 'utf8'));
  const wind = recording.stations[0]!.readings;
  // A reading holds until the next one; there must be one at or before t.
  const windAt = (t: number) => wind.filter(([at]) => at <= t).at(-1)![1];
  let [seen, all, found, invented] = [0, 0, 0, 0];
  for (const { boat_id } of optimists()) {
    const race = recording.timelines[boat_id]!.find(({ kind }) => kind === 'race')!;
    const inRace = (t: number) => t >= race.t0_ms && t <= race.t1_ms;
    const samples = series.get(boat_id)!;
    const turns = findManoeuvres(samples, windAt).filter(({ t, kind }) => inRace(t) && kind !== 'turn');
    const real = sailed.filter(({ boat, t_ms }) => boat === boat_id && inRace(t_ms));
    // A tack at 100 s is matched by one found at 111 s, but not by one at 112 s.
    const isSame = (one: { t: number; kind: string }, other: Sailed) =>
      one.kind === other.kind && Math.abs(one.t - other.t_ms) < 12_000;
    // It takes turns close together, as at a mark or for a penalty, for one; on a dead run a gybe is no turn.
    const plain = real.filter(
      (one) => one.kind === 'tack' && real.every((other) => other === one || gap(one, other) > 25_000),
    );
    all += plain.length;
    // The share seen is taken from the well separated tacks alone.
    seen += plain.filter((one) => turns.some((turn) => isSame(turn, one))).length;
    found += turns.length;
    // Checked against everything that was sailed, crowded turns and gybes included, so finding one
    // of those does not count as invented.
    invented += turns.filter((turn) => !real.some((one) => isSame(turn, one))).length;
  }
  expect(all).toBeGreaterThan(60);
  expect(seen / all).toBeGreaterThan(0.75);
  expect(invented / found).toBeLessThan(0.15);
});

const gap = (one: { t_ms: number }, other: { t_ms: number }) => Math.abs(one.t_ms - other.t_ms);

test('the heel at 20 Hz fits the heel by the second', () => {
  const jolts = parseJolts({ boats: recording.jolts });
  expect(jolts.size).toBeGreaterThan(8);
  for (const [boat, list] of jolts) {
    const samples = series.get(boat)!;
    // The latest sample at or before t, or null when t lies before the first.
    const heelAt = (t: number) => samples.filter((sample) => sample.t <= t).at(-1)?.heel ?? null;
    const { list: kept } = calibrateBoat(list, heelAt);
    // The boat's id is in both arrays so that a failure names the boat; calibration must keep
    // every jolt.
    expect([boat, kept.length]).toEqual([boat, list.length]);
    expect(Math.abs(kept[0]!.off)).toBeLessThan(1.5);
  }
});
