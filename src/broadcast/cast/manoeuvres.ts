import type { JumpRecord } from '#session/types';
import type { TackWindow } from '../director/types';
import { type HeadingSample, turnsIn } from '../race/tacks';

/** What one boat is doing: whether it turns now, and its tack, if one is under way or just ahead. */
export interface Manoeuvre {
  now: boolean;
  tacks: Omit<TackWindow, 'id'>[];
}

/** Boats whose crew's crossings are recorded: the turn begins so long before one, ms; a tack is known so long ahead. */
const BEFORE_JOLT = 1500;
const KNOWN_AHEAD = 4000;
/** Boats without such records: a turn of so many degrees in so many ms, which shows for a while after its end. */
const TURN = { least: 60, longest: 12_000, shows: 3000, fresh: 4000, tail: 2000 };
const SAMPLE_MS = 1000;
const KEPT_MS = 20_000;

export function fromJolts(jolts: readonly JumpRecord[], t: number): Manoeuvre {
  const crossings = jolts.filter(({ kind }) => kind !== 'roll');
  return {
    now: crossings.some(({ w0, w1 }) => t >= w0 - BEFORE_JOLT && t <= w1),
    tacks: crossings
      .filter(({ mid }) => mid >= t && mid - t < KNOWN_AHEAD)
      .map(({ mid, w1 }) => ({ t0: mid - BEFORE_JOLT, t1: w1 })),
  };
}

/** Each boat's headings of the last seconds, one a second. */
export class Headings {
  private readonly boats = new Map<string, HeadingSample[]>();

  manoeuvre(id: string, t: number, hdg: number): Manoeuvre {
    const turn = turnsIn(this.note(id, t, hdg), TURN.least, TURN.longest).at(-1);
    const isNow = !!turn && t - turn.t1 < TURN.shows;
    const isTack = isNow && t - turn.t0 < TURN.fresh;
    return { now: isNow, tacks: isTack ? [{ t0: turn.t0, t1: turn.t1 + TURN.tail }] : [] };
  }

  private note(id: string, t: number, hdg: number): HeadingSample[] {
    let series = this.boats.get(id);
    // The clock went back.
    if (!series || (series.length && t < series.at(-1)!.t)) {
      series = [];
      this.boats.set(id, series);
    }
    if (!series.length || t - series.at(-1)!.t >= SAMPLE_MS) series.push({ t, hdg });
    while (t - series[0]!.t > KEPT_MS) series.shift();
    return series;
  }
}
