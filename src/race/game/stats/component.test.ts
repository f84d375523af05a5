import { expect, test, vi } from 'vitest';
import type { Race } from '#race/sim/race';
import type { RaceEvent } from '#race/sim/types';
import type { Game } from '../game';
import { makeStats } from './component';

const ends: unknown[][] = [];
// Vitest lifts this call above the imports. That works because `ends` is touched only when a
// method runs, long after the list exists.
vi.mock('./stats', () => ({
  Stats: class {
    /**
     * `makeStats` calls this and `prefs` at once, so both must exist, though nothing here looks at
     * them.
     */
    visit() {}
    prefs() {}
    raceEnd(...end: unknown[]) {
      ends.push(end);
    }
    tellEnd(...more: unknown[]) {
      ends.push(['told', ...more]);
    }
    raceAbandon() {
      ends.push(['abandoned']);
    }
  },
}));

const race = { result: { place: 2, n: 3, time: 90.04 } } as unknown as Race;
/**
 * The time is sent in whole tenths of a second: 90.04 s becomes 900.4 and is rounded to 900.
 */
const numbers = { place: 2, n: 3, time: 900 };

test.each<[string, string, object | null, object, boolean?]>([
  ['a race alone', 'solo', null, { ...numbers, official: undefined }],
  ['a race that the relay timed', 'room', { sv: 1 }, { ...numbers, official: true }],
  ['one that it did not see', 'room', null, { ...numbers, official: false }],
  ['one whose line was lost', 'room', null, { time: 900, official: false }, true],
  ['one whose line was lost after its official time', 'room', { sv: 1 }, { time: 900, official: true }, true],
])(
  '%s ends with its numbers, also for whoever leaves before the results',
  (_, kind, word, fields, isCutOff) => {
    const live = { official: null as object | null };
    const game = {
      ...{ race, voyage: { kind, isCutOff }, rooms: { race: live }, sheets: { open: null } },
      address: { keys: new URLSearchParams() },
    } as unknown as Game;
    const component = makeStats(game);
    for (const end of [() => component.sheetShown!('results'), () => component.raceLeft!()]) {
      ends.length = 0;
      // The relay's word comes after the finish. A room's record must therefore wait for the
      // results or the leaving; ended at the finish, it would say `official: false` in the rows
      // where the relay did time the race.
      live.official = null;
      component.raceEvent!({ kind: 'finished', mine: true } as RaceEvent, race);
      live.official = word;
      end();
      expect(ends[0]).toEqual(['finished', fields, true]);
    }
  },
);

test('a race whose place is still open is told of with its place, or without one when the player leaves', () => {
  const result = { place: null as number | null, n: 3, time: 120 };
  const sailed = { result } as unknown as Race;
  const game = {
    ...{ race: sailed, voyage: { kind: 'solo' }, sheets: { open: null } },
    address: { keys: new URLSearchParams() },
  } as unknown as Game;
  const component = makeStats(game);
  const happens = (kind: string) => component.raceEvent!({ kind, mine: true } as RaceEvent, sailed);
  ends.length = 0;
  happens('finished');
  component.raceLeft!();
  const open = ['finished', { place: undefined, n: 3, time: 1200, official: undefined }, false];
  expect(ends).toEqual([open, open, ['told']]);
  ends.length = 0;
  result.place = 3;
  happens('placed');
  expect(ends).toEqual([['told', { place: 3, n: 3, time: 1200 }]]);
  // The others are lost by then: the race only seems to know the place.
  Object.assign(game, { voyage: { kind: 'room', isCutOff: true } });
  // Place and number of boats are left out once the line is cut. There is no `rooms` here, so
  // `official` comes out false.
  happens('placed');
  expect(ends.at(-1)).toEqual(['told', { time: 1200, official: false }]);
});
