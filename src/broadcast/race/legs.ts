import { angDiff } from '#base/geo';
import type { BoardRow, RaceBoard } from '../board';
import { ahead, bearing, type Point2, unit } from './flat';

/** The unit vector along which progress on a leg is measured. */
export interface LegAxis {
  kind: 'up' | 'down' | 'reach';
  axis: Point2;
}

export interface Layline {
  side: 'starboard' | 'port';
  /** The mark. */
  a: Point2;
  b: Point2;
}

/** Where a boat is bound, in the points that the caller counts in. */
export interface NextPoint<Point> {
  leg: number | null;
  legs: number | null;
  id: string;
  name: string;
  pos: Point | null;
}

type Maybe<T> = T | null | undefined;

/** Off the wind, degrees: up to the first a leg is a beat, from the second on a run. */
const BEAT_TO = 60;
const RUN_FROM = 120;

/** From one close-hauled course to the other, degrees. */
const TACK_ANGLES: ReadonlyMap<string, number> = new Map([
  ['optimist', 95],
  ['ilca', 88],
  ['laser', 88],
  ['keelboat', 80],
]);
const USUAL_TACK_ANGLE = 90;

/** The gybing angle follows from the tacking angle, and never gets narrower than this; degrees. */
const GYBE = { perTackDegree: 1.7, least: 25 };

/** Null when neither the wind nor the leg is known. */
export function legAxis(twd: Maybe<number>, leg: Maybe<number>): LegAxis | null {
  if (!isKnown(twd)) return leg == null ? null : { kind: 'reach', axis: unit(leg) };
  const offWind = leg == null ? 0 : Math.abs(angDiff(leg, twd));
  if (offWind <= BEAT_TO) return { kind: 'up', axis: unit(twd) };
  if (offWind >= RUN_FROM) return { kind: 'down', axis: unit(twd + 180) };
  return { kind: 'reach', axis: unit(leg!) };
}

export function legBearing(from: Maybe<Point2>, to: Maybe<Point2>): number | null {
  return from && to ? bearing(from, to) : null;
}

/** By boat class or model. */
export function tackAngle(boat: Maybe<string>): number {
  return TACK_ANGLES.get(String(boat).toLowerCase()) ?? USUAL_TACK_ANGLE;
}

/** The last courses on which a boat still fetches the mark; none without wind or mark. */
export function laylines(
  mark: Maybe<Point2>,
  twd: Maybe<number>,
  tackDegrees: number,
  metres: number,
  downwind = false,
): [Layline, Layline] | [] {
  if (!mark || !isKnown(twd)) return [];
  const gybeDegrees = Math.max(GYBE.least, 180 - GYBE.perTackDegree * tackDegrees);
  const half = (downwind ? gybeDegrees : tackDegrees) / 2;
  const middle = downwind ? twd : twd + 180;
  return [
    { side: 'starboard', a: mark, b: ahead(mark, unit(middle - half), metres) },
    { side: 'port', a: mark, b: ahead(mark, unit(middle + half), metres) },
  ];
}

/** `finish` is the middle of the finish line. */
export function nextMark<Point>(
  row: Maybe<BoardRow>,
  course: RaceBoard['course'],
  project: (lat: number, lon: number) => Point,
  finish: Maybe<Point>,
): NextPoint<Point> | null {
  if (!row?.next) return null;
  const { id, name } = row.next;
  const mark = course?.marks?.find((mark) => mark.id === id);
  const markPos = mark?.lat != null && mark.lon != null ? project(mark.lat, mark.lon) : null;
  const pos = id === 'finish' ? (finish ?? null) : markPos;
  return { leg: row.leg || null, legs: row.legs || null, id, name, pos };
}

function isKnown(degrees: Maybe<number>): degrees is number {
  return Number.isFinite(degrees);
}
