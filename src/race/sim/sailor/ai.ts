import { mulberry32, subSeed } from '#base/rng';
import type { AiContext, AiState } from '../types';
import { afterFinish } from './finished';
import { beforeStart } from './prestart';
import { onCourse } from './racing';
import { skillOf } from './skill';

const FULL_PHASE = 6.3;

/** A computer sailor. Its draws depend on the race's seed and its id alone. */
export function makeAI(id: string, level: string, seed: number, slot: number): AiState {
  const S = skillOf(level);
  const draw = mulberry32(subSeed(seed, `ai:${id}`));
  const [soonest, latest] = S.late;
  const late = soonest + draw() * (latest - soonest);
  const ph: AiState['ph'] = [draw() * FULL_PHASE, draw() * FULL_PHASE, draw() * FULL_PHASE];
  return {
    id,
    level,
    S,
    slot,
    late,
    ph,
    layErr: (draw() - 0.5) * 2 * S.lay,
    r: draw,
    mode: 'hold',
    lastTack: -1e9,
    side: 0,
    avoidUntil: -1,
    penDir: 0,
    ironsT: 0,
    unstick: false,
    // Named at once, these leave all sailors one shape, which is faster.
    meanTwd: undefined,
    hd: undefined,
    goBack: undefined,
    waitSheet: undefined,
    back: undefined,
    avoidHd: undefined,
    avoidId: undefined,
    brakeUntil: undefined,
    hailUntil: undefined,
    penHold: undefined,
    penHoldFrom: undefined,
    buildFrom: undefined,
    build: undefined,
    flatAt: undefined,
    waveP: undefined,
    pumpT: undefined,
  };
}

/** The heading the sailor wants now, from its boat's wind, tack and close-hauled angle. */
export function decide(ai: AiState, c: AiContext, twd: number, side: 1 | -1, up: number): number {
  if (c.p.finished !== null) return afterFinish(ai, c, twd, side, up);
  if (c.p.leg === 0) return beforeStart(ai, c, twd, side, up);
  return onCourse(ai, c, twd, side, up);
}
