import type { Pair } from '../types';

/** Land and water drawn into square cells; the grid's corner is its north-west. */
interface LandGrid {
  nx: number;
  nz: number;
  /** Marks as land what the rings enclose together by the even–odd rule; never clears a cell. */
  fill: (rings: readonly Pair[][]) => void;
  /** Marks every cell that a ring's edges run through, so that nothing narrow falls between centres. */
  trace: (ring: readonly Pair[]) => void;
  measure: () => { clearances: Float32Array; waterCells: number };
}

export function landGrid(x0: number, z0: number, nx: number, nz: number, cell: number): LandGrid {
  const land = new Uint8Array(nx * nz);

  const fill = (rings: readonly Pair[][]): void => {
    const crossings: number[][] = Array.from({ length: nz }, () => []);
    for (const ring of rings) {
      eachEdge(ring, (xa, za, xb, zb) => {
        const first = Math.max(0, Math.floor((Math.min(za, zb) - z0) / cell - 0.5));
        const last = Math.min(nz - 1, Math.ceil((Math.max(za, zb) - z0) / cell - 0.5));
        for (let j = first; j <= last; j++) {
          const z = z0 + (j + 0.5) * cell;
          if (za > z !== zb > z) crossings[j]!.push(xa + ((z - za) / (zb - za)) * (xb - xa));
        }
      });
    }
    crossings.forEach((row, j) => {
      row.sort((a, b) => a - b);
      for (let k = 0; k + 1 < row.length; k += 2) {
        const from = Math.max(0, Math.ceil((row[k]! - x0) / cell - 0.5));
        const to = Math.min(nx - 1, Math.floor((row[k + 1]! - x0) / cell - 0.5));
        if (from <= to) land.fill(1, j * nx + from, j * nx + to + 1);
      }
    });
  };

  const trace = (ring: readonly Pair[]): void => {
    eachEdge(ring, (xa, za, xb, zb) => {
      const dx = xb - xa;
      const dz = zb - za;
      const length = Math.sqrt(dx * dx + dz * dz);
      const steps = Math.ceil(length / (cell / 2)) + 1;
      for (let k = 0; k <= steps; k++) {
        const i = Math.floor((xa + (k / steps) * dx - x0) / cell);
        const j = Math.floor((za + (k / steps) * dz - z0) / cell);
        if (i >= 0 && i < nx && j >= 0 && j < nz) land[j * nx + i] = 1;
      }
    });
  };

  return { nx, nz, fill, trace, measure: () => measureClearance(land, nx, cell) };
}

function eachEdge(
  ring: readonly Pair[],
  visit: (xa: number, za: number, xb: number, zb: number) => void,
): void {
  let from = ring[ring.length - 1];
  for (const to of ring) {
    visit(from![0], from![1], to[0], to[1]);
    from = to;
  }
}

/** Metres from every cell to the nearest land or the grid's edge, going from cell to cell. */
function measureClearance(land: Uint8Array, nx: number, cell: number) {
  const clearances = new Float32Array(land.length);
  let waterCells = 0;
  for (let k = 0; k < land.length; k++) {
    if (land[k]) continue;
    clearances[k] = 1e9;
    waterCells++;
  }
  sweep(clearances, nx, cell, false);
  sweep(clearances, nx, cell, true);
  return { clearances, waterCells };
}

/** One pass from a corner to the opposite one, taking over from the cells already passed. */
function sweep(clearances: Float32Array, nx: number, cell: number, backward: boolean): void {
  const diagonal = cell * Math.SQRT2;
  const last = clearances.length - 1;
  const sense = backward ? -1 : 1;
  const start = backward ? last : 0;
  for (let n = 0; n <= last; n++) {
    const k = start + sense * n;
    if (clearances[k] === 0) continue;
    const column = n % nx;
    const row = (n - column) / nx;
    let least = Math.min(clearances[k]!, (column + 0.5) * cell, (row + 0.5) * cell);
    if (column > 0) least = Math.min(least, clearances[k - sense]! + cell);
    if (row > 0) {
      const above = k - sense * nx;
      least = Math.min(least, clearances[above]! + cell);
      if (column > 0) least = Math.min(least, clearances[above - sense]! + diagonal);
      if (column < nx - 1) least = Math.min(least, clearances[above + sense]! + diagonal);
    }
    clearances[k] = least;
  }
}
