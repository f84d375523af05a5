import type { Material } from './gltf';
import { linear } from './shape';

export const COLORS = {
  white: 0xf4f7f7,
  deck: 0xe6ebea,
  grip: 0xc3cccd,
  grey: 0x8d999e,
  metal: 0xbcc5ca,
  dark: 0x2b363d,
  black: 0x171d21,
  wood: 0xb98a55,
  rope: 0x2f6f93,
  red: 0xd8402c,
  yellow: 0xf2c230,
  glass: 0x31464f,
  antifouling: 0x4c5a66,
};

export const CLOTH = {
  plain: 0xffffff,
  /** Every other panel, cut from the next roll. */
  next: 0xf0f4f4,
  patch: 0xc9d2d3,
  seam: 0x8fa0a6,
  tape: 0xc4cdce,
  batten: 0x62757d,
  window: 0x4f8297,
  ink: 0x1d3a4c,
};

const white = linear(0xffffff);

/** The names say what a boat's own colour does to them; the vertices hold all other colours. */
export const MATERIALS = {
  /** Leans toward the boat's colour; light grey, so that the colour stays strong. */
  hull: { name: 'hull_mat', color: linear(0xa8aeb1), roughness: 0.35 },
  /** Takes the boat's colour. */
  body: { name: 'body_mat', color: white, roughness: 0.55 },
  sail: {
    name: 'sail_mat',
    color: linear(0xf7f5f1),
    roughness: 0.8,
    emissive: [0.32, 0.31, 0.29],
    bothSides: true,
  },
  /** Keeps its colours on every boat. */
  fittings: { name: 'fittings_mat', color: white, roughness: 0.5 },
} satisfies Record<string, Material>;
