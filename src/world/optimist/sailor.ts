/*
 * Builds a jointed figure out of simple three.js solids. The spine is a chain of nested bones, so
 * turning one carries everything above it, while limbs, hands and boots hang directly from the
 * figure and have to be placed on their own. Small helpers make each solid under a cache key, and
 * one more turns geometry, material and placing into a mesh on its bone. The finished bones are
 * handed over in the figure's `userData`, where the posing code finds them.
 */
import {
  Bone,
  BoxGeometry,
  type BufferGeometry,
  CapsuleGeometry,
  CylinderGeometry,
  Group,
  LatheGeometry,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  SphereGeometry,
  TorusGeometry,
  Vector2,
} from 'three';
import { geo, mat, nq, stdMat, vestMat } from './parts/cache';
import { INK, SKIN as SKIN_COLOR, YELLOW } from './parts/palette';
import { faceGeometry } from './sailor/face';
import { LIMB, limb, limbPad } from './sailor/limbs';
import type { ColorLike, SailorFigure, SailorParts } from './types';

type Vec3 = readonly [x: number, y: number, z: number];
type Profile = readonly (readonly [radius: number, height: number])[];

interface Placing {
  at?: Vec3;
  scale?: Vec3;
  turn?: Vec3;
}

const AROUND = 18;
/** The torso is wider from shoulder to shoulder than from chest to back; what is worn over it follows. */
const TORSO_SCALE: Vec3 = [0.78, 1, 1.05];
/**
 * Both factors exceed the torso's, and the vest's profile is wider too, so the suit does not show
 * through its sides.
 */
const VEST_SCALE: Vec3 = [0.86, 1, 1.07];

/**
 * Profiles run from bottom to top and are spun about the y axis. Starting and ending at radius 0
 * closes the solid at both ends.
 */
const BELLY: Profile = [
  [0, 0],
  [0.1, 0],
  [0.108, 0.06],
  [0.104, 0.13],
  [0, 0.13],
];
const TORSO: Profile = [
  [0, 0],
  [0.104, 0],
  [0.118, 0.1],
  [0.122, 0.17],
  [0.09, 0.22],
  [0.04, 0.24],
  [0, 0.24],
];
const VEST: Profile = [
  [0, -0.06],
  [0.13, -0.06],
  [0.142, 0],
  [0.146, 0.11],
  [0.136, 0.18],
  [0.1, 0.215],
  [0, 0.215],
];

/** The child at the helm, facing inboard (−x); the posing bends and places it. */
export function buildHelm(vest: ColorLike = YELLOW, q = 1): SailorFigure {
  const figure = new Group();
  // Neighbouring solids touch or overlap, so that bending opens no gap: the belly reaches 0.13
  // above its joint while the chest starts at 0.12, and the neck's lower end meets the torso's top
  // at 0.24.
  const hips = joint(figure);
  const abd = joint(hips, 0.07);
  const chest = joint(abd, 0.12);
  const neck = joint(chest, 0.25);
  // In three.js the first letter is the outermost turn. The neck thus tilts about the chest's z
  // before anything else counts, and the head's y turn carries its nod along, so the nod follows
  // wherever the face points.
  neck.rotation.order = 'ZXY';
  const head = joint(neck, 0.13);
  head.rotation.order = 'YZX';

  add(hips, ball('pelvis', 0.1, 16, 12, q), SUIT(), {
    at: [-0.03, 0.03, 0],
    scale: [0.95, 0.7, 1.25],
  });
  add(abd, lathe('belly', BELLY, q), SUIT(), { scale: [0.8, 1, 1.05] });
  addTorso(chest, vestMat(vest), q);
  add(
    neck,
    geo(`neck ${q}`, () => new CylinderGeometry(0.035, 0.04, 0.08, nq(10, q))),
    SKIN(),
    { at: [0, 0.03, 0] },
  );
  const pony = addHead(head, q);

  // `addLimbs` also attaches what it returns to the figure. The names must match `SailorParts`, as
  // posing code takes the bones from `userData` by name.
  const parts: SailorParts = { hips, abd, chest, neck, head, pony, ...addLimbs(figure, q) };
  return Object.assign(figure, { userData: parts });
}

/**
 * Materials are functions, so each is asked for when a part is built and not when the module
 * loads.
 */
const SKIN = () => stdMat('skin', SKIN_COLOR, 0.6);
const SUIT = () => stdMat('suit', 0x173e57, 0.55);
const PAD = () => stdMat('pad', 0x0b2233, 0.7);
/**
 * The colours come from the face geometry's vertices, not from the material.
 */
const FACE = () => mat('face', () => new MeshStandardMaterial({ vertexColors: true, roughness: 0.6 }));
const TRIM = () => stdMat('trim', INK, 0.5);
const CAP = () => stdMat('cap', 0xf4fbfc, 0.4);
const HAIR = () => stdMat('hair', 0x7a5233, 0.8);

function addTorso(chest: Bone, vest: Material, q: number): void {
  add(chest, lathe('torso', TORSO, q), SUIT(), { scale: TORSO_SCALE });
  add(chest, lathe('vest', VEST, q), vest, { scale: VEST_SCALE });
  const lying: Vec3 = [Math.PI / 2, 0, 0];
  // The ring is turned before it is scaled, so its own y is the figure's z.
  const ringScale: Vec3 = [VEST_SCALE[0], VEST_SCALE[2], 1];
  // Scale acts along the ring's own axes, so the radius of 0.128 becomes about 0.110 in x and
  // 0.137 in z, in line with the vest.
  add(chest, ring('hem', 0.128, 0.013, 6, 22, q), TRIM(), {
    at: [0, -0.055, 0],
    scale: ringScale,
    turn: lying,
  });
  const panel = geo('side panel', () => new BoxGeometry(0.1, 0.16, 0.012));
  add(chest, panel, TRIM(), { at: [0, 0.06, 0.15] });
  add(chest, panel, TRIM(), { at: [0, 0.06, -0.15] });
  add(chest, ring('collar', 0.075, 0.026, 8, 18, q), vest, { at: [0, 0.245, 0], turn: lying });
}

function addHead(head: Bone, q: number): Bone {
  add(head, ball('skull', 0.092, 20, 16, q), SKIN(), { scale: [0.95, 1.06, 0.9] });
  // The turn tips the crown back toward +x, which lifts the hairline over the face and lowers it
  // at the nape.
  add(head, dome('hair', 0.097, 18, 12, 0.62, q), HAIR(), {
    at: [0.022, 0, 0],
    turn: [0, 0, -0.35],
  });
  const pony = joint(head);
  pony.position.x = 0.09;
  pony.userData.isSmall = true;
  // Hung below its joint, so the ponytail swings from where it is tied and not about its own
  // middle.
  add(pony, capsule('ponytail', 0.024, 0.09, 4, 8, q), HAIR(), { at: [0, -0.06, 0] });
  // The rim lies at 0.108 × cos(0.42π) + 0.008, about 0.035, which is the height the brim is set
  // at. Changing the radius, share or offset means moving the brim too.
  add(head, dome('cap', 0.108, 18, 10, 0.42, q), CAP(), { at: [0.014, 0.008, 0] });
  // Starting at π and sweeping another π leaves only the half disc on the −x side, where the face
  // is.
  const brim = geo(
    `brim ${q}`,
    () => new CylinderGeometry(0.085, 0.085, 0.01, nq(16, q), 1, false, Math.PI, Math.PI),
  );
  add(head, brim, CAP(), { at: [-0.06, 0.035, 0], scale: [1.35, 1, 0.95], turn: [0, 0, -0.12] });
  const face = add(
    head,
    geo(`face ${q}`, () => faceGeometry(q)),
    FACE(),
  );
  face.userData.isSmall = true;
  return pony;
}

function addLimbs(
  figure: Group,
  q: number,
): Pick<SailorParts, 'limbs' | 'handF' | 'handA' | 'bootF' | 'bootA'> {
  // Functions, because a bone can have only one parent and place: each call makes a fresh limb.
  const thigh = () => {
    const bone = limb(LIMB.thigh, 0.058, 0.048, SUIT(), q);
    add(bone, limbPad(q), PAD(), { at: [0, 0.2, 0] });
    return bone;
  };
  const shin = () => limb(LIMB.shin, 0.045, 0.036, SUIT(), q);
  const upper = () => limb(LIMB.upper, 0.042, 0.036, SUIT(), q);
  const fore = () => limb(LIMB.fore, 0.034, 0.03, SUIT(), q);
  const limbs: SailorParts['limbs'] = {
    thighF: thigh(),
    shinF: shin(),
    thighA: thigh(),
    shinA: shin(),
    upperF: upper(),
    foreF: fore(),
    upperA: upper(),
    foreA: fore(),
  };
  figure.add(...Object.values(limbs));
  const boot = () => {
    const foot = joint(figure);
    // A capsule stands along y; the quarter turn lays the boot along x.
    add(foot, capsule('boot', 0.038, 0.1, 4, 8, q), TRIM(), { turn: [0, 0, Math.PI / 2] });
    return foot;
  };
  return {
    limbs,
    handF: addHand(figure, q),
    handA: addHand(figure, q),
    bootF: boot(),
    bootA: boot(),
  };
}

function addHand(figure: Group, q: number): Bone {
  const hand = joint(figure);
  // A box has no segments to thin out, so its key goes without `q`; keys of rounded solids need it
  // because their segment counts depend on it.
  const palm = geo('palm', () => new BoxGeometry(0.05, 0.075, 0.03));
  add(hand, palm, SKIN(), { at: [0, 0.03, 0] });
  add(hand, capsule('thumb', 0.011, 0.03, 3, 6, q), SKIN(), {
    at: [0.024, 0.018, 0.012],
    turn: [0, 0, -0.6],
  });
  return hand;
}

function joint(parent: Object3D, y = 0): Bone {
  const bone = new Bone();
  bone.position.y = y;
  parent.add(bone);
  return bone;
}

function add(parent: Object3D, geometry: BufferGeometry, material: Material, placing: Placing = {}): Mesh {
  const mesh = new Mesh(geometry, material);
  // Whatever is left out keeps the mesh's default: at the parent's origin, unscaled and unturned.
  if (placing.at) mesh.position.set(...placing.at);
  if (placing.scale) mesh.scale.set(...placing.scale);
  if (placing.turn) mesh.rotation.set(...placing.turn);
  parent.add(mesh);
  return mesh;
}

function lathe(name: string, profile: Profile, q: number): BufferGeometry {
  return geo(
    `${name} ${q}`,
    () =>
      new LatheGeometry(
        profile.map(([radius, height]) => new Vector2(radius, height)),
        nq(AROUND, q),
      ),
  );
}

function ball(name: string, radius: number, around: number, up: number, q: number): BufferGeometry {
  return geo(`${name} ${q}`, () => new SphereGeometry(radius, nq(around, q), nq(up, q)));
}

/** A sphere's upper part, down to a share of the way from crown to foot. */
function dome(
  name: string,
  radius: number,
  around: number,
  up: number,
  share: number,
  q: number,
): BufferGeometry {
  // The last argument is the angle down from the crown: a share of 0.5 would stop at the equator,
  // 0.62 goes past it.
  return geo(
    `${name} ${q}`,
    () => new SphereGeometry(radius, nq(around, q), nq(up, q), 0, 2 * Math.PI, 0, share * Math.PI),
  );
}

function ring(
  name: string,
  radius: number,
  tube: number,
  tubeSegments: number,
  around: number,
  q: number,
): BufferGeometry {
  return geo(`${name} ${q}`, () => new TorusGeometry(radius, tube, nq(tubeSegments, q), nq(around, q)));
}

function capsule(
  name: string,
  radius: number,
  middle: number,
  cap: number,
  around: number,
  q: number,
): BufferGeometry {
  return geo(`${name} ${q}`, () => new CapsuleGeometry(radius, middle, nq(cap, q), nq(around, q)));
}
