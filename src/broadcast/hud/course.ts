/*
 * Gives the panels one flat frame in metres for the course, and the wind and leg directions
 * derived from it. Callers make one projection per board and hand it on, since points from two
 * projections can't be compared.
 */
import type { BoardLine, BoardRow, RaceBoard } from '../board';
import { enu, type Point2 } from '../race/flat';
import { type LegAxis, legAxis, legBearing } from '../race/legs';

type Project = (lat: number, lon: number) => Point2;
type Maybe<T> = T | null | undefined;

/** Where nothing of the course is known, latitude and longitude. */
const SOMEWHERE = [55.3, 21] as const;

/** To metres about the course. */
export function projection(board: Maybe<RaceBoard>): Project {
  // The origin is end a of the start line, else the first mark with a full position, else a fixed
  // place.
  const start = board?.lines?.start;
  if (start) return enu(start.aLat, start.aLon);
  const mark = board?.course?.marks?.find(({ lat, lon }) => lat != null && lon != null);
  return mark ? enu(mark.lat!, mark.lon!) : enu(...SOMEWHERE);
}

export function twdOf(board: Maybe<RaceBoard>): number | null {
  // A direction of 0 is kept, as only null or undefined falls through.
  return board?.twd ?? board?.wind?.twd ?? null;
}

export function finishMiddle(board: RaceBoard, project: Project): Point2 | null {
  const { start, finish, finish_same } = board.lines ?? {};
  return middle(finish ?? (finish_same ? start : null), project);
}

function middle(line: Maybe<BoardLine>, project: Project): Point2 | null {
  if (!line) return null;
  const a = project(line.aLat, line.aLon);
  const b = project(line.bLat, line.bLon);
  return [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2];
}

/** For each boat the axis along which its gap is measured. */
export function legAxes(board: RaceBoard, project: Project): (row: BoardRow) => LegAxis | null {
  const twd = twdOf(board);
  const start = middle(board.lines?.start, project);
  const finish = finishMiddle(board, project);
  const marks = new Map<string, Point2>();
  for (const { id, lat, lon } of board.course?.marks ?? []) {
    // A mark without a position stays out, so looking it up later gives undefined.
    if (lat != null && lon != null) marks.set(id, project(lat, lon));
  }
  return ({ next, leg }) => {
    if (!next) return legAxis(twd, null);
    const to = next.id === 'finish' ? finish : marks.get(next.id);
    // Legs count from 1: leg 2 begins at entries[1]. Without a leg or an entry it begins at the
    // start line.
    const entry = leg ? board.course?.entries?.[leg - 1] : null;
    const from = !entry || entry.id === 'start' ? start : marks.get(entry.id);
    return legAxis(twd, legBearing(from, to));
  };
}
