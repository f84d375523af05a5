import { DT } from '#race/sim/constants';
import { startRace } from '../tools/regatta/sail';
import { count, type Figure, ms } from './table';

const WARM_UP_S = 100;
const RACE_S = 200;

/** Ten computer sailors from the start of the sequence on, on one core. */
export async function sim(): Promise<Figure[]> {
  sail(WARM_UP_S);
  const { realMs, longestMs } = sail(RACE_S);
  return [
    {
      what: 'simulation, 10 boats: race seconds sailed in a second',
      value: count((1000 * RACE_S) / realMs),
      aim: 'over 300',
    },
    { what: 'simulation: longest step', value: ms(longestMs), aim: 'under 2 ms' },
  ];
}

function sail(seconds: number) {
  const race = startRace({ seed: 1, cls: 'ilca', venue: 'trakai', wind: 6, level: 'hard', laps: 1 })!;
  const began = performance.now();
  let longestMs = 0;
  let before = began;
  for (let step = 0; step < seconds / DT; step++) {
    race.step();
    const after = performance.now();
    longestMs = Math.max(longestMs, after - before);
    before = after;
  }
  return { realMs: before - began, longestMs };
}
