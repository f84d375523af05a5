/*
 * Draws small made-up venues into water maps and probes them at points whose answer follows from
 * the geometry. Outlines go in as decimetre numbers with y to the north, while the maps are asked
 * in scene metres with z to the south, so a shape at y = 10 m is looked for at z = -10. The second
 * half covers bridges: reading them, the distance to a deck, and which of them close water to a
 * class.
 */
import { describe, expect, test } from 'vitest';
import { makeProjector } from '#base/geo';
import { type Bridge, decodeObstacles } from '#base/obstacles';
import { packBox } from '#base/outlines';
import { CLASSES } from './classes';
import type { Pair, WaterMap } from './types';
import { classWater, makeWaterMap, openWater, venueFocus } from './watermap';
import { bridgeDist, lowBridges } from './watermap/bridges';

const CENTER: Pair = [54.6, 24.9];
const projector = makeProjector(...CENTER);

/** A square outline about the middle, in decimetre steps; `half` in metres. */
function square(half: number, x = 0, y = 0): number[] {
  // The first pair is a corner, the next three are steps from corner to corner. The ring is left
  // open, as the grid joins its last point to its first.
  const side = 20 * half;
  return [10 * (x - half), 10 * (y - half), side, 0, 0, side, -side, 0];
}

/** A venue some 400 m across. */
function packWith(land?: number[][][]) {
  // Scene z grows southward, so the corner at (-200, -200) is the north-west one.
  const [north, west] = projector.toLatLon(-200, -200);
  const [south, east] = projector.toLatLon(200, 200);
  return { center: CENTER, bbox: [west, south, east, north] as const, land };
}

const bridge = (more: Partial<Bridge> = {}): Bridge => ({
  id: 'b',
  name: 'Old bridge',
  line: [
    [-50, 0],
    [50, 0],
  ],
  width: 10,
  piers: [],
  estimated: false,
  ...more,
});

function waterMap(land: number[][][], ...more: [obstacles?: Parameters<typeof makeWaterMap>[3]]): WaterMap {
  return makeWaterMap(packWith(land), projector, 4, ...more)!;
}

describe('the water map', () => {
  test('land, a lake in it and an island in that nest', () => {
    const map = waterMap([[square(150), square(90)], [square(30)]]);
    // From the middle outward: island to 30 m, lake to 90, land to 150, then open water.
    const row = [0, 25, 35, 85, 95, 145, 155].map((x) => map.isWater(x, 3));
    expect(row).toEqual([false, false, true, true, false, false, true]);
    // The island's edge is 28 m away, but clearance is counted between cell centres in steps of 4
    // m, which gives 32.
    expect(map.clearance(0, 58)).toBeCloseTo(32, 0);
    // A cell covers 16 m². The precision of -4 allows an error of 5000 m² for cells that the
    // shores cut.
    expect(map.waterCells * 16).toBeCloseTo(400 ** 2 - 300 ** 2 + 180 ** 2 - 60 ** 2, -4);
  });

  test('clearance counts from cell to cell, with the edge of the grid as a shore', () => {
    const map = waterMap([[square(30)]]);
    const [x0, z0] = map.box;
    // A corner cell's centre lies half a cell, 2 m, from the edge of the grid.
    expect(map.clearance(x0 + 1, z0 + 1)).toBe(2);
    // Measured with nx and nz, since the cell count is rounded up and the grid may reach past the
    // box.
    expect(map.clearance(x0 + 4 * map.nx! - 1, z0 + 4 * map.nz! - 1)).toBe(2);
    let shore = 0;
    while (map.isWater(shore, 0)) shore++;
    while (!map.isWater(shore, 0)) shore++;
    // The first water cell beyond the island is one whole cell from land.
    expect(map.clearance(shore, 0)).toBe(4);
    for (const [x, z] of [
      [x0 - 1, 0],
      [0, z0 - 1],
      [x0 + 4 * map.nx! + 1, 0],
      [Number.NaN, 0],
    ] as const) {
      // A point off the grid has clearance 0 and so is no water; NaN fails every index comparison
      // and ends there too.
      expect([map.isWater(x, z), map.clearance(x, z)]).toEqual([false, 0]);
    }
  });

  test('a narrow pier is land all along, and one on land opens no water', () => {
    const pier = (z: number): Pair[] => [
      [-100, z],
      [100, z],
      [100, z + 0.4],
      [-100, z + 0.4],
    ];
    // The pier is 0.4 m thick and often misses every cell centre, so filling alone would leave
    // gaps. Half-metre steps over one cell's height try it in different positions against the
    // centres.
    for (let z = 100; z < 104; z += 0.5) {
      const map = waterMap([[square(30)]], { solid: [pier(z), pier(0)], bridges: [] });
      for (let x = -99; x < 100; x += 3) expect(map.isWater(x, z)).toBe(false);
      expect(map.isWater(0, 10)).toBe(false);
    }
  });

  test('a pack without a shore makes no map', () => {
    // Here the land is undefined; an empty list would still give a map, all water.
    expect(makeWaterMap(packWith(), projector)).toBeNull();
  });

  test('outlines land in place about another origin', () => {
    const origin = makeProjector(54.9, 25.3);
    const map = makeWaterMap(packWith([[square(30, 100, 50)]]), origin)!;
    const [x, z] = origin.toXZ(...projector.toLatLon(100, -50));
    // The probes lie 3 m to either side of both shores, which leaves room for the rounding to 4 m
    // cells.
    expect([-33, -27, 27, 33].map((off) => map.isWater(x + off, z))).toEqual([true, false, false, true]);
    expect(map.box).toEqual(packBox(packWith(), origin));
  });

  test('open water ends at its edge', () => {
    const { isWater, clearance } = openWater(1000);
    // Clearance is 1000 less the larger coordinate, 1000 - 900 = 100, and stops at 0, whereas
    // isWater holds everywhere.
    expect([isWater(5000, 0), clearance(300, -900), clearance(0, 2000)]).toEqual([true, 100, 0]);
  });
});

describe('bridges', () => {
  test('are read from the landmarks file and their piers drawn', () => {
    const file = {
      center: CENTER,
      landmarks: [
        { id: 'plain' },
        {
          id: 'old',
          solid: [square(5, 100, 100)],
          bridges: [
            {
              name: 'Old bridge',
              style: 'beam',
              clearance_m: 4,
              width_m: 12,
              line: [
                [-500, 0],
                [500, 200],
              ] as [Pair, Pair],
              piers: [square(2, 0, 10)],
            },
          ],
        },
      ],
    };
    const obstacles = decodeObstacles(file, projector);
    expect(obstacles.bridges).toMatchObject([
      { id: 'old', name: 'Old bridge', clearance: 4, width: 12, estimated: false },
    ]);
    // Both points of a bridge's line are absolute, unlike the steps of an outline; y = 200 dm
    // north becomes z = -20 m.
    expect(obstacles.bridges[0]!.line[1]).toEqual([50, -20]);
    const map = waterMap([], obstacles);
    // The pier stands at z = -10. Its mirror image at z = 10 must stay water, which would show a
    // wrong sign of y.
    expect([map.isWater(100, -100), map.isWater(0, -10), map.isWater(0, 10)]).toEqual([false, false, true]);
    for (const nothing of [null, { center: CENTER }]) {
      expect(decodeObstacles(nothing, projector)).toEqual({ solid: [], bridges: [] });
    }
  });

  // The deck is 10 m wide, so 5 m come off the distance to its centre line. Past the end at x = 50
  // the distance is to the end point: (80, 40) is 50 m from it, less 5 is 45. Width 0 counts as 8
  // m, so 10 - 4 = 6.
  test.each([
    ['under the deck', bridge(), 20, 4.9, 0],
    ['beside it', bridge(), 20, 15, 10],
    ['beyond its end', bridge(), 53, 4, 0],
    ['far beyond its end', bridge(), 80, 40, 45],
    ['of unknown width', bridge({ width: 0 }), 0, 10, 6],
    [
      'without length',
      bridge({
        line: [
          [1, 1],
          [1, 1],
        ],
      }),
      4,
      5,
      0,
    ],
  ])('distance %s', (_, deck, x, z, metres) => {
    expect(bridgeDist(deck, x, z)).toBeCloseTo(metres, 9);
  });

  test('only a mast that does not fit is kept away', () => {
    const { optimist, platu } = CLASSES;
    // A mast exactly as high as the clearance fits, and so does any mast where no clearance is
    // given.
    const bridges = [bridge({ clearance: platu.mastH }), bridge(), bridge({ clearance: 6, id: 'low' })];
    expect(lowBridges(bridges, platu).map(({ id }) => id)).toEqual(['low']);
    const map = waterMap([[square(5, 0, -100)]], { solid: [], bridges });
    // With no bridge too low, the map's own function comes back unwrapped.
    expect(classWater(map, optimist)).toBe(map.isWater);
    const water = classWater(map, platu);
    // Half the deck and the 1 m gap make 6 m: 5.9 is too close, 6 itself is allowed. The last
    // point is on the land square.
    expect([water(0, 5.9), water(0, 6), water(0, 100)]).toEqual([false, true, false]);
  });

  test('give a venue with a focus its course there', () => {
    const entry = { focus: projector.toLatLon(120, 80) };
    const [x, z] = venueFocus(entry, projector, { ...openWater(), bridges: [bridge()] });
    expect([x, z]).toEqual([expect.closeTo(120, 3), expect.closeTo(80, 3)]);
    // Without bridges the focus is ignored and the course stays about the origin.
    expect(venueFocus(entry, projector, openWater())).toEqual([0, 0]);
  });
});
