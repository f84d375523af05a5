import { finiteNumber } from './numbers';

export type Span = [from: number, to: number];

/** A looped span as an address gives it, or null when it is not one inside the session. */
export function validSpan(t0: unknown, t1: unknown, start: number, end: number): Span | null {
  const from = finiteNumber(t0);
  const to = finiteNumber(t1);
  return from !== null && to !== null && from < to && from >= start && to <= end ? [from, to] : null;
}

/** Keeps a moment inside the looped span; moments before the span are left alone. */
export function loopSpan(t: number, span: Span | null | undefined): number {
  if (!span || t < span[1]) return t;
  return span[0] + ((t - span[1]) % Math.max(1, span[1] - span[0]));
}
