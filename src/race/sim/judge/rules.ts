import { angDiff } from '#base/geo';
import { clamp } from '#base/numbers';
import { dirOf } from '../angles';
import type { Pair, Penalty, Point, RightOfWay, RuleBoat, RuleKey } from '../types';

/** True wind angle below which a boat counts as tacking, degrees; the same for every class. */
const TACK_TWA = 30;

const RULES = {
  /** Sailing so deep, the boom tells the tack better than the wind does, degrees. */
  boomDecides: 170,
  /** Share of the beam at which two hulls touch: their ends are rounded. */
  touch: 0.9,
  /** Degrees that count as a full penalty turn: nobody sails exactly 360. */
  turn: 330,
};

const scratchDirA: Pair = [0, 0];
const scratchDirB: Pair = [0, 0];

/** Who keeps clear of whom; `room` names the boat entitled to mark-room. Written into `result` when given. */
export function rightOfWay(
  a: RuleBoat,
  b: RuleBoat,
  context?: { room?: string | null },
  result: RightOfWay = { giveWay: '', standOn: '', rule: 'astern' },
): RightOfWay {
  const room = context?.room ?? null;
  if (room !== null && (room === a.id || room === b.id)) return decide(result, 'room', room === b.id, a, b);
  const aTacks = isTacking(a);
  const bTacks = isTacking(b);
  if (aTacks && bTacks) return decide(result, 'tacking', Math.abs(a.twa) < Math.abs(b.twa), a, b);
  if (aTacks || bTacks) return decide(result, 'tacking', aTacks, a, b);
  const tack = tackOf(a);
  if (tack !== tackOf(b)) return decide(result, 'port', tack === 'P', a, b);
  const aAstern = clearAstern(a, b);
  if (aAstern || clearAstern(b, a)) return decide(result, 'astern', aAstern, a, b);
  return decide(result, 'windward', !isLeewardOf(a, b), a, b);
}

function decide(
  result: RightOfWay,
  rule: RightOfWay['rule'],
  aGivesWay: boolean,
  a: RuleBoat,
  b: RuleBoat,
): RightOfWay {
  result.giveWay = aGivesWay ? a.id : b.id;
  result.standOn = aGivesWay ? b.id : a.id;
  result.rule = rule;
  return result;
}

/** The boat entitled to mark-room as the first of two enters a mark's zone, if either is. */
export function roomAtZoneEntry(a: RuleBoat, b: RuleBoat, mark: Point, upwindLeg: boolean): string | null {
  if (upwindLeg && tackOf(a) !== tackOf(b)) return null;
  if (clearAstern(a, b)) return b.id;
  if (clearAstern(b, a)) return a.id;
  return distance2(a, mark) <= distance2(b, mark) ? a.id : b.id;
}

/** The side the wind is on: starboard or port. */
export function tackOf({ twa, boomSide }: RuleBoat): 'S' | 'P' {
  if (boomSide && Math.abs(twa) > RULES.boomDecides) return boomSide < 0 ? 'S' : 'P';
  return twa >= 0 ? 'S' : 'P';
}

export function isTacking({ twa }: RuleBoat): boolean {
  return Math.abs(twa) < TACK_TWA;
}

/** All of a's hull lies behind the line abeam through b's stern. */
export function clearAstern(a: RuleBoat, b: RuleBoat): boolean {
  const [ax, az] = dirOf(a.hdg, scratchDirA);
  const [bx, bz] = dirOf(b.hdg, scratchDirB);
  const centre = (a.x - b.x) * bx + (a.z - b.z) * bz + b.length / 2;
  const half = (a.length / 2) * Math.abs(ax * bx + az * bz);
  return centre + half < 0;
}

export function overlapped(a: RuleBoat, b: RuleBoat): boolean {
  return !clearAstern(a, b) && !clearAstern(b, a);
}

/** Judged from both headings, so that a small difference between them does not flip the answer. */
export function isLeewardOf(a: RuleBoat, b: RuleBoat): boolean {
  const [ax, az] = dirOf(a.hdg, scratchDirA);
  const [bx, bz] = dirOf(b.hdg, scratchDirB);
  const aSide = a.twa >= 0 ? 1 : -1;
  const bSide = b.twa >= 0 ? 1 : -1;
  const leeX = aSide * az + bSide * bz;
  const leeZ = -aSide * ax - bSide * bx;
  return (a.x - b.x) * leeX + (a.z - b.z) * leeZ > 0;
}

/** Metres between the centre lines of two hulls. */
export function hullGap(a: RuleBoat, b: RuleBoat): number {
  const [ax, az] = dirOf(a.hdg, scratchDirA);
  const [bx, bz] = dirOf(b.hdg, scratchDirB);
  const halfA = a.length / 2;
  const halfB = b.length / 2;
  const dx = b.x - a.x;
  const dz = b.z - a.z;
  // Where each hull's ends lie beside the other's line: its centre's offset, and what half its length adds.
  const turn = ax * bz - az * bx;
  const bAside = ax * dz - az * dx;
  const aAside = bz * dx - bx * dz;
  const bStraddles = bAside + halfB * turn > 0 !== bAside - halfB * turn > 0;
  const aStraddles = aAside - halfA * turn > 0 !== aAside + halfA * turn > 0;
  if (aStraddles && bStraddles) return 0;
  return Math.sqrt(
    Math.min(
      fromHull2(dx + halfB * bx, dz + halfB * bz, ax, az, halfA),
      fromHull2(dx - halfB * bx, dz - halfB * bz, ax, az, halfA),
      fromHull2(halfA * ax - dx, halfA * az - dz, bx, bz, halfB),
      fromHull2(-halfA * ax - dx, -halfA * az - dz, bx, bz, halfB),
    ),
  );
}

/** Squared metres from a point, given from a hull's centre, to the hull's centre line. */
function fromHull2(x: number, z: number, ux: number, uz: number, half: number): number {
  const nearest = clamp(x * ux + z * uz, -half, half);
  const dx = x - nearest * ux;
  const dz = z - nearest * uz;
  return dx * dx + dz * dz;
}

/** Distance between centre lines below which two hulls touch, m. */
export function touchGap(a: Pick<RuleBoat, 'beam'>, b: Pick<RuleBoat, 'beam'>): number {
  return (RULES.touch * (a.beam + b.beam)) / 2;
}

export function contact(a: RuleBoat, b: RuleBoat): boolean {
  const touch = touchGap(a, b);
  const reach = (a.length + b.length) / 2 + touch;
  return distance2(a, b) < reach * reach && hullGap(a, b) < touch;
}

/** The hull touches a mark of that radius, m. */
export function touchesMark(boat: RuleBoat, mark: Point, radius = 0.6): boolean {
  const touch = radius + boat.beam / 2;
  const reach = boat.length / 2 + touch;
  if (!(distance2(boat, mark) < reach * reach)) return false;
  const [ux, uz] = dirOf(boat.hdg, scratchDirA);
  return fromHull2(mark.x - boat.x, mark.z - boat.z, ux, uz, boat.length / 2) < touch * touch;
}

/** Two places are at most so many metres apart. */
export function isNear(a: Point, b: Point, metres: number): boolean {
  return distance2(a, b) <= metres * metres;
}

function distance2(a: Point, b: Point): number {
  const dx = b.x - a.x;
  const dz = b.z - a.z;
  return dx * dx + dz * dz;
}

export function makePenalty(reason: RuleKey): Penalty {
  return { reason, turned: 0, tacked: false, gybed: false, done: false };
}

/** Takes a penalty turn over one step, from the heading and wind angle before it to those after it. */
export function updatePenalty(
  penalty: Penalty,
  hdgBefore: number,
  hdg: number,
  twaBefore: number,
  twa: number,
): Penalty {
  if (penalty.done) return penalty;
  penalty.turned += angDiff(hdgBefore, hdg);
  if (twaBefore >= 0 !== twa >= 0) {
    if (Math.abs(twa) < 90) penalty.tacked = true;
    else penalty.gybed = true;
  }
  penalty.done = penalty.tacked && penalty.gybed && Math.abs(penalty.turned) >= RULES.turn;
  return penalty;
}
