/** One record of a list, as the service sends it. */
export type ServerRow = Readonly<Record<string, unknown>>;

/** The records of a list that the service sent; none when something else came in its place. */
export function recordsIn(rows: unknown): ServerRow[] {
  return Array.isArray(rows) ? rows.filter((row) => typeof row === 'object' && row) : [];
}

export function textOf(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

/** An ISO time as epoch ms. */
export function timeOf(value: unknown): number | null {
  return Date.parse(textOf(value)) || null;
}
