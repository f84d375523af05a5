/*
 * Builds five landmarks, each as a detailed model and as plain blocks standing for the same
 * building. Models are laid out about the landmark's own middle through heroFrame, while blocks go
 * through frame with the place added, so the two need the same bearing to line up. Most sizes are
 * typed once for the model and again for the blocks, and a changed wall or tower must be changed
 * in both. Both castles share wall(); the round towers, palace, keep and footbridges belong to the
 * island castle alone.
 */
import { heroFrame, Model, type Openings } from '../../model';
import type { Hero } from '../../pack';
import { box, circle, type Frame, frame, type Point, rectangle } from '../../plane';
import type { Building } from '../../town';

const BRICK = '#a65a43';
const BRICK_DARK = '#8f4836';
const STONE = '#8f8a80';
const TILE = '#994a35';
const TILE_DARK = '#8a3c28';
const DARK = '#2c2320';
const WOOD = '#6b4c34';

const SLITS: Openings = { colour: DARK, w: 0.7, h: 1.8, every: 5.5, sills: [5], pointed: true };
const HALLS: Openings = { colour: DARK, w: 1.5, h: 3.1, every: 4.6, sills: [3, 9.2], pointed: true };

/** Where the island castle stands, and the bearing from its forecourt to its palace. */
export const CASTLE_AT: Point = [-151, -406];
/**
 * Degrees. The model's frame, the feet of the round towers and the blocks all read this one value,
 * so the castle turns as a whole.
 */
export const CASTLE_BEARING = 20;
/** The forecourt's corners and the palace, in metres right and ahead of the castle's middle. */
const FORECOURT: Point[] = [
  [-38, -62],
  [38, -62],
  [33, 4],
  [-33, 4],
];
/**
 * The palace spans 19 m to either side and runs from 16 to 62 ahead. Wings 11 m wide take -19 to
 * -8 and 8 to 19, which leaves a court 16 m wide between them. The model, the keep and the blocks
 * all derive their boxes from these numbers.
 */
const PALACE = { half: 19, south: 16, north: 62, wing: 11 };

/**
 * The deck height and width repeat what footbridge() draws, a deck with its top at 1.6 and 1.5 m
 * to each side of the line. Change them together.
 */
const FOOTBRIDGE = { style: 'footbridge', deck: 1.6, clearance: 1.1, width: 3 };

/**
 * Each call builds all five models anew, so a caller that needs them again should keep the array.
 */
export function trakaiHeroes(): Hero[] {
  return [islandCastle(), peninsulaCastle(), basilica(), prayerHouse(), manor()];
}

function islandCastle(): Hero {
  const model = new Model();
  const at = heroFrame(CASTLE_BEARING);
  curtainWalls(model, at);
  gateTower(model, at);
  palace(model, at);
  keep(model, at);
  const shoreBridge: [Point, Point] = [
    [-222, -722],
    [-208, -632],
  ];
  const castleBridge: [Point, Point] = [
    [-192, -566],
    [-177, -468],
  ];
  // The same lines, in the town's coordinates, are drawn here and handed on in `bridges`, so what
  // is seen and what is listed agree.
  for (const [from, to] of [shoreBridge, castleBridge]) footbridge(model, from, to);
  return {
    id: 'island-castle',
    name: 'Island Castle',
    at: CASTLE_AT,
    model,
    blocks: castleBlocks(),
    lod: 6000,
    bridges: [
      { name: 'Shore footbridge', line: shoreBridge, ...FOOTBRIDGE },
      { name: 'Castle footbridge', line: castleBridge, ...FOOTBRIDGE },
    ],
  };
}

function curtainWalls(model: Model, at: Frame): void {
  // The remainder closes the ring: the fourth wall runs from the last corner back to the first.
  FORECOURT.forEach((a, k) => {
    const b = FORECOURT[(k + 1) % 4]!;
    wall(model, at, a, b, 8.5);
  });
  // Corners 0, 1 and 3 get a tower and corner 2, at (33, 4), gets none. castleBlocks() makes the
  // same choice.
  for (const [u, v] of FORECOURT.slice(0, 2)) roundTower(model, at.point(u, v), 5.6, 18);
  roundTower(model, at.point(...FORECOURT[3]!), 5.6, 18);
  // The stores along the west and east walls, their roofs leaning on them.
  const stores = { foot: 0, top: 6.5, rise: 4.2, roof: 'gabled', wall: BRICK, tile: TILE } as const;
  model.house(at, [-33, -52, -24, -8], { ...stores, openings: { ...SLITS, sills: [2.2] } });
  model.house(at, [25, -50, 33, -14], { ...stores, openings: { ...SLITS, sills: [2.2] } });
}

/** A stone foot with brick above, 2.4 m thick, under a narrow tiled roof. */
function wall(model: Model, at: Frame, a: Point, b: Point, height: number): void {
  const length = Math.hypot(b[0] - a[0], b[1] - a[1]);
  // Half the thickness, square to the wall. From (-38, -62) to (38, -62) the length is 76 and this
  // gives (0, -1.2), away from the yard, as the corners go anticlockwise seen from above. The two
  // ends must differ, or the division by a zero length spoils the ring.
  const out: Point = [((b[1] - a[1]) / length) * 1.2, ((a[0] - b[0]) / length) * 1.2];
  const ring = at.ring([
    [a[0] + out[0], a[1] + out[1]],
    [b[0] + out[0], b[1] + out[1]],
    [b[0] - out[0], b[1] - out[1]],
    [a[0] - out[0], a[1] - out[1]],
  ]);
  // Stone starts 1 m below zero, so that the foot stays buried on slightly uneven ground, and
  // stops at 3, where the brick takes over. The height passed in therefore has to be more than 3.
  model.walls(ring, -1, 3, STONE);
  model.block(ring, 3, height, BRICK, TILE, { ...SLITS, sills: [3.4], h: 1.2, every: 7 });
}

/** A square stone and brick foot that turns round halfway up. */
function roundTower(model: Model, foot: Point, r: number, height: number): void {
  // Turned by the island castle's bearing whatever model it is given, so a castle on another
  // bearing can't use this tower as it stands.
  const square = heroFrame(CASTLE_BEARING, foot).ring(rectangle(r * 2.05, r * 2.05));
  model.walls(square, -1, 3, STONE);
  model.block(square, 3, height * 0.42, BRICK, BRICK_DARK);
  // Each point is a radius, a height and the colour of the band up to the next point. With r 5.6
  // and height 18, the shaft leaves its square foot at 7.56, goes dark at 15.4 for the flare, and
  // is 6.1 wide in radius from 15.8 to the top.
  model.turned(foot, 20, [
    [r, height * 0.42, BRICK],
    [r, height - 2.6, BRICK_DARK],
    [r + 0.5, height - 2.2, BRICK],
    [r + 0.5, height],
  ]);
  // The roof starts 0.3 below the wall's top and 0.6 m outside it, so no gap shows under the
  // eaves. For the 18 m towers its tip is at 27.8, close to the block's 18 plus 10.
  model.turned(foot, 20, [
    [r + 1.1, height - 0.3, TILE],
    [0, height + r * 1.75],
  ]);
  const ring = circle(r + 0.06, 10, ...foot);
  ring.forEach((a, k) => {
    const b = ring[(k + 1) % ring.length]!;
    // Of the ten sides only the odd ones get slits, so the shaft has five windowed sides with a
    // blank one between each pair.
    if (k % 2)
      model.openings(a, b, 0, {
        colour: DARK,
        w: 0.8,
        h: 1.7,
        every: 9,
        sills: [height * 0.55, height - 5.5],
      });
  });
}

function gateTower(model: Model, at: Frame): void {
  const ring = at.ring(box(-6, -68, 6, -57));
  model.walls(ring, -1, 3, STONE);
  model.walls(ring, 3, 16, BRICK, { ...SLITS, sills: [6, 9.5], every: 4 });
  // Starts 0.2 below the wall's top at 16, which closes the seam between wall and roof.
  model.spire(ring, 15.8, 9.5, TILE, 0.7);
  const [left, right] = [at.point(-2.2, -68), at.point(2.2, -68)];
  model.openings(left, right, 0, { colour: DARK, w: 3.6, h: 5, every: 9, sills: [0.4], pointed: true });
}

function palace(model: Model, at: Frame): void {
  const { half, south, north, wing } = PALACE;
  const wingShape = {
    foot: 3,
    top: 15.5,
    rise: 8.5,
    roof: 'gabled',
    wall: BRICK,
    tile: TILE,
    openings: HALLS,
  } as const;
  model.house(at, [-half, south, wing - half, north], wingShape);
  model.house(at, [half - wing, south, half, north], wingShape);
  // The stone plinth runs round both wings and the court, 0.1 m outside the brick. Were it flush,
  // the two faces would share a plane and flicker where they overlap, between 3 and 3.2.
  model.walls(at.ring(box(-half - 0.1, south - 0.1, half + 0.1, north + 0.1)), -1, 3.2, STONE);
  const back = at.ring(box(wing - half, north - 6, half - wing, north));
  model.block(back, 0, 13, BRICK, TILE, { ...HALLS, sills: [6] });
  const gallery = at.ring(box(wing - half, north - 9, half - wing, north - 6));
  model.block(gallery, 5.4, 6, WOOD);
  // One on each outer corner, rising to 17.5, 2 m above the wings' walls.
  for (const u of [-half, half]) {
    for (const v of [south, north]) buttress(model, at, u, v);
  }
}

function buttress(model: Model, at: Frame, u: number, v: number): void {
  const ring = at.ring(rectangle(3, 3, u, v));
  model.walls(ring, -1, 17.5, BRICK_DARK);
  model.spire(ring, 17.5, 3.6, TILE_DARK, 0.3);
}

/** The keep over the palace's gate, with its stair turret. */
function keep(model: Model, at: Frame): void {
  const { south } = PALACE;
  const ring = at.ring(box(-6.5, south - 4, 6.5, south + 9));
  model.walls(ring, -1, 3, STONE);
  model.walls(ring, 3, 30, BRICK, { ...HALLS, sills: [7, 13, 19, 24], w: 1.2, h: 2.4, every: 4.4 });
  // The head juts out 0.5 m on each side and begins at 27.6, while the shaft goes on to 30 inside
  // it, so the overhang has no hole beneath it.
  const head = at.ring(box(-7, south - 4.5, 7, south + 9.5));
  model.block(head, 27.6, 31, BRICK_DARK, TILE, { colour: DARK, w: 0.9, h: 1.3, every: 2.6, sills: [1] });
  model.house(at, [-6.6, south - 4.1, 6.6, south + 9.1], {
    foot: 31,
    top: 31.4,
    rise: 8,
    roof: 'hipped',
    wall: BRICK,
    tile: TILE_DARK,
  });
  model.turned(at.point(7.4, south - 3), 10, [
    [2, 0, BRICK],
    [2, 33, TILE_DARK],
    [2.4, 33],
    [0, 39],
  ]);
  const [left, right] = [at.point(-2, south - 4), at.point(2, south - 4)];
  model.openings(left, right, 0, { colour: DARK, w: 3.2, h: 4.8, every: 9, sills: [0.5], pointed: true });
  // The deck runs from 3, within the thickness of the forecourt's north wall, to the keep's face
  // at 12, and so leaves no gap at either end.
  const bridge = at.ring(box(-2, 3, 2, south - 4));
  model.block(bridge, 0.2, 0.8, WOOD);
}

function footbridge(model: Model, from: Point, to: Point): void {
  // The model is built about the castle's middle but the bridge ends come in the town's
  // coordinates, so the castle's place is taken off first. The bearing isn't, as the points are
  // not turned.
  const local = ([x, y]: Point): Point => [x - CASTLE_AT[0], y - CASTLE_AT[1]];
  const [a, b] = [local(from), local(to)];
  const length = Math.hypot(b[0] - a[0], b[1] - a[1]);
  // Taking x before y measures the angle from straight ahead towards the right, as a bearing does.
  // The shore bridge goes 14 across and 90 ahead, which gives about 8.8 degrees and a length of
  // about 91 m.
  const bearing = (Math.atan2(b[0] - a[0], b[1] - a[1]) * 180) / Math.PI;
  const along = heroFrame(bearing, a);
  model.block(along.ring(box(-1.5, 0, 1.5, length)), 1.2, 1.6, WOOD, '#8a6b4c');
  for (const side of [-1.45, 1.45]) {
    model.bar([...along.point(side, 0), 2.7], [...along.point(side, length), 2.7], 0.12, WOOD);
    // Posts stand a sixteenth of the length apart, about 5.7 m on the shore bridge, and carry the
    // rail at 2.7, which is 1.1 m above the deck.
    for (let v = 0; v <= length; v += length / 16) {
      model.bar([...along.point(side, v), -1.5], [...along.point(side, v), 2.7], 0.18, WOOD);
    }
  }
}

/**
 * Stores, buttresses, gallery, turret and footbridges are left out here; only the large masses
 * become blocks.
 */
function castleBlocks(): Building[] {
  const at = frame(CASTLE_AT, CASTLE_BEARING);
  const { half, south, north, wing } = PALACE;
  const part = (ring: Point[], h: number, roof: Building['roof'], rh = 0): Building => ({
    kind: 'castle',
    h,
    roof,
    rh,
    wall: BRICK,
    top: TILE,
    anchor: CASTLE_AT,
    rings: [at.ring(ring)],
  });
  const walls = FORECOURT.map((a, k) => {
    const b = FORECOURT[(k + 1) % 4]!;
    // The offset is simply across or ahead, not square to the wall. Corners more than 30 apart
    // sideways mark the south and north walls, thickened by 1.2 ahead and behind; the side walls
    // shift only 5 sideways and are thickened left and right.
    const [along, across] = Math.abs(a[0] - b[0]) > 30 ? [0, 1.2] : [1.2, 0];
    const thick: Point[] = [
      [a[0] - along, a[1] - across],
      [b[0] - along, b[1] - across],
      [b[0] + along, b[1] + across],
      [a[0] + along, a[1] + across],
    ];
    return part(thick, 8.5, 'flat');
  });
  const towers = [FORECOURT[0]!, FORECOURT[1]!, FORECOURT[3]!];
  return [
    ...walls,
    ...towers.map(([u, v]) => part(circle(5.6, 12, u, v), 18, 'cone', 10)),
    part(box(-6, -68, 6, -57), 16, 'pyramidal', 9.5),
    part(box(-half, south, wing - half, north), 15.5, 'gabled', 8.5),
    part(box(half - wing, south, half, north), 15.5, 'gabled', 8.5),
    part(box(wing - half, north - 6, half - wing, north), 13, 'flat'),
    part(box(-6.5, south - 4, 6.5, south + 9), 31, 'pyramidal', 8),
  ];
}

/** The older castle on the mainland: a walled yard with square towers, half of it in ruins. */
function peninsulaCastle(): Hero {
  const place: Point = [330, -800];
  const bearing = 8;
  const yard: Point[] = [
    [-48, -52],
    [50, -56],
    [54, 48],
    [-44, 54],
  ];
  // One height for each tower in the order of `towers`: the four corners, then the one in the
  // south wall. A new tower needs a height here too.
  const heights = [16, 13, 9, 17, 7];
  const model = new Model();
  const at = heroFrame(bearing);
  yard.forEach((a, k) => {
    // The north wall, from corner 2 to corner 3, is the broken one: 3.4 leaves just 0.4 m of brick
    // over the stone.
    wall(model, at, a, yard[(k + 1) % 4]!, k === 2 ? 3.4 : 6.5);
  });
  const towers = [...yard, [3, -55] as Point];
  towers.forEach(([u, v], k) => {
    const ring = at.ring(rectangle(12, 12, u, v));
    const top = heights[k]!;
    model.walls(ring, -1, 5, STONE);
    model.walls(ring, 5, top, BRICK, { ...SLITS, sills: [2], every: 5 });
    // Towers above 12 keep a roof; those of 9 and 7 end in a flat lid. The blocks test the same
    // limit, so move both together.
    if (top > 12) model.spire(ring, top - 0.2, 7.5, TILE, 0.6);
    else model.lid(ring, top, BRICK_DARK);
  });
  const world = frame(place, bearing);
  const blocks = towers.map(
    ([u, v], k): Building => ({
      kind: 'castle',
      h: heights[k]!,
      roof: heights[k]! > 12 ? 'pyramidal' : 'flat',
      rh: heights[k]! > 12 ? 7.5 : 0,
      wall: BRICK,
      top: TILE,
      anchor: place,
      rings: [world.ring(rectangle(12, 12, u, v))],
    }),
  );
  return {
    id: 'peninsula-castle',
    name: 'Peninsula Castle',
    at: place,
    model,
    blocks,
    lod: 4500,
    onHill: true,
  };
}

/** The parish church on the town's hill: pale walls and two slender towers to the west. */
function basilica(): Hero {
  const place: Point = [0, -1388];
  const plaster = '#ecdfb8';
  const model = new Model();
  const at = heroFrame(90);
  const tall: Openings = { colour: '#4b4a4c', w: 1.6, h: 5.2, every: 6, sills: [3.4], pointed: true };
  const nave = {
    foot: -3,
    top: 12,
    rise: 7.5,
    roof: 'gabled',
    wall: plaster,
    tile: TILE,
    openings: tall,
  } as const;
  // The foot lies 3 m below zero, which keeps the walls in the ground where the hill falls away.
  model.house(at, [-8, -17, 8, 18], { ...nave, openings: { ...tall, sills: [6.4] } });
  model.house(at, [-5.5, 18, 5.5, 27], { ...nave, top: 10, rise: 5, roof: 'hipped' });
  for (const side of [-1, 1]) {
    // Their middles stand 6.2 m to either side, so the towers leave 6 m between them and reach
    // into the nave's end at -17.
    const tower = at.ring(rectangle(6.4, 6.4, side * 6.2, -19));
    model.walls(tower, -3, 23, plaster, { ...tall, sills: [12, 18.5], h: 3.4, every: 9 });
    model.walls(at.ring(rectangle(7, 7, side * 6.2, -19)), 16.4, 17, '#d8c795');
    model.spire(tower, 23, 2.6, '#5d4436', 0.5);
    model.turned(
      at.point(side * 6.2, -19),
      8,
      [
        [1.7, 24.6, plaster],
        [1.7, 27.4, '#5d4436'],
        [2.2, 27.4],
        [1.1, 29.2],
        [0, 33.5],
      ],
      0.5,
    );
  }
  const world = frame(place, 90);
  const part = (ring: Point[], h: number, roof: Building['roof'], rh: number): Building => ({
    kind: 'church',
    h,
    roof,
    rh,
    wall: plaster,
    top: TILE,
    anchor: place,
    rings: [world.ring(ring)],
  });
  // Nave and choir are one block here, at the nave's full width and height as far as 27, though
  // the model's choir is narrower and lower.
  const blocks = [
    part(box(-8, -17, 8, 27), 12, 'gabled', 7.5),
    part(rectangle(6.4, 6.4, -6.2, -19), 23, 'pyramidal', 9),
    part(rectangle(6.4, 6.4, 6.2, -19), 23, 'pyramidal', 9),
  ];
  return { id: 'parish-church', name: 'Parish Church', at: place, model, blocks, lod: 4000, onHill: true };
}

/** The small wooden prayer house on the old main street, under a stepped square roof. */
function prayerHouse(): Hero {
  const place: Point = [-196, -1010];
  const yellow = '#d9b45a';
  const model = new Model();
  const at = heroFrame(172);
  const body = at.ring(rectangle(11, 11));
  model.walls(body, -2, 6.5, yellow, {
    colour: DARK,
    w: 1.1,
    h: 2.4,
    every: 3.2,
    sills: [4.2],
    pointed: true,
  });
  model.spire(body, 6.4, 3.6, '#5f6a5c', 0.7);
  const lantern = at.ring(rectangle(5, 5));
  // The lantern's walls begin at 7.4, inside the lower roof, which is still wider than 5 m there,
  // so their foot never shows.
  model.walls(lantern, 7.4, 10, yellow, { colour: DARK, w: 0.8, h: 1.1, every: 1.8, sills: [1] });
  model.spire(lantern, 9.9, 3, '#5f6a5c', 0.5);
  const block: Building = {
    kind: 'church',
    h: 6.5,
    roof: 'pyramidal',
    rh: 6,
    wall: yellow,
    top: '#5f6a5c',
    rings: [frame(place, 172).ring(rectangle(11, 11))],
  };
  return {
    id: 'prayer-house',
    name: 'Prayer House',
    at: place,
    model,
    blocks: [block],
    lod: 2500,
    onHill: true,
  };
}

/** The white manor across the lake, its columned front toward the water. */
function manor(): Hero {
  const place: Point = [830, 470];
  const bearing = 262;
  const white = '#f0ece0';
  const model = new Model();
  const at = heroFrame(bearing);
  const rows: Openings = { colour: '#49525a', w: 1.3, h: 2.3, every: 3.3, sills: [3.4, 7.2] };
  const wing = {
    foot: -3,
    top: 9.5,
    rise: 3.6,
    roof: 'hipped',
    wall: white,
    tile: '#6f7471',
    openings: rows,
  } as const;
  // The wing's 48 m run along its frame's ahead axis. A quarter turn lays them across the front,
  // matching the 48 by 17 block, which is made without that turn.
  const across = heroFrame(bearing + 90);
  model.house(across, [-8.5, -24, 8.5, 24], wing);
  model.house(at, [-7, -10, 7, 12], { ...wing, top: 11, roof: 'gabled', eaves: 0.6 });
  // Six columns, from -6 to 6 in steps of 2.4, standing at 14.6 so that the gable below, which
  // reaches 15.4, covers them.
  for (let k = 0; k < 6; k++) {
    model.turned(at.point(-6 + k * 2.4, 14.6), 8, [
      [0.45, -3, white],
      [0.4, 9],
    ]);
  }
  // Rests on the column tops at 9. The windows that come with `wing` have to be cleared, as this
  // is only a shallow gable.
  model.house(at, [-7, 12, 7, 15.4], { ...wing, foot: 9, top: 10.2, roof: 'gabled', openings: undefined });
  const world = frame(place, bearing);
  const blocks: Building[] = [
    {
      kind: 'ordinary',
      h: 9.5,
      roof: 'hipped',
      rh: 3.6,
      wall: white,
      top: '#6f7471',
      rings: [world.ring(rectangle(48, 17))],
    },
  ];
  return { id: 'lake-manor', name: 'Lake Manor', at: place, model, blocks, lod: 5000, onHill: true };
}
