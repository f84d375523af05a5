/*
 * Builds Riga's landmarks, describing each one twice from a single anchor point. The detailed
 * version fills a Model whose coordinates are metres from that anchor, mostly turned through
 * heroFrame; the simple version is a handful of Building blocks whose outlines lie in the town's
 * own plane, mostly made by blocksOf. The two sets of numbers are written out separately, so a
 * width, height or position changed in one has to be changed in the other by hand. The builders
 * share no state beyond constants and helpers, and a fresh Model is filled on every call.
 */
import { heroFrame, Model, type Openings } from '../../model';
import type { Hero } from '../../pack';
import { box, circle, type Frame, frame, type Point, rectangle } from '../../plane';
import type { Building } from '../../town';
import { bridgeHeroes } from './bridges';

const BRICK = '#9c5640';
const COPPER = '#7fa893';
const SLATE = '#4f5558';
const GOLD = '#d8b048';
const DARK = '#2f2a28';
const GLASS = '#3c4c58';
/**
 * Base set of pointed church windows. The churches spread it and override sizes, spacing or sills
 * for a given wall, so a change to the colour or to pointed reaches all of them, while a change to
 * h or sills reaches just the walls that don't override it.
 */
const TALL: Openings = { colour: DARK, w: 1.8, h: 8, every: 6.4, sills: [5], pointed: true };

export function rigaHeroes(): Hero[] {
  return [
    saintPeter(),
    cathedral(),
    saintJames(),
    castle(),
    library(),
    market(),
    academy(),
    televisionTower(),
    riverTowers(),
    ...bridgeHeroes(),
  ];
}

/**
 * One simple solid, with its ring in the hero's turned frame. The height h stops at the eaves and
 * rh is added on top, so the castle's round towers, 27 and 10, peak at 37 like the cones in the
 * detailed model. Flat roofs leave rh out.
 */
interface Part {
  ring: Point[];
  h: number;
  roof: Building['roof'];
  rh?: number;
}

/**
 * Turns parts drawn in a hero's own frame into town buildings. Unlike heroFrame, the frame here
 * includes the anchor, so the rings come out in town coordinates. All parts share one wall colour,
 * one top colour and the same anchor.
 */
function blocksOf(
  kind: Building['kind'],
  at: Point,
  bearing: number,
  wall: string,
  top: string,
  parts: Part[],
): Building[] {
  const world = frame(at, bearing);
  // Taking ring out of the spread leaves h, roof and rh to be copied as they are, while the local
  // ring is replaced by the turned one under rings.
  return parts.map(({ ring, ...shape }) => ({
    kind,
    ...shape,
    wall,
    top,
    anchor: at,
    rings: [world.ring(ring)],
  }));
}

/** The tallest spire: a brick basilica whose tower carries three domed stages with open galleries. */
function saintPeter(): Hero {
  const at: Point = [564, -278];
  const bearing = 62;
  const model = new Model();
  const local = heroFrame(bearing);
  // The const assertion keeps roof as the literal 'gabled'; without it the type would widen to
  // string and no longer fit a roof kind when the object is spread below.
  const nave = { foot: -1, top: 29, rise: 13, roof: 'gabled', wall: BRICK, tile: '#8b4a38' } as const;
  // The nave's sill at 19 matches the ridge height of the aisles beside it, 14 plus 5, so the
  // upper windows show above the aisle roofs.
  model.house(local, [-6.5, -26, 6.5, 34], { ...nave, openings: { ...TALL, h: 6, sills: [19] } });
  // The aisles mirror each other, but both ranges are written from the lower u to the higher.
  // Multiplying one range by the side would swap its ends on the negative side.
  for (const side of [-1, 1]) {
    const [from, to] = side < 0 ? [-15, -6.5] : [6.5, 15];
    model.house(local, [from, -26, to, 28], { ...nave, top: 14, rise: 5, openings: TALL });
  }
  const tower = local.ring(rectangle(13, 13, 0, -31));
  model.walls(tower, -1, 58, BRICK, { ...TALL, w: 1.6, h: 6, every: 5, sills: [16, 27, 38, 48] });
  // The lid is needed because the turned stages above are eight-sided: the square's corners lie
  // about 9.2 m from the axis, well outside the first ring of 7.2 m, and would otherwise be open
  // to the sky.
  model.lid(tower, 58, SLATE);
  model.turned(
    local.point(0, -31),
    8,
    [
      [7.2, 58, SLATE],
      [6.4, 62],
      [4.4, 66, COPPER],
      [3.9, 67],
      [3.9, 75, SLATE],
      [5.4, 76],
      [4.7, 80],
      [2.9, 83.5, COPPER],
      [2.6, 84],
      [2.6, 91, SLATE],
      [3.8, 92],
      [3, 95.5],
      [1.5, 98, COPPER],
      [1.4, 103, SLATE],
      [1.9, 104],
      [0.5, 112],
      [0.2, 121, GOLD],
      [0.9, 121.6],
      [0, 123.5],
    ],
    0.5,
  );
  // The nave and both aisles become one gabled block 30 m wide, and the three stages one pyramid:
  // 58 plus 62 gives 120, close to the modelled tip at 123.5.
  const blocks = blocksOf('church', at, bearing, BRICK, SLATE, [
    { ring: rectangle(30, 60, 0, 4), h: 18, roof: 'gabled', rh: 22 },
    { ring: rectangle(13, 13, 0, -31), h: 58, roof: 'pyramidal', rh: 62 },
  ]);
  return { id: 'st-peters', name: 'St Peter’s Church', at, model, blocks, lod: 8000 };
}

/** The cathedral: a broad brick tower with gables and a heavy dark helm. */
function cathedral(): Hero {
  const at: Point = [285, -89];
  const bearing = 68;
  const model = new Model();
  const local = heroFrame(bearing);
  const nave = {
    foot: -1,
    top: 18,
    rise: 14,
    roof: 'gabled',
    wall: BRICK,
    tile: '#7c4232',
    openings: TALL,
  } as const;
  model.house(local, [-13, -18, 13, 36], nave);
  // A quarter turn lays this 40 m house across the 26 m wide nave, so 7 m stands out on either
  // side.
  model.house(heroFrame(bearing + 90), [-26, -20, -12, 20], { ...nave, rise: 8 });
  model.house(local, [-8, 36, 8, 44], { ...nave, top: 15, rise: 7, roof: 'hipped' });
  model.house(local, [14, -4, 42, 34], {
    ...nave,
    top: 9,
    rise: 5,
    openings: { ...TALL, h: 4, sills: [2.5] },
  });
  const tower = local.ring(rectangle(17, 17, 0, -27));
  model.walls(tower, -1, 46, BRICK, { ...TALL, w: 2, h: 6.5, every: 5, sills: [14, 25, 36] });
  model.spire(tower, 46, 10, SLATE, 0.2);
  model.turned(
    local.point(0, -27),
    8,
    [
      [7.6, 48, SLATE],
      [7.9, 54],
      [6.2, 60],
      [4.3, 63, COPPER],
      [4.1, 69, SLATE],
      [5.2, 70],
      [4.4, 74],
      [2.2, 78],
      [1, 84],
      [0.2, 89, GOLD],
      [0.8, 89.6],
      [0, 91],
    ],
    0.5,
  );
  // The first block runs from -18 to 44 along the nave, taking in the hipped end that is modelled
  // as a house of its own. The cross arm and the low range beside the nave have no block.
  const blocks = blocksOf('church', at, bearing, BRICK, SLATE, [
    { ring: rectangle(26, 62, 0, 13), h: 18, roof: 'gabled', rh: 14 },
    { ring: rectangle(17, 17, 0, -27), h: 46, roof: 'pyramidal', rh: 42 },
  ]);
  return { id: 'cathedral', name: 'Cathedral', at, model, blocks, lod: 8000 };
}

/** The slimmest of the three: a plain brick tower under a needle of green copper. */
function saintJames(): Hero {
  const at: Point = [273, 104];
  const bearing = 72;
  const model = new Model();
  const local = heroFrame(bearing);
  const nave = {
    foot: -1,
    top: 15,
    rise: 10,
    roof: 'gabled',
    wall: BRICK,
    tile: '#8b4a38',
    openings: TALL,
  } as const;
  model.house(local, [-10, -12, 10, 28], nave);
  const tower = local.ring(rectangle(10.5, 10.5, 0, -18));
  model.walls(tower, -1, 42, BRICK, { ...TALL, w: 1.4, h: 5, every: 4, sills: [16, 25, 34] });
  model.spire(tower, 42, 7, COPPER, 0.4);
  model.turned(
    local.point(0, -18),
    8,
    [
      [4.6, 43.5, COPPER],
      [0.3, 78],
      [0.2, 79, GOLD],
      [0.7, 79.5],
      [0, 80.5],
    ],
    0.5,
  );
  const blocks = blocksOf('church', at, bearing, BRICK, COPPER, [
    { ring: rectangle(20, 40, 0, 8), h: 15, roof: 'gabled', rh: 10 },
    { ring: rectangle(10.5, 10.5, 0, -18), h: 42, roof: 'pyramidal', rh: 38 },
  ]);
  return { id: 'st-james', name: 'St James’s Cathedral', at, model, blocks, lod: 7000 };
}

/** The riverside castle: four wings round a yard, with a stout round tower at two corners. */
function castle(): Hero {
  const at: Point = [132, 128];
  const bearing = 335;
  const cream = '#e6d8b0';
  const tile = '#9a4f38';
  const model = new Model();
  const local = heroFrame(bearing);
  const rows: Openings = { colour: GLASS, w: 1.3, h: 2.2, every: 3.8, sills: [3, 7.5, 12] };
  const wing = { foot: -1, top: 17, rise: 6, roof: 'hipped', wall: cream, tile, openings: rows } as const;
  model.house(local, [-30, -28, -17, 28], wing);
  model.house(local, [17, -28, 30, 28], wing);
  // The cross wings reuse the same wing settings in a frame turned by 90 degrees. They reach 24 m
  // each way, 7 m into the side wings that begin at 17, so the roofs run into each other without a
  // gap.
  const across = heroFrame(bearing + 90);
  model.house(across, [-28, -24, -15, 24], wing);
  model.house(across, [15, -24, 28, 24], wing);
  const towers: Point[] = [
    [-30, 28],
    [30, -28],
  ];
  for (const [u, v] of towers) {
    model.turned(local.point(u, v), 20, [
      [8.2, -1, cream],
      [8.2, 25, '#cfc096'],
      [8.8, 25.4],
      [8.8, 27, tile],
      [9.4, 27],
      [0, 37],
    ]);
  }
  // The pole starts at 36, a metre below the cone's tip at 37, so its foot is buried in the roof.
  model.bar([...local.point(-30, 28), 36], [...local.point(-30, 28), 46], 0.3, '#f1efe8');
  // Here the cross wings stop at 17, flush with the side wings, instead of overlapping them as in
  // the model.
  const blocks = blocksOf('castle', at, bearing, cream, tile, [
    { ring: box(-30, -28, -17, 28), h: 17, roof: 'hipped', rh: 6 },
    { ring: box(17, -28, 30, 28), h: 17, roof: 'hipped', rh: 6 },
    { ring: box(-17, -28, 17, -15), h: 17, roof: 'hipped', rh: 6 },
    { ring: box(-17, 15, 17, 28), h: 17, roof: 'hipped', rh: 6 },
    ...towers.map(([u, v]) => ({ ring: circle(8.5, 12, u, v), h: 27, roof: 'cone' as const, rh: 10 })),
  ]);
  return { id: 'riga-castle', name: 'Riga Castle', at, model, blocks, lod: 6000 };
}

/** The library on the left bank: a glass hill that climbs in steps to one side. */
function library(): Hero {
  const at: Point = [-262, -1005];
  const bearing = 318;
  const model = new Model();
  const local = heroFrame(bearing);
  const [pale, glass] = ['#c9d2d6', '#8fa5b0'];
  // Pairs of distance along the building and roof height, in rising order of distance. Both ends
  // come down to 0, which is why no end walls are drawn.
  const ridge: [number, number][] = [
    [-88, 0],
    [-74, 20],
    [-30, 31],
    [6, 62],
    [16, 68],
    [26, 50],
    [84, 13],
    [88, 0],
  ];
  // The arguments are swapped on purpose: u runs along the building, which is the second axis of
  // the frame. The blocks below follow the same layout, with 20 across and 86 along.
  const spot = (u: number, v: number, h: number): [number, number, number] => [...local.point(v, u), h];
  for (let k = 0; k + 1 < ridge.length; k++) {
    const [[u0, h0], [u1, h1]] = [ridge[k]!, ridge[k + 1]!];
    model.facet(pale, spot(u0, 20, h0), spot(u0, -20, h0), spot(u1, -20, h1), spot(u1, 20, h1));
    // The two side walls list their corners in opposite directions, so that both turn the same way
    // when seen from outside. Keep that order when editing either one.
    model.facet(glass, spot(u0, 20, -1), spot(u0, 20, h0), spot(u1, 20, h1), spot(u1, 20, -1));
    model.facet(glass, spot(u1, -20, -1), spot(u1, -20, h1), spot(u0, -20, h0), spot(u0, -20, -1));
  }
  const blocks = blocksOf('ordinary', at, bearing, glass, pale, [
    { ring: box(-20, -86, 20, 86), h: 16, roof: 'flat' },
    { ring: box(-18, -26, 18, 34), h: 26, roof: 'pyramidal', rh: 40 },
  ]);
  return { id: 'library', name: 'National Library', at, model, blocks, lod: 8000 };
}

/** Five old airship halls in a row, the market's pavilions. */
function market(): Hero {
  const at: Point = [930, -690];
  const bearing = 48;
  const model = new Model();
  const local = heroFrame(bearing);
  const parts: Part[] = [];
  for (let k = 0; k < 5; k++) {
    // The first hall is larger and placed by hand. The others follow at 42 m steps, with centres
    // at -44, -2, 40 and 82; being 34 m wide, they leave 8 m between them.
    const [u, wide, deep] = k === 0 ? [-92, 36, 96] : [-92 + 6 + k * 42, 34, 66];
    vault(model, local, u, wide, deep);
    parts.push({ ring: rectangle(wide, deep, u, 0), h: 11, roof: 'gabled', rh: 9 });
  }
  const blocks = blocksOf('ordinary', at, bearing, '#d9c79c', '#8b9094', parts);
  return { id: 'market-halls', name: 'Central Market', at, model, blocks, lod: 5000 };
}

/**
 * Adds one hall to the model: straight walls up to 9, a barrel roof in eight strips and two end
 * walls that fill the arch. The crown is at 9 plus 11, or 20, which equals the 11 plus 9 of the
 * simple block in market.
 */
function vault(model: Model, local: Frame, u: number, wide: number, deep: number): void {
  const wall = '#d9c79c';
  const half = deep / 2;
  const ring = local.ring(rectangle(wide, deep, u, 0));
  model.walls(ring, -1, 9, wall, { colour: GLASS, w: 2.6, h: 4.4, every: 5, sills: [3] });
  // Nine points make eight strips, from the right eave over the crown to the left one. For a hall
  // 34 m wide they start at u + 17 and height 9, reach u and 20 at k = 4, and end at u - 17 and 9.
  const arc = Array.from({ length: 9 }, (_, k): Point => {
    const angle = (Math.PI * k) / 8;
    return [u + (Math.cos(angle) * wide) / 2, 9 + Math.sin(angle) * 11];
  });
  const spot = ([x, h]: Point, v: number): [number, number, number] => [...local.point(x, v), h];
  for (let k = 0; k < 8; k++) {
    const [a, b] = [arc[k]!, arc[k + 1]!];
    model.facet('#8b9094', spot(a, -half), spot(a, half), spot(b, half), spot(b, -half));
  }
  // Both ends use the same arc, and the polygon closes along the wall top at height 9. The far end
  // is reversed so that it faces the other way.
  model.facet(wall, ...arc.map((p) => spot(p, -half)));
  model.facet(wall, ...arc.map((p) => spot(p, half)).reverse());
}

/** The stepped tower of the fifties behind the market. */
function academy(): Hero {
  const at: Point = [1322, -778];
  const bearing = 50;
  const stone = '#cdb994';
  const model = new Model();
  const local = heroFrame(bearing);
  // One row of windows for every full 4 m of the height passed in. The caller takes 3 off the
  // stage's height, so the lowest stage passes 26 and gets six sills, from 3 to 23.
  const rows = (top: number): Openings => ({
    colour: '#5a5247',
    w: 1.3,
    h: 2,
    every: 3.2,
    sills: Array.from({ length: Math.floor(top / 4) }, (_, k) => 3 + k * 4),
  });
  const stages: [number, number, number][] = [
    [64, 20, 28],
    [34, 24, 48],
    [22, 22, 72],
    [15, 15, 84],
  ];
  // Each stage stands on the top of the one before, so the stages have to stay in rising order of
  // height.
  let foot = -1;
  for (const [w, d, top] of stages) {
    model.block(local.ring(rectangle(w, d)), foot, top, stone, '#b3a17d', rows(top - foot - 3));
    foot = top;
  }
  model.turned(
    [0, 0],
    8,
    [
      [6, 84, stone],
      [5, 92, '#a58f66'],
      [0.6, 103, GOLD],
      [0, 108],
    ],
    0.5,
  );
  const blocks = blocksOf('ordinary', at, bearing, stone, '#b3a17d', [
    { ring: rectangle(64, 20), h: 28, roof: 'flat' },
    { ring: rectangle(23, 23), h: 78, roof: 'pyramidal', rh: 28 },
  ]);
  return { id: 'academy', name: 'Academy of Sciences', at, model, blocks, lod: 7000 };
}

/** The broadcast tower on its river island, on three leaning legs. */
function televisionTower(): Hero {
  const at: Point = [1700, -2690];
  const model = new Model();
  for (let k = 0; k < 3; k++) {
    // The legs stand a third of a turn apart. Their feet are 36 m from the axis and their tops 2.5
    // m at height 90, which lies inside the shaft, since that starts at 84.
    const angle = (k * 2 * Math.PI) / 3 + 0.4;
    const foot: [number, number, number] = [36 * Math.cos(angle), 36 * Math.sin(angle), -1];
    model.bar(foot, [2.5 * Math.cos(angle), 2.5 * Math.sin(angle), 90], 7.5, '#9ba3a8');
  }
  model.turned([0, 0], 12, [
    [5.5, 84, '#9ba3a8'],
    [5, 92, '#7f8a90'],
    [12, 95],
    [12, 101, '#aab1b5'],
    [5, 105],
    [4.6, 190, '#7f8a90'],
    [8, 193],
    [8, 198, '#aab1b5'],
    [4, 202],
    [3.6, 232, '#c8cdd0'],
    [2, 236, '#b3352a'],
    [1.6, 270, '#f1efe8'],
    [1.3, 305, '#b3352a'],
    [0.9, 340, '#f1efe8'],
    [0, 368],
  ]);
  const blocks = blocksOf('ordinary', at, 0, '#9ba3a8', '#9ba3a8', [
    { ring: circle(6, 10), h: 236, roof: 'cone', rh: 132 },
  ]);
  return { id: 'tv-tower', name: 'TV Tower', at, model, blocks, lod: 12000 };
}

/** The glass towers of the left bank. */
function riverTowers(): Hero {
  const at: Point = [-900, -170];
  const model = new Model();
  const blocks: Building[] = [];
  // One sill per 4 m, less one so that the last band stays below the roof. For 108 m that gives 26
  // sills ending at 103; one more at 107 would put the band's upper edge at 109.4, and the profile
  // would have to turn back down.
  const floors = (height: number) => Array.from({ length: Math.floor(height / 4) - 1 }, (_, k) => 3 + k * 4);
  const bank: Point = [-690, -110];
  const slab = frame(bank, 20).ring(rectangle(38, 16));
  // The slab is laid out in town coordinates, which its block uses directly, while the model needs
  // metres from the anchor. Taking the anchor off moves its middle from (-690, -110) to (210, 60).
  const own = slab.map(([x, y]): Point => [x - at[0], y - at[1]]);
  model.block(own, -1, 112, '#a8bcc2', '#8a979c', {
    colour: GLASS,
    w: 2.6,
    h: 2.2,
    every: 3.4,
    sills: floors(112),
  });
  blocks.push({ kind: 'ordinary', h: 112, roof: 'flat', wall: '#a8bcc2', top: '#8a979c', rings: [slab] });
  const rounds: [Point, number][] = [
    [[-1390, -250], 124],
    [[-1440, -190], 108],
  ];
  for (const [place, height] of rounds) {
    const foot: Point = [place[0] - at[0], place[1] - at[1]];
    // Each floor yields two entries at the same radius, GLASS at the sill and the pale colour 2.4
    // m higher. flatMap keeps them in one list with rising heights, ready to sit between the base
    // and the top ring.
    const bands = floors(height).flatMap((u): [number, number, string][] => [
      [15, u, GLASS],
      [15, u + 2.4, '#cfd6d8'],
    ]);
    model.turned(foot, 18, [[15, -1, '#cfd6d8'], ...bands, [15, height, '#9aa3a6'], [0, height]]);
    blocks.push({
      kind: 'ordinary',
      h: height,
      roof: 'flat',
      wall: '#b3bfc4',
      rings: [circle(15, 14, ...place)],
    });
  }
  return { id: 'river-towers', name: 'Towers on the Left Bank', at, model, blocks, lod: 8000 };
}
