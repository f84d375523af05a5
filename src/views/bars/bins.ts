/** What the fleet or one boat did in one slice of the session's time. */
interface BinRow {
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

/** Less of a slice than this is an error of rounding. */
const LEAST_SHARE = 1e-6;

/** Makes one answer of several, on the slices of the one that reaches furthest: while a session grows, each read has longer
 *  slices than the last one. Null when there is none. */
export function combineBins(answers: readonly (ActivityBins | null | undefined)[]): ActivityBins | null {
  const given = answers.filter((answer) => !!answer && Array.isArray(answer.rows)) as ActivityBins[];
  if (!given.length) return null;
  const grid = given.reduce((best, answer) => (answer.to_ms > best.to_ms ? answer : best));
  const slices = new Map<number, BinRow[]>();
  for (const row of given.flatMap((answer) => rowsOn(grid, answer))) {
    const slice = slices.get(row.b);
    if (slice) slice.push(row);
    else slices.set(row.b, [row]);
  }
  const { from_ms, to_ms, step_ms, bins } = grid;
  const rows = [...slices].sort(([a], [b]) => a - b).map(([b, slice]) => combineSlice(b, slice));
  return { from_ms, to_ms, step_ms, bins, rows };
}

interface Part {
  row: BinRow;
  /** How much of the row's time lies in the slice. */
  share: number;
}

/** An answer's rows, shared out by their time among the slices of another answer. */
function rowsOn(grid: ActivityBins, { from_ms, step_ms, rows }: ActivityBins): readonly BinRow[] {
  if (from_ms === grid.from_ms && step_ms === grid.step_ms) return rows;
  const slices = new Map<number, Part[]>();
  for (const row of rows) {
    // In slices of the grid, from its start.
    const start = (from_ms + (row.b - 1) * step_ms - grid.from_ms) / grid.step_ms;
    const end = start + step_ms / grid.step_ms;
    for (let i = Math.max(0, Math.floor(start)); i < Math.min(end, grid.bins); i++) {
      const share = (Math.min(end, i + 1) - Math.max(start, i)) / (end - start);
      if (share < LEAST_SHARE) continue;
      const slice = slices.get(i + 1);
      if (slice) slice.push({ row, share });
      else slices.set(i + 1, [{ row, share }]);
    }
  }
  return [...slices].map(([b, parts]) => ({
    b,
    dist_m: sum(parts.map(({ row, share }) => share * (row.dist_m ?? 0))),
    sog_avg: weighted(parts, 'sog_avg'),
    acc_avg: weighted(parts, 'acc_avg'),
    acc_worst: Math.max(
      ...known(
        parts.map(({ row }) => row),
        'acc_worst',
      ),
    ),
  }));
}

function weighted(parts: readonly Part[], field: 'sog_avg' | 'acc_avg'): number | null {
  const given = parts.filter(({ row }) => Number.isFinite(row[field]));
  const whole = sum(given.map(({ share }) => share));
  return whole ? sum(given.map(({ row, share }) => share * row[field]!)) / whole : null;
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
