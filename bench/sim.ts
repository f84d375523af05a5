import { DT } from '#race/sim/constants';
import { startRace } from '../tools/regatta/sail';
import { count, type Figure, ms } from './table';

const WARM_UP_S = 100;
const RACE_S = 200;

/** The same race so often: what a step takes every time is its own, the rest is the machine doing something else. */
const TIMES = 3;

/** Ten computer sailors from the start of the sequence on, on one core. */
export async function sim(): Promise<Figure[]> {
  sail(WARM_UP_S);
  const races = Array.from({ length: TIMES }, () => sail(RACE_S));
  const sailedMs = races.map((steps) => steps.reduce((sum, step) => sum + step)).sort((a, b) => a - b);
  const longestMs = races[0]!.reduce(
    (longest, _, i) => Math.max(longest, Math.min(...races.map((steps) => steps[i]!))),
    0,
  );
  return [
    {
      what: 'simulation, 10 boats: race seconds sailed in a second',
      value: count((1000 * RACE_S) / sailedMs[Math.floor(TIMES / 2)]!),
      aim: 'over 300',
    },
    { what: 'simulation: longest step', value: ms(longestMs), aim: 'under 2 ms' },
  ];
}

/** What each step took, ms. */
function sail(seconds: number): Float64Array {
  const race = startRace({ seed: 1, cls: 'ilca', venue: 'trakai', wind: 6, level: 'hard', laps: 1 })!;
  const steps = new Float64Array(seconds / DT);
  let before = performance.now();
  for (let i = 0; i < steps.length; i++) {
    race.step();
    const after = performance.now();
    steps[i] = after - before;
    before = after;
  }
  return steps;
}
