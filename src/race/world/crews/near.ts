import { MathUtils } from 'three';
import { clamp, smooth } from '#base/numbers';
import type { FleetBoat } from '#world/fleet/boats';
import { makePerson, type Person, posePerson, raisePerson } from '#world/optimist/optimist';
import type { Posture } from './posture';
import { type CrewPlan, HABITS } from './seats';

const { lerp } = MathUtils;
const DEG = Math.PI / 180;

/** Nobody crosses in step with the next one, seconds. */
const APART_S = 0.12;
const LITE_DETAIL = 0.45;

/** Standing on the centreboard of a boat that lies on its side: hips over feet, and where they are from the board's root
 *  (metres for the Optimist's sailor), leaning so far back. */
const ON_BOARD = { hips: 0.5, lean: 0.75, up: 0.55, away: 0.85, along: 0.45 };
/** Degrees of heel at which the sailor stands there, and at which they have climbed in. */
const CLIMBING = { out: 70, in: 10 };

/** One of the crew. */
interface Mate extends Person {
  z: number;
  /** The boom's side that they sit opposite of (1 starboard), and for how long the boom has been on the other one. */
  side: 1 | -1;
  waited: number;
}

const scratchOptions = { dt: 0, helmSide: 1 };

/** The people on a boat as seen from near. */
export class NearCrew {
  readonly mates: readonly Mate[];

  constructor(
    private readonly boat: FleetBoat,
    private readonly plan: CrewPlan,
    lite: boolean,
  ) {
    this.mates = plan.seats.map((z, i) => {
      const number = i + boat.length * boat.info.name.length;
      const person = makePerson({ vest: boat.info.color, number, q: lite ? LITE_DETAIL : 1 });
      person.root.scale.setScalar(plan.size * HABITS[i]!.size);
      boat.att.add(person.root);
      return Object.assign(person, { z, side: 1 as const, waited: 0 });
    });
  }

  show(isShown: boolean): void {
    for (const { root } of this.mates) root.visible = isShown;
  }

  /** Has them sit where they belong, instead of crossing from wherever they were last seen. */
  settle(): void {
    for (const mate of this.mates) mate.cross = mate.dyn = undefined;
  }

  sail({ side, lean, seat }: Posture, dt: number, timeS: number): void {
    const { boat, mates, plan } = this;
    scratchOptions.dt = dt;
    for (let i = 0; i < mates.length; i++) {
      const mate = mates[i]!;
      mate.waited = side === mate.side ? 0 : mate.waited + dt;
      if (mate.waited > i * APART_S || !mate.cross) mate.side = side;
      scratchOptions.helmSide = mate.side;
      const habit = HABITS[i]!;
      posePerson(
        mate,
        boat.boom,
        boat.heel * DEG,
        clamp(lean + habit.lean, 0, 1),
        timeS + 1.7 * i,
        scratchOptions,
      );
      const { across, duck, root } = mate;
      const lower = plan.size * duck + plan.step * (1 - Math.abs(across));
      root.position.set(seat * across, plan.y - lower, mate.z);
      root.rotation.set(0, habit.turn * across, 0);
    }
  }

  /** The helmsman rights the boat. */
  right(timeS: number): void {
    const { boat, plan } = this;
    const mate = this.mates[0]!;
    const side = boat.heel < 0 ? -1 : 1;
    scratchOptions.dt = 0;
    scratchOptions.helmSide = side;
    mate.cross = undefined;
    posePerson(mate, 0, 0, ON_BOARD.lean, timeS, scratchOptions);
    raisePerson(mate, ON_BOARD.hips, 0, timeS);
    const out = smooth(CLIMBING.in, CLIMBING.out, Math.abs(boat.heel));
    const { size } = plan;
    mate.root.position.set(
      side * lerp(plan.x.in, size * ON_BOARD.up, out),
      lerp(plan.y, -size * ON_BOARD.away, out),
      lerp(mate.z, ON_BOARD.along, out),
    );
    mate.root.rotation.z = -clamp(out, 0, 1) * boat.heel * DEG;
  }

  dispose(): void {
    for (const mate of this.mates) {
      mate.root.removeFromParent();
      mate.dispose();
    }
  }
}
