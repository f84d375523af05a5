import { angDiff } from '#base/geo';
import { finiteNumber } from '#base/numbers';
import type { Api } from '#session/api';

/** The wind's direction as the boats' own tacks tell it, for the five minutes up to a moment. */
export interface FleetWind {
  /** Epoch ms of the whole minute that it ends with. */
  at: number;
  /** Degrees it blows from; null when there were too few tacks. */
  wind: number | null;
  /** How sure, 0 to 1. */
  conf: number | null;
  boats: number;
  failed: boolean;
}

/** What the estimate says beside the stations' wind. */
export type FleetVerdict =
  | { use: false; why: 'none' }
  | { use: false; why: 'guess'; deg: number; conf: number }
  | { use: true; deg: number; conf: number | null; weak: boolean; differ: boolean };

/** An estimate less sure than the first is of no use, and than the second a weak one. */
const SURE = { least: 0.3, well: 0.5 };
/** Sources farther apart differ, degrees. */
const AGREE = 30;

const MINUTE = 60_000;
export const FLEET_WIND_MS = 5 * MINUTE;
const MOST_MINUTES = 120;
/** An estimate that could not be read is asked for again after this. */
const RETRY_MS = 15_000;

export function fleetVerdict(
  stationDeg: number | null,
  fleet: Pick<FleetWind, 'wind' | 'conf'> | null,
): FleetVerdict {
  if (!fleet || fleet.wind === null) return { use: false, why: 'none' };
  const { wind: deg, conf } = fleet;
  if (conf !== null && conf < SURE.least) return { use: false, why: 'guess', deg, conf };
  const differ = stationDeg !== null && Math.abs(angDiff(stationDeg, deg)) > AGREE;
  return { use: true, deg, conf, weak: conf !== null && conf < SURE.well, differ };
}

/** Estimates by their minute, each read when it is first asked for. */
export class FleetWinds {
  private readonly minutes = new Map<number, FleetWind | 'loading'>();

  constructor(private readonly api: Pick<Api, 'json'>) {}

  at(t: number): FleetWind | 'loading' {
    const minute = Math.floor(t / MINUTE) * MINUTE;
    const held = this.minutes.get(minute);
    if (held) return held;
    this.minutes.set(minute, 'loading');
    void this.read(minute).then((estimate) => {
      this.minutes.set(minute, estimate);
      if (estimate.failed) setTimeout(() => this.minutes.delete(minute), RETRY_MS);
    });
    if (this.minutes.size > MOST_MINUTES) this.minutes.delete(this.minutes.keys().next().value!);
    return 'loading';
  }

  private async read(at: number): Promise<FleetWind> {
    const path = `/windfield?seconds=${FLEET_WIND_MS / 1000}&at=${at}`;
    const answer = await this.api
      .json<{ global?: { wind?: unknown; conf?: unknown } | null; n_boats?: unknown } | null>(path, {
        cache: false,
      })
      .catch(() => undefined);
    return {
      at,
      wind: finiteNumber(answer?.global?.wind),
      conf: finiteNumber(answer?.global?.conf),
      boats: finiteNumber(answer?.n_boats) ?? 0,
      failed: answer === undefined,
    };
  }
}
