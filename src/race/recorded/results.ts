import { DT } from '#race/sim/constants';
import { makeProgress, updateProgress } from '#race/sim/course';
import type { BoatProgress, Course, RecordedPose } from '#race/sim/types';
import type { Tracks } from '#session/tracks';
import type { TrackSample } from '#session/types';
import { guessProgress } from './course/holes';
import { poseAt, seenAt } from './fleet/poses';

/** One recorded boat round the course. Times are race seconds. */
export interface RecordedResult {
  id: string;
  started: number | null;
  finished: number | null;
  /** How far it came: 0 before the start, the number of legs once finished. */
  leg: number;
  /** When it had sailed each leg, as the player's own `splits` have it. */
  splits: number[];
}

type Sailed = Pick<RecordedResult, 'finished' | 'leg'>;

/** What a boat sailed over a span. */
export interface SailedTotals {
  /** metres */
  dist: number;
  /** Seconds with data. */
  secs: number;
  /** m/s */
  avg: number;
}

interface RecordedRace {
  ids: Iterable<string>;
  gunMs: number;
  toMs: number;
  /** Puts the course's marks where they are at a moment. */
  marks?: { place(ms: number): void };
}

const SECOND_MS = 1000;
const STEPS = Math.round(1 / DT);
/** More than this in a second is a jump in the data, m. */
const JUMP_M = 30;

interface Racer {
  id: string;
  series: readonly TrackSample[] | undefined;
  p: BoatProgress;
  /** What it may have sailed in a hole of its recording. */
  guesses: BoatProgress[];
  /** Where it was last seen, and when. */
  last: RecordedPose | null;
  lastMs: number;
}

/** How the recorded boats did round a course, best first: counted as a race counts the player. */
export function recordedResults(
  course: Course,
  { fine }: Pick<Tracks, 'fine'>,
  { ids, gunMs, toMs, marks }: RecordedRace,
): RecordedResult[] {
  const racers = Array.from(ids, (id): Racer => {
    return { id, series: fine.get(id), p: makeProgress(), guesses: [], last: null, lastMs: gunMs };
  });
  for (let ms = gunMs - SECOND_MS; ms <= toMs; ms += SECOND_MS) {
    marks?.place(ms);
    for (const racer of racers) if (racer.p.finished === null) sailTo(racer, course, ms, gunMs);
  }
  return racers
    .map(({ id, p: { started, finished, leg, splits } }) => ({ id, started, finished, leg, splits }))
    .sort(byPlace);
}

export function sailedStats(
  series: readonly TrackSample[] | undefined,
  fromMs: number,
  toMs: number,
): SailedTotals | null {
  let last: RecordedPose | null = null;
  let dist = 0;
  let secs = 0;
  for (let ms = fromMs; ms <= toMs; ms += SECOND_MS) {
    const pose = seenAt(series, ms);
    const metres = pose && last ? Math.hypot(pose.x - last.x, pose.z - last.z) : JUMP_M;
    if (metres < JUMP_M) {
      dist += metres;
      secs++;
    }
    last = pose;
  }
  return secs ? { dist, secs, avg: dist / secs } : null;
}

function sailTo(racer: Racer, course: Course, ms: number, gunMs: number): void {
  const { series, last, lastMs, p } = racer;
  const pose = seenAt(series, ms);
  if (!pose) return;
  racer.last = pose;
  racer.lastMs = ms;
  const t = (ms - gunMs) / SECOND_MS;
  if (last && ms - lastMs <= SECOND_MS) {
    const passes = (one: BoatProgress) => sailSecond(one, series, course, last, pose, ms, t);
    const truth = [p, ...racer.guesses].find(passes);
    if (!truth) return;
    racer.p = truth;
    racer.guesses = [];
  } else if (t > 0) {
    // Whoever is first seen after the gun is taken to have started with it.
    const from = { ...(last ?? course.origin), t: Math.max(0, (lastMs - gunMs) / SECOND_MS) };
    const known = [p, ...racer.guesses];
    for (const guess of known.flatMap((one) => guessProgress(one, course, from, { ...pose, t }))) {
      if (!known.some(({ leg }) => leg === guess.leg)) known.push(guess);
    }
    racer.guesses = known.slice(1);
  }
}

/** Whether the boat got on to its next leg. A second in which something happens is sailed again in the race's own steps,
 *  for its true time. */
function sailSecond(
  p: BoatProgress,
  series: Racer['series'],
  course: Course,
  last: RecordedPose,
  pose: RecordedPose,
  ms: number,
  t: number,
): boolean {
  const before = { ...p, splits: [...p.splits] };
  if (!updateProgress(p, course, last.x, last.z, pose.x, pose.z, t, 0).length) return false;
  Object.assign(p, before);
  let from = last;
  for (let step = 1; step <= STEPS; step++) {
    const to = poseAt(series, ms - SECOND_MS + (step * SECOND_MS) / STEPS) ?? pose;
    updateProgress(p, course, from.x, from.z, to.x, to.z, t - 1 + step / STEPS, 0);
    from = to;
  }
  return p.leg > before.leg;
}

/** The finished by their time, then the others by how far they came. */
export function byPlace(a: Sailed, b: Sailed): number {
  if (a.finished === null && b.finished === null) return b.leg - a.leg;
  return (a.finished ?? Number.POSITIVE_INFINITY) - (b.finished ?? Number.POSITIVE_INFINITY);
}
