import { type Api, ApiError } from '#session/api';
import type { Photo } from './moments';

interface Captures {
  captures?: { t_ms?: number; url?: string | null }[] | null;
}

/** A stretch of time to ask for. */
interface Job {
  /** Its middle, epoch ms. */
  at: number;
  /** Half its length, s. */
  span: number;
}

const TILE_MS = 600_000;
const LIMIT = 48;
/** A full answer has left photos out: its stretch is read in halves, unless it is this short, s. */
const SHORTEST_SPAN = 20;
const PAUSE = { usual: 400, afterFailure: 5400 };
/** There are no photos, or none for this viewer. */
const REFUSALS = [401, 403, 404, 405];

/** Reads one boat's photos bit by bit, those around the playhead first. */
export class PhotoReader {
  /** Null: to be planned from the playhead. */
  private queue: Job[] | null = null;
  private isReading = false;
  /** Wall ms. */
  private nextAt = 0;

  constructor(
    private readonly api: Pick<Api, 'json' | 'abs'>,
    private readonly session: { readonly start: number; readonly end: number },
    private readonly boat: string,
    private readonly take: (photos: Photo[]) => void,
  ) {}

  /** Reads the next bit when it is due; made to be called every frame, with wall ms and the playhead. */
  step(now: number, t: number): void {
    if (this.isReading || now < this.nextAt || this.queue?.length === 0) return;
    const { start, end } = this.session;
    this.queue ??= planTiles(start, end, t);
    const job = this.queue.shift();
    if (job) void this.read(job, this.queue, now);
  }

  private async read(job: Job, queue: Job[], now: number): Promise<void> {
    this.isReading = true;
    this.nextAt = now + PAUSE.usual;
    try {
      const { at, span } = job;
      const when = `at_ms=${Math.round(at)}&span_s=${Math.round(span)}&limit=${LIMIT}`;
      const path = `/captures?boat=${encodeURIComponent(this.boat)}&${when}`;
      const { captures } = await this.api.json<Captures>(path, { cache: false });
      const taken = captures ?? [];
      if (taken.length >= LIMIT && span > SHORTEST_SPAN) queue.unshift(...halves(job));
      this.take(taken.flatMap(({ t_ms, url }) => (t_ms && url ? [{ t: t_ms, url: this.api.abs(url) }] : [])));
    } catch (error) {
      if (error instanceof ApiError && REFUSALS.includes(error.status)) {
        queue.length = 0;
      } else {
        queue.push(job);
        this.nextAt = now + PAUSE.afterFailure;
      }
    } finally {
      this.isReading = false;
    }
  }
}

/** The session in equal stretches, outward from the one under the playhead. */
function planTiles(start: number, end: number, t: number): Job[] {
  const count = Math.ceil((end - start) / TILE_MS);
  const under = Math.floor((t - start) / TILE_MS);
  const distance = (tile: number) => Math.abs(tile - under);
  return Array.from({ length: count }, (_, tile) => tile)
    .sort((a, b) => distance(a) - distance(b) || b - a)
    .map((tile) => ({ at: start + (tile + 0.5) * TILE_MS, span: TILE_MS / 2000 }));
}

function halves({ at, span }: Job): Job[] {
  const offset = (span / 2) * 1000;
  return [
    { at: at - offset, span: span / 2 },
    { at: at + offset, span: span / 2 },
  ];
}
