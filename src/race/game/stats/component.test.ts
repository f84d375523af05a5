import { expect, test, vi } from 'vitest';
import type { Race } from '#race/sim/race';
import type { RaceEvent } from '#race/sim/types';
import type { Game } from '../game';
import { makeStats } from './component';

const ends: unknown[][] = [];
vi.mock('./stats', () => ({
  Stats: class {
    visit() {}
    prefs() {}
    raceEnd(...end: unknown[]) {
      ends.push(end);
    }
    raceAbandon() {
      ends.push(['abandoned']);
    }
  },
}));

const race = { result: { place: 2, n: 3, time: 90.04 } } as unknown as Race;
const numbers = { place: 2, n: 3, time: 900 };

test.each<[string, string, object | null, object]>([
  ['a race alone', 'solo', null, { ...numbers, official: undefined }],
  ['a race that the relay timed', 'room', { sv: 1 }, { ...numbers, official: true }],
  ['one that it did not see', 'room', null, { ...numbers, official: false }],
])('%s ends with its numbers, also for whoever leaves before the results', (_, kind, word, fields) => {
  const live = { official: null as object | null };
  const game = {
    ...{ race, voyage: { kind }, rooms: { race: live }, sheets: { open: null } },
    address: { keys: new URLSearchParams() },
  } as unknown as Game;
  const component = makeStats(game);
  for (const end of [() => component.sheetShown!('results'), () => component.raceLeft!()]) {
    ends.length = 0;
    live.official = null;
    component.raceEvent!({ kind: 'finished', mine: true } as RaceEvent, race);
    live.official = word;
    end();
    expect(ends[0]).toEqual(['finished', fields]);
  }
});
