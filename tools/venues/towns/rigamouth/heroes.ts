/*
 * Builds the landmarks at the river mouth: moles, a lighthouse, harbour scenes, and three heroes
 * modelled here. The sights from the shared module take their positions in the venue's own metres,
 * whereas pilots, fortress and oilTanks model around their anchor and use the venue's metres for
 * the block outlines alone.
 */
import { heroFrame, Model } from '../../model';
import type { Hero } from '../../pack';
import { box, circle, frame, type Point, path, rectangle } from '../../plane';
import { harbourSight, lighthouseSight, moleSight } from '../../sights';
import type { Building } from '../../town';

/**
 * Both moles are listed from the land outwards. Their first points lie some 70 to 100 m behind the
 * coast line, so the moles stay joined to the shore.
 */
const EAST_MOLE = path('1320 -230, 1220 100, 1080 450, 920 780, 770 990');
const WEST_MOLE = path('720 -580, 660 -300, 570 50, 450 400, 350 630');

const [WHITE, BLACK, BLUE, GREY] = ['#f1efe8', '#2b2d30', '#2f6fa8', '#d0d3d2'];
const BOXES = ['#a33f2f', BLUE, '#d0a23a', '#4f7f5a', '#8f959a', BLUE, '#a33f2f', GREY];

export function rigaMouthHeroes(): Hero[] {
  // Berths follow the quay lines of the venue: the first ship's bearing of 149 is that of the quay
  // it lies at, and the gantries at 59 stand square to it. Moving a quay means moving its cranes
  // and ships as well.
  return [
    moleSight({ id: 'east-mole', name: 'East Mole' }, EAST_MOLE, ['#a33227', WHITE]),
    moleSight({ id: 'west-mole', name: 'West Mole' }, WEST_MOLE, ['#2f7a4a', WHITE]),
    lighthouseSight({ id: 'river-light', name: 'Daugavgrīva Lighthouse' }, [590, -700], {
      height: 37,
      r: 4,
      bands: [BLACK, BLACK, WHITE, WHITE, BLACK, BLACK],
      plain: '#6b6c6c',
    }),
    pilots(),
    fortress(),
    oilTanks(),
    harbourSight({ id: 'harbour-cranes', name: 'Harbour' }, [1350, -1450], {
      gantries: [
        [[1008, -1087], 59, BLUE],
        [[1055, -1165], 59, BLUE],
        [[1101, -1242], 59, GREY],
        [[1147, -1319], 59, GREY],
      ],
      slewing: [
        [[1301, -1543], 48],
        [[1362, -1610], 62],
        [[1422, -1677], 40],
        [[1483, -1743], 48],
        [[3205, -2375], 213],
        [[3290, -2430], 225],
      ],
      ships: [
        [[1098, -1198], 149, 170, '#23415f', BOXES],
        [[1406, -1630], 138, 140, '#3d4a44', []],
      ],
    }),
    // At anchor until a berth is free, their bows to the usual wind.
    harbourSight({ id: 'roads', name: 'Roads' }, [1500, 1500], {
      ships: [
        [[1500, 1500], 235, 140, '#7d2f28', []],
        [[2850, 1700], 230, 165, '#2c3f57', []],
        [[-1200, 1400], 240, 120, '#3c5a46', []],
      ],
    }),
  ];
}

/** The port's watch: a white shaft with a cabin of glass, above the pilots' yellow house. */
function pilots(): Hero {
  const at: Point = [1480, -350];
  const [yellow, roof] = ['#d9b64a', '#77808a'];
  // One box serves both versions, through heroFrame for the model and through frame for the block.
  // It starts 5 m from the axis, clear of the shaft's radius of 3.6.
  const house = box(5, -9, 15, 15);
  const model = new Model();
  model.turned([0, 0], 12, [
    [3.6, -2, WHITE],
    [3, 33, '#8f9599'],
    [5.6, 35, '#3f5666'],
    [6.8, 39.5, WHITE],
    [7, 40.5],
    [0, 41.5],
  ]);
  model.bar([0, 0, 41], [0, 0, 53], 0.4, '#a33227');
  const windows = { colour: '#33424f', w: 1.6, h: 1.4, every: 3, sills: [3.6, 6.8] };
  model.block(heroFrame(60).ring(house), -2, 8, yellow, roof, windows);
  const blocks: Building[] = [
    { kind: 'ordinary', h: 41, roof: 'flat', wall: WHITE, rings: [circle(3.4, 8, ...at)] },
    { kind: 'ordinary', h: 8, roof: 'flat', wall: yellow, top: roof, rings: [frame(at, 60).ring(house)] },
  ];
  return { id: 'pilots', name: 'Pilots’ Tower', at, model, blocks, lod: 7000, onHill: true };
}

/** Grass ramparts with five bastions round old barracks, between the river and its side arm. */
function fortress(): Hero {
  const at: Point = [1210, -2210];
  const model = new Model();
  const [grass, brick] = ['#7f9a5c', '#a5603f'];
  // A five-sided ring: up the brick face, over a flat crest between 128 and 116, then down inside.
  // The last radius is 100 instead of 0, which leaves the middle open for the barracks.
  model.turned([0, 0], 5, [
    [140, -1, brick],
    [138, 4, grass],
    [128, 9],
    [116, 9],
    [100, 0.5],
  ]);
  for (let k = 0; k < 5; k++) {
    const corner = (k * 2 * Math.PI) / 5;
    // The bastions top out at 9.5, half a metre above the rampart's crest, so the overlapping flat
    // tops don't share a plane.
    model.turned([128 * Math.cos(corner), 128 * Math.sin(corner)], 4, [
      [34, -1, brick],
      [32, 4, grass],
      [24, 9.5],
      [0, 9.5],
    ]);
  }
  const windows = { colour: '#3a3330', w: 1.2, h: 1.8, every: 4, sills: [3, 6.6] };
  const house = { foot: -1, top: 9, rise: 5, roof: 'hipped', wall: '#d8c38f', tile: '#8c4a38' } as const;
  // The callback does two jobs, adding each barrack to the model and returning its block. The
  // ramparts themselves get no block.
  const blocks = [-34, 34].map((u): Building => {
    model.house(heroFrame(20), [u - 6, -45, u + 6, 45], { ...house, openings: windows });
    const ring = frame(at, 20).ring(rectangle(12, 90, u));
    return {
      kind: 'ordinary',
      h: 9,
      roof: 'hipped',
      rh: 5,
      wall: house.wall,
      top: house.tile,
      rings: [ring],
    };
  });
  return { id: 'fortress', name: 'Daugavgrīva Fortress', at, model, blocks, lod: 6000 };
}

function oilTanks(): Hero {
  const at: Point = [730, -1450];
  const model = new Model();
  // The path serves as a plain list of centres. The closest two are about 47 m apart, which leaves
  // 9 m between tanks of radius 19.
  for (const [x, y] of path('-60 40, -12 52, -75 -8, -28 4, 18 14, -42 -44')) {
    model.turned([x, y], 18, [
      [19, -1, WHITE],
      [19, 16, '#d3d4cf'],
      [0, 18],
    ]);
  }
  return { id: 'oil-tanks', name: 'Oil Tanks', at, model, blocks: [], lod: 9000 };
}
