import { angDiff, wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { dirOf, sgn } from '#race/sim/angles';
import { hullGap, rightOfWay, ruleView } from '#race/sim/judge';
import { polarSpeed } from '#race/sim/physics';
import type { BoatClass, Pair, RightOfWay, RuleBoat } from '#race/sim/types';
import type { Steering } from './steer';
import type { Traffic } from './traffic';

/** How far the guide looks ahead, in steps of `step`, s: `start` before the start; after it `open` and the time that
 *  the class takes to turn by `turn` degrees, as a keelboat has to begin sooner. */
const AHEAD = { start: 6, open: 4, turn: 200, step: 0.5 };
/** A beginner begins to turn so late, s, and turns with this share of what the boat can. */
const HAND = { late: 0.5, share: 0.6 };
/** Water wanted between two hulls, in lengths, and between hull and mark, m. */
const ROOM = { giveWay: 1, standOn: 0.4, mark: 1 };
/** A collision adds `cost` to the missing room; hulls less than `gap` lengths apart count as colliding. */
const HIT = { cost: 1, gap: 0.1 };
/** A boat farther off than so many lengths and the way that it sails meanwhile is no danger. */
const REACH = 5;
/** Headings tried on either side, degrees. */
const TRIED = { step: 10, most: 120 };
/** Closer to the wind a boat stops and counts as tacking, degrees. */
const LEAST_TWA = 35;
/** What a heading costs beside the room that is missing on it: degrees off the wanted one, a tack or gybe that nobody
 *  wanted, and degrees off what was said last, up to `most`. Less than `free` is worth no change. */
const COST = { turn: 1 / 100, tack: 0.5, change: 0.0025, most: 40, free: 0.05 };
/** Missing room is multiplied by this now, and by 1 less at the end of the look ahead. */
const SOON = 1.5;

const scratchMe = ruleView();
const scratchOther = ruleView();
const scratchRow: RightOfWay = { giveWay: '', standOn: '', rule: 'astern' };
const scratchRoom: { room: string | null } = { room: null };
const scratchDir: Pair = [0, 0];

/** The heading nearest to the wanted one on which a beginner gets past everybody; `last` is what was said before. */
export function clearHeading(
  traffic: Traffic,
  cls: BoatClass,
  twd: number,
  wanted: number,
  last: number | null,
  hasStarted: boolean,
): number {
  const seconds = hasStarted ? AHEAD.open + AHEAD.turn / cls.turnRate : AHEAD.start;
  const wantedTurn = turnTo(traffic.me, twd, wanted);
  let best = wanted;
  let least = missingRoom(traffic, cls, twd, wanted, seconds) + changeCost(wanted, last);
  if (least < COST.free) return wanted;
  for (let off = TRIED.step; off <= TRIED.most; off += TRIED.step) {
    for (let way = -1; way <= 1; way += 2) {
      const heading = wrap360(wanted + way * off);
      if (Math.abs(angDiff(heading, twd)) < LEAST_TWA) continue;
      const turn = turnTo(traffic.me, twd, heading);
      const isOther = turn !== null && turn !== wantedTurn;
      const cost = COST.turn * off + (isOther ? COST.tack : 0) + changeCost(heading, last);
      if (cost >= least) continue;
      const whole = cost + missingRoom(traffic, cls, twd, heading, seconds);
      if (whole >= least) continue;
      least = whole;
      best = heading;
    }
  }
  return best;
}

/** How a boat gets to the other side of the wind for a heading; null when it need not. */
export function turnTo({ twa }: Pick<RuleBoat, 'twa'>, twd: number, heading: number): Steering['turn'] {
  const wanted = angDiff(heading, twd);
  if (sgn(wanted) === sgn(twa)) return null;
  return Math.abs(wanted) + Math.abs(twa) < 180 ? 'tack' : 'gybe';
}

function changeCost(heading: number, last: number | null): number {
  return last === null ? 0 : COST.change * Math.min(COST.most, Math.abs(angDiff(heading, last)));
}

/** How badly room is missing on the way, at its worst: 0 for not at all, more for a collision, and more the sooner. */
function missingRoom(
  traffic: Traffic,
  cls: BoatClass,
  twd: number,
  heading: number,
  seconds: number,
): number {
  const { others, marks, tws } = traffic;
  const { step } = AHEAD;
  const boat = Object.assign(scratchMe, traffic.me);
  const turn = HAND.share * cls.turnRate * step;
  let worst = 0;
  for (let t = step; t <= seconds; t += step) {
    if (t > HAND.late) boat.hdg += clamp(angDiff(boat.hdg, heading), -turn, turn);
    boat.twa = angDiff(boat.hdg, twd);
    const gain = polarSpeed(cls, boat.twa, tws) - boat.v;
    boat.v += (gain * step) / (gain > 0 ? cls.accelS : cls.decelS);
    move(boat, step);
    let missing = 0;
    for (const other of others) missing = Math.max(missing, missingTo(traffic, boat, other, t));
    for (const { x, z, r } of marks) {
      const gap = Math.hypot(x - boat.x, z - boat.z) - r - cls.length / 2;
      missing = Math.max(missing, 1 - gap / ROOM.mark);
    }
    worst = Math.max(worst, missing * (SOON - t / seconds));
  }
  return worst;
}

function missingTo(traffic: Traffic, boat: RuleBoat, other: RuleBoat, t: number): number {
  const { length, beam } = boat;
  const reach = REACH * length + t * other.v;
  if (Math.abs(other.x - boat.x) > reach || Math.abs(other.z - boat.z) > reach) return 0;
  const there = Object.assign(scratchOther, other);
  move(there, t);
  const gap = hullGap(boat, there) - beam;
  if (gap >= ROOM.giveWay * length) return 0;
  scratchRoom.room = traffic.roomOf(boat.id, other.id);
  const { giveWay } = rightOfWay(boat, there, scratchRoom, scratchRow);
  const missing = 1 - gap / (length * (giveWay === boat.id ? ROOM.giveWay : ROOM.standOn));
  return gap < HIT.gap * length ? missing + HIT.cost : missing;
}

function move(boat: RuleBoat, seconds: number): void {
  const [x, z] = dirOf(boat.hdg, scratchDir);
  boat.x += x * boat.v * seconds;
  boat.z += z * boat.v * seconds;
}
