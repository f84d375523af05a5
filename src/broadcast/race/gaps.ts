import type { BoardRow } from '../board';
import type { Point2 } from './flat';
import type { LegAxis } from './legs';

/** The leader's lead over a boat along an axis, metres; negative when the boat is ahead. */
export function gapAlong(leader: Point2, boat: Point2, axis: Point2): number {
  return (leader[0] - boat[0]) * axis[0] + (leader[1] - boat[1]) * axis[1];
}

/** How far each racing boat is behind the first of them, by id; null where nothing tells. */
export function gapsMetres(
  rows: readonly BoardRow[],
  positionOf: (id: string) => Point2 | null | undefined,
  axisOf: (row: BoardRow) => LegAxis | null | undefined,
): Map<string, number | null> {
  const gaps = new Map<string, number | null>();
  const racing = rows.filter((row) => row.status === 'racing');
  const leader = racing[0];
  const leaderAt = leader && positionOf(leader.boat_id);
  if (!leaderAt) return gaps;
  for (const row of racing) {
    const at = positionOf(row.boat_id);
    if (at) gaps.set(row.boat_id, row === leader ? 0 : gapBetween(leader, leaderAt, row, at, axisOf));
  }
  return gaps;
}

function gapBetween(
  leader: BoardRow,
  leaderAt: Point2,
  row: BoardRow,
  at: Point2,
  axisOf: (row: BoardRow) => LegAxis | null | undefined,
): number | null {
  // On another leg the straight distance says nothing: the boats may sail towards each other.
  if (row.leg !== leader.leg && leader.progress_m != null && row.progress_m != null)
    return wholeGap(leader.progress_m - row.progress_m);
  const leg = axisOf(row);
  if (leg) return wholeGap(gapAlong(leaderAt, at, leg.axis));
  return row.gap_m == null ? null : Math.round(row.gap_m);
}

function wholeGap(metres: number): number {
  return Math.max(0, Math.round(metres));
}
