import { layCourse } from '#race/sim/course';
import type { BoatClass, Course, CourseLeg, CourseMark, Point, WaterMap } from '#race/sim/types';

/** A windward and a leeward mark, both left to port, and the start line below them, which is the finish too. */
export interface Rounds {
  laps: number;
  laid: Course;
  /** Shared by all who sail them, so that a mark that drifts does so for everybody. */
  marks: Record<'W' | 'L' | 'pin' | 'boat', CourseMark>;
}

interface RoundsOptions {
  map: WaterMap;
  cls: BoatClass;
  seed: number;
  twd: number;
  laps: number;
  /** Metres from the line to the windward mark. */
  leg: number;
  boats: number;
}

/** Where the leeward mark lies, in windward legs above the line. */
const LEEWARD = 0.15;

export function layRounds({ leg, boats, laps, ...options }: RoundsOptions): Rounds {
  const laid = layCourse({ ...options, fmt: 'full', legM: leg, nBoats: boats, minScale: 1 });
  if (!laid) throw new Error(`There is no room for a leg of ${leg} m.`);
  const { W, pin, boat } = laid.marks;
  const rounded = (id: string, { x, z }: Point) =>
    ({ id, name: id, kind: 'mark', side: 'port', x, z }) satisfies CourseMark;
  const marks = { W: rounded('W', W!), L: rounded('L', placeOn(laid, LEEWARD * laid.L, 0)) };
  return { laps, laid, marks: { ...marks, pin: pin!, boat: boat! } };
}

/** The rounds as a class sails them. */
export function courseFor({ laps, laid, marks }: Rounds, cls: BoatClass): Course {
  const { L } = laid;
  const legs = legsOf(laps);
  return {
    ...laid,
    generic: true,
    fmt: 'session',
    lapCode: 'session',
    laps,
    marks,
    legs,
    len: legs.map((_, i) => (i === 0 ? 0 : i === 1 || i === legs.length - 1 ? L : (1 - LEEWARD) * L)),
    alongOf: { line: 0 },
    gateHalf: 0,
    detectR: Math.max(DETECT.metres, DETECT.hulls * cls.length),
    zoneR: ZONE_HULLS * cls.length,
    finish: { a: marks.pin, b: marks.boat, mid: laid.origin },
  };
}

/** How near a mark a boat rounds it, and the hull lengths within which it has room there. */
const DETECT = { metres: 25, hulls: 9 };
const ZONE_HULLS = 3;

/** The scene point so many metres upwind of the start line and to starboard of its middle. */
export function placeOn(
  { origin, u, c }: Pick<Course, 'origin' | 'u' | 'c'>,
  up: number,
  right: number,
): Point {
  return { x: origin.x + up * u[0] + right * c[0], z: origin.z + up * u[1] + right * c[1] };
}

function legsOf(laps: number): CourseLeg[] {
  const leg = (target: 'W' | 'L', dir: 'up' | 'down') =>
    ({ kind: 'round', mark: target, side: 'port', dir, target }) satisfies CourseLeg;
  const rounds = Array.from({ length: laps }, () => [leg('W', 'up'), leg('L', 'down')]).flat();
  return [
    { kind: 'start', dir: 'up', target: 'W' },
    ...rounds.slice(0, -1),
    { kind: 'finish', dir: 'down', target: 'line' },
  ];
}
