/*
 * Checks the wind code through its texts and verdicts: compass points, the boats' estimate, the
 * sheet's markup and the box's markup. The helpers build one consistent set of facts around a
 * fixed moment, and each test overrides just the part it is about. Only the estimate's reader runs
 * asynchronously, against a mocked api.
 */
import { expect, test, vi } from 'vitest';
import { makeUnits } from '#base/units';
import type { WindReading } from '#session/types';
import { compassPoint } from './compasspoint';
import { type FleetWind, FleetWinds, fleetVerdict } from './fleetwind';
import { boatHtml, windHtml } from './windbox';
import { type WindFacts, windInfo } from './windinfo';

const KNOTS = makeUnits('kn');
/**
 * The clock times expected below count from this moment, 09:33.
 */
const AT = Date.UTC(2025, 6, 5, 9, 33);
const MINUTE = 60_000;

/**
 * The bucket is 09:35 and the reading 09:20. One name holds angle brackets to test escaping, and
 * the second station has no name, so its station_id must stand in.
 */
function reading(more: Partial<WindReading> = {}): WindReading {
  const weights = [
    { name: 'Raft <1>', km: 0.62, w: 0.78 },
    { station_id: 'airport', km: 21.7, w: 0.22 },
  ];
  const wind = { weights, method: 'idw', reading_t_ms: AT - 13 * MINUTE, held: true };
  return { twd: 237.2, mps: 5.5, label: 'Stations', bucket: AT + 2 * MINUTE, raw: { wind }, ...more };
}

function fleet(more: Partial<FleetWind> = {}): FleetWind {
  return { at: AT, wind: 235, conf: 0.95, boats: 14, failed: false, ...more };
}

/** The words without their markup. */
function say(facts: Partial<WindFacts>, units = KNOTS): string {
  const html = windInfo(
    {
      at: AT,
      start: AT - 33 * MINUTE,
      wind: reading(),
      isLoading: false,
      current: null,
      fleet: fleet(),
      ...facts,
    },
    units,
  );
  // Each tag becomes a bar, so the expected texts also show where bold parts begin and end.
  return html.replace(/<[^>]+>/g, '|');
}

test('a direction has its nearest compass point', () => {
  // 349 gives 15.5 sixteenths, which round to 16 and wrap to N; 342 gives 15.2 and stays NNW. -90
  // is first wrapped to 270.
  expect([0, 342, 349, 359.9, -90, 371.3].map(compassPoint)).toEqual(['N', 'NNW', 'N', 'N', 'W', 'NNE']);
});

test('the boats’ estimate counts as far as it is sure, and is compared with the station', () => {
  // The station blows from 350, so the comparison has to cross north: 10 is 20 degrees away and
  // agrees, 24 is 34 away and differs.
  const verdict = (wind: number | null, conf: number | null) => fleetVerdict(350, { wind, conf });
  expect(fleetVerdict(350, null)).toMatchObject({ use: false, why: 'none' });
  expect(verdict(null, 0.9)).toMatchObject({ use: false, why: 'none' });
  expect(verdict(20, 0.25)).toMatchObject({ use: false, why: 'guess' });
  expect(verdict(24, 0.45)).toMatchObject({ use: true, weak: true, differ: true });
  expect(verdict(10, 0.6)).toMatchObject({ use: true, weak: false, differ: false });
  expect(verdict(10, null)).toMatchObject({ use: true, weak: false });
});

test('the sheet tells where a station wind comes from', () => {
  const said = say({});
  expect(said).toContain('WSW 237° · 10.7 kn |(5.5 m/s)|');
  expect(said).toContain('|09:30–09:40|');
  expect(said).toContain('Weather stations: 2, blended by distance from the boats. The nearer, the more');
  // Below 10 km one decimal is kept, so 0.62 reads 0.6, while 21.7 reads 22.
  expect(said).toContain('|Raft &lt;1&gt;| — 0.6 km from the boats, 78 %|');
  expect(said).toContain('|airport| — 22 km from the boats, 22 %|');
  expect(said).toContain('Reading of 09:20 (13 min before the playhead). Held from the last reading');
  expect(said).toContain('From their tacks 09:28–09:33 (boats: 14): |235°|, 95 % sure. It agrees');
  // In m/s the headline already has this number, so the bracket is left out.
  expect(say({}, makeUnits('ms'))).not.toContain('(5.5 m/s)');
});

test.each<[string, Partial<FleetWind> | 'loading', string]>([
  ['is on its way', 'loading', 'Reading…'],
  ['failed', { failed: true, wind: null }, 'Could not be read.'],
  ['found too few tacks', { wind: null }, 'not enough tacks'],
  ['is a guess', { conf: 0.25 }, '235° but only 25 % sure'],
  ['differs', { wind: 271, conf: 0.45 }, 'Sources differ: Stations 237° · fleet |271°| (weak fit).'],
])('the sheet says when the boats’ estimate %s', (_what, more, words) => {
  // In the last row 271 lies 33.8 degrees from the station's 237.2, over the limit of 30, and 0.45
  // is below the 0.5 of a good fit.
  expect(say({ fleet: more === 'loading' ? more : fleet(more) })).toContain(words);
});

test('the sheet tells a hand-set wind and current from the station’s', () => {
  const manual = { twd: 200, mps: null, from_ms: AT };
  const said = say({ wind: reading({ manual }), current: { dir: 90.4, mps: 0.5, from_ms: null } });
  expect(said).toContain('toward |90|°, |1.0| kn.');
  expect(said).toContain('Set by hand from |09:33|');
  expect(said).not.toContain('Where it comes from');
  // Without a start of its own the value holds from the session's first moment, 33 minutes before
  // AT: 09:00.
  const always = say({ wind: reading({ manual: { ...manual, from_ms: null } }) });
  expect(always).toMatch(/from \|09:00\|.*\(the whole session\)/);
  expect(say({ wind: null, isLoading: true })).toContain('Reading the wind');
  expect(say({ wind: null })).toContain('No wind known');
});

test('an estimate is read once a minute', async () => {
  const json = vi.fn().mockResolvedValueOnce({ global: { wind: 200, conf: 0.7 }, n_boats: 3 });
  // The first call uses up the single good answer; each later one is rejected.
  json.mockRejectedValue(new Error('HTTP 500'));
  const winds = new FleetWinds({ json });
  // Both moments fall in one minute. The first call stores the loading mark before any answer, so
  // the second sends no request.
  expect([winds.at(AT), winds.at(AT + 59_000)]).toEqual(['loading', 'loading']);
  await vi.waitFor(() => expect(winds.at(AT)).toEqual(fleet({ wind: 200, conf: 0.7, boats: 3 })));
  expect(json).toHaveBeenCalledOnce();
  winds.at(AT + MINUTE);
  // The failed estimate is kept for 15 seconds before it is dropped, long enough to be seen here.
  await vi.waitFor(() => expect(winds.at(AT + MINUTE)).toMatchObject({ failed: true, wind: null }));
});

test('the box never takes what is unknown for nothing', () => {
  const plain = (html: string) => html.replace(/<[^>]+>/g, '').replace('&nbsp;', ' ');
  // The heel is shown without its side, so -17.6 becomes 18.
  expect(plain(boatHtml({ s: { sog: 1.4, att: true }, heel: -17.6 }, KNOTS))).toBe('2.7 knheel 18°');
  // Without att the heel is unknown, and its 0 must not be shown.
  expect(plain(boatHtml({ s: { sog: null, att: false }, heel: 0 }, KNOTS))).toBe('— kn');
  expect(plain(boatHtml(undefined, KNOTS))).toBe('— kn');
  expect(plain(windHtml({ twd: 237.2, mps: 5.5 }, KNOTS))).toBe('wind 11 kn from 237°');
  expect(plain(windHtml({ twd: 237.2, mps: null }, KNOTS))).toBe('wind — kn from 237°');
  expect(plain(windHtml(null, KNOTS))).toBe('wind —');
});
