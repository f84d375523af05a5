import { BufferGeometry, Float32BufferAttribute } from 'three';
import { toCreasedNormals } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp } from '#base/numbers';
import { HL, profile, type Section, SOLE_Y, soleHalf, station } from './hull/lines';
import { nq } from './parts/cache';

type HullPart = 'shell' | 'inside' | 'rim' | 'strake' | 'boot' | 'sole';
type HullGeometries = Record<HullPart, BufferGeometry>;

type Vec3 = readonly [x: number, y: number, z: number];

const SLICES = 26;
/** Faces that meet at less than this are smoothed into one another, radians. */
const CREASE = (32 * Math.PI) / 180;

/** The gunwale stands this far above the sheer and outside the hull. */
const RIM = { lift: 0.012, out: 0.014, endOut: 0.012, thickness: 0.02 };
const STRAKE_DROP = 0.04;
const BOOT = { low: 0.005, high: 0.035, out: 0.003 };

const LEAST_SOLE = 0.01;
const UP: Vec3 = [0, 1, 0];
const DOWN: Vec3 = [0, -1, 0];

const built = new Map<number, HullGeometries>();

/** The hull at a level of detail, made once a page. */
export function hullFor(q: number): HullGeometries {
  let hull = built.get(q);
  if (!hull) {
    hull = buildHull(nq(SLICES, q));
    built.set(q, hull);
  }
  return hull;
}

export function buildHull(slices: number): HullGeometries {
  const faces: Record<HullPart, Faces> = {
    shell: new Faces(),
    inside: new Faces(),
    rim: new Faces(),
    strake: new Faces(),
    boot: new Faces(),
    sole: new Faces(),
  };
  for (let i = 0; i < slices; i++) {
    const aft = sectionAt(-1 + (2 * i) / slices);
    const fore = sectionAt(-1 + (2 * (i + 1)) / slices);
    addSkins(faces, aft, fore);
    addGunwale(faces, aft, fore, 1);
    addGunwale(faces, aft, fore, -1);
    addSole(faces.sole, aft, fore);
  }
  addTransom(faces, -1);
  addTransom(faces, 1);
  return {
    shell: faces.shell.toGeometry(),
    inside: faces.inside.toGeometry(),
    rim: faces.rim.toGeometry(),
    strake: faces.strake.toGeometry(),
    boot: faces.boot.toGeometry(),
    sole: faces.sole.toGeometry(),
  };
}

interface HullSection {
  t: number;
  z: number;
  /** The inner skin ends inside the end panels, the gunwale a little outside them. */
  innerZ: number;
  rimZ: number;
  outer: Section;
  inner: Section;
}

function sectionAt(t: number): HullSection {
  const innerEnd = HL - RIM.thickness;
  const z = t * HL;
  const innerZ = clamp(z, -innerEnd, innerEnd);
  const rimZ = z + (Math.abs(t) === 1 ? t * RIM.endOut : 0);
  return { t, z, innerZ, rimZ, outer: profile(t, false), inner: profile(t, true) };
}

function addSkins({ shell, inside }: Record<HullPart, Faces>, aft: HullSection, fore: HullSection): void {
  for (let run = 0; run < 6; run++) {
    const [x0, y0] = aft.outer[run]!;
    const [x1, y1] = aft.outer[run + 1]!;
    const outward: Vec3 = [(x0 + x1) / 2, (y0 + y1) / 2 - 0.1, 0];
    shell.quad(
      at(aft.outer, run, aft.z),
      at(aft.outer, run + 1, aft.z),
      at(fore.outer, run, fore.z),
      at(fore.outer, run + 1, fore.z),
      outward,
    );
    inside.quad(
      at(aft.inner, run, aft.innerZ),
      at(aft.inner, run + 1, aft.innerZ),
      at(fore.inner, run, fore.innerZ),
      at(fore.inner, run + 1, fore.innerZ),
      [-outward[0], -outward[1], 0],
    );
  }
}

/** Cap and rubbing strake along one side (+1 port), and the stripe at the waterline below them. */
function addGunwale(
  { rim, strake, boot }: Record<HullPart, Faces>,
  aft: HullSection,
  fore: HullSection,
  side: number,
): void {
  const sheer = side > 0 ? 0 : 6;
  const outward: Vec3 = [side, 0, 0];
  const edge = ({ outer, rimZ }: HullSection, out: number, lift: number): Vec3 => {
    const [x, y] = outer[sheer]!;
    return [x + side * out, y + lift, rimZ];
  };
  const innerEdge = ({ inner, innerZ }: HullSection, lift: number): Vec3 => {
    const [x, y] = inner[sheer]!;
    return [x, y + lift, innerZ];
  };
  rim.quad(
    edge(aft, RIM.out, RIM.lift),
    innerEdge(aft, RIM.lift),
    edge(fore, RIM.out, RIM.lift),
    innerEdge(fore, RIM.lift),
    UP,
  );
  // Its inner face, down to the skin.
  rim.quad(innerEdge(aft, RIM.lift), innerEdge(aft, 0), innerEdge(fore, RIM.lift), innerEdge(fore, 0), [
    -side,
    0,
    0,
  ]);
  strake.quad(
    edge(aft, RIM.out, RIM.lift),
    edge(aft, RIM.out, -STRAKE_DROP),
    edge(fore, RIM.out, RIM.lift),
    edge(fore, RIM.out, -STRAKE_DROP),
    outward,
  );
  // Seen from the water, the strake would be open below.
  strake.quad(
    edge(aft, RIM.out, -STRAKE_DROP),
    edge(aft, -RIM.out, -STRAKE_DROP),
    edge(fore, RIM.out, -STRAKE_DROP),
    edge(fore, -RIM.out, -STRAKE_DROP),
    DOWN,
  );
  boot.quad(
    onTopside(aft, BOOT.low, side),
    onTopside(aft, BOOT.high, side),
    onTopside(fore, BOOT.low, side),
    onTopside(fore, BOOT.high, side),
    outward,
  );
}

/** A point on the outer skin between chine and sheer at a height, just proud of it. */
function onTopside({ outer, z }: HullSection, height: number, side: number): Vec3 {
  const [chineX, chineY] = outer[1]!;
  const [sheerX, sheerY] = outer[0]!;
  const share = clamp((height - chineY) / (sheerY - chineY), 0, 1);
  const x = chineX + (sheerX - chineX) * share + BOOT.out;
  return [side * x, chineY + (sheerY - chineY) * share, z];
}

function addSole(sole: Faces, aft: HullSection, fore: HullSection): void {
  const aftHalf = soleHalf(aft.t);
  const foreHalf = soleHalf(fore.t);
  if (Math.max(aftHalf, foreHalf) <= LEAST_SOLE) return;
  sole.quad(
    [-aftHalf, SOLE_Y, aft.innerZ],
    [aftHalf, SOLE_Y, aft.innerZ],
    [-foreHalf, SOLE_Y, fore.innerZ],
    [foreHalf, SOLE_Y, fore.innerZ],
    UP,
  );
}

/** The flat end of the pram at the stern (−1) or the bow (+1), closed outside and inside. */
function addTransom({ shell, inside, rim, strake }: Record<HullPart, Faces>, end: number): void {
  const { outer, inner, z, innerZ, rimZ } = sectionAt(end);
  const outward: Vec3 = [0, 0, end];
  const inward: Vec3 = [0, 0, -end];
  for (let run = 0; run < 6; run++) {
    shell.quad(
      at(outer, run, z),
      at(outer, run + 1, z),
      at(inner, run, innerZ),
      at(inner, run + 1, innerZ),
      outward,
    );
  }
  const { ys, yb } = station(end);
  const middle = (ys + yb) / 2;
  for (let i = 0; i < 7; i++) {
    const next = (i + 1) % 7;
    shell.triangle([0, middle, z], at(outer, i, z), at(outer, next, z), outward);
    inside.triangle([0, middle, innerZ], at(inner, i, innerZ), at(inner, next, innerZ), inward);
  }

  const [port, starboard] = [outer[0]!, outer[6]!];
  const [innerPort, innerStarboard] = [inner[0]!, inner[6]!];
  const edge = (x: number, lift: number): Vec3 => [x + Math.sign(x) * RIM.out, ys + lift, rimZ];
  rim.quad(
    edge(port[0], RIM.lift),
    edge(starboard[0], RIM.lift),
    [innerPort[0], ys + RIM.lift, innerZ],
    [innerStarboard[0], ys + RIM.lift, innerZ],
    UP,
  );
  rim.quad(
    [innerPort[0], ys + RIM.lift, innerZ],
    [innerStarboard[0], ys + RIM.lift, innerZ],
    [innerPort[0], ys, innerZ],
    [innerStarboard[0], ys, innerZ],
    inward,
  );
  // The strake runs on around the end, or there would be a gap below the cap.
  strake.quad(
    edge(port[0], RIM.lift),
    edge(starboard[0], RIM.lift),
    edge(port[0], -STRAKE_DROP),
    edge(starboard[0], -STRAKE_DROP),
    outward,
  );
  strake.quad(
    edge(port[0], -STRAKE_DROP),
    edge(starboard[0], -STRAKE_DROP),
    [port[0], ys - STRAKE_DROP, z],
    [starboard[0], ys - STRAKE_DROP, z],
    DOWN,
  );
}

function at(section: Section, point: number, z: number): Vec3 {
  const [x, y] = section[point]!;
  return [x, y, z];
}

/** Triangles turned to face where they are told to. */
class Faces {
  private readonly positions: number[] = [];

  /** Four corners, two by two: p–q and r–s are opposite edges. */
  quad(p: Vec3, q: Vec3, r: Vec3, s: Vec3, toward: Vec3): void {
    this.triangle(p, q, r, toward);
    this.triangle(q, s, r, toward);
  }

  triangle(a: Vec3, b: Vec3, c: Vec3, toward: Vec3): void {
    const u = [b[0] - a[0], b[1] - a[1], b[2] - a[2]] as const;
    const v = [c[0] - a[0], c[1] - a[1], c[2] - a[2]] as const;
    const normal = [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]] as const;
    const facing = normal[0] * toward[0] + normal[1] * toward[1] + normal[2] * toward[2];
    // Corners that fall together, such as where the sole runs out.
    if (Math.hypot(...normal) < 1e-12) return;
    this.positions.push(...a, ...(facing < 0 ? [...c, ...b] : [...b, ...c]));
  }

  toGeometry(): BufferGeometry {
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new Float32BufferAttribute(this.positions, 3));
    return toCreasedNormals(geometry, CREASE);
  }
}
