import { ahead, type Point2 } from './flat';
import { gapAlong } from './gaps';

/** A line across the leg. */
export interface Rung {
  /** Rung 0 lies on the origin. */
  k: number;
  /** Metres from the origin along the axis. */
  along: number;
  /** The right end, seen along the axis, and the left one. */
  a: Point2;
  b: Point2;
}

/** Metres between two rungs, for courses shorter than `below`. */
const STEPS = [
  { below: 250, step: 10 },
  { below: 700, step: 25 },
  { below: 1600, step: 50 },
];
const WIDEST_STEP = 100;
const UNKNOWN_SIZE_STEP = 25;
const MOST_RUNGS = 80;

export function ladderStep(courseMetres: number | null | undefined): number {
  if (!courseMetres || courseMetres < 0) return UNKNOWN_SIZE_STEP;
  return STEPS.find(({ below }) => courseMetres < below)?.step ?? WIDEST_STEP;
}

/** Enough of them to cover the axis from `minAlong` to `maxAlong`. */
export function rungs(
  origin: Point2,
  axis: Point2,
  minAlong: number,
  maxAlong: number,
  step: number,
  halfWidth: number,
): Rung[] {
  if (!(step > 0 && maxAlong >= minAlong)) return [];
  const left: Point2 = [-axis[1], axis[0]];
  const first = Math.floor(minAlong / step);
  const count = Math.min(MOST_RUNGS, Math.ceil(maxAlong / step) - first + 1);
  return Array.from({ length: count }, (_, i) => {
    const k = first + i;
    const along = k * step;
    const middle = ahead(origin, axis, along);
    return { k, along, a: ahead(middle, left, -halfWidth), b: ahead(middle, left, halfWidth) };
  });
}

/** The index of the rung nearest to a point. */
export function rungOf(origin: Point2, axis: Point2, point: Point2, step: number): number {
  return Math.round(gapAlong(point, origin, axis) / step);
}
