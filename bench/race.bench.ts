/*
 * Sails a race in Node as fast as the machine can and compares race time with real time. A shorter
 * race goes first, unmeasured, so that the engine has optimised the code by then.
 */
import { DT } from '#race/sim/constants';
import type { Figure } from '../tools/bench';
import { type Heat, startRace } from '../tools/regatta/sail';

const HEAT: Heat = { seed: 1, cls: 'ilca', venue: 'trakai', wind: 6, level: 'hard', laps: 1 };
const WARM_UP_S = 240;
const RACE_S = 300;

/** Ten boats from the start of the sequence, on one core. */
export default async function raceBench(): Promise<Figure[]> {
  sail(WARM_UP_S);
  // 300 race seconds sailed in 600 ms give 500 a second.
  const { realMs, longestMs } = sail(RACE_S);
  return [
    {
      what: 'Race of 10 boats: race seconds a second',
      value: ((1000 * RACE_S) / realMs).toFixed(0),
      aim: 'over 300',
    },
    { what: 'Race of 10 boats: longest step', value: `${longestMs.toFixed(2)} ms`, aim: 'under 2 ms' },
  ];
}

function sail(seconds: number) {
  const race = startRace(HEAT)!;
  const began = performance.now();
  let longestMs = 0;
  let before = began;
  for (let step = 0; step < seconds / DT; step++) {
    race.step();
    const after = performance.now();
    longestMs = Math.max(longestMs, after - before);
    // Each step begins where the last one ended, so the steps add up to the whole of `realMs`.
    before = after;
  }
  return { realMs: before - began, longestMs };
}
