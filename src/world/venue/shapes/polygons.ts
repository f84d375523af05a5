import type { Point, Ring } from '#base/outlines';
import type { Box } from './cells';

/** Cutting convex shapes along straight lines that run north–south or east–west. */

/** What a convex shape has outside a box: west and east of it and, between those, north and south. */
export function outsideParts(shape: Ring, [x0, z0, x1, z1]: Box): Ring[] {
  const between = cut(cut(shape, 0, 1, x0), 0, -1, x1);
  return [
    cut(shape, 0, -1, x0),
    cut(shape, 0, 1, x1),
    cut(between, 1, -1, z0),
    cut(between, 1, 1, z1),
  ].filter((part) => part.length > 2);
}

/** The part of a convex shape whose coordinate (0 x, 1 z) lies beyond a line: above it for side 1, below
 *  for side −1. Two shapes with a common edge are cut at the same point of it. */
export function cut(shape: Ring, axis: 0 | 1, side: 1 | -1, line: number): Ring {
  const kept: Ring = [];
  for (let i = 0; i < shape.length; i++) {
    const from = shape[i]!;
    const to = shape[(i + 1) % shape.length]!;
    const isFromIn = side * (from[axis] - line) > 0;
    if (isFromIn) kept.push(from);
    if (isFromIn !== side * (to[axis] - line) > 0) kept.push(crossing(from, to, axis, line));
  }
  return kept;
}

function crossing(from: Point, to: Point, axis: 0 | 1, line: number): Point {
  const [low, high] = from[axis] < to[axis] ? [from, to] : [to, from];
  const share = (line - low[axis]) / (high[axis] - low[axis]);
  const other = (1 - axis) as 0 | 1;
  const across = low[other] + (high[other] - low[other]) * share;
  return axis === 0 ? [line, across] : [across, line];
}
