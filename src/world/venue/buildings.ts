/*
 * Turns a venue pack into a single mesh of walls, roofs and plinths, along with counts and two
 * lookups. Records are decoded, those anchored in water are dropped, and the rest go one by one
 * into a shared `Facets` until the triangle budget is reached. The work is a generator that pauses
 * between stages and after each building, and `buildBuildings` runs it through at once. The colour
 * draws are shared by all buildings, so the order of building also decides the colours.
 */
import { Color, Mesh, MeshLambertMaterial, type Object3D } from 'three';
import type { Projector } from '#base/geo';
import type { Point, Ring } from '#base/outlines';
import { type Corner, Facets } from './buildings/facets';
import { addFlatTop, addPitchedRoof, forEachEdge, roofBox } from './buildings/roofs';
import { type Draws, makeDraws } from './draws';
import { decodePack, type Footprint } from './files/decode';
import type { VenuePack } from './files/format';
import { fillShade } from './fill';
import { around, type Box, someCell } from './shapes/cells';
import { hull } from './shapes/outline';
import { centroid, ringBox } from './shapes/rings';
import { runNow, type Steps } from './slices';

export interface BuildingStats {
  /** Drawn. */
  buildings: number;
  /** Left out by the triangle budget. */
  beyondBudget: number;
  /** Left out because they stand in the water. */
  dropped: number;
  pitched: number;
  flat: number;
  plinths: number;
  triangles: number;
}

export interface BuildingSet<Stats extends BuildingStats = BuildingStats, Shown extends Object3D = Object3D> {
  mesh: Shown;
  /** The drawn buildings, in the order they were drawn. */
  footprints: Footprint[];
  stats: Stats;
  /** Whether a point lies on a building or within `pad` metres (4) of one. */
  blocked(x: number, z: number, pad?: number): boolean;
  /** Whether a castle is drawn nearer than `r` metres to a point. */
  castleNear(x: number, z: number, r: number): boolean;
}

export type PlainBuildings = BuildingSet<BuildingStats, Mesh>;

export type WaterTest = (x: number, z: number) => boolean;
/** Metres above the water. */
export type GroundHeight = (x: number, z: number) => number;

/** How near a tree may come to a building, metres. */
export const KEEP_CLEAR = 4;

/** Where walls begin on flat ground, below the water and the land, so that no gap opens beneath them. */
const BASE_Y = -0.6;
/** On a slope, walls reach this far below the lowest corner. */
const SLOPE_FOOT = 0.6;
const LEAST_SLOPE_GROUND = 0.3;
/**
 * Least height from a wall's foot to its top, for parts whose `h` barely exceeds `mh` or does not
 * exceed it at all.
 */
const LEAST_WALL = 0.3;
/**
 * The index is filled and asked with the same cell size; with different sizes the keys would not
 * match.
 */
const CELL = 40;
/**
 * The small rise keeps the plinth's top from lying in the same plane as `landY`, where the two
 * surfaces would flicker.
 */
const PLINTH = { growth: 4, rise: 0.04, colour: new Color('#6d8c55') };
/** The record's own colour in the mix. */
const OWN_COLOUR = { wall: 0.35, roof: 0.45 };
const COLOUR_SEED = 7;

interface Paints {
  walls: Color[];
  roofs: Color[];
}

const PAL: Record<'ordinary' | 'castle' | 'church', Paints> = {
  ordinary: {
    walls: colours('#e9e2d3', '#e2d8c4', '#d9d3c8', '#efe9de'),
    roofs: colours('#8c5544', '#6f6a66', '#7b4a3c', '#5f6670'),
  },
  castle: { walls: colours('#a2432c', '#9a3f2a'), roofs: colours('#5c2a22') },
  church: { walls: colours('#f1efe8', '#eee6d2'), roofs: colours('#7d3020', '#5c5f63') },
};
const ORDINARY_FLAT_TOP = new Color('#a9a49b');

/** A venue's buildings as one mesh: extruded outlines with plain roofs, standing on the ground. */
export function buildBuildings(
  pack: VenuePack,
  proj: Projector,
  isWater: WaterTest | null,
  landY: number,
  ground: GroundHeight | null = null,
  maxTris = Infinity,
): PlainBuildings {
  return runNow(buildingSteps(pack, proj, isWater, landY, ground, maxTris));
}

export function* buildingSteps(
  pack: VenuePack,
  proj: Projector,
  isWater: WaterTest | null,
  landY: number,
  ground: GroundHeight | null = null,
  maxTris = Infinity,
): Steps<PlainBuildings> {
  const records = decodePack(pack, proj);
  yield;
  // Only the anchor decides: a building whose corners reach into the water but whose anchor is dry
  // stays and may get a plinth.
  const kept = isWater ? records.filter(({ anchor }) => !isWater(anchor[0], anchor[1])) : records;
  // Nearest to the scene's origin first, so that the budget cuts off the far ones. Without a
  // budget the pack's order stands.
  if (maxTris < Infinity) kept.sort((a, b) => Math.hypot(...a.anchor) - Math.hypot(...b.anchor));
  yield;

  const facets = new Facets();
  const draws = makeDraws(COLOUR_SEED);
  const layPlinth = isWater ? plinthLayer(kept, isWater, landY) : () => false;
  const stats: BuildingStats = {
    buildings: 0,
    beyondBudget: 0,
    dropped: records.length - kept.length,
    pitched: 0,
    flat: 0,
    plinths: 0,
    triangles: 0,
  };
  for (const footprint of kept) {
    // Checked before a building, never within one, so the last may overshoot: with a budget of 11
    // and 10 triangles each, two are drawn.
    if (facets.count >= maxTris) break;
    const isPitched = addBuilding(facets, footprint, draws, landY, ground);
    stats[isPitched ? 'pitched' : 'flat']++;
    if (layPlinth(facets, footprint)) stats.plinths++;
    stats.buildings++;
    yield;
  }
  stats.beyondBudget = kept.length - stats.buildings;
  stats.triangles = facets.count;

  // The loop only ever stops early and skips nothing, so the drawn buildings are exactly the first
  // ones of `kept`.
  const footprints = kept.slice(0, stats.buildings);
  const castles = footprints.filter(({ kind }) => kind === 'castle');
  const mesh = paintedMesh(facets);
  yield;
  return {
    mesh,
    footprints,
    stats,
    blocked: footprintTest(kept),
    // Looks at drawn castles only, whereas `blocked` covers every kept building, including those
    // beyond the budget.
    castleNear: (x, z, r) => castles.some(({ anchor }) => Math.hypot(anchor[0] - x, anchor[1] - z) < r),
  };
}

function paintedMesh(facets: Facets): Mesh {
  // The colours sit on the vertices, so one white material serves every building.
  const mesh = fillShade(new Mesh(facets.geometry(), new MeshLambertMaterial({ vertexColors: true })));
  mesh.name = 'buildings';
  return mesh;
}

/** Answers whether the building got a pitched roof. */
function addBuilding(
  facets: Facets,
  footprint: Footprint,
  draws: Draws,
  landY: number,
  ground: GroundHeight | null,
): boolean {
  const { rings, kind, roof, rc } = footprint;
  // A kind without paints of its own is painted as ordinary.
  const paints = PAL[kind as keyof typeof PAL] ?? PAL.ordinary;
  // Both picks are made for every building, even if the roof's goes unused. Skipping one would
  // shift the colours of all the buildings after it.
  const wallColour = ownTint(pick(paints.walls, draws), footprint.wc, OWN_COLOUR.wall);
  const roofColour = ownTint(pick(paints.roofs, draws), rc, OWN_COLOUR.roof);
  const [foot, eaves] = wallSpan(footprint, landY, ground);
  for (const ring of rings)
    forEachEdge(ring, (from, to) => addWall(facets, from, to, foot, eaves, wallColour));

  const box = roofBox(footprint);
  if (box) {
    addPitchedRoof(facets, footprint, box, eaves, wallColour, roofColour);
    return true;
  }
  // Compares the paints, not the kind, so kinds that fell back to ordinary count too. A building
  // marked with another roof that got no box keeps its roof colour on the flat top.
  const isPlainFlat = roof === 'flat' && paints === PAL.ordinary;
  const topColour = isPlainFlat ? ownTint(ORDINARY_FLAT_TOP, rc, OWN_COLOUR.roof) : roofColour;
  addFlatTop(facets, rings, eaves, topColour);
  return false;
}

/**
 * Two triangles sharing the diagonal from `footA` to `topD`. The outward direction is the edge
 * turned by a quarter, (-dz, dx), so it depends on which way the ring runs: an edge going east
 * faces south.
 */
function addWall(facets: Facets, from: Point, to: Point, foot: number, top: number, colour: Color): void {
  const footA: Corner = [from[0], foot, from[1]];
  const topD: Corner = [to[0], top, to[1]];
  const outX = from[1] - to[1];
  const outZ = to[0] - from[0];
  facets.add(footA, [to[0], foot, to[1]], topD, outX, 0, outZ, colour);
  facets.add(footA, topD, [from[0], top, from[1]], outX, 0, outZ, colour);
}

function wallSpan(
  { rings, anchor, h, mh }: Footprint,
  landY: number,
  ground: GroundHeight | null,
): [foot: number, top: number] {
  // The height at the anchor sets the level of the whole top, so eaves stay horizontal on a slope.
  const level = ground ? ground(anchor[0], anchor[1]) : 0;
  const top = landY + level + Math.max(h, mh + LEAST_WALL);
  // A part that starts above the ground has its foot at `mh`, and nothing is extended below it.
  if (mh > 0) return [landY + level + mh, top];
  let lowest = 0;
  // Where the anchor is hardly above zero the corners are not sampled and the walls start at
  // `BASE_Y`.
  if (ground && level > LEAST_SLOPE_GROUND) {
    lowest = Math.min(...rings[0]!.map(([x, z]) => ground(x, z)));
  }
  // With land at 0.35, a lowest corner at 3 gives a foot of 2.75; one at 0.5 is not above 0.6, so
  // `BASE_Y` is used.
  return [lowest > SLOPE_FOOT ? landY + lowest - SLOPE_FOOT : BASE_Y, top];
}

/** Lays land under a building that reaches into the water, once for all parts of it. */
function plinthLayer(
  kept: Footprint[],
  isWater: WaterTest,
  landY: number,
): (facets: Facets, footprint: Footprint) => boolean {
  // Parts with exactly equal anchors count as one building.
  const parts = new Map<string, Footprint[]>();
  for (const part of kept) {
    const key = anchorKey(part);
    parts.set(key, [...(parts.get(key) ?? []), part]);
  }
  return (facets, footprint) => {
    const key = anchorKey(footprint);
    // Only outer corners are tested. The first part found touching water lays the plinth for all.
    if (!parts.has(key) || !footprint.rings[0]!.some(([x, z]) => isWater(x, z))) return false;
    const outline = hull(parts.get(key)!.flatMap(({ rings }) => rings[0]!));
    // With the key gone, later parts of the same building answer false and lay no second plinth.
    parts.delete(key);
    addFlatTop(facets, [grown(outline, PLINTH.growth)], landY + PLINTH.rise, PLINTH.colour);
    return true;
  };
}

function anchorKey({ anchor }: Footprint): string {
  return anchor.join();
}

/**
 * Moves each corner `by` metres straight away from the centroid: one 5 m out is scaled by 1.8 to 9
 * m. A corner on the centroid stays there, the 1 merely avoiding a division by zero.
 */
function grown(outline: Ring, by: number): Ring {
  const [cx, cz] = centroid(outline);
  return outline.map(([x, z]) => {
    const scale = 1 + by / (Math.hypot(x - cx, z - cz) || 1);
    return [cx + (x - cx) * scale, cz + (z - cz) * scale];
  });
}

/**
 * Tests bounding boxes of outer rings, not outlines, so courtyards and the notches of an L-shaped
 * building are blocked too.
 */
function footprintTest(kept: Footprint[]): (x: number, z: number, pad?: number) => boolean {
  const cells = new Map<number, Box[]>();
  for (const { rings } of kept) {
    const box = ringBox(rings[0]!);
    someCell(box, CELL, (cell) => {
      const held = cells.get(cell);
      if (held) held.push(box);
      else cells.set(cell, [box]);
      // Answering false keeps the walk going, so the box is entered in every cell it touches.
      return false;
    });
  }
  return (x, z, pad = KEEP_CLEAR) =>
    someCell(around(x, z, pad), CELL, (cell) =>
      (cells.get(cell) ?? []).some(
        ([x0, z0, x1, z1]) => x >= x0 - pad && x <= x1 + pad && z >= z0 - pad && z <= z1 + pad,
      ),
    );
}

function pick(list: readonly Color[], draws: Draws): Color {
  return list[draws.whole() % list.length]!;
}

/**
 * Without a colour of its own the building gets the shared palette object itself, which callers
 * must not change. Otherwise a clone is mixed, since `lerp` writes in place and would tint the
 * palette for later buildings.
 */
function ownTint(colour: Color, own: string | null, share: number): Color {
  return own === null ? colour : colour.clone().lerp(new Color(own), share);
}

function colours(...texts: string[]): Color[] {
  return texts.map((text) => new Color(text));
}
