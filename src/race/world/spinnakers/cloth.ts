import { BufferAttribute, BufferGeometry, Float32BufferAttribute } from 'three';

/** In the cloth's own units: how far its clews are off its middle, and its head behind them. */
export const CLEW = 0.85;
export const HEAD_AFT = 1.2;

/** A spinnaker in units of its own: head at y = 1, clews at y = −1, its belly toward +z. `nu` cells run across and `nt`
 *  from the head to the foot. */
export function spinnakerGeometry(nu = 12, nt = 16): BufferGeometry {
  const positions = new Float32Array((nt + 1) * (nu + 1) * 3);
  const places: number[] = [];
  const indices: number[] = [];
  let at = 0;
  for (let j = 0; j <= nt; j++) {
    const down = j / nt;
    const halfWidth = Math.sqrt(down) * (1 - (1 - CLEW) * down);
    const bulge = Math.sin(Math.PI * (0.05 + 0.9 * down)) ** 0.7;
    for (let i = 0; i <= nu; i++) {
      const u = (2 * i) / nu - 1;
      const inward = 1 - u * u;
      positions[at++] = u * halfWidth;
      positions[at++] = 1 - 2 * down + 0.1 * inward * down ** 6;
      positions[at++] = -HEAD_AFT * (1 - down) + inward ** 0.8 * bulge;
      places.push(i / nu, 1 - down);
    }
  }
  for (let j = 0; j < nt; j++) {
    for (let i = 0; i < nu; i++) {
      const a = j * (nu + 1) + i;
      const below = a + nu + 1;
      indices.push(a, below, a + 1, a + 1, below, below + 1);
    }
  }
  const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(places, 2));
  geometry.setIndex(indices);
  geometry.computeVertexNormals();
  return geometry;
}
