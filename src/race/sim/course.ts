import { dirOf } from './angles';
import { legLength } from './classes';
import { drawJitter, findSpot } from './course/spot';
import type {
  BoatClass,
  Course,
  CourseLeg,
  CourseMark,
  MarkKind,
  Pair,
  Point,
  RaceFormat,
  WaterMap,
} from './types';

export { across, along, legTarget } from './course/frame';
export { makeProgress, ranking, remaining, updateProgress } from './course/progress';

/** Start line for every boat, in hull lengths. */
const LINE_PER_BOAT = 1.5;

const COURSE = {
  /** How far below the start line the gate lies, in windward legs. */
  gateBelow: 0.25,
  /** The line shrinks no further than this when the course does, tenths. */
  lineTenths: 8,
  /** Metres or hull lengths, whichever is more. */
  gateHalf: { metres: 10, hulls: 4 },
  detect: { metres: 25, hulls: 9 },
  zoneHulls: 3,
  lineHulls: 9,
};

interface CourseOptions {
  map: WaterMap;
  cls: BoatClass;
  seed: number;
  /** The wind the course is square to. */
  twd: number;
  /** 1 or 2. */
  laps?: number;
  fmt?: RaceFormat;
  /** Preferred middle. */
  focus?: Pair;
  /** Smallest share of the full course worth sailing. */
  minScale?: number;
  /** Windward leg in place of the class's own, m. */
  legM?: number;
  nBoats?: number;
}

/** Lays the largest course that the water has room for; null when there is none. */
export function layCourse(options: CourseOptions): Course | null {
  const { map, cls, seed, twd, fmt = 'full', focus = [0, 0], minScale = 0.5, nBoats = 6 } = options;
  const fullLeg = options.legM ?? legLength(cls, fmt);
  const fullLine = lineLength(cls, nBoats);
  const laps = fmt === 'full' && (options.laps ?? 1) >= 2 ? 2 : 1;
  const u = windUnit(twd);
  const c = crossUnit(twd);
  const jitter = drawJitter(seed, cls.id);
  for (let tenths = 10; tenths >= Math.max(1, 10 * minScale - 1e-8); tenths--) {
    // In whole tenths: times 0.7, a length can come out just under a half and be rounded down.
    const L = Math.round((fullLeg * tenths) / 10);
    const lineM = Math.round((fullLine * Math.max(COURSE.lineTenths, tenths)) / 10);
    const spot = findSpot({ map, cls, jitter, u, c, L, lineM, gate: -COURSE.gateBelow * L, focus });
    if (spot) return buildCourse(cls, twd, u, c, spot, L, lineM, fmt, laps);
  }
  return null;
}

/** Metres of start line that a fleet needs. */
export function lineLength(cls: BoatClass, nBoats: number): number {
  const shortest = cls.lineMin ?? COURSE.lineHulls * cls.length;
  return Math.round(Math.max(shortest, LINE_PER_BOAT * cls.length * Math.max(1, nBoats)));
}

/** Into the wind. */
export function windUnit(twd: number): Pair {
  return dirOf(twd);
}

/** Across the wind, to starboard of a boat that heads straight into it. */
export function crossUnit(twd: number): Pair {
  const [x, z] = dirOf(twd);
  return [-z, x];
}

function buildCourse(
  cls: BoatClass,
  twd: number,
  u: Pair,
  c: Pair,
  origin: Point,
  L: number,
  lineM: number,
  fmt: RaceFormat,
  laps: number,
): Course {
  const quick = fmt === 'quick';
  const gate = -COURSE.gateBelow * L;
  const gateHalf = atLeast(COURSE.gateHalf, cls);
  const alongOf: Record<string, number> = { W: L, gate, line: 0 };
  const mark = (id: string, name: string, kind: MarkKind, up: number, right: number): CourseMark => ({
    id,
    name,
    kind,
    x: origin.x + up * u[0] + right * c[0],
    z: origin.z + up * u[1] + right * c[1],
  });
  const legs = legsOf(fmt, laps);
  return {
    twd,
    L,
    lineM,
    laps,
    fmt,
    lapCode: quick ? 0 : laps,
    origin,
    u,
    c,
    marks: {
      W: mark('W', '1', 'windward', L, 0),
      G1: mark('G1', quick ? 'Finish' : '3P', 'gate', gate, -gateHalf),
      G2: mark('G2', quick ? 'Finish' : '3S', 'gate', gate, gateHalf),
      pin: mark('pin', 'Pin', 'pin', 0, -lineM / 2),
      boat: mark('boat', 'Committee', 'committee', 0, lineM / 2),
    },
    legs,
    len: lengthsOf(legs, alongOf),
    alongOf,
    gateHalf,
    detectR: atLeast(COURSE.detect, cls),
    zoneR: COURSE.zoneHulls * cls.length,
  };
}

const START: CourseLeg = { kind: 'start', dir: 'up', target: 'W' };
const WINDWARD: CourseLeg = { kind: 'round', mark: 'W', side: 'port', dir: 'up', target: 'W' };

export function legsOf(fmt: RaceFormat, laps: number): CourseLeg[] {
  return fmt === 'quick' ? quickLegs() : fullLegs(laps);
}

/** Metres of each leg along the wind. */
export function lengthsOf(legs: readonly CourseLeg[], alongOf: Readonly<Record<string, number>>): number[] {
  return legs.map(({ target }, k) => {
    const from = k > 1 ? legs[k - 1]!.target : 'line';
    return k === 0 ? 0 : Math.abs(alongOf[target]! - alongOf[from]!);
  });
}

function quickLegs(): CourseLeg[] {
  return [START, WINDWARD, { kind: 'gateFinish', dir: 'down', target: 'gate' }];
}

function fullLegs(laps: number): CourseLeg[] {
  const lap: CourseLeg[] = [WINDWARD, { kind: 'gate', dir: 'down', target: 'gate' }];
  const sailed = Array.from({ length: laps }, () => lap).flat();
  return [START, ...sailed, { kind: 'finish', dir: 'up', target: 'line' }];
}

function atLeast({ metres, hulls }: { metres: number; hulls: number }, cls: BoatClass): number {
  return Math.max(metres, hulls * cls.length);
}
