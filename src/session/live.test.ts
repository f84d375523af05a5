import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { makeProjector } from '#base/geo';
import { LiveFeed, type LiveHooks } from './live';
import {
  type FollowEvent,
  type FollowMode,
  followClock,
  followTarget,
  lagUpdate,
  nextMode,
  revisionOffset,
} from './live/rules';
import { Tracks } from './tracks';

/**
 * Months count from zero here, so 5 is June.
 */
const NOON = Date.UTC(2024, 5, 1, 12);
const MINUTE = 60_000;

beforeEach(() => {
  // The fake timers replace `Date` as well, so the feed's clock, the server times and the poll
  // timer all move together.
  vi.useFakeTimers({ now: NOON });
});
afterEach(() => {
  vi.useRealTimers();
});

/** A session on a service whose clock is the device's; boats send a fix right up to now unless `silent`. */
function session({ lastFix = NOON, hooks = {} as LiveHooks } = {}) {
  // Read anew at each request, so a change takes effect from the next answer on.
  const server = {
    status: 'active',
    idle: false,
    lastFix,
    silent: false,
    down: false,
    unknown: [] as string[],
  };
  const page = { hidden: false };
  const reads: string[] = [];
  const tracks = {
    edge: lastFix,
    era: 0,
    // Ignores the answer and puts the edge one second behind now. A silent server leaves the edge
    // where it was and reports no newest fix.
    applyTail() {
      if (!server.silent) tracks.edge = Date.now() - 1000;
      return { newest: server.silent ? null : tracks.edge, unknown: server.unknown };
    },
  };
  const api = {
    async json<Answer>(path: string): Promise<Answer> {
      // The path is noted before the failure, so reads that fail count too.
      reads.push(path);
      if (server.down) throw new Error('no network');
      // Every path but the tail's gets one joint answer, which serves both `/bounds` and
      // `/status`.
      const answer = path.startsWith('/window')
        ? { boats: {}, to_ms: Date.now() }
        : {
            status: server.status,
            idle: server.idle,
            last_fix_ms: server.lastFix,
            server_time_ms: Date.now(),
          };
      return answer as Answer;
    },
  };
  const ends: string[] = [];
  const feed = new LiveFeed({
    api,
    tracks,
    st: { status: 'active', idle: false, lastFix, skew: 0 },
    hooks: { onEnd: (reason) => ends.push(reason), onUnheard: () => ends.push('unheard'), ...hooks },
    hidden: () => page.hidden,
  });
  return { feed, server, page, reads, tracks, ends };
}

const tails = (reads: string[]) => reads.filter((path) => path.startsWith('/window'));

describe('live feed', () => {
  test('a fix five minutes old is live, an older one is checked every minute', async () => {
    const fresh = session({ lastFix: NOON - 5 * MINUTE });
    fresh.feed.start();
    expect(fresh.feed.live).toBe(true);
    fresh.feed.stop();

    const old = session({ lastFix: NOON - 5 * MINUTE - 1 });
    old.feed.start();
    expect(old.feed.live).toBe(false);
    old.server.lastFix = NOON + MINUTE;
    await vi.advanceTimersByTimeAsync(MINUTE);
    expect(old.reads).toEqual(['/bounds', '/status']);
    expect(old.feed.live).toBe(true);
    // `goLive` was called from within a quiet poll, where `step` returns at once because `polling`
    // is still set. The first tail read therefore waits for the next regular poll, three seconds
    // later.
    await vi.advanceTimersByTimeAsync(3000);
    expect(tails(old.reads)).toHaveLength(1);
  });

  test('reads the tail every three seconds and the rest at its own pace', async () => {
    const hooks = { onRoster: vi.fn(), onBins: vi.fn(), onJolts: vi.fn() };
    const { feed, reads } = session({ hooks });
    feed.start();
    await vi.advanceTimersByTimeAsync(MINUTE);
    expect(reads[0]).toBe(`/window?from=${NOON - 30_000}&step=1`);
    // Polls at 0, 3, ... 60 s make 21 tail reads, and the jolts hook runs with each of them.
    expect(feed.count).toEqual({ tail: 21, status: 2, bounds: 0, jolts: 21 });
    expect(hooks.onRoster).toHaveBeenCalledTimes(2);
    expect(hooks.onBins).toHaveBeenCalledTimes(1);
    // The lag is taken before the new answer is merged: the edge was set one second behind the
    // previous poll, three seconds ago, which gives 4000.
    expect(feed.lag).toBeGreaterThan(3000);
  });

  test('an unknown boat has the roster read at once, but never twice at the same time', async () => {
    let finish = () => {};
    const onRoster = vi.fn(() => new Promise<void>((done) => (finish = done)));
    const { feed, server } = session({ hooks: { onRoster } });
    server.unknown = ['new'];
    feed.start();
    await vi.advanceTimersByTimeAsync(4000);
    // The poll at 6 s finds `newer` while the first roster read still hangs. The wish stays in
    // `rosterSoon`, and the poll at 9 s, after `finish`, fulfils it.
    server.unknown = ['new', 'newer'];
    await vi.advanceTimersByTimeAsync(3000);
    expect(onRoster).toHaveBeenCalledTimes(1);
    finish();
    await vi.advanceTimersByTimeAsync(3000);
    expect(onRoster).toHaveBeenCalledTimes(2);
  });

  test('a boat that the roster leaves out does not have it read at every poll', async () => {
    const onRoster = vi.fn();
    const { feed, server } = session({ hooks: { onRoster } });
    server.unknown = ['hidden'];
    feed.start();
    // Stops before the regular roster read is due, so a second call could only come from the
    // unknown boat.
    await vi.advanceTimersByTimeAsync(29_000);
    expect(onRoster).toHaveBeenCalledTimes(1);
  });

  test('a failed read or hook does not stop it', async () => {
    const { feed, server, reads } = session({
      hooks: {
        onJolts: () => Promise.reject(new Error('jolts')),
        onBins: () => {
          throw new Error('bins');
        },
      },
    });
    server.down = true;
    feed.start();
    await vi.advanceTimersByTimeAsync(10_000);
    server.down = false;
    await vi.advanceTimersByTimeAsync(2 * MINUTE);
    // 130 seconds hold 44 polls, the failed ones included, so a loop that broke or paused would
    // fall short.
    expect(tails(reads).length).toBeGreaterThan(40);
    expect(feed.live).toBe(true);
  });

  test('a hidden page reads nothing, then the whole gap', async () => {
    const { feed, page, reads, tracks, ends } = session();
    feed.start();
    await vi.advanceTimersByTimeAsync(1000);
    page.hidden = true;
    // Emptied in place, because the service goes on writing to this same array.
    reads.length = 0;
    const edge = tracks.edge;
    await vi.advanceTimersByTimeAsync(20 * MINUTE);
    expect(reads).toEqual([]);
    page.hidden = false;
    await vi.advanceTimersByTimeAsync(3000);
    expect(tails(reads)).toEqual([`/window?from=${edge - 30_000}&step=1`]);
    // The newest fix is over 20 minutes old at this poll, yet silence is judged only after the
    // tail read has brought a newer one.
    expect(ends).toEqual([]);
  });

  test('silence ends live mode until the boats are back', async () => {
    const { feed, server, ends } = session();
    feed.start();
    server.silent = true;
    await vi.advanceTimersByTimeAsync(16 * MINUTE);
    expect(ends).toEqual(['silent']);
    server.silent = false;
    // Quiet polls don't read the tail. They learn of the return only from the last fix in the
    // `/bounds` answer.
    server.lastFix = Date.now();
    await vi.advanceTimersByTimeAsync(2 * MINUTE);
    expect(feed.live).toBe(true);
    expect(ends).toEqual(['silent']);
  });

  test('a quarter of an hour without an answer ends live mode, counted anew when a hidden page is shown', async () => {
    const { feed, server, page, ends } = session();
    feed.start();
    await vi.advanceTimersByTimeAsync(1000);
    server.down = true;
    await vi.advanceTimersByTimeAsync(10 * MINUTE);
    // A hidden step clears `unheardSince`, so the ten minutes before it don't add to the fourteen
    // after it.
    page.hidden = true;
    await vi.advanceTimersByTimeAsync(60 * MINUTE);
    page.hidden = false;
    await vi.advanceTimersByTimeAsync(14 * MINUTE);
    expect(ends).toEqual([]);
    await vi.advanceTimersByTimeAsync(2 * MINUTE);
    expect(ends).toEqual(['unheard']);

    server.down = false;
    server.lastFix = Date.now();
    await vi.advanceTimersByTimeAsync(MINUTE);
    expect(feed.live).toBe(true);

    // The session ends while the service cannot be reached: that is told once it answers again.
    server.down = true;
    await vi.advanceTimersByTimeAsync(17 * MINUTE);
    Object.assign(server, { down: false, status: 'ended' });
    await vi.advanceTimersByTimeAsync(2 * MINUTE);
    // `stop` itself calls no hook. The final `stopped` comes from `tellMissedEnd`, which runs
    // before it in the quiet poll.
    expect([ends, feed.stopped]).toEqual([['unheard', 'unheard', 'stopped'], true]);
  });

  test('an answer asked for before a sail cut does not bring back what the cut has hidden', async () => {
    const meta = { start: NOON - 60 * MINUTE, end: NOON };
    const tracks = new Tracks(null, makeProjector(55, 21), meta, [{ id: 'a' }]);
    // Holds the resolver of the pending request, so the test decides when the answer arrives.
    let answer = (_win: unknown) => {};
    const json = <Answer>() => new Promise<Answer>((resolve) => (answer = resolve as typeof answer));
    const st = { status: 'active', idle: false, lastFix: NOON, skew: 0 };
    const feed = new LiveFeed({ api: { json }, tracks, st, hidden: () => false });
    feed.start();
    meta.end = NOON - 10 * MINUTE;
    // The tail request is already under way. `readTail` noted `era` before asking and drops the
    // answer if it has changed since.
    await tracks.resetAll({ boats: {} });
    answer({ boats: { a: [[NOON, 21, 55]] }, to_ms: NOON });
    // Ends before the next poll at three seconds, so only the late answer could have changed the
    // tracks.
    await vi.advanceTimersByTimeAsync(1000);
    expect([tracks.hasData('a'), tracks.edge]).toEqual([false, NOON - 10 * MINUTE]);
    feed.stop();
  });

  test('a stopped session is never read again', async () => {
    const { feed, server, reads, ends } = session();
    feed.start();
    server.status = 'finished';
    await vi.advanceTimersByTimeAsync(MINUTE);
    expect(ends).toEqual(['stopped']);
    reads.length = 0;
    await vi.advanceTimersByTimeAsync(10 * MINUTE);
    expect(reads).toEqual([]);
  });

  test('an answer that comes after the stop is dropped', async () => {
    const onTail = vi.fn();
    const { feed } = session({ hooks: { onTail } });
    feed.start();
    // The request has gone out by now, but its answer is handled only once the clock is advanced,
    // when `live` is already false.
    feed.stop();
    await vi.advanceTimersByTimeAsync(MINUTE);
    expect(onTail).not.toHaveBeenCalled();
  });
});

test('the lag rises at once and falls slowly', () => {
  expect(lagUpdate(null, 4000)).toBe(4000);
  expect(lagUpdate(4000, 9000)).toBe(9000);
  // A fall covers only 1000 of the 5000 between the two.
  expect(lagUpdate(9000, 4000)).toBe(8000);
  // A sample as large as 70 s is ignored.
  expect(lagUpdate(4000, 70_000)).toBe(4000);
});

test('the following clock eases toward its target and never passes the edge', () => {
  // Without a known lag the target is 5500 ms back. In the next case the edge at 90,000 caps it.
  expect(followTarget(100_000, null, 200_000)).toBe(94_500);
  expect(followTarget(100_000, 1000, 90_000)).toBe(90_000);
  // A target 20 s off is jumped to. Nearer ones change only the pace: 100 ms of real time move the
  // clock 150 when it is behind and 75 when it is ahead, so it doesn't run backwards.
  expect(followClock(0, 100, 20_000, 30_000)).toBe(20_000);
  expect(followClock(1000, 100, 2000, 30_000)).toBe(1150);
  expect(followClock(1000, 100, 500, 30_000)).toBe(1075);
  expect(followClock(1000, 100, 2000, 1050)).toBe(1050);
  // A negative time step leaves the clock where it is.
  expect(followClock(1000, -100, 2000, 30_000)).toBe(1000);
});

// A seek that lands 3000 ms short of the target follows again, one 5000 short doesn't. Playback
// that merely reaches the target must come within 500: 9500 follows, 9400 stays free.
test.each<[FollowMode, FollowEvent, FollowMode]>([
  ['off', { type: 'live', follow: true }, 'follow'],
  ['off', { type: 'live', follow: false }, 'free'],
  ['free', { type: 'live', follow: true }, 'free'],
  ['off', { type: 'tap' }, 'off'],
  ['free', { type: 'tap' }, 'follow'],
  ['follow', { type: 'pause' }, 'free'],
  ['free', { type: 'seek', t: 7000, target: 10_000 }, 'follow'],
  ['follow', { type: 'seek', t: 5000, target: 10_000 }, 'free'],
  ['free', { type: 'reach', t: 9400, target: 10_000 }, 'free'],
  ['free', { type: 'reach', t: 9500, target: 10_000 }, 'follow'],
  ['follow', { type: 'ended' }, 'off'],
])('%s, then %o: %s', (mode, event, next) => {
  expect(nextMode(mode, event)).toBe(next);
});

test('a boat glides to a corrected position only when that is near', () => {
  // The offset is the first position minus the second. A shift of 0.03 is too small to glide over
  // and one of 30 too large, so both give null.
  expect(revisionOffset({ x: 2, z: 0 }, { x: 0, z: 0 })).toEqual({ dx: 2, dz: 0 });
  expect(revisionOffset({ x: 0.03, z: 0 }, { x: 0, z: 0 })).toBeNull();
  expect(revisionOffset({ x: 30, z: 0 }, { x: 0, z: 0 })).toBeNull();
});
