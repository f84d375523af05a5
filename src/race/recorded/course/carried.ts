import { clamp } from '#base/numbers';
import type { Course, RecordedPose } from '#race/sim/types';
import type { Tracks } from '#session/tracks';
import { poseAt } from '../fleet/poses';
import type { RecordedResult } from '../results';
import { type HeldPoint, heldPoints } from './points';

const scratchPose: RecordedPose = { x: 0, z: 0, hdg: null, heel: 0, pitch: 0, sog: 0 };

/**
 * The marks and line ends that boats of the recording carry. They drift and are laid anew during a race, and the
 * recorded boats went round them where they were.
 */
export class CarriedMarks {
  private readonly kept: { point: HeldPoint; until: number }[];

  constructor(
    private readonly course: Course,
    private readonly tracks: Pick<Tracks, 'fine'>,
    /** For any earlier moment, the marks are put where they are at this one. */
    private readonly fromMs: number,
  ) {
    this.kept = heldPoints(course).map((point) => ({ point, until: Number.POSITIVE_INFINITY }));
  }

  /** Puts them where they are at a moment of the recording; one without a position then stays. */
  place(ms: number): void {
    for (const { point, until } of this.kept) {
      const pose = poseAt(this.tracks.fine.get(point.boat!), clamp(ms, this.fromMs, until), scratchPose);
      if (!pose) continue;
      point.x = pose.x;
      point.z = pose.z;
    }
    const { finish } = this.course;
    if (!finish) return;
    finish.mid.x = (finish.a.x + finish.b.x) / 2;
    finish.mid.z = (finish.a.z + finish.b.z) / 2;
  }

  /** Each stays where the last recorded boat passed it: whoever comes later must still find it there, though it was
   *  soon taken ashore. */
  stayAfter(results: readonly RecordedResult[]): void {
    const { legs, marks, finish } = this.course;
    for (const kept of this.kept) {
      const isFinish = kept.point === finish?.a || kept.point === finish?.b;
      let last = 0;
      legs.forEach(({ kind, target }, leg) => {
        if (kind === 'start' || (isFinish ? kind !== 'finish' : marks[target] !== kept.point)) return;
        for (const { splits } of results) last = Math.max(last, splits[leg] ?? 0);
      });
      kept.until = this.fromMs + last * 1000;
    }
  }
}
