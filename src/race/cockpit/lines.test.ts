/*
 * Checks the texts and figures the cockpit shows, with no page involved. The advice and warning
 * tests take a real race from one helper and overwrite the boat's state in it, without stepping
 * the race, so each expected line follows from the numbers written in the case. The wind test
 * passes a bare state straight to its function. The warnings test is the one where order counts:
 * its race and its warnings live on from one expectation to the next.
 */
import { describe, expect, test } from 'vitest';
import { Race } from '#race/sim/race';
import type { BoatState, RaceOptions } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import { adviceOn } from './lines/advice';
import { Warnings } from './lines/warnings';
import { windFigures } from './lines/wind';

function boat(options: Partial<RaceOptions>, state: Partial<BoatState> = {}) {
  // The options are spread last, so a case can replace any of these defaults. With no opponents
  // and a fixed seed, the boat's own state is what differs between cases.
  const race = new Race({ venue: 'trakai', map: openWater(600), seed: 7, nAI: 0, ...options });
  // These defaults give no advice for a sailor: upright, dry, a neutral helm and wind below the
  // reefing limit. At exactly 4 m/s the wind is also not yet light, as that test is a strict "less
  // than".
  Object.assign(race.me.st, { tws: 4, awa: 40, heel: 0, helm: 0, water: 0, ...state });
  return race;
}

test('the wind without its gust and without the dirty air', () => {
  const air = { tws: 6, twd: 340, twa: -45.4, awa: -30.6 } as BoatState;
  expect(windFigures(air, 0.05)).toEqual({ base: 12, gust: null, from: 340, point: 'N', twa: 45, awa: 31 });
  expect(windFigures(air, 0.1)).toMatchObject({ base: 11, gust: 12 });
  // Dirty air is taken out as well: 6 / 1.1 / 0.6 is about 9.1 m/s, or 18 knots. The gust figure
  // stays at 12, since it is the wind as it is felt.
  expect(windFigures({ ...air, shadow: 0.4 }, 0.1)).toMatchObject({ base: 18, gust: 12 });
  // The name changes between 22.4 and 22.6, halfway from N to NE. 359.8 rounds to 360, which has
  // to wrap to 0.
  const points = [22.4, 22.6, 359.8].map((twd) => windFigures({ ...air, twd }, 0));
  expect(points.map(({ from, point }) => `${from}° ${point}`)).toEqual(['22° N', '23° NE', '0° N']);
});

describe('advice', () => {
  const auto = { sheet: 0, hike: 0.5, depower: 0, eased: true };
  test.each<[string, Partial<RaceOptions>, Partial<BoatState>, string[]]>([
    [
      'the most urgent comes first',
      { assist: 'easy' },
      { auto, heel: -12, awa: -40, helm: -0.5, shadow: 0.1, stamina: 0.1 },
      [
        'Leaning to windward — sit in a bit!',
        'Dirty air: −10 % wind',
        'Auto: hiking 50 % · easing the sheet · tired legs',
      ],
    ],
    ['a heel to leeward needs no advice', { assist: 'sailor' }, { heel: -12 }, []],
    ['bailing by hand', { assist: 'sailor' }, { bailing: true, water: 0.31 }, ['Bailing… 31 %']],
    [
      'a capsized boat has one thing to do',
      { assist: 'easy' },
      { auto, capsized: 2, heel: 90, helm: 2 },
      ['Auto: Capsized! Climbing onto the centreboard…'],
    ],
    [
      'strong wind and a spinnaker on its way',
      { cls: 'platu', assist: 'sailor' },
      { tws: 8, spinUp: 0.5, spinWant: true },
      ['Strong wind — reef?', 'Crew hoisting the spinnaker…'],
    ],
    [
      'a crew that need not hike on a run in strong wind',
      { cls: 'platu', assist: 'easy' },
      { tws: 8, twa: 160, auto: { ...auto, hike: -1, eased: false } },
      ['Strong wind — reef?', 'Auto: sitting in'],
    ],
    [
      'a crew whose weight heels the boat in light wind',
      { assist: 'easy' },
      { tws: 2, auto: { ...auto, hike: -1, eased: false } },
      ['Auto: sitting to leeward (light wind)'],
    ],
    ['on a free sail, no advice to reef', { cls: 'platu', assist: 'sailor', mode: 'free' }, { tws: 8 }, []],
  ])('%s', (_, options, state, lines) => {
    expect(adviceOn(boat(options, state)).map(({ text }) => text)).toEqual(lines);
  });
});

test('warnings come once, and again when the matter was over in between', () => {
  const said: string[] = [];
  // Just the first word of each warning is kept, which is enough to tell them apart.
  const warnings = new Warnings((text) => said.push(text.split(/[ —!]/)[0]!));
  const race = boat({ assist: 'sailor' });
  const told = (...states: Partial<BoatState>[]) => {
    for (const state of states) {
      Object.assign(race.me.st, state);
      warnings.update(race);
    }
    // Returns what was said and empties the list, so each expectation sees its own warnings alone.
    // The boat's state is not put back: a value that a later call leaves out stays as it was.
    return said.splice(0);
  };
  // 0.4 is not above the rested limit of 0.5, so the second drop to 0.1 stays silent. 0.6 in the
  // next call re-arms the warning.
  expect(told({ stamina: 0.1 }, { stamina: 0.4 }, { stamina: 0.1 })).toEqual(['Your']);
  expect(told({ stamina: 0.6 }, { stamina: 0.1 })).toEqual(['Your']);
  // The heel of 22 counts as near the rail, so the milder warning comes. Coming upright to 15 adds
  // nothing until the water has been below 0.03.
  expect(told({ water: 0.1 }, { water: 0.6, heel: 22 }, { heel: 15 })).toEqual(['Water']);
  expect(told({ water: 0.02 }, { water: 0.6 })).toEqual(['Swamped']);
  // With easy steering there is no Bail button that a warning could send the player to.
  race.assist = 'easy';
  expect(told({ water: 0.02 }, { water: 0.6 })).toEqual([]);
});
