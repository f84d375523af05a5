import { legTarget, makeProgress } from '#race/sim/course';
import type { BoatProgress, Course, Point } from '#race/sim/types';

/** Faster than this nobody sails for long, m/s. */
const FASTEST = 4;

/** A place at a race time, s. */
export interface Fix extends Point {
  t: number;
}

/**
 * How far round the course a boat may have come in a hole of its recording: its progress with one more leg sailed, with
 * two more, and so on for as long as the way can be sailed in the time. Which of them is true shows when the boat next
 * passes a mark. Nobody finishes unseen.
 */
export function guessProgress(p: BoatProgress, course: Course, from: Fix, to: Fix): BoatProgress[] {
  const guesses: BoatProgress[] = [];
  const splits = [...p.splits];
  const ways = [0];
  let at: Point = from;
  for (let leg = p.leg; leg < course.legs.length - 1; leg++) {
    const passed = course.legs[leg]!.kind === 'start' ? course.origin : legTarget(course, leg);
    if (!passed) break;
    ways.push(ways.at(-1)! + distance(at, passed));
    at = passed;
    const way = ways.at(-1)! + distance(at, to);
    if (way > FASTEST * (to.t - from.t)) break;
    const times = ways.slice(1).map((metres) => from.t + ((to.t - from.t) * metres) / (way || 1));
    const sailed = [...splits, ...times];
    guesses.push({ ...makeProgress(), gunSeen: true, leg: leg + 1, started: sailed[0]!, splits: sailed });
  }
  return guesses;
}

function distance(a: Point, b: Point): number {
  return Math.hypot(b.x - a.x, b.z - a.z);
}
