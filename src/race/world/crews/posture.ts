import { MathUtils } from 'three';
import { clamp } from '#base/numbers';
import type { RaceBoat } from '#race/sim/types';
import type { FleetBoat } from '#world/fleet/boats';
import { windShare } from '#world/fleet/crewpose';
import type { CrewPlan } from './seats';

/** How far the body leans out, as shares of its whole way. */
const LEAN = { inboard: 0.08, sitting: 0.12, hiking: 0.85 };

/** Where a crew sits, and how. */
export interface Posture {
  /** The side of the boom that they sit for: 1 to starboard. */
  side: 1 | -1;
  /** 0 to 1. */
  lean: number;
  /** Metres off the centreline. */
  seat: number;
}

export function postureOf(
  { kind, st }: Pick<RaceBoat, 'kind' | 'st'>,
  { wantSide, boom }: Pick<FleetBoat, 'wantSide' | 'boom'>,
  { x }: CrewPlan,
  result: Posture,
): Posture {
  const { roll, crewSide } = st;
  // A roll tack is sailed from the old side. Else whoever waits for the boom gets it on the head.
  if (roll?.held && !roll.done) result.side = crewSide > 0 ? -1 : 1;
  else result.side = wantSide ?? (boom < 0 ? -1 : 1);
  // Another screen's boats do not tell how hard their crews hike.
  const hike = kind === 'remote' ? windShare(st.aws) : st.hike;
  const out = clamp(hike, 0, 1);
  result.lean = hike < 0 ? LEAN.inboard : LEAN.sitting + LEAN.hiking * out;
  result.seat = MathUtils.lerp(x.in, x.out, out);
  return result;
}
