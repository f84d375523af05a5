import { clamp, smooth } from '#base/numbers';
import type { ClassId } from '#race/sim/types';

/** Where a class ties its telltales. `v` is the height from the foot (0) to the head (1), `u` the distance from the luff
 *  toward the leech as a share of the chord. */
export interface Placement {
  /** The sail that carries the pairs; ribbons always fly from the main's leech. */
  on: 'sail' | 'jib';
  pairs: readonly { v: number; u: number }[];
  leeches: readonly { v: number }[];
}

export const PLACEMENT: Readonly<Record<ClassId, Placement>> = {
  optimist: {
    on: 'sail',
    pairs: [
      { v: 0.2, u: 0.2 },
      { v: 0.5, u: 0.2 },
      { v: 0.8, u: 0.2 },
    ],
    leeches: [{ v: 0.86 }],
  },
  ilca: {
    on: 'sail',
    // As sailmakers print them: 31 and 60 of 187 units up the luff.
    pairs: [
      { v: 31 / 187, u: 0.26 },
      { v: 60 / 187, u: 0.23 },
    ],
    leeches: [{ v: 0.3 }, { v: 0.55 }, { v: 0.8 }],
  },
  platu: {
    on: 'jib',
    pairs: [
      { v: 0.25, u: 0.13 },
      { v: 0.5, u: 0.13 },
      { v: 0.75, u: 0.13 },
    ],
    leeches: [{ v: 0.3 }, { v: 0.55 }, { v: 0.8 }],
  },
};

/** A jib is sheeted to a share of the main's angle and meets the wind earlier, by the main's upwash in degrees. The main
 *  takes its wind between these true wind angles, unless a spinnaker has replaced it. */
const JIB = { sheet: 0.75, upwash: 2, blanket: [135, 150] } as const;

/** What twist adds to the angle of attack at a height: upper yarns luff first, lower ones stall first. Degrees. */
export function offsetAt(v: number): number {
  return v < 0.5 ? -4 * clamp((0.5 - v) / 0.3, 0, 1) : 2 * clamp((v - 0.5) / 0.3, 0, 1);
}

/** The same for ribbons on the leech. */
export function leechOffsetAt(v: number): number {
  return -2 * (1 - clamp(v / 0.8, 0, 1));
}

/** How the sail that carries the pairs is set; degrees, `angle` to starboard. */
export interface SailSetting {
  trimErr: number;
  noGo: number;
  angle: number;
  /** Share of its wind that the main takes. */
  blanket: number;
}

interface MainSetting {
  trimErr: number;
  noGo: number;
  boom: number;
  twa: number;
  /** The spinnaker is up. */
  spin: boolean;
}

export function pairSail(
  { on }: Placement,
  { trimErr, noGo, boom, twa, spin }: MainSetting,
  out: SailSetting,
): SailSetting {
  const isJib = on === 'jib';
  out.trimErr = isJib ? JIB.sheet * trimErr : trimErr;
  out.noGo = isJib ? noGo + JIB.upwash : noGo;
  out.angle = isJib ? JIB.sheet * boom : boom;
  out.blanket = isJib && !spin ? smooth(...JIB.blanket, Math.abs(twa)) : 0;
  return out;
}
