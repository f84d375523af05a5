/*
 * Hands out the materials that boats share. Each one comes from the cache by its key, so asking
 * again yields the same instance, and a change to it shows on everything that uses it. Keys of
 * fixed looks are plain names, while those for hulls include the colour.
 */
import { MeshPhysicalMaterial, MeshStandardMaterial } from 'three';
import type { ColorLike } from '../types';
import { colorKey, mat, stdMat } from './cache';
import { INK } from './palette';

/** The materials without a boat's own colour. */
export function materials() {
  return {
    inside: mat(
      'inside',
      () => new MeshStandardMaterial({ color: 0xf1f5f4, roughness: 0.5, envMapIntensity: 1.1 }),
    ),
    wood: stdMat('wood', 0xc99a66, 0.45),
    ink: stdMat('ink', INK, 0.4),
    spar: mat('spar', () => new MeshStandardMaterial({ color: 0xd5dcdf, roughness: 0.28, metalness: 0.75 })),
    bag: stdMat('bag', 0xe8f2f6, 0.35),
    blade: mat('blade', () => new MeshPhysicalMaterial({ color: 0xf4fbfc, roughness: 0.25, clearcoat: 0.8 })),
    line: stdMat('line', 0x0a6c8f, 0.6),
  };
}

/** For parts of many colours in one mesh. */
export function vertexColours(): MeshStandardMaterial {
  return mat('vertex colours', () => new MeshStandardMaterial({ vertexColors: true, roughness: 0.5 }));
}

/** Polished gelcoat in a boat's colour. */
export function hullMaterial(color: ColorLike): MeshPhysicalMaterial {
  // The colour's value is in the key, so 'red' and 0xff0000 both find `hull 16711680`.
  return mat(
    `hull ${colorKey(color)}`,
    () =>
      new MeshPhysicalMaterial({
        color,
        roughness: 0.16,
        clearcoat: 1,
        clearcoatRoughness: 0.05,
        envMapIntensity: 1.35,
      }),
  );
}

/** The same seen from further off. */
export function plainHullMaterial(color: ColorLike): MeshStandardMaterial {
  // Needs a prefix other than `hull`, or the cache would return whichever material was made first
  // for that colour.
  return stdMat(`plain hull ${colorKey(color)}`, color, 0.3);
}
