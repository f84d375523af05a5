/*
 * Times the flattening of a roll tack and the pumps on waves, and writes both into the step's
 * input. It only ever switches `flatten` and `pump` on, so the record must arrive with them
 * cleared, as `plainInput` leaves it.
 */
import type { AiState, BoatClass, BoatState, RaceBoat, StepInput } from '../types';

const FLATTEN = {
  /** Seconds after the sail filled that are best. */
  best: 0.15,
  hard: { middle: 0.5, spread: 0.25 },
  other: { middle: 0.3, spread: 1 },
};

const PUMP = { twa: 110, wave: 0.2, everyS: 3 };

/** Adds the legal kinetics: the flatten that ends a roll tack, and one pump on a wave. */
export function aiKinetics(
  { ai }: Pick<RaceBoat, 'ai'>,
  st: BoatState,
  inp: StepInput,
  cls: BoatClass,
  t: number,
): void {
  if (!ai) return;
  const able = ai.level !== 'easy';
  inp.rollAuto = able;
  flattenRoll(ai, st, inp);
  const wave = st.wave ?? 0;
  if (able && catchesWave(ai, st, cls, wave, t)) {
    inp.pump = true;
    ai.pumpT = t;
  }
  // Stored after the check, which compares against the wave of the step before.
  ai.waveP = wave;
}

function flattenRoll(ai: AiState, { roll }: BoatState, inp: StepInput): void {
  if (!roll) ai.flatAt = null;
  if (!roll?.held || roll.done || roll.fill === null) return;
  if (typeof ai.flatAt !== 'number') {
    const { middle, spread } = ai.level === 'hard' ? FLATTEN.hard : FLATTEN.other;
    // Drawn once and kept, or the moment would shift every step. A draw of 0.9 gives 0.25 s after
    // the fill on hard, 0.75 s otherwise.
    ai.flatAt = roll.fill + FLATTEN.best + (ai.r() - middle) * spread;
  }
  if (roll.t < ai.flatAt) return;
  inp.flatten = true;
  ai.flatAt = null;
}

function catchesWave(ai: AiState, st: BoatState, cls: BoatClass, wave: number, t: number): boolean {
  if (!cls.surf || Math.abs(st.twa) <= PUMP.twa || st.tws <= cls.surf.from) return false;
  // With no earlier wave known, 1 keeps the first step from counting as a rise.
  const rising = wave > PUMP.wave && (ai.waveP ?? 1) <= PUMP.wave;
  return rising && t - (ai.pumpT ?? Number.NEGATIVE_INFINITY) > PUMP.everyS;
}
