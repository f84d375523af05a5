/*
 * Turns the picture of the course into strokes on the water, anew with each draw. The picture's
 * size and the camera are stored first, since widths and the fading of rungs are worked out from
 * them, and begin comes before the first stroke. Each look passes through fit, which fills one
 * shared object, so line and ring must have read it before the next call.
 */
import { Color, type PerspectiveCamera } from 'three';
import { smooth } from '#base/numbers';
import { type Look, Strokes } from '#views/onwater/strokes';
import { waterUniforms } from '#views/onwater/uniforms';
import type { View } from '#world/scene/scene';
import type { CoursePicture, LadderRung, SceneLine } from '../types';
import { metresPerPixel } from './scale';

/** However near the camera is, a line is no narrower, metres. */
const LEAST_WIDTH = 0.1;
/** Rungs that lie closer together on the picture fade, px: they would run into one white sheet at the horizon. */
const RUNGS_APART = { gone: 2, full: 12 };

const TURQUOISE = 0x43e8d8;
const AMBER = 0xffce4d;

const START = look(0xffffff, 0.95, 5);
const START_DASHES = look(0x1a2a36, 0.95, 2.25, 8);
const FINISH = look(AMBER, 0.95, 6);
const FINISH_DASHES = look(0x111111, 0.95, 2.7, 6);
const LAYLINE = look(TURQUOISE, 0.75, 3, 12);
const RUNG = look(0xdff4ff, 0.5, 2.5);
const LEADERS_RUNG = look(TURQUOISE, 0.9, 4);
const RINGS = [look(AMBER, 0.6, 2.5, 10), look(AMBER, 0.45, 2.5, 10)];

const scratchLook: Look = { color: new Color(), alpha: 1, width: 1 };

/** All lines of the course, in one draw call. */
export class CourseLines extends Strokes {
  private readonly picture;
  private camera!: PerspectiveCamera;

  constructor(view: View) {
    const uniforms = waterUniforms(view);
    super(uniforms);
    this.name = 'tv-course-lines';
    // The uniform's own vector, not a copy: draw sets the size in place, and the height is read
    // back from here.
    this.picture = uniforms.uPicture.value;
  }

  draw({ start, finish, lay, rungs, rings }: CoursePicture, camera: PerspectiveCamera, w: number, h: number) {
    this.picture.set(w, h);
    this.camera = camera;
    this.begin();
    if (rungs) this.ladder(rungs);
    if (rings) {
      for (let i = 0; i < RINGS.length; i++) {
        const [x, z] = rings.c;
        this.ring({ x, z }, rings.r[i]!, this.fit(RINGS[i]!, x, z));
      }
    }
    if (lay) for (const [a, b] of lay) this.between(a, b, LAYLINE);
    this.edge(start, START, START_DASHES);
    this.edge(finish, FINISH, FINISH_DASHES);
  }

  private ladder(rungs: readonly LadderRung[]): void {
    // The first gap stands for all, so the rungs must be evenly spaced; a single one counts as
    // infinitely far from its neighbours.
    const step = rungs.length > 1 ? rungs[1]!.along - rungs[0]!.along : Number.POSITIVE_INFINITY;
    const { position } = this.camera;
    for (const { a, b, lead } of rungs) {
      const x = (a[0] + b[0]) / 2;
      const z = (a[1] + b[1]) / 2;
      // The sine of the angle at which the camera looks down, which shortens the gap: 50 m at a
      // slant of 0.05 and 0.5 m per px leave 5 px, within the fading range.
      const slant = position.y / Math.hypot(position.x - x, position.y, position.z - z);
      const apart = (step * slant) / metresPerPixel(this.camera, x, z, this.picture.y);
      const look = lead ? LEADERS_RUNG : RUNG;
      const seen = lead ? 1 : smooth(RUNGS_APART.gone, RUNGS_APART.full, apart);
      if (seen) this.between(a, b, look, seen);
    }
  }

  private edge(line: SceneLine | null, solid: Look, dashes: Look): void {
    if (!line) return;
    this.between(line[0], line[1], solid);
    this.between(line[0], line[1], dashes);
  }

  private between([ax, az]: SceneLine[0], [bx, bz]: SceneLine[1], own: Look, seen = 1): void {
    const look = this.fit(own, (ax + bx) / 2, (az + bz) / 2);
    // Dims this stroke alone: fit sets alpha anew each time, and the constant look stays as it is.
    look.alpha *= seen;
    this.line(ax, az, bx, bz, look);
  }

  private fit(own: Look, x: number, z: number): Look {
    // In px, like the looks' own widths: at 0.02 m per px it is 5, so a stroke of 3 px grows to 5.
    const least = LEAST_WIDTH / metresPerPixel(this.camera, x, z, this.picture.y);
    scratchLook.color = own.color;
    scratchLook.alpha = own.alpha;
    // Set even when undefined, or a solid line would keep the dashes of the stroke before it.
    scratchLook.dash = own.dash;
    scratchLook.width = Math.max(own.width, least);
    return scratchLook;
  }
}

function look(color: number, alpha: number, width: number, dash?: number): Look {
  return { color: new Color(color), alpha, width, dash };
}
