import { smooth } from '#base/numbers';

/** Smooth noise that depends on the place alone, so that a shore or a hill never changes between builds. */
export function noise(x: number, y: number, seed: number): number {
  const i = Math.floor(x);
  const j = Math.floor(y);
  const fx = smooth(0, 1, x - i);
  const fy = smooth(0, 1, y - j);
  const south = lattice(i, j, seed) * (1 - fx) + lattice(i + 1, j, seed) * fx;
  const north = lattice(i, j + 1, seed) * (1 - fx) + lattice(i + 1, j + 1, seed) * fx;
  return south * (1 - fy) + north * fy;
}

/** Three octaves of noise with the largest features `size` metres across, about -1 to 1. */
export function rough(x: number, y: number, size: number, seed: number): number {
  return (
    noise(x / size, y / size, seed) * 0.6 +
    noise((x / size) * 2.1, (y / size) * 2.1, seed + 1) * 0.28 +
    noise((x / size) * 4.3, (y / size) * 4.3, seed + 2) * 0.12
  );
}

function lattice(i: number, j: number, seed: number): number {
  let hash = Math.imul(i, 0x27d4eb2d) ^ Math.imul(j, 0x165667b1) ^ Math.imul(seed, 0x9e3779b1);
  hash = Math.imul(hash ^ (hash >>> 15), 0x85ebca6b);
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2147483648 - 1;
}
