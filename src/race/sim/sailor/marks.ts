import { angDiff, RADIANS, sgn } from '../angles';
import { AUTO_R, BOAT_R, MARK_SIZE } from '../constants';
import { atan2 } from '../exactmath';
import type { AiContext, CourseMark } from '../types';
import { apart, bearingTo, distanceTo } from './heading';

const KEEP_OFF = {
  /** Metres kept between hull and mark. */
  room: 0.5,
  /** How far ahead it looks: hull lengths and seconds of speed. */
  hulls: 1,
  seconds: 3,
  /** Degrees inside close-hauled that are still sailed. */
  pinch: 2,
};

/** The wanted heading, or the one next to it that does not run into a mark. */
export function clearOfMarks(c: AiContext, wanted: number, up: number): number {
  const mark = markAhead(c, wanted);
  if (!mark) return wanted;
  const { st } = c;
  const bearing = bearingTo(st, mark.x, mark.z);
  const away = sgn(angDiff(bearing, wanted));
  const off = offAngle(c, mark);
  const near = bearing + away * off;
  return apart(near, st.twd) < up - KEEP_OFF.pinch ? bearing - away * off : near;
}

/** The nearest mark in the way of a heading, if any. */
export function markAhead(c: AiContext, heading: number): CourseMark | null {
  const { st, cls, course } = c;
  let nearest = KEEP_OFF.hulls * cls.length + KEEP_OFF.seconds * st.v;
  let found: CourseMark | null = null;
  for (const id in course.marks) {
    const mark = course.marks[id]!;
    const d = distanceTo(st, mark.x, mark.z);
    if (d >= nearest) continue;
    if (apart(heading, bearingTo(st, mark.x, mark.z)) >= offAngle(c, mark)) continue;
    nearest = d;
    found = mark;
  }
  return found;
}

/** Degrees off a mark's bearing that pass it with room. */
function offAngle({ st, cls }: AiContext, mark: CourseMark): number {
  const radius = mark.kind === 'committee' ? BOAT_R : Math.max(AUTO_R, MARK_SIZE[cls.id].radius);
  const room = radius + cls.beam / 2 + KEEP_OFF.room;
  const d = distanceTo(st, mark.x, mark.z);
  return d <= room ? 90 : atan2(room, Math.sqrt(d * d - room * room)) / RADIANS;
}
