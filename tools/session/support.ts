import type { BoatState, Point, RaceBoat, WindAt } from '#race/sim/types';
import type { Cast } from './cast';
import { Coach } from './coach';
import type { Day, Division } from './division';
import type { Logged } from './logbook';
import { Committee, type Hull, RoboticMarks } from './moored';
import { placeOn } from './rounds';

/** Where a boat is towed: metres upwind of the line and to the right of its middle. */
const TOW = { up: 120, right: 260 };
/** Where the coach starts: metres below the line; it lies outside the committee boat. */
const COACH_BELOW = 60;

/** Everybody on the water who does not race. */
export class Support {
  private towed: RaceBoat | null = null;
  private readonly marks: RoboticMarks;
  private readonly committee: Committee;
  private readonly coach: Coach;
  private readonly pier: Point;
  private readonly sailing: readonly BoatState[];
  private readonly obstacles: readonly Hull[];

  constructor(
    { seed, rounds, wind }: Day,
    private readonly fleet: Division,
    sailors: readonly RaceBoat[],
    private readonly tow: { boat: string; from: number },
  ) {
    const { laid } = rounds;
    this.marks = new RoboticMarks(rounds, seed);
    this.committee = new Committee(rounds.marks.boat, wind.twd0);
    this.coach = new Coach(placeOn(laid, -COACH_BELOW, laid.lineM), wind.twd0);
    this.pier = placeOn(laid, TOW.up, TOW.right);
    this.sailing = fleet.boats.map(({ st }) => st);
    this.obstacles = [...sailors.map(({ st }) => st), this.committee, ...this.marks.hulls];
  }

  /** What there is to write down, by boat id. */
  crafts({ coach, committee, marks }: Cast): Record<string, Logged> {
    const [windward, leeward, pin] = this.marks.hulls;
    return {
      [coach]: this.coach,
      [committee]: this.committee,
      [marks.windward]: windward!,
      [marks.leeward]: leeward!,
      [marks.pin]: pin!,
    };
  }

  step(t: number, dt: number, wind: WindAt): void {
    const { coach, obstacles } = this;
    this.marks.step(t, dt, wind);
    this.committee.step(t, dt, wind);
    if (t < this.tow.from) {
      const inNeed = this.sailing.find(({ capsized }) => capsized > 0);
      coach.attend(this.sailing, inNeed, obstacles, t, dt);
      return;
    }
    if (!this.towed) {
      this.towed = this.fleet.boats.find(({ id }) => id === this.tow.boat)!;
      this.fleet.release(this.towed);
    }
    const { st } = this.towed;
    coach.tow(
      st,
      this.pier,
      obstacles.filter((one) => one !== st),
      dt,
    );
  }
}
