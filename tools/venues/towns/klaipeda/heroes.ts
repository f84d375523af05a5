import { heroFrame, Model, type Openings } from '../../model';
import type { Hero } from '../../pack';
import { circle, frame, type Point, rectangle } from '../../plane';
import { gantryCrane, lighthouse, mole, moleOutline, ship, slewingCrane } from '../../seamarks';
import type { Building } from '../../town';

const MOLE_HALF = 6;
const GLASS: Openings = { colour: '#33424f', w: 2.2, h: 1.9, every: 3.6, sills: [] };

/** From the land to the heads that make the harbour's gate. */
const NORTH_MOLE: Point[] = [
  [770, 1540],
  [420, 1700],
  [60, 1850],
  [-300, 1960],
  [-480, 1975],
];
const SOUTH_MOLE: Point[] = [
  [950, 850],
  [620, 1130],
  [240, 1360],
  [-160, 1500],
  [-420, 1560],
];

export function klaipedaHeroes(): Hero[] {
  return [
    moleHero('north-mole', 'North Mole', NORTH_MOLE, ['#a33227', '#f1efe8']),
    moleHero('south-mole', 'South Mole', SOUTH_MOLE, ['#2f7a4a', '#f1efe8']),
    coastLight(),
    seaFort(),
    harbour(),
    highRises(),
    peaceChurch(),
  ];
}

function moleHero(id: string, name: string, line: Point[], bands: string[]): Hero {
  const at = line[2]!;
  const model = new Model();
  const local = line.map(([x, y]): Point => [x - at[0], y - at[1]]);
  mole(model, local, MOLE_HALF, 2.8);
  const head = local[local.length - 1]!;
  model.turned(head, 16, [
    [13, -1.5, '#8b877f'],
    [9, 3, '#c3bdb0'],
    [0, 3],
  ]);
  lighthouse(model, head, 3, 14, 1.9, bands);
  const solid = [moleOutline(line, MOLE_HALF + 2.5), circle(12, 12, ...line[line.length - 1]!)];
  return { id, name, at, model, blocks: [], lod: 9000, solid };
}

/** The town's own light, red and white among the pines. */
function coastLight(): Hero {
  const at: Point = [1180, 1880];
  const model = new Model();
  lighthouse(model, [0, 0], -2, 46, 4.6, ['#f1efe8', '#b3352a']);
  const block: Building = {
    kind: 'ordinary',
    h: 40,
    roof: 'cone',
    rh: 5,
    wall: '#d98a80',
    top: '#a33227',
    rings: [circle(4, 10, ...at)],
  };
  return { id: 'coast-light', name: 'Coast Light', at, model, blocks: [block], lod: 7000, onHill: true };
}

/** The round redoubt at the spit's tip, a sea museum now. */
function seaFort(): Hero {
  const at: Point = [1130, 560];
  const model = new Model();
  const brick = '#a5603f';
  model.turned([0, 0], 28, [
    [74, -1, '#7f9a5c'],
    [62, 7],
    [52, 7],
    [46, 0.5, '#c8c0ac'],
    [31, 0.5, brick],
    [31, 8.5, '#8a8f8a'],
    [33, 8.5],
    [22, 13],
    [10, 13, '#9fb4bd'],
    [0, 16],
  ]);
  const ring = circle(31.1, 28);
  ring.forEach((a, k) => {
    const b = ring[(k + 1) % ring.length]!;
    model.openings(a, b, 0, { colour: '#3a2c26', w: 2.4, h: 3.2, every: 9, sills: [2.6], pointed: true });
  });
  const block: Building = {
    kind: 'ordinary',
    h: 8.5,
    roof: 'cone',
    rh: 6,
    wall: brick,
    rings: [circle(31, 20, ...at)],
  };
  return { id: 'sea-fort', name: 'Sea Fort', at, model, blocks: [block], lod: 4500 };
}

/** The quays' cranes and two ships alongside. */
function harbour(): Hero {
  const at: Point = [2900, -1500];
  const model = new Model();
  const local = ([x, y]: Point): Point => [x - at[0], y - at[1]];
  const cranes: [Point, number, string][] = [
    [[3182, -1960], 262, '#2f6fa8'],
    [[3205, -2060], 262, '#2f6fa8'],
    [[3228, -2160], 262, '#d0d3d2'],
    [[3258, -2300], 260, '#c24a32'],
    [[3282, -2400], 260, '#c24a32'],
  ];
  for (const [place, bearing, colour] of cranes) gantryCrane(model, heroFrame(bearing, local(place)), colour);
  const slewing: [Point, number][] = [
    [[2400, 90], 235],
    [[2340, 165], 228],
    [[2270, 250], 240],
    [[2205, 340], 230],
    [[3080, -1420], 262],
    [[3100, -1520], 255],
  ];
  for (const [place, bearing] of slewing) slewingCrane(model, heroFrame(bearing, local(place)), '#d99a2b');
  const boxes = ['#a33f2f', '#2f6fa8', '#d0a23a', '#4f7f5a', '#8f959a', '#2f6fa8', '#a33f2f', '#d0d3d2'];
  const ships: [Point, number, number, string, string[]][] = [
    [[3135, -2020], 168, 175, '#23415f', boxes],
    [[2255, 195], 141, 135, '#3d4a44', []],
  ];
  for (const [place, bearing, length, hull, cargo] of ships) {
    ship(model, heroFrame(bearing, local(place)), length, hull, cargo);
  }
  const solid = ships.map(([place, bearing, length]) =>
    frame(place, bearing).ring(rectangle(length * 0.15, length)),
  );
  return { id: 'harbour-cranes', name: 'Harbour', at, model, blocks: [], lod: 9000, solid };
}

function highRises(): Hero {
  const at: Point = [3330, -380];
  const model = new Model();
  const towers: [Point, number, number, number, string][] = [
    [[3300, -350], 20, 26, 74, '#c9cdcf'],
    [[3372, -330], 20, 22, 82, '#b9a48c'],
    [[3560, 60], 22, 22, 110, '#a9c3cf'],
  ];
  const blocks: Building[] = [];
  for (const [place, w, d, height, colour] of towers) {
    const ring = frame(place, 12).ring(rectangle(w, d));
    const floors = Array.from({ length: Math.floor(height / 3.4) - 1 }, (_, k) => 3 + k * 3.4);
    const own = ring.map(([x, y]): Point => [x - at[0], y - at[1]]);
    model.block(own, -2, height, colour, '#8f9498', { ...GLASS, sills: floors });
    blocks.push({ kind: 'ordinary', h: height, roof: 'flat', wall: colour, top: '#8f9498', rings: [ring] });
  }
  return { id: 'high-rises', name: 'Towers by the River', at, model, blocks, lod: 7000, onHill: true };
}

/** A white modern church with a tall free tower. */
function peaceChurch(): Hero {
  const at: Point = [3720, -1010];
  const model = new Model();
  const white = '#eeece4';
  const local = heroFrame(70);
  const hall = { foot: -2, top: 11, rise: 7, roof: 'gabled', wall: white, tile: '#7c7f80' } as const;
  model.house(local, [-11, -20, 11, 20], {
    ...hall,
    openings: { ...GLASS, w: 1.2, h: 6, every: 5, sills: [4] },
  });
  const tower = local.ring(rectangle(7, 7, 0, -26));
  model.walls(tower, -2, 41, white, { ...GLASS, w: 3.4, h: 4, every: 9, sills: [36] });
  model.spire(tower, 41, 5, '#8a8f92', 0.3);
  const world = frame(at, 70);
  const part = (ring: Point[], h: number, roof: Building['roof'], rh: number): Building => ({
    kind: 'church',
    h,
    roof,
    rh,
    wall: white,
    anchor: at,
    rings: [world.ring(ring)],
  });
  const blocks = [
    part(rectangle(22, 40), 11, 'gabled', 7),
    part(rectangle(7, 7, 0, -26), 41, 'pyramidal', 5),
  ];
  return { id: 'peace-church', name: 'Church of Peace', at, model, blocks, lod: 6000, onHill: true };
}
