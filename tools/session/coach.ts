import { angDiff, wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { bearing, dirOf } from '#race/sim/angles';
import type { Pair, Point } from '#race/sim/types';
import type { Hull } from './moored';

const COACH = {
  /** Metres kept beside the boat that is looked at, and from one that needs help; seconds with each. */
  beside: 30,
  help: 8,
  look: 140,
  /** Seconds over which it follows a boat's turns. */
  calm: 9,
  /** Seconds in which it makes up a distance. */
  catchUp: 6,
  fastest: 4.2,
  /** m/s², degrees a second, and degrees a second². */
  accelerate: 0.7,
  turn: 24,
  turnBuilds: 30,
  /** A sharp turn is taken slowly: from so many degrees, with this share of the speed. */
  sharp: { from: 60, power: 0.4 },
  /** Others push it away when it would pass within so many metres of them in the next seconds. */
  room: 18,
  ahead: 5,
  push: 14,
  /** A slower wish turns nobody, m/s. */
  idle: 0.4,
  towLine: 7,
  towing: 1.8,
};

/** It keeps to leeward of a boat and a little aside, this far off the wind: neighbours mostly lie abeam. */
const LEEWARD = 150;

const scratchDir: Pair = [0, 0];
const scratchOther: Pair = [0, 0];

/** The coach's motorboat keeps beside one boat after the other, and goes at once to whoever has capsized. */
export class Coach implements Hull {
  x: number;
  z: number;
  v = 0;
  hdg: number;
  private turning = 0;
  private towed: Hull | null = null;
  private readonly goal: Point & { vx: number; vz: number };

  constructor(
    { x, z }: Point,
    private readonly twd: number,
  ) {
    this.x = x;
    this.z = z;
    this.hdg = twd;
    this.goal = { x, z, vx: 0, vz: 0 };
  }

  /** Runs the boat for `dt` seconds; `others` are all that it has to keep clear of. */
  attend(
    fleet: readonly Hull[],
    inNeed: Hull | undefined,
    others: readonly Hull[],
    t: number,
    dt: number,
  ): void {
    const look = Math.floor(t / COACH.look);
    const chosen = inNeed ?? fleet[(look * 5) % fleet.length]!;
    const room = inNeed ? COACH.help : COACH.beside;
    const [besideX, besideZ] = dirOf(this.twd + (look % 2 ? LEEWARD : -LEEWARD), scratchDir);
    const { goal } = this;
    goal.vx = (chosen.x + besideX * room - goal.x) / COACH.calm;
    goal.vz = (chosen.z + besideZ * room - goal.z) / COACH.calm;
    goal.x += goal.vx * dt;
    goal.z += goal.vz * dt;
    this.drive(
      goal.vx + (goal.x - this.x) / COACH.catchUp,
      goal.vz + (goal.z - this.z) / COACH.catchUp,
      others,
      dt,
    );
  }

  /** Takes a boat in tow and heads for a place; the boat follows on its line. */
  tow(boat: Hull & { heel: number }, toward: Point, others: readonly Hull[], dt: number): void {
    const away = apart(this, boat);
    const goal = this.towed ? toward : boat;
    const speed = this.towed ? COACH.towing : Math.min(COACH.fastest, away / COACH.catchUp);
    const metres = apart(this, goal) || 1;
    this.drive(((goal.x - this.x) / metres) * speed, ((goal.z - this.z) / metres) * speed, others, dt);
    if (!this.towed && away > COACH.towLine) return;
    this.towed = boat;
    const pull = Math.max(0, away - COACH.towLine);
    if (pull > 0)
      boat.hdg = wrap360(boat.hdg + angDiff(boat.hdg, bearing(this.x - boat.x, this.z - boat.z)) * dt);
    boat.x += ((this.x - boat.x) / away) * pull;
    boat.z += ((this.z - boat.z) / away) * pull;
    boat.v = pull / dt;
    boat.heel *= 1 - 0.4 * dt;
  }

  /** Steers for a velocity, and away from everybody who will be near. */
  private drive(wantedX: number, wantedZ: number, others: readonly Hull[], dt: number): void {
    let wantX = wantedX;
    let wantZ = wantedZ;
    const [headX, headZ] = dirOf(this.hdg, scratchDir);
    for (const other of others) {
      const [otherX, otherZ] = dirOf(other.hdg, scratchOther);
      const driftX = headX * this.v - otherX * other.v;
      const driftZ = headZ * this.v - otherZ * other.v;
      const x = this.x - other.x;
      const z = this.z - other.z;
      const closing = -(x * driftX + z * driftZ) / (driftX * driftX + driftZ * driftZ || 1);
      const soon = clamp(closing, 0, COACH.ahead);
      const dx = x + driftX * soon;
      const dz = z + driftZ * soon;
      const near = Math.sqrt(dx * dx + dz * dz);
      if (near > COACH.room || near < 0.01) continue;
      const push = (COACH.push * (1 - near / COACH.room)) / near;
      wantX += dx * push;
      wantZ += dz * push;
    }
    const wanted = Math.sqrt(wantX * wantX + wantZ * wantZ);
    const off = wanted > COACH.idle ? angDiff(this.hdg, bearing(wantX, wantZ)) : 0;
    // It turns with way on: a boat that lies still only drifts.
    const turnTo = clamp(off, -COACH.turn, COACH.turn) * clamp(this.v, 0, 1);
    this.turning += clamp(turnTo - this.turning, -COACH.turnBuilds * dt, COACH.turnBuilds * dt);
    this.hdg = wrap360(this.hdg + this.turning * dt);
    const power =
      Math.min(wanted, COACH.fastest) * (Math.abs(off) > COACH.sharp.from ? COACH.sharp.power : 1);
    this.v += clamp(power - this.v, -1.5 * COACH.accelerate * dt, COACH.accelerate * dt);
    const [aheadX, aheadZ] = dirOf(this.hdg, scratchDir);
    this.x += aheadX * this.v * dt;
    this.z += aheadZ * this.v * dt;
  }
}

function apart(a: Point, b: Point): number {
  const dx = b.x - a.x;
  const dz = b.z - a.z;
  return Math.sqrt(dx * dx + dz * dz);
}
