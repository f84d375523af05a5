import {
  Bone,
  BoxGeometry,
  type BufferGeometry,
  CapsuleGeometry,
  type Material,
  Mesh,
  type Object3D,
  SphereGeometry,
} from 'three';
import { geo, nq } from '../parts/cache';
import { materials } from '../parts/materials';
import { rodGeometry } from '../parts/rod';
import { bagStrapGeometry, hikingStrapGeometry, sideBagGeometry, thwartGeometry } from './fittingshapes';
import { SOLE_Y } from './lines';

/** The rudder stock's place along the boat, and the tiller on it. */
export const STEER_Z = -1.225;
export const TILLER_Y = 0.335;
export const TILLER_L = 0.6;

type Vec3 = readonly [x: number, y: number, z: number];

/** High enough for a boot below. */
const STRAP_RISE = 0.08;
/** The mainsheet's block stands on the hiking strap. */
export const BLOCK_AT: Vec3 = [0, SOLE_Y + STRAP_RISE + 0.04, -0.5];

/** The centreboard's blade shows below a boat that lies on its side; `top` is over the board's own origin. */
const BOARD = { size: [0.022, 0.85, 0.3], top: 0.1 } as const;

/** Inside the hull's skin, which the bags fill out. */
const PLACES = {
  thwart: [0, 0.255, 0.65],
  case: [0, 0.025, 0.12],
  // Up under the gunwale, where the sailor also sits on them.
  bag: [0.385, 0.165, -0.2],
  bowBag: [0, 0.17, 0.9],
  strap: [0, SOLE_Y + 0.008, -0.25],
} as const satisfies Record<string, Vec3>;

export interface Fittings {
  board: Mesh;
  boardGrip: Mesh;
  hikingStrap: Mesh;
  bagStraps: Mesh[];
  block: Bone;
  steer: Bone;
  rudderHead: Mesh;
  ext: Bone;
  sheetA: Bone;
  sheetB: Bone;
  sheetC: Bone;
}

/** Everything in the boat but hull, rig and sailor. The centreboard slides and belongs to the boat's `root`, all else
 *  to its `inside`. */
export function addFittings(root: Object3D, inside: Bone, q: number): Fittings {
  const { wood, inside: paint, blade, ink, line, bag } = materials();
  const { thwart, case: trunk, bag: sideBag, bowBag, strap } = PLACES;
  addMesh(
    inside,
    geo('thwart', () => thwartGeometry(thwart[1], thwart[2])),
    wood,
    thwart,
  );
  addBox(inside, 'case', [0.06, 0.25, 0.44], paint, trunk);
  const board = addMesh(
    root,
    geo('board', () => new BoxGeometry(...BOARD.size).translate(0, BOARD.top - BOARD.size[1] / 2, 0)),
    blade,
    [0, 0.24, 0.12],
  );
  board.name = 'board';
  const boardGrip = addBox(root, 'grip', [0.03, 0.03, 0.12], ink, [0, 0.34, 0.12]);
  boardGrip.name = 'boardGrip';

  const bowBagShape = geo(`bow bag ${q}`, () =>
    new CapsuleGeometry(0.11, 0.34, nq(6, q), nq(14, q)).rotateZ(Math.PI / 2),
  );
  addMesh(inside, bowBagShape, bag, bowBag);
  const bagStraps = [1, -1].map((side) => {
    const sideBagShape = geo(`side bag ${q}`, () => sideBagGeometry(q));
    addMesh(inside, sideBagShape, bag, [sideBag[0] * side, sideBag[1], sideBag[2]]);
    const bandShape = geo(`bag strap ${q}`, () => bagStrapGeometry(q));
    return addMesh(inside, bandShape, ink, [sideBag[0] * side, sideBag[1], sideBag[2] + 0.05]);
  });

  return {
    board,
    boardGrip,
    bagStraps,
    hikingStrap: addMesh(
      inside,
      geo('hiking strap', () => hikingStrapGeometry(STRAP_RISE)),
      line,
      strap,
    ),
    block: addJoint(
      inside,
      geo(`block ${q}`, () => new SphereGeometry(0.03, nq(10, q), nq(8, q))),
      ink,
      BLOCK_AT,
    ),
    ...addRudder(inside),
    ext: addJoint(inside, rodGeometry(0.011, 8, q), ink),
    sheetA: addJoint(inside, rodGeometry(0.005, 6, q), line),
    sheetB: addJoint(inside, rodGeometry(0.005, 6, q), line),
    sheetC: addJoint(inside, rodGeometry(0.005, 6, q), line),
  };
}

function addRudder(inside: Bone): { steer: Bone; rudderHead: Mesh } {
  const { wood, ink } = materials();
  const steer = new Bone();
  steer.position.z = STEER_Z;
  inside.add(steer);
  addBox(steer, 'rudder blade', [0.02, 0.5, 0.16], wood, [0, -0.22, -0.02]);
  addBox(steer, 'tiller', [0.03, 0.034, TILLER_L + 0.02], wood, [0, TILLER_Y, TILLER_L / 2]);
  return { steer, rudderHead: addBox(steer, 'rudder head', [0.03, 0.34, 0.05], ink, [0, 0.17, 0]) };
}

function addBox(parent: Object3D, name: string, size: Vec3, material: Material, at: Vec3): Mesh {
  return addMesh(
    parent,
    geo(name, () => new BoxGeometry(...size)),
    material,
    at,
  );
}

function addJoint(parent: Bone, geometry: BufferGeometry, material: Material, at: Vec3 = [0, 0, 0]): Bone {
  const joint = new Bone();
  joint.position.set(...at);
  joint.add(new Mesh(geometry, material));
  parent.add(joint);
  return joint;
}

function addMesh(parent: Object3D, geometry: BufferGeometry, material: Material, at?: Vec3): Mesh {
  const mesh = new Mesh(geometry, material);
  if (at) mesh.position.set(...at);
  parent.add(mesh);
  return mesh;
}
