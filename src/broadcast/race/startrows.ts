import type { LadderRow, StartLadder } from '../board';
import { KNOTS_PER_MPS } from './speeds';

export interface StartRow {
  id: string;
  name: string;
  /** Metres to the line, negative once over it. */
  dist: number;
  over: boolean;
  onLine: boolean;
  /** Seconds to the line at the present speed. */
  ttl: number | null;
}

type SpeedOf = (id: string) => number | null | undefined;

/** A slower boat isn't sailing for the line, m/s. */
const DRIFTING_MPS = 0.3;

/** The boats over the line, the furthest first, then those behind it, the nearest first. `speedOf` in m/s. */
export function startRows(ladder: StartLadder | null | undefined, speedOf?: SpeedOf | null): StartRow[] {
  return (ladder?.rows ?? [])
    .map((row) => startRow(row, speedOf?.(row.boat_id) ?? boardSpeed(row)))
    .sort((a, b) => Number(b.over) - Number(a.over) || a.dist - b.dist);
}

function startRow(row: LadderRow, mps: number | null): StartRow {
  const { boat_id: id, name, dist_m: dist, over = false, on_line: onLine = false } = row;
  const nearing = !over && dist > 0 && mps !== null && mps > DRIFTING_MPS;
  return { id, name, dist, over, onLine, ttl: nearing ? dist / mps : null };
}

function boardSpeed({ sog_kn }: LadderRow): number | null {
  return sog_kn == null ? null : sog_kn / KNOTS_PER_MPS;
}
