import { clamp } from '#base/numbers';
import { along, legTarget, makeProgress, updateProgress } from '#race/sim/course';
import type { Course } from '#race/sim/types';
import type { Seen } from './wake';

/** Between states farther apart than this a boat may have rounded a mark unseen, seconds. */
const GAP_S = 1.5;

/** Radians round a mark that count as rounded. Screens want more, but their marks drift a little, and who turns away the
 *  moment that its screen is satisfied must not lose a race by that. */
const ENOUGH = 2.3;

/** Metres a second that no boat of a class exceeds: at all, and made good against the wind. */
export interface Pace {
  top: number;
  upwind: number;
}

/** Follows one boat round the course. */
export class Umpire {
  /** Race seconds on the relay's clock. */
  finishedAt: number | null = null;
  /** It finished with a penalty to turn. */
  owesTurn = false;
  private readonly progress = makeProgress();

  constructor(
    private readonly course: Course,
    private readonly pace: Pace,
  ) {}

  /** What a boat that is not in yet has missed. */
  get missing(): 'ocs' | 'start' | 'mark' {
    if (this.progress.ocs) return 'ocs';
    return this.progress.leg === 0 ? 'start' : 'mark';
  }

  watch(from: Seen, to: Seen): void {
    const { course, progress } = this;
    if (this.finishedAt !== null) return;
    const { leg } = progress;
    updateProgress(progress, course, from.x, from.z, to.x, to.z, to.t, 0);
    if (progress.leg === leg && progress.sweep > ENOUGH) this.pass(to.t);
    if (progress.leg > leg && this.isTooSoon(leg)) this.takeBack();
    if (to.t - from.t > GAP_S) this.believe(from, to);
    if (progress.leg < course.legs.length) return;
    this.finishedAt = this.crossedAt(from, to);
    this.owesTurn = from.owesTurn;
  }

  /** Nobody saw the boat for a while: its own word counts for what it can have sailed meanwhile. */
  private believe(from: Seen, to: Seen): void {
    const { course, progress, pace } = this;
    let { x, z } = from;
    let metres = pace.top * (to.t - from.t);
    while (progress.leg < to.leg && progress.leg < course.legs.length) {
      const { leg } = progress;
      const mark = leg === 0 ? course.origin : legTarget(course, leg)!;
      metres -= Math.hypot(mark.x - x, mark.z - z);
      if (metres < Math.hypot(mark.x - to.x, mark.z - to.z)) return;
      ({ x, z } = mark);
      this.pass(to.t);
      if (this.isTooSoon(leg)) {
        this.takeBack();
        return;
      }
      progress.ocs = false;
    }
  }

  private pass(t: number): void {
    const { progress } = this;
    progress.leg++;
    progress.sweep = 0;
    progress.splits.push(t);
  }

  private takeBack(): void {
    const { progress } = this;
    progress.leg--;
    progress.finished = null;
    progress.splits.pop();
  }

  /** Whether the leg just sailed was one against the wind that takes longer. */
  private isTooSoon(leg: number): boolean {
    const { legs, len } = this.course;
    const [begun, ended] = this.progress.splits.slice(-2);
    return leg > 0 && legs[leg]!.dir === 'up' && ended! - begun! < len[leg]! / this.pace.upwind;
  }

  /** Between two states, where the way from one to the other meets the finish. */
  private crossedAt(from: Seen, to: Seen): number {
    const { course } = this;
    const level = course.alongOf[course.legs.at(-1)!.target]!;
    const before = along(course, from.x, from.z) - level;
    const after = along(course, to.x, to.z) - level;
    const share = before === after ? 1 : clamp(before / (before - after), 0, 1);
    return from.at + share * (to.at - from.at);
  }
}
