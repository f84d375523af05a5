/*
 * Takes a recorded session from `loadSession` through `overviewFor` and `prepareRun` to a stepped
 * `Race`, against one local test service and one lake map shared by the tests. `open` does the
 * loading and hands back `sail`, which prepares a run; `stepTo` then drives race and recording
 * together. Fetch is replaced before each test, so requests starting with `./` are answered here
 * and the others go out to the service. Service faults, `venues` and the call log of `reads`
 * outlive a single step, so faults are deleted after each test and call counts start with a
 * `mockClear`.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { makeProjector } from '#base/geo';
import { WHILE_WAITING } from '#base/tryagain';
import { DT } from '#race/sim/constants';
import { Race } from '#race/sim/race';
import type { WaterMap } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import { TestService } from '../../../tests/service';
import { lakeGalve } from '../../../tools/session/lake';
import { followRecording } from './follow';
import { overviewFor } from './overview';
import { newMe, stepMe } from './ownstats';
import { sailedStats } from './results';
import { prepareRun, type RunWish, type SessionRun } from './run';
import { land, seekRun } from './seek';
import { loadSession, raceable } from './session';

const MINUTE = 60_000;
const GALVE = {
  id: 'trakai',
  v: 4,
  file: 'trakai.json',
  center: [54.656, 24.936],
  bbox: [24.88, 54.62, 24.99, 54.69],
};

let service: TestService;
let map: WaterMap;
let venues: unknown[] = [GALVE];
/**
 * Taken before any stub is installed: were `reads` to call the global itself, it would call itself
 * without end.
 */
const network = globalThis.fetch;
const reads = vi.fn<typeof fetch>(async (address, init) => {
  if (!String(address).startsWith('./')) return network(address, init);
  return Response.json({ venues: address === './venues/index.json' ? venues : [] });
});

beforeAll(async () => {
  // Nobody waits for what fails here.
  WHILE_WAITING.forMs = 0;
  service = await TestService.start({ faults: true });
  map = lakeGalve().map;
});
beforeEach(() => {
  vi.stubGlobal('fetch', reads);
  vi.stubGlobal('location', { hostname: 'localhost', search: `?api=${service.base}` });
});
afterEach(async () => {
  vi.unstubAllGlobals();
  // A long race blocks this process: only now can it notice which connections the service has closed.
  await sleep(50);
  await service.ask('DELETE', '/_faults');
});
afterAll(() => service.stop());

/**
 * A fault stays until `afterEach` deletes it, so faults within one test add up. The status
 * matters: `readSetup` turns a failed read into null, while `loadSession` gives `sessNotFound` for
 * 404 or 422 and `sessFail` for the rest.
 */
const fail = (match: string, status = 404) =>
  service.ask('POST', '/_faults', { body: { match, kind: 'status', status } });

async function open(id = 'trakai-race', only?: string[]) {
  const session = await loadSession(id, { only });
  const overview = await overviewFor(session, makeProjector(54.656, 24.936));
  const sail = (wish: Partial<RunWish> = {}) => prepareRun(session, overview, { race: false, map, ...wish });
  return { session, overview, sail };
}

/**
 * The recording follows after each step, and `each` sees the state after both. It stops at the
 * first step that reaches `t`, and does nothing if the race is already there.
 */
function stepTo(run: SessionRun, race: Race, t: number, each?: () => void): void {
  while (race.t < t) {
    race.step();
    followRecording(run, race);
    each?.();
  }
}

test('the recorded race is sailed again, by the recorded boats as they did and by another one', async () => {
  const { session, sail } = await open();
  // 31 minutes are 1,860,000 ms, just over the 1,800,000 that `raceable` allows between the gun
  // and the moment asked for.
  expect([raceable(session), raceable(session, session.setup.gunMs! + 31 * MINUTE)]).toEqual([true, false]);
  const run = await sail({ race: true });
  expect(run.windText).toBe('Recorded wind: 11 kn from 237° · Weather stations');
  expect(run.options.course.legs.map(({ kind, dir }) => `${kind} ${dir}`)).toEqual([
    'start up',
    'round up',
    'round down',
    'round up',
    'finish down',
  ]);

  // What the service itself found out about each boat's race; three of them have holes in their recordings.
  const finishes = session.split.fleet.map(({ id }) => {
    const sailed = session.activity!.timelines[id]!.find(({ kind }) => kind === 'race')!;
    return [id, (sailed.t1_ms - session.setup.gunMs!) / 1000] as const;
  });
  expect(run.results).toHaveLength(14);
  for (const [id, finished] of finishes) {
    const result = run.results!.find((one) => one.id === id)!;
    expect(Math.abs(result.finished! - finished), id).toBeLessThanOrEqual(1);
  }

  const race = new Race({ ...run.options, autopilot: 'medium' });
  const me = newMe();
  // Counting ends when the player finishes, so that `me.dist` covers the same stretch as the
  // `sailedStats` call below, which ends at the player's finish time.
  stepTo(run, race, run.endT, () => race.me.p.finished === null && stepMe(me, race.me.st, DT));
  // The race and `recordedResults` time the same boats separately. They can agree within two steps
  // because `sailSecond` sails an eventful second again in steps of `DT`.
  for (const { rec, finishTime } of race.boats) {
    const result = run.results!.find(({ id }) => id === rec?.boatId);
    if (result) expect(Math.abs(finishTime! - result.finished!), result.id).toBeLessThan(2 * DT);
  }
  expect(race.positions()).toHaveLength(15);
  // Results are sorted by finish time, so the last one is the slowest boat; the player may take up
  // to five minutes longer.
  expect(race.me.finishTime).toBeLessThan(run.results!.at(-1)!.finished! + 300);
  const beside = run.tracks.fine.get(run.results![5]!.id);
  const { dist } = sailedStats(beside, run.startMs, run.t0Ms + 1000 * race.me.finishTime!)!;
  expect(Math.abs(me.dist / dist - 1)).toBeLessThan(0.3);
}, 60_000);

test('a free sail goes to any moment and back, and finds every boat where it was', async () => {
  const { session, overview, sail } = await open();
  const { start, end } = session.meta;
  const run = await sail({ at: start + 5 * MINUTE });
  const race = new Race(run.options);
  // A boat without a position stays in the list as null, so two snapshots can be compared entry by
  // entry.
  const fleet = () =>
    race.boats
      .filter(({ rec, scenery }) => rec && !scenery)
      .map(({ recOff, st }) => (recOff ? null : [st.x, st.z]));
  const before = fleet();
  // One phone came to the session later.
  expect(before.filter((boat) => !boat)).toHaveLength(1);
  stepTo(run, race, 7);

  // Counts since the last `mockClear`, so the figures below are totals over all jumps so far, not
  // one per jump.
  const windowsRead = () => reads.mock.calls.filter(([url]) => String(url).includes('step=1')).length;
  reads.mockClear();
  const jump = async (ms: number) => {
    const found = await seekRun(session, run, ms);
    // The race goes on while the recording is read.
    stepTo(run, race, race.t + 3);
    land(run, found, race);
    // The race clock never goes back; `land` moves `t0Ms` instead. Landing at race time 10 sets
    // `t0Ms` ten seconds before the moment found.
    expect(run.t0Ms + race.t * 1000).toBeCloseTo(found.ms, 3);
    expect(
      Math.min(...fleet().map((at) => (at ? Math.hypot(at[0]! - race.me.st.x, at[1]! - race.me.st.z) : 999))),
    ).toBeLessThan(20);
    return found.ms;
  };
  expect(await jump(start + 40 * MINUTE)).toBe(start + 40 * MINUTE);
  expect(fleet().every(Boolean)).toBe(true);
  expect(windowsRead()).toBe(1);
  // A moment past the end is pulled back to one minute before it, which leaves the 60 seconds
  // checked next.
  expect(await jump(end + 5 * MINUTE)).toBe(end - MINUTE);
  expect(run.endT - race.t).toBeCloseTo(60, 3);
  await jump(start + 5 * MINUTE);
  expect(fleet()).toEqual(before);
  expect(windowsRead()).toBe(1);

  // Neither the same sail again nor a race needs to read anything twice.
  await prepareRun(session, overview, { race: true, map });
  expect(windowsRead()).toBe(1);
});

test('a fleet in tow is not taken for one that sails', async () => {
  const { session, overview } = await open();
  const sailedFrom = session.meta.start + 25 * MINUTE;
  // Makes sure that the tow matters: without it the busiest moment falls inside the stretch that
  // is then marked as towing.
  expect(overview.busiest).toBeLessThan(sailedFrom);
  const tow = { t0_ms: 0, t1_ms: sailedFrom, kind: 'towing', source: 'motion' };
  const timelines = Object.fromEntries(session.split.fleet.map(({ id }) => [id, [tow]]));
  const activity = { timelines, rules: { towing: { distance: 'excluded' } } };
  const { busiest, bars } = await overviewFor({ ...session, activity }, overview.tracks.proj);
  expect(busiest).toBe(sailedFrom);
  expect([bars[5]!.n, bars[30]!.n > 10]).toEqual([0, true]);
});

describe('a session with little in it', () => {
  test('without a course is a free sail, from where the race would have started', async () => {
    await fail('/course');
    const { session, sail } = await open();
    expect(raceable(session)).toBe(false);
    const run = await sail({ race: true });
    expect(run.note).toContain('could not be laid');
    // The gun is still known, so `startMs` remains 60 seconds before it; with no course laid, race
    // time 0 moves from the gun to that moment.
    expect([run.options.mode, run.results, run.t0Ms]).toEqual(['free', null, run.startMs]);
    const race = new Race(run.options);
    const nearest = Math.min(
      ...race.boats.slice(1).map(({ st }) => Math.hypot(st.x - race.me.st.x, st.z - race.me.st.z)),
    );
    expect(nearest).toBeLessThan(15);
  });

  test('without stations takes the wind from the fleet, and without that up the first leg', async () => {
    await fail('/wind-at');
    const { sail } = await open();
    const fromFleet = await sail({ race: true });
    expect(fromFleet.windText).toContain('from the fleet');
    expect(Math.abs(fromFleet.options.wind.twd0 - 236)).toBeLessThan(10);
    // Comes on top of the first fault. With no readings left, `layRace` lays the course once for
    // 0°, then again with the wind square to the line it got.
    await fail('/windfield');
    const none = await (await open()).sail({ race: true });
    expect([none.wind, none.windText.slice(0, 7)]).toEqual([null, 'No wind']);
    expect(Math.abs(none.options.wind.twd0 - 236)).toBeLessThan(15);
  });

  test('of one boat is sailed beside that boat', async () => {
    const [boat] = (await open()).session.split.fleet;
    const { session, sail } = await open('trakai-race', [boat!.id]);
    expect(session.split.fleet).toHaveLength(1);
    const run = await sail();
    const [first, ...others] = run.options.recorded;
    expect([first!.boatId, others.every(({ scenery }) => scenery)]).toEqual([boat!.id, true]);
    const { x, z } = first!.pose(0)!;
    expect(Math.hypot(run.options.spawn.x - x, run.options.spawn.z - z)).toBeLessThan(15);
  });

  test('full of nonsense still gives a race that can be stepped', async () => {
    await service.ask('POST', '/_faults', { body: { match: 'trakai-race', kind: 'absurd' } });
    const { sail } = await open();
    const run = await sail({ race: true });
    const race = new Race({ ...run.options, autopilot: 'medium' });
    stepTo(run, race, race.t + 20);
    for (const { st } of race.boats) expect([st.x, st.z, st.v, st.aws].every(Number.isFinite)).toBe(true);
  });
});

describe('what cannot be sailed says why', () => {
  // Gives null when nothing fails, so an unexpected success shows up as a wrong key. Reading `key`
  // rather than testing the class also works after `vi.resetModules`, when `KeyedError` is a
  // different class.
  const key = (trying: Promise<unknown>) =>
    trying.then(
      () => null,
      (error) => error.key,
    );

  test('a session', async () => {
    reads.mockClear();
    // The first id has five characters where six are needed, the second has dots. Both are refused
    // before any request goes out.
    expect([await key(open('five5')), await key(open('dots.are.none'))]).toEqual([
      'sessNotFound',
      'sessNotFound',
    ]);
    expect(reads).not.toHaveBeenCalled();
    expect(await key(open('no-such-session'))).toBe('sessNotFound');
    expect(await key(open('trakai-race', ['nobody']))).toBe('sessNoBoats');
    await fail('/window', 500);
    expect(await key(open())).toBe('sessFail');
  });

  test('a place', async () => {
    const { sail } = await open();
    expect(await key(sail({ map: { ...openWater(), isWater: () => false } }))).toBe('sessNoWater');
    // `./session` is imported afresh so that nothing its modules kept from earlier loads hides the
    // changed `venues`.
    vi.resetModules();
    const { loadSession: loadAgain } = await import('./session');
    venues = [];
    expect(await key(loadAgain('trakai-race'))).toBe('sessFail');
    venues = [{ ...GALVE, v: 1 }];
    expect(await key(loadAgain('trakai-race'))).toBe('sessFar');
    venues = [GALVE];
  });

  test('a start and a jump, which leave everything as it was', async () => {
    const { session, sail } = await open();
    const run = await sail({ at: session.meta.start });
    const race = new Race(run.options);
    // Copied before the failed jump, since `land` writes these fields on the run itself.
    const { t0Ms, endT } = run;
    await fail('/window', 503);
    expect(await key(seekRun(session, run, session.meta.start + 44 * MINUTE))).toBe('sessFail');
    expect(await key((await openedBefore(session)).sail())).toBe('sessFail');
    expect([run.t0Ms, run.endT, race.boats[1]!.recOff]).toEqual([t0Ms, endT, false]);
  });

  // Builds a new overview for a session that is already loaded, so that the failure comes from
  // `prepareRun` and not from loading.
  async function openedBefore(session: Awaited<ReturnType<typeof loadSession>>) {
    const overview = await overviewFor(session, makeProjector(54.656, 24.936));
    return { sail: () => prepareRun(session, overview, { race: false, map }) };
  }
});
