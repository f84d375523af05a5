/** Bytes of a file, as [from, to). */
export type Span = readonly [from: number, to: number];

/** The most that one request carries. */
const CHUNK = 8 * 1024 * 1024;

/** The pieces in which what is missing of a file goes out. */
export function chunkPlan(size: number, missing: readonly Span[], most = CHUNK): Span[] {
  const pieces: Span[] = [];
  for (const [from, to] of missing) {
    const end = Math.min(to, size);
    for (let at = Math.max(0, from); at < end; at += most) pieces.push([at, Math.min(at + most, end)]);
  }
  return pieces;
}

/** The spans that an answer names; null for one that names none. */
export function spansOf(value: unknown): Span[] | null {
  return Array.isArray(value) && value.every(isSpan) ? value : null;
}

function isSpan(value: unknown): value is Span {
  return Array.isArray(value) && value.length === 2 && value.every(Number.isFinite);
}

export function lengthOf(spans: readonly Span[]): number {
  return spans.reduce((sum, [from, to]) => sum + to - from, 0);
}
