import type { Projector } from '#base/geo';
import { finiteNumber } from '#base/numbers';
import { isExcluded } from './activity';
import type { Api } from './api';
import { lastIndexAt, sampleIn } from './tracks/poses';
import {
  type BoatStats,
  CHUNK_MS,
  type CumStats,
  chunkToFetch,
  cumStats,
  hasPlace,
  joinSeries,
  mergeTail,
  type StepSkip,
  statsIn,
  toSample,
} from './tracks/samples';
import { readWindow } from './tracks/window';
import type { Activity, Pose, SessionMeta, TrackSample, TrackWindow, WindowPoint } from './types';

const READ = {
  /** Margin read on each side of a chunk and thrown away: a window's edge seconds can come out metres off. */
  chunkPadMs: 30_000,
  chunkTimeoutMs: 45_000,
  /** A chunk that failed is not asked for again before this. */
  chunkRetryMs: 15_000,
  overviewTimeoutMs: 60_000,
  /** While the service still works out the positions, the overview is read again after this, so many times at most. */
  lanePlanMs: 6000,
  lanePlanTries: 8,
};

/** Longer holes in the detail and in the overview hide the boat inside them, ms. */
const DETAIL_HOLE_MS = 30_000;
const GAP_HIDE_MS = 300_000;
/** A larger step of the playhead between two frames is a seek, ms. */
const JUMP_MS = 5000;
/** Faster than this a boat has set off, m/s. */
const SET_OFF_MPS = 1;
/** Steps longer than this many mean spacings are holes; never under ten seconds. */
const STEP_CAP = { spacings: 3, minMs: 10_000 };

type Series = TrackSample[];
type Session = Pick<SessionMeta, 'start' | 'end'>;

interface Anchor {
  x: number;
  z: number;
  hdg: number | null;
  t: number;
}

/** Overview answers whose times have been moved already; the client shares them between readers. */
const shiftedWindows = new WeakSet<TrackWindow>();

/** Where every boat of a session is at any moment: a coarse overview of the whole session, and 1 s detail
 *  in 10-minute chunks around the playhead. While the session is live, its newest seconds replace both. */
export class Tracks {
  readonly ids: Set<string>;
  readonly coarse = new Map<string, Series>();
  readonly fine = new Map<string, Series>();
  /** State of each chunk by its start. */
  readonly chunks = new Map<number, 'loading' | 'ok' | 'err'>();
  /** Boats whose heel and pitch the service has turned from the phone's frame into the boat's. */
  readonly mountFixed = new Set<string>();
  /** Boats for which any read brought a heel. */
  readonly hasAttitude = new Set<string>();
  /** Live samples of boats not yet on the roster. */
  readonly pending = new Map<string, Series>();
  newest: number | null = null;
  /** Moves whenever samples arrive or are replaced. */
  version = 0;
  /** Told which chunk changed and, after a live read, from which moment on. */
  onUpdate: ((chunk: number, from?: number) => void) | null = null;
  activity: Activity | null = null;
  /** Moves when everything starts over: whoever holds an answer to an older read drops it. */
  era = 0;

  private readonly seriesCache = new Map<string, { version: number; series: Series }>();
  private readonly statsCache = new Map<string, CumStats>();
  private playhead: number | null = null;
  private soughtBack = false;
  private chunkInFlight = false;
  private lanePlanReads = 0;

  constructor(
    /** None for a store that only converts answers. */
    readonly api: Api | null,
    readonly proj: Projector,
    /** The page's own record: its `end` moves on with a live session. */
    readonly meta: Session,
    roster: Iterable<{ id: string }>,
  ) {
    this.ids = new Set(Array.from(roster, (boat) => boat.id));
  }

  /** The whole session at the service's own step; read before there is a store, to place the scene. */
  static fetchOverview(api: Api, meta: Session): Promise<TrackWindow> {
    return readWholeSession(api, meta, true);
  }

  async loadOverview(pre?: TrackWindow | null): Promise<TrackWindow> {
    const win = pre ?? (await Tracks.fetchOverview(this.client(), this.meta));
    if (!shiftedWindows.has(win)) {
      shiftedWindows.add(win);
      const shift = bucketShift(win);
      if (shift > 0)
        for (const points of Object.values(win.boats)) for (const point of points) point[0] += shift;
    }
    this.ingest(win, this.coarse);
    this.loadOverviewRetry(win);
    return win;
  }

  /** Reads the overview again later, when the service still works out the positions. */
  loadOverviewRetry(win: TrackWindow): void {
    if (win.lane_plan_why !== 'building' || this.lanePlanReads >= READ.lanePlanTries) return;
    this.lanePlanReads++;
    const era = this.era;
    const readAgain = async () => {
      if (era !== this.era) return;
      // A hidden page reads nothing.
      if (globalThis.document?.visibilityState === 'hidden') {
        document.addEventListener('visibilitychange', readAgain, { once: true });
        return;
      }
      const again = await readWholeSession(this.client(), this.meta, false).catch(() => null);
      if (!again || era !== this.era) return;
      if (again.lane_plan) await this.resetAll(again);
      else this.loadOverviewRetry(again);
    };
    setTimeout(readAgain, READ.lanePlanMs);
  }

  /** Everything again from a new overview. */
  async resetAll(win: TrackWindow): Promise<TrackWindow> {
    this.era++;
    this.coarse.clear();
    this.fine.clear();
    this.chunks.clear();
    this.newest = null;
    this.chunkInFlight = false;
    this.seriesCache.clear();
    this.samplesChanged();
    await this.loadOverview(win);
    this.tellAll();
    return win;
  }

  /** Takes in a window's points with `from` ≤ time < `to`; samples already held win over new ones. */
  ingest(win: TrackWindow, into: Map<string, Series>, from = -Infinity, to = Infinity): void {
    for (const id of win.mount_corrected ?? []) this.mountFixed.add(id);
    for (const [id, points] of Object.entries(win.boats)) {
      if (!this.ids.has(id)) continue;
      const added = this.samplesOf(id, points, from, to);
      if (added.length === 0) continue;
      this.noteAttitude(id, added);
      into.set(id, joinSeries(into.get(id) ?? [], added));
    }
  }

  /** Sees to it that the detail around the playhead is read; cheap enough for every frame. */
  ensure(t: number): void {
    if (this.playhead !== null && Math.abs(t - this.playhead) > JUMP_MS) this.soughtBack = t < this.playhead;
    this.playhead = t;
    if (this.chunkInFlight || !this.api) return;
    const chunk = chunkToFetch(t, this.meta.start, this.meta.end, this.chunks, this.soughtBack);
    if (chunk !== null) void this.readChunk(this.api, chunk);
  }

  private async readChunk(api: Api, chunk: number): Promise<void> {
    const era = this.era;
    this.chunkInFlight = true;
    this.chunks.set(chunk, 'loading');
    const span = `from=${chunk - READ.chunkPadMs}&to=${chunk + CHUNK_MS + READ.chunkPadMs}`;
    const options = { cache: false, timeoutMs: READ.chunkTimeoutMs };
    const win = await readWindow(api, `/window?${span}&step=1`, options).catch(() => null);
    if (era !== this.era) return;
    this.chunkInFlight = false;
    if (!win) {
      this.chunks.set(chunk, 'err');
      setTimeout(() => {
        if (era === this.era && this.chunks.get(chunk) === 'err') this.chunks.delete(chunk);
      }, READ.chunkRetryMs);
      return;
    }
    this.ingest(win, this.fine, chunk, chunk + CHUNK_MS);
    this.chunks.set(chunk, 'ok');
    this.version++;
    this.onUpdate?.(chunk);
  }

  /** Takes in the newest seconds of a live session. The service may change them after the fact, so what was held
   *  from `from` on is replaced. `unknown`: boats that are not on the roster yet. */
  applyTail(win: TrackWindow, from: number): { newest: number | null; unknown: string[] } {
    for (const id of win.mount_corrected ?? []) this.mountFixed.add(id);
    const unknown: string[] = [];
    let newest: number | null = null;
    for (const [id, points] of Object.entries(win.boats)) {
      const added = this.samplesOf(id, points, from, Infinity);
      if (added.length === 0) continue;
      newest = Math.max(newest ?? -Infinity, added.at(-1)!.t);
      if (this.ids.has(id)) {
        this.replaceTail(id, added, from);
      } else {
        this.pending.set(id, mergeTail(this.pending.get(id), added, from));
        unknown.push(id);
      }
    }
    const fromChunk = this.chunkStart(from);
    if (newest !== null) {
      for (let chunk = fromChunk + CHUNK_MS; chunk <= newest; chunk += CHUNK_MS) this.chunks.set(chunk, 'ok');
      this.newest = Math.max(this.newest ?? newest, newest);
      this.meta.end = Math.max(this.meta.end, this.newest);
    }
    this.samplesChanged();
    const last = Math.max(from, this.newest ?? from);
    for (let chunk = fromChunk; chunk <= last; chunk += CHUNK_MS) this.onUpdate?.(chunk, from);
    return { newest, unknown };
  }

  /** Boats that joined the roster take the live samples kept aside for them. */
  addBoats(ids: Iterable<string>): void {
    for (const id of ids) {
      this.ids.add(id);
      const kept = this.pending.get(id);
      if (kept?.length) this.replaceTail(id, kept, kept[0]!.t);
      this.pending.delete(id);
    }
    this.samplesChanged();
  }

  /** Reads the full history of boats that came with another session, merged into this one. */
  async reloadFor(ids: Iterable<string>, t: number): Promise<void> {
    const era = this.era;
    const win = await readWholeSession(this.client(), this.meta, false);
    if (era !== this.era) return;
    const shift = bucketShift(win);
    const boats: TrackWindow['boats'] = {};
    for (const id of ids) {
      boats[id] = (win.boats[id] ?? []).map(([time, ...rest]): WindowPoint => [time + shift, ...rest]);
    }
    this.ingest({ boats, mount_corrected: win.mount_corrected }, this.coarse);
    const here = this.chunkStart(t);
    for (const chunk of [here, here + CHUNK_MS])
      if (this.chunks.get(chunk) === 'ok') this.chunks.delete(chunk);
    this.samplesChanged();
    this.tellAll();
  }

  setActivity(activity: Activity | null): void {
    this.activity = activity;
    this.statsCache.clear();
  }

  /** A boat's true pose: from the detail where its chunk is read, else from the overview. It is written into `result` if
   *  there is one. */
  sample(id: string, t: number, result?: Pose): Pose | null {
    const detail =
      this.chunks.get(this.chunkStart(t)) === 'ok' ? this.sampleSource(id, t, true, result) : null;
    const pose = detail ?? this.sampleSource(id, t, false, result);
    if (pose) pose.fine = detail !== null;
    return pose;
  }

  /** The pose from one source alone. */
  sampleSource(id: string, t: number, fine: boolean, result?: Pose): Pose | null {
    return fine
      ? sampleIn(this.fine.get(id), t, DETAIL_HOLE_MS, result)
      : sampleIn(this.coarse.get(id), t, GAP_HIDE_MS, result);
  }

  /** A boat's best samples over the whole session. */
  series(id: string): Series {
    const cached = this.seriesCache.get(id);
    if (cached?.version === this.version) return cached.series;
    const detailed = (sample: TrackSample) => this.chunks.get(this.chunkStart(sample.t)) === 'ok';
    const series = joinSeries(
      (this.coarse.get(id) ?? []).filter((sample) => !detailed(sample)),
      (this.fine.get(id) ?? []).filter(detailed),
    );
    this.seriesCache.set(id, { version: this.version, series });
    return series;
  }

  statsAt(id: string, t: number): BoatStats | null {
    const series = this.coarse.get(id);
    if (!series?.length) return null;
    let sums = this.statsCache.get(id);
    if (!sums) {
      const spacing = series.length > 1 ? (series.at(-1)!.t - series[0]!.t) / (series.length - 1) : 1000;
      sums = cumStats(series, Math.max(STEP_CAP.minMs, STEP_CAP.spacings * spacing), this.notSailing(id));
      this.statsCache.set(id, sums);
    }
    return statsIn(series, sums, t);
  }

  distanceAt(id: string, t: number): number | null {
    return this.statsAt(id, t)?.dist ?? null;
  }

  /** Whether the boat was anywhere at all in this session. */
  hasData(id: string): boolean {
    return !!this.coarse.get(id)?.length;
  }

  /** Where to show a boat that has no pose at `t`. */
  anchorAt(id: string, t: number): Anchor | null {
    const series = this.coarse.get(id) ?? [];
    const sample = series[Math.max(0, lastIndexAt(series, t))];
    return sample ? { x: sample.x, z: sample.z, hdg: sample.hdg ?? sample.cog, t: sample.t } : null;
  }

  /** Times of the boat's overview samples on either side of `t`. */
  gapAround(id: string, t: number): { before: number | null; after: number | null } {
    const series = this.coarse.get(id) ?? [];
    const i = lastIndexAt(series, t);
    return { before: series[i]?.t ?? null, after: series[i + 1]?.t ?? null };
  }

  /** When the boat set off: where its playback begins. */
  firstMoving(id: string): number {
    const series = this.coarse.get(id) ?? [];
    const setOff = series.find((sample) => sample.sog !== null && sample.sog > SET_OFF_MPS);
    return (setOff ?? series[0])?.t ?? this.meta.start;
  }

  /** The newest moment held. */
  get edge(): number {
    return Math.max(this.meta.end, this.newest ?? -Infinity);
  }

  chunkStart(t: number): number {
    return this.meta.start + Math.floor((t - this.meta.start) / CHUNK_MS) * CHUNK_MS;
  }

  /** Tells that every chunk has changed. */
  private tellAll(): void {
    for (let chunk = this.meta.start; chunk <= this.edge; chunk += CHUNK_MS) this.onUpdate?.(chunk);
  }

  private client(): Api {
    if (!this.api) throw new Error('This track store has no client to read with.');
    return this.api;
  }

  private samplesOf(id: string, points: readonly WindowPoint[], from: number, to: number): Series {
    const mountFixed = this.mountFixed.has(id);
    const samples: Series = [];
    for (const point of points) {
      if (hasPlace(point) && point[0] >= from && point[0] < to)
        samples.push(toSample(point, this.proj, mountFixed));
    }
    return samples;
  }

  private replaceTail(id: string, added: Series, from: number): void {
    this.noteAttitude(id, added);
    this.coarse.set(id, mergeTail(this.coarse.get(id), added, from));
    this.fine.set(id, mergeTail(this.fine.get(id), added, from));
  }

  private noteAttitude(id: string, added: Series): void {
    if (!this.hasAttitude.has(id) && added.some((sample) => sample.heel !== null)) this.hasAttitude.add(id);
  }

  private samplesChanged(): void {
    this.version++;
    this.statsCache.clear();
  }

  private notSailing(id: string): StepSkip | undefined {
    const { activity } = this;
    return activity ? (t) => isExcluded(activity, id, t) : undefined;
  }
}

function readWholeSession(api: Api, meta: Session, cache: boolean): Promise<TrackWindow> {
  const path = `/window?from=${Math.floor(meta.start)}&to=${Math.ceil(meta.end)}`;
  return readWindow(api, path, { cache, timeoutMs: READ.overviewTimeoutMs });
}

/** An overview bucket carries its last fix under the bucket's start time; this moves it to about its own. */
function bucketShift(win: TrackWindow): number {
  return Math.max(0, (finiteNumber(win.step_s) ?? 1) - 1) * 1000;
}
