import { Color } from 'three';
import { smooth } from '#base/numbers';
import type { Look, Strokes } from '../onwater/strokes';
import type { PlainPoint } from './layermath';

const LOOK: Look = { color: new Color('#ffd23f'), alpha: 0.9, width: 2.2 };
/** A zone is never drawn smaller than this. It pales while it grows beyond its true size. */
const LEAST_PX = 14;
const PALE = { alpha: 0.6, from: 1.25 };

/** A ring round every mark; `metresPerPx` tells the picture's scale at a point. */
export function drawZones(
  strokes: Strokes,
  marks: readonly PlainPoint[],
  radius: number,
  metresPerPx: (x: number, z: number) => number,
): void {
  for (const mark of marks) {
    const drawn = Math.max(radius, LEAST_PX * metresPerPx(mark.x, mark.z));
    const pale = smooth(1, PALE.from, drawn / radius);
    strokes.ring(mark, drawn, LOOK, LOOK.alpha + (PALE.alpha - LOOK.alpha) * pale);
  }
}
