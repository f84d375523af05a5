import { angDiff, dirOf, sgn, wrap360 } from '../angles';
import { hullGap, rightOfWay } from '../rules';
import type { AiState, BoatState, Pair, RightOfWay, RuleBoat } from '../types';
import { approachOf } from './approach';
import { apart, bearingTo, distanceTo, headingAt } from './heading';

/** The id of the boat entitled to mark-room in a pair of boats, if either is. */
export type RoomOf = (idA: string, idB: string) => string | null;

const LOOK = {
  /** Seconds looked ahead while boats lie close abeam on the start line. */
  start: 3,
  /** Reach in lengths of both boats, and the reaches within which a boat is looked at and kept in mind. */
  hulls: 2.5,
  seen: 2.4,
  kept: 1.6,
};

/** Hulls closer than this touch, m. */
const TOUCH = 0.4;
/** How much wider a berth the player's hail gets. */
const HAILED = 1.6;

/** A boat that keeps clear goes on doing so for this long while the two still close on each other, s. */
const KEEP = { after: 1.5, closing: 0.1 };

/** Predicted gaps between hulls on the start line, m, and how soon a stand-on boat minds, s. */
const ON_LINE = { keep: 1, mine: 0.5, theirs: 0.25, soon: 1.2 };
/** Closest approaches in open water: lengths of both boats, hull lengths, and how soon, s. */
const OPEN = { mine: 0.75, theirs: 0.5, soon: 1.5 };

/** Giving way on the start line: slow down and luff. */
const BRAKE = { s: 1, twa: 38, holdS: 0.8 };

const SWERVE = {
  step: 8,
  steps: 8,
  /** Degrees inside close-hauled that are still sailed. */
  pinch: 2,
  leastV: 0.6,
  /** Closest approach that is safe: metres past touching, or lengths of both boats and metres. */
  startRoom: 0.8,
  hulls: 0.6,
  room: 0.5,
  /** Seconds the avoiding heading holds. */
  giveWayS: 1.2,
  standOnS: 0.8,
};

/** Boats that a swerve must not hit instead: seconds and hull lengths looked at, and what a hit counts. */
const BYSTANDER = { seconds: 4, hulls: 3, share: 0.1 };

interface Danger {
  other: RuleBoat | null;
  /** Seconds to the closest approach. */
  tmin: number;
  giveWay: boolean;
  rule: RightOfWay['rule'];
}

const scratchDanger: Danger = { other: null, tmin: 0, giveWay: false, rule: 'astern' };
const scratchRow: RightOfWay = { giveWay: '', standOn: '', rule: 'astern' };
const scratchRoom: { room: string | null } = { room: null };
const scratchDir: Pair = [0, 0];
const scratchMe = viewOf();
const scratchOther = viewOf();

/** Looks for the most pressing boat to keep clear of and, when there is one, sets a heading that does. */
export function aiAvoid(
  ai: AiState,
  me: RuleBoat,
  others: readonly RuleBoat[],
  st: BoatState,
  t: number,
  twd: number,
  up: number,
  roomOf: RoomOf,
  start: boolean,
): void {
  const danger = worstDanger(ai, me, others, t, roomOf, start);
  const { other, giveWay, rule } = danger;
  ai.avoidId = other && giveWay ? other.id : null;
  if (!other) return;
  const side = sgn(st.twa);
  if (start && giveWay && rule !== 'port') {
    ai.brakeUntil = t + BRAKE.s;
    ai.avoidHd = headingAt(twd, BRAKE.twa, side);
    ai.avoidUntil = t + BRAKE.holdS;
    return;
  }
  // From the wanted heading, never the present one, or the swerves would add up.
  const base = ai.hd ?? st.hdg;
  const turn = firstTurn(danger, side, base, me, other);
  ai.avoidHd = wrap360(clearHeading(ai, me, other, others, base, turn, twd, up, start));
  ai.avoidUntil = t + (giveWay ? SWERVE.giveWayS : SWERVE.standOnS);
}

function worstDanger(
  ai: AiState,
  me: RuleBoat,
  others: readonly RuleBoat[],
  t: number,
  roomOf: RoomOf,
  start: boolean,
): Danger {
  const look = start ? LOOK.start : ai.S.look;
  const worst = scratchDanger;
  worst.other = null;
  for (const other of others) {
    const d = distanceTo(me, other.x, other.z);
    const reach = LOOK.hulls * (me.length + other.length);
    if (d > LOOK.seen * reach) continue;
    const { tmin, cpa, closing } = approachOf(me, me.hdg, me.v, other, look);
    const berth = start ? me.length + ON_LINE.keep : berthOf(ai, me, other, t);
    if (cpa >= berth && other.id !== ai.avoidId) continue;
    scratchRoom.room = roomOf(me.id, other.id);
    const { giveWay, rule } = rightOfWay(me, other, scratchRoom, scratchRow);
    const mine = giveWay === me.id;
    const inMind = mine && other.id === ai.avoidId && t < ai.avoidUntil + KEEP.after;
    const keep = inMind && closing < (start ? -KEEP.closing * d : 0) && d < LOOK.kept * reach;
    const near = start
      ? tooCloseOnLine(me, other, tmin, mine, keep)
      : keep || (mine ? cpa < berth : tmin < OPEN.soon && cpa < OPEN.theirs * me.length + me.beam + TOUCH);
    if (!near || (worst.other && tmin >= worst.tmin)) continue;
    worst.other = other;
    worst.tmin = tmin;
    worst.giveWay = mine;
    worst.rule = rule;
  }
  return worst;
}

/** Boats lie close abeam there: only hulls that are about to meet count. */
function tooCloseOnLine(me: RuleBoat, other: RuleBoat, tmin: number, mine: boolean, keep: boolean): boolean {
  const gap = hullGap(
    moved(me, me.hdg, me.v, tmin, scratchMe),
    moved(other, other.hdg, other.v, tmin, scratchOther),
  );
  if (mine) return gap < (keep ? ON_LINE.keep : ON_LINE.mine);
  return tmin < ON_LINE.soon && gap < ON_LINE.theirs;
}

/** The closest approach that this boat leaves a boat it must keep clear of; no stand-on boat minds one wider. */
function berthOf(ai: AiState, me: RuleBoat, other: RuleBoat, t: number): number {
  const hailed = t < (ai.hailUntil ?? Number.NEGATIVE_INFINITY) ? HAILED : 1;
  return (OPEN.mine * (me.length + other.length) * ai.S.avoid + me.beam) * hailed;
}

/** The way to turn first: +1 clockwise. */
function firstTurn({ giveWay, rule }: Danger, side: 1 | -1, base: number, me: RuleBoat, other: RuleBoat) {
  if (giveWay && rule === 'port') return side > 0 ? -1 : 1;
  if (giveWay && rule === 'windward') return side;
  return sgn(angDiff(bearingTo(me, other.x, other.z), base));
}

/** The least swerve that passes safely, or whatever passes farthest off, the wanted heading included. */
function clearHeading(
  ai: AiState,
  me: RuleBoat,
  other: RuleBoat,
  others: readonly RuleBoat[],
  base: number,
  firstWay: number,
  twd: number,
  up: number,
  start: boolean,
): number {
  const look = start ? LOOK.start : ai.S.look;
  const safe = start
    ? me.beam + TOUCH + SWERVE.startRoom
    : SWERVE.hulls * (me.length + other.length) + me.beam + SWERVE.room;
  let best = base;
  let mostRoom = roomOn(base, me, other, others, look, 0);
  for (let way = 0; way < 2; way++) {
    const turn = way === 0 ? firstWay : -firstWay;
    for (let i = 1; i <= SWERVE.steps; i++) {
      const heading = base + turn * i * SWERVE.step;
      if (apart(heading, twd) < up - SWERVE.pinch) continue;
      const room = roomOn(heading, me, other, others, look, Math.min(safe, mostRoom));
      if (room > safe) return heading;
      if (room <= mostRoom) continue;
      mostRoom = room;
      best = heading;
    }
  }
  return best;
}

/**
 * Metres by which a heading passes the boat to avoid; next to none when it runs into any boat at all. Looks no
 * further once there is less than wanted.
 */
function roomOn(
  heading: number,
  me: RuleBoat,
  other: RuleBoat,
  others: readonly RuleBoat[],
  look: number,
  wanted: number,
): number {
  const v = Math.max(SWERVE.leastV, me.v);
  let room = approachOf(me, heading, v, other, look).cpa;
  if (room <= wanted) return room;
  const soon = Math.min(look, BYSTANDER.seconds);
  for (const boat of others) {
    const reach = BYSTANDER.hulls * me.length + soon * (v + boat.v);
    if (distanceTo(me, boat.x, boat.z) > reach) continue;
    const { tmin, cpa } = approachOf(me, heading, v, boat, soon);
    if (cpa > me.length + me.beam + TOUCH) continue;
    const gap = hullGap(
      moved(me, heading, v, tmin, scratchMe),
      moved(boat, boat.hdg, boat.v, tmin, scratchOther),
    );
    if (gap < me.beam + TOUCH) room = Math.min(room, BYSTANDER.share * gap);
  }
  return room;
}

/** Where a boat's hull is after so many seconds. */
function moved(boat: RuleBoat, hdg: number, v: number, seconds: number, result: RuleBoat): RuleBoat {
  const [dirX, dirZ] = dirOf(hdg, scratchDir);
  result.x = boat.x + dirX * v * seconds;
  result.z = boat.z + dirZ * v * seconds;
  result.hdg = hdg;
  result.length = boat.length;
  return result;
}

function viewOf(): RuleBoat {
  return { id: '', x: 0, z: 0, hdg: 0, twa: 0, v: 0, length: 0, beam: 0 };
}
