import { angDiff, wrap360 } from '#base/geo';
import { sgn } from '../angles';
import type { AiState, BoatState, RuleBoat } from '../types';
import { type Danger, type RoomOf, worstDanger } from './danger';
import { bearingTo, headingAt } from './heading';
import { clearHeading, TOUCH, type Traffic } from './swerve';

/** Seconds looked ahead while boats lie close abeam on the start line. */
const START_LOOK = 3;

/** Giving way on the start line: slow down and luff. */
const BRAKE = { s: 1, twa: 38, holdS: 0.8 };

/**
 * Closest approach that is safe: on the start line, metres more than touching; elsewhere, lengths of both
 * boats, and metres more than a beam.
 */
const SAFE = { start: 0.8, hulls: 0.6, metres: 0.5 };
/** Seconds that the avoiding heading holds. */
const HOLD = { giveWay: 1.2, standOn: 0.8 };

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
  const look = start ? START_LOOK : ai.S.look;
  const danger = worstDanger(ai, me, others, t, roomOf, start, look);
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
  const traffic: Traffic = { me, other, others, look, safe: safeDistance(me, other, start) };
  ai.avoidHd = wrap360(clearHeading(traffic, base, turn, twd, up));
  ai.avoidUntil = t + (giveWay ? HOLD.giveWay : HOLD.standOn);
}

/** The way to turn first: +1 clockwise. */
function firstTurn({ giveWay, rule }: Danger, side: 1 | -1, base: number, me: RuleBoat, other: RuleBoat) {
  if (giveWay && rule === 'port') return side > 0 ? -1 : 1;
  if (giveWay && rule === 'windward') return side;
  return sgn(angDiff(bearingTo(me, other.x, other.z), base));
}

function safeDistance(me: RuleBoat, other: RuleBoat, start: boolean): number {
  if (start) return me.beam + TOUCH + SAFE.start;
  return SAFE.hulls * (me.length + other.length) + me.beam + SAFE.metres;
}
