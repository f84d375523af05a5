/*
 * Builds the landmarks on and behind the Jūrmala beach. `jurmalaHeroes` turns the coast line into
 * a placing function that takes an `x` and a distance inland, and either calls it for a single
 * building or passes it on to the groups that place many things. Single buildings are modelled
 * from a zero level and marked `onHill`, whereas villas, beach life and pines ask for the ground
 * height at each item and build it into the model. Model points are relative to the landmark's
 * `at`, while the rings of plain blocks are in world metres. Random choices come from seeded
 * generators, so the order of the draws decides the result.
 */
import { mulberry32 } from '#base/rng';
import { heroFrame, Model, type Openings, type Spot } from '../../model';
import type { Hero } from '../../pack';
import { box, circle, type Frame, frame, type Point, type Ring, rectangle } from '../../plane';
import { pine } from '../../plants';
import { churchSight } from '../../sights';
import type { Building } from '../../town';

/** Height of the ground at a place. */
type Lie = (x: number, y: number) => number;

const WHITE = '#f4f1e8';
/**
 * The usual windows of these buildings. Callers spread them and replace single values; sills are
 * counted from the foot of the wall.
 */
const PANES: Openings = { colour: '#46545c', w: 1.3, h: 1.8, every: 3.2, sills: [1.2, 4.6] };

/** What a sailor knows the beach by; `coast` is its water's edge from west to east. */
export function jurmalaHeroes(coast: Ring, lie: Lie): Hero[] {
  // Keeps the `x` that was asked for and borrows just `y` from the nearest coast point, so a shore
  // at -650 and 118 metres give -768. The coast must not be empty, since `reduce` has no starting
  // value and would throw.
  const at = (x: number, metres: number): Point => {
    const near = coast.reduce((best, p) => (Math.abs(p[0] - x) < Math.abs(best[0] - x) ? p : best));
    return [x, near[1] - metres];
  };
  return [
    bathHouse(at(-330, 92)),
    beachHotel(at(-90, 118)),
    concertHall(at(760, 130)),
    lookout(at(980, 520)),
    churchSight({ id: 'river-church', name: 'Church by the River' }, at(-1560, 205), 75, {
      nave: { w: 16, d: 34, h: 11, rise: 9, windows: { w: 1.5, pointed: true } },
      tower: { w: 9, v: -20, h: 31, spire: 19 },
      wall: '#e4ddc9',
      tile: '#8a4334',
      spire: '#8a4334',
    }),
    ...[-780, 330, 1250].map((x, k) => villas(`villas-${k + 1}`, x, at, lie)),
    beachLife(at, lie),
    ...[-1500, -500, 500, 1500].map((x, k) => pines(`pines-${k + 1}`, x, at, lie)),
  ];
}

/**
 * `rest` is spread last, so it can replace any default, the ring included. The bearing should
 * match the model's own frame, or the block and the model will not cover each other.
 */
function block(at: Point, bearing: number, w: number, d: number, rest: Partial<Building>): Building {
  return {
    kind: 'ordinary',
    h: 7,
    roof: 'hipped',
    wall: WHITE,
    rings: [frame(at, bearing).ring(rectangle(w, d))],
    ...rest,
  };
}

/** The old sea baths: a long pale wooden front on the sand with a domed tower in its middle. */
function bathHouse(at: Point): Hero {
  const model = new Model();
  const wall = '#e9e4d2';
  const tile = '#7b8c86';
  // At this bearing the second axis runs along the beach and negative values on the first axis
  // point to the sea, which is why the tower at -5 stands forward.
  const local = heroFrame(90);
  // The base reaches down to -3 to meet uneven sand, and its top at 1.2 is the foot of the wings
  // and the tower.
  model.block(local.ring(rectangle(17, 66)), -3, 1.2, '#9a9384', '#c9b48c');
  const wing = { foot: 1.2, top: 8.4, rise: 3.4, roof: 'hipped', wall, tile, openings: PANES } as const;
  model.house(local, [-6, -29, 6, 29], wing);
  for (const v of [-26, 26]) {
    // These cross wings turn back to bearing 0 around a point on the main wing. They are 16 long
    // against its width of 12, so each gable stands out by 2 on both sides.
    model.house(heroFrame(0, local.point(0, v)), [-4.5, -8, 4.5, 8], { ...wing, top: 9.6, roof: 'gabled' });
  }
  model.turned(local.point(-5, 0), 12, [
    [5.4, 1.2, wall],
    [5.4, 13, '#c7c1ab'],
    [6, 13],
    [6, 13.6, tile],
    [5.2, 16.4],
    [2.2, 18.6, WHITE],
    [1.2, 18.8],
    [1.2, 20.6, tile],
    [0, 23.5],
  ]);
  // The ring has the same 12 sides as the tower but a radius larger by 0.05, which keeps the
  // windows just in front of the wall. The remainder joins the last corner to the first.
  circle(5.45, 12, ...local.point(-5, 0)).forEach((a, k, ring) => {
    model.openings(a, ring[(k + 1) % 12]!, 0, { ...PANES, w: 1.4, h: 2.6, every: 9, sills: [2.6, 8.4] });
  });
  const blocks = [block(at, 90, 12, 58, { h: 8.4, wall, top: tile })];
  return { id: 'bath-house', name: 'Sea Baths', at, model, blocks, lod: 5000, onHill: true };
}

/** A white hotel like a ship over the dune, its balconies stepping down to the beach. */
function beachHotel(at: Point): Hero {
  const model = new Model();
  const local = heroFrame(90);
  const blocks: Building[] = [];
  for (let floor = 0; floor < 9; floor++) {
    // Higher floors are shorter and stand farther back from the sea.
    const front = -12 + floor * 1.1;
    const [low, high] = [floor * 3.3, floor * 3.3 + 3.3];
    // The west end draws in by 5 a floor from floor 5, the east end by 9 a floor from floor 7. The
    // top floor, number 8, thus runs from -22 to 24, and the ship's outline is uneven.
    const [west, east] = [-42 + Math.max(0, floor - 4) * 5, 42 - Math.max(0, floor - 6) * 9];
    const storey = local.ring(box(front, west, 9, east));
    // The ground floor starts at -4 instead of 0, so the dune's slope leaves no gap under it.
    model.block(storey, floor ? low : -4, high, '#9fb2ba', '#d9d6cc');
    // The band sticks out 1.5 beyond the front and runs from just below the floor to 1.15 above
    // it, so it serves as floor edge and railing in one.
    model.block(local.ring(box(front - 1.5, west - 0.8, 9.4, east + 0.8)), low - 0.35, low + 1.15, WHITE);
  }
  // Starts at 29.7, the top of the ninth storey; a change in the number or height of the floors
  // must be carried over here.
  model.block(local.ring(box(-1, -8, 8, 6)), 29.7, 33, WHITE, '#b9bcbc');
  blocks.push(block(at, 90, 20, 84, { h: 28, roof: 'flat', wall: '#dfe3e2', top: '#d9d6cc' }));
  return { id: 'beach-hotel', name: 'Beach Hotel', at, model, blocks, lod: 7000, onHill: true };
}

/** The summer concert hall: an old yellow wooden house and the wide roof over the open seats beside it. */
function concertHall(at: Point): Hero {
  const model = new Model();
  const local = heroFrame(4);
  const yellow = '#dcb45c';
  const tile = '#6a4a3c';
  const old = { foot: -3, top: 9, rise: 4.5, roof: 'hipped', wall: yellow, tile, openings: PANES } as const;
  // Turned a further 90 from `local`, so its length of 32 lies along the first axis of that frame
  // and the towers at -13 and 13 end flush with its ends.
  model.house(heroFrame(94), [-9, -16, 9, 16], old);
  for (const u of [-13, 13]) {
    const tower = local.ring(rectangle(6, 6, u, 7));
    model.walls(tower, -3, 12, yellow, { ...PANES, sills: [9.5, 12.6] });
    model.spire(tower, 12, 6, tile, 0.6);
  }
  const glass = local.ring(box(24, -24, 62, 20));
  model.walls(glass, -3, 9, '#8fa9b0', { ...PANES, colour: WHITE, w: 0.3, h: 11, every: 3, sills: [0.5] });
  model.block(local.ring(box(21, -27, 65, 24)), 9, 10.2, WHITE, '#8d9294');
  // The middle of the glass box: 24 to 62 gives 43, and -24 to 20 gives -2. The second block is
  // centred and anchored there, not at the old house.
  const hall = frame(at, 4).point(43, -2);
  const blocks = [
    block(at, 94, 18, 32, { h: 9, wall: yellow, top: tile }),
    block(hall, 4, 38, 44, { h: 10, roof: 'flat', top: '#8d9294', anchor: hall }),
  ];
  return { id: 'concert-hall', name: 'Concert Hall', at, model, blocks, lod: 4500, onHill: true };
}

/** A cage of timber with a stair in it, twice as tall as the pines of the town's park. */
function lookout(at: Point): Hero {
  const model = new Model();
  const timber = '#a9855c';
  for (const [x, y] of rectangle(7, 7)) model.bar([x, y, -2], [x, y, 34], 0.5, timber);
  for (let level = 1; level < 9; level++) {
    const u = level * 4;
    const corners = rectangle(7, 7);
    corners.forEach(([x, y], k) => {
      const [nx, ny] = corners[(k + 1) % 4]!;
      model.bar([x, y, u], [nx, ny, u], 0.28, timber);
      // Braces alternate: odd levels brace sides 0 and 2, even levels sides 1 and 3, so they
      // zigzag up the tower.
      if ((level + k) % 2) model.bar([x, y, u - 4], [nx, ny, u], 0.18, timber);
    });
    // Balconies hang out on changing sides.
    const [bx, by] = [[4.6, 0] as const, [0, 4.6] as const, [-4.6, 0] as const, [0, -4.6] as const][
      level % 4
    ]!;
    model.block(rectangle(2.6, 2.6, bx, by), u, u + 1.1, '#8f6c48');
    // One piece of the stair core for each level, from the level below up to this one; together
    // they fill 0 to 32 without a break.
    model.block(rectangle(3, 3), u - 4, u, '#7d6248');
  }
  model.block(rectangle(8, 8), 33, 34.2, timber);
  const blocks = [block(at, 0, 7, 7, { h: 34, roof: 'flat', wall: timber, top: timber })];
  return { id: 'lookout', name: 'Lookout in the Pines', at, model, blocks, lod: 5000, onHill: true };
}

type Beach = (x: number, inland: number) => Point;

/** The first row behind the dune: villas with glazed verandas toward the sea and a pointed turret each. */
function villas(id: string, x: number, beach: Beach, lie: Lie): Hero {
  const at = beach(x, 172);
  const model = new Model();
  // The group's own `x` makes the seed, so each group differs but stays the same from run to run.
  // An extra draw inside the loop would change every villa after it.
  const rng = mulberry32(x + 9000);
  const blocks: Building[] = [];
  const paints: [string, string][] = [
    ['#f1ecdc', '#4f6a58'],
    ['#bcd0d6', '#6f6a66'],
    ['#e0c27e', '#8c3f33'],
    ['#c9d6c0', '#5f6670'],
    ['#a9754a', '#58605a'],
  ];
  for (let k = 0; k < 4; k++) {
    // The houses stand around the middle at -117, -39, 39 and 117, each moved up to 20 along the
    // beach, so neighbours stay at least 58 apart.
    const place = beach(x + (k - 1.5) * 78 + rng() * 20, 168 + rng() * 8);
    // `Math.abs` is needed because a negative `x` would give a negative remainder and miss the
    // list.
    const [wall, tile] = paints[(k + Math.abs(x)) % 5]!;
    const foot = lie(...place);
    const local = heroFrame(rng() * 10 - 5, [place[0] - at[0], place[1] - at[1]]);
    villa(model, local, foot, wall, tile, rng() < 0.5 ? -1 : 1);
    blocks.push(block(place, 0, 14, 13, { h: 7.5, wall, top: tile }));
  }
  return { id, name: 'Wooden Villas', at, model, blocks, lod: 2500 };
}

/**
 * `foot` is the ground height at this villa. Walls begin 1 below it to cover a slope, and `side`
 * puts the turret on the left or right front corner.
 */
function villa(model: Model, at: Frame, foot: number, wall: string, tile: string, side: 1 | -1): void {
  const shape = { foot: foot - 1, top: foot + 7.2, rise: 4, wall, tile, openings: PANES } as const;
  model.house(at, [-7, -6, 7, 6], { ...shape, roof: 'hipped', eaves: 0.8 });
  // This gabled part reaches 2 beyond the front of the main body, exactly to where the veranda
  // begins at 8. The explicit `undefined` drops the windows that came with `shape`.
  model.house(at, [-3.2, -5, 3.2, 8], {
    ...shape,
    openings: undefined,
    top: foot + 7.6,
    roof: 'gabled',
    eaves: 0.7,
  });
  const veranda = at.ring(box(-5.6, 8, 5.6, 10.5));
  model.walls(veranda, foot - 1, foot + 3.6, WHITE, { ...PANES, w: 1.7, h: 1.9, every: 2.1, sills: [2] });
  model.lid(at.ring(box(-6, 7.8, 6, 11)), foot + 3.6, tile);
  const turret = at.ring(rectangle(4, 4, side * 6.4, 5.6));
  model.walls(turret, foot - 1, foot + 10, wall, { ...PANES, sills: [8.6] });
  model.spire(turret, foot + 9.8, 5.5, tile, 0.6);
}

/** Cafés, umbrellas, lifeguards and the sailing school's boats on the sand. */
function beachLife(beach: Beach, lie: Lie): Hero {
  const at = beach(0, 40);
  const model = new Model();
  const rng = mulberry32(31);
  // Gives the ground height and the place relative to the group's origin. Everything below adds
  // `foot` to its heights, so each item follows the sand by itself.
  const spot = (x: number, inland: number) => {
    const place = beach(x, inland);
    return { foot: lie(...place), own: [place[0] - at[0], place[1] - at[1]] as Point };
  };
  const cloths = ['#d8452f', '#f2f0e8', '#2f7fb5', '#f0b93a', '#3f9a76'];
  for (let k = 0; k < 45; k++) {
    const { foot, own } = spot(-1300 + rng() * 2600, 18 + rng() * 30);
    const round = (r: number, sides: number, u: number) =>
      circle(r, sides, ...own).map(([x, y]): Spot => [x, y, u]);
    model.cone(round(0.07, 3, foot), [...own, foot + 2.4], WHITE);
    model.cone(round(1.6, 6, foot + 1.9), [...own, foot + 2.6], cloths[k % 5]!);
  }
  for (let x = -1290; x <= 1290; x += 430) {
    const { foot, own } = spot(x, 55);
    const hut = heroFrame(0, own);
    // The loop steps from -1290 by 430, so the division gives whole numbers from 0 to 6, and the
    // remainder starts the five colours again for the last two.
    const roof = cloths[((x + 1290) / 430) % 5]!;
    model.block(hut.ring(box(-11, -2, 11, 11)), foot - 1, foot + 0.5, '#b99a6c');
    model.house(heroFrame(90, own), [-3, -7, 3, 7], {
      foot,
      top: foot + 3.2,
      rise: 1.2,
      roof: 'hipped',
      wall: WHITE,
      tile: roof,
      openings: { ...PANES, sills: [1] },
    });
    for (const u of [-8.5, 8.5])
      model.turned(hut.point(u, 7), 6, [
        [2.4, foot + 2.6, roof],
        [0, foot + 3.5],
      ]);
  }
  for (let x = -1125; x <= 1125; x += 750) {
    const { foot, own } = spot(x, 24);
    for (const [u, v] of rectangle(2, 2, ...own))
      model.bar([u, v, foot - 0.5], [u, v, foot + 2.6], 0.16, WHITE);
    model.house(heroFrame(0, own), [-1.3, -1.3, 1.3, 1.3], {
      foot: foot + 2.6,
      top: foot + 4.6,
      rise: 0.8,
      roof: 'gabled',
      wall: '#d8452f',
      tile: WHITE,
    });
    // The pole starts at 5, inside the roof that ends at 5.4, so it never seems to float. The
    // flag's centre is moved by half its length, which puts its edge at the pole.
    model.bar([...own, foot + 5], [...own, foot + 8], 0.08, WHITE);
    model.block(rectangle(1.4, 0.06, own[0] + 0.7, own[1]), foot + 7, foot + 8, '#f0b93a');
  }
  for (let k = 0; k < 10; k++) {
    // Two rows of five boats: number 7 stands at `x` 444 and 35 from the water.
    const { foot, own } = spot(430 + (k % 5) * 7, 26 + 9 * Math.floor(k / 5));
    const hull = heroFrame(10, own);
    for (const u of [-1.1, 1.1])
      model.block(hull.ring(box(u - 0.2, -2.4, u + 0.2, 2.4)), foot, foot + 0.5, WHITE);
    model.block(hull.ring(box(-1.1, -1, 1.1, 0.8)), foot + 0.45, foot + 0.55, '#2d3a44');
    model.bar([...hull.point(0, 0.8), foot + 0.5], [...hull.point(0, 0.5), foot + 8], 0.1, '#c9ced1');
  }
  return { id: 'beach-life', name: 'Beach', at, model, blocks: [], lod: 2200 };
}

/** The pines on the dune's edge, bare trunks toward the sea. */
function pines(id: string, x: number, beach: Beach, lie: Lie): Hero {
  const at = beach(x, 90);
  const model = new Model();
  const rng = mulberry32(x + 4000);
  for (let k = 0; k < 95; k++) {
    // Squaring the draw crowds the trees toward the sea: a draw of 0.5 gives 81 inland, not 96,
    // and none stands beyond 126. The 95 steps of 10.6 cover 1007, so groups set 1000 apart close
    // up into one belt.
    const place = beach(x - 500 + (k + rng()) * 10.6, 66 + 60 * rng() ** 2);
    pine(model, [place[0] - at[0], place[1] - at[1]], lie(...place), 13 + 8 * rng(), rng);
  }
  return { id, name: 'Pines', at, model, blocks: [], lod: 3000 };
}
