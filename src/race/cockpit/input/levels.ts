import { clamp } from '#base/numbers';

/** Per second. */
const RATES = { helm: 3.2, sheet: 0.45, hike: 1.4, crew: 2.5 };
/** Time in which a released key helm comes back to a third of its angle, s. */
const HELM_BACK_S = 0.08;
/** Degrees of tilt that are a full hike. */
const FULL_TILT = 25;

/** The direction that two opposite keys ask for. */
export function direction(less: boolean, more: boolean): number {
  return Number(more) - Number(less);
}

/** The helm as keys build it up; `toward` is −1, 0 or 1. */
export function keyHelm(helm: number, toward: number, dt: number): number {
  if (toward === 0) return helm * Math.exp(-dt / HELM_BACK_S);
  const next = clamp(helm + RATES.helm * toward * dt, -1, 1);
  // A helm on the other side has to be gone at once.
  return dt > 0 && helm * toward < 0 ? next / 2 : next;
}

export function keySheet(sheet: number, toward: number, dt: number): number {
  return clamp(sheet + RATES.sheet * toward * dt, 0, 1);
}

export function keyHike(hike: number, toward: number, dt: number): number {
  return clamp(hike + RATES.hike * toward * dt, -1, 1);
}

/** How far a phone that is tilted to windward asks the crew to hike. */
export function tiltHike(tilt: number, twa: number): number {
  return clamp((twa < 0 ? -tilt : tilt) / FULL_TILT, 0, 1);
}

/** People take their time to move. */
export function crewMoves(hike: number, wanted: number, dt: number): number {
  return hike + clamp(wanted - hike, -RATES.crew * dt, RATES.crew * dt);
}
