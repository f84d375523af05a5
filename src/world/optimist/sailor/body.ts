import { smooth } from '#base/numbers';
import type { SailorFigure } from '../types';
import type { CrossKey } from './crossing';
import type { BodyMotion } from './dynamics';
import { noise } from './restless';

/** What bends the spine besides the crossing and the body's own motion; radians and metres. */
interface Bend {
  w01: number;
  t: number;
  /** The boat's phase of restlessness. */
  seed: number;
  /** Positive away from the sailor. */
  heel: number;
  /** The hips' way outboard. */
  out: number;
  /** Leaning aft. */
  back: number;
  pitch: number;
  /** m/s */
  heave: number;
}

/** Curls the spine and steadies the head; every joint takes its share. */
export function bendBody(helm: SailorFigure, key: CrossKey, motion: BodyMotion, bend: Bend): void {
  const { hips, abd, chest, neck, head, pony } = helm.userData;
  const { lean, rollDev, glance } = motion;
  const { w01, t, seed, heel, out, back, pitch, heave } = bend;
  // Bent over the tiller in light air.
  const hunch = 0.14 * (1 - smooth(0.1, 0.5, w01));
  const breath = Math.sin(1.7 * t + seed);

  hips.position.set(out, 0.02 - 0.035 * smooth(0.6, 1, w01) - 0.012 * heave, -0.15 * pitch);
  hips.rotation.set(-0.5 * back + 0.25 * pitch + 0.4 * key.fold, 0, -0.5 * lean);
  abd.rotation.x = -0.3 * back + 0.35 * key.fold;
  abd.rotation.z = -0.3 * lean + 0.6 * hunch - 0.2 * rollDev;
  chest.rotation.x = -0.2 * back + 0.35 * pitch + 0.012 * breath + 0.25 * key.fold;
  chest.rotation.z = -0.2 * lean + 0.4 * hunch - 0.25 * rollDev;
  chest.scale.set(1, 1 + 0.01 * breath, 1 + 0.012 * breath);

  // The eyes stay level.
  neck.rotation.x = -0.55 * pitch + key.tuck;
  neck.rotation.z = 0.8 * (lean - hunch) - 0.7 * heel + 0.2 * rollDev;
  const lookout = 0.72 + 0.1 * noise(0.35 * t, seed + 2) - 1.9 * glance;
  head.rotation.y = lookout * (1 - key.look) + 1.5 * key.look;
  head.rotation.z = -(0.12 + 0.18 * smooth(0.4, 1, w01)) * (1 - glance) + 0.03 * noise(0.7 * t, seed);
  pony.rotation.z = 0.35 + 0.35 * w01 + 0.08 * (0.3 + w01) * Math.sin(6.1 * t + seed) + 0.5 * (lean - hunch);
}
