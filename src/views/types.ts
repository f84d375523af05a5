import type { ScreenBox } from '#world/fleet/types';

/** What the views show one another of the race course, and what draws itself on the 2D map. */

/** Scene metres. */
export type ScenePoint = [x: number, z: number];

/** The course as the water layers read it. A replay's comes from the session, a game's from its race; marks and line
 *  ends are theirs alone, and only `at` knows where they are. */
export interface CourseExtras {
  /** There is at least one mark or line. */
  readonly hasCourse: boolean;
  readonly course: {
    readonly marks: readonly CourseMark[];
    readonly lines: readonly CourseLine[];
  };
  /** Where a mark or a line's end is at a moment (ms), written into `result`; null while nobody knows. */
  at(place: object, t: number, result?: ScenePoint): ScenePoint | null;
  /** The start line's label counts down to the gun; the water layers write it. */
  countdown: boolean;
}

export interface CourseMark {
  name?: string;
}

export interface CourseLine {
  /** "start", "finish" or another word. */
  kind: string;
  a: object;
  b: object;
}

/** Scene metres to overlay px. */
export type ToPx = (metres: number) => number;

/** Draws itself on the 2D map's overlay, under the boats. */
export interface MapDrawing {
  /** `mpp` is metres a px, `t` the moment on show. */
  draw2d(g: CanvasRenderingContext2D, sx: ToPx, sy: ToPx, mpp: number, t: number): void;
  /** Texts just drawn that boats' names keep off, overlay px. */
  readonly texts?: readonly ScreenBox[];
}
