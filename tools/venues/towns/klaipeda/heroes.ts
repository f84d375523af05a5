/*
 * Lists the landmarks of the port and its town. Most are only measurements handed to shared
 * builders for moles, lights, towers, churches and harbours. The sea fort is modelled here by
 * hand, because it is a round body inside an earth bank. Positions passed to the builders are in
 * the venue's metres, while the fort's model is drawn about its own centre.
 */
import { Model } from '../../model';
import type { Hero } from '../../pack';
import { circle, path } from '../../plane';
import { churchSight, harbourSight, highRiseSight, lighthouseSight, moleSight } from '../../sights';
import type { Building } from '../../town';

/** From the land to the heads that make the harbour's gate. */
const NORTH_MOLE = path('770 1540, 420 1700, 60 1850, -300 1960, -480 1975');
const SOUTH_MOLE = path('950 850, 620 1130, 240 1360, -160 1500, -420 1560');

const WHITE = '#f1efe8';
/**
 * Colours for the boxes on a ship's deck; the ship that is given an empty list carries none.
 */
const BOXES = ['#a33f2f', '#2f6fa8', '#d0a23a', '#4f7f5a', '#8f959a', '#2f6fa8', '#a33f2f', '#d0d3d2'];

export function klaipedaHeroes(): Hero[] {
  return [
    moleSight({ id: 'north-mole', name: 'North Mole' }, NORTH_MOLE, ['#a33227', WHITE]),
    moleSight({ id: 'south-mole', name: 'South Mole' }, SOUTH_MOLE, ['#2f7a4a', WHITE]),
    // The town's own light, red and white among the pines.
    lighthouseSight({ id: 'coast-light', name: 'Coast Light' }, [1180, 1880], {
      height: 46,
      r: 4.6,
      bands: [WHITE, '#b3352a'],
      plain: '#d98a80',
    }),
    seaFort(),
    harbour(),
    highRiseSight(
      { id: 'high-rises', name: 'Towers by the River' },
      [3330, -380],
      [
        [[3300, -350], 20, 26, 74, '#c9cdcf'],
        [[3372, -330], 20, 22, 82, '#b9a48c'],
        [[3560, 60], 22, 22, 110, '#a9c3cf'],
      ],
      12,
    ),
    // White and modern, with a tall free tower.
    churchSight({ id: 'peace-church', name: 'Church of Peace' }, [3720, -1010], 70, {
      nave: { w: 22, d: 40, h: 11, rise: 7, windows: { h: 6 } },
      tower: { w: 7, v: -26, h: 41, spire: 5, bells: { w: 3.4, h: 4, sills: [36] } },
      wall: '#eeece4',
      tile: '#7c7f80',
      spire: '#8a8f92',
    }),
  ];
}

/** The round redoubt at the spit's tip, a sea museum now. */
function seaFort(): Hero {
  const at: [number, number] = [1130, 560];
  const model = new Model();
  const brick = '#a5603f';
  // The profile runs from the outside inward as radius and height: a bank up to 7 m, down to a
  // court at 0.5 m, then the wall at radius 31 up to 8.5 m and the roof over it.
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
  // Lies 0.1 m outside the wall and has the same 28 sides, so the openings are not buried in the
  // brick.
  const ring = circle(31.1, 28);
  ring.forEach((a, k) => {
    const b = ring[(k + 1) % ring.length]!;
    model.openings(a, b, 0, { colour: '#3a2c26', w: 2.4, h: 3.2, every: 9, sills: [2.6], pointed: true });
  });
  // The rings are in the venue's metres, hence the circle about `at`, while the model above is
  // centred on zero. Radius and height repeat those of the wall, so a change to one belongs in
  // both.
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

/**
 * The ship at 168 degrees lies almost square to the gantries beside it at 262, and the one at 141
 * likewise to its slewing cranes.
 */
function harbour(): Hero {
  return harbourSight({ id: 'harbour-cranes', name: 'Harbour' }, [2900, -1500], {
    gantries: [
      [[3182, -1960], 262, '#2f6fa8'],
      [[3205, -2060], 262, '#2f6fa8'],
      [[3228, -2160], 262, '#d0d3d2'],
      [[3258, -2300], 260, '#c24a32'],
      [[3282, -2400], 260, '#c24a32'],
    ],
    slewing: [
      [[2400, 90], 235],
      [[2340, 165], 228],
      [[2270, 250], 240],
      [[2205, 340], 230],
      [[3080, -1420], 262],
      [[3100, -1520], 255],
    ],
    ships: [
      [[3135, -2020], 168, 175, '#23415f', BOXES],
      [[2255, 195], 141, 135, '#3d4a44', []],
    ],
  });
}
