import { angDiff, wrap360 } from '#base/geo';
import { dirOf, sgn } from '../angles';
import type { BoatClass, BoatState, IsWater, Pair, RaceEnv } from '../types';

/** Rings searched for water, m, with the clear water wanted beyond them, and the bearings tried. */
const SEARCH = { first: 4, last: 40, step: 4, beyond: 6, turn: 15 };
/** Degrees off the no-go angle: the least that is left alone, and what the boat is turned to. */
const OFF_WIND = { least: 10, turned: 15 };
const PUSH_SPEED = 0.3;

const scratchDir: Pair = [0, 0];

/** Moves a grounded boat to the nearest open water; false when there is none in reach. */
export function pushOff(st: BoatState, cls: BoatClass, env: RaceEnv): boolean {
  if (!env.isWater) {
    st.grounded = 0;
    return true;
  }
  for (let radius = SEARCH.first; radius <= SEARCH.last; radius += SEARCH.step) {
    const way = wayOut(st, env.isWater, radius);
    if (way === null) continue;
    const { twd } = env.wind(st.x, st.z, env.t);
    const [dx, dz] = dirOf(way, scratchDir);
    st.x += dx * radius;
    st.z += dz * radius;
    st.hdg = sailable(cls, way, twd);
    st.v = PUSH_SPEED;
    st.grounded = 0;
    st.rudder = 0;
    return true;
  }
  return false;
}

/** The open bearing nearest to backing straight off, if the ring has one. */
function wayOut(st: BoatState, isWater: IsWater, radius: number): number | null {
  let best: number | null = null;
  let bestTurn = Number.POSITIVE_INFINITY;
  for (let way = 0; way < 360; way += SEARCH.turn) {
    const [dx, dz] = dirOf(way, scratchDir);
    const far = radius + SEARCH.beyond;
    if (!isWater(st.x + dx * radius, st.z + dz * radius)) continue;
    if (!isWater(st.x + dx * far, st.z + dz * far)) continue;
    const turn = Math.abs(angDiff(st.hdg + 180, way));
    if (turn >= bestTurn) continue;
    bestTurn = turn;
    best = way;
  }
  return best;
}

/** A heading into the wind would leave the boat in irons: it bears away on the side it is on. */
function sailable(cls: BoatClass, heading: number, twd: number): number {
  const twa = angDiff(heading, twd);
  if (Math.abs(twa) >= cls.noGo + OFF_WIND.least) return heading;
  return wrap360(twd - sgn(twa) * (cls.noGo + OFF_WIND.turned));
}
