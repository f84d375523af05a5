import type { BoardRow, RaceBoard } from '../board';

/** The race doesn't wait longer than this for the others once the first has finished, ms. */
const TIME_LIMIT_MS = 15 * 60_000;

/** Nobody is left who could still finish, or the time for it has run out. */
export function raceOver(
  board: RaceBoard | null | undefined,
  now: number,
  limitMs: number = TIME_LIMIT_MS,
): boolean {
  if (!board) return false;
  if (board.phase === 'finished' || board.all_finished) return true;
  const rows = board.boats ?? [];
  const finished = rows.filter((row) => row.status === 'finished');
  if (!finished.length) return false;
  if (!rows.some((row) => row.status === 'racing' && !isOverEarly(row))) return true;
  const firstFinish = Math.min(...finished.map((row) => row.finish?.t_ms ?? Infinity));
  return now - firstFinish > limitMs;
}

/** What stands in the results in place of a time. */
export function resultStatus(row: BoardRow): 'FIN' | 'OCS' | 'DNS' | 'DNF' {
  if (row.status === 'finished') return 'FIN';
  if (isOverEarly(row)) return 'OCS';
  return row.status === 'not_started' || row.status === 'prestart' ? 'DNS' : 'DNF';
}

/** It started too early and hasn't come back. */
function isOverEarly(row: BoardRow): boolean {
  return !!row.ocs && !row.ocs_cleared;
}
