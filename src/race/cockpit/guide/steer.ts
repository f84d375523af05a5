import { angDiff } from '#base/geo';
import { bearing, sgn } from '#race/sim/angles';
import type { BoatClass, BoatState, Point } from '#race/sim/types';
import type { GuideState, Side } from './state';

/** What to do with the helm. */
export interface Steering {
  /** Degrees. */
  heading: number;
  turn: 'tack' | 'gybe' | null;
  how: 'beat' | 'run' | 'straight' | 'slow' | 'irons' | 'clear';
}

export type GuidedBoat = Pick<BoatState, 'x' | 'z' | 'twd' | 'twa' | 'v' | 'irons'>;

/** A target counts as upwind up to so many degrees more than the best upwind angle: `out` while the boat sails straight
 *  to it, `in` while it beats. */
const FETCH = { out: 2, in: 6 };
/** Added to the best upwind angle for a layline, degrees. */
export const LEEWAY = 4;
/** Between two changes of side at least, s. */
const FLIP_S = 4;
/** After so long the guide takes over the side that the player chose, s. */
const ADOPT_S = 2;
/** How long a tack or gybe is called for, s. */
const SAY_S = 8;
/** Wind angles that leave no doubt about the tack and about the gybe, degrees. */
const SURE = { tack: 25, gybe: 100 };
/** With the target so nearly dead upwind or downwind, the boat's own side is as good as the other, degrees. */
const EVEN = { tack: 10, gybe: 8 };
/** Classes with a best downwind angle from here on run straight. */
const DEAD_RUN = 175;
/** A target counts as downwind from `more` degrees beyond the best downwind angle, if it is more than `hulls` lengths
 *  off; a gybe is called `early` degrees before its layline. */
const RUN = { more: 4, hulls: 6, early: 2 };

/** How to sail to a target: directly, or in a zig-zag where that is the only or the faster way. `up` and `down` are the
 *  class's best wind angles. */
export function steerTo(
  state: GuideState,
  st: GuidedBoat,
  twd: number,
  up: number,
  down: number,
  target: Point,
  t: number,
  cls: Pick<BoatClass, 'length'>,
): Steering {
  const dx = target.x - st.x;
  const dz = target.z - st.z;
  const course = bearing(dx, dz);
  const offWind = angDiff(twd, course);
  if (Math.abs(offWind) < up + (state.fetch ? FETCH.out : FETCH.in)) {
    return beat(state, st.twa, twd, up, offWind, t);
  }
  const isRun = down < DEAD_RUN && Math.abs(offWind) > down + (state.gside ? 0 : RUN.more);
  if (isRun && Math.hypot(dx, dz) > RUN.hulls * cls.length) {
    return run(state, st.twa, twd, down, offWind, t);
  }
  state.fetch = true;
  state.gside = 0;
  // The tack it will be on, should the target become a beat.
  if (Math.abs(offWind) < 90) state.side = towards(offWind);
  return { heading: course, turn: null, how: 'straight' };
}

function beat(state: GuideState, twa: number, twd: number, up: number, offWind: number, t: number): Steering {
  state.fetch = false;
  state.gside = 0;
  const mine = sideOf(twa, SURE.tack);
  state.side ||= (Math.abs(offWind) < EVEN.tack && mine) || towards(offWind);
  const isPast = (side: Side) => side * offWind >= up + LEEWAY;
  const isCalled = keepSide(state, 'side', 'tackUntil', mine, isPast, t);
  return { heading: twd - state.side * up, turn: isCalled ? 'tack' : null, how: 'beat' };
}

function run(
  state: GuideState,
  twa: number,
  twd: number,
  down: number,
  offWind: number,
  t: number,
): Steering {
  state.fetch = false;
  state.side = 0;
  const mine = sideOf(twa, SURE.gybe);
  // Off dead downwind, clockwise.
  const offRun = angDiff(180, offWind);
  state.gside ||= (2 * Math.abs(offRun) < EVEN.gybe && mine) || sgn(offRun);
  const isPast = (side: Side) => -side * offRun > 180 - down - RUN.early;
  const isCalled = keepSide(state, 'gside', 'gybeUntil', mine, isPast, t);
  return { heading: twd - state.gside * down, turn: isCalled ? 'gybe' : null, how: 'run' };
}

/** Changes the chosen side at its layline, or to the one that the player sails on; true while the change is called for.
 *  `mine` is 0 while the boat turns. */
function keepSide(
  state: GuideState,
  chosen: 'side' | 'gside',
  until: 'tackUntil' | 'gybeUntil',
  mine: Side | 0,
  isPast: (side: Side) => boolean,
  t: number,
): boolean {
  const isOther = mine !== 0 && mine !== state[chosen] && t > state[until];
  state.offSince = isOther ? (state.offSince ?? t) : null;
  if (isOther && t - state.offSince! >= ADOPT_S && !isPast(mine)) {
    state[chosen] = mine;
    state.offSince = null;
    state.flipT = t;
  }
  if (isPast(state[chosen] as Side) && t - state.flipT >= FLIP_S) {
    callFor(state, chosen, until, -state[chosen] as Side, t);
  }
  if (mine === state[chosen]) state[until] = Number.NEGATIVE_INFINITY;
  return t < state[until];
}

/** Chooses a side and calls for the turn to it. */
export function callFor(
  state: GuideState,
  chosen: 'side' | 'gside',
  until: 'tackUntil' | 'gybeUntil',
  side: Side,
  t: number,
): void {
  state[chosen] = side;
  state.flipT = t;
  state[until] = t + SAY_S;
  state.offSince = null;
}

function sideOf(twa: number, sure: number): Side | 0 {
  return Math.abs(twa) > sure ? sgn(twa) : 0;
}

/** The tack that heads more to a target seen so far off the wind. */
function towards(offWind: number): Side {
  return offWind < 0 ? 1 : -1;
}
