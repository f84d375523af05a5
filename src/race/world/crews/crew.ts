import { MathUtils } from 'three';
import { clamp } from '#base/numbers';
import type { BoatState } from '#race/sim/types';
import type { FleetBoat } from '#world/fleet/boats';
import { makePerson, type Person, posePerson } from '#world/optimist/optimist';
import { type CrewPlan, fewer } from './seats';

const { lerp } = MathUtils;
const DEG = Math.PI / 180;

/** How far the body leans out, for the hike of the simulation: shares of its whole way. */
const LEAN = { inboard: 0.08, sitting: 0.12, hiking: 0.85 };
/** Nobody crosses in step with the next one, seconds. */
const APART_S = 0.12;
const LITE_DETAIL = 0.45;

/** One of the crew. */
interface Mate extends Person {
  z: number;
  /** The side last asked for, and for how long the boat has wanted the other one. */
  side: 1 | -1;
  waited: number;
}

const scratchOptions = { dt: 0, helmSide: 1 };

/** The people on one boat. */
export class Crew {
  readonly mates: Mate[];

  constructor(
    readonly boat: FleetBoat,
    private readonly plan: CrewPlan,
    lite: boolean,
  ) {
    const seats = lite ? fewer(plan.seats) : plan.seats;
    const vest = boat.info.color;
    this.mates = seats.map((z, i) => {
      const number = boat.info.id.length + 7 * i + z;
      const person = makePerson({ vest, number, q: lite ? LITE_DETAIL : 1 });
      person.root.scale.setScalar(plan.size);
      boat.att.add(person.root);
      return Object.assign(person, { z, side: 1 as const, waited: 0 });
    });
  }

  show(isShown: boolean): void {
    for (const { root } of this.mates) root.visible = isShown;
  }

  sail(st: BoatState, hike: number, dt: number, timeS: number): void {
    const { boat, mates, plan } = this;
    const side = sideOf(boat, st);
    const out = clamp(hike, 0, 1);
    const lean = hike < 0 ? LEAN.inboard : LEAN.sitting + LEAN.hiking * out;
    const seat = lerp(plan.x.in, plan.x.out, out);
    scratchOptions.dt = dt;
    mates.forEach((mate, i) => {
      mate.waited = side === mate.side ? 0 : mate.waited + dt;
      if (mate.waited > i * APART_S) mate.side = side;
      scratchOptions.helmSide = mate.side;
      posePerson(mate, boat.boom, boat.heel * DEG, lean, timeS + 1.7 * i, scratchOptions);
      const { across, duck, root } = mate;
      const step = plan.step * (1 - Math.abs(across));
      root.position.set(seat * across, plan.y - plan.size * duck - step, mate.z);
    });
  }

  dispose(): void {
    for (const mate of this.mates) {
      mate.root.removeFromParent();
      mate.dispose();
    }
  }
}

/** The side of the boom that the crew sits for: +1 to starboard. */
function sideOf({ boom, wantSide }: FleetBoat, { roll, crewSide }: BoatState): 1 | -1 {
  if (roll?.held && !roll.done) return crewSide > 0 ? -1 : 1;
  return wantSide ?? (boom < 0 ? -1 : 1);
}
