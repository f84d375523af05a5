import { DataTexture, LinearFilter, LinearMipmapLinearFilter, RedFormat, RepeatWrapping } from 'three';
import { clamp, smooth } from '#base/numbers';
import { mulberry32 } from '#base/rng';

const SIDE = 128;
/** Cells along a side, from the coarsest noise to the finest; each is weaker by as much as it is finer. */
const OCTAVES = [8, 16, 32];
/** Values so many times the usual one reach black and white. */
const SPREAD = 2;

/** Soft noise that repeats without a seam. As a texture it costs phones less than sums of sines, and fades by itself where
 *  it would be finer than the pixels. */
export function makeNoise(): DataTexture {
  const texture = new DataTexture(noisePixels(), SIDE, SIDE, RedFormat);
  texture.wrapS = texture.wrapT = RepeatWrapping;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  texture.anisotropy = 4;
  texture.needsUpdate = true;
  return texture;
}

function noisePixels(): Uint8Array<ArrayBuffer> {
  const sum = new Float32Array(SIDE * SIDE);
  const draw = mulberry32(1);
  for (const cells of OCTAVES) {
    const lattice = Float32Array.from({ length: cells * cells }, () => draw() - 0.5);
    for (let i = 0; i < sum.length; i++) {
      const x = ((i % SIDE) * cells) / SIDE;
      const y = (Math.floor(i / SIDE) * cells) / SIDE;
      sum[i]! += valueAt(lattice, cells, x, y) / cells;
    }
  }
  const usual = Math.sqrt(sum.reduce((squares, value) => squares + value * value, 0) / sum.length);
  return Uint8Array.from(sum, (value) => 127.5 + 127.5 * clamp(value / (SPREAD * usual), -1, 1));
}

function valueAt(lattice: Float32Array, cells: number, x: number, y: number): number {
  const [left, top] = [Math.floor(x), Math.floor(y)];
  const at = (column: number, row: number) => lattice[(row % cells) * cells + (column % cells)]!;
  const right = smooth(0, 1, x - left);
  const upper = at(left, top) + (at(left + 1, top) - at(left, top)) * right;
  const lower = at(left, top + 1) + (at(left + 1, top + 1) - at(left, top + 1)) * right;
  return upper + (lower - upper) * smooth(0, 1, y - top);
}
