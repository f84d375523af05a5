/*
 * Builds a dinghy in code from two small triangle shapes and a thin cylinder. The hull's frame has
 * +z at the bow, +x to port and y = 0 at the waterline. Both `hullShape` and `sailShape` hand bare
 * corner lists to `shapeOf`, and `makeStandIn` gives each part a material of its own and names the
 * mast and the sail.
 */
import {
  BufferGeometry,
  CylinderGeometry,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshStandardMaterial,
} from 'three';

/** A dinghy's size, metres. */
const HULL = { length: 2.4, beam: 1.1, depth: 0.4, draught: 0.1 };
const RIG = { height: 2.3, radius: 0.02, forward: 0.6, boom: 1.9, boomHeight: 0.7 };

/** A plain dinghy out of a few triangles, for as long as no model has come: hull, mast and sail. */
export function makeStandIn(): Group {
  const mast = new Mesh(
    new CylinderGeometry(RIG.radius, RIG.radius, RIG.height, 5).translate(0, RIG.height / 2, 0),
    painted('spar_mat'),
  );
  mast.position.z = RIG.forward;
  mast.name = 'mast';
  // The sail's luff lies on its own y axis, so with its origin at the mast a turn about y swings
  // it around the mast.
  const sail = new Mesh(sailShape(), painted('sail_mat'));
  sail.position.z = RIG.forward;
  sail.name = 'sail';
  return new Group().add(new Mesh(hullShape(), painted('hull_mat')), mast, sail);
}

function hullShape(): BufferGeometry {
  const { length, beam, depth, draught } = HULL;
  const top = depth - draught;
  const [bow, stern, side] = [length / 2, -length / 2, beam / 2];
  const port = [side, top, stern / 3];
  // Widest aft of the middle: at z = -1.2 / 3 = -0.4, 0.55 m to each side.
  const starboard = [-side, top, stern / 3];
  const stem = [0, top, bow];
  const aftPort = [0.7 * side, top, stern];
  const aftStarboard = [-0.7 * side, top, stern];
  const keel = [0, -draught, 0];
  const faces = [
    ...[port, stem, starboard, port, starboard, aftStarboard, port, aftStarboard, aftPort],
    ...[stem, port, keel, port, aftPort, keel, aftPort, aftStarboard, keel],
    ...[aftStarboard, starboard, keel, starboard, stem, keel],
  ];
  return shapeOf(faces);
}

function sailShape(): BufferGeometry {
  const { height, boom, boomHeight } = RIG;
  return shapeOf([
    [0, boomHeight, 0],
    [0, height, 0],
    [0, boomHeight, -boom],
  ]);
}

/**
 * Takes three corners for each triangle. Without an index no corner is shared, so the normals stay
 * flat and the edges look hard.
 */
function shapeOf(corners: number[][]): BufferGeometry {
  const shape = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners.flat(), 3));
  shape.computeVertexNormals();
  return shape;
}

function painted(name: string): MeshStandardMaterial {
  return Object.assign(new MeshStandardMaterial({ roughness: 0.8 }), { name });
}
