import { RADIANS } from '../angles';
import { DT } from '../constants';
import { cos } from '../exactmath';
import type { Race } from '../race';
import type { BoatClass, BoatState, RaceBoat, RaceBoatStats } from '../types';

const STATS = {
  /** Steps between two samples of speed, and how many are kept: of speed, and of upwind VMG. */
  steps: 6,
  speeds: 40,
  vmgs: 100,
  /** Below this speed (m/s) nothing is held against the crew, nor above this drive of the trim. */
  moving: 0.3,
  goodTrim: 0.97,
  /** Share of the speed that the worst heel costs. */
  heelCost: 0.5,
  tired: 0.15,
};

/** Notes how well the player sails. */
export function statsStep(race: Race, boat: RaceBoat, t: number): void {
  const { st, stats, p } = boat;
  const sampling = race.n % STATS.steps === 0;
  if (sampling) keep(stats.vRing, st.v, STATS.speeds);
  if (t < race.gunT || p.finished !== null) return;
  if (st.v > STATS.moving && st.capsized === 0) noteLosses(stats, st, race.cls);
  if (st.irons) stats.tIrons += DT;
  if (st.stamina < STATS.tired) stats.tTired += DT;
  measureTack(stats, st, t);
  if (sampling && race.course.legs[p.leg]?.dir === 'up') noteVmg(stats, st);
}

function noteLosses(stats: RaceBoatStats, st: BoatState, { heel }: BoatClass): void {
  if (st.eff < STATS.goodTrim) {
    const lost = (1 - st.eff) * DT;
    if (st.trimErr > 0) stats.tLuff += lost;
    else stats.tTight += lost;
  }
  const over = Math.abs(st.heel) - heel.best;
  if (over > 0) stats.tHeel += STATS.heelCost * Math.min(1, over / (heel.bad - heel.best)) * DT;
}

function measureTack(stats: RaceBoatStats, { v }: BoatState, t: number): void {
  const tack = stats.pendingTack;
  if (!tack) return;
  tack.lost += Math.max(0, tack.v - v) * DT;
  if (t <= tack.end) return;
  stats.tackLoss.push(tack.lost);
  stats.pendingTack = null;
}

function noteVmg(stats: RaceBoatStats, { v, twa }: BoatState): void {
  keep(stats.vmgWin, v * cos(twa * RADIANS), STATS.vmgs);
  if (stats.vmgWin.length === STATS.vmgs) stats.vmgBest = Math.max(stats.vmgBest, mean(stats.vmgWin));
}

/** 0 for no values. */
export function mean(values: readonly number[]): number {
  let sum = 0;
  for (let i = 0; i < values.length; i++) sum += values[i]!;
  return values.length ? sum / values.length : 0;
}

function keep(values: number[], value: number, most: number): void {
  values.push(value);
  if (values.length > most) values.shift();
}
