import type { BoardRow, RaceBoard } from '../board';
import type { SceneLine, ScenePoint } from '../types';

interface Finish {
  board: RaceBoard | null | undefined;
  line: SceneLine | null;
  /** Epoch ms. */
  t: number;
  /** The competitors in the picture, by id. */
  boats: ReadonlyMap<string, ScenePoint>;
  /** m/s */
  speedOf(id: string): number | null | undefined;
}

/** Slower boats count as sailing this fast: they are far from the finish anyway, m/s. */
const DRIFTING_MPS = 0.5;
/** The finish nearest in time is shown. Seconds since a finish count so many times, as one to come is worth more; and
 *  another boat must be nearer by `NEARER_BY` seconds, or the picture would go to and fro. */
const LEAVING = 1.5;
const NEARER_BY = 1.5;

/** Whose finish is the one to see now; `before` is whose it was. */
export function finisherNow(finish: Finish, before: string | null): string | null {
  const { board, boats } = finish;
  let best: string | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const row of board?.boats ?? []) {
    const at = boats.get(row.boat_id);
    const seconds = at ? secondsTo(finish, row, at) : null;
    if (seconds === null) continue;
    const away = Math.max(seconds, -LEAVING * seconds) - (row.boat_id === before ? NEARER_BY : 0);
    if (away >= least) continue;
    least = away;
    best = row.boat_id;
  }
  return best;
}

/** Until a boat on its last leg is home, negative since it is. */
function secondsTo({ line, t, speedOf }: Finish, row: BoardRow, at: ScenePoint): number | null {
  const { boat_id, status, next, finish } = row;
  if (status === 'finished' && finish) return (finish.t_ms - t) / 1000;
  if (status !== 'racing' || next?.id !== 'finish' || !line) return null;
  return awayFrom(line, at) / Math.max(DRIFTING_MPS, speedOf(boat_id) ?? 0);
}

function awayFrom([[ax, az], [bx, bz]]: SceneLine, [x, z]: ScenePoint): number {
  const [dx, dz] = [bx - ax, bz - az];
  const share = ((x - ax) * dx + (z - az) * dz) / (dx * dx + dz * dz || 1);
  const nearest = Math.max(0, Math.min(1, share));
  return Math.hypot(x - ax - nearest * dx, z - az - nearest * dz);
}
