import {
  Box3,
  Color,
  DoubleSide,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  type Object3D,
  SphereGeometry,
  Vector3,
} from 'three';
import { newPose } from '#session/tracks/poses';
import type { RosterEntry } from '#session/types';
import { makeMark, releaseMark } from '../mark/buoy3d';
import { glowByDay } from '../materials/clothglow';
import { withSkyFill } from '../materials/skyfill';
import { ShownGroup } from './detail/shown';
import { makeLabel } from './labels';
import { releasePrint } from './print';
import { type FleetBoat, LOW } from './types';
import { makeVane } from './vane';

/** How far a hull moves from its model's colour toward the boat's. */
const HULL_TINT = 0.6;
/** Near-white, and bright enough when lit from behind. */
const CLOTH = { color: [0.93, 0.92, 0.88], glow: [0.32, 0.31, 0.29] } as const;
const PICK = { least: 2.5, ofLength: 0.8, height: 0.4 };
const LEAST_MAST = 1.2;
/** A jib whose head is nearer to its tack has no forestay to turn about. */
const LEAST_FORESTAY = 1;
const FIRST_BOOM = 0.25;

const NO_PICTURE = new MeshBasicMaterial({ visible: false });

interface Parts {
  sail: Object3D | null;
  mast: Object3D | null;
  jib: Object3D | null;
  cloth: Object3D | null;
  bands: Object3D[];
}

/** A boat's record and scene nodes, from the model it is to have; it is not yet in any scene. */
export function buildBoat(info: RosterEntry, template: Object3D): FleetBoat {
  const isMark = info.model === 'buoy';
  const model = isMark ? makeMark(markNo(info), { lite: true, color: info.hull }) : template.clone(true);
  const parts = isMark ? findParts(null) : findParts(model);
  const hullColor = isMark ? lightMark(model) : paint(model, info);

  const root = new ShownGroup();
  root.name = info.id;
  root.visible = false;
  const att = new ShownGroup();
  att.rotation.order = 'YXZ';
  root.add(att.add(model));
  tag(model, info.id);

  const box = new Box3().setFromObject(model);
  const size = box.getSize(new Vector3());
  const mastTop = mastTopOf(parts.mast, box);
  const vane = parts.mast ? makeVane() : null;
  if (vane) {
    vane.position.copy(mastTop);
    att.add(vane);
  }
  const pick = makePick(size.z, mastTop.y);
  tag(pick, info.id);
  root.add(pick);

  return {
    info,
    isMark,
    root,
    att,
    model,
    sail: parts.sail,
    jib: forestayOf(parts.jib),
    cloth: parts.cloth,
    bands: parts.bands,
    vane,
    pick,
    mastTop,
    length: size.z,
    beam: size.x,
    s: null,
    ownPose: newPose(),
    hdg: null,
    heel: 0,
    pitch: 0,
    yawRate: 0,
    visible: false,
    last: null,
    blend: {},
    jumpAt: -Infinity,
    jolt: null,
    jolts: null,
    joltT: 0,
    splashAt: -Infinity,
    boom: FIRST_BOOM,
    flipT: 0,
    proc: false,
    lvl: LOW,
    hi: null,
    mid: null,
    sailMat: null,
    sailKey: '',
    hullColor: (hullColor ?? tinted(new Color(0xffffff), info)).getHex(),
    hs: 1,
    onScreen: true,
    px: 0,
    mine: false,
    rank: 0,
    label: makeLabel(info),
    labelOpacity: -1,
    labelMe: false,
    sfx: '',
    sfxStale: false,
    labelFoot: [NaN, NaN],
    spot: { id: info.id, x: 0, y: 0, r: [0, 0, 0, 0], key: 0, opacity: 0 },
  };
}

/** Takes a boat off the page and releases what no other boat uses. */
export function releaseBoat(b: FleetBoat): void {
  b.root.removeFromParent();
  b.label.remove();
  b.pick.geometry.dispose();
  b.hi?.sailGeom.dispose();
  b.mid?.sailGeom.dispose();
  if (b.sailMat) releasePrint(b.sailMat);
  if (b.isMark) releaseMark(b.model);
  else eachMesh(b.model, (mesh) => (mesh.material as Material).dispose());
}

/** The number at the end of a mark's name. */
export function markNo({ name }: Pick<RosterEntry, 'name'>): number {
  return Number(/(\d+)$/.exec(name)?.[1] ?? 1);
}

function findParts(model: Object3D | null): Parts {
  const parts: Parts = { sail: null, mast: null, jib: null, cloth: null, bands: [] };
  model?.traverse((node) => {
    const { name } = node;
    if (name === 'sail' || name === 'mast' || name === 'jib' || name === 'cloth') parts[name] = node;
    else if (/^sail_b\d$/.test(name)) parts.bands.push(node);
  });
  parts.bands.sort((a, b) => (a.name < b.name ? -1 : 1));
  return parts;
}

/** Gives the model materials of its own in the boat's colours; answers the hull's colour if it has one. */
function paint(model: Object3D, info: RosterEntry): Color | null {
  let hullColor: Color | null = null;
  eachMesh(model, (mesh) => {
    if (mesh.name === 'lid') {
      // A boat that is made see-through as a whole must not take the other boats' lids along.
      mesh.material = (mesh.material as Material).clone();
      return;
    }
    const material = withSkyFill((mesh.material as MeshStandardMaterial).clone());
    mesh.material = material;
    material.flatShading = true;
    if (material.name === 'hull_mat') {
      hullColor = tinted(material.color, info);
    } else if (material.name === 'body_mat') {
      material.color.set(info.hull ?? info.color);
    } else if (material.name === 'sail_mat') {
      material.color.setRGB(...CLOTH.color);
      material.emissive.setRGB(...CLOTH.glow);
      material.side = DoubleSide;
      glowByDay(material);
    }
  });
  return hullColor;
}

/** A mark keeps its own colours, in the shade too. */
function lightMark(model: Object3D): null {
  eachMesh(model, ({ material }) => {
    [material].flat().forEach(withSkyFill);
  });
  return null;
}

function tinted(color: Color, { hull, color: own }: RosterEntry): Color {
  return hull ? color.set(hull) : color.lerp(new Color(own), HULL_TINT);
}

function tag(node: Object3D, id: string): void {
  eachMesh(node, (mesh) => {
    mesh.userData.boatId = id;
  });
}

function mastTopOf(mast: Object3D | null, box: Box3): Vector3 {
  if (!mast) return new Vector3(0, Math.max(LEAST_MAST, box.max.y), 0);
  const mastBox = new Box3().setFromObject(mast);
  return mastBox.getCenter(new Vector3()).setY(mastBox.max.y);
}

function forestayOf(jib: Object3D | null): FleetBoat['jib'] {
  if (!(jib instanceof Mesh)) return null;
  const points = jib.geometry.getAttribute('position');
  const head = new Vector3();
  for (let i = 0; i < points.count; i++) {
    if (points.getY(i) > head.y) head.fromBufferAttribute(points, i);
  }
  return head.length() > LEAST_FORESTAY ? { node: jib, axis: head.normalize() } : null;
}

function makePick(length: number, mastHeight: number): Mesh {
  const radius = Math.max(PICK.least, PICK.ofLength * length);
  const pick = new Mesh(new SphereGeometry(radius, 8, 6), NO_PICTURE);
  pick.position.y = PICK.height * mastHeight;
  return pick;
}

function eachMesh(node: Object3D, visit: (mesh: Mesh) => void): void {
  node.traverse((part) => {
    if (part instanceof Mesh) visit(part);
  });
}
