import type { BoatState } from '#race/sim/types';

/** The player's own numbers, in the form in which the recorded boats have theirs. */
export interface OwnStats {
  /** metres */
  dist: number;
  /** Seconds under way. */
  moving: number;
  /** m/s */
  top: number;
  tacks: number;
  gybes: number;
  /** +1 with the wind from starboard, −1 from port, 0 before the first step. */
  side: 1 | -1 | 0;
  x: number | null;
  z: number | null;
}

const MOVING_MPS = 0.5;
/** A longer step is the boat put somewhere else, m. */
const JUMP_M = 20;
/** So near to head to wind or dead downwind, degrees, the sides are not told apart. */
const CLEAR = 15;

export function newMe(): OwnStats {
  return { dist: 0, moving: 0, top: 0, tacks: 0, gybes: 0, side: 0, x: null, z: null };
}

/** Adds `dt` seconds of sailing. */
export function stepMe(me: OwnStats, st: Pick<BoatState, 'x' | 'z' | 'v' | 'twa'>, dt: number): OwnStats {
  const step = me.x === null || me.z === null ? 0 : Math.hypot(st.x - me.x, st.z - me.z);
  if (step < JUMP_M) me.dist += step;
  me.x = st.x;
  me.z = st.z;
  if (st.v >= MOVING_MPS) me.moving += dt;
  me.top = Math.max(me.top, st.v);

  const off = Math.abs(st.twa);
  const side = st.twa >= 0 ? 1 : -1;
  const isClear = off > CLEAR && off < 180 - CLEAR;
  if (me.side !== 0 && side !== me.side && isClear) {
    if (off < 90) me.tacks++;
    else me.gybes++;
  }
  if (me.side === 0 || isClear) me.side = side;
  return me;
}
