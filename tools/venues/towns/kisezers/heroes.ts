/*
 * Builds the landmarks of the lake as a list of heroes, each with its own model anchored at `at`.
 * Model coordinates are offsets from that anchor, so whatever stands on uneven ground adds the
 * anchor back before asking `height`. The stage and the power station take no ground height and
 * work from level zero. Chance comes only from generators with fixed seeds, so the same input
 * grows the same reeds and pines.
 */
import { mulberry32 } from '#base/rng';
import { heroFrame, Model, type Spot } from '../../model';
import type { Hero } from '../../pack';
import { box, circle, type Frame, frame, type Point, type Ring, rectangle } from '../../plane';
import { pine, reeds } from '../../plants';
import { highRiseSight, marinaSight } from '../../sights';

type Height = (x: number, y: number) => number;

/** Reeds behind a line that runs with the open water to its right, metres. */
export interface ReedBed {
  /**
   * In the venue's metres, with at least one point; `reedBed` turns it into offsets from the
   * anchor.
   */
  front: Ring;
  depth: number;
}

const WHITE = '#f1efe8';
const STEEL = '#b9c2c6';

/**
 * Reed beds keep the order they are given, since their ids and seeds come from their place in the
 * list.
 */
export function kisezersHeroes(reedBeds: ReedBed[], height: Height): Hero[] {
  return [
    zoo([-595, -293], height),
    stage([-157, -765]),
    marinaSight({ id: 'sailing-club', name: 'Sailing Club' }, [-382, -327], 48, { pontoons: 2, length: 32 }),
    highRiseSight(
      { id: 'tall-flats', name: 'Tall Flats' },
      [765, -1326],
      [
        [[280, -1305], 26, 26, 47, '#e0d9ca'],
        [[382, -1318], 26, 26, 47, '#d9cdb8'],
        [[510, -1330], 88, 13, 28, '#dcd7cf'],
        [[646, -1326], 26, 26, 47, '#e0d9ca'],
        [[765, -1339], 88, 13, 28, '#d8c0a4'],
        [[901, -1326], 26, 30, 58, '#d2b496'],
        [[960, -1334], 26, 30, 58, '#dcd7cf'],
        [[1105, -1330], 88, 13, 28, '#dcd7cf'],
        [[1258, -1313], 26, 26, 47, '#d9cdb8'],
      ],
      4,
      // Rows of balconies.
      { w: 15, h: 1.5, every: 17 },
    ),
    powerStation([1190, -1598]),
    ...reedBeds.map(reedBed),
    pines('park-pines-1', [-722, 34], [-1224, 459], height),
    pines('park-pines-2', [-94, -672], [-459, -280], height),
  ];
}

/** Paddocks on the slope to the lake: from a boat the giraffes look over the fence. */
function zoo(at: Point, height: Height): Hero {
  const model = new Model();
  const local = heroFrame(48);
  // Ground height under a point of the model: the anchor is added because `height` works in the
  // venue's metres.
  const lie = ([x, y]: Point) => height(at[0] + x, at[1] + y);
  for (const [u0, v0, u1, v1] of [
    [-78, 20, -6, 100],
    [2, 20, 80, 96],
  ] as const) {
    const corners = local.ring(box(u0, v0, u1, v1));
    corners.forEach((a, k) => {
      const b = corners[(k + 1) % 4]!;
      // Two rails, 1 m and 2 m up. Each end takes the height of its own corner, so the fence tilts
      // with the slope.
      for (const u of [1, 2]) model.bar([...a, lie(a) + u], [...b, lie(b) + u], 0.16, '#7d6248');
    });
  }
  const animals = [
    [-58, 78, 20, 5.4],
    [-40, 88, 250, 4.9],
    [-22, 72, 110, 5.2],
    [-30, 60, 80, 3.1],
    [20, 80, 40, 0],
    [38, 70, 300, 0],
    [58, 84, 150, 0],
  ] as const;
  // A height of 0 marks a camel: `[-58, 78, 20, 5.4]` becomes a giraffe 5.4 m tall, `[20, 80, 40,
  // 0]` a camel, whose size is fixed.
  for (const [u, v, turn, tall] of animals) {
    const place = local.point(u, v);
    if (tall) giraffe(model, heroFrame(turn, place), lie(place), tall);
    else camel(model, heroFrame(turn, place), lie(place));
  }
  // The houses and nets share this one height, taken at the anchor. The walls start 4 m below it,
  // so that they still reach the ground where the slope falls away.
  const ground = lie([0, 0]);
  const stable = {
    foot: ground - 4,
    top: ground + 7,
    rise: 3.5,
    roof: 'gabled',
    wall: '#dcc69c',
    tile: '#6f7a62',
  } as const;
  model.house(local, [-60, -4, -28, 16], stable);
  model.house(local, [14, 0, 34, 16], { ...stable, top: ground + 4.5 });
  // The birds' great nets on their masts.
  for (const foot of [local.point(52, -14), local.point(76, -2)]) {
    const rim = circle(17, 12, ...foot).map(([x, y]): Spot => [x, y, ground + 1]);
    model.cone(rim, [...foot, ground + 19], '#9fb0a6');
    // The mast ends 2 m above the tip of the net, which is at 19 m.
    model.bar([...foot, ground + 10], [...foot, ground + 21], 0.5, STEEL);
  }
  return { id: 'zoo', name: 'Zoo', at, model, blocks: [], lod: 3500 };
}

function giraffe(model: Model, at: Frame, foot: number, tall: number): void {
  const [hide, back] = ['#d9a14e', '#b87a35'];
  // `up` is a share of the animal's height, while `u` and `v` are metres. With `tall` at 5.4 the
  // legs end at 0.42 × 5.4, about 2.3 m; a taller animal gets longer legs and neck but no longer
  // body.
  const spot = (u: number, v: number, up: number): Spot => [...at.point(u, v), foot + up * tall];
  for (const [u, v] of rectangle(0.6, 1.7)) model.bar(spot(u, v, 0), spot(u, v, 0.42), 0.2, hide);
  model.bar(spot(0, -1.1, 0.46), spot(0, 1.1, 0.55), 0.95, back);
  model.bar(spot(0, 0.9, 0.55), spot(0, 1.9, 0.96), 0.42, hide);
  model.bar(spot(0, 1.7, 1), spot(0, 2.6, 0.93), 0.36, back);
}

function camel(model: Model, at: Frame, foot: number): void {
  const hide = '#a67c4e';
  // Here `up` is in plain metres, unlike in `giraffe`.
  const spot = (u: number, v: number, up: number): Spot => [...at.point(u, v), foot + up];
  for (const [u, v] of rectangle(0.7, 1.8)) model.bar(spot(u, v, 0), spot(u, v, 1.6), 0.22, hide);
  model.bar(spot(0, -1.2, 1.7), spot(0, 1.2, 1.7), 0.9, hide);
  for (const v of [-0.5, 0.5]) model.bar(spot(0, v, 2), spot(0, v, 2.7), 0.5, hide);
  model.bar(spot(0, 1.2, 1.7), spot(0, 2, 2.6), 0.3, hide);
}

/** The song festival's stage: steps for many thousand singers under a silver crest that rises over the pines. */
function stage(at: Point): Hero {
  const model = new Model();
  const local = heroFrame(200);
  // Places a point on an arc about a centre 30 m in front of the anchor. `share` runs from 0 to 1
  // across 2.3 radians, and a larger `r` lies further back: at share 0.5, `r` 28 gives v = 2 and
  // `r` 66 gives v = -36.
  const spot = (r: number, share: number, u: number): Spot => {
    const angle = (share - 0.5) * 2.3;
    return [...local.point(r * Math.sin(angle), 30 - r * Math.cos(angle)), u];
  };
  const parts = 18;
  // An arch with a zigzag on it: 15 m at both ends, and 15 + 12 + 2.5 = 29.5 m at `k` 9, where the
  // odd step adds its 2.5.
  const crest = (k: number) => 15 + 12 * Math.sin((Math.PI * k) / parts) + 2.5 * (k % 2);
  for (let k = 0; k < parts; k++) {
    const [a, b] = [k / parts, (k + 1) / parts];
    const step = (r: number, u: number) => [spot(r, a, u), spot(r, b, u)] as const;
    // The steps climb from 0 to 13 m between radius 28 and 64. The eave lies 1 m outside the wall
    // and 2 m below its top, so no gap opens between the wall and the crest.
    const [front, back, wall, foot, eave] = [
      step(28, 0),
      step(64, 13),
      step(66, 14),
      step(66, -4),
      step(67, 12),
    ];
    // The height at `k + 1` is the next part's height at `k`, so neighbouring parts meet without a
    // step.
    const rim = [spot(46, a, crest(k)), spot(46, b, crest(k + 1))] as const;
    model.facet('#c9c3b4', front[0], back[0], back[1], front[1]);
    model.facet('#c3cbcc', foot[0], foot[1], wall[1], wall[0]);
    // The crest leans forward over the singers and is seen from both sides.
    model.facet(k % 2 ? STEEL : WHITE, eave[0], eave[1], rim[1], rim[0]);
    // The same four corners in reverse order, which turns this face the other way.
    model.facet('#d8dcda', rim[0], rim[1], eave[1], eave[0]);
  }
  return { id: 'song-stage', name: 'Song Festival Stage', at, model, blocks: [], lod: 6000, onHill: true };
}

/** Two banded chimneys far behind the flats. */
function powerStation(at: Point): Hero {
  const model = new Model();
  for (const x of [-45, 45]) {
    // Each entry is a radius and a height, with a colour where it changes; the last one, radius 0
    // at the same 97 m, closes the top.
    model.turned([x, 0], 12, [
      [5, -2, '#b7b1a6'],
      [4, 56, '#b3402f'],
      [3.8, 64, WHITE],
      [3.6, 72, '#b3402f'],
      [3.4, 80, WHITE],
      [3.2, 88, '#b3402f'],
      [3, 97, '#3c4248'],
      [0, 97],
    ]);
  }
  model.block(rectangle(130, 34, 0, -30), -2, 26, '#b9a48c', '#8a8f92');
  return { id: 'power-station', name: 'Power Station', at, model, blocks: [], lod: 9000, onHill: true };
}

function reedBed({ front, depth }: ReedBed, k: number): Hero {
  // The middle point of the front is the anchor, and the line is shifted to it below.
  const at = front[Math.floor(front.length / 2)]!;
  const model = new Model();
  const local = front.map(([x, y]): Point => [x - at[0], y - at[1]]);
  // Seeding with the place in the list gives each bed its own pattern, the same on each run.
  reeds(model, local, depth, mulberry32(k + 1));
  return { id: `reeds-${k + 1}`, name: 'Reeds', at, model, blocks: [], lod: 4000 };
}

/** The old pines along the park's shore, from one end to the other with the lake to the right. */
function pines(id: string, from: Point, to: Point, height: Height): Hero {
  const at: Point = [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2];
  const model = new Model();
  const rng = mulberry32(from[0] + 5000);
  // The frame starts at `from` and its `v` runs toward `to`, so negative `u` is the side away from
  // the lake.
  const shore = frame(from, (Math.atan2(to[0] - from[0], to[1] - from[1]) * 180) / Math.PI);
  const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
  for (let k = 0; k < 70; k++) {
    // One tree in each of 70 equal slots, at a random spot within the slot and up to 90 m inland.
    // This spreads them evenly without a visible row; for the first group a slot is about 9.4 m.
    const place = shore.point(-90 * rng(), ((k + rng()) * length) / 70);
    const foot = height(...place);
    // Leaves out spots in the water or barely above it, so there may be fewer than 70 trees. A
    // skipped spot draws no numbers for its tree, so a change in the ground also alters the trees
    // after it.
    if (foot > 0.2) pine(model, [place[0] - at[0], place[1] - at[1]], foot, 16 + 8 * rng(), rng);
  }
  return { id, name: 'Pines', at, model, blocks: [], lod: 3500 };
}
