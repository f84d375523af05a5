import { angDiff, clamp } from '#base/geo';
import type { Rng } from '#base/rng';
import type { Handling, Hull, Order } from './helm';
import type { TrueWind } from './truth';
import { bearing, distance, headingTo, type Lane, rightOf, type Spot, spot, upOf } from './way';

/** Where the race is sailed: metres up the mean wind from the middle of the water. */
export const area = { line: -300, windward: 315, leeward: -225 };

/** What a division is told: its gun, its rounds, and where it waits. */
export interface Briefing {
  gun: number;
  laps: number;
  /** Half the start line's length, metres. */
  halfLine: number;
  /** This boat's place on the line, −1 at the pin to 1 at the committee boat. */
  place: number;
  /** The water to sail about in before the start: how far up the wind, and how far to the right. */
  waiting: { up: [number, number]; right: [number, number] };
  home: Spot;
}

const TO_THE_LINE_S = 115;

interface Waypoint {
  place: Spot;
  /** Metres at which it counts as reached. */
  near: number;
  /** Where the approach to a windward mark begins: done as soon as the next point can be laid on starboard. */
  layline?: boolean;
  /** The way back when the boat has slipped below the mark instead of passing it. */
  again?: Waypoint[];
}

/** One sailor: sails about before the start, waits behind the line, races, and goes home. */
export class Skipper {
  readonly lane: Lane;
  phase: 'waiting' | 'line' | 'racing' | 'home' = 'waiting';
  finished = 0;
  private route: Waypoint[] = [];
  private closest = Number.POSITIVE_INFINITY;
  private readonly late: number;
  private readonly skill: number;
  private readonly handling: Handling;
  private readonly briefing: Briefing;
  private readonly random: Rng;
  private aim: Spot | null = null;
  private arrived = false;

  constructor(handling: Handling, briefing: Briefing, random: Rng) {
    this.handling = handling;
    this.briefing = briefing;
    this.random = random;
    this.late = random() * 2.5;
    this.skill = 0.94 + random() * 0.08;
    this.lane = { tack: 1, since: 99, left: -330, right: 300, patience: 99, higher: 0, margin: 1 };
  }

  order(hull: Hull, wind: TrueWind, t: number, dt: number): Order {
    this.lane.since += dt;
    switch (this.phase) {
      case 'waiting':
        return this.wait(hull, wind, t);
      case 'line':
        return this.holdTheLine(hull, wind, t);
      case 'racing':
        return this.race(hull, wind, t);
      case 'home':
        return this.rest(hull, wind);
    }
  }

  private wait(hull: Hull, wind: TrueWind, t: number): Order {
    if (t > this.briefing.gun - TO_THE_LINE_S) this.phase = 'line';
    if (!this.aim || distance(hull, this.aim) < 5 + this.handling.length) this.aim = this.anywhere(hull);
    return { heading: headingTo(hull, this.aim, wind.from, this.handling, this.lane), power: 0.75 };
  }

  /** The next place to sail to, on the other side of the waiting water. */
  private anywhere(hull: Hull): Spot {
    const { up, right } = this.briefing.waiting;
    const middle = (right[0] + right[1]) / 2;
    const share = this.random() * 0.6 * (rightOf(hull) > middle ? 1 : -1);
    const side = rightOf(hull) > middle ? right[0] : right[1];
    return spot(up[0] + this.random() * (up[1] - up[0]), side + share * Math.abs(middle - side));
  }

  private holdTheLine(hull: Hull, wind: TrueWind, t: number): Order {
    const { gun, halfLine, place } = this.briefing;
    const closeHauled = wind.from - this.handling.up;
    const onLine = spot(area.line - 1, place * (halfLine - 3));
    const runUp = 8 + this.handling.length * 3;
    const back = ((closeHauled + 180) * Math.PI) / 180;
    const hold = { x: onLine.x + Math.sin(back) * runUp, z: onLine.z - Math.cos(back) * runUp };

    const fullSpeed = this.handling.speeds[3]!;
    const go = gun - distance(hull, onLine) / fullSpeed - this.handling.gather * 1.3 + this.late;
    if (t >= gun && upOf(hull) > area.line) this.startRacing();
    if (t >= go) {
      const early = t < gun && upOf(hull) > area.line - 2;
      return { heading: closeHauled, power: early ? 0.04 : 1 };
    }
    const away = distance(hull, hold);
    this.arrived = away < (this.arrived ? 11 : 4);
    if (this.arrived) return { heading: closeHauled - 6, power: 0.05 };
    this.lane.left = -halfLine - 60;
    this.lane.right = halfLine + 60;
    return {
      heading: headingTo(hull, hold, wind.from, this.handling, this.lane),
      power: clamp(away / 22, 0.2, 0.95),
    };
  }

  private startRacing(): void {
    this.phase = 'racing';
    this.arrived = false;
    for (let lap = 1; lap <= this.briefing.laps; lap++) {
      this.route.push(...this.aroundWindward());
      if (lap < this.briefing.laps) this.route.push(...this.aroundLeeward());
    }
    const across = (this.random() - 0.5) * 1.4 * (this.briefing.halfLine - 4);
    this.route.push({ place: spot(area.line - 4, across), near: 5 });
    this.lane.tack = 1;
    this.lane.since = 0;
    this.planLane();
  }

  /** All marks are left to port; the last of a beat is sailed on starboard tack. */
  private aroundWindward(): Waypoint[] {
    const wide = this.handling.length * (0.7 + this.random());
    const layline = 18 + this.random() * 26;
    const approach = {
      place: spot(area.windward + 4 - layline * 0.6, layline * 0.86),
      near: 9,
      layline: true,
    };
    return [
      approach,
      {
        place: spot(area.windward + 2.5 + wide, -2),
        near: 4,
        again: [{ place: spot(area.windward - 16, -8), near: 5 }, approach],
      },
      { place: spot(area.windward - 5, -7 - wide), near: 7 },
    ];
  }

  private aroundLeeward(): Waypoint[] {
    const wide = this.handling.length * (0.8 + this.random() * 1.2);
    return [
      { place: spot(area.leeward + 4, -4 - wide), near: 5 },
      { place: spot(area.leeward - 3 - wide * 0.6, 0), near: 4 },
      { place: spot(area.leeward + 2, 4 + wide * 0.5), near: 6 },
    ];
  }

  /** Each leg is sailed in a corridor of its own, so that the fleet spreads over the water. */
  private planLane(): void {
    this.lane.left = -40 - this.random() * 190;
    this.lane.right = 40 + this.random() * 190;
    this.lane.margin = 0.5 + this.random() * 3;
    this.lane.patience = 60 + this.random() * 150;
    this.lane.higher = this.random() * 14;
  }

  private race(hull: Hull, wind: TrueWind, t: number): Order {
    const [next, after] = this.route;
    if (!next) {
      this.phase = 'home';
      this.finished = t;
      return this.rest(hull, wind);
    }
    if (next.again && upOf(hull) < area.windward + 1 && rightOf(hull) < 0) {
      this.route.unshift(...next.again);
      this.closest = Number.POSITIVE_INFINITY;
      return this.race(hull, wind, t);
    }
    if (this.reached(hull, wind, next, after)) {
      this.route.shift();
      this.closest = Number.POSITIVE_INFINITY;
      if (distance(next.place, this.route[0]?.place ?? next.place) > 100) this.planLane();
      return this.race(hull, wind, t);
    }
    return { heading: headingTo(hull, next.place, wind.from, this.handling, this.lane), power: this.skill };
  }

  private reached(hull: Hull, wind: TrueWind, next: Waypoint, after: Waypoint | undefined): boolean {
    const away = distance(hull, next.place);
    if (next.again) return upOf(hull) > area.windward + 1 && rightOf(hull) < 0;
    const passing = away < next.near * 3 && away > this.closest + 0.5;
    this.closest = Math.min(this.closest, away);
    if (away < next.near || passing) return true;
    if (!next.layline || !after || rightOf(hull) < rightOf(after.place)) return false;
    const off = angDiff(wind.from, bearing(hull, after.place));
    return off < -this.handling.up - 5 && off > -80;
  }

  private rest(hull: Hull, wind: TrueWind): Order {
    const { home } = this.briefing;
    const away = distance(hull, home);
    this.arrived = away < (this.arrived ? 40 : 8 + this.handling.length * 2);
    if (this.arrived) return { heading: wind.from - 60, power: 0.04 };
    this.lane.left = -330;
    this.lane.patience = 99;
    return {
      heading: headingTo(hull, home, wind.from, this.handling, this.lane),
      power: clamp(away / 40, 0.25, 0.85),
    };
  }
}

/** Tells tacks and gybes from a boat's heading as it sails. */
export class ManoeuvreWatch {
  side: 1 | -1 = 1;
  private crossing = 0;
  private through: 'tack' | 'gybe' = 'tack';
  private last = 0;

  /** The manoeuvre that has just been completed, if any; `t` is the moment the wind was passed. */
  see(hull: Hull, windFrom: number, t: number): { kind: 'tack' | 'gybe'; t: number } | null {
    const off = angDiff(hull.heading, windFrom);
    const now = off >= 0 ? 1 : -1;
    if (now !== this.last) {
      this.crossing = t;
      this.through = Math.abs(off) < 90 ? 'tack' : 'gybe';
      this.last = now;
    }
    const settled = Math.abs(off) > 30 && Math.abs(off) < 172;
    if (now === this.side || !settled) return null;
    this.side = now;
    return { kind: this.through, t: this.crossing };
  }
}
