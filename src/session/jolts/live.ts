import { isRecord } from '#base/checks';
import type { JoltMap, JumpRecord } from '../types';
import { PHONE_SOURCE, parseJolts, rowsOf } from './file';

/** A phone's jump and the file's with middles this close are the same. */
export const LIVE_NEAR_MS = 2000;
/** Added on both sides of each stretch that the file has since covered. */
export const COVER_MARGIN_MS = 15_000;

type EventId = NonNullable<JumpRecord['id']>;

/** The phones' own jumps of a running session, shown until the file covers their time. */
export class LiveJolts {
  readonly byBoat = new Map<string, Map<EventId, JumpRecord>>();
  rev = 0;
  /** By boat: [start, end] of the stretches the file covers. */
  cover: Record<string, [number, number][]> = {};
  /** When the file was last written. */
  hourlyMs: number | null = null;

  query(): string {
    return `/jolts/live?since=${this.rev}`;
  }

  /** Takes one answer. `hourly`: the file was written anew and should be read again. */
  apply(answer: unknown): { changed: boolean; hourly: boolean } {
    if (!isRecord(answer) || !Array.isArray(answer.boats)) return { changed: false, hourly: false };
    const withdrew = this.withdraw(answer.boats);
    const put = this.put(parseJolts({ ...answer, src: PHONE_SOURCE }));
    const covered = this.setCover(answer.cover);
    if (typeof answer.rev === 'number') this.rev = Math.max(this.rev, answer.rev);
    const written = (answer.hourly_updated_ms ?? null) as number | null;
    const hourly = written !== null && written !== this.hourlyMs;
    if (hourly) this.hourlyMs = written;
    return { changed: withdrew || put || covered || hourly, hourly };
  }

  /** The file's jumps and, after them, the phones' that it does not have yet. */
  merged(file: JoltMap | null): JoltMap {
    const merged: JoltMap = new Map();
    for (const [boat, jumps] of file ?? []) merged.set(boat, [...jumps]);
    for (const [boat, events] of this.byBoat) {
      const known = merged.get(boat) ?? [];
      const added = [...events.values()].filter(
        (jump) =>
          !this.covers(boat, jump.t0) && !known.some(({ mid }) => Math.abs(mid - jump.mid) <= LIVE_NEAR_MS),
      );
      if (added.length) {
        merged.set(
          boat,
          [...known, ...added].sort((a, b) => a.w0 - b.w0),
        );
      }
    }
    return merged;
  }

  private withdraw(rows: unknown[]): boolean {
    let changed = false;
    for (const row of rows) {
      if (!isRecord(row)) continue;
      const boat = String(row.boat);
      const events = this.byBoat.get(boat);
      if (!events) continue;
      for (const id of rowsOf(row.gone)) changed = events.delete(id as EventId) || changed;
      if (!events.size) this.byBoat.delete(boat);
    }
    return changed;
  }

  private put(jolts: JoltMap): boolean {
    let changed = false;
    for (const [boat, jumps] of jolts) {
      for (const jump of jumps) {
        if (jump.id === null) continue;
        let events = this.byBoat.get(boat);
        if (!events) {
          events = new Map();
          this.byBoat.set(boat, events);
        }
        events.set(jump.id, jump);
        changed = true;
      }
    }
    return changed;
  }

  private setCover(cover: unknown): boolean {
    if (!isRecord(cover) || JSON.stringify(cover) === JSON.stringify(this.cover)) return false;
    this.cover = cover as LiveJolts['cover'];
    return true;
  }

  private covers(boat: string, t: number): boolean {
    return (this.cover[boat] ?? []).some(
      ([start, end]) => t >= start - COVER_MARGIN_MS && t <= end + COVER_MARGIN_MS,
    );
  }
}
