/*
 * Holds the board that a test service answers against the recording, which is read directly from
 * its files so that the expected values don't come from the service. One service and one recording
 * are shared by all the tests. Recorded times count from the recording's start and the board is
 * asked in epoch ms, so `boardAt` converts from seconds after the gun.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestService } from '../../tests/service';
import { type Recording, readRecording } from '../recording';
import { madeData } from '../server';

let service: TestService;
let recording: Recording;
beforeAll(async () => {
  service = await TestService.start();
  recording = await readRecording(madeData.dataDir);
});
afterAll(() => service.stop());

interface Row {
  boat_id: string;
  rank: number;
  status: string;
  leg: number;
  progress_m: number;
  gap_m: number;
  gap_s: number;
  finish?: { elapsed_s: number };
  splits: { mark: string; lap: number; t_ms: number }[];
}

const SECOND = 1000;
const start = async () => (await service.read('/sessions/trakai-race/bounds')).started_at_ms as number;
/** The board so many seconds after the gun. */
async function boardAt(seconds: number) {
  const at = (await start()) + recording.race.gun_ms + seconds * SECOND;
  return (await service.read(`/sessions/trakai-race/board?at=${at}`)).board;
}

test('the results are the race’s own', async () => {
  const { boats, phase, confirmed, events } = await boardAt(30 * 60);
  // Sorted by elapsed time, so that the comparison below checks the order of the boats as well as
  // their seconds.
  const official = Object.entries(recording.race.boats)
    .map(([boat, { finish }]) => [boat, finish!.elapsed_ms / SECOND] as const)
    .sort(([, a], [, b]) => a - b);
  expect({ phase, confirmed }).toEqual({ phase: 'finished', confirmed: true });
  expect(boats.map((row: Row) => [row.boat_id, row.finish!.elapsed_s])).toEqual(official);
  expect(boats[1].gap_s).toBeCloseTo(official[1]![1] - official[0]![1], 1);
  expect(events.filter(({ kind }: { kind: string }) => kind === 'finish')).toHaveLength(official.length);
});

test('on the way, places follow the legs and nothing is told ahead', async () => {
  const gun = (await start()) + recording.race.gun_ms;
  for (let seconds = 60; seconds < 1500; seconds += 180) {
    const { boats, t_ms } = await boardAt(seconds);
    expect(boats).toHaveLength(12);
    for (const [i, row] of boats.entries() as Iterable<[number, Row]>) {
      // Taking `gun_ms` off the gun's epoch time leaves the recording's start, which makes these
      // epoch ms like the splits.
      const rounded = recording.race.boats[row.boat_id]!.rounded_ms.map(
        (t) => t + gun - recording.race.gun_ms,
      );
      const sailed = rounded.filter((t) => t <= t_ms);
      expect(row.splits.map((split) => split.t_ms)).toEqual(sailed);
      // Splits are checked for every boat, but leg, rank and gap only for those still racing.
      if (row.status !== 'racing') continue;
      // Legs count from 1: with two marks rounded, a boat is on leg 3.
      expect(row.leg).toBe(sailed.length + 1);
      expect(row.rank).toBe(i + 1);
      if (i > 0 && boats[i - 1].status === 'racing')
        expect(row.gap_m).toBeGreaterThanOrEqual(boats[i - 1].gap_m);
    }
  }
});

test('whoever has rounded a mark is placed before those who have not', async () => {
  const { gun_ms, boats } = recording.race;
  for (const rounded of Object.values(boats).flatMap((race) => race.rounded_ms)) {
    const legs = (await boardAt((rounded - gun_ms) / SECOND + 1)).boats.map((row: Row) => row.leg);
    // `toSorted` copies; sorting in place would compare the list with itself and always pass.
    // Boats on the same leg may stand in any order here.
    expect(legs).toEqual(legs.toSorted((a: number, b: number) => b - a));
  }
});

test('a boat sails on while its phone is silent', async () => {
  const { gun_ms, boats } = recording.race;
  const [silence] = Object.entries(boats).flatMap(([boat, { started_ms, rounded_ms }]) => {
    const times = recording.fixes[boat]!.map(([t]) => t).filter((t) => t > started_ms!);
    // The last fix before a gap of more than 30 s. For a boat's final fix the difference is NaN,
    // which is never greater, so the end of the recording is no silence.
    const last = times.find((t, i) => times[i + 1]! - t > 30 * SECOND);
    const rounded = rounded_ms.find((t) => last && t > last);
    return last && rounded ? [{ boat, last, rounded }] : [];
  });
  const toMark = async (t: number) => {
    // Undoes the conversion in `boardAt`, so `t` is a time from the recording's start.
    const { boats } = await boardAt((t - gun_ms) / SECOND);
    return boats.find((row: Row) => row.boat_id === silence!.boat).dist_next_m;
  };
  const { last, rounded } = silence!;
  // A boat held at its last fix would keep its distance; a second before the rounding, less than
  // half may be left.
  expect(await toMark(rounded - SECOND)).toBeLessThan((await toMark(last)) / 2);
});

test('the lead does not change hands with every wave', async () => {
  const leaders: string[] = [];
  for (let seconds = 60; seconds < 600; seconds += 6) leaders.push((await boardAt(seconds)).boats[0].boat_id);
  // The first leader counts as a change too, since nothing stands before it: 90 boards may show at
  // most 13 real changes.
  expect(leaders.filter((one, i) => one !== leaders[i - 1]).length).toBeLessThan(15);
});

test('after the gun the ladder tells who was on the line', async () => {
  const gun = await boardAt(0);
  const after = await boardAt(25);
  // The ladder must stay as it was at the gun, though the boats have sailed on for 25 s.
  expect(after.ladder).toEqual(gun.ladder);
  expect(after.ladder.rows.length).toBeGreaterThan(0);
  expect(after.ladder.rows.some((row: { over: boolean }) => row.over)).toBe(false);
});

test('a training ranks nobody; a session on the water tells no more than has happened', async () => {
  const as = await service.signIn('coach');
  const training = await service.read('/sessions/trakai-members/board', { as });
  expect(training.training).toBe(true);
  expect(training.board.boats.length).toBeGreaterThan(10);
  expect(training.board.boats[0]).not.toHaveProperty('rank');
  const ahead = await service.read(`/sessions/trakai-live/board?at=${service.now + 3_600_000}`);
  // Asked for an hour ahead, the board stops at the service's own clock.
  expect(ahead.board.t_ms).toBe(service.now);
  // The same training without signing in is refused.
  expect((await service.ask('GET', '/sessions/trakai-members/board')).status).toBe(403);
});
