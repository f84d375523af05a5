import type { JoltMap } from '#session/types';
import { isCompetitor } from '../objects';
import { FAIR_AFTER_MS, type HeadingSample, isFairTack, tackLoss, turnsIn, usualSpeed } from '../race/tacks';
import type { MeasuredTack } from '../types';

interface TackSources {
  fleet: { boats: ReadonlyMap<string, { info: { id: string; role: string } }> };
  tracks: {
    sample(id: string, t: number): { hdg: number | null; cog: number | null; sog: number | null } | null;
  };
  jolts: JoltMap | null;
  /** Epoch ms. */
  t: number;
}

const WINDOW_MS = 600_000;
const TURN = { least: 70, longest: 15_000 };
const SAMPLE_MS = 1000;
const SPEED_EVERY_MS = 5000;
/** Every boat's tacks are worked out anew within so long, ms of the page's clock. */
const ROUND_MS = 3000;

/** The competitors' tacks of the last ten minutes, with the speed that each cost. */
export class TackList {
  private readonly found = new Map<string, readonly MeasuredTack[]>();
  private askedAt = Number.NEGATIVE_INFINITY;
  /** Whose turn it is. */
  private turn = 0;

  constructor(private readonly sources: TackSources) {}

  /** Measures only some boats at each call, in turn, so that no single frame waits for all of them. */
  read(now: number): readonly MeasuredTack[] {
    const ids = [...this.sources.fleet.boats.values()]
      .filter(({ info }) => isCompetitor(info.role))
      .map(({ info }) => info.id);
    const share = Math.min(1, (now - this.askedAt) / ROUND_MS);
    this.askedAt = now;
    for (let left = Math.ceil(share * ids.length); left > 0; left--) {
      const id = ids[this.turn++ % ids.length]!;
      this.found.set(id, this.measure(id));
    }
    return [...this.found.values()].flat();
  }

  private measure(id: string): MeasuredTack[] {
    const { tracks, t: end } = this.sources;
    const poseAt = (t: number) => tracks.sample(id, t);
    const tacks = this.tacksOf(id);
    if (!tacks.length) return [];
    const speeds: (number | null | undefined)[] = [];
    for (let t = end - WINDOW_MS; t <= end; t += SPEED_EVERY_MS) speeds.push(poseAt(t)?.sog);
    const usual = usualSpeed(speeds);
    return tacks.flatMap((t) => {
      const loss = isFairTack(poseAt, t, usual) ? tackLoss((at) => poseAt(at)?.sog, t) : null;
      return loss === null ? [] : [{ id, t, loss }];
    });
  }

  /** When they began. */
  private tacksOf(id: string): number[] {
    const { jolts, t } = this.sources;
    const known = jolts?.get(id);
    const latest = t - FAIR_AFTER_MS;
    if (!known) {
      return turnsIn(this.headings(id), TURN.least, TURN.longest)
        .map(({ t0 }) => t0)
        .filter((t0) => t0 <= latest);
    }
    return known
      .filter(({ kind, mid }) => kind === 'tack' && mid >= t - WINDOW_MS && mid <= latest)
      .map(({ c0 }) => c0);
  }

  private headings(id: string): HeadingSample[] {
    const { tracks, t: end } = this.sources;
    const series: HeadingSample[] = [];
    for (let t = end - WINDOW_MS; t <= end; t += SAMPLE_MS) {
      const pose = tracks.sample(id, t);
      const hdg = pose?.hdg ?? pose?.cog;
      if (hdg != null) series.push({ t, hdg });
    }
    return series;
  }
}
