import { Box2, Vector2, Vector3 } from 'three';
import { clamp } from '#base/numbers';
import type { FleetBoat } from '#world/fleet/boats';
import type { Shot, ShotKind } from '../../director/types';
import type { SceneLine, ScenePoint } from '../../types';
import { keepClear } from './clearance';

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
  /** Where the wind comes from; null counts as the south. */
  twd: number | null;
  /** The page's clock, seconds. */
  wallS: number;
  /** Null where nothing is known about the shore. */
  isWater: ((x: number, z: number) => boolean) | null;
}

export type RigBoat = Pick<FleetBoat, 'visible' | 'length' | 'hdg' | 'mastTop'> & {
  info: Pick<FleetBoat['info'], 'role'>;
  root: { position: Vector3 };
};

/** Writes the pose; false when what it shows isn't there. */
type Rig = (scene: RigScene, ids: readonly string[], pose: CameraPose) => boolean;

const DEG = Math.PI / 180;
const SOUTH = 180;

/** From upwind, high over the fleet and so many metres of its way to the next mark: with the whole leg in the picture
 *  nobody would find the boats. What is near looks larger, so the picture's middle is nearer than theirs, by a share of
 *  their half length. */
const WIDE = { pitch: 42 * DEG, margin: 1.2, nearer: 0.2, leastRadius: 40, ahead: 120, fov: 50 };
/** From beyond the line's far end and a little to the side from which the boats come, along the line; shares are of its
 *  length. */
const LINE = {
  beyond: { ofLine: 0.2, metres: 12 },
  aside: { ofLine: 0.14, metres: 8 },
  height: { ofLine: 0.035, metres: 5 },
  look: { pin: 0.55, aside: 0.05 },
  /** Boats come to the finish from afar. */
  fov: { start: 34, finish: 42 },
};
/** From beyond the mark and a little to the left of the boats' way, metres; the lens takes in the mark and the boats,
 *  with some room beside them. */
const MARK = {
  ...{ near: 300, unseen: 50, beyond: 50, left: 22, height: 10, lookAtMark: 0.55 },
  fov: { least: 18, most: 38, room: 1.3 },
};
/** From abeam of the pair; shares are of the camera's distance. */
const DUEL = {
  least: 28,
  ofGap: 2.4,
  more: 12,
  back: 0.45,
  height: 0.38,
  ahead: 2,
  lookHeight: 0.8,
  fov: 26,
  leastWay: 1,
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

const scratchBox = new Box2();
const scratchReach = new Box2();
const scratchSpot = new Vector2();
const scratchPoint = new Vector3();
const scratchOther = new Vector3();

const RIGS: Record<ShotKind, Rig> = {
  WIDE: wide,
  START: (scene, _ids, pose) => alongLine(scene.start ?? scene.finish, null, scene, pose, LINE.fov.start),
  FINISH: (scene, _ids, pose) =>
    alongLine(scene.finish ?? scene.start, scene.from, scene, pose, LINE.fov.finish),
  MARK: rounding,
  DUEL: (scene, ids, pose) => duel(scene, ids, pose) || chase(scene, ids, pose),
  TACK: circle,
  LEADER: chase,
  FASTEST: chase,
  FOLLOW: chase,
  // While the boat has no position.
  ONBOARD: chase,
};

/** Frames a shot; the whole course where its subject is missing. */
export function frameShot(
  scene: RigScene,
  { kind, ids }: Pick<Shot, 'kind' | 'ids'>,
  pose: CameraPose,
): void {
  if (!RIGS[kind](scene, ids, pose)) wide(scene, ids, pose);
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
  for (const { visible, info, root } of boats.values()) {
    if (visible && info.role === 'sailor') box.expandByPoint(spot(root.position.x, root.position.z));
  }
  for (const [x, z] of start ?? []) box.expandByPoint(spot(x, z));
  if (box.isEmpty()) for (const { p } of marks) box.expandByPoint(spot(p[0], p[1]));
  if (box.isEmpty()) box.expandByPoint(spot(middle[0], middle[1]));
  if (mark) {
    const reach = scratchReach.copy(box).expandByScalar(WIDE.ahead);
    box.expandByPoint(reach.clampPoint(spot(mark[0], mark[1]), scratchSpot));
  }

  const { x: length, y: width } = box.getSize(scratchSpot).multiplyScalar(0.5);
  const distance = (WIDE.margin * Math.max(WIDE.leastRadius, length, width)) / Math.tan((WIDE.fov / 2) * DEG);
  const { x: along, y: across } = box.getCenter(scratchSpot);
  const place = (point: Vector3, height: number, upwind: number) =>
    point.set((along + upwind) * ux - across * uz, height, (along + upwind) * uz + across * ux);
  place(pose.pos, distance * Math.sin(WIDE.pitch), distance * Math.cos(WIDE.pitch));
  place(pose.look, 0, WIDE.nearer * length);
  pose.fov = WIDE.fov;
  return true;
}

function alongLine(
  line: SceneLine | null,
  from: ScenePoint | null,
  { twd }: RigScene,
  pose: CameraPose,
  fov: number,
): boolean {
  if (!line) return false;
  const [[ax, az], [bx, bz]] = line;
  const length = Math.hypot(bx - ax, bz - az);
  const [wx, wz] = toWind(twd);
  // Boats on a run come from upwind.
  const side = from && (from[0] - ax) * wx + (from[1] - az) * wz > 0 ? 1 : -1;
  const [ux, uz] = [side * wx, side * wz];
  const beyond = (LINE.beyond.ofLine * length + LINE.beyond.metres) / (length || 1);
  const aside = LINE.aside.ofLine * length + LINE.aside.metres;
  const height = LINE.height.ofLine * length + LINE.height.metres;
  pose.pos.set(bx + (bx - ax) * beyond + ux * aside, height, bz + (bz - az) * beyond + uz * aside);
  const { pin } = LINE.look;
  const off = LINE.look.aside * length;
  pose.look.set(ax * pin + bx * (1 - pin) + ux * off, 0, az * pin + bz * (1 - pin) + uz * off);
  pose.fov = fov;
  return true;
}

function rounding({ boats, mark }: RigScene, _ids: readonly string[], pose: CameraPose): boolean {
  if (!mark) return false;
  const [mx, mz] = mark;
  let count = 0;
  let [x, z] = [0, 0];
  for (const { visible, root } of boats.values()) {
    if (!visible || Math.hypot(root.position.x - mx, root.position.z - mz) > MARK.near) continue;
    x += root.position.x;
    z += root.position.z;
    count++;
  }
  x = count ? x / count : mx;
  z = count ? z / count : mz + MARK.unseen;
  const way = Math.hypot(mx - x, mz - z) || 1;
  const [vx, vz] = [(mx - x) / way, (mz - z) / way];
  const { beyond, left, lookAtMark } = MARK;
  pose.pos.set(mx + beyond * vx + left * vz, MARK.height, mz + beyond * vz - left * vx);
  pose.look.set(mx * lookAtMark + x * (1 - lookAtMark), 0, mz * lookAtMark + z * (1 - lookAtMark));
  const { least, most, room } = MARK.fov;
  const toMark = scratchPoint.set(mx, 0, mz).sub(pose.pos);
  const toBoats = scratchOther.set(x, 0, z).sub(pose.pos);
  pose.fov = clamp((toMark.angleTo(toBoats) / DEG) * room, least, most);
  return true;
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
  pose.look.set(x + DUEL.ahead * fx, DUEL.lookHeight, z + DUEL.ahead * fz);
  pose.fov = DUEL.fov;
  return true;
}

function circle(scene: RigScene, [id]: readonly string[], pose: CameraPose): boolean {
  const boat = drawn(scene, id);
  if (!boat) return false;
  const { x, z } = boat.root.position;
  const distance = TACK.ofLength * boat.length + TACK.more;
  const yaw = TACK.yaw + TACK.turn * scene.wallS;
  pose.pos.set(x + distance * Math.sin(yaw), TACK.height * distance, z + distance * Math.cos(yaw));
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
