import type { Projector } from '#base/geo';
import type { Course, CourseMark, Point } from '#race/sim/types';
import type { CourseRecord } from '#session/activity';

/** A point that a boat of the recording may carry: a robotic buoy, or a committee boat at the end of its line. */
export interface HeldPoint extends Point {
  boat?: string;
}

export type HeldMark = CourseMark & HeldPoint;

/** How the places of a set-up come into the scene. */
export interface Places {
  toXZ: Projector['toXZ'];
  /** Where a boat of the recording is at the moment that the course is laid for. */
  boatAt: (boat: string) => Point | null;
}

interface Whereabouts {
  lat?: number | null;
  lon?: number | null;
  boat?: string | null;
}

const NAME_MOST = 12;

/** Where the boat is that carries it, else where it was noted; null for neither. */
export function placePoint({ lat, lon, boat }: Whereabouts, { toXZ, boatAt }: Places): HeldPoint | null {
  const carried = boat ? boatAt(boat) : null;
  if (carried) return { x: carried.x, z: carried.z, boat: boat! };
  if (!isWithin(lat, 90) || !isWithin(lon, 180)) return null;
  const [x, z] = toXZ(lat, lon);
  return boat ? { x, z, boat } : { x, z };
}

/** The set-up's marks that have a place, by their own ids and in their order. */
export function placeMarks(course: CourseRecord | null, places: Places): Map<string, HeldMark> {
  const placed = new Map<string, HeldMark>();
  const marks = Array.isArray(course?.marks) ? course.marks : [];
  marks.forEach((mark, i) => {
    const boat = mark.kind === 'buoy' ? mark.boat_id : null;
    const point = placePoint({ lat: mark.lat, lon: mark.lon, boat }, places);
    if (!point) return;
    const id = mark.id || `${i}`;
    const name = String(mark.name || mark.id || 'mark').slice(0, NAME_MOST);
    const side = mark.rounding === 'stbd' ? 'stbd' : 'port';
    placed.set(id, { id: `k${i}`, name, kind: 'mark', side, ...point });
  });
  return placed;
}

/** The course's points that boats of the recording carry. */
export function heldPoints({ marks, finish }: Course): HeldPoint[] {
  const points: HeldPoint[] = [...Object.values(marks), ...(finish ? [finish.a, finish.b] : [])];
  return [...new Set(points)].filter(({ boat }) => boat);
}

function isWithin(degrees: unknown, limit: number): degrees is number {
  return typeof degrees === 'number' && Math.abs(degrees) <= limit;
}
