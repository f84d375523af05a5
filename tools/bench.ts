import { readdirSync } from 'node:fs';

/** One line of the table; `aim` is what the figure should stay within. */
export interface Figure {
  what: string;
  value: string;
  aim?: string;
}

/** Prints the figures of every `bench/*.bench.ts`. A slow figure is for reading: it never fails the run. */
const files = readdirSync('bench')
  .filter((file) => file.endsWith('.bench.ts'))
  .sort();

const rows: Figure[] = [{ what: 'What', value: 'Value', aim: 'Aim' }];
for (const file of files) {
  try {
    const { default: measure } = (await import(`../bench/${file}`)) as { default(): Promise<Figure[]> };
    rows.push(...(await measure()));
  } catch (error) {
    rows.push({ what: file, value: `error: ${error instanceof Error ? error.message : error}` });
  }
}

const widest = (cells: string[]) => Math.max(...cells.map((cell) => cell.length));
const whatWidth = widest(rows.map((row) => row.what));
const valueWidth = widest(rows.map((row) => row.value));
for (const { what, value, aim = '' } of rows) {
  console.log(`${what.padEnd(whatWidth)}  ${value.padEnd(valueWidth)}  ${aim}`.trimEnd());
}
