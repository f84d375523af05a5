import type { RaceBoat } from '#race/sim/types';

/** Radians a second at which a boat rolls over to windward once nobody holds it. */
const ROLL = 1.9;
/** How far a righting gets while its sailor still swims to the board. */
const SWIMMING = 0.29;

/** The one sailor of the day who falls out on a run: the boat rolls over, and takes its time to come up again. */
export class Swimmer {
  private slipsAt = Number.POSITIVE_INFINITY;

  constructor(
    private readonly boat: RaceBoat,
    private readonly when: { after: number; seconds: number },
  ) {}

  /** A boat has rounded the windward mark for the first time in its race. */
  rounded(id: string, t: number): void {
    if (id === this.boat.id) this.slipsAt = t + this.when.after;
  }

  step(t: number): void {
    if (t < this.slipsAt) return;
    const { st } = this.boat;
    if (st.capsized === 0) st.rollRate = -ROLL * st.boomSide;
    else if (st.capsized < this.when.seconds) st.rec = Math.min(st.rec, SWIMMING);
    else this.slipsAt = Number.POSITIVE_INFINITY;
  }
}
