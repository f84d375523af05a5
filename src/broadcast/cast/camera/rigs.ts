import { Box2, Vector2, Vector3 } from 'three';
import { clamp, smooth } from '#base/numbers';
import type { FleetBoat } from '#world/fleet/boats';
import type { Shot, ShotKind } from '../../director/types';
import type { SceneLine, ScenePoint } from '../../types';
import { keepClear } from './clearance';
import type { Sight } from './sight';

/** Where a camera stands and looks, and how wide it sees, degrees. */
export interface CameraPose {
  pos: Vector3;
  look: Vector3;
  fov: number;
}

/** What the shots are framed by. */
export interface RigScene {
  /** Every boat by id, drawn or not. */
  boats: ReadonlyMap<string, RigBoat>;
  middle: ScenePoint;
  start: SceneLine | null;
  finish: SceneLine | null;
  marks: readonly { p: ScenePoint }[];
  /** The one that a shot of a mark is about. */
  mark: ScenePoint | null;
  /** From where the boats come to it. */
  from: ScenePoint | null;
  /** Whose finish is the one to see now. */
  finisher: string | null;
  /** Who has finished: those lie about the last mark for long, and no shot of it is about them. */
  home: ReadonlySet<string>;
  /** Keeps other boats out of the way. */
  sight: Sight;
  /** Where the wind comes from; null counts as the south. */
  twd: number | null;
  /** The page's clock, seconds. */
  wallS: number;
  /** The picture's width over its height. */
  aspect: number;
  /** Null where nothing is known about the shore. */
  isWater: ((x: number, z: number) => boolean) | null;
}

export type RigBoat = Pick<FleetBoat, 'visible' | 'length' | 'hdg' | 'mastTop'> & {
  info: Pick<FleetBoat['info'], 'role'>;
  root: { position: Vector3 };
};

/** Sees so many times the angle between its subjects, within limits in degrees. */
interface Lens {
  least: number;
  most: number;
  room: number;
}

/** Writes the pose; false when what it shows isn't there. */
type Rig = (scene: RigScene, ids: readonly string[], pose: CameraPose) => boolean;

const DEG = Math.PI / 180;
const SOUTH = 180;
/** What the panels leave free is about as wide as high. A screen that stands upright is narrower than this (width over
 *  height): it gets a wider lens, to show as much at the sides. */
const SQUARE = 0.9;
/** The nearer boats are to a mark, the more they count; the greater this is, the less so, metres. */
const NEAREST = 15;
/** Over the water, metres. */
const SAIL_MIDDLE = 2;

/** From upwind, high over the fleet and so many metres of its way to the next mark: with the whole leg in the picture
 *  nobody would find the boats. */
const WIDE = {
  ...{ pitch: 36 * DEG, margin: 1.15, leastRadius: 30, ahead: 10 },
  /** The panels take from the width. */
  panels: 1.12,
  /** What lies along the view looks shorter. */
  foreshortened: 0.82,
  fov: { least: 50, most: 50, room: 1 },
};
/** From beyond the line's far end and a little to the side from which the boats come, along the line; shares are of its
 *  length. */
const LINE = {
  beyond: { ofLine: 0.2, metres: 12 },
  aside: { ofLine: 0.14, metres: 8 },
  height: { ofLine: 0.035, metres: 5 },
  look: { pin: 0.45, aside: 0.05 },
  fov: 32,
};
/** Close to the boat that crosses, from the side where the boats come from: those who are home lie beyond it. The lens
 *  takes in so many metres of its way to the line. */
const FINISH = {
  ofLength: 6.5,
  more: 9,
  height: 0.42,
  offLine: 40 * DEG,
  way: 4,
  fov: { least: 20, most: 26, room: 1.8 },
};
/** From beyond the mark and a little to the left of the boats' way, metres; the lens takes in the mark and the boats,
 *  with some room beside them. The nearer a boat is to the mark, the more the picture is about it. */
const MARK = {
  ...{ near: 300, beyond: 50, left: 14, height: 9 },
  /** A boat so much further from the mark than the nearest one is still in the picture, or no longer, metres. */
  ...{ among: 16, gone: 40 },
  /** Boats at the mark itself don't swing the camera round: from there on the leg's direction tells. */
  ofLeg: 40,
  fov: { least: 22, most: 56, room: 1.35 },
};
/** From abeam of the pair; shares are of the camera's distance. */
const DUEL = {
  ...{ least: 28, ofGap: 2.4, more: 12, back: 0.45, height: 0.38, leastWay: 1 },
  fov: { least: 26, most: 32, room: 1.8 },
};
/** A slow circle, rad/s. */
const TACK = { ofLength: 8, more: 10, yaw: 0.9, turn: 0.08, height: 0.32, lookHeight: 1, fov: 26 };
/** From the starboard quarter. */
const CHASE = {
  ofLength: 6.5,
  more: 9,
  fromStern: 0.75,
  height: 0.26,
  aheadLengths: 1.2,
  lookHeight: 1.4,
  fov: 24,
};

const UP = new Vector3(0, 1, 0);
const scratchBox = new Box2();
const scratchReach = new Box2();
const scratchSpot = new Vector2();
const scratchPoint = new Vector3();
const scratchOther = new Vector3();

const RIGS: Record<ShotKind, Rig> = {
  WIDE: wide,
  START: (scene, _ids, pose) => alongLine(scene.start ?? scene.finish, scene, pose),
  FINISH: (scene, _ids, pose) => crossing(scene, pose) || alongLine(scene.finish ?? scene.start, scene, pose),
  MARK: rounding,
  DUEL: (scene, ids, pose) => duel(scene, ids, pose) || chase(scene, ids, pose),
  TACK: circle,
  LEADER: chase,
  FASTEST: chase,
  FOLLOW: chase,
  // Only while the boat has no position; else its own seat carries the camera.
  ONBOARD: chase,
};

/** Frames a shot; the whole course where its subject is missing. */
export function frameShot(
  scene: RigScene,
  { kind, ids }: Pick<Shot, 'kind' | 'ids'>,
  pose: CameraPose,
): void {
  if (!RIGS[kind](scene, ids, pose)) wide(scene, ids, pose);
  if (scene.aspect < SQUARE)
    pose.fov = (2 * Math.atan(Math.tan((pose.fov / 2) * DEG) * (SQUARE / scene.aspect))) / DEG;
  keepClear(scene, pose);
}

function wide(
  { boats, marks, mark, start, middle, twd }: RigScene,
  _ids: readonly string[],
  pose: CameraPose,
): boolean {
  const [ux, uz] = toWind(twd);
  // Toward the wind, and across it.
  const box = scratchBox.makeEmpty();
  const spot = (x: number, z: number) => scratchSpot.set(x * ux + z * uz, z * ux - x * uz);
  for (const boat of boats.values()) {
    if (isRacer(boat)) box.expandByPoint(spot(boat.root.position.x, boat.root.position.z));
  }
  for (const [x, z] of start ?? []) box.expandByPoint(spot(x, z));
  if (box.isEmpty()) for (const { p } of marks) box.expandByPoint(spot(p[0], p[1]));
  if (box.isEmpty()) box.expandByPoint(spot(middle[0], middle[1]));
  if (mark) {
    const reach = scratchReach.copy(box).expandByScalar(WIDE.ahead);
    box.expandByPoint(reach.clampPoint(spot(mark[0], mark[1]), scratchSpot));
  }

  const { x: length, y: width } = box.getSize(scratchSpot).multiplyScalar(0.5);
  const radius = Math.max(WIDE.leastRadius, WIDE.foreshortened * length, WIDE.panels * width);
  const distance = (WIDE.margin * radius) / Math.tan((WIDE.fov.least / 2) * DEG);
  const { x: along, y: across } = box.getCenter(scratchSpot);
  const place = (upwind: number): ScenePoint => [
    (along + upwind) * ux - across * uz,
    (along + upwind) * uz + across * ux,
  ];
  const [x, z] = place(distance * Math.cos(WIDE.pitch));
  pose.pos.set(x, distance * Math.sin(WIDE.pitch), z);
  frameBoth(pose, place(length), place(-length), WIDE.fov);
  return true;
}

function alongLine(line: SceneLine | null, { twd }: RigScene, pose: CameraPose): boolean {
  if (!line) return false;
  const [[ax, az], [bx, bz]] = line;
  const length = Math.hypot(bx - ax, bz - az);
  const [ux, uz] = toWind(twd);
  const beyond = (LINE.beyond.ofLine * length + LINE.beyond.metres) / (length || 1);
  const aside = LINE.aside.ofLine * length + LINE.aside.metres;
  const height = LINE.height.ofLine * length + LINE.height.metres;
  pose.pos.set(bx + (bx - ax) * beyond - ux * aside, height, bz + (bz - az) * beyond - uz * aside);
  const { pin } = LINE.look;
  const off = LINE.look.aside * length;
  pose.look.set(ax * pin + bx * (1 - pin) - ux * off, 0, az * pin + bz * (1 - pin) - uz * off);
  pose.fov = LINE.fov;
  return true;
}

function crossing(scene: RigScene, pose: CameraPose): boolean {
  const boat = drawn(scene, scene.finisher ?? undefined);
  if (!boat || !scene.finish) return false;
  const { x, z } = boat.root.position;
  const [[ax, az], [bx, bz]] = scene.finish;
  const length = Math.hypot(bx - ax, bz - az) || 1;
  const [ex, ez] = [(bx - ax) / length, (bz - az) / length];
  const distance = FINISH.ofLength * boat.length + FINISH.more;
  const { from } = scene;
  const side = from ? Math.sign((from[0] - ax) * ez - (from[1] - az) * ex) : 0;
  const along = distance * Math.cos(FINISH.offLine);
  const before = distance * Math.sin(FINISH.offLine) * side;
  pose.pos.set(x + ex * along + ez * before, FINISH.height * distance, z + ez * along - ex * before);
  scene.sight.clear(scene, pose, x, z, [boat]);
  const toLine = clamp((ax - x) * ez - (az - z) * ex, -FINISH.way, FINISH.way);
  frameBoth(pose, [x + toLine * ez, z - toLine * ex], [x, z], FINISH.fov);
  return true;
}

function rounding(scene: RigScene, _ids: readonly string[], pose: CameraPose): boolean {
  const { mark, from, twd } = scene;
  if (!mark) return false;
  const [mx, mz] = mark;
  const [lx, lz] = from ? [mx - from[0], mz - from[1]] : toWind(twd);
  const ofLeg = MARK.ofLeg / (Math.hypot(lx, lz) || 1);
  const near = boatsNear(scene, ({ x, z }) => {
    const away = Math.hypot(x - mx, z - mz);
    return away < MARK.near ? away : Number.POSITIVE_INFINITY;
  }) ?? [mx - lx * ofLeg, mz - lz * ofLeg];
  const [wx, wz] = [mx - near[0] + lx * ofLeg, mz - near[1] + lz * ofLeg];
  const way = Math.hypot(wx, wz) || 1;
  const [vx, vz] = [wx / way, wz / way];
  const { beyond, left } = MARK;
  pose.pos.set(mx + beyond * vx + left * vz, MARK.height, mz + beyond * vz - left * vx);
  frameBoth(pose, mark, near, MARK.fov);
  frameCrowd(scene, mark, pose);
  return true;
}

/** Turns and widens a view of the mark so that it holds all who round it now. Their middle wouldn't do: in the thick of
 *  a rounding that is the mark itself, however far apart they are. */
function frameCrowd({ boats, home, sight, wallS }: RigScene, mark: ScenePoint, pose: CameraPose): void {
  const { pos, look } = pose;
  const awayOf = ({ root: { position } }: RigBoat) => Math.hypot(position.x - mark[0], position.z - mark[1]);
  let nearest = MARK.near;
  for (const [id, boat] of boats) {
    if (isRacer(boat) && !home.has(id)) nearest = Math.min(nearest, awayOf(boat));
  }
  let [left, right] = [0, 0];
  for (const [id, boat] of boats) {
    if (!isRacer(boat) || home.has(id)) continue;
    const { x, z } = boat.root.position;
    const aside = smooth(MARK.gone, MARK.among, awayOf(boat) - nearest) * turnTo(pos, mark, x, z);
    left = Math.min(left, aside);
    right = Math.max(right, aside);
  }
  const span = sight.span(wallS, left, right);
  const turn = (span.left + span.right) / 2 - turnTo(pos, mark, look.x, look.z);
  look.sub(pos).applyAxisAngle(UP, -turn).add(pos);
  pose.fov = clamp(((span.right - span.left) / DEG) * MARK.fov.room, MARK.fov.least, MARK.fov.most);
}

function isRacer({ visible, info }: RigBoat): boolean {
  return visible && info.role === 'sailor';
}

/** Radians to the right from one place to another, as seen from above a third. */
function turnTo(from: Vector3, [ax, az]: ScenePoint, bx: number, bz: number): number {
  const [x, z] = [ax - from.x, az - from.z];
  const [toX, toZ] = [bx - from.x, bz - from.z];
  return Math.atan2(x * toZ - z * toX, x * toX + z * toZ);
}

/** Where most goes on: the middle of the boats, the less `away` the more they count. */
function boatsNear({ boats, home }: RigScene, away: (at: Vector3) => number): ScenePoint | null {
  let [x, z, sum] = [0, 0, 0];
  for (const [id, boat] of boats) {
    if (!isRacer(boat) || home.has(id)) continue;
    const { position } = boat.root;
    const weight = (away(position) + NEAREST) ** -2;
    x += weight * position.x;
    z += weight * position.z;
    sum += weight;
  }
  return sum ? [x / sum, z / sum] : null;
}

/** Looks halfway between two places as they are seen, which isn't halfway on the water. */
function frameBoth(pose: CameraPose, a: ScenePoint, b: ScenePoint, { least, most, room }: Lens): void {
  const toA = scratchPoint.set(a[0], SAIL_MIDDLE, a[1]).sub(pose.pos);
  const toB = scratchOther.set(b[0], SAIL_MIDDLE, b[1]).sub(pose.pos);
  pose.fov = clamp((toA.angleTo(toB) / DEG) * room, least, most);
  const distance = toA.length();
  pose.look.copy(toA.normalize()).add(toB.normalize()).setLength(distance).add(pose.pos);
}

function duel(scene: RigScene, [first, second]: readonly string[], pose: CameraPose): boolean {
  const a = drawn(scene, first);
  const b = drawn(scene, second);
  if (!a || !b) return false;
  const [ax, az] = ahead(a);
  const [bx, bz] = ahead(b);
  const { x, z } = scratchPoint.copy(a.root.position).add(b.root.position).multiplyScalar(0.5);
  const sum = Math.hypot(ax + bx, az + bz);
  // Boats that meet head on have no common way.
  const [fx, fz] = sum > DUEL.leastWay ? [(ax + bx) / sum, (az + bz) / sum] : [ax, az];
  const gap = a.root.position.distanceTo(b.root.position);
  const distance = Math.max(DUEL.least, DUEL.ofGap * gap + DUEL.more);
  const back = DUEL.back * distance;
  pose.pos.set(x - fz * distance - fx * back, DUEL.height * distance, z + fx * distance - fz * back);
  scene.sight.clear(scene, pose, x, z, [a, b]);
  frameBoth(pose, [a.root.position.x, a.root.position.z], [b.root.position.x, b.root.position.z], DUEL.fov);
  return true;
}

function circle(scene: RigScene, [id]: readonly string[], pose: CameraPose): boolean {
  const boat = drawn(scene, id);
  if (!boat) return false;
  const { x, z } = boat.root.position;
  const distance = TACK.ofLength * boat.length + TACK.more;
  const yaw = TACK.yaw + TACK.turn * scene.wallS;
  pose.pos.set(x + distance * Math.sin(yaw), TACK.height * distance, z + distance * Math.cos(yaw));
  scene.sight.clear(scene, pose, x, z, [boat]);
  pose.look.set(x, TACK.lookHeight, z);
  pose.fov = TACK.fov;
  return true;
}

function chase(scene: RigScene, [id]: readonly string[], pose: CameraPose): boolean {
  const boat = drawn(scene, id);
  if (!boat) return false;
  const { x, z } = boat.root.position;
  const [fx, fz] = ahead(boat);
  const distance = CHASE.ofLength * boat.length + CHASE.more;
  const back = distance * Math.cos(CHASE.fromStern);
  const aside = distance * Math.sin(CHASE.fromStern);
  pose.pos.set(x - fx * back - fz * aside, CHASE.height * distance, z - fz * back + fx * aside);
  scene.sight.clear(scene, pose, x, z, [boat]);
  const lead = CHASE.aheadLengths * boat.length;
  pose.look.set(x + fx * lead, CHASE.lookHeight, z + fz * lead);
  pose.fov = CHASE.fov;
  return true;
}

function drawn({ boats }: RigScene, id: string | undefined): RigBoat | null {
  const boat = id === undefined ? undefined : boats.get(id);
  return boat?.visible ? boat : null;
}

function ahead({ hdg }: RigBoat): [x: number, z: number] {
  return along(hdg ?? 0);
}

function toWind(twd: number | null): [x: number, z: number] {
  return along(twd ?? SOUTH);
}

function along(compass: number): [x: number, z: number] {
  return [Math.sin(compass * DEG), -Math.cos(compass * DEG)];
}
