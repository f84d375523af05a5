import { angDiff, clamp, dirOf, sgn, wrap360 } from '../angles';
import { hullGap, rightOfWay } from '../rules';
import type { AiState, BoatState, Pair, RightOfWay, RuleBoat } from '../types';
import { apart, bearingTo, headingAt } from './heading';

/** The id of the boat entitled to mark-room in a pair of boats, if either is. */
export type RoomOf = (idA: string, idB: string) => string | null;

const X = (globalThis as any).process?.env?.X ?? '';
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
const scratchCourse = { tmin: 0, cpa: 0, closing: 0 };
const scratchDirA: Pair = [0, 0];
const scratchDirB: Pair = [0, 0];
let ruleNow = '';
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
    const d = distance(me, other);
    const reach = LOOK.hulls * (me.length + other.length);
    if (d > LOOK.seen * reach) continue;
    scratchRoom.room = roomOf(me.id, other.id);
    const { giveWay, rule } = rightOfWay(me, other, scratchRoom, scratchRow);
    ruleNow = rule;
    const mine = giveWay === me.id;
    const { tmin, cpa, closing } = approachOf(me, other, me.hdg, me.v, look);
    const inMind = mine && other.id === ai.avoidId && t < ai.avoidUntil + KEEP.after;
    const keep = inMind && closing < (start ? -KEEP.closing * d : 0) && d < LOOK.kept * reach;
    const near = start
      ? tooCloseOnLine(me, other, tmin, mine, keep)
      : keep || tooClose(ai, me, other, t, tmin, cpa, mine);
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
  const gap = hullGap(movedBy(me, tmin, scratchMe), movedBy(other, tmin, scratchOther));
  if (mine) return gap < (keep ? ON_LINE.keep : ON_LINE.mine);
  return tmin < ON_LINE.soon && gap < ON_LINE.theirs;
}

function tooClose(
  ai: AiState,
  me: RuleBoat,
  other: RuleBoat,
  t: number,
  tmin: number,
  cpa: number,
  mine: boolean,
): boolean {
  if (!mine) return tmin < OPEN.soon && cpa < OPEN.theirs * me.length + me.beam + TOUCH;
  if (X.includes('c') && ruleNow === 'windward')
    return hullGapAfter(me, other, me.hdg, me.v, 4) < me.beam + 0.3;
  const berth = t < (ai.hailUntil ?? Number.NEGATIVE_INFINITY) ? HAILED : 1;
  return cpa < (OPEN.mine * (me.length + other.length) * ai.S.avoid + me.beam) * berth;
}

/** The closest approach within `look` seconds if this boat sailed `hdg` at speed `v`. */
function approachOf(me: RuleBoat, other: RuleBoat, hdg: number, v: number, look: number) {
  const [dirX, dirZ] = dirOf(hdg, scratchDirA);
  const [otherX, otherZ] = dirOf(other.hdg, scratchDirB);
  const wx = otherX * other.v - dirX * v;
  const wz = otherZ * other.v - dirZ * v;
  const dx = other.x - me.x;
  const dz = other.z - me.z;
  const speed2 = wx * wx + wz * wz;
  const result = scratchCourse;
  result.closing = dx * wx + dz * wz;
  result.tmin = speed2 > 1e-4 ? clamp(-result.closing / speed2, 0, look) : 0;
  const cx = dx + wx * result.tmin;
  const cz = dz + wz * result.tmin;
  result.cpa = Math.sqrt(cx * cx + cz * cz);
  return result;
}

/** The way to turn first: +1 clockwise. */
function firstTurn({ giveWay, rule }: Danger, side: 1 | -1, base: number, me: RuleBoat, other: RuleBoat) {
  if (giveWay && rule === 'port') return side > 0 ? -1 : 1;
  if (giveWay && rule === 'windward') return side;
  return sgn(angDiff(bearingTo(me, other.x, other.z), base));
}

/** The least swerve that passes safely, or the one that passes farthest off. */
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
  const v = Math.max(SWERVE.leastV, me.v);
  const safe = start
    ? me.beam + TOUCH + SWERVE.startRoom
    : SWERVE.hulls * (me.length + other.length) + me.beam + SWERVE.room;
  let best = base;
  let bestCpa = Number.NEGATIVE_INFINITY;
  if (X.includes('a')) {
    bestCpa = approachOf(me, other, base, v, look).cpa;
    if (X.includes('b'))
      for (const o of others) {
        const touch = hullGapAfter(me, o, base, v, Math.min(look, 4));
        if (touch < me.beam + 0.4) bestCpa = Math.min(bestCpa, touch * 0.1);
      }
  }
  for (let way = 0; way < 2; way++) {
    const turn = way === 0 ? firstWay : -firstWay;
    for (let i = 1; i <= SWERVE.steps; i++) {
      const heading = base + turn * i * SWERVE.step;
      if (apart(heading, twd) < up - SWERVE.pinch) continue;
      let { cpa } = approachOf(me, other, heading, v, look);
      if (X.includes('b'))
        for (const o of others) {
          const touch = hullGapAfter(me, o, heading, v, Math.min(look, 4));
          if (touch < me.beam + 0.4) cpa = Math.min(cpa, touch * 0.1);
        }
      if (cpa > safe) return heading;
      if (cpa <= bestCpa) continue;
      bestCpa = cpa;
      best = heading;
    }
  }
  return best;
}

function hullGapAfter(me: RuleBoat, other: RuleBoat, heading: number, v: number, look: number): number {
  const d = distance(me, other);
  if (d > 3 * me.length + look * (v + other.v)) return 1e9;
  const { tmin } = approachOf(me, other, heading, v, look);
  const hdg = me.hdg;
  const was = me.v;
  me.hdg = wrap360(heading);
  me.v = v;
  const a = movedBy(me, tmin, scratchMe);
  const b = movedBy(other, tmin, scratchOther);
  me.hdg = hdg;
  me.v = was;
  return hullGap(a, b);
}

function movedBy(boat: RuleBoat, seconds: number, result: RuleBoat): RuleBoat {
  const [dirX, dirZ] = dirOf(boat.hdg, scratchDirA);
  result.x = boat.x + dirX * boat.v * seconds;
  result.z = boat.z + dirZ * boat.v * seconds;
  result.hdg = boat.hdg;
  result.length = boat.length;
  return result;
}

function viewOf(): RuleBoat {
  return { id: '', x: 0, z: 0, hdg: 0, twa: 0, v: 0, length: 0, beam: 0 };
}

function distance(a: RuleBoat, b: RuleBoat): number {
  const dx = b.x - a.x;
  const dz = b.z - a.z;
  return Math.sqrt(dx * dx + dz * dz);
}
