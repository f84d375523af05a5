import { MathUtils } from 'three';
import { clamp } from '#base/numbers';
import type { RaceBoat } from '#race/sim/types';
import type { FleetBoat } from '#world/fleet/boats';
import { windShare } from '#world/fleet/crewpose';
import type { CrewPlan } from './seats';

/** How far the body leans out, as shares of its whole way. */
const LEAN = { inboard: 0.08, sitting: 0.12, hiking: 0.85 };

/** A crew that hikes harder than this does not wait in a tack. */
const BREEZE = 0.45;

/** Where a crew sits, and how. */
export interface Posture {
  /** The boom's side, 1 to starboard; the crew sits on the other one. */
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
  const { crewSide, hikeSlow = 0 } = st;
  // In light air a crew may roll the boat through its tack from the old side. In a breeze it goes before the boom comes.
  const waits = kind !== 'remote' && hikeSlow < BREEZE;
  result.side = waits ? (crewSide > 0 ? -1 : 1) : (wantSide ?? (boom < 0 ? -1 : 1));
  // Another screen's boats do not tell how hard their crews hike.
  const hike = kind === 'remote' ? windShare(st.aws) : st.hike;
  const out = clamp(hike, 0, 1);
  result.lean = hike < 0 ? LEAN.inboard : LEAN.sitting + LEAN.hiking * out;
  result.seat = MathUtils.lerp(x.in, x.out, out);
  return result;
}
