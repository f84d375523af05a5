import type { RaceBoat, RaceEvent } from '#race/sim/types';
import type { TruthRace } from './truth';

/** Writes down how each boat of a race got round the course. */
export class Timekeeper {
  readonly races: TruthRace[];

  constructor(private readonly boats: readonly RaceBoat[]) {
    this.races = boats.map(({ id: boat }) => ({
      boat,
      wasOver: false,
      back: null,
      started: null,
      rounded: [],
      finished: null,
      elapsed: null,
    }));
  }

  /** What the race told, `t` seconds into the recording. Who sails round before the gun or after the finish does so for
   *  the fun of it. */
  hear({ kind, id }: RaceEvent, t: number): void {
    const race = this.races.find(({ boat }) => boat === id);
    if (!race || race.finished !== null) return;
    if (kind === 'ocs') race.wasOver = true;
    else if (kind === 'ocsClear') race.back = t;
    else if (kind === 'started') race.started = t;
    else if (race.started === null) return;
    else if (kind === 'rounded') race.rounded.push(t);
    else if (kind === 'finished') {
      race.finished = t;
      race.elapsed = this.boats.find((boat) => boat.id === id)!.finishTime!;
    }
  }
}
