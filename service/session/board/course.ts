import { angDiff, makeProjector, type Projector } from '#base/geo';
import type { CourseMark, Recording } from '../../recording';

/** Scene metres: x east, z south. */
export type Point = readonly [x: number, z: number];

interface Leg {
  /** A mark, or the finish line. */
  to: CourseMark | null;
  target: Point;
  /** Progress is measured along it, as on a windward leg boats sail across as much as up. */
  axis: Point;
  metres: number;
}

export interface LaidCourse {
  projector: Projector;
  /** The start line's ends, which the finish has too: the pin and the committee boat. */
  line: readonly [pin: Point, committee: Point];
  legs: readonly Leg[];
}

/** A leg within so many degrees of the wind is sailed by it, up or down. */
const BY_THE_WIND = 60;

/** The recorded course as a race for one wind direction. */
export function layOut({ center, course, line }: Recording, twd: number | null): LaidCourse {
  const projector = makeProjector(...center);
  const place = ({ lat, lon }: { lat: number; lon: number }) => projector.toXZ(lat, lon);
  const ends = [place(line.a), place(line.b)] as const;
  const middle: Point = [(ends[0][0] + ends[1][0]) / 2, (ends[0][1] + ends[1][1]) / 2];
  let from = middle;
  const legs = course.sequence.slice(1).map((id) => {
    const to = course.marks.find((mark) => mark.id === id) ?? null;
    const target = to ? place(to) : middle;
    const axis = axisOf(from, target, twd);
    const leg = { to, target, axis, metres: ahead(from, target, axis) };
    from = target;
    return leg;
  });
  return { projector, line: ends, legs };
}

/** Metres sailed along the course by a boat that has so many legs behind it. */
export function progressOf(laid: LaidCourse, done: number, boat: Point): number {
  const leg = laid.legs[done];
  const behind = legsSailed(laid, done);
  if (!leg) return behind;
  const sailed = leg.metres - Math.max(0, ahead(boat, leg.target, leg.axis));
  // Beyond the mark that it has just rounded a boat is no further back than those who still come to it.
  return behind + (done ? Math.max(0, sailed) : sailed);
}

export function legsSailed({ legs }: LaidCourse, done: number): number {
  return legs.slice(0, done).reduce((sum, { metres }) => sum + metres, 0);
}

/** Metres behind the start line, which boats cross toward the first mark; negative beyond it. */
export function behindLine({ line: [pin, committee], legs }: LaidCourse, boat: Point): number {
  const across: Point = [committee[0] - pin[0], committee[1] - pin[1]];
  const sideOf = ([x, z]: Point) =>
    ((x - pin[0]) * across[1] - (z - pin[1]) * across[0]) / Math.hypot(...across);
  const metres = sideOf(boat);
  return sideOf(legs[0]!.target) > 0 ? -metres : metres;
}

/** Metres to the nearest point of the line. */
export function awayFromLine({ line: [pin, committee] }: LaidCourse, boat: Point): number {
  const along: Point = [committee[0] - pin[0], committee[1] - pin[1]];
  const share = ahead(pin, boat, along) / Math.hypot(...along) ** 2;
  const nearest = Math.max(0, Math.min(1, share));
  return apart(boat, [pin[0] + nearest * along[0], pin[1] + nearest * along[1]]);
}

export function apart([x1, z1]: Point, [x2, z2]: Point): number {
  return Math.hypot(x2 - x1, z2 - z1);
}

function ahead([x1, z1]: Point, [x2, z2]: Point, [axisX, axisZ]: Point): number {
  return (x2 - x1) * axisX + (z2 - z1) * axisZ;
}

function axisOf([x1, z1]: Point, [x2, z2]: Point, twd: number | null): Point {
  const leg = (Math.atan2(x2 - x1, z1 - z2) * 180) / Math.PI;
  let along = leg;
  if (twd !== null) {
    const off = Math.abs(angDiff(twd, leg + 360));
    if (off <= BY_THE_WIND) along = twd;
    else if (off >= 180 - BY_THE_WIND) along = twd + 180;
  }
  const radians = (along * Math.PI) / 180;
  return [Math.sin(radians), -Math.cos(radians)];
}
