/** A row of the table; `aim` is what the value should stay within. */
export interface Figure {
  what: string;
  value: string;
  aim?: string;
}

export function print(figures: readonly Figure[]): void {
  // The headings are a row like the others, so they count towards the column widths.
  const rows: Figure[] = [{ what: 'What', value: 'Value', aim: 'Aim' }, ...figures];
  const widest = (column: 'what' | 'value') => Math.max(...rows.map((row) => row[column].length));
  const [what, value] = [widest('what'), widest('value')];
  for (const row of rows) {
    // Values line up on the right; trimming removes the blanks left by a missing aim.
    console.log(`${row.what.padEnd(what)}  ${row.value.padStart(value)}  ${row.aim ?? ''}`.trimEnd());
  }
}

export const ms = (value: number) => `${value.toFixed(2)} ms`;
/**
 * A kilobyte is 1000 bytes here: 5120 gives 5.1 KB.
 */
export const kilobytes = (bytes: number) => `${(bytes / 1000).toFixed(1)} KB`;
/**
 * 1234567.8 gives 1,234,568.
 */
export const count = (value: number) => Math.round(value).toLocaleString('en');
