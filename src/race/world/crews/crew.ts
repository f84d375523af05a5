import type { RaceBoat } from '#race/sim/types';
import type { FleetBoat } from '#world/fleet/boats';
import { LOW } from '#world/fleet/types';
import { FarCrew, type FarShape } from './far';
import { NearCrew } from './near';
import { type Posture, postureOf } from './posture';
import type { CrewPlan } from './seats';

/** Metres from the camera up to which people have arms and legs that move: the player's crew, the others', and how much
 *  further they keep them. */
const NEAR = { mine: 60, others: 22, holds: 4 };

const scratchPosture: Posture = { side: 1, lean: 0, seat: 0 };

/** The people on one boat, drawn as the distance allows. */
export class Crew {
  /** Made when the boat first comes near. */
  near: NearCrew | null = null;
  readonly far: FarCrew;
  private isNear = false;

  constructor(
    readonly boat: FleetBoat,
    private readonly plan: CrewPlan,
    shape: FarShape,
    private readonly lite: boolean,
  ) {
    this.far = new FarCrew(boat, shape);
  }

  hide(): void {
    this.far.root.visible = false;
    this.near?.show(false);
    this.isNear = false;
  }

  sail(raceBoat: RaceBoat, distance: number, dt: number, timeS: number): void {
    const { boat, plan, far } = this;
    if (plan.hasOwn && boat.lvl !== LOW) {
      this.hide();
      return;
    }
    const posture = postureOf(raceBoat, boat, plan, scratchPosture);
    const within = raceBoat.kind === 'player' ? NEAR.mine : NEAR.others;
    const near = this.come(!plan.hasOwn && distance < within + (this.isNear ? NEAR.holds : 0));
    far.pose(posture, plan, dt);
    near?.sail(posture, dt, timeS);
  }

  /** Shows the helmsman righting the boat from its centreboard; the others of a larger crew are not seen. */
  right(timeS: number): void {
    const near = this.come(true)!;
    near.show(false);
    near.mates[0]!.root.visible = true;
    near.right(timeS);
    this.isNear = false;
  }

  dispose(): void {
    this.near?.dispose();
    this.far.root.removeFromParent();
  }

  private come(isNear: boolean): NearCrew | null {
    if (isNear) this.near ??= new NearCrew(this.boat, this.plan, this.lite);
    if (isNear && !this.isNear) this.near!.settle();
    this.isNear = isNear;
    this.near?.show(isNear);
    this.far.root.visible = !isNear;
    return isNear ? this.near : null;
  }
}
