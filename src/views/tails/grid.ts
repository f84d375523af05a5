import { clamp } from '#base/numbers';

/** Tail grid, ms: slot i of a session is the moment start + i × TAIL_STEP. */
export const TAIL_STEP = 1000;
/** A tail's newest part, its head, has finer points than one a slot; it is so many slots long. */
export const HEAD_S = 120;
/** Head points per slot. */
export const HEAD_SUB = 8;
export const HEAD_STEP = TAIL_STEP / HEAD_SUB;
/** Head points kept for a boat: the grid points and, last, the live point at the boat itself. */
export const HEAD_N = (HEAD_S + 1) * HEAD_SUB + 2;

/** First and last slot of the drawn tail; `mode` is minutes or "all". */
export function tailRange(mode: string, t: number, t0: number, tEnd: number): [first: number, last: number] {
  const slots = Math.max(2, Math.ceil((tEnd - t0) / TAIL_STEP) + 2);
  const last = clamp(Math.floor((t - t0) / TAIL_STEP), 0, slots - 2);
  if (mode === 'all') return [0, last];
  const length = Math.round(((Number(mode) || 0) * 60000) / TAIL_STEP);
  return [Math.max(0, last - length), last];
}

/** The slot where the ribbon ends and the fine head begins. */
export function headSlot(first: number, last: number): number {
  return Math.max(first, last - HEAD_S);
}

/** Index of the last head grid point at or before t; negative while t is before the head. */
export function headFixed(t: number, t0: number, headStart: number): number {
  return Math.min(HEAD_N - 2, Math.floor((t - (t0 + headStart * TAIL_STEP)) / HEAD_STEP));
}

/** How far the head's buffer moves back when its start slot moves on, and how many points stay valid. */
export function headShift(from: number, count: number, headStart: number): { d: number; keep: number } {
  const d = (headStart - from) * HEAD_SUB;
  if (from >= 0 && d > 0 && d < count) return { d, keep: count - d };
  return { d: 0, keep: from === headStart ? count : 0 };
}
