import { BufferAttribute, BufferGeometry, DynamicDrawUsage, type Object3D, Sphere, Vector3 } from 'three';
import { fitRod } from '../parts/rod';
import { BESIDE_SPARS, bellyShape, LUFF_OVERLAP, SAIL, sailCamber, sailChord, sailYZ } from './plan';

/** Columns from luff to leech and rows from foot to head. */
export const NU = 15;
export const NV = 13;

/** Around the sail on either side, in the pivot's frame. */
const BOUNDS = { centre: [0, 1.65, -1], radius: 2 } as const;

const TWIST = { slack: 0.16, byFill: -0.08, byGust: 0.05, power: 1.2 };
/** The leech flutters aft of this share of the chord, most between its ends, which boom and sprit hold. */
const FLUTTER = { from: 0.72, size: 0.11 };

/** By vertex: the flat cloth as (y, z), and the belly for a camber of 1. By row: the chord. */
const FLAT = new Float32Array(NU * NV * 2);
const BELLY = new Float32Array(NU * NV);
const CHORDS = new Float32Array(NV);
for (let j = 0; j < NV; j++) {
  CHORDS[j] = sailChord(j / (NV - 1));
  for (let i = 0; i < NU; i++) {
    FLAT.set(sailYZ(i / (NU - 1), j / (NV - 1)), (j * NU + i) * 2);
    BELLY[j * NU + i] = bellyShape(i / (NU - 1), j / (NV - 1));
  }
  FLAT[j * NU * 2 + 1]! += LUFF_OVERLAP;
}

const SPRIT_FOOT = new Vector3(...SAIL.SPRIT_FOOT);
const scratchPeak = new Vector3();

/** One boat's cloth, to be given its shape. */
export function buildSailGeometry(): BufferGeometry {
  const uv = new Float32Array(NU * NV * 2);
  const index: number[] = [];
  for (let j = 0; j < NV; j++) {
    for (let i = 0; i < NU; i++) {
      const a = j * NU + i;
      uv[a * 2] = i / (NU - 1);
      uv[a * 2 + 1] = j / (NV - 1);
      if (i < NU - 1 && j < NV - 1) index.push(a, a + 1, a + NU, a + 1, a + NU + 1, a + NU);
    }
  }
  const geometry = new BufferGeometry();
  const movable = () => new BufferAttribute(new Float32Array(NU * NV * 3), 3).setUsage(DynamicDrawUsage);
  geometry.setAttribute('position', movable());
  geometry.setAttribute('normal', movable());
  geometry.setAttribute('uv', new BufferAttribute(uv, 2));
  geometry.setIndex(index);
  geometry.boundingSphere = new Sphere(new Vector3(...BOUNDS.centre), BOUNDS.radius);
  return geometry;
}

/**
 * Gives the cloth its shape: `fill` 0 slack to 1 powered up, `side` +1 with the boom to starboard, `flutter`
 * the leech's unrest at `t` seconds, `gust` −1..1.
 */
export function shapeSail(
  geometry: BufferGeometry,
  fill: number,
  side: number,
  flutter: number,
  t: number,
  gust = 0,
): void {
  const position = geometry.getAttribute('position') as BufferAttribute;
  const points = position.array as Float32Array;
  const twist = (TWIST.slack + TWIST.byFill * fill + TWIST.byGust * Math.max(0, gust)) * side;
  const camber = sailCamber(fill);
  const tackZ = SAIL.TACK[2];
  for (let j = 0; j < NV; j++) {
    const v = j / (NV - 1);
    const chord = CHORDS[j]!;
    const rowTwist = twist * v ** TWIST.power;
    const rowFlutter = flutter * FLUTTER.size * chord * Math.sin(Math.PI * v);
    const cos = Math.cos(rowTwist);
    const sin = Math.sin(rowTwist);
    for (let i = 0; i < NU; i++) {
      const u = i / (NU - 1);
      const vertex = j * NU + i;
      let x = -side * (BESIDE_SPARS + camber * BELLY[vertex]!);
      if (u > FLUTTER.from) {
        x += Math.sin(17 * t + 9 * v + 4 * u) * rowFlutter * (u - FLUTTER.from);
      }
      const aft = FLAT[vertex * 2 + 1]! - tackZ;
      points[vertex * 3] = x * cos + aft * sin;
      points[vertex * 3 + 1] = FLAT[vertex * 2]!;
      points[vertex * 3 + 2] = tackZ - x * sin + aft * cos;
    }
  }
  position.needsUpdate = true;
  updateNormals(points, geometry.getAttribute('normal') as BufferAttribute);
}

/** Leans the sprit to where the cloth, as it is shaped now, has its peak. */
export function fitSprit(sprit: Object3D, cloth: BufferGeometry, side: number): void {
  scratchPeak.fromBufferAttribute(cloth.getAttribute('position'), NU * NV - 1);
  scratchPeak.x += side * BESIDE_SPARS;
  fitRod(sprit, SPRIT_FOOT, scratchPeak);
}

/** From each vertex's neighbours on the grid; the general helper would allocate on every call. */
function updateNormals(points: Float32Array, normal: BufferAttribute): void {
  const normals = normal.array as Float32Array;
  for (let j = 0; j < NV; j++) {
    for (let i = 0; i < NU; i++) {
      const vertex = (j * NU + i) * 3;
      const fore = (j * NU + Math.max(0, i - 1)) * 3;
      const aft = (j * NU + Math.min(NU - 1, i + 1)) * 3;
      const below = (Math.max(0, j - 1) * NU + i) * 3;
      const above = (Math.min(NV - 1, j + 1) * NU + i) * 3;
      const ux = points[aft]! - points[fore]!;
      const uy = points[aft + 1]! - points[fore + 1]!;
      const uz = points[aft + 2]! - points[fore + 2]!;
      const vx = points[above]! - points[below]!;
      const vy = points[above + 1]! - points[below + 1]!;
      const vz = points[above + 2]! - points[below + 2]!;
      const x = uy * vz - uz * vy;
      const y = uz * vx - ux * vz;
      const z = ux * vy - uy * vx;
      const length = Math.sqrt(x * x + y * y + z * z) || 1;
      normals[vertex] = x / length;
      normals[vertex + 1] = y / length;
      normals[vertex + 2] = z / length;
    }
  }
  normal.needsUpdate = true;
}
