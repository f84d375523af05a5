import { createHash } from 'node:crypto';
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeAll, expect, test } from 'vitest';
import { angDiff, makeProjector } from '#base/geo';
import { calibrateBoat, parseJolts } from '#session/jolts';
import { findManoeuvres } from '#session/manoeuvres';
import type { TrackSample } from '#session/types';
import { type Fix, type Recording, readRecording } from '../service/recording';
import { make } from './session';
import { lakeGalve } from './session/lake';
import { sampleSession } from './site/data';

let sample: string;
let recording: Recording;
const series = new Map<string, TrackSample[]>();

beforeAll(async () => {
  sample = await sampleSession();
  recording = await readRecording(sample);
  const projector = makeProjector(...recording.center);
  for (const [boat, fixes] of Object.entries(recording.fixes)) {
    series.set(
      boat,
      fixes.map((fix) => sampleOf(fix, projector.toXZ(fix[2], fix[1]))),
    );
  }
});

function sampleOf([t, , , sog, cog, heel, pitch, , hdg]: Fix, [x, z]: [number, number]): TrackSample {
  return { t, x, z, sog: sog!, cog: cog!, hdg: hdg ?? null, heel: heel ?? null, pitch: pitch ?? null };
}

const optimists = () =>
  recording.boats.filter(({ boat_id, row }) => row.boat_type === 'optimist' && recording.fixes[boat_id]);

test('every run writes the same bytes', { timeout: 120_000 }, async () => {
  const again = await mkdtemp(join(tmpdir(), 'session-'));
  await make(again);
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
  const [windward, leeward] = recording.course.marks.map(({ boat_id }) => series.get(boat_id)!);
  for (const { boat_id } of optimists()) {
    const race = recording.timelines[boat_id]!.find(({ kind }) => kind === 'race')!;
    const sailed = series.get(boat_id)!.filter(({ t }) => t >= race.t0_ms && t <= race.t1_ms);
    const speeds = sailed.map(({ sog }) => sog!).sort((a, b) => a - b);
    expect(speeds[speeds.length >> 1]).toBeGreaterThan(1.3);
    expect(speeds.at(-1)).toBeLessThan(3.5);
    // One boat's phone sleeps through a part of the race.
    if (boat_id === 'pol-2041') continue;
    expect([boat_id, portRoundings(sailed, windward!)]).toEqual([boat_id, 2]);
    expect([boat_id, portRoundings(sailed, leeward!)]).toEqual([boat_id, 1]);
  }
});

/** How often a boat has gone round a mark, leaving it to port, within 25 m of it. */
function portRoundings(sailed: TrackSample[], mark: TrackSample[]): number {
  const at = new Map(mark.map((sample) => [sample.t, sample]));
  let rounded = 0;
  let swept = 0;
  let last: number | null = null;
  for (const { t, x, z } of sailed) {
    const { x: mx, z: mz } = at.get(t)!;
    const bearing = (Math.atan2(x - mx, mz - z) * 180) / Math.PI;
    if (Math.hypot(x - mx, z - mz) > 25) {
      if (swept < -160) rounded++;
      swept = 0;
      last = null;
    } else {
      swept += last === null ? 0 : angDiff(last, bearing);
      last = bearing;
    }
  }
  return rounded;
}

test('the finder sees the tacks and gybes that were sailed in the race', async () => {
  const sailed: { boat: string; kind: string; t_ms: number }[] = JSON.parse(
    await readFile(join(folder, 'first', 'manoeuvres.json'), 'utf8'),
  );
  const wind = recording.stations[0]!.readings;
  const windAt = (t: number) => wind.findLast(([at]) => at <= t)![1];
  let [seen, all, invented] = [0, 0, 0];
  for (const { boat_id } of optimists()) {
    const race = recording.timelines[boat_id]!.find(({ kind }) => kind === 'race')!;
    const inRace = (t: number) => t >= race.t0_ms && t <= race.t1_ms;
    const found = findManoeuvres(series.get(boat_id)!, windAt).filter(
      ({ t, kind }) => inRace(t) && kind !== 'turn',
    );
    const real = sailed.filter(({ boat, t_ms }) => boat === boat_id && inRace(t_ms));
    const near = (t: number, kind: string, others: { t: number; kind: string }[]) =>
      others.some((one) => one.kind === kind && Math.abs(one.t - t) < 12_000);
    all += real.length;
    seen += real.filter(({ t_ms, kind }) => near(t_ms, kind, found)).length;
    invented += found.filter(
      ({ t, kind }) =>
        !near(
          t,
          kind,
          real.map((one) => ({ ...one, t: one.t_ms })),
        ),
    ).length;
  }
  // It takes two turns close together, as at a mark, for one.
  expect(all).toBeGreaterThan(150);
  expect(seen / all).toBeGreaterThan(0.75);
  expect(invented / all).toBeLessThan(0.03);
});

test('the heel at 20 Hz fits the heel by the second', () => {
  const jolts = parseJolts({ boats: recording.jolts });
  expect(jolts.size).toBeGreaterThan(8);
  for (const [boat, list] of jolts) {
    const samples = series.get(boat)!;
    const heelAt = (t: number) => samples.findLast((sample) => sample.t <= t)?.heel ?? null;
    const { list: kept } = calibrateBoat(list, heelAt);
    expect([boat, kept.length]).toEqual([boat, list.length]);
    expect(Math.abs(kept[0]!.off)).toBeLessThan(1.5);
  }
});
