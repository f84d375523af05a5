import { type BufferGeometry, Group, Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from 'three';
import { makeHullLid } from '../scene/hulllid';
import { assembleOptimist, FIRST_FILL } from './boat';
import { hullFor } from './hull';
import { bake } from './parts/bake';
import { stdMat, vestMat } from './parts/cache';
import { plainHullMaterial, vertexColours } from './parts/materials';
import { ORANGE, YELLOW } from './parts/palette';
import { poseOptimist } from './pose';
import { buildSailGeometry, fitSprit, shapeSail } from './sail/cloth';
import { makeSailMaterial } from './sail/material';
import type { MidOptimistHandle, MidOptimistOptions, OptimistHandle } from './types';

const Q = 0.45;
/** The one pose every middle boat's sailor keeps. */
const POSE = { boom: 0.5, heel: 0, wind: 0.3 };

/** What all middle boats share. */
interface MidKit {
  shell: BufferGeometry;
  /** All that never moves, in the boat's frame. */
  statics: BufferGeometry;
  /** Boom and sprit, in the sail pivot's frame. */
  rig: BufferGeometry;
  /** The sailor without the buoyancy aid, and that alone, in the sailor's frame. */
  helm: BufferGeometry;
  vest: BufferGeometry;
  pivotPos: Vector3;
  helmPos: Vector3;
  vc: MeshStandardMaterial;
}

let kit: MidKit | null = null;

/** The boat for the middle distance: six meshes and a lid, a sailor who only changes sides. */
export function makeOptimistMid(template: Object3D, options: MidOptimistOptions = {}): MidOptimistHandle {
  const { hull = 0xffffff, number = '755', accent = ORANGE, vest = YELLOW, sailMat } = options;
  const { shell, statics, rig, helm: body, vest: aid, pivotPos, helmPos, vc } = midKit(template);

  const sailGeom = buildSailGeometry();
  shapeSail(sailGeom, FIRST_FILL, 1, 0, 0);
  const sail = new Mesh(sailGeom, sailMat ?? makeSailMaterial(number, accent));
  const sailPivot = new Group();
  sailPivot.position.copy(pivotPos);
  const spars = new Mesh(rig, vc);
  sailPivot.add(spars, sail);

  const helm = new Group();
  helm.position.copy(helmPos);
  helm.add(new Mesh(body, vc), new Mesh(aid, vestMat(vest)));

  const group = new Group();
  group.add(new Mesh(shell, plainHullMaterial(hull)), makeHullLid(shell), new Mesh(statics, vc));
  group.add(sailPivot, helm);
  return { group, sailPivot, sail, sailGeom, spars, helm, shapedFill: -1, shapedSide: 0, mid: true };
}

/** Made from the first template asked with, and kept for the page. */
export function midKit(template: Object3D): MidKit {
  kit ??= makeKit(template);
  return kit;
}

function makeKit(template: Object3D): MidKit {
  const blank = stdMat('blank sail', 0xffffff, 1);
  const boat = assembleOptimist(template, { q: Q, vest: YELLOW, sailMat: blank });
  poseOptimist(boat, POSE.boom, POSE.heel, POSE.wind, 0, { dt: 0, helmSide: 1 });
  // With the sail full the sprit leans least, and so never through a slacker one.
  shapeSail(boat.sailGeom, 1, 1, 0, 0);
  fitSprit(boat.sprit, boat.sailGeom, 1);
  boat.group.updateMatrixWorld(true);

  const { statics, sailor, vest } = sortMeshes(boat);
  const helm = boat.helm!;
  const made: MidKit = {
    shell: hullFor(Q).shell,
    statics: bake(statics, boat.group),
    rig: bake([boat.boom, boat.sprit], boat.sailPivot),
    helm: bake(sailor, helm),
    vest: bake(vest, helm),
    pivotPos: boat.group.worldToLocal(boat.sailPivot.getWorldPosition(new Vector3())),
    helmPos: helm.position.clone(),
    vc: vertexColours(),
  };
  boat.sailGeom.dispose();
  return made;
}

function sortMeshes(boat: OptimistHandle): Record<'statics' | 'sailor' | 'vest', Mesh[]> {
  const sorted: Record<'statics' | 'sailor' | 'vest', Mesh[]> = { statics: [], sailor: [], vest: [] };
  // Not among the fixed parts: the rig has its own frame and the shell its own colour. Tiller extension and sheets are
  // left out altogether.
  const left = new Set<Object3D>([
    boat.sailPivot,
    boat.shell,
    boat.ext,
    boat.sheetA,
    boat.sheetB,
    boat.sheetC,
  ]);
  const aid = vestMat(YELLOW);
  const visit = (node: Object3D, isSailor: boolean): void => {
    if (left.has(node)) return;
    if (node instanceof Mesh) {
      if (!isSailor) sorted.statics.push(node);
      else if (node.material === aid) sorted.vest.push(node);
      else sorted.sailor.push(node);
    }
    for (const child of node.children) visit(child, isSailor || child === boat.helm);
  };
  visit(boat.group, false);
  return sorted;
}
