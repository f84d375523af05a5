import { BufferAttribute } from 'three';

/** The triangles of a line with two vertices a point, one on each side. */
export function strip(pieces: number): BufferAttribute {
  const corners = [0, 2, 1, 1, 2, 3];
  const indices = Uint16Array.from({ length: 6 * pieces }, (_, i) => 2 * Math.floor(i / 6) + corners[i % 6]!);
  return new BufferAttribute(indices, 1);
}
