import { type BufferGeometry, Color, type Material, MeshStandardMaterial } from 'three';
import { withSkyFill } from '../../materials/skyfill';
import type { ColorLike } from '../types';

/** What all boats of the page share. Nothing in here is ever released. */
const geometries = new Map<string, BufferGeometry>();
const materials = new Map<string, Material>();

const VEST_ROUGHNESS = 0.45;

const scratchColor = new Color();

export function geo<T extends BufferGeometry>(key: string, make: () => T): T {
  return shared(geometries as Map<string, T>, key, make);
}

export function mat<T extends Material>(key: string, make: () => T): T {
  return shared(materials as Map<string, T>, key, () => withSkyFill(make()));
}

/** A colour's 24-bit value, however the colour is given. */
export function colorKey(color: ColorLike): number {
  return scratchColor.set(color).getHex();
}

export function stdMat(key: string, color: ColorLike, roughness: number): MeshStandardMaterial {
  return mat(key, () => new MeshStandardMaterial({ color, roughness }));
}

/** The buoyancy aid's. */
export function vestMat(color: ColorLike): MeshStandardMaterial {
  return stdMat(`vest ${colorKey(color)}`, color, VEST_ROUGHNESS);
}

/** A segment count at a level of detail. */
export function nq(count: number, q: number): number {
  return q === 1 ? count : Math.max(3, Math.round(count * q));
}

function shared<T>(store: Map<string, T>, key: string, make: () => T): T {
  let thing = store.get(key);
  if (!thing) {
    thing = make();
    store.set(key, thing);
  }
  return thing;
}
