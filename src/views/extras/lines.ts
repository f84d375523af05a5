import { Color, Vector3 } from 'three';
import type { View } from '#world/scene/scene';
import { type Look, Strokes } from '../onwater/strokes';
import { waterUniforms } from '../onwater/uniforms';
import type { ScenePoint } from '../types';

export const LINE_COLOURS = { start: '#ffffff', finish: '#43e8d8' } as const;

const LOOKS = { start: look(LINE_COLOURS.start), finish: look(LINE_COLOURS.finish) };
/** Metres of a dash with its gap, up to the distance from which on it would look too short. */
const DASH = { metres: 5, until: 200 };

const scratchMiddle = new Vector3();

/** The course's dashed lines on the water. */
export class Lines extends Strokes {
  private readonly picture;

  constructor(view: View) {
    const uniforms = waterUniforms(view);
    super(uniforms);
    this.name = 'course-lines';
    this.picture = uniforms.uPicture.value;
  }

  /** The picture's size, CSS px. */
  resize(w: number, h: number): void {
    this.picture.set(w, h);
  }

  place(kind: keyof typeof LOOKS, a: ScenePoint, b: ScenePoint, eye: Vector3): void {
    const distance = scratchMiddle.set((a[0] + b[0]) / 2, 0, (a[1] + b[1]) / 2).distanceTo(eye);
    // Dashes grow by doubling only: if they grew a little in every frame, they would crawl along the line.
    const doublings = Math.max(0, Math.ceil(Math.log2(distance / DASH.until)));
    const look = LOOKS[kind];
    look.dash = DASH.metres * 2 ** doublings;
    this.line(a[0], a[1], b[0], b[1], look);
  }
}

function look(colour: string): Look {
  return { color: new Color(colour), alpha: 1, width: 2.5 };
}
