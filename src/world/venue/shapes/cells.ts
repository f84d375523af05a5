export type Box = [x0: number, z0: number, x1: number, z1: number];

/** Visits the square cells that a box overlaps until one answers true; tells whether one did. */
export function someCell([x0, z0, x1, z1]: Box, size: number, visit: (cell: number) => boolean): boolean {
  const lastColumn = Math.floor(x1 / size);
  const lastRow = Math.floor(z1 / size);
  for (let column = Math.floor(x0 / size); column <= lastColumn; column++) {
    for (let row = Math.floor(z0 / size); row <= lastRow; row++) {
      if (visit(column * ROWS + row)) return true;
    }
  }
  return false;
}

export function around(x: number, z: number, reach: number): Box {
  return [x - reach, z - reach, x + reach, z + reach];
}

/** More than there are rows either way, so that every cell has a number of its own. */
const ROWS = 2 ** 24;
