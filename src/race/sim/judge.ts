import { bumpedWithin, cooledDown, isSolid } from './judge/contacts';
import {
  contact,
  hullGap,
  isNear,
  makePenalty,
  rightOfWay,
  roomAtZoneEntry,
  touchesMark,
} from './judge/rules';
import type { Race } from './race';
import type {
  CourseLeg,
  KineticsBreach,
  KineticsVerdict,
  RaceBoat,
  RightOfWay,
  RuleBoat,
  RuleKey,
  SolidMark,
} from './types';

export { contacts } from './judge/contacts';
export { dirtyAir } from './judge/dirtyair';
export { hail, type PlayerHail } from './judge/hails';
export { kineticsStep, makeKinetics } from './judge/kinetics';
export { hullGap, rightOfWay, updatePenalty } from './judge/rules';
export { ruleView, writeRuleView } from './judge/view';

const JUDGING = {
  /** Boats just placed get so many seconds to sort themselves out. */
  settle: 8,
  /** Hull lengths between two centres beyond which a pair is not looked at. */
  reach: 4,
  /** Zone radii beyond which both boats of a pair have left a mark. */
  leftZone: 1.6,
  /** Hull lengths between two hulls at which the player is warned. */
  warn: 1.3,
  /** Metres beside a mark that still count as touching it. */
  markMargin: 0.15,
  /** Seconds from one judging to the next. */
  every: 0.1,
  /** Seconds between two calls of the same kind on the same boats. */
  pause: { foul: 6, warn: 8, mark: 8 },
};

/** What a boat with right of way calls to the player. */
const HAIL_FOR: Record<RightOfWay['rule'], string> = {
  port: 'starboard',
  windward: 'up',
  room: 'room',
  tacking: 'hold',
  astern: 'hold',
};

const scratchRow: RightOfWay = { giveWay: '', standOn: '', rule: 'astern' };
const scratchContext: { room: string | null } = { room: null };

/**
 * Calls fouls and touched marks, and warns the player. `views` are the boats as the rules saw them when the
 * step began, in the fleet's order.
 */
export function judge(race: Race, views: readonly RuleBoat[]): void {
  if (race.mode === 'free') return;
  const { boats, cls, t, gunT, seq } = race;
  const reach = JUDGING.reach * cls.length;
  const settled = t >= gunT - seq + JUDGING.settle;
  for (let i = 0; i < boats.length; i++) {
    if (!isJudged(boats[i]!)) continue;
    for (let j = i + 1; j < boats.length; j++) {
      const one = boats[i]!;
      const other = boats[j]!;
      if (!isNear(views[i]!, views[j]!, reach) || !isJudged(other)) continue;
      if (race.local(one) || race.local(other)) judgePair(race, one, other, views[i]!, views[j]!, settled);
    }
  }
  if (!settled) return;
  for (let i = 0; i < boats.length; i++) {
    const boat = boats[i]!;
    if (race.local(boat) && boat.p.finished === null) judgeMarks(race, boat, views[i]!);
  }
}

/** A boat that fouls and can be fouled. */
export function isJudged(boat: RaceBoat): boolean {
  return boat.p.finished === null && isSolid(boat);
}

function judgePair(
  race: Race,
  one: RaceBoat,
  other: RaceBoat,
  a: RuleBoat,
  b: RuleBoat,
  settled: boolean,
): void {
  const room = roomBetween(race, one, other, a, b);
  rememberRoom(race, a.id, b.id, room);
  if (!settled) return;
  scratchContext.room = room;
  const { giveWay, rule } = rightOfWay(a, b, scratchContext, scratchRow);
  const yielding = giveWay === a.id ? one : other;
  const standing = yielding === one ? other : one;
  if (race.local(yielding) && touched(race, one, other, a, b)) {
    if (cooledDown(race, `foul${a.id}|${b.id}`, JUDGING.pause.foul)) foul(race, yielding, standing, rule);
  } else if (yielding === race.me && hullGap(a, b) < JUDGING.warn * a.length) {
    if (!cooledDown(race, `warn${standing.id}`, JUDGING.pause.warn)) return;
    race.emit('keepClear', race.me, { rule });
    if (standing.kind === 'ai') race.emit('hail', standing, { hail: HAIL_FOR[rule] });
  }
}

/** Hulls that met since the last judging have mostly been pushed apart by now. */
function touched(race: Race, one: RaceBoat, other: RaceBoat, a: RuleBoat, b: RuleBoat): boolean {
  return contact(a, b) || bumpedWithin(race, one, other, JUDGING.every);
}

/** Who has mark-room in a pair: fixed as the first of them enters a mark's zone, until both have left it. */
function roomBetween(race: Race, one: RaceBoat, other: RaceBoat, a: RuleBoat, b: RuleBoat): string | null {
  const { zoneRoom, course } = race;
  const { zoneR } = course;
  let room: string | null = null;
  for (const mark of race.markList()) {
    if (mark.kind === 'pin' || mark.kind === 'committee') continue;
    const nearest = Math.min(metresTo(a, mark), metresTo(b, mark));
    if (nearest > JUDGING.leftZone * zoneR) {
      if (zoneRoom.size > 0) zoneRoom.delete(`${a.id}|${b.id}|${mark.id}`);
      continue;
    }
    const key = `${a.id}|${b.id}|${mark.id}`;
    const enters = nearest < zoneR && race.goingTo(one, mark) && race.goingTo(other, mark);
    if (enters && !zoneRoom.has(key)) {
      zoneRoom.set(key, roomAtZoneEntry(a, b, mark, course.legs[one.p.leg]?.dir === 'up'));
    }
    room = zoneRoom.get(key) ?? room;
  }
  return room;
}

/** No entry means no room; away from the marks that saves writing keys for every pair. */
function rememberRoom({ pairRoom }: Race, a: string, b: string, room: string | null): void {
  if (room !== null) {
    pairRoom.set(`${a}|${b}`, room);
    pairRoom.set(`${b}|${a}`, room);
  } else if (pairRoom.size > 0) {
    pairRoom.delete(`${a}|${b}`);
    pairRoom.delete(`${b}|${a}`);
  }
}

function metresTo(boat: RuleBoat, mark: SolidMark): number {
  const dx = mark.x - boat.x;
  const dz = mark.z - boat.z;
  return Math.sqrt(dx * dx + dz * dz);
}

function judgeMarks(race: Race, boat: RaceBoat, view: RuleBoat): void {
  const { legs, generic } = race.course;
  const leg = legs[Math.min(boat.p.leg, legs.length - 1)];
  if (!leg) return;
  for (const mark of race.markList()) {
    if (!touchesMark(view, mark, mark.r + JUDGING.markMargin) || !inPlay(mark, leg, boat, generic)) continue;
    if (cooledDown(race, `mark${boat.id}${mark.id}`, JUDGING.pause.mark)) foul(race, boat, null, 'mark');
  }
}

/** A mark can only be fouled by a boat that has it to start at, round or finish at. */
function inPlay(mark: SolidMark, leg: CourseLeg, { p }: RaceBoat, generic = false): boolean {
  if (mark.kind === 'pin' || mark.kind === 'committee') return p.leg === 0 || leg.kind === 'finish';
  if (mark.kind === 'gate' && !generic) return leg.target === 'gate';
  return p.started !== null && leg.target === mark.id;
}

/** Books a foul, and the turn owed for it. One turn is owed at a time: nothing is added while it is. */
export function foul(
  race: Race,
  boat: RaceBoat,
  victim: RaceBoat | null,
  rule: RuleKey,
  what: KineticsBreach | null = null,
): void {
  if (boat.pen) return;
  boat.fouls++;
  if (rule !== 'kinetics') countRule(boat, rule);
  boat.pen = makePenalty(rule);
  const victimMine = victim !== null && victim === race.me;
  if (victimMine) race.lastFoulOn.set(boat.id, race.t);
  race.emit('foul', boat, { rule, victim: victim?.id ?? null, victimMine, what });
  if (boat === race.me) race.emit('penalty', boat);
}

function countRule({ stats }: RaceBoat, rule: RuleKey): void {
  stats.rules[rule] = (stats.rules[rule] ?? 0) + 1;
}

/** Acts on what the propulsion judge saw: a tip, a yellow flag, then fouls. */
export function kinEvent(race: Race, boat: RaceBoat, verdict: KineticsVerdict): void {
  const isMine = boat === race.me;
  if (verdict.kind === 'pumpOk') {
    if (isMine) race.emit('pumpOk', boat);
    return;
  }
  const { what, n } = verdict;
  if (race.assist === 'easy' && what !== 'pump') {
    if (isMine) race.emit('k42tip', boat, { what });
    return;
  }
  countRule(boat, 'kinetics');
  if (n === 1) {
    boat.yellow++;
    boat.pen ??= makePenalty('kinetics');
    race.emit('yellowFlag', boat, { what });
    if (isMine) race.emit('penalty', boat);
  } else if (boat.pen) {
    boat.fouls++;
    boat.unserved++;
    race.emit('foul', boat, { rule: 'kinetics', victim: null, victimMine: false, what, added: true });
  } else {
    foul(race, boat, null, 'kinetics', what);
  }
}
