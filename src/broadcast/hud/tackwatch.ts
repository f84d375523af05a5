import { FAIR_AFTER_MS, isFairTack, tackScore, turnsIn, usualSpeed } from '../race/tacks';
import type { TvPage } from '../tvs';
import type { MeasuredTack } from '../types';

export interface Sailing {
  id: string;
  name: string;
  /** m/s */
  sog: number | null | undefined;
}

interface Sample {
  t: number;
  hdg: number;
  sog: number | null;
}

const SAMPLE_MS = 1000;
/** So long a tack is told of. */
export const KEPT_MS = 600_000;
/** The last samples in which a tack is looked for. */
const LOOKED_AT = 40;
const TACK = { degrees: 70, withinMs: 15_000 };
/** A tack that ended longer ago is not taken up any more, ms. */
const MEASURED_TO = 15_000;
/** Nearer to each other, two tacks of a boat are one. */
export const SAME_TACK_MS = 20_000;
/** A slower boat has stopped, m/s. */
const UNDER_WAY_MPS = 0.8;

/** Finds tacks in what the page tells of the boats' courses, while there is no picture that knows them better. */
export class TackWatch {
  /** Of the last ten minutes, oldest first. */
  readonly tacks: MeasuredTack[] = [];
  private readonly history = new Map<string, Sample[]>();

  constructor(private readonly tvs: TvPage) {}

  follow(boats: readonly Sailing[]): void {
    const now = this.tvs.now();
    for (const { id, sog } of boats) {
      const hdg = this.tvs.cog(id);
      if (hdg != null) this.look(id, { t: now, hdg, sog: sog ?? null });
    }
  }

  private look(id: string, sample: Sample): void {
    const { tacks } = this;
    const { t: now, sog } = sample;
    const samples = this.history.get(id) ?? [];
    this.history.set(id, samples);
    if (samples.length && now < samples.at(-1)!.t) samples.length = 0;
    // No new sample, no new tack.
    if (samples.length && now - samples.at(-1)!.t < SAMPLE_MS) return;
    samples.push(sample);
    while (samples[0]!.t < now - KEPT_MS) samples.shift();

    const turn = turnsIn(samples.slice(-LOOKED_AT), TACK.degrees, TACK.withinMs).at(-1);
    if (!turn || now - turn.t0 < FAIR_AFTER_MS || now - turn.t1 >= MEASURED_TO) return;
    if (!(sog! > UNDER_WAY_MPS)) return;
    if (tacks.some((tack) => tack.id === id && Math.abs(tack.t - turn.t0) < SAME_TACK_MS)) return;
    const sampleAt = (t: number) => samples.filter((one) => one.t <= t).at(-1);
    const score = tackScore(samples, turn);
    if (!score || !isFairTack(sampleAt, turn.t0, usualSpeed(samples.map((one) => one.sog)))) return;
    tacks.push({ id, t: turn.t0, loss: Math.max(0, score.before - score.min) });
    while (tacks[0]!.t < now - KEPT_MS) tacks.shift();
  }
}
