import { Color } from 'three';
import type { Look, Strokes } from '../onwater/strokes';
import { bearingVec, type LegKind, laylineBearings, type PlainPoint } from './layermath';

const LENGTH = 800;
const COMMON = { alpha: 0.85, width: 2.4, fadesTo: 0.3 };
/** In the order of their bearings. */
const LOOKS: Look[] = [
  { ...COMMON, color: new Color('#3ddc84') },
  { ...COMMON, color: new Color('#ff6b6b') },
];

const scratchBearings: [number, number] = [0, 0];
const scratchWay: [number, number] = [0, 0];

/** The mark that boats sail to: "up" when it is a windward one. */
export interface LaylineMark extends PlainPoint {
  kind: LegKind;
}

/** The lines on which boats can just fetch a mark, for their angles to the true wind. */
export function drawLaylines(
  strokes: Strokes,
  { x, z, kind }: LaylineMark,
  twd: number,
  twaUp: number,
  twaDown: number,
): void {
  laylineBearings(twd, kind, twaUp, twaDown, scratchBearings);
  for (let i = 0; i < LOOKS.length; i++) {
    const [east, south] = bearingVec(scratchBearings[i]!, scratchWay);
    strokes.line(x, z, x + LENGTH * east, z + LENGTH * south, LOOKS[i]!);
  }
}
