import { clamp } from '#base/numbers';
import { dirOf, RADIANS, sgn } from '../angles';
import { cos, sin } from '../exactmath';
import type { Pair } from '../types';
import { bestHeel } from './balance';
import type { StepFrame } from './frame';
import { sideCoef } from './sail';

/**
 * Leeway: the most (degrees), the side force that `cls.heel.lee` is given for, and what heel, slowness and a
 * raised board add.
 */
const LEEWAY = { most: 20, sideForce: 1.1, heel: 15, slow: 1.5, board: 2.5, boardTwa: 100 };
/** Shares of the wind speed at which a boat is blown along, and a capsized one to leeward. */
const BLOWN = { windage: 0.015, capsized: 0.08 };
/** Where the hull's leading end is tested for land, in hull lengths from its middle. */
const HULL_END = 0.45;

const scratchHeading: Pair = [0, 0];
const scratchWind: Pair = [0, 0];

/** Moves the boat, unless land is in the way. */
export function moveBoat(frame: StepFrame): void {
  const { st, cls, env, dt } = frame;
  const heading = dirOf(st.hdg, scratchHeading);
  const headX = heading[0];
  const headZ = heading[1];
  const leeway = leewayAngle(frame) * RADIANS;
  const sideways =
    (Math.abs(st.v) * sin(leeway)) / cos(leeway) + (st.capsized > 0 ? BLOWN.capsized * st.tws : 0);
  const toPort = sgn(frame.twa) * sideways;
  const [windX, windZ] = dirOf(st.twd, scratchWind);
  const windage = BLOWN.windage * st.tws;
  const x = st.x + (headX * st.v + headZ * toPort - windX * windage) * dt;
  const z = st.z + (headZ * st.v - headX * toPort - windZ * windage) * dt;

  const end = HULL_END * cls.length * sgn(st.v);
  if (env.isWater && !(env.isWater(x, z) && env.isWater(x + headX * end, z + headZ * end))) {
    if (st.grounded === 0) st.event = 'aground';
    st.grounded += dt;
    st.v = 0;
    return;
  }
  st.x = x;
  st.z = z;
  st.grounded = 0;
}

function leewayAngle({ st, cls, heel, aw, atwa }: StepFrame): number {
  const heeled = 1 + Math.max(0, heel - bestHeel(cls, st.tws)) / LEEWAY.heel;
  const slow = 1 + LEEWAY.slow * clamp(1 - Math.abs(st.v) / cls.refSpeed, 0, 1);
  const board = cls.board && atwa < LEEWAY.boardTwa ? 1 + LEEWAY.board * st.board : 1;
  const angle = (cls.heel.lee * sideCoef(aw)) / LEEWAY.sideForce;
  return clamp(angle * heeled * slow * board, 0, LEEWAY.most);
}
