/** Bytes from a place up to another, as [from, to). */
export type Span = [number, number];

/** Spans with one more, in order and joined where they touch. */
export function withSpan(spans: readonly Span[], more: Span): Span[] {
  const joined: Span[] = [];
  for (const [from, to] of [...spans, more].sort(([a], [b]) => a - b)) {
    const last = joined.at(-1);
    if (last && from <= last[1]) last[1] = Math.max(last[1], to);
    else if (to > from) joined.push([from, to]);
  }
  return joined;
}

/** What spans in order leave out of a whole. */
export function gaps(spans: readonly Span[], whole: number): Span[] {
  const missing: Span[] = [];
  let at = 0;
  for (const [from, to] of spans) {
    if (from > at) missing.push([at, from]);
    at = to;
  }
  return at < whole ? [...missing, [at, whole]] : missing;
}

export function lengthOf(spans: readonly Span[]): number {
  return spans.reduce((sum, [from, to]) => sum + to - from, 0);
}
