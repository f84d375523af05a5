import { angDiff } from '#base/geo';
import { countUpTo, type Manoeuvre } from '#session/manoeuvres';
import type { Tracks } from '#session/tracks';
import { sampleIn } from '#session/tracks/poses';
import { HOLE_MS } from './fleet/poses';

/** A recorded boat's numbers at a moment; null for what is not known. */
export interface CardValues {
  /** The recording has it somewhere. */
  has: boolean;
  sog: number | null;
  hdg: number | null;
  /** Toward the wind; negative away from it, m/s. */
  vmg: number | null;
  /** Degrees to either side. */
  heel: number | null;
  /** From the start of the session: metres, seconds under way, m/s. */
  dist: number | null;
  moving: number | null;
  top: number | null;
  tacks: number;
  gybes: number;
  turns: number;
}

export function cardValues(
  tracks: Tracks,
  id: string,
  ms: number,
  { twd, manoeuvres }: { twd: number | null; manoeuvres: readonly Manoeuvre[] },
): CardValues {
  const pose = sampleIn(tracks.series(id), ms, HOLE_MS);
  const sog = pose?.sog ?? null;
  const course = pose?.cog ?? pose?.hdg ?? null;
  const stats = tracks.statsAt(id, ms);
  return {
    has: pose !== null,
    sog,
    hdg: pose?.hdg ?? pose?.cog ?? null,
    vmg:
      sog === null || course === null || twd === null
        ? null
        : sog * Math.cos((angDiff(course, twd) * Math.PI) / 180),
    heel: pose?.att ? Math.abs(pose.heel) : null,
    dist: stats?.dist ?? null,
    moving: stats?.moving ?? null,
    top: stats?.top ?? null,
    ...countUpTo(manoeuvres, ms),
  };
}
