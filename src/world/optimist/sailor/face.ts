/*
 * Builds three small spheres, gives each a single colour through its vertices and merges them into
 * one geometry, so that one mesh can draw them all.
 */
import { type BufferGeometry, Color, Float32BufferAttribute, SphereGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { nq } from '../parts/cache';
import { INK, SKIN } from '../parts/palette';

const NOSE = { radius: 0.014, at: [-0.088, -0.01, 0] } as const;
const EYE = { radius: 0.0095, at: [-0.079, 0.012, 0.03] } as const;

/** Nose and eyes on the skull's −x side, coloured by their vertices. */
export function faceGeometry(q: number): BufferGeometry {
  const ball = (radius: number, x: number, y: number, z: number, color: number): BufferGeometry => {
    const geometry = new SphereGeometry(radius, nq(8, q), nq(6, q)).translate(x, y, z);
    // `Color` converts the palette's value to three's working colour space, which vertex colours
    // have to be in.
    const { r, g, b } = new Color(color);
    const colors = Array.from({ length: geometry.getAttribute('position').count }, () => [r, g, b]).flat();
    // Each ball needs this attribute: `mergeGeometries` fails when its inputs carry different
    // ones.
    return geometry.setAttribute('color', new Float32BufferAttribute(colors, 3));
  };
  const [x, y, z] = EYE.at;
  return mergeGeometries([
    ball(NOSE.radius, ...NOSE.at, SKIN),
    ball(EYE.radius, x, y, z, INK),
    ball(EYE.radius, x, y, -z, INK),
  ]);
}
