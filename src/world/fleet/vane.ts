/*
 * Builds a masthead vane as one mesh: post, rod, cone tip and tail plate are merged, with their
 * colours stored per vertex so that a single material paints them all.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

const GREY = 0x222222;
const RED = 0xff3b1f;

/**
 * Made at the first call and then used by every vane, so a change to either, or disposing of it,
 * concerns them all.
 */
let shared: { shape: BufferGeometry; paint: MeshBasicMaterial } | null = null;

/** The wind vane at a masthead; its +z points into the wind. */
export function makeVane(): Group {
  shared ??= {
    shape: vaneShape(),
    paint: new MeshBasicMaterial({ vertexColors: true, side: DoubleSide }),
  };
  return new Group().add(new Mesh(shared.shape, shared.paint));
}

/**
 * The cone is turned from +y to +z, which puts its tip at z = 0.19 + 0.04 = 0.23.
 */
function vaneShape(): BufferGeometry {
  const pieces = [
    painted(new CylinderGeometry(0.01, 0.01, 0.18, 4).translate(0, 0.09, 0), GREY),
    painted(new BoxGeometry(0.012, 0.012, 0.42).translate(0, 0.17, -0.05), GREY),
    painted(new ConeGeometry(0.03, 0.08, 6).rotateX(Math.PI / 2).translate(0, 0.17, 0.19), RED),
    painted(new PlaneGeometry(0.1, 0.07).rotateY(Math.PI / 2).translate(0, 0.17, -0.24), RED),
  ];
  return mergeGeometries(pieces)!;
}

/**
 * Merging needs the same attributes on each piece, so all must pass through here.
 */
function painted(piece: BufferGeometry, hex: number): BufferGeometry {
  const { r, g, b } = new Color(hex);
  const colors = Array.from({ length: piece.getAttribute('position').count }, () => [r, g, b]).flat();
  return piece.setAttribute('color', new Float32BufferAttribute(colors, 3));
}
