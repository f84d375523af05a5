import { Vector3 } from 'three';
import { smooth } from '#base/numbers';
import type { CameraPose, RigBoat, RigScene } from './rigs';

/** The places round its subject that the camera may choose from: so many radians apart, so many to each side. */
const STEP = Math.PI / 12;
const STEPS = 12;
/** What a camera place costs: 1 for each hidden subject, and up to this for going round to the opposite side. */
const WAY_COST = 0.5;
/** Another place must be better by that, or the camera would wander. */
const WORTH = 0.3;
const LOOK_EVERY_S = 0.25;
const EASE_S = 1.6;
/** So slowly a picture narrows again once a boat has left it: at a mark they come and go, and the lens would pump. */
const NARROW_S = 25;
/** A boat so near before the camera crowds the picture, in shares of the way to the subject; radians off its middle. */
const CROWDING = { none: 0.8, full: 0.5, aside: 0.5 };
/** What is seen of a hull end on, as a share of its length, and some water beside it. */
const END_ON = 0.4;
const AIR = 1.3;

const scratchEye = new Vector3();

/** Finds the side from which a shot's subjects are seen, when other boats or one of themselves stand in the way, and
 *  keeps a picture of many boats wide enough. */
export class Sight {
  private turn = 0;
  private goal = 0;
  private lookedAt = Number.NEGATIVE_INFINITY;
  private turnedAt = 0;
  private isNew = true;
  private readonly width = { left: 0, right: 0, at: 0 };

  /** The next picture is another shot's. */
  restart(): void {
    this.isNew = true;
  }

  /** Swings the camera round a place until it sees all subjects. */
  clear(scene: RigScene, { pos }: CameraPose, x: number, z: number, subjects: readonly RigBoat[]): void {
    const { wallS } = scene;
    if (this.isNew || Math.abs(wallS - this.lookedAt) > LOOK_EVERY_S) {
      this.lookedAt = wallS;
      this.look(scene, pos, x, z, subjects);
    }
    const passed = this.isNew ? Number.POSITIVE_INFINITY : Math.max(0, wallS - this.turnedAt);
    this.turn += (this.goal - this.turn) * (1 - Math.exp(-passed / EASE_S));
    this.turnedAt = wallS;
    this.isNew = false;
    turnRound(pos, x, z, this.turn, pos);
  }

  /** The angles that a picture spans which has to hold these: it widens at once. */
  span(wallS: number, left: number, right: number): Readonly<{ left: number; right: number }> {
    const { width } = this;
    const share = this.isNew ? 1 : 1 - Math.exp(-Math.max(0, wallS - width.at) / NARROW_S);
    width.left = Math.min(left, width.left + share * (left - width.left));
    width.right = Math.max(right, width.right + share * (right - width.right));
    width.at = wallS;
    this.isNew = false;
    return width;
  }

  private look(scene: RigScene, from: Vector3, x: number, z: number, subjects: readonly RigBoat[]): void {
    const costOf = (turn: number) => {
      const eye = turnRound(from, x, z, turn, scratchEye);
      let cost = (WAY_COST * Math.abs(turn)) / Math.PI;
      for (const boat of scene.boats.values()) {
        if (!boat.visible) continue;
        for (const subject of subjects) cost += hiding(boat, subject, eye);
        if (!subjects.includes(boat)) cost += crowding(boat, eye, x, z);
      }
      return cost;
    };
    let least = this.isNew ? Number.POSITIVE_INFINITY : costOf(this.goal) - WORTH;
    for (let step = -STEPS; step <= STEPS; step++) {
      const cost = costOf(step * STEP);
      if (cost >= least) continue;
      least = cost;
      this.goal = step * STEP;
    }
  }
}

function turnRound(from: Vector3, x: number, z: number, turn: number, result: Vector3): Vector3 {
  const dx = from.x - x;
  const dz = from.z - z;
  const sin = Math.sin(turn);
  const cos = Math.cos(turn);
  return result.set(x + dx * cos - dz * sin, from.y, z + dx * sin + dz * cos);
}

/** How much of a subject a boat hides from an eye, 0 to 1. */
function hiding(boat: RigBoat, subject: RigBoat, eye: Vector3): number {
  if (boat === subject) return 0;
  const { x, z } = subject.root.position;
  const [toX, toZ] = [x - eye.x, z - eye.z];
  const [boatX, boatZ] = [boat.root.position.x - eye.x, boat.root.position.z - eye.z];
  const away = Math.hypot(toX, toZ);
  const share = (boatX * toX + boatZ * toZ) / away ** 2;
  if (share <= 0 || share >= 1 || eye.y * (1 - share) > boat.mastTop.y) return 0;
  const aside = Math.abs(boatX * toZ - boatZ * toX) / away;
  const room = AIR * (halfWidth(boat, toX, toZ) + halfWidth(subject, toX, toZ) * share);
  return Math.max(0, 1 - aside / room);
}

/** As seen along a way. */
function halfWidth({ hdg, length }: RigBoat, toX: number, toZ: number): number {
  const heading = ((hdg ?? 0) * Math.PI) / 180;
  const across = Math.abs(Math.sin(heading) * toZ + Math.cos(heading) * toX) / Math.hypot(toX, toZ);
  return (length / 2) * Math.max(END_ON, across);
}

function crowding({ root }: RigBoat, eye: Vector3, x: number, z: number): number {
  const [toX, toZ] = [x - eye.x, z - eye.z];
  const [boatX, boatZ] = [root.position.x - eye.x, root.position.z - eye.z];
  const away = Math.hypot(toX, toZ);
  const boatAway = Math.hypot(boatX, boatZ);
  const ahead = (boatX * toX + boatZ * toZ) / (away * boatAway || 1);
  return ahead < Math.cos(CROWDING.aside) ? 0 : smooth(CROWDING.none, CROWDING.full, boatAway / away);
}
