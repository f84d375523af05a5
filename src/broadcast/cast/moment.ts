/*
 * Gathers the board, the fleet's poses and the boats' manoeuvres into one plain record for the
 * director. The boats are gone through first, since the fastest is picked from the resulting list.
 * Training and race differ throughout: without a race, boats need no row on the board, and the
 * fastest takes the leader's place.
 */
import type { JoltMap } from '#session/types';
import type { FleetBoat } from '#world/fleet/boats';
import type { RaceBoard } from '../board';
import type { DirectedBoat, DirectorState, FlatPoint, TackWindow } from '../director/types';
import { fastest } from '../race/speeds';
import type { NextMark } from '../types';
import { fromJolts, type Headings } from './manoeuvres';

export interface Watched {
  board: RaceBoard | null | undefined;
  /** Epoch ms. */
  t: number;
  pace: number | undefined;
  training: boolean;
  /** The competitors in the picture. */
  boats: Iterable<FleetBoat>;
  next: NextMark | null;
  jolts: JoltMap | null;
  headings: Headings;
  posOf(id: string): FlatPoint | null;
}

/** The moment as the director wants to know it. */
export function directorState(watched: Watched): DirectorState {
  const { board, t, pace, training, next, posOf } = watched;
  const { boats, tacks } = boatsNow(watched);
  const crossings = board?.finish?.crossings ?? [];
  // The leader is the first row still racing, so the board's order decides; finishFirst boats are
  // passed over. The finish time is the latest crossing's, null while there is none.
  return {
    training,
    phase: board?.phase ?? null,
    t,
    pace,
    gunMs: gunOf(board),
    boats,
    nextMark: next?.pos ? { x: next.pos[0], y: -next.pos[1], isFinish: next.id === 'finish' } : null,
    finishNear: !!board?.finish?.approach?.length,
    finishCrossedAt: crossings.length ? Math.max(...crossings.map(({ t_ms }) => t_ms)) : null,
    tacks,
    fastestId: training ? (fastest(boats)?.id ?? null) : null,
    leaderId: training ? null : (board?.boats?.find(({ status }) => status === 'racing')?.boat_id ?? null),
    posOf,
  };
}

/**
 * A recorded gun goes before the planned start, which counts only during the sequence; a time of 0
 * is taken as none.
 */
function gunOf(board: Watched['board']): number | null {
  if (board?.gun_ms) return board.gun_ms;
  return board?.race?.state === 'sequence' ? (board.race.start_at_ms ?? null) : null;
}

/** In a race, only those that the board lists. */
function boatsNow({ board, t, training, boats, jolts, headings }: Watched) {
  const rows = new Map(board?.boats?.map((row) => [row.boat_id, row]));
  const found: DirectedBoat[] = [];
  const tacks: TackWindow[] = [];
  for (const { info, root, s, hdg, length } of boats) {
    const { id } = info;
    const row = rows.get(id);
    if (!row && !training) continue;
    // Chosen boat by boat: an entry in the map, even an empty one, rules out the headings. Asking
    // the headings also stores a sample, so a boat skipped above gathers none.
    const known = jolts?.get(id);
    const manoeuvre = known ? fromJolts(known, t) : headings.manoeuvre(id, t, hdg ?? 0);
    for (const tack of manoeuvre.tacks) tacks.push({ id, ...tack });
    // The scene's z is negated into y, as for the next mark. Outside training the row exists, as
    // boats without one were skipped.
    found.push({
      id,
      x: root.position.x,
      y: -root.position.z,
      sog: s?.sog ?? null,
      rank: row?.rank ?? null,
      status: training ? 'racing' : row!.status,
      manoeuvre: manoeuvre.now,
      len: length,
    });
  }
  return { boats: found, tacks };
}
