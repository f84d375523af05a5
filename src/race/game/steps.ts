import type { Input } from '#race/cockpit/input';
import { DT } from '#race/sim/constants';
import type { Race } from '#race/sim/race';

/** In one frame. A device that needs more sails slower: steps that pile up would make it slower still. */
const MOST_STEPS = 10;

/** Hands the player's hold on the boat to the race; once per frame. */
export function steer(input: Input, race: Race, dt: number): void {
  const { rudder, sheet, hike } = input.update(dt, race.me.st.twa);
  race.input.rudder = rudder;
  race.input.sheet = sheet;
  race.input.hike = hike;
}

/** Takes a race on in its fixed steps, whatever the frames' lengths. */
export class Steps {
  /** Seconds that have passed and were not sailed yet. */
  private owed = 0;

  run(race: Race, dt: number): void {
    this.owed += dt;
    for (let steps = 0; this.owed >= DT; steps++) {
      if (steps === MOST_STEPS) {
        this.owed = 0;
        return;
      }
      race.step();
      this.owed -= DT;
    }
  }
}
