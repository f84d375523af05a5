import type { HouseStyle } from './town';

const CLAY = ['#8c4a38', '#7b4a3c', '#94543f', '#6f4238'];
const SHEET = ['#6f6a66', '#5f6670', '#7a6f66', '#58605a'];
const PAINTED = ['#e0b24f', '#7fa06b', '#b5773f', '#8f5a34', '#d9c9a0', '#6f8f9a', '#a8613f', '#e6dcc0'];
const PLASTER = ['#efe6cf', '#e6d3a8', '#e2c7a0', '#dcdcd2', '#d8b98f', '#e9dcc3', '#cfd2c4'];

/** Old wooden houses, their gables to the street. */
export const GABLE_HOUSES: HouseStyle = {
  front: [6.5, 8.5],
  depth: [11, 16],
  gap: [3, 8],
  setback: [7, 9],
  h: [3, 4.2],
  roofs: ['gabled'],
  walls: PAINTED,
  tops: [...SHEET, ...CLAY],
  empty: 0.07,
  sheds: 0.55,
};

export const COTTAGES: HouseStyle = {
  front: [9, 14],
  depth: [8, 11],
  gap: [8, 22],
  setback: [9, 15],
  h: [3, 5.6],
  roofs: ['gabled', 'gabled', 'hipped'],
  walls: [...PAINTED, ...PLASTER],
  tops: [...SHEET, ...CLAY],
  empty: 0.12,
  sheds: 0.5,
};

/** Summer villas of wood under tall trees, from about 1900. */
export const VILLAS: HouseStyle = {
  front: [11, 19],
  depth: [10, 15],
  gap: [16, 55],
  setback: [10, 17],
  h: [5, 8.5],
  roofs: ['gabled', 'hipped', 'hipped'],
  walls: ['#f1ecdc', '#e9dcb4', '#c9d6c0', '#d9c08a', '#bcd0d6', '#e6c9a6', '#a9754a', '#f4f1e8'],
  tops: [...SHEET, '#8c3f33', '#4f6a58', '#8a5a44'],
  empty: 0.2,
  sheds: 0.2,
};

export const FARMS: HouseStyle = {
  ...COTTAGES,
  front: [10, 18],
  gap: [35, 120],
  setback: [14, 34],
  empty: 0.25,
  sheds: 0.9,
};

/** Brick and plaster houses of a small town's main street. */
export const TOWN_HOUSES: HouseStyle = {
  front: [12, 22],
  depth: [9, 13],
  gap: [0.3, 7],
  setback: [7.5, 9],
  h: [5.5, 8.5],
  roofs: ['gabled', 'gabled', 'hipped'],
  walls: [...PLASTER, '#a5583f'],
  tops: CLAY,
  empty: 0.06,
  sheds: 0.35,
};

/** Slabs of flats from the later twentieth century. */
export const FLATS: HouseStyle = {
  front: [45, 85],
  depth: [12, 13.5],
  gap: [18, 35],
  setback: [18, 26],
  h: [14.5, 15.5],
  roofs: ['flat'],
  walls: ['#d6d1c4', '#c9bfae', '#dcd7cf', '#c4a58c'],
  tops: ['#8f8c86', '#9b9790'],
  empty: 0.08,
};

export const SHEDS_AND_HALLS: HouseStyle = {
  front: [35, 90],
  depth: [22, 45],
  gap: [12, 40],
  setback: [16, 28],
  h: [6.5, 11],
  roofs: ['flat', 'flat', 'gabled'],
  walls: ['#b9bcbc', '#a9b0b4', '#c9c3b6', '#97a3ad'],
  tops: ['#8a8f92', '#9aa0a2', '#77808a'],
  empty: 0.15,
};

/** Closed blocks of an old town: narrow fronts, steep roofs. */
export const OLD_BLOCKS: HouseStyle = {
  front: [9, 17],
  depth: [9.5, 13],
  gap: [0, 0],
  setback: [0.4, 1],
  h: [6, 9.5],
  roofs: ['gabled'],
  walls: [...PLASTER, '#b9805c', '#c9a27c'],
  tops: CLAY,
  empty: 0.05,
};

/** Blocks of flats round courtyards, four to six floors, about 1900. */
export const CITY_BLOCKS: HouseStyle = {
  front: [20, 34],
  depth: [12, 14.5],
  gap: [0, 0],
  setback: [0.5, 1.5],
  h: [15, 22],
  roofs: ['gabled', 'hipped', 'flat'],
  walls: [...PLASTER, '#c9b8a4', '#d8cbb5', '#b98e74'],
  tops: [...CLAY, ...SHEET, '#7a4a3a'],
  empty: 0.06,
};

const WARM = ['#efd9a8', '#e8c07f', '#e9b58a', '#d99a6c', '#f0e6d0', '#e3c9a4', '#dba98c', '#f2e2b8'];
const ROMAN_TILE = ['#b5714e', '#a9674a', '#bd8060', '#9d5f45'];

/** Plastered houses under flat-pitched tiles, close together round a harbour. */
export const ITALIAN_HOUSES: HouseStyle = {
  front: [10, 18],
  depth: [9, 13],
  gap: [0.5, 6],
  setback: [5, 7],
  h: [6.5, 11.5],
  roofs: ['hipped', 'gabled'],
  walls: WARM,
  tops: ROMAN_TILE,
  empty: 0.06,
};

export const ITALIAN_BLOCKS: HouseStyle = {
  ...ITALIAN_HOUSES,
  gap: [0, 0],
  setback: [0.4, 1],
  h: [8.5, 14],
};

/** Villas, small hotels and farms in their gardens. */
export const ITALIAN_VILLAS: HouseStyle = {
  ...ITALIAN_HOUSES,
  front: [13, 26],
  depth: [10, 15],
  gap: [12, 45],
  setback: [10, 20],
  h: [6, 10.5],
  empty: 0.2,
};
