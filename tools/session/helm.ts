import { angDiff, clamp, wrap360 } from '#base/geo';
import type { Craft, TrueWind } from './truth';

/** How one class handles. Speeds are m/s in a 6 m/s wind; angles are degrees off the wind. */
export interface Handling {
  length: number;
  /** Speed at each angle of `angles`. */
  speeds: number[];
  /** The angles that make the best way to windward and to leeward. */
  up: number;
  down: number;
  /** Degrees a second, at most. */
  turn: number;
  /** Seconds to gather speed, and to lose it with the sail flapping. */
  gather: number;
  carry: number;
  /** Share of the speed lost for each radian turned. */
  turnDrag: number;
  /** Heel on a beat, degrees. */
  heel: number;
}

const angles = [0, 30, 40, 48, 60, 90, 120, 150, 180];

export const handlings: Record<Exclude<Craft, 'buoy'>, Handling> = {
  optimist: {
    length: 2.3,
    speeds: [0.1, 0.5, 1.5, 1.85, 2.0, 2.25, 2.3, 2.15, 1.95],
    up: 47,
    down: 152,
    turn: 34,
    gather: 4,
    carry: 6,
    turnDrag: 0.16,
    heel: 8,
  },
  ilca: {
    length: 4.2,
    speeds: [0.1, 0.7, 2.1, 2.55, 2.75, 3.3, 3.4, 3.05, 2.7],
    up: 45,
    down: 150,
    turn: 30,
    gather: 5,
    carry: 7,
    turnDrag: 0.16,
    heel: 6,
  },
  keelboat: {
    length: 7.5,
    speeds: [0.1, 1.1, 2.65, 3.0, 3.2, 3.5, 3.5, 3.15, 2.75],
    up: 42,
    down: 152,
    turn: 15,
    gather: 9,
    carry: 16,
    turnDrag: 0.12,
    heel: 17,
  },
  motorboat: {
    length: 5,
    speeds: [],
    up: 0,
    down: 180,
    turn: 25,
    gather: 2.5,
    carry: 2.5,
    turnDrag: 0.1,
    heel: 0,
  },
};

export interface Hull {
  x: number;
  z: number;
  heading: number;
  /** Degrees a second, clockwise positive. */
  turning: number;
  speed: number;
  heel: number;
  pitch: number;
}

/** What the helm wants now. */
export interface Order {
  heading: number;
  /** Share of the speed that the wind allows; for a motorboat, m/s. */
  power: number;
}

/** The seconds of one step of the whole fleet. */
export const STEP_S = 0.2;

/** How fast a turn builds up, degrees a second each second. */
const TURN_BUILDS = 60;

export function hullAt({ x, z }: { x: number; z: number }): Hull {
  return { x, z, heading: 145, turning: 0, speed: 0.5, heel: 0, pitch: 0 };
}

/** Moves a hull on by `dt` seconds. `sway` is the boat's own small unrest, about −1 to 1. */
export function steer(
  hull: Hull,
  handling: Handling,
  order: Order,
  wind: TrueWind,
  sway: number,
  dt: number,
): void {
  const wanted = angDiff(hull.heading, order.heading) * 1.1;
  // A rudder bites only with water flowing past it; a sculling stroke still turns a stopped boat.
  const bite = clamp(0.3 + hull.speed / 1.6, 0.3, 1);
  const turnTo = clamp(wanted, -handling.turn * bite, handling.turn * bite);
  hull.turning += clamp(turnTo - hull.turning, -TURN_BUILDS * dt, TURN_BUILDS * dt);
  hull.heading = wrap360(hull.heading + hull.turning * dt);

  const off = Math.abs(angDiff(hull.heading, wind.from));
  const target = handling.speeds.length
    ? speedAt(handling, off) * clamp((wind.mps / 6) ** 0.6, 0.4, 1.2) * order.power
    : order.power;
  const pace = target > hull.speed ? handling.gather : handling.carry;
  hull.speed += ((target - hull.speed) * dt) / pace;
  hull.speed *= 1 - (handling.turnDrag * Math.abs(hull.turning) * dt * Math.PI) / 180;

  const ahead = (hull.heading * Math.PI) / 180;
  hull.x += Math.sin(ahead) * hull.speed * dt;
  hull.z -= Math.cos(ahead) * hull.speed * dt;

  hull.heel += ((heelFor(hull, handling, order, wind) + sway * 1.4 - hull.heel) * dt) / 0.7;
  hull.pitch += ((0.6 + hull.speed * 0.3 + sway * 0.9 - hull.pitch) * dt) / 0.6;
}

function speedAt(handling: Handling, off: number): number {
  const next = Math.max(
    1,
    angles.findIndex((angle) => angle >= off),
  );
  const [a, b] = [angles[next - 1]!, angles[next]!];
  const [slow, fast] = [handling.speeds[next - 1]!, handling.speeds[next]!];
  return slow + ((fast - slow) * (off - a)) / (b - a);
}

/** To leeward, most on a beat, almost none on a run. */
function heelFor(hull: Hull, handling: Handling, order: Order, wind: TrueWind): number {
  const side = angDiff(hull.heading, wind.from);
  const off = Math.abs(side);
  const drawing = clamp((off - 12) / 25, 0, 1) * clamp((165 - off) / 100, 0, 1);
  return -Math.sign(side) * handling.heel * (wind.mps / 6) ** 1.6 * drawing * Math.min(1, order.power);
}
