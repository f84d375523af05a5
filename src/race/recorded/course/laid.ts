import { angDiff, wrap360 } from '#base/geo';
import { clamp, finiteNumber } from '#base/numbers';
import { bearing } from '#race/sim/angles';
import { crossUnit, legTarget, windUnit } from '#race/sim/course';
import type { BoatClass, Course, CourseLeg, CourseMark, FinishLine, Pair, Point } from '#race/sim/types';
import type { CourseRecord } from '#session/activity';
import { type HeldMark, type HeldPoint, type Places, placeMarks, placePoint } from './points';
import { lineEnds, type RaceSetup } from './setup';

export interface CourseWish extends Places {
  /** Where the wind comes from at the gun. */
  twd: number;
  cls: BoatClass;
}

const COURSE = {
  shortestLine: 3,
  mostLaps: 20,
  /** What the views take for the course's size at least, and for a sail without a course, m. */
  leastL: 60,
  freeL: 300,
  /** A rounding counts within so many metres and hull lengths. */
  detect: { metres: 25, hulls: 9 },
  zoneHulls: 3,
  /** Degrees off the wind within which a leg is a beat, and from which it is a run. */
  beat: 70,
  run: 110,
};

/** The session's own course as a race sails it; null where its line or its marks have no place. */
export function courseFromSession(setup: Omit<RaceSetup, 'gunMs'>, wish: CourseWish): Course | null {
  const ends = lineEnds(setup.line, setup.gates);
  const placed = placeMarks(setup.course, wish);
  const rounds = roundsOf(setup.course, placed);
  const [a, b] = ends ? placeLine(ends.start, wish) : [];
  if (!ends || !a || !b || !rounds.length) return null;
  const lineM = Math.hypot(b.x - a.x, b.z - a.z);
  if (lineM < COURSE.shortestLine) return null;

  const origin = middle(a, b);
  const u = startDirection(a, b, origin, rounds[0]!);
  const c: Pair = [-u[1], u[0]];
  const rightOf = ({ x, z }: Point) => (x - origin.x) * c[0] + (z - origin.z) * c[1];
  const [pin, boat] = rightOf(a) < rightOf(b) ? [a, b] : [b, a];
  const line: Record<'pin' | 'boat', CourseMark> = {
    pin: Object.assign(pin, { id: 'pin', name: 'Pin', kind: 'pin' as const }),
    boat: Object.assign(boat, { id: 'boat', name: 'Committee', kind: 'committee' as const }),
  };
  const marks: Record<string, CourseMark> = { ...line };
  for (const mark of new Set(rounds)) {
    mark.id = `k${Object.keys(marks).length - 2}`;
    marks[mark.id] = mark;
  }

  const [from, to] = ends.finish && ends.finish !== 'same' ? placeLine(ends.finish, wish) : [];
  const own = from && to ? finishLine(from, to) : finishLine(pin, boat);
  const finish = ends.finish === null ? null : own;
  const laps = clamp(Math.trunc(finiteNumber(setup.course?.laps) || 1), 1, COURSE.mostLaps);
  const course: Course = {
    ...sessionCourse(wish),
    lineM,
    laps,
    origin,
    u,
    c,
    marks,
    finish,
    legs: legsOf(Array.from({ length: laps }, () => rounds).flat(), origin, finish, wish.twd),
  };
  course.len = course.legs.map((_, k) => (k === 0 ? 0 : legLength(course, k)));
  course.L = Math.max(COURSE.leastL, ...course.len);
  return course;
}

/** For a free sail: the session's marks about a place, and no legs to sail. */
export function freeCourse(
  origin: Point,
  marks: ReadonlyMap<string, CourseMark>,
  wish: Omit<CourseWish, keyof Places>,
): Course {
  return {
    ...sessionCourse(wish),
    free: true,
    origin: { x: origin.x, z: origin.z },
    marks: Object.fromEntries([...marks.values()].map((mark) => [mark.id, mark])),
    legs: [
      { kind: 'start', dir: 'up', target: 'none' },
      { kind: 'free', dir: 'up', target: 'none' },
    ],
    len: [0, 0],
  };
}

/** What every course of a session has in common; those without a line look into the wind. */
function sessionCourse({ twd, cls }: Omit<CourseWish, keyof Places>): Course {
  return {
    generic: true,
    twd: wrap360(twd),
    L: COURSE.freeL,
    lineM: 0,
    laps: 1,
    fmt: 'session',
    lapCode: 'session',
    origin: { x: 0, z: 0 },
    u: windUnit(twd),
    c: crossUnit(twd),
    marks: {},
    legs: [],
    len: [],
    alongOf: { line: 0 },
    gateHalf: 0,
    detectR: Math.max(COURSE.detect.metres, COURSE.detect.hulls * cls.length),
    zoneR: COURSE.zoneHulls * cls.length,
    finish: null,
  };
}

/** The marks in the order they are rounded. */
function roundsOf(course: CourseRecord | null, placed: Map<string, HeldMark>): HeldMark[] {
  const order = Array.isArray(course?.sequence) ? course.sequence : [...placed.keys()];
  return order.flatMap((id) => placed.get(id) ?? []);
}

function placeLine(ends: readonly Parameters<typeof placePoint>[0][], places: Places): (HeldPoint | null)[] {
  return ends.map((end) => placePoint(end, places));
}

/** Square to the line, toward the first mark. */
function startDirection(a: Point, b: Point, origin: Point, first: Point): Pair {
  const length = Math.hypot(b.x - a.x, b.z - a.z);
  const u: Pair = [-(b.z - a.z) / length, (b.x - a.x) / length];
  const isBehind = (first.x - origin.x) * u[0] + (first.z - origin.z) * u[1] < 0;
  return isBehind ? [-u[0], -u[1]] : u;
}

function legsOf(rounds: HeldMark[], origin: Point, finish: FinishLine | null, twd: number): CourseLeg[] {
  const legs: CourseLeg[] = [{ kind: 'start', dir: 'up', target: rounds[0]!.id }];
  let from = origin;
  for (const mark of rounds) {
    const { id, side } = mark;
    legs.push({ kind: 'round', mark: id, side, dir: legDirection(from, mark, twd), target: id });
    from = mark;
  }
  if (finish) legs.push({ kind: 'finish', dir: legDirection(from, finish.mid, twd), target: 'line' });
  return legs;
}

function legDirection(from: Point, to: Point, twd: number): CourseLeg['dir'] {
  const off = Math.abs(angDiff(twd, bearing(to.x - from.x, to.z - from.z)));
  if (off < COURSE.beat) return 'up';
  return off > COURSE.run ? 'down' : 'reach';
}

function legLength(course: Course, leg: number): number {
  const from = leg === 1 ? course.origin : legTarget(course, leg - 1)!;
  const to = legTarget(course, leg)!;
  return Math.hypot(to.x - from.x, to.z - from.z);
}

function finishLine(a: Point, b: Point): FinishLine {
  return { a, b, mid: middle(a, b) };
}

function middle(a: Point, b: Point): Point {
  return { x: (a.x + b.x) / 2, z: (a.z + b.z) / 2 };
}
