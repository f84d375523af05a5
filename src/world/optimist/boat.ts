/*
 * Builds a boat from a clone of the class's model and from parts made here. assembleOptimist takes
 * out the replaced meshes, adds hull, fittings, rig and, if wanted, the sailor, and returns a
 * handle to the parts. makeOptimist then welds what hangs under inside and helm, so such parts
 * must be added or dropped before that point. The sail's geometry also carries the boat's
 * lifetime: disposing of it disposes of the skeletons too.
 */
import { Bone, Group, Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from 'three';
import { makeHullLid } from '../scene/hulllid';
import { hullFor } from './hull';
import { addFittings, type Fittings } from './hull/fittings';
import { vestMat } from './parts/cache';
import { hullMaterial, materials } from './parts/materials';
import { ORANGE, YELLOW } from './parts/palette';
import { fitRod, rodGeometry } from './parts/rod';
import { weld } from './parts/weld';
import { buildSailGeometry, fitSprit, shapeSail } from './sail/cloth';
import { makeSailMaterial } from './sail/material';
import { SAIL } from './sail/plan';
import { buildHelm } from './sailor';
import type { OptimistHandle, OptimistOptions, SailorFigure } from './types';

/** Parts of the class's model that the boat built here brings itself. */
const REPLACED = /^(hull|deck|lid|boom|sprit|sail_b.*)$/;
/** A new boat's sail, until it is posed. */
export const FIRST_FILL = 0.6;

/** How far a full boat's parts reach from their origin, metres. */
const REACH = { fittings: 2.2, sailor: 1.2 };

/**
 * The full boat, drawn in eleven calls. `template` is the class's model: it lends the mast and the sail's pivot and
 * stays as it is. Throws when the model has no node named "sail".
 */
export function makeOptimist(template: Object3D, options: OptimistOptions = {}): OptimistHandle {
  const { vest = YELLOW, q = 1 } = options;
  const boat = assembleOptimist(template, options);
  boat.root.add(makeHullLid(boat.shell.geometry));
  // The key's text holds q and lite, so boats that differ in either get different keys; the vest's
  // material is passed apart from it.
  const level = `${q}${boat.lite ? ' lite' : ''}`;
  const skeletons = [weld(boat.inside, { key: `fittings ${level}`, reach: REACH.fittings })];
  if (boat.helm) {
    skeletons.push(weld(boat.helm, { key: `sailor ${level}`, own: vestMat(vest), reach: REACH.sailor }));
  }
  // Whoever drops a boat releases its cloth; its skeletons go with it.
  boat.sailGeom.addEventListener('dispose', () => {
    for (const skeleton of skeletons) skeleton.dispose();
  });
  return boat;
}

/** The same boat while every part is still a mesh of its own. */
export function assembleOptimist(template: Object3D, options: OptimistOptions): OptimistHandle {
  const {
    hull = 0xffffff,
    number = '755',
    accent = ORANGE,
    vest = YELLOW,
    kid = true,
    lite = false,
    q = 1,
  } = options;
  const { root, sailPivot, mast } = copyTemplate(template);
  const hullMat = hullMaterial(hull);
  const shell = new Mesh(hullFor(q).shell, hullMat);
  const inside = new Bone();
  addHull(inside, q);
  root.add(shell, inside);
  const fittings = addFittings(root, inside, q);
  const rig = addRig(sailPivot, options.sailMat ?? makeSailMaterial(number, accent), q);
  const helm = kid ? buildHelm(vest, q) : null;
  if (helm) root.add(helm);
  // Has to follow buildHelm, as some of the small parts are the sailor's.
  if (lite) dropSmallParts(fittings, helm);

  const group = new Group();
  // The turn about y is applied outermost, so those about x and z stay on the boat's own axes.
  group.rotation.order = 'YXZ';
  group.add(root);

  const { board, boardGrip, block, steer, ext, sheetA, sheetB, sheetC } = fittings;
  // A number that does not parse, or parses to 0, becomes 1: '755' gives 755, 'abc' gives 1.
  return {
    number: Number.parseInt(number, 10) || 1,
    group,
    root,
    sailPivot,
    ...rig,
    mast,
    shell,
    inside,
    helm,
    ext,
    sheetA,
    sheetB,
    sheetC,
    block,
    steer,
    hullMat,
    board,
    boardGrip,
    fit: fitRod,
    shapedFill: -1,
    shapedSide: 0,
    lite,
  };
}

function copyTemplate(template: Object3D): { root: Object3D; sailPivot: Object3D; mast: Mesh | null } {
  // The clone shares its geometries and materials with the template, so the mast below gets
  // another material instead of a changed one.
  const root = template.clone(true);
  // Collected first and removed afterwards, since removing nodes during traverse would upset the
  // lists of children that it walks.
  const replaced: Object3D[] = [];
  let sailPivot: Object3D | undefined;
  let mast: Mesh | null = null;
  root.traverse((node) => {
    if (node.name === 'sail') sailPivot = node;
    else if (node.name === 'mast') mast = node as Mesh;
    else if (node instanceof Mesh && REPLACED.test(node.name)) replaced.push(node);
  });
  if (!sailPivot) throw new Error('The Optimist model has no node named "sail".');
  for (const node of replaced) node.removeFromParent();
  if (mast) (mast as Mesh).material = materials().spar;
  return { root, sailPivot, mast };
}

/** All but the shell. */
function addHull(boat: Bone, q: number): void {
  const { inside, wood, ink } = materials();
  const hull = hullFor(q);
  boat.add(
    new Mesh(hull.inside, inside),
    new Mesh(hull.rim, wood),
    new Mesh(hull.strake, ink),
    new Mesh(hull.boot, ink),
    new Mesh(hull.sole, inside),
  );
}

function addRig(
  sailPivot: Object3D,
  print: MeshStandardMaterial,
  q: number,
): Pick<OptimistHandle, 'sail' | 'sailGeom' | 'boom' | 'sprit'> {
  const { spar } = materials();
  const sailGeom = buildSailGeometry();
  // Comes before fitSprit, which is given the same geometry and so the shaped sail.
  shapeSail(sailGeom, FIRST_FILL, 1, 0, 0);
  const sail = new Mesh(sailGeom, print);
  // three.js keeps the bounding sphere it first computed, so a sail reshaped later could be culled
  // while still in view.
  sail.frustumCulled = false;
  const boom = new Mesh(rodGeometry(0.017, 10, q), spar);
  const sprit = new Mesh(rodGeometry(0.012, 8, q), spar);
  fitRod(boom, new Vector3(...SAIL.BOOM_A), new Vector3(...SAIL.BOOM_B));
  fitSprit(sprit, sailGeom, 1);
  sailPivot.add(sail, boom, sprit);
  return { sail, sailGeom, boom, sprit };
}

/**
 * The handle keeps its references to the parts dropped here; they are merely detached from the
 * tree, so code that poses them still finds objects.
 */
function dropSmallParts(fittings: Fittings, helm: SailorFigure | null): void {
  const { boardGrip, hikingStrap, rudderHead, ext, sheetA, sheetB, sheetC, block, bagStraps } = fittings;
  const dropped: Object3D[] = [
    boardGrip,
    hikingStrap,
    rudderHead,
    ext,
    sheetA,
    sheetB,
    sheetC,
    block,
    ...bagStraps,
  ];
  if (helm) {
    const { limbs, handF, handA, bootF, bootA } = helm.userData;
    dropped.push(...Object.values(limbs), handF, handA, bootF, bootA);
    // The walk only notes parts, and the loop below detaches them. One may be listed twice; its
    // second removal does nothing.
    helm.traverse((part) => {
      if (part.userData.isSmall) dropped.push(part);
    });
  }
  for (const part of dropped) part.removeFromParent();
}
