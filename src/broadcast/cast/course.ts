/*
 * Turns the board, the wind and the boats' places into what is drawn of a race: lines, marks,
 * laylines, ladder, rings and wind arrow. The fixed pieces come first, since their extent gives
 * the size that the arrow, and a leg without a known beginning, are scaled by. Then the leader's
 * next mark and the beginning of its leg span the ladder. The functions keep no state; the caller
 * passes the last step back in. Scene z grows southwards while the race arithmetic has north up,
 * so points pass through `flat` on the way in and out.
 */
import type { BoardLine, BoardRow, RaceBoard } from '../board';
import { bearing, dist, type Point2 } from '../race/flat';
import { gapAlong } from '../race/gaps';
import { ladderStep, rungOf, rungs } from '../race/ladder';
import { type LegAxis, laylines, legAxis, nextMark, tackAngle } from '../race/legs';
import type { CourseMarkPoint, CoursePicture, LadderRung, NextMark, SceneLine, ScenePoint } from '../types';

/** What the course is laid out from; places are scene metres. */
export interface CourseMoment {
  board: RaceBoard | null | undefined;
  /** Epoch ms. */
  t: number;
  /** Where the wind comes from. */
  twd: number | null;
  training: boolean;
  toXZ(lat: number, lon: number): ScenePoint;
  /** The competitors in the picture, by id. */
  boats: ReadonlyMap<string, ScenePoint>;
  /** Their class or model. */
  boatClass: string | undefined;
}

export interface CourseLayout {
  picture: CoursePicture;
  /** The middle of all that belongs to the race. */
  middle: ScenePoint;
  /** Metres between two rungs. */
  step: number;
  /**
   * Also null when the next mark is known but has no place.
   */
  next: NextMark | null;
  /** Where its leg begins. */
  from: ScenePoint | null;
}

/** The start line stays for so long after the gun, ms. */
const LINE_AFTER_GUN = 60_000;
const RINGS = [50, 100] as const;
/** Shares of the leg's length, and the least in metres. */
const LAYLINE = { ofLeg: 0.8, least: 150 };
/**
 * A leg of 400 m gets rungs reaching 180 m to each side and a ladder of at most 520 m; below about
 * 133 m the 60 m take over.
 */
const LADDER = { halfWidth: { ofLeg: 0.45, least: 60 }, longest: 1.3 };
/** Shares of the course's radius, and limits in metres; the arrow lies to leeward of the line's left. */
const ARROW = {
  downwind: { ofSize: 0.25, least: 40 },
  aside: 0.35,
  length: { ofSize: 0.13, least: 25, most: 90 },
};

/**
 * Stands in until the first layout; its step is the first `stepBefore`.
 */
export const NO_COURSE: CourseLayout = {
  picture: { start: null, finish: null, marks: [], lay: null, rungs: null, rings: null, wind: null },
  middle: [0, 0],
  step: ladderStep(null),
  next: null,
  from: null,
};

type Pieces = Pick<CoursePicture, 'start' | 'finish' | 'marks'>;
type Ladder = Pick<CoursePicture, 'lay' | 'rungs' | 'rings'> & { step: number };

/** `stepBefore` is kept while there is no ladder. */
export function layOutCourse(moment: CourseMoment, stepBefore: number): CourseLayout {
  const { board, twd, boats } = moment;
  const pieces = piecesOf(moment);
  const { start, finish, marks } = pieces;
  const { middle, size } = extent([
    ...marks.map(({ p }) => p),
    ...(start ?? []),
    ...(finish ?? []),
    ...boats.values(),
  ]);
  // The first racing row counts as the leader, so this relies on the board's order. A training has
  // no leader, and with that no ladder.
  const leader = moment.training ? null : board?.boats?.find(({ status }) => status === 'racing');
  const next = nextMark<ScenePoint>(leader, board?.course, moment.toXZ, finish && between(finish));
  const from = leader ? legStart(leader, board, pieces) : null;
  const ladder = next?.pos && leader ? ladderTo(next.pos, from, leader, moment, size) : null;
  // Without a ladder the defaults apply, so the step stays as it was instead of jumping.
  const { lay = null, rungs = null, rings = null, step = stepBefore } = ladder ?? {};
  // A direction of 0 is a north wind, so only null means that there is none. Once the start line
  // is gone the arrow moves to the middle of the course.
  const wind = twd === null ? null : windArrow(start ? between(start) : middle, twd, size);
  const picture = { ...pieces, lay, rungs, rings, wind };
  return { picture, middle, step, next: next?.pos ? next : null, from };
}

function piecesOf({ board, t, toXZ }: CourseMoment): Pieces {
  const { lines, course, gun_ms, phase, boats = [] } = board ?? {};
  const line = (ends: BoardLine | null | undefined): SceneLine | null =>
    ends ? [toXZ(ends.aLat, ends.aLon), toXZ(ends.bLat, ends.bLon)] : null;
  const marks: CourseMarkPoint[] = [];
  for (const { id, name, lat, lon } of course?.marks ?? []) {
    // Compared with null because 0 is a valid latitude or longitude.
    if (lat != null && lon != null) marks.push({ id, name, p: toXZ(lat, lon) });
  }
  // Without a gun time the start is still to come, so the line shows.
  const isStarting = !gun_ms || t < gun_ms + LINE_AFTER_GUN;
  const isFinishing =
    (phase === 'racing' || phase === 'finished') &&
    boats.some(({ next, status }) => next?.id === 'finish' || status === 'finished');
  return {
    start: isStarting ? line(lines?.start) : null,
    finish: isFinishing ? line(lines?.finish ?? (lines?.finish_same ? lines.start : null)) : null,
    marks,
  };
}

function extent(points: readonly ScenePoint[]): { middle: ScenePoint; size: number } {
  // Without points the mean would be 0 / 0 and the greatest distance minus infinity.
  if (!points.length) return { middle: [0, 0], size: 0 };
  const mean = (axis: 0 | 1) => points.reduce((sum, point) => sum + point[axis], 0) / points.length;
  const middle: ScenePoint = [mean(0), mean(1)];
  // The middle is the mean of the points, not the centre of their bounds, so many boats in one
  // place pull it towards them.
  return { middle, size: Math.max(...points.map((point) => dist(point, middle))) };
}

/** What shows how the boats lie on the leader's leg. */
function ladderTo(
  mark: ScenePoint,
  from: ScenePoint | null,
  leader: BoardRow,
  moment: CourseMoment,
  size: number,
): Ladder {
  const { twd, boatClass } = moment;
  // Without a known beginning the axis has only the wind to go by.
  const axis = legAxis(twd, from && bearing(flat(from), flat(mark)));
  const length = from ? dist(from, mark) : size;
  const layLength = Math.max(LAYLINE.least, LAYLINE.ofLeg * length);
  // On a reach boats can sail straight to the mark, so there are no laylines; the empty list
  // leaves both undefined.
  const [starboard, port] =
    axis && axis.kind !== 'reach'
      ? laylines(flat(mark), twd, tackAngle(boatClass), layLength, axis.kind === 'down')
      : [];
  return {
    lay: starboard && port ? [sceneLine(starboard), sceneLine(port)] : null,
    rungs: axis && rungsTo(mark, axis, length, leader, moment),
    rings: { c: mark, r: RINGS },
    step: ladderStep(length),
  };
}

function legStart({ leg }: BoardRow, board: CourseMoment['board'], { start, marks }: Pieces) {
  // The first leg begins at the middle of the start line, and has no beginning once that line is
  // no longer drawn.
  if (!leg || leg < 2) return start && between(start);
  // Leg 2 begins at `entries[1]`, as `entries[0]` is the start.
  const id = board?.course?.entries?.[leg - 1]?.id;
  return marks.find((mark) => mark.id === id)?.p ?? null;
}

/** As far back as the last boat on the leg. */
function rungsTo(
  mark: ScenePoint,
  { axis }: LegAxis,
  length: number,
  leader: BoardRow,
  { board, boats }: CourseMoment,
): LadderRung[] {
  const origin = flat(mark);
  const step = ladderStep(length);
  // Places along the axis are 0 at the mark and negative behind it. Even without a boat the ladder
  // goes one step back.
  let farEnd = -step;
  for (const { boat_id, status, leg } of board?.boats ?? []) {
    // Boats on other legs are left out, as their distance along this axis would say nothing about
    // their place.
    const place = status === 'racing' && leg === leader.leg && boats.get(boat_id);
    if (!place) continue;
    farEnd = Math.min(farEnd, gapAlong(flat(place), origin, axis) - step);
  }
  const { ofLeg, least } = LADDER.halfWidth;
  // Both are negative, so the greater is the shorter ladder: a boat 900 m back on a 400 m leg
  // still gives -520.
  const longest = Math.max(farEnd, -LADDER.longest * length);
  const leaderAt = boats.get(leader.boat_id);
  // Undefined when the leader isn't in the picture; then no rung is marked.
  const leadersRung = leaderAt && rungOf(origin, axis, flat(leaderAt), step);
  return rungs(origin, axis, longest, 0, step, Math.max(least, ofLeg * length)).map((rung) => ({
    ...sceneEnds(rung),
    lead: rung.k === leadersRung,
    along: rung.along,
  }));
}

function windArrow([x, z]: ScenePoint, twd: number, size: number): NonNullable<CoursePicture['wind']> {
  const { downwind, aside, length } = ARROW;
  const from = (twd * Math.PI) / 180;
  // Points to where the wind comes from: 0 gives [0, -1], north in the scene.
  const toWind: ScenePoint = [Math.sin(from), -Math.cos(from)];
  const back = Math.max(downwind.least, downwind.ofSize * size);
  const left = aside * size;
  // Back from the anchor against `toWind`, then to the left as seen facing the wind. With a north
  // wind and a radius of 400 m that is 100 m south and 140 m west, with a length of 52 m.
  return {
    c: [x - toWind[0] * back + toWind[1] * left, z - toWind[1] * back - toWind[0] * left],
    twd,
    len: Math.min(length.most, Math.max(length.least, length.ofSize * size)),
  };
}

export function between([[ax, az], [bx, bz]]: SceneLine): ScenePoint {
  return [(ax + bx) / 2, (az + bz) / 2];
}

/** The race's arithmetic counts north up, the scene south; the way back is the same. */
function flat([x, z]: ScenePoint): Point2 {
  return [x, -z];
}

function sceneEnds({ a, b }: { a: Point2; b: Point2 }): { a: ScenePoint; b: ScenePoint } {
  return { a: flat(a), b: flat(b) };
}

function sceneLine({ a, b }: { a: Point2; b: Point2 }): SceneLine {
  return [flat(a), flat(b)];
}
