/*
 * Builds small towns from hand-made records and measures the resulting mesh: its heights, the area
 * its upward faces cover, its colours and its counts. Houses are placed in metres from the
 * projector's centre, and the expected numbers follow from their sizes.
 */
import { describe, expect, it } from 'vitest';
import { makeProjector } from '#base/geo';
import { buildBuildings } from './buildings';
import type { BuildingRecord, VenuePack } from './files/format';

const CENTER: [number, number] = [55, 24];
const proj = makeProjector(...CENTER);
const KINDS = ['ordinary', 'castle'];
const ROOFS = ['flat', 'gabled', 'hipped', 'pyramidal'];
const LAND_Y = 0.35;

const town = (...b: BuildingRecord[]): VenuePack => ({
  id: 'town',
  name: 'Town',
  water: 'Town',
  place: 'Town',
  v: 4,
  center: CENTER,
  bbox: [23.9, 54.9, 24.1, 55.1],
  kinds: KINDS,
  roofs: ROOFS,
  colours: [],
  groups: [],
  b,
});

/** A house `width` × `depth` m with its south-west corner `east` m from the middle and walls up to `h` m. */
function house(
  east: number,
  { width = 10, depth = 6, h = 3, mh = 0, roof = 'flat', kind = 'ordinary', courtyard = false } = {},
): BuildingRecord {
  // The first pair is the starting corner and the rest are steps, in tenths of a metre. North is
  // positive here but negative z in the scene, so a house of depth 6 spans z from -6 to 0.
  const rings = [[east * 10, 0, width * 10, 0, 0, depth * 10, -width * 10, 0]];
  // A 2 × 2 m hole, two metres in from the corner and wound against the outer ring.
  if (courtyard) rings.push([east * 10 + 20, 20, 0, 20, 20, 0, 0, -20]);
  return [KINDS.indexOf(kind), h * 10, mh * 10, ROOFS.indexOf(roof), 0, -1, -1, -1, rings];
}

/**
 * Both heights are given relative to the land, so expectations need not include LAND_Y.
 */
function heights(pack: VenuePack, ground: (() => number) | null = null): [low: number, high: number] {
  const { mesh } = buildBuildings(pack, proj, null, LAND_Y, ground);
  mesh.geometry.computeBoundingBox();
  const { min, max } = mesh.geometry.boundingBox!;
  return [min.y - LAND_Y, max.y - LAND_Y];
}

/** Seen from above: the area of all faces that look up. */
function coveredArea(pack: VenuePack): number {
  const { position, normal } = buildBuildings(pack, proj, null, LAND_Y).mesh.geometry.attributes;
  let area = 0;
  // The geometry has no index: every three vertices in a row form one triangle.
  for (let i = 0; i < position!.count; i += 3) {
    if (normal!.getY(i) < 0.01) continue;
    const x = (k: number) => position!.getX(i + k) - position!.getX(i);
    const z = (k: number) => position!.getZ(i + k) - position!.getZ(i);
    // Leaving out y projects the triangle onto the ground, so a steep roof counts for no more than
    // the plan beneath it.
    area += Math.abs(x(1) * z(2) - x(2) * z(1)) / 2;
  }
  return area;
}

describe('a building', () => {
  it.each([
    ['flat', 3],
    ['gabled', 3 + 2.28],
    ['hipped', 3 + 2.28],
    ['pyramidal', 3 + 3],
  ])('with a %s roof is %s m high and covered all over', (roof, high) => {
    const pack = town(house(0, { roof }));
    expect(heights(pack)[1]).toBeCloseTo(high, 4);
    expect(coveredArea(pack)).toBeCloseTo(60, 3);
  });

  it('has one paint on all slopes of its roof, even where an end is pointed', () => {
    const pointed = house(0, { roof: 'gabled' });
    // The west end comes to a point at (0, 3), followed by corners at 2 and 10 m east.
    pointed[8] = [[0, 30, 20, -30, 80, 0, 0, 60, -80, 0]];
    const { normal, color } = buildBuildings(town(pointed), proj, null, LAND_Y).mesh.geometry.attributes;
    const slopes = Array.from({ length: normal!.count }, (_, i) => i).filter((i) => normal!.getY(i) > 0.01);
    expect(new Set(slopes.map((i) => color!.getX(i))).size).toBe(1);
  });

  it('keeps its courtyard open, whatever its roof', () => {
    expect(coveredArea(town(house(0, { roof: 'gabled', courtyard: true })))).toBeCloseTo(56, 3);
  });

  it('stands on its ground: raised parts at their height, walls on a slope below the lowest corner', () => {
    // A wall from 4 to 4.1 m would be too thin, so its top is raised to 4 + 0.3.
    const [low, high] = heights(town(house(0, { mh: 4, h: 4.1 })));
    expect([low, high]).toEqual([expect.closeTo(4, 4), expect.closeTo(4.3, 4)]);
    // Ground is 3 m at the west corners, 5 in the middle and 7 at the east ones. The foot is then
    // 3 - 0.6 = 2.4 and the top 5 + 6 = 11.
    const slope = (x: number) => (x > 0.1 ? (x > 9.9 ? 7 : 5) : 3);
    const [foot, top] = heights(town(house(0, { h: 6 })), slope as () => number);
    expect([foot, top]).toEqual([expect.closeTo(2.4, 4), expect.closeTo(11, 4)]);
  });
});

describe('a town', () => {
  it('drops what stands in the water and lays land under what reaches into it, once', () => {
    const isWater = (x: number) => x > 108;
    // The second house has its middle at 105, on land, but its east corners at 110, in the water.
    // The third stands wholly in it.
    const pack = town(house(0), house(100), house(200));
    const { stats, mesh } = buildBuildings(pack, proj, isWater, LAND_Y);
    expect(stats).toMatchObject({ buildings: 2, dropped: 1, plinths: 1 });
    mesh.geometry.computeBoundingBox();
    // The walls end at 110, so only the plinth, whose corners are pushed out 4 m, can reach past
    // 112.
    expect(mesh.geometry.boundingBox!.max.x).toBeGreaterThan(112);
  });

  it('within a budget draws the nearest, the last one whole, and still keeps trees off the others', () => {
    // Each flat house takes 8 wall and 2 roof triangles. After the first the count is 10, still
    // below 11, so the second is drawn whole and makes 20.
    const pack = town(house(500, { kind: 'castle' }), house(0), house(50));
    const { stats, footprints, blocked, castleNear } = buildBuildings(pack, proj, null, LAND_Y, null, 11);
    expect(stats).toMatchObject({ buildings: 2, beyondBudget: 1, triangles: 20 });
    expect(footprints.map(({ anchor }) => Math.round(anchor[0]))).toEqual([5, 55]);
    // The castle spans 500 to 510 east. It is not drawn, yet it still blocks: 513 is within the
    // default 4 m, 515 only within 6.
    expect([blocked(513, -3), blocked(515, -3), blocked(515, -3, 6)]).toEqual([true, false, true]);
    expect(castleNear(505, -3, 50)).toBe(false);
  });
});
