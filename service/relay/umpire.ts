import { clamp } from '#base/numbers';
import { across, along, makeProgress, updateProgress } from '#race/sim/course';
import type { Course, Point } from '#race/sim/types';
import type { Seen } from './wake';

/** Between states farther apart than this a boat may have rounded a mark unseen, seconds. */
const GAP_S = 1.5;

/** Radians round a mark that count as rounded. Screens want more, but their marks drift a little, and who turns away the
 *  moment that its screen is satisfied must not lose a race by that. */
const ENOUGH = 2.3;

/** A screen sees its boat cross a line more exactly than the relay. Its word is believed when the boat had time to get
 *  there, give or take so many metres. */
const LENIENCE_M = 1;
/** For so long after a screen says that a leg is done, its boat may still prove that it got there, seconds. */
const BELIEVED_S = 3;
/** Beside a line's end a boat still passes, m. */
const BESIDE_M = 2;

/** Metres a second that no boat of a class exceeds: at all, and made good against the wind. */
export interface Pace {
  top: number;
  upwind: number;
}

/** Follows one boat round the course. Its screen says when it has done a leg; the umpire sees whether that can be. */
export class Umpire {
  /** It finished with a penalty to turn. */
  owesTurn = false;
  private finish: { least: number; most: number; likely: number } | null = null;
  /** Since when the screen has been a leg ahead of what the umpire saw, race seconds. */
  private toldAt: number | null = null;
  private readonly progress = makeProgress();

  constructor(
    private readonly course: Course,
    private readonly pace: Pace,
  ) {}

  get hasFinished(): boolean {
    return this.finish !== null;
  }

  /** What a boat that is not in yet has missed. */
  get missing(): 'ocs' | 'start' | 'mark' {
    if (this.progress.leg > 0) return 'mark';
    return this.progress.ocs ? 'ocs' : 'start';
  }

  /** Race seconds on the relay's clock: the screen's own, as far as they can be true. */
  finishTime(claimed: number | null): number {
    const { least, most, likely } = this.finish!;
    return clamp(claimed ?? likely, least, most);
  }

  watch(from: Seen, to: Seen): void {
    if (this.finish || to.t < 0) return;
    const { progress } = this;
    if (progress.leg === 0) this.watchStart(to);
    if (this.isRounding) this.watchRounding(from, to);
    if (to.leg <= progress.leg) this.toldAt = null;
    else {
      this.toldAt ??= to.t;
      if (to.t - this.toldAt <= BELIEVED_S) this.believe(from, to);
    }
  }

  /** The screen says that the boat did more than was seen: that holds for what it can have sailed since the last state. */
  private believe(from: Seen, to: Seen): void {
    const { course, progress, pace } = this;
    const legs = course.legs.length;
    const seconds = to.t - from.t;
    let metres = Math.max(pace.top * seconds, distance(from, to)) + LENIENCE_M;
    let at: Point = from;
    while (progress.leg < Math.min(to.leg, legs)) {
      if (this.isRounding && seconds <= GAP_S) return;
      const via = this.isRounding ? course.marks['W']! : this.throughLine(at, to);
      const before = distance(at, via);
      const after = distance(via, to);
      metres -= before;
      if (metres < after || !this.pass(to.t)) return;
      at = via;
      if (progress.leg < legs) continue;
      const likely = from.at + (before / (before + after || 1)) * (to.at - from.at);
      this.finish = { least: from.at, most: to.at, likely };
      this.owesTurn = from.owesTurn;
    }
  }

  private get isRounding(): boolean {
    return this.course.legs[this.progress.leg]?.kind === 'round';
  }

  private watchStart({ x, z }: Seen): void {
    const { progress } = this;
    const up = along(this.course, x, z);
    progress.ocs = progress.gunSeen ? progress.ocs && up >= 0 : up > 0;
    progress.gunSeen = true;
  }

  private watchRounding(from: Seen, to: Seen): void {
    const { progress, course } = this;
    const { leg } = progress;
    updateProgress(progress, course, from.x, from.z, to.x, to.z, to.t, 0);
    const isRound = progress.leg > leg;
    // `updateProgress` has counted the leg; `pass` does that itself, if there was time for it.
    if (isRound) this.takeBack();
    if (isRound || progress.sweep > ENOUGH) this.pass(to.t);
  }

  /** Counts the leg as done; false, and not counted, when it went upwind faster than any boat sails. */
  private pass(t: number): boolean {
    const { progress, course, pace } = this;
    const { leg, splits } = progress;
    const begun = splits.at(-1);
    this.toldAt = null;
    progress.leg++;
    progress.sweep = 0;
    splits.push(t);
    const isTooSoon =
      leg > 0 && course.legs[leg]!.dir === 'up' && t - begun! < course.len[leg]! / pace.upwind;
    if (isTooSoon) this.takeBack();
    return !isTooSoon;
  }

  private takeBack(): void {
    this.progress.leg--;
    this.progress.splits.pop();
  }

  /** Where the shortest way from one place to the other touches the current leg's line. */
  private throughLine(from: Point, to: Point): Point {
    const { course, progress } = this;
    const { origin, u, c, lineM, gateHalf, alongOf } = course;
    const isGate = course.legs[progress.leg]!.target === 'gate';
    const level = isGate ? alongOf['gate']! : 0;
    const half = (isGate ? gateHalf : lineM / 2) + BESIDE_M;
    const off = Math.abs(along(course, from.x, from.z) - level);
    const offAfter = Math.abs(along(course, to.x, to.z) - level);
    const right = across(course, from.x, from.z);
    const share = off / (off + offAfter || 1);
    const there = clamp(right + share * (across(course, to.x, to.z) - right), -half, half);
    return { x: origin.x + level * u[0] + there * c[0], z: origin.z + level * u[1] + there * c[1] };
  }
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.z - b.z);
}
