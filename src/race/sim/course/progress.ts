import { hypot } from '#base/numbers';
import { RADIANS } from '../angles';
import { atan2 } from '../exactmath';
import type { BoatProgress, Course, CourseEvent, CourseLeg, Point } from '../types';
import { across, along, legTarget } from './frame';

const ROUNDED = 160 * RADIANS;
const WRONG_WAY = -120 * RADIANS;
/** Metres beside a line's or gate's end that still count as through it. */
const END_MARGIN = 2;

/** A boat's way in one step, and the race time stamped on what happens in it. */
interface Move {
  px: number;
  pz: number;
  x: number;
  z: number;
  t: number;
}

const scratchMove: Move = { px: 0, pz: 0, x: 0, z: 0, t: 0 };

type Events = readonly CourseEvent[];
const NOTHING: Events = Object.freeze([]);

export function makeProgress(): BoatProgress {
  return {
    leg: 0,
    gunSeen: false,
    ocs: false,
    started: null,
    finished: null,
    sweep: 0,
    splits: [],
    wrong: false,
  };
}

/** Takes a boat's progress over one step, from (px, pz) to (x, z), and tells what happened in it. */
export function updateProgress(
  p: BoatProgress,
  course: Course,
  px: number,
  pz: number,
  x: number,
  z: number,
  t: number,
  gunT: number,
): Events {
  const leg = course.legs[p.leg];
  if (p.finished !== null || !leg) return NOTHING;
  const move = scratchMove;
  move.px = px;
  move.pz = pz;
  move.x = x;
  move.z = z;
  move.t = t;
  switch (leg.kind) {
    case 'start':
      return start(p, course, move, gunT);
    case 'round':
      return round(p, course, leg, move);
    case 'gate':
      return passesGate(course, move) ? advance(p, t, 'rounded') : NOTHING;
    case 'gateFinish':
      return passesGate(course, move) ? finish(p, course, t) : NOTHING;
    case 'finish':
      return passesFinish(course, move) ? finish(p, course, t) : NOTHING;
    default:
      return NOTHING;
  }
}

/** Metres still to sail. */
export function remaining(p: BoatProgress, course: Course, x: number, z: number): number {
  if (p.finished !== null) return 0;
  const { legs, len, alongOf, generic } = course;
  const k = Math.min(Math.max(1, p.leg), legs.length - 1);
  let metres = 0;
  if (generic) {
    const target = legTarget(course, k);
    if (!target) return 0;
    metres = hypot(x - target.x, z - target.z);
  } else {
    const { dir, target } = legs[k]!;
    const up = alongOf[target]! - along(course, x, z);
    metres = dir === 'down' ? -up : up;
  }
  for (let later = k + 1; later < legs.length; later++) metres += len[later]!;
  return Math.max(0, metres);
}

/** Whether a step crosses the segment from a to b, made longer by `margin` at both ends. */
export function crosses(
  px: number,
  pz: number,
  x: number,
  z: number,
  a: Point,
  b: Point,
  margin = 0,
): boolean {
  const length = hypot(b.x - a.x, b.z - a.z) || 1;
  const moreX = ((b.x - a.x) / length) * margin;
  const moreZ = ((b.z - a.z) / length) * margin;
  const ax = a.x - moreX;
  const az = a.z - moreZ;
  const bx = b.x + moreX;
  const bz = b.z + moreZ;
  return (
    isRightOf(ax, az, bx, bz, px, pz) !== isRightOf(ax, az, bx, bz, x, z) &&
    isRightOf(px, pz, x, z, ax, az) !== isRightOf(px, pz, x, z, bx, bz)
  );
}

/** Finished boats by their time, then the others by what they still have to sail. */
export function ranking<Row extends { rem: number; finished: number | null }>(rows: readonly Row[]): Row[] {
  return [...rows].sort((one, other) => {
    if (one.finished !== null && other.finished !== null) return one.finished - other.finished;
    if (one.finished !== null) return -1;
    return other.finished !== null ? 1 : one.rem - other.rem;
  });
}

function start(p: BoatProgress, course: Course, move: Move, gunT: number): Events {
  if (move.t < gunT) return NOTHING;
  const up = along(course, move.x, move.z);
  if (!p.gunSeen) {
    p.gunSeen = true;
    if (up > 0) {
      p.ocs = true;
      return ['ocs'];
    }
  }
  if (p.ocs) {
    if (up >= 0) return NOTHING;
    p.ocs = false;
    return ['ocs-clear'];
  }
  if (!passesLine(course, move)) return NOTHING;
  p.started = move.t;
  return advance(p, move.t, 'started');
}

function round(p: BoatProgress, course: Course, leg: CourseLeg, { px, pz, x, z, t }: Move): Events {
  const mark = course.marks[leg.mark ?? leg.target];
  if (!mark) return NOTHING;
  const dx = x - mark.x;
  const dz = z - mark.z;
  const off = hypot(dx, dz);
  if (off >= course.detectR) {
    if (off > 2 * course.detectR) forgetRounding(p);
    return NOTHING;
  }
  const fromX = px - mark.x;
  const fromZ = pz - mark.z;
  // Positive counter-clockwise seen from above, which leaves the mark to port.
  const swept = atan2(fromZ * dx - fromX * dz, fromX * dx + fromZ * dz);
  p.sweep += leg.side === 'stbd' ? -swept : swept;
  if (p.sweep >= ROUNDED) return advance(p, t, 'rounded');
  if (p.sweep > WRONG_WAY || p.wrong) return NOTHING;
  p.wrong = true;
  return ['wrong-way'];
}

function advance(p: BoatProgress, t: number, event: CourseEvent): Events {
  p.leg++;
  p.splits.push(t);
  forgetRounding(p);
  return [event];
}

function finish(p: BoatProgress, course: Course, t: number): Events {
  p.finished = t;
  p.leg = course.legs.length;
  p.splits.push(t);
  return ['finished'];
}

function forgetRounding(p: BoatProgress): void {
  p.sweep = 0;
  p.wrong = false;
}

/** Upward through the start line. */
function passesLine(course: Course, move: Move): boolean {
  const from = along(course, move.px, move.pz);
  const to = along(course, move.x, move.z);
  if (!(from < 0 && to >= 0)) return false;
  return acrossWhere(course, move, -from / (to - from)) <= course.lineM / 2 + END_MARGIN;
}

/** Downward between the gate's marks. */
function passesGate(course: Course, move: Move): boolean {
  const gate = course.alongOf['gate'];
  if (gate === undefined) return false;
  const from = along(course, move.px, move.pz) - gate;
  const to = along(course, move.x, move.z) - gate;
  if (!(from > 0 && to <= 0)) return false;
  return acrossWhere(course, move, from / (from - to)) <= course.gateHalf + END_MARGIN;
}

function passesFinish(course: Course, move: Move): boolean {
  const { px, pz, x, z } = move;
  const line = course.generic ? course.finish : null;
  return line ? crosses(px, pz, x, z, line.a, line.b, END_MARGIN) : passesLine(course, move);
}

/** Metres from the course's axis after a share of the step. */
function acrossWhere(course: Course, { px, pz, x, z }: Move, share: number): number {
  return Math.abs(across(course, px + share * (x - px), pz + share * (z - pz)));
}

/** False for a point on the line itself. */
function isRightOf(ax: number, az: number, bx: number, bz: number, x: number, z: number): boolean {
  return (bx - ax) * (z - az) - (bz - az) * (x - ax) > 0;
}
