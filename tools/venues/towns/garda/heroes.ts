/*
 * Builds the landmarks of the Garda venue, one function for each, and gathers them into a single
 * list. A landmark has an origin `at` in world metres, a model whose points are measured from that
 * origin, and usually plain blocks whose rings are in world metres. The model and its block
 * therefore use the same bearing, once through `heroFrame` and once through `frame`, and must be
 * turned together. The ground height function goes just to the sights that stand on slopes. Vine
 * rows and their greens come from a fixed seed, so each run gives the same result.
 */
import { mulberry32 } from '#base/rng';
import { heroFrame, Model } from '../../model';
import type { Hero } from '../../pack';
import { frame, type Point, path, paths, type Ring, rectangle } from '../../plane';
import { mole, moleOutline } from '../../seamarks';
import { churchSight, cypressSight, marinaSight } from '../../sights';
import type { Building } from '../../town';

const STONE = '#b8ad99';
const TILE = '#a9674a';
const DARK = '#3b332c';

/**
 * Takes world metres, not a landmark's own coordinates, so callers must ask before they subtract
 * `at`.
 */
type Height = (x: number, y: number) => number;

/** On the plain behind the lake and on the slope over the eastern village. */
export const VINEYARDS = paths(`
  1330 1560, 1640 1700, 1620 1900, 1340 1820;
  -560 3480, 60 3460, 90 3760, -560 3800;
  1620 2080, 1880 2200, 1860 2700, 1600 2620`);

/** Lines and clumps of cypresses, each with how many stand there. */
const CYPRESSES: [line: Ring, count: number][] = [
  [path('1620 1190, 1760 1270, 1880 1320'), 14],
  [path('1700 560, 1790 420, 1760 200'), 16],
  [path('1590 300, 1600 -100'), 12],
  [path('620 1690, 560 1900, 640 2050'), 18],
  [path('-1230 2480, -1330 2560, -1400 2700'), 12],
  [path('-520 2440, -260 2290, -60 2150'), 22],
  [path('1290 1380, 1420 1500'), 9],
  [path('1720 1040, 1850 1130'), 9],
];

export function gardaHeroes(height: Height): Hero[] {
  return [
    harbourTower(),
    waterCastle(),
    customsHouse(),
    bastion(height),
    churchSight({ id: 'hill-church', name: "Sant'Andrea" }, [1765, 1130], 300, {
      nave: { w: 12, d: 24, h: 9, rise: 3 },
      tower: { w: 5, v: 15, h: 24, spire: 5, bells: { h: 3 } },
      wall: '#efe3c6',
      tile: TILE,
      spire: TILE,
    }),
    marinaSight({ id: 'yacht-harbour', name: 'Porto San Nicolò' }, [370, 1690], 215, {
      pontoons: 3,
      length: 60,
    }),
    cypressSight({ id: 'cypresses', name: 'Cypresses' }, [1000, 1600], CYPRESSES, height),
    vineyards(height),
  ];
}

/** A slim stone tower on the western town's harbour square. */
function harbourTower(): Hero {
  const at: Point = [-985, 2590];
  const model = new Model();
  const shaft = heroFrame(12).ring(rectangle(8, 8));
  model.walls(shaft, -1, 29, STONE, { colour: DARK, w: 0.9, h: 1.6, every: 6, sills: [8, 16] });
  const bells = heroFrame(12).ring(rectangle(6.4, 6.4));
  // The slab hides the joint: it starts at 28.4, below the shaft's top at 29, and ends at 29.2,
  // where the narrower belfry begins.
  model.block(heroFrame(12).ring(rectangle(9, 9)), 28.4, 29.2, '#cfc5b0');
  model.walls(bells, 29.2, 34, '#d8cdb6', {
    colour: DARK,
    w: 1.5,
    h: 2.8,
    every: 2.6,
    sills: [1],
    pointed: true,
  });
  model.spire(bells, 34, 5, TILE, 0.7);
  const ring = frame(at, 12).ring(rectangle(8, 8));
  const block: Building = {
    kind: 'ordinary',
    h: 34,
    roof: 'pyramidal',
    rh: 5,
    wall: STONE,
    top: TILE,
    rings: [ring],
  };
  return { id: 'harbour-tower', name: 'Torre Apponale', at, model, blocks: [block], lod: 6000 };
}

/** A square castle with its moat, on the town's waterfront. */
function waterCastle(): Hero {
  const at: Point = [-847, 2525];
  const model = new Model();
  const local = heroFrame(0);
  const hall = { foot: -1, top: 13, rise: 3, roof: 'hipped', wall: '#cbbd9f', tile: TILE } as const;
  const openings = { colour: DARK, w: 1.2, h: 1.8, every: 5, sills: [5.5, 9.5] };
  model.house(local, [-27, -33, -13, 33], { ...hall, openings });
  model.house(local, [13, -33, 27, 33], { ...hall, openings });
  // `v` is the low edge of each range, so the centre lies 4 further: -33 gives -33 to -25, and 25
  // gives 25 to 33. The width of 26 fills the gap between the two halls, from -13 to 13.
  for (const v of [-33, 25])
    model.block(local.ring(rectangle(26, 8, 0, v + 4)), -1, 12, '#cbbd9f', TILE, openings);
  const corners: Point[] = [
    [-25, -31],
    [25, -31],
    [25, 31],
    [-25, 31],
  ];
  corners.forEach(([u, v], k) => {
    const tower = local.ring(rectangle(11, 11, u, v));
    // The corner at [25, 31] carries the tall tower of 27, the others stop at 17. The sill follows
    // the top, so the windows sit high in both: 22 and 12.
    const top = k === 2 ? 27 : 17;
    model.walls(tower, -1, top, STONE, { ...openings, sills: [top - 5] });
    model.spire(tower, top, 3, TILE, 0.6);
  });
  // The plain block spans the outer edges of the halls, 54 by 66, with the court filled in and the
  // corner towers left out.
  const block: Building = {
    kind: 'castle',
    h: 13,
    roof: 'hipped',
    rh: 3,
    wall: '#cbbd9f',
    top: TILE,
    rings: [frame(at, 0).ring(rectangle(54, 66))],
  };
  return { id: 'water-castle', name: 'Rocca', at, model, blocks: [block], lod: 6000 };
}

/** The old customs house on the eastern village's harbour, and the little mole before it. */
function customsHouse(): Hero {
  const at: Point = [1486, 1090];
  const model = new Model();
  const local = heroFrame(40);
  const shutters = { colour: '#5d7a5b', w: 1.1, h: 1.7, every: 3, sills: [4.6, 7.6] };
  const house = { foot: -1, top: 9.6, rise: 2.4, roof: 'hipped', wall: '#e7a95c', tile: TILE } as const;
  model.house(local, [-6, -9, 6, 9], { ...house, openings: shutters });
  // The line is in world metres. The mole in the model needs it relative to `at`, so the first
  // point becomes [-46, -105], while the outline in `solid` keeps the world metres.
  const line = path('1440 985, 1425 930, 1455 880, 1500 862');
  mole(
    model,
    line.map(([x, y]): Point => [x - at[0], y - at[1]]),
    2.5,
    1.5,
  );
  const block: Building = {
    kind: 'ordinary',
    h: 9.6,
    roof: 'hipped',
    rh: 2.4,
    wall: '#e7a95c',
    top: TILE,
    rings: [frame(at, 40).ring(rectangle(12, 18))],
  };
  const solid = [moleOutline(line, 5)];
  return { id: 'customs-house', name: 'Casa del Dazio', at, model, blocks: [block], lod: 5000, solid };
}

/** A white round tower on the mountainside over the western town. */
function bastion(height: Height): Hero {
  const at: Point = [-1490, 2640];
  // The ground height is added to each height below, so the model already stands at its true
  // level.
  const foot = height(...at);
  const model = new Model();
  // The profile runs from the bottom up the outside and then inwards to the axis. It begins 12
  // below the ground so that no gap opens on the downhill side, and drops from 13 to 11 inside the
  // parapet to make a sunken platform.
  model.turned([0, 0], 18, [
    [9.5, foot - 12, '#e4ddcb'],
    [8.5, foot + 13],
    [7.3, foot + 13],
    [7.3, foot + 11, '#8f887a'],
    [0, foot + 11],
  ]);
  return { id: 'bastion', name: 'Bastione', at, model, blocks: [], lod: 7000 };
}

/** Rows of vines that follow the ground. */
function vineyards(height: Height): Hero {
  const at: Point = [600, 2600];
  const model = new Model();
  const rng = mulberry32(12);
  // The corner order matters: rows start on the side from `a` to `d` and end on the side from `b`
  // to `c`.
  for (const [a, b, c, d] of VINEYARDS as [Point, Point, Point, Point][]) {
    // Rows are about 10 apart along the first side. The first field is 260 long there, which gives
    // 26 steps and 25 rows, because the loop leaves out both edges.
    const rows = Math.round(Math.hypot(d[0] - a[0], d[1] - a[1]) / 10);
    for (let row = 1; row < rows; row++) {
      const share = row / rows;
      const end = (from: Point, to: Point): Point => [
        from[0] + (to[0] - from[0]) * share,
        from[1] + (to[1] - from[1]) * share,
      ];
      const [from, to] = [end(a, d), end(b, c)];
      // Pieces are about 130 long, and at least two, so that a row can bend with the ground. The
      // middle row of the first field is 315 long and gets 2.
      const parts = Math.max(2, Math.round(Math.hypot(to[0] - from[0], to[1] - from[1]) / 130));
      const spot = (k: number): [number, number, number] => {
        const x = from[0] + ((to[0] - from[0]) * k) / parts;
        const y = from[1] + ((to[1] - from[1]) * k) / parts;
        return [x - at[0], y - at[1], height(x, y)];
      };
      const green = ['#5f7f3a', '#6b8a41', '#557535'][Math.floor(rng() * 3)]!;
      // Neighbouring pieces share the point `k + 1`, so a row has no gaps.
      for (let k = 0; k < parts; k++) model.tent(spot(k), spot(k + 1), 1.7, 1.5, green);
    }
  }
  return { id: 'vineyards', name: 'Vineyards', at, model, blocks: [], lod: 3000 };
}
