import type { Projector } from '#base/geo';
import { finiteNumber } from '#base/numbers';
import { isRefusal } from '#base/tryagain';
import type { Api } from './api';
import type { CurrentReading, WavePoint, WindReading } from './types';
import {
  entriesInForce,
  type ManualValues,
  type ManualWind,
  type ManualWindEntry,
  manualAt,
} from './weather/manual';

const BUCKET_MS = 600_000;
/** A read that failed is made again after this, once somebody asks. */
const RETRY_MS = 15_000;
/** Where to look for a value, in this order, while a bucket's own is on its way. */
const NEARBY = [0, -BUCKET_MS, BUCKET_MS, -2 * BUCKET_MS, 2 * BUCKET_MS];

/** Readings by bucket centre: undefined while on its way, null when there is none. */
type Buckets<T> = Map<number, T | null | undefined>;

interface WaveField {
  points: WavePoint[];
  /** Scene x and z of each point, by the projector they were worked out with. */
  places: Float64Array;
  projector: Projector | null;
}

/** The session's wind, current and waves at any moment. Asked every frame, so answers are records it holds. */
export class Weather {
  /** The hand-set entries in time order. */
  manual: ManualWindEntry[] = [];
  /** Moves whenever an answer about the wind may have changed. */
  version = 0;

  private readonly stations: Buckets<WindReading> = new Map();
  private readonly waves: Buckets<WaveField> = new Map();
  private readonly place: string;
  /** The hand-set values by the number of entries in force. */
  private manualValues: ManualValues[] = [];
  private manualReading: WindReading | null = null;

  constructor(
    private readonly api: Pick<Api, 'json'>,
    center: readonly [lat: number, lon: number] | null,
  ) {
    this.place = center?.every(Number.isFinite)
      ? `&lat=${center[0].toFixed(4)}&lon=${center[1].toFixed(4)}`
      : '';
  }

  /** The centre of the ten minutes that hold t. */
  static bucket(t: number): number {
    return Math.floor(t / BUCKET_MS) * BUCKET_MS + BUCKET_MS / 2;
  }

  /** The hand-set wind where there is one, else the stations'. */
  windAt(t: number): WindReading | null {
    const station = this.stationAt(t);
    const { wind } = this.manualAt(t);
    return wind ? this.readingOf(wind, wind.mps ?? station?.mps ?? 0, Weather.bucket(t)) : station;
  }

  stationAt(t: number): WindReading | null {
    const bucket = Weather.bucket(t);
    if (!this.stations.has(bucket)) {
      this.stations.set(bucket, undefined);
      void this.readStations(bucket);
    }
    return valueNear(this.stations, bucket);
  }

  windState(t: number): 'ok' | 'loading' | 'none' {
    if (this.manualAt(t).wind) return 'ok';
    const reading = this.stations.get(Weather.bucket(t));
    if (reading === undefined) return 'loading';
    return reading ? 'ok' : 'none';
  }

  currentAt(t: number): CurrentReading | null {
    return this.manualAt(t).current;
  }

  setManual(entries: unknown): void {
    this.manual = Array.isArray(entries) ? entries.filter((entry) => entry && typeof entry === 'object') : [];
    this.manualValues = [];
    this.manualReading = null;
    this.version++;
  }

  /** The stations have reported since: reads the bucket of t again, keeping its value until a wind comes. */
  refresh(t: number): void {
    const bucket = Weather.bucket(t);
    if (this.stations.get(bucket) !== undefined) void this.rereadStations(bucket);
  }

  /** The point of the wave field nearest to a scene position. */
  waveAt(t: number, x: number, z: number, projector: Projector): WavePoint | null {
    const bucket = Weather.bucket(t);
    if (!this.waves.has(bucket)) {
      this.waves.set(bucket, undefined);
      void this.readWaves(bucket);
    }
    const field = valueNear(this.waves, bucket);
    return field && nearestPoint(field, x, z, projector);
  }

  private manualAt(t: number): ManualValues {
    const count = entriesInForce(this.manual, t);
    let values = this.manualValues[count];
    if (!values) {
      values = manualAt(this.manual, t);
      this.manualValues[count] = values;
    }
    return values;
  }

  private readingOf(manual: ManualWind, mps: number, bucket: number): WindReading {
    const held = this.manualReading;
    if (held?.manual === manual && held.mps === mps && held.bucket === bucket) return held;
    this.manualReading = { twd: manual.twd, mps, label: 'manual', bucket, raw: {}, manual };
    return this.manualReading;
  }

  private async readStations(bucket: number): Promise<void> {
    const answer = await this.api.json<WindAnswer | null>(this.windPath(bucket)).catch(refusedOrFailed);
    if (answer === undefined) return forget(this.stations, bucket);
    this.stations.set(bucket, parseWind(answer, bucket));
    this.version++;
  }

  private async rereadStations(bucket: number): Promise<void> {
    const answer = await this.api.json<WindAnswer>(this.windPath(bucket), { cache: false }).catch(() => null);
    const reading = parseWind(answer, bucket);
    if (!reading) return;
    this.stations.set(bucket, reading);
    this.version++;
  }

  private windPath(bucket: number): string {
    return `/wind-at?t=${bucket}${this.place}`;
  }

  private async readWaves(bucket: number): Promise<void> {
    const path = `/wavefield?at=${bucket}`;
    const answer = await this.api.json<{ points?: WavePoint[] } | null>(path).catch(refusedOrFailed);
    if (answer === undefined) return forget(this.waves, bucket);
    this.waves.set(bucket, parseWaves(answer));
  }
}

/** Null where the service said that there is nothing for this reader, undefined where nobody knows. */
function refusedOrFailed(error: unknown): null | undefined {
  return isRefusal(error) ? null : undefined;
}

function forget<T>(buckets: Buckets<T>, bucket: number): void {
  setTimeout(() => buckets.delete(bucket), RETRY_MS);
}

function valueNear<T>(buckets: Buckets<T>, bucket: number): T | null {
  for (const offset of NEARBY) {
    const value = buckets.get(bucket + offset);
    if (value !== undefined) return value;
  }
  return null;
}

type WindAnswer = Record<string, unknown> & {
  wind?: { twd?: unknown; mps?: unknown } | null;
  label?: unknown;
};

function parseWind(answer: WindAnswer | null, bucket: number): WindReading | null {
  const twd = finiteNumber(answer?.wind?.twd);
  if (!answer || twd === null) return null;
  const label = typeof answer.label === 'string' ? answer.label : '';
  return { twd, mps: finiteNumber(answer.wind?.mps), label, bucket, raw: answer };
}

function parseWaves(answer: { points?: WavePoint[] } | null): WaveField | null {
  const points = answer?.points;
  if (!Array.isArray(points) || !points.length) return null;
  const measured = points.filter((point) => Number.isFinite(point?.hs_m));
  return { points: measured, places: new Float64Array(measured.length * 2), projector: null };
}

function nearestPoint(field: WaveField, x: number, z: number, projector: Projector): WavePoint | null {
  const { points, places } = field;
  if (field.projector !== projector) {
    points.forEach(({ lat, lon }, i) => {
      places.set(projector.toXZ(lat, lon), i * 2);
    });
    field.projector = projector;
  }
  let nearest: WavePoint | null = null;
  let best = Number.POSITIVE_INFINITY;
  for (let i = 0; i < points.length; i++) {
    const distance2 = (places[i * 2]! - x) ** 2 + (places[i * 2 + 1]! - z) ** 2;
    if (distance2 < best) {
      best = distance2;
      nearest = points[i]!;
    }
  }
  return nearest;
}
