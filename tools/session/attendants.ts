import { angDiff, clamp, wrap360 } from '#base/geo';
import type { Cast } from './cast';
import { type Hull, handlings, hullAt, STEP_S, steer } from './helm';
import { area } from './skipper';
import type { Neighbour } from './traffic';
import { bearing, distance, type Spot, spot } from './way';
import { windAt } from './wind';

const calm = { from: 0, mps: 0 };

/** A craft that does not sail: the others keep clear of it. */
export interface Attendant extends Neighbour {
  id: string;
  tack: 0;
  move(t: number): void;
}

/** A robotic mark: drives out to its station, then holds it against the wind with small corrections. */
class Mark implements Attendant {
  readonly hull: Hull;
  readonly length = 1.2;
  readonly tack = 0;

  constructor(
    readonly id: string,
    private readonly from: Spot,
    private readonly station: Spot,
    private readonly phase: number,
  ) {
    this.hull = hullAt(from);
  }

  move(t: number): void {
    const { from, station, hull } = this;
    const done = Math.min(1, (t * 1.1) / distance(from, station));
    const wander = (period: number) => Math.sin((2 * Math.PI * t) / period + this.phase);
    place(hull, {
      x: from.x + (station.x - from.x) * done + 0.6 * wander(61),
      z: from.z + (station.z - from.z) * done + 0.6 * wander(83),
    });
    hull.heading = wrap360(done < 1 ? bearing(from, station) : windAt(t).from + 12 * wander(47));
  }
}

const RODE_M = 13;

/** The committee boat lies to its anchor and swings with the wind. */
class Committee implements Attendant {
  readonly hull: Hull;
  readonly length = 6;
  readonly tack = 0;
  private readonly anchor: Spot;

  constructor(
    readonly id: string,
    halfLine: number,
  ) {
    this.anchor = spot(area.line + RODE_M - 1, halfLine + 1);
    this.hull = hullAt(spot(area.line, halfLine));
  }

  move(t: number): void {
    const heading = windAt(t).from + 7 * Math.sin(t / 19) + 3 * Math.sin(t / 7.3);
    const back = ((heading + 180) * Math.PI) / 180;
    place(this.hull, {
      x: this.anchor.x + RODE_M * Math.sin(back),
      z: this.anchor.z - RODE_M * Math.cos(back),
    });
    this.hull.heading = wrap360(heading);
  }
}

/** Puts a hull where it has to be; its speed is what that takes. */
function place(hull: Hull, { x, z }: Spot): void {
  hull.speed = Math.min(1.5, Math.hypot(x - hull.x, z - hull.z) / STEP_S);
  hull.x = x;
  hull.z = z;
}

/** The marks, let into the water near the committee boat or half-way up the course, and the committee boat. */
export function attendantsOf({ marks, committee }: Cast, halfLine: number): Attendant[] {
  return [
    new Committee(committee, halfLine),
    new Mark(marks.windward, spot(60, 40), spot(area.windward, 0), 1),
    new Mark(marks.leeward, spot(-290, 20), spot(area.leeward, 0), 2.4),
    new Mark(marks.pin, spot(-290, 12), spot(area.line, -halfLine), 4.1),
  ];
}

const FOLLOW_M = 26;
const HELP_M = 9;
const TOW_LINE_M = 8;

/** The coach keeps near one boat after the other, and goes at once to whoever has capsized. */
export class Coach implements Neighbour {
  readonly hull = hullAt(spot(area.line - 50, 60));
  readonly length = handlings.motorboat.length;
  readonly tack = 0;
  private towed: Hull | null = null;

  constructor(readonly id: string) {}

  attend(sailors: Hull[], inNeed: Hull | undefined, t: number): void {
    const chosen = inNeed ?? sailors[Math.floor(t / 140) % sailors.length]!;
    const abeam = ((chosen.heading + 115) * Math.PI) / 180;
    const room = inNeed ? HELP_M : FOLLOW_M;
    this.driveTo({ x: chosen.x + room * Math.sin(abeam), z: chosen.z - room * Math.cos(abeam) });
  }

  /** Takes a boat in tow and heads for a place; the boat follows on its line. */
  tow(boat: Hull, toward: Spot): void {
    if (!this.towed && distance(this.hull, boat) > TOW_LINE_M) {
      this.driveTo(boat, TOW_LINE_M - 1);
      return;
    }
    this.towed = boat;
    this.driveTo(toward, 0, 1.9);
    const pull = Math.max(0, distance(this.hull, boat) - TOW_LINE_M);
    boat.heading = wrap360(bearing(boat, this.hull));
    const ahead = (boat.heading * Math.PI) / 180;
    boat.x += pull * Math.sin(ahead);
    boat.z -= pull * Math.cos(ahead);
    boat.speed = pull / STEP_S;
    boat.heel *= 0.97;
  }

  isTowing(boat: Hull): boolean {
    return this.towed === boat;
  }

  private driveTo(goal: Spot, near = 0, fastest = 4.2): void {
    const away = Math.max(0, distance(this.hull, goal) - near);
    const heading = away > 4 ? bearing(this.hull, goal) : this.hull.heading;
    const turnedAway = Math.abs(angDiff(this.hull.heading, heading)) > 60;
    const power = turnedAway ? 0.7 : clamp((away - 3) / 6, 0, fastest);
    steer(this.hull, handlings.motorboat, { heading, power }, calm, 0, STEP_S);
  }
}
