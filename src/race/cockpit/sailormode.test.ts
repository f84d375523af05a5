/*
 * Sails whole races in sailor mode with the limits of a human player, and expects a finish without
 * capsizes or breaches. At each step `sailorInput` says what a good sailor would do; that is
 * queued, and the hands act on an older entry. The rudder is copied as it was, while sheet and
 * hiking are reduced to on or off and go through `keySheet` and `crewMoves`.
 */
import { expect, test } from 'vitest';
import { Race } from '#race/sim/race';
import { makeAI, sailorInput } from '#race/sim/sailor';
import type { ClassId } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import { crewMoves, keySheet } from './input/levels';

const DT = 1 / 60;
/** Steps from what a player sees to what the hands do. */
const REACTION = 15;

/** Sails a race by thumbs: the helm as a good sailor's, sheet and Hike button only on or off, everything late. */
function sailByHand(cls: ClassId, knots: number) {
  const race = new Race({
    venue: 'trakai',
    map: openWater(900),
    seed: 11,
    windParams: `300,${knots},n,n`,
    cls,
    nAI: 0,
    fmt: 'quick',
    assist: 'sailor',
  });
  const { me, input } = race;
  const { best, tol } = race.cls.heel;
  const helm = makeAI('me', 'hard', race.seed, 0.3);
  const seen: { rudder: number; sheet?: number; leeward: number; loose: number }[] = [];
  let isHiking = false;
  let easing = 0;
  let capsizes = 0;
  input.depower = knots < 12 ? 0.4 : 1;
  while (race.t < 600 && me.finishTime === undefined) {
    const { rudder = 0, sheet, autoTrim } = sailorInput(race, me, helm, race.n % 6 === 0);
    // Turned with the sign of `awa`, so one set of thresholds serves both sides.
    const leeward = me.st.awa < 0 ? me.st.heel : -me.st.heel;
    seen.push({ rudder, sheet: autoTrim ? undefined : sheet, leeward, loose: me.st.trimErr });
    // Until the queue is full, the first sight is used again. At step 16 it holds 16 entries and
    // gives up that of step 1, 15 steps old; from then on the delay stays the same.
    const then = seen.length > REACTION ? seen.shift()! : seen[0]!;

    // Between the two limits the crew stays as it is, which prevents flapping. With best 5 and tol
    // 2, hiking would start above 7 and end below 1.
    if (then.leeward > best + tol) isHiking = true;
    else if (then.leeward < best - 2 * tol) isHiking = false;
    // A sheet position asked for by the helm goes first, then easing against too much heel, and
    // only then the trim error.
    if (then.sheet !== undefined) easing = stepTo(then.sheet - input.sheet, 0.05);
    else if (then.leeward > best + 2.5 * tol) easing = 1;
    else easing = -stepTo(then.loose, 4);

    input.rudder = then.rudder;
    input.sheet = keySheet(input.sheet, easing, DT);
    input.hike = crewMoves(input.hike, Number(isHiking), DT);
    race.step();
    // Counted from events, so a boat that was righted again still counts as capsized.
    capsizes += race.drain().filter(({ kind }) => kind === 'capsize').length;
  }
  return { finished: me.finishTime !== undefined, capsizes, breaches: me.kin.n };
}

/**
 * Gives only -1, 0 or 1: with a tolerance of 0.05, an offset of 0.1 gives 1 and -0.03 gives 0.
 */
function stepTo(off: number, tolerance: number): number {
  return Math.abs(off) > tolerance ? Math.sign(off) : 0;
}

test.each<[ClassId, number]>([
  ['optimist', 8],
  ['optimist', 12],
  ['ilca', 8],
  ['ilca', 12],
])('a practised player brings the %s home in %i knots, upright and unflagged', (cls, knots) => {
  expect(sailByHand(cls, knots)).toEqual({ finished: true, capsizes: 0, breaches: 0 });
});
