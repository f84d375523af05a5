import { wrap360 } from '#base/geo';
import { dirOf, sgn } from '#race/sim/angles';
import { across, legTarget } from '#race/sim/course';
import type { Assist, FinishLine, Point } from '#race/sim/types';
import { clearHeading, turnTo } from './guide/clear';
import { planRounding } from './guide/mark';
import { belowLine, type GuideInput, metresUp, type Plan, throughLine } from './guide/plan';
import { planStart } from './guide/start';
import { followRace, type GuideState } from './guide/state';
import { type Steering, steerTo } from './guide/steer';

export type { GuideInput } from './guide/plan';
export { type GuideState, makeGuide } from './guide/state';
export { steerTo } from './guide/steer';
export { trafficOf } from './guide/traffic';

/** Which way to head now, and why. */
export interface GuideAdvice extends Steering {
  /** The spot on the water to point at, and the metres to it. */
  target: Point;
  dist: number;
  /** Keys of the advice's text: `base` by the leg, `key` (shown) also by how to sail it; `vars` names the mark. */
  base: string;
  key: string;
  vars: { m: string } | null;
}

/** A player who also trims the sail has the guide for so many races, others always. */
const SAILORS_RACES = 3;
/** Out of irons, a boat bears away so far, degrees. */
const BEAR_AWAY = 75;
/** A tack has begun nearer to the wind than this, degrees; before, it wants this share of the best upwind speed. */
const TACK = { begun: 30, way: 0.5 };
/** Above the line by more than this without having finished, a boat has passed it outside, m. */
const ABOVE_LINE = 0.5;
/** How far behind a finish line to aim, hull lengths. */
const BEHIND_FINISH = 1.5;
/** A heading is shown by a spot so far ahead, hull lengths. */
const AHEAD = 6;

const BEATS: Readonly<Record<string, string>> = {
  gd_mark: 'gd_markBeat',
  gd_markR: 'gd_markBeat',
  gd_go: 'gd_lineBeat',
  gd_line: 'gd_lineBeat',
  gd_finish: 'gd_lineBeat',
};
const RUNS: Readonly<Record<string, string>> = { gd_gate: 'gd_gateRun', gd_finishGate: 'gd_gateRun' };

/** The beginner's guide: what the player's boat should do now, or null when there is nothing to say. Keep one state for a
 *  race and ask some ten times a second. */
export function guideStep(state: GuideState, input: Partial<GuideInput>): GuideAdvice | null {
  if (!isComplete(input) || input.p.finished !== null) return null;
  const { st, p, vmg, t, cls } = input;
  followRace(state, p.leg, t);
  const plan = p.leg === 0 ? planStart(state, input) : planLeg(input);
  if (!plan) return null;
  const { key: base, vars = null } = plan;
  const planned = plan.steering ?? steerTo(state, st, st.twd, vmg.up.twa, vmg.down.twa, plan.target, t, cls);
  const isStuck = st.irons || !hasWayFor(planned, input);
  // Bearing away, too, can lead into a mark, which would then hold the boat.
  const steering = keepClear(state, input, isStuck ? outOfIrons(input) : planned);
  const target = steering.how === 'clear' ? aheadOf(input, steering.heading) : plan.target;
  return {
    ...steering,
    heading: wrap360(steering.heading),
    target,
    dist: Math.hypot(target.x - st.x, target.z - st.z),
    base,
    key: wordsFor(base, steering),
    vars,
  };
}

/** Whether a race begins with the guide on. The page's address decides, then the player's own choice. */
export function guideDefault(wishes: {
  assist: Assist;
  choice?: boolean | null;
  /** Sailed before on this device. */
  races?: number;
  url?: string | null;
}): boolean {
  const { assist, choice, races = 0, url } = wishes;
  if (url === '0' || url === '1') return url === '1';
  return choice ?? (assist !== 'sailor' || races < SAILORS_RACES);
}

function isComplete(input: Partial<GuideInput>): input is GuideInput {
  return Boolean(input.st && input.p && input.course && !input.course.free);
}

function planLeg(input: GuideInput): Plan | null {
  const { course, p } = input;
  const leg = course.legs[Math.min(p.leg, course.legs.length - 1)];
  switch (leg?.kind) {
    case 'round':
      return planRounding(input, leg);
    case 'gate':
    case 'gateFinish': {
      const target = legTarget(course, p.leg);
      return target && { target, key: leg.kind === 'gate' ? 'gd_gate' : 'gd_finishGate' };
    }
    case undefined:
      return null;
    default:
      return { target: finishSpot(input), key: 'gd_finish' };
  }
}

function finishSpot(input: GuideInput): Point {
  const { course, cls, st } = input;
  if (course.generic && course.finish) return behindFinish(course.finish, st, cls.length);
  if (metresUp(input) <= ABOVE_LINE) return throughLine(input);
  return belowLine(course, cls, across(course, st.x, st.z));
}

/** A recorded session's finish line may be crossed either way. */
function behindFinish({ a, b, mid }: FinishLine, st: Point, length: number): Point {
  const dx = b.x - a.x;
  const dz = b.z - a.z;
  const size = Math.hypot(dx, dz) || 1;
  const side = sgn((st.x - a.x) * dz - (st.z - a.z) * dx);
  const far = (side * BEHIND_FINISH * length) / size;
  return { x: mid.x - far * dz, z: mid.z + far * dx };
}

/** A tack begun without way on would end in irons, again and again. */
function hasWayFor({ heading }: Steering, { st, vmg }: GuideInput): boolean {
  const isTack = turnTo(st, st.twd, heading) === 'tack';
  // A tack that has begun is finished, however slow the boat.
  return !isTack || Math.abs(st.twa) < TACK.begun || st.v > TACK.way * vmg.up.v;
}

/** Bears away on the present tack until the sail fills. */
function outOfIrons({ st }: GuideInput): Steering {
  return { heading: st.twd - sgn(st.twa) * BEAR_AWAY, turn: null, how: 'irons' };
}

/** The planned helm, or another that leads past the boats and marks in its way. */
function keepClear(state: GuideState, { traffic, cls, st, p }: GuideInput, planned: Steering): Steering {
  if (!traffic) return planned;
  const heading = clearHeading(traffic, cls, st.twd, planned.heading, state.said, p.leg > 0);
  state.said = heading;
  return heading === planned.heading ? planned : { heading, turn: null, how: 'clear' };
}

/** While a boat keeps clear, the arrow shows the heading itself. */
function aheadOf({ st, cls }: GuideInput, heading: number): Point {
  const [x, z] = dirOf(heading);
  const ahead = AHEAD * cls.length;
  return { x: st.x + ahead * x, z: st.z + ahead * z };
}

function wordsFor(base: string, { turn, how }: Steering): string {
  if (turn) return `gd_${turn}`;
  if (how === 'irons' || how === 'clear') return `gd_${how}`;
  const other = how === 'beat' ? BEATS : how === 'run' ? RUNS : {};
  return other[base] ?? base;
}
