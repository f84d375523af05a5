import type { Projector } from '#base/geo';
import type { Obstacles } from '#base/obstacles';
import { decodeLandPolys, packBox, type ShorePack, toCentimetre } from '#base/outlines';
import type { BoatClass, IsWater, Pair, WaterMap } from './types';
import { bridgeDist, lowBridges } from './watermap/bridges';
import { landGrid } from './watermap/landgrid';

export { bridgeDist, lowBridges } from './watermap/bridges';

/** Side of a grid cell, m. */
const CELL = 4;
/** Metres that a mast keeps from a bridge it does not fit under. */
const BRIDGE_GAP = 1;

/** Where the water is, answered from a grid; null for a pack without a shore. */
export function makeWaterMap(
  pack: ShorePack,
  projector: Projector,
  cell = CELL,
  obstacles: Obstacles | null = null,
): WaterMap | null {
  const land = decodeLandPolys(pack, projector);
  if (!land) return null;
  const box = packBox(pack, projector);
  const [x0, z0, x1, z1] = box;
  const grid = landGrid(x0, z0, Math.ceil((x1 - x0) / cell), Math.ceil((z1 - z0) / cell), cell);
  // All at once, so that lakes and the islands in them nest.
  grid.fill(land.flat());
  const bridges = obstacles?.bridges ?? [];
  const inWater = [...(obstacles?.solid ?? []), ...bridges.flatMap(({ piers }) => piers)];
  for (const ring of inWater) {
    grid.fill([ring]);
    grid.trace(ring);
  }
  const { nx, nz } = grid;
  const { clearances, waterCells } = grid.measure();

  const clearance = (x: number, z: number): number => {
    const i = Math.floor((x - x0) / cell);
    const j = Math.floor((z - z0) / cell);
    return i >= 0 && i < nx && j >= 0 && j < nz ? clearances[j * nx + i]! : 0;
  };
  const isWater: IsWater = (x, z) => clearance(x, z) > 0;
  return { box, cell, nx, nz, waterCells, bridges, isWater, clearance };
}

/** A map without land, for use without a venue. */
export function openWater(half = 5000): WaterMap {
  return {
    box: [-half, -half, half, half],
    cell: CELL,
    waterCells: Number.POSITIVE_INFINITY,
    isWater: () => true,
    clearance: (x, z) => Math.max(0, half - Math.max(Math.abs(x), Math.abs(z))),
  };
}

/** Where boats of a class can sail: not against a bridge that is too low for their masts. */
export function classWater(map: WaterMap, cls: Pick<BoatClass, 'mastH'>): IsWater {
  const low = lowBridges(map.bridges, cls);
  if (low.length === 0) return map.isWater;
  return (x, z) => {
    if (!map.isWater(x, z)) return false;
    for (const bridge of low) if (bridgeDist(bridge, x, z) < BRIDGE_GAP) return false;
    return true;
  };
}

/** The scene point to lay the course about: a venue with bridges may name one away from them. */
export function venueFocus(
  entry: { focus?: readonly [lat: number, lon: number] } | null | undefined,
  projector: Projector,
  map: WaterMap,
): Pair {
  if (!entry?.focus || !map.bridges?.length) return [0, 0];
  const [x, z] = projector.toXZ(...entry.focus);
  return [toCentimetre(x), toCentimetre(z)];
}
