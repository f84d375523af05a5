import type { ClassId, RaceFormat } from './classes';
import type { Pair, Point } from './point';

export type MarkKind = 'windward' | 'gate' | 'pin' | 'committee' | 'mark';
type MarkSide = 'port' | 'stbd';

export interface CourseMark extends Point {
  id: string;
  /** The label drawn beside the mark. */
  name: string;
  kind: MarkKind;
  /** The side it is left on; a recorded session's marks only. */
  side?: MarkSide;
}

/** A mark as an obstacle to hulls. */
export interface SolidMark extends CourseMark {
  /** Metres within which a hull touches it. */
  r: number;
  auto: boolean;
}

export interface CourseLeg {
  kind: 'start' | 'round' | 'gate' | 'gateFinish' | 'finish' | 'free';
  dir: 'up' | 'down' | 'reach';
  /** 'W', 'gate', 'line', 'none' or the key of a recorded session's mark. */
  target: string;
  mark?: string;
  side?: MarkSide;
}

export interface FinishLine {
  a: Point;
  b: Point;
  mid: Point;
}

export interface Course {
  twd: number;
  /** Windward leg, m. */
  L: number;
  lineM: number;
  laps: number;
  fmt: RaceFormat | 'session';
  /** 0 for the quick course, else the laps. */
  lapCode: number | 'session';
  /** The start line's middle. */
  origin: Point;
  /** Unit vectors into the wind, and across it to starboard of that. */
  u: Pair;
  c: Pair;
  marks: Record<string, CourseMark>;
  legs: CourseLeg[];
  /** Metres of each leg along the wind. */
  len: number[];
  /** Metres upwind of the start line, by a leg's `target`. */
  alongOf: Record<string, number>;
  gateHalf: number;
  /** Metres from a mark within which a rounding is counted, and of the zone where mark-room is decided. */
  detectR: number;
  zoneR: number;
  /** The course comes from a recorded session. */
  generic?: boolean;
  /** A recorded session's free sail: no legs to sail. */
  free?: boolean;
  finish?: FinishLine | null;
  /** What a recorded session's course also carries; the race itself reads none of it. */
  seed?: number;
  cls?: ClassId;
  scale?: number;
  /** Metres of all legs. */
  total?: number;
  fleetSize?: number;
}

/** One boat's progress round the course. */
export interface BoatProgress {
  leg: number;
  gunSeen: boolean;
  /** Over the line at the gun and not yet back. */
  ocs: boolean;
  started: number | null;
  /** Without penalty time. */
  finished: number | null;
  /** Radians swept round the mark, positive in the leg's direction. */
  sweep: number;
  splits: number[];
  wrong: boolean;
}

export type CourseEvent = 'ocs' | 'ocs-clear' | 'started' | 'rounded' | 'wrong-way' | 'finished';
