/** What the fleet or one boat did in one slice of the session's time. */
export interface BinRow {
  /** Counted from 1. */
  b: number;
  dist_m?: number | null;
  /** m/s */
  sog_avg?: number | null;
  /** Metres. */
  acc_avg?: number | null;
  acc_worst?: number | null;
  /** How many boats the averages are of. */
  boats?: number;
  acc_boats?: number;
}

/** The session cut into equal slices of time. One without a row has nothing to show. */
export interface ActivityBins {
  from_ms: number;
  to_ms: number;
  step_ms: number;
  bins: number;
  rows: BinRow[];
}

/** Makes one answer of several on the same slices; null when there is none. */
export function combineBins(answers: readonly (ActivityBins | null | undefined)[]): ActivityBins | null {
  const given = answers.filter((answer) => !!answer && Array.isArray(answer.rows)) as ActivityBins[];
  const first = given[0];
  if (!first) return null;
  const slices = new Map<number, BinRow[]>();
  for (const row of given.flatMap(({ rows }) => rows)) {
    const slice = slices.get(row.b);
    if (slice) slice.push(row);
    else slices.set(row.b, [row]);
  }
  const { from_ms, to_ms, step_ms, bins } = first;
  const rows = [...slices].sort(([a], [b]) => a - b).map(([b, slice]) => combineSlice(b, slice));
  return { from_ms, to_ms, step_ms, bins, rows };
}

function combineSlice(b: number, rows: readonly BinRow[]): BinRow {
  const speeds = known(rows, 'sog_avg');
  const errors = known(rows, 'acc_avg');
  const worst = known(rows, 'acc_worst');
  return {
    b,
    dist_m: sum(known(rows, 'dist_m')),
    sog_avg: mean(speeds),
    boats: speeds.length,
    acc_avg: mean(errors),
    acc_boats: errors.length,
    acc_worst: worst.length ? Math.max(...worst) : null,
  };
}

function known(rows: readonly BinRow[], field: keyof BinRow): number[] {
  return rows.map((row) => row[field]).filter((value): value is number => Number.isFinite(value));
}

function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

function mean(values: readonly number[]): number | null {
  return values.length ? sum(values) / values.length : null;
}
