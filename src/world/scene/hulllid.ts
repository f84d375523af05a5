import { BufferGeometry, Float32BufferAttribute, Mesh, MeshBasicMaterial } from 'three';
import { DRAW_ORDER } from './draworder';

type Vec3 = [x: number, y: number, z: number];

/** Corners closer along the hull than this belong to one section, metres. */
const SECTION = 0.001;

const material = new MeshBasicMaterial({ colorWrite: false });
const lids = new WeakMap<BufferGeometry, BufferGeometry>();

/** Keeps the sea out of an open hull: a lid from gunwale to gunwale that cannot be seen, but hides the water. It
 *  belongs beside the hull's mesh, in the same frame (+z to the bow). */
export function makeHullLid(hull: BufferGeometry): Mesh {
  let geometry = lids.get(hull);
  if (!geometry) {
    geometry = lidGeometry(hull);
    lids.set(hull, geometry);
  }
  const lid = new Mesh(geometry, material);
  lid.name = 'lid';
  lid.renderOrder = DRAW_ORDER.hullLid;
  return lid;
}

/** Spans the highest points of the hull's sections, facing up. */
function lidGeometry(hull: BufferGeometry): BufferGeometry {
  const edge = sheerLine(hull);
  const corners: number[] = [];
  for (let i = 1; i < edge.length; i++) {
    const [aft, fore] = [edge[i - 1]!, edge[i]!];
    const [aftStarboard, foreStarboard] = [mirrored(aft), mirrored(fore)];
    corners.push(...aftStarboard, ...fore, ...aft, ...aftStarboard, ...foreStarboard, ...fore);
  }
  return new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3));
}

/** The hull's upper edge on its port side, from the stern to the bow. */
function sheerLine(hull: BufferGeometry): Vec3[] {
  const points = hull.getAttribute('position');
  const sections = new Map<number, Vec3>();
  for (let i = 0; i < points.count; i++) {
    const point: Vec3 = [points.getX(i), points.getY(i), points.getZ(i)];
    const section = Math.round(point[2] / SECTION);
    const top = sections.get(section);
    const isTop = !top || point[1] > top[1] || (point[1] === top[1] && point[0] > top[0]);
    if (isTop && point[0] >= 0) sections.set(section, point);
  }
  return [...sections.values()].sort((a, b) => a[2] - b[2]);
}

function mirrored([x, y, z]: Vec3): Vec3 {
  return [-x, y, z];
}
