/*
 * Checks how turns are found, named and priced, on made-up tracks whose results can be worked out
 * by hand. `sail` makes samples from a list of headings, and the finder and the loss read them.
 * The last test puts such a track behind plain objects with version numbers to see when the store
 * searches again.
 */
import { describe, expect, test } from 'vitest';
import { classify, countUpTo, findManoeuvres, lossAround, lossLabel, ManoeuvreStore } from './manoeuvres';
import type { TrackSample } from './types';

const MPS = 4;

/** One sample a second, sailing straight on along each heading. */
function sail(headings: number[], { sog = MPS, step = 1000 } = {}): TrackSample[] {
  let x = 0;
  let z = 0;
  return headings.map((hdg, i) => {
    const angle = (hdg * Math.PI) / 180;
    x += (Math.sin(angle) * sog * step) / 1000;
    // North is towards negative z, hence the minus.
    z -= (Math.cos(angle) * sog * step) / 1000;
    return { t: i * step, x, z, sog, cog: null, hdg, heel: null, pitch: null };
  });
}

const held = (heading: number, seconds: number) => new Array<number>(seconds).fill(heading);

test.each([
  [315, 45, 0, 'tack'],
  [135, 225, 0, 'gybe'],
  [30, 100, 0, 'turn'],
  [315, 45, null, 'turn'],
])('from %s to %s with the wind from %s is a %s', (before, after, twd, kind) => {
  expect(classify(before, after, twd)).toBe(kind);
});

describe('finding', () => {
  test('tells tacks and gybes by the wind', () => {
    const track = sail([...held(315, 30), ...held(45, 30), ...held(135, 30), ...held(225, 30)]);
    const found = findManoeuvres(track, () => 0);
    expect(found.map(({ t, kind }) => [t, kind])).toEqual([
      [30_000, 'tack'],
      [60_000, 'turn'],
      [90_000, 'gybe'],
    ]);
    // The limit is inclusive: the turn at exactly 60 s counts, the gybe at 90 s does not.
    expect(countUpTo(found, 60_000)).toEqual({ tacks: 1, gybes: 0, turns: 1 });
    expect(findManoeuvres(track).every(({ kind }) => kind === 'turn')).toBe(true);
  });

  test('a turn changes the heading by more than 50°', () => {
    expect(findManoeuvres(sail([...held(0, 10), ...held(50, 10)]))).toHaveLength(0);
    expect(findManoeuvres(sail([...held(0, 10), ...held(50.1, 10)]))).toHaveLength(1);
  });

  test('one slow turn is one manoeuvre, two quick tacks are two', () => {
    // At 5° a second the reference is left at 55°, 110° and 165°, 11 s and at most 11 m apart, so
    // the three crossings merge. The two tacks below are only 20 s apart but about 76 m, beyond
    // `SAME_M`.
    const slowTurn = Array.from({ length: 37 }, (_, i) => i * 5);
    expect(findManoeuvres(sail(slowTurn, { sog: 1 }))).toHaveLength(1);
    expect(findManoeuvres(sail([...held(315, 20), ...held(45, 20), ...held(315, 20)]))).toHaveLength(2);
  });

  test('neither drifting nor setting off again is a turn', () => {
    expect(findManoeuvres(sail([0, 90, 180, 270], { sog: 0.79 }))).toHaveLength(0);
    const track = sail([...held(0, 10), ...held(0, 31), ...held(90, 10)]);
    // `slice` copies the array but not its samples, so this stops the boat in `track` itself.
    // Moving samples then lie at 9 s and 41 s: a 32 s gap, over `GAP_MS`, which resets the
    // reference heading.
    for (const sample of track.slice(10, 41)) sample.sog = 0;
    expect(findManoeuvres(track)).toHaveLength(0);
  });
});

test('the loss is the ground missed at the best speed around', () => {
  const track = sail(held(0, 20));
  for (const sample of track.slice(9, 12)) sample.sog = 2;
  // Three samples at 2 m/s against a best of 4 lose 2 m each.
  expect(lossAround(track, 10_000)).toBe(6);
  // Four samples fall in the window, just enough, but they last 2.5 s each, over the 2 s limit.
  expect(lossAround(sail(held(0, 20), { step: 2500 }), 20_000)).toBeNull();
  expect([6.4, 0.4, null].map((lossM) => lossLabel({ kind: 'tack', lossM }))).toEqual([
    '−6 m',
    '~0 m',
    'tack',
  ]);
});

test('the store looks again only after new samples or new wind', () => {
  const track = sail([...held(315, 20), ...held(45, 20)]);
  const tracks = { version: 1, series: () => track };
  const wind = { twd: 0, mps: 5, label: '', bucket: 0, raw: {} };
  const weather = { version: 1, windAt: (): typeof wind | null => null };
  const store = new ManoeuvreStore(tracks, weather);
  const first = store.of('a');
  expect(first[0]?.kind).toBe('turn');
  weather.windAt = () => wind;
  // The wind has changed but its version has not, so the very same array comes back.
  expect(store.of('a')).toBe(first);
  weather.version++;
  expect(store.of('a')[0]?.kind).toBe('tack');
});
