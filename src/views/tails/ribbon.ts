import { Color } from 'three';
import type { FleetBoat } from '#world/fleet/boats';

/** One boat's tail. All tails are drawn together; what a boat has of its own is kept here. */
export interface TailRibbon {
  b: FleetBoat;
  /** The boat's place in every slot. */
  row: number;
  mat: {
    uniforms: {
      uColor: { value: Color };
      uAlpha: { value: number };
      /** Half the width at the eye, metres, and what each metre of distance adds to it. */
      uW: { value: number };
      uK: { value: number };
      /** Seconds over which it fades. */
      uLen: { value: number };
    };
  };
  /** Set at each update; whoever hides a tail does it between that and the drawing. */
  mesh: { visible: boolean };
  /** First and last slot of the last drawing, and whether the line went on to the boat; none before the first. */
  drawA?: number;
  drawZ?: number;
  drawHead?: boolean;
}

const MINE = { alpha: 0.9, width: 0.18, perMetre: 0.0042 };
const OTHERS = { alpha: 0.7, width: 0.14, perMetre: 0.0034 };
const FIRST_FADE_S = 120;

export function makeRibbon(b: FleetBoat, row: number): TailRibbon {
  return {
    b,
    row,
    mat: {
      uniforms: {
        uColor: { value: new Color(b.info.color) },
        uAlpha: { value: OTHERS.alpha },
        uW: { value: OTHERS.width },
        uK: { value: OTHERS.perMetre },
        uLen: { value: FIRST_FADE_S },
      },
    },
    mesh: { visible: false },
  };
}

export function markMine({ mat: { uniforms } }: TailRibbon, isMine: boolean): void {
  const { alpha, width, perMetre } = isMine ? MINE : OTHERS;
  uniforms.uAlpha.value = alpha;
  uniforms.uW.value = width;
  uniforms.uK.value = perMetre;
}
