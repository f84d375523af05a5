import { Color } from 'three';
import { hypot } from '#base/numbers';
import type { Look, Strokes } from '../onwater/strokes';
import type { CourseExtras, ScenePoint } from '../types';

const LOOK: Look = { color: new Color('#ffffff'), alpha: 0.75, width: 2, fadesTo: 0.3, dash: 8 };
/** How far it goes on beyond either end, and how long the line itself must be; metres. */
const BEYOND = 160;
const LEAST_LINE = 5;

const scratchA: ScenePoint = [0, 0];
const scratchB: ScenePoint = [0, 0];

/** Draws the start line on beyond its ends. */
export function drawStartExtensions(strokes: Strokes, extras: CourseExtras, t: number): void {
  for (const line of extras.course.lines) {
    if (line.kind !== 'start') continue;
    const a = extras.at(line.a, t, scratchA);
    const b = extras.at(line.b, t, scratchB);
    if (!a || !b) continue;
    const metres = hypot(b[0] - a[0], b[1] - a[1]);
    if (metres < LEAST_LINE) continue;
    const x = (BEYOND * (b[0] - a[0])) / metres;
    const z = (BEYOND * (b[1] - a[1])) / metres;
    strokes.line(a[0], a[1], a[0] - x, a[1] - z, LOOK);
    strokes.line(b[0], b[1], b[0] + x, b[1] + z, LOOK);
  }
}
