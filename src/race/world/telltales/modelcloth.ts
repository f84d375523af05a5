import type { BufferGeometry } from 'three';
import { clamp } from '#base/numbers';
import { NU, NV } from '#world/optimist/sail/cloth';
import type { Cloth } from './cloth';

/** Which point [y, z] of the cloth lies at a share of the way from luff to leech and from foot to head. */
type Outline = (u: number, v: number) => readonly [y: number, z: number];

/** Where a level plane cuts one triangle. */
type Cut = readonly [Point, Point];
type Point = readonly [z: number, x: number];

/** Rows at the very foot and head would meet only a corner. */
const WITHIN = [0.01, 0.99] as const;

/** Reads the cloth that a model's panels make up together; without an outline its rows run level. */
export function clothOf(panels: readonly BufferGeometry[], outline?: Outline): Cloth {
  const cloth = new Float32Array(NU * NV * 3);
  const [low, high] = heightsOf(panels);
  for (let j = 0; j < NV; j++) {
    const v = j / (NV - 1);
    const level = low + (high - low) * clamp(v, ...WITHIN);
    const row = slice(panels, level);
    for (let i = 0; i < NU; i++) {
      const u = i / (NU - 1);
      const [y, z] = outline?.(u, v) ?? [level, along(row, u)];
      cloth.set([depthAt(outline ? slice(panels, y) : row, z), y, z], (j * NU + i) * 3);
    }
  }
  return cloth;
}

function heightsOf(panels: readonly BufferGeometry[]): [low: number, high: number] {
  const ys = panels.flatMap(({ attributes: { position } }) =>
    Array.from({ length: position!.count }, (_, i) => position!.getY(i)),
  );
  return [Math.min(...ys), Math.max(...ys)];
}

function slice(panels: readonly BufferGeometry[], y: number): Cut[] {
  const cuts: Cut[] = [];
  for (const { index, attributes } of panels) {
    const points = attributes.position!;
    const corner = (i: number) => (index ? index.getX(i) : i);
    for (let first = 0; first < (index ?? points).count; first += 3) {
      const met: Point[] = [];
      for (let side = 0; side < 3; side++) {
        const from = corner(first + side);
        const to = corner(first + ((side + 1) % 3));
        const share = (y - points.getY(from)) / (points.getY(to) - points.getY(from));
        if (!(share >= 0 && share <= 1)) continue;
        met.push([
          mix(points.getZ(from), points.getZ(to), share),
          mix(points.getX(from), points.getX(to), share),
        ]);
      }
      if (met.length > 1) cuts.push([met[0]!, met[1]!]);
    }
  }
  return cuts;
}

/** From the foremost point of a slice (0) to the one furthest aft (1). */
function along(row: readonly Cut[], u: number): number {
  const zs = row.flat().map(([z]) => z);
  return mix(Math.max(...zs), Math.min(...zs), u);
}

/** In the middle of all that lies there, as something may be sewn onto the cloth. */
function depthAt(row: readonly Cut[], z: number): number {
  const offs = row.map(([[a], [b]]) => Math.max(0, Math.min(a, b) - z, z - Math.max(a, b)));
  const nearest = Math.min(...offs);
  const xs = row
    .filter((_, i) => offs[i] === nearest)
    .map(([[a, ax], [b, bx]]) => mix(ax, bx, a === b ? 0 : clamp((z - a) / (b - a), 0, 1)));
  return mix(Math.min(...xs), Math.max(...xs), 0.5);
}

function mix(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}
