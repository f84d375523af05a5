/*
 * Checks the two halves of playback without a page: `playRule`, folded over a list of events,
 * decides whether the replay plays, and `advance` moves the clock by wall time and speed.
 */
import { expect, test } from 'vitest';
import type { Span } from '#base/span';
import type { FollowMode } from '#session/live/rules';
import type { PlaybackClock } from '#session/types';
import { advance, type PlayEvent, playRule } from './playrule';

test('the replay plays after every move, except after the viewer’s own pause', () => {
  const after = (...events: PlayEvent[]) =>
    events.reduce(playRule, { playing: false, userPaused: false, held: false });

  expect(after('load')).toEqual({ playing: true, userPaused: false, held: false });
  expect(after('load', 'hold')).toEqual({ playing: true, userPaused: false, held: true });
  expect(after('load', 'hold', 'seek').held).toBe(true);
  expect(after('load', 'hold', 'release')).toEqual({ playing: true, userPaused: false, held: false });

  const paused = { playing: false, userPaused: true, held: false };
  // The pause sets `userPaused`, and seek, hold and release keep it, so `playing` stays false
  // until a user-play.
  expect(after('load', 'user-pause', 'seek', 'hold', 'release')).toEqual(paused);
  expect(after('user-pause', 'user-play')).toEqual({ playing: true, userPaused: false, held: false });
});

test('the clock advances to the end, around a loop, or waits', () => {
  const run = (change: Partial<PlaybackClock>, span: Span | null, live: FollowMode) => {
    const clock = { t: 9000, playing: true, speed: 2, userPaused: false, wait: false, ...change };
    // A quarter second at speed 2 is 500 ms, so 9000 becomes 9500; at speed 16 it is 4000 ms, and
    // 13000 is cut to the end, 10000.
    advance(clock, 0.25, 10_000, span, live);
    return [clock.t, clock.playing];
  };
  expect(run({}, null, 'off')).toEqual([9500, true]);
  expect(run({ speed: 16 }, null, 'off'), 'stops at the end').toEqual([10_000, false]);
  expect(run({ speed: 16 }, null, 'free'), 'rests where a live session still grows').toEqual([10_000, true]);
  // 9500 is 200 past the loop's end at 9300, so the clock goes on 200 after its start, at 7200.
  expect(run({}, [7000, 9300], 'off'), 'loops').toEqual([7200, true]);
  expect(run({ wait: true }, null, 'off'), 'a clip loads').toEqual([9000, true]);
  expect(run({}, null, 'follow'), 'live follow has the clock').toEqual([9000, true]);
  expect(run({ playing: false }, null, 'off')).toEqual([9000, false]);
});
