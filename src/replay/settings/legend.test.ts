/*
 * Checks the legend by the words left of its markup, for each track meaning, in several units and
 * with or without wind. The page is a small object with just the units, weather and clock that
 * `pageLegend` reads.
 */
import { expect, test } from 'vitest';
import { makeUnits } from '#base/units';
import type { ReplayPage } from '../page';
import { pageLegend } from './legend';

/** What can be read of the legend, a line for each dot or scale. */
function words(id: string, units: string, isWindKnown = true): string[] {
  const weather = { windAt: () => (isWindKnown ? {} : null) };
  const page = { units: makeUnits(units), weather, clock: { t: 0 } } as unknown as ReplayPage;
  // Each `<i>` becomes a line break before the other tags are dropped, so the two dots of 'tack'
  // give an empty line, "starboard" and "port". Entities such as `&lt;` stay escaped.
  return pageLegend(page, id)
    .replace(/<i[^>]*>/g, '\n')
    .replace(/<[^>]*>/g, '')
    .split('\n')
    .map((line) => line.trim());
}

// The three speed cases show one top speed, converted and then rounded: 6 kn, 3 m/s and 12 km/h.
test.each([
  ['boat', 'kn', true, ['', '', '', '', 'each boat its own colour']],
  ['speed', 'kn', true, ['0 kn', '6 kn+']],
  ['speed', 'ms', true, ['0 m/s', '3 m/s+']],
  ['speed', 'kmh', true, ['0 km/h', '12 km/h+']],
  ['tack', 'kn', true, ['', 'starboard', 'port']],
  ['tack', 'kn', false, ['', 'no wind known here — no tack colours']],
  ['acc', 'kn', true, ['', 'cm', '&lt; 1 m', '1–3 m', '3–8 m', '&gt; 8 m', 'not measured']],
  ['off', 'kn', true, ['no tracks']],
])('the legend of "%s" in %s, wind known: %s', (id, units, isWindKnown, expected) => {
  expect(words(id, units, isWindKnown)).toEqual(expected);
});

test('the speed scale has its colours where their speeds are', () => {
  const page = { units: makeUnits(), weather: { windAt: () => null }, clock: { t: 0 } };
  const stops = pageLegend(page as unknown as ReplayPage, 'speed').match(/\d+%/g);
  expect(stops).toEqual(['0%', '37%', '69%', '100%']);
});
