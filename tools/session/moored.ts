import { angDiff, wrap360 } from '#base/geo';
import { dirOf } from '#race/sim/angles';
import { autoMarkLaunch, autoMarkStep, makeAutoMark } from '#race/sim/marks';
import type { AutoMark, CourseMark, Pair, Point, WindAt, WindSample } from '#race/sim/types';
import type { Rounds } from './rounds';

const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };
const scratchDir: Pair = [0, 0];

export interface Hull extends Point {
  hdg: number;
  v: number;
}

/** Seconds into the recording at which the first mark sets off, and from one to the next. */
const LAUNCH = { first: 12, next: 25 };

/** The robotic marks: each drives out to its station and holds it, and the course goes with it. */
export class RoboticMarks {
  /** The windward mark, the leeward one and the pin. */
  readonly hulls: (AutoMark & Hull)[];
  private readonly places: CourseMark[];

  constructor({ laid, marks }: Rounds, seed: number) {
    this.places = [marks.W, marks.L, marks.pin];
    this.hulls = this.places.map((place, i) => {
      const launch = autoMarkLaunch({ ...laid, marks }, place.id, seed);
      return { ...makeAutoMark(place.id, place, seed, LAUNCH.first + i * LAUNCH.next, launch), v: 0 };
    });
  }

  step(t: number, dt: number, wind: WindAt): void {
    for (const [i, mark] of this.hulls.entries()) {
      autoMarkStep(mark, t, dt, wind(mark.x, mark.z, t, scratchWind));
      mark.v = mark.speed;
      if (mark.state !== 'holding') continue;
      this.places[i]!.x = mark.x;
      this.places[i]!.z = mark.z;
    }
  }
}

/** Metres from a committee boat's bow to its middle, and the seconds in which it follows the wind. */
const ANCHORED = { bow: 3, seconds: 25 };

/** The committee boat lies to its anchor and swings with the wind. */
export class Committee implements Hull {
  x: number;
  z: number;
  hdg: number;
  readonly v = 0;
  private readonly bow: Point;

  constructor(end: Point, twd: number) {
    const [upX, upZ] = dirOf(twd, scratchDir);
    this.bow = { x: end.x + ANCHORED.bow * upX, z: end.z + ANCHORED.bow * upZ };
    this.x = end.x;
    this.z = end.z;
    this.hdg = twd;
  }

  step(t: number, dt: number, wind: WindAt): void {
    const { twd } = wind(this.x, this.z, t, scratchWind);
    this.hdg = wrap360(this.hdg + (angDiff(this.hdg, twd) * dt) / ANCHORED.seconds);
    const [aheadX, aheadZ] = dirOf(this.hdg, scratchDir);
    this.x = this.bow.x - ANCHORED.bow * aheadX;
    this.z = this.bow.z - ANCHORED.bow * aheadZ;
  }
}
