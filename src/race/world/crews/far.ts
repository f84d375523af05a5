import { type BufferGeometry, Group, Mesh } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { FleetBoat } from '#world/fleet/boats';
import { statue, vertexColours, vestMat } from '#world/optimist/optimist';
import type { Posture } from './posture';
import { type CrewPlan, HABITS } from './seats';

/** The one posture that far crews keep, as a share of the whole way out, and their detail. */
const POSTURE = { lean: 0.6, detail: 0.3 };
/** Radians that the whole crew leans out more or less than that. */
const SWAY = 0.7;
/** They shrink by so much while they duck. */
const DUCK = 0.35;
const CROSSING_S = 0.35;

/** What the far crews of one class share. */
export interface FarShape {
  body: BufferGeometry;
  vest: BufferGeometry;
}

export function farShape({ seats, size }: CrewPlan): FarShape {
  const people = seats.map((z, i) => {
    const { size: share, lean, turn } = HABITS[i]!;
    const scale = size * share;
    const { body, vest } = statue(POSTURE.lean + lean, POSTURE.detail);
    for (const part of [body, vest]) part.scale(scale, scale, scale).rotateY(turn).translate(0, 0, z);
    return { body, vest };
  });
  return {
    body: mergeGeometries(people.map(({ body }) => body)),
    vest: mergeGeometries(people.map(({ vest }) => vest)),
  };
}

/** A whole crew as one thing, drawn together with those of the other boats. */
export class FarCrew {
  readonly root = new Group();
  /** 1 to port, −1 to starboard, and between them while they cross. */
  private across = 0;

  constructor(boat: FleetBoat, { body, vest }: FarShape) {
    this.root.add(new Mesh(body, vertexColours()), new Mesh(vest, vestMat(boat.info.color)));
    boat.att.add(this.root);
  }

  pose({ side, lean, seat }: Posture, { y }: CrewPlan, dt: number): void {
    const { root } = this;
    this.across += (side - this.across) * (this.across ? 1 - Math.exp(-dt / CROSSING_S) : 1);
    const facing = this.across < 0 ? -1 : 1;
    root.position.set(seat * this.across, y, 0);
    root.rotation.z = -facing * SWAY * (lean - POSTURE.lean);
    root.scale.set(facing, 1 - DUCK * (1 - Math.abs(this.across)), 1);
  }
}
