import { Color } from 'three';
import { hypot } from '#base/numbers';
import type { Look, Strokes } from '../onwater/strokes';
import type { ScenePoint } from '../types';

/** A line that another part of the page has drawn with the layers. */
export interface ExtraLine {
  pts: readonly Readonly<ScenePoint>[];
  /** A CSS colour. */
  hex: string;
  alpha: number;
  /** CSS px. */
  w: number;
  /** Metres of a dash with its gap; none for a solid line. */
  dash?: number;
  /** The last point joins the first. */
  closed?: boolean;
}

const looks = new WeakMap<ExtraLine, Look>();

export function drawExtraLines(strokes: Strokes, lines: readonly ExtraLine[]): void {
  for (const line of lines) {
    const look = lookOf(line);
    let metres = 0;
    for (let i = line.closed ? 0 : 1; i < line.pts.length; i++) {
      const a = line.pts.at(i - 1)!;
      const b = line.pts[i]!;
      strokes.line(a[0], a[1], b[0], b[1], look, metres);
      metres += hypot(b[0] - a[0], b[1] - a[1]);
    }
  }
}

function lookOf(line: ExtraLine): Look {
  let look = looks.get(line);
  if (!look) {
    look = { color: new Color(line.hex), alpha: line.alpha, width: line.w, dash: line.dash };
    looks.set(line, look);
  }
  return look;
}
