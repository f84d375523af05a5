/*
 * Checks the rows of the boat card as lines of text, including the reasons given for missing
 * values. Each scene names only what matters to it, and `read` builds a small page around that and
 * puts what `valuesOf` returns into words. The last test checks `vmg` alone.
 */
import { expect, test } from 'vitest';
import { makeUnits } from '#base/units';
import type { Manoeuvre } from '#session/manoeuvres';
import type { CurrentReading, Pose, RosterEntry, WindReading } from '#session/types';
import { type Seen, valuesOf, vmg } from './values';

/**
 * Course and heading differ on purpose, 0° and 2°, so the expected lines show which of them a row
 * uses.
 */
const UPWIND: Pose = { x: 0, z: 0, sog: 2, cog: 0, hdg: 2, heel: -17.6, pitch: 0, att: true };
const WIND = { twd: 45, mps: 5 } as WindReading;

/**
 * What is left out falls back to the defaults in `read`: a sailor with data, but no pose, wind,
 * current or turns.
 */
interface Scene {
  role?: string;
  pose?: Pose | null;
  hasData?: boolean;
  wind?: WindReading | null;
  current?: CurrentReading;
  turns?: Partial<Manoeuvre>[];
}

/** The card as it reads: "value unit | label — why". */
function read({ role = 'sailor', pose = null, hasData = true, wind = null, current, turns = [] }: Scene) {
  // Holds just the parts these scenes need, which is why it is cast through `unknown`. The
  // playhead stands at 100 for all of them.
  const page = {
    fleet: { get: () => undefined },
    tracks: {
      hasData: () => hasData,
      // The same pose whatever the time, so the scenes do not test sampling.
      sample: () => pose,
      // Without data there are no stats either. The 3920 reads "1:05:20", being 3600 + 5 · 60 +
      // 20.
      statsAt: () => (hasData ? { dist: 1234, moving: 3920, top: 4 } : null),
      hasAttitude: new Set(['seen']),
    },
    clock: { t: 100 },
    weather: { windAt: () => wind, currentAt: () => current ?? null },
    units: makeUnits('ms'),
    manoeuvres: { of: () => turns },
    activity: null,
  } as unknown as Seen;
  // The id matches the one in `hasAttitude`, so a missing heel in these scenes does not come from
  // a boat without any attitude data.
  return valuesOf(page, { id: 'seen', role } as RosterEntry).map(
    ({ value, unit = '', label, why }) => `${value}${unit} | ${label}${why ? ` — ${why}` : ''}`,
  );
}

test.each<[string, Scene, string[]]>([
  [
    'sailing upwind, with tacks before and after the playhead',
    {
      pose: UPWIND,
      wind: WIND,
      turns: [
        { t: 50, kind: 'tack' },
        { t: 60, kind: 'gybe' },
        { t: 150, kind: 'tack' },
      ],
    },
    [
      '2.0m/s | speed',
      '18° | heel',
      '2° | heading',
      '1.4m/s | VMG upwind',
      '1.2 km | sailed so far',
      '1:05:20 | under way',
      '4.0m/s | top speed so far',
      '1 · 1 | tacks · gybes',
    ],
  ],
  [
    'against a current, and no wind known',
    {
      pose: { ...UPWIND, att: false },
      current: { dir: 180, mps: 0.5, from_ms: null },
      turns: [{ t: 1, kind: 'turn' }],
    },
    [
      '2.5m/s | speed through the water',
      '— | heel — no heel at this moment',
      '2° | heading',
      '— | VMG — needs the wind',
      '1.2 km | sailed so far',
      '1:05:20 | under way',
      '4.0m/s | top speed so far',
      '1 | turns — tacks need the wind',
    ],
  ],
  [
    'a phone that never had a position: the card says so once, not in every value',
    { hasData: false, wind: WIND },
    [
      '— | speed',
      '— | heel',
      '— | heading',
      '— | VMG',
      '— | sailed so far',
      '— | under way',
      '— | top speed so far',
      '— | tacks · gybes',
    ],
  ],
  [
    'a mark that drifts',
    { role: 'buoy', pose: { ...UPWIND, hdg: null, att: false }, turns: [{ t: 50, kind: 'tack' }] },
    [
      '2.0m/s | speed',
      '— | heel — a mark does not heel',
      '0° | heading',
      '— | VMG — a mark does not sail',
      '1.2 km | sailed so far',
      '1:05:20 | under way',
      '4.0m/s | top speed so far',
      '— | tacks · gybes — a mark does not sail',
    ],
  ],
])('%s', (_what, scene, lines) => {
  expect(read(scene)).toEqual(lines);
});

// 5 · cos 45° gives 3.54, and straight away from the wind the result is negative. An unknown
// direction gives null and not 0, which would read as no progress.
test('speed toward the wind', () => {
  expect(vmg(5, 0, 45)).toBeCloseTo(3.54, 2);
  expect(vmg(5, 0, 180)).toBeCloseTo(-5);
  expect(vmg(5, null, 45)).toBeNull();
});
