/*
 * Drives a real Keeper, with real preferences and a real GhostStore, against a mocked `fetch` that
 * keeps one account's game in `blob`. Fake timers stand in for the gathering delay, so a test
 * moves the clock to let saves go out. `notes` is the page's localStorage, while the map given to
 * `signIn` holds the device's ghosts. Calls of `signIn` within one test that share both act as
 * successive visits of one device.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { GhostStore } from '#race/sim/ghost';
import type { Game } from '../game';
import { loadPrefs } from '../prefs';
import { Keeper } from './keeper';

/** What the relay holds, and how it answers. */
let blob: Record<string, unknown> | null;
let status: number;
const relay = vi.fn(async (_: string, { method, body }: RequestInit) => {
  if (status === 200 && method === 'PUT') blob = JSON.parse(String(body));
  return new Response(JSON.stringify({ blob }), { status });
});
const writes = () => relay.mock.calls.filter(([, { method }]) => method === 'PUT').length;

/** What the page notes of its account. */
const notes = new Map<string, string>();

beforeEach(() => {
  vi.useFakeTimers();
  notes.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => notes.get(key) ?? null,
    setItem: (key: string, value: string) => void notes.set(key, value),
  });
  vi.stubGlobal('fetch', relay);
  relay.mockClear();
  blob = null;
  status = 200;
});

/** `stored`: what the device has kept of earlier visits. */
function signIn(stored = new Map<string, string>()) {
  const { prefs } = loadPrefs(new URLSearchParams());
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
  };
  const game = {
    prefs,
    ghosts: new GhostStore(storage),
    sheets: { open: 'menu', redraw() {} },
    running: false,
    // `keeper` is declared further down, which works because this runs only after the constructor
    // has returned.
    savePrefs: () => keeper.changed(),
  } as unknown as Game;
  const onRefused = vi.fn();
  // Equal to the current choices, so none counts as newer than the account's, unless `notes` holds
  // earlier choices of this user, which then take precedence.
  const keeper = new Keeper(game, { token: 'token', user: 'u', before: { ...prefs }, onRefused });
  return { game, keeper, onRefused };
}

test('changes in a row are sent once, and nothing when nothing changed', async () => {
  const { game, keeper } = signIn();
  await vi.runAllTimersAsync();
  expect(writes()).toBe(1);
  game.prefs.ai = 1;
  keeper.changed();
  await vi.advanceTimersByTimeAsync(1000);
  game.prefs.ai = 2;
  keeper.changed();
  // That is 3900 ms after the first change but 2900 after the second: each `changed` restarts the
  // 3000 ms wait.
  await vi.advanceTimersByTimeAsync(2900);
  expect(writes()).toBe(1);
  await vi.advanceTimersByTimeAsync(200);
  expect(writes()).toBe(2);
  expect(blob).toMatchObject({ prefs: { ai: 2 } });
  relay.mockClear();
  keeper.changed();
  await vi.runAllTimersAsync();
  // Not even a read goes out, since the game's text still equals what was noted after the last
  // save.
  expect(relay).not.toHaveBeenCalled();
});

test('under way a player gets the ghosts at once, and the settings ashore', async () => {
  blob = { v: 1, prefs: { cam: 'top', ai: 2 }, ghosts: { course: { bestTime: 90 } } };
  const { game, keeper } = signIn();
  // Set before the constructor's save reaches its first step, which waits for a microtask. That
  // step then merges the ghosts but leaves the choices alone.
  game.running = true;
  await vi.runAllTimersAsync();
  expect(game.ghosts.get('course')).toEqual({ bestTime: 90 });
  expect(game.prefs).toMatchObject({ cam: 'chase', ai: 5 });
  // The device is still behind, so its `before` still says 5: 7 counts as a newer choice and beats
  // the account's 2, while the untouched `cam` yields to 'top'.
  game.prefs.ai = 7;
  game.running = false;
  keeper.ashore();
  await vi.runAllTimersAsync();
  expect(game.prefs).toMatchObject({ cam: 'top', ai: 7 });
  expect(blob).toMatchObject({ prefs: { cam: 'top', ai: 7 } });
});

test.each([true, false])(
  'a game deleted on another device stays deleted, but for what is sailed after it; noted with its times: %s',
  async (hasTimes) => {
    const device = new Map<string, string>();
    const first = signIn(device);
    first.game.ghosts.write({ home: { bestTime: 90 }, lake: { bestTime: 80 } });
    await vi.runAllTimersAsync();
    expect(blob).toMatchObject({ ghosts: { home: { bestTime: 90 }, lake: { bestTime: 80 } } });
    // Without noted times the Keeper takes them from the device's own ghosts, which must lead to
    // the same result.
    if (!hasTimes) {
      for (const [key, note] of notes) {
        const { user, prefs } = JSON.parse(note);
        notes.set(key, JSON.stringify({ user, prefs }));
      }
    }

    blob = null;
    // `rest` waits for the save that the constructor began, without moving the clock.
    await signIn(device).keeper.rest();
    const { game, keeper } = signIn(device);
    game.running = true;
    await vi.runAllTimersAsync();
    game.running = false;
    keeper.ashore();
    await vi.runAllTimersAsync();
    expect(blob).toBeNull();
    // Against the noted 90 and 80, `home` is no faster, `lake` is, and `bay` has no earlier time,
    // so only the last two go to the account.
    game.ghosts.write({ ...game.ghosts.all(), lake: { bestTime: 70 }, bay: { bestTime: 60 } });
    keeper.changed();
    await vi.runAllTimersAsync();
    // The account has a game again, so only the noted `deleted` times keep `home` out on this
    // visit.
    await signIn(device).keeper.rest();
    expect(blob).toMatchObject({ v: 1 });
    expect(blob!.ghosts).toEqual({ lake: { bestTime: 70 }, bay: { bestTime: 60 } });
    expect(Object.keys(game.ghosts.all())).toEqual(['home', 'lake', 'bay']);
  },
);

test('a game deleted twice stays deleted, though slower times were saved between', async () => {
  const device = new Map<string, string>();
  signIn(device).game.ghosts.write({ home: { bestTime: 90 } });
  await vi.runAllTimersAsync();
  blob = null;
  await signIn(device).keeper.rest();
  // Another device saves a slower time. This one must go on noting its own 90: had it noted 95,
  // its 90 would look newly sailed after the second deletion.
  blob = { v: 1, prefs: {}, ghosts: { home: { bestTime: 95 } } };
  await signIn(device).keeper.rest();
  blob = null;
  await signIn(device).keeper.rest();
  expect(blob).toBeNull();
});

test('what was sailed without a network after a deletion is saved at the next visit', async () => {
  const device = new Map<string, string>();
  const { game } = signIn(device);
  game.ghosts.write({ home: { bestTime: 90 } });
  await vi.runAllTimersAsync();
  blob = null;
  // No `changed` follows, so this visit sends nothing. The next one finds `bay` by comparing the
  // stored ghosts with the noted times.
  game.ghosts.write({ home: { bestTime: 90 }, bay: { bestTime: 60 } });
  await signIn(device).keeper.rest();
  expect(blob!).toMatchObject({ ghosts: { bay: { bestTime: 60 } } });
  expect(blob!.ghosts).not.toHaveProperty('home');
});

test("a newer game's record is left as it is", async () => {
  const newer = { v: 2, ghosts: ['in a form of its own'] };
  blob = newer;
  const { keeper } = signIn();
  await keeper.finish();
  // Identity is the proof here: a PUT would have put a freshly parsed object in its place.
  expect(blob).toBe(newer);
});

test('a refused sign-in is told, a lost connection is not', async () => {
  status = 503;
  const { keeper, onRefused } = signIn();
  await vi.runAllTimersAsync();
  expect(onRefused).not.toHaveBeenCalled();
  status = 401;
  // The failed save noted nothing as known, so this asks the relay again although the game is the
  // same.
  keeper.changed();
  await vi.runAllTimersAsync();
  expect(onRefused).toHaveBeenCalledOnce();
});
