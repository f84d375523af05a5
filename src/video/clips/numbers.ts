import type { Clip } from '../types';

/** The clips' places in time, from 1: the same on the timeline, in the player and in the editor's list. */
export function clipNumbers(rows: readonly Clip[]): Map<string, number> {
  const placed = rows.filter(({ t0_ms, status }) => t0_ms !== null && status !== 'deleted').sort(byStart);
  return new Map(placed.map(({ id }, index) => [id, index + 1]));
}

/** In time order; those that start together, by their ids. */
export function byStart(a: Clip, b: Clip): number {
  return (a.t0_ms ?? 0) - (b.t0_ms ?? 0) || (a.id < b.id ? -1 : Number(a.id > b.id));
}
