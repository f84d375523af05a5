import { smooth } from '#base/numbers';
import { RADIANS } from '../angles';
import { sin } from '../exactmath';
import type { BoatClass } from '../types';

/** Gravity, m/s². */
export const G = 9.81;

/** A boat full of water keeps this much less of its form stability. */
const SWAMPED_LOSS = 0.55;
/** Hardest hike of an exhausted crew, and the strength up to which a full one can be held. */
const TIRED = { hike: 0.4, below: 0.35 };
/** The light-air heel applies in full at this share of the wind speed where it begins. */
const LIGHT_FULL = 0.6;

/** The hull's own righting moment (N·m) at an unsigned heel in radians. */
export function hullRighting(cls: BoatClass, phi: number, water: number): number {
  const toVanishing = phi / (cls.stab.vanish * RADIANS);
  const left = Math.max(0, 1 - toVanishing * toVanishing);
  return cls.stab.k * (1 - SWAMPED_LOSS * water) * sin(phi) * left;
}

/** Metres to windward at which a crew hiking so hard sits. */
export function crewArm(cls: BoatClass, hike: number): number {
  const { yIn, yOut, yLee } = cls.crew;
  return yIn + hike * (hike < 0 ? yIn - yLee : yOut - yIn);
}

/** The reverse of `crewArm`, not limited to what a crew can do. */
export function armToHike(cls: BoatClass, arm: number): number {
  const { yIn, yOut, yLee } = cls.crew;
  return (arm - yIn) / (arm < yIn ? yIn - yLee : yOut - yIn);
}

/** The hardest hike a crew of that strength can hold. */
export function maxHike(stamina: number): number {
  return TIRED.hike + (1 - TIRED.hike) * smooth(0, TIRED.below, stamina);
}

/** How far the light-air heel applies, 0…1. */
function lightAir(cls: BoatClass, tws: number): number {
  const below = cls.heel.light?.below ?? 0;
  return tws < below ? smooth(below, LIGHT_FULL * below, tws) : 0;
}

/** The fastest heel, degrees to leeward. */
export function bestHeel(cls: BoatClass, tws: number): number {
  const { best, light } = cls.heel;
  return light ? best + (light.heel - best) * lightAir(cls, tws) : best;
}

/** Speed factor of a heel in degrees to leeward. */
export function heelFactor(cls: BoatClass, heelLee: number, tws: number): number {
  const { tol, bad, light } = cls.heel;
  const off = Math.abs(heelLee - bestHeel(cls, tws));
  const kept = 1 - 0.5 * smooth(tol, bad, off);
  const gained = light ? light.gain * lightAir(cls, tws) * (1 - smooth(0, tol, off)) : 0;
  return kept * (1 + gained);
}

/** The most heel that automatic sailing carries before it eases, degrees. */
export function heelLimit(cls: BoatClass, best: number): number {
  const { tol, bad } = cls.heel;
  return best + Math.min(0.75 * bad, 1.5 * tol);
}
