/*
 * Runs syncDecision through a table of situations, each a small patch on one base input in which
 * clock and element agree. A row names its case, the input fields that differ and the part of the
 * verdict that must come out. The shared partial verdicts spell out the recurring outcomes, and a
 * row may spread one and override a field. No row depends on another, since each call gets a
 * merged input and a record of its own.
 */
import { expect, test } from 'vitest';
import { type SyncInput, type SyncVerdict, syncDecision } from './decision';

const T0 = 1_000_000;
/**
 * Longer than every gap and wait in the decision, so time blocks a move only where a case sets a
 * smaller value.
 */
const LONG_AGO = 1e9;

/** A clock at second 10 of a minute's clip, and an element at the same place with all its data. */
const inStep: SyncInput = {
  tClock: T0 + 10_000,
  playing: true,
  speed: 1,
  t0: T0,
  durS: 60,
  vTime: 10,
  vSeeking: false,
  sinceSeekMs: LONG_AGO,
  vReady: 4,
  buffered: null,
  holdMs: 0,
  stallMs: 0,
  scrub: false,
  park: null,
  sinceParkMs: LONG_AGO,
  holding: false,
  aheadS: Number.POSITIVE_INFINITY,
  vPaused: false,
  vEnd: false,
  vStuck: false,
  settling: false,
};

/**
 * Moves the clock alone: with `vTime` left at 10, at(17) means a drift of 7 seconds.
 */
const at = (second: number) => ({ tClock: T0 + second * 1000 });
/**
 * A known but empty list, unlike null, which counts as buffered.
 */
const nothing = { length: 0, start: () => 0, end: () => 0 };
const all = { length: 1, start: () => 0, end: () => 60 };

const playing: Partial<SyncVerdict> = { mode: 'sync', playVideo: true, hold: false, seek: null };
const held: Partial<SyncVerdict> = { mode: 'sync', playVideo: false, hold: true, loading: true, seek: null };
/**
 * The clock runs on while the element waits: given up at second 10, it parks at 10 + 6 = 16, or at
 * 22 at speed 2.
 */
const parked: Partial<SyncVerdict> = { mode: 'behind', playVideo: false, hold: false };

test.each<[string, Partial<SyncInput>, Partial<SyncVerdict>]>([
  ['the first moment', { ...at(0), vTime: 0 }, { mode: 'follow' }],
  ['just before it', at(-0.001), { mode: 'outside', playVideo: false }],
  ['the last moment', { ...at(60), vTime: 60, vEnd: true }, playing],
  ['too fast', { speed: 8 }, { mode: 'slow', playVideo: false }],
  ['too fast, but paused', { speed: 16, playing: false }, { mode: 'sync', playVideo: false }],

  ['a stutter', { vTime: 9.4 }, { mode: 'follow', seek: null }],
  ['too far apart', { vTime: 9 }, { mode: 'sync', seek: 10 }],
  ['three seconds apart, but at speed 4', { vTime: 7, speed: 4 }, { mode: 'follow', rate: 4 }],
  ['just started', { vTime: 9.4, settling: true }, playing],
  ['stuck', { vTime: 9.7, vStuck: true }, { mode: 'sync', seek: 10 }],
  ['too far apart, but moved a moment ago', { vTime: 9, sinceSeekMs: 900 }, playing],
  ['paused elsewhere', { playing: false, vTime: 9.8 }, { seek: 10, playVideo: false, hold: false }],

  ['nothing to play', { vReady: 2 }, held],
  ['held, and little came', { vReady: 3, holding: true, aheadS: 1.5 }, held],
  ['held, and enough came', { vReady: 3, holding: true, aheadS: 2 }, { hold: false }],
  ['held near the end', { ...at(59), vTime: 59, vReady: 3, holding: true, aheadS: 0.9 }, { hold: false }],
  ['held after a jump', { ...at(20), vReady: 1, buffered: nothing }, { ...held, seek: 20 }],
  ['nothing came for long', { vReady: 2, stallMs: 8000 }, { ...parked, park: 16, seek: 16 }],
  ['too little came', { vReady: 2, holdMs: 20_000, speed: 2 }, { ...parked, park: 22, seek: 22 }],

  ['parked ahead of the clock', { park: 16, vTime: 16 }, { ...parked, park: 16, seek: null }],
  ['park is reached', { ...at(15.9), park: 16, vTime: 16, vPaused: true }, { ...playing, park: null }],
  [
    'park is passed',
    { ...at(17), park: 16, vReady: 1, sinceParkMs: 5000 },
    { ...parked, park: 16, seek: null },
  ],
  [
    'park is long past',
    { ...at(17), park: 16, vReady: 1, sinceParkMs: 12_000 },
    { ...parked, park: 23, seek: 23 },
  ],

  ['dragged', { scrub: true, vTime: 30, sinceSeekMs: 200, buffered: all }, { ...playing, seek: 10 }],
  ['dragged again at once', { scrub: true, vTime: 30, sinceSeekMs: 150 }, playing],
  ['dragged to no data', { scrub: true, vTime: 30, buffered: nothing }, { ...held, seek: 10 }],
  ['dragged while parked', { scrub: true, vTime: 30, park: 30 }, { mode: 'sync', seek: 10, park: null }],
])('%s', (_name, input, verdict) => {
  // The empty record will do because every path fills all its fields through `decide`; fields a
  // row leaves out go unchecked.
  expect(syncDecision({ ...inStep, ...input }, {} as SyncVerdict)).toMatchObject(verdict);
});
