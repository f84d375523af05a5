import { angDiff } from '#base/geo';
import { clamp } from '#base/numbers';
import { dirOf, RADIANS } from '../angles';
import { across, along } from '../course';
import { cos } from '../exactmath';
import { idealBoom, polarSpeed, sheetFor } from '../physics';
import type { AiContext, AiState, BoatClass, Pair, Point, RuleBoat } from '../types';
import { upwindTo } from './beat';
import { bearingTo, distanceTo, headingAt } from './heading';
import { coursePoint, RUN_TWA, SLIP, startSpot, tan, timeToCover } from './startspot';

const PIN = {
  /** Metres kept between the pin and the hull, and how far above the line it aims. */
  clear: 1.4,
  above: 0.5,
};

const RUN = {
  /** What a start from standstill takes longer than reckoned: a factor, and seconds for sheeting in and turning. */
  factor: 1.2,
  settle: 0.6,
  /** Wind counted on while the boat has not felt any, m/s. */
  usualTws: 4,
  leastCos: 0.3,
};

/** Seconds to spare: when to set off, and when to slow down on the way. */
const EARLY = { go: 0.6, staySlow: 0.8, slow: 1.8 };
/** Hull lengths below the line from which a boat slows, and from which it luffs hard. */
const AT_LINE = { slow: 0.35, luff: 0.6 };
/** Luffs no closer to the wind than this, since a boat that counts as tacking must keep clear. */
const LUFF_TWA = 37;
/** While more than so many seconds are left, a boat that cannot fetch the pin backs its sail. */
const BACK_BEFORE = 2.5;

const LATE_BEAT = { endHulls: 1.5, above: 12, cool: 5 };

const HOLD = {
  /** Hull lengths from the spot at which it sails back there, unless it already waits. */
  far: 3.5,
  waitingFar: 5,
  cool: 6,
  /** Hull lengths astern of the spot from which it creeps up, and ahead of it from which it backs. */
  astern: 0.6,
  ahead: 0.6,
  nearLine: 0.5,
  /** Metres it may slide toward the pin. */
  slid: 1,
  /** Sheet looser than trimmed while creeping, degrees, and the apparent wind angle when there is none. */
  loose: 9,
  awa: 50,
};

/** A boat right behind: hull lengths astern and to the side. */
const ASTERN = { back: 1.6, side: 0.9 };

const scratchDir: Pair = [0, 0];

/** The heading wanted on the start leg: holding, waiting, running to the line or coming back to it. */
export function beforeStart(ai: AiState, c: AiContext, twd: number, side: 1 | -1, up: number): number {
  const { st, p, course, cls, t, gunT } = c;
  const { H } = startSpot(course, cls, ai.slot);
  const above = along(course, st.x, st.z);
  if (p.ocs || (t >= gunT && above > 0)) {
    ai.mode = 'back';
    ai.side = side;
    return bearingTo(st, H.x, H.z);
  }
  ai.side = 1;
  if (t >= gunT) return beatToLine(ai, c, twd, side, up);

  const pinTwa = angleToPin(c, twd, up, above);
  const canFetch = pinTwa === null || pinTwa >= up - 1;
  const runTwa = pinTwa !== null && canFetch ? pinTwa : Math.max(up, RUN_TWA);
  const toGun = gunT - t;
  const early = toGun + ai.late - timeToLine(ai, c, runTwa, above);
  if (ai.mode === 'go' || ai.mode === 'slow' || early <= EARLY.go) {
    const tooEarly = early > (ai.mode === 'slow' ? EARLY.staySlow : EARLY.slow);
    ai.mode = tooEarly || above > -AT_LINE.slow * cls.length ? 'slow' : 'go';
    if (ai.mode === 'slow' && above > -AT_LINE.luff * cls.length) return headingAt(twd, LUFF_TWA, 1);
    ai.goBack = !canFetch && toGun > BACK_BEFORE;
    return headingAt(twd, canFetch ? runTwa : up, 1);
  }
  return keepStation(ai, c, twd, side, up, H, above);
}

/** A boat that has drifted outside an end of the line comes back inside it. */
function beatToLine(ai: AiState, c: AiContext, twd: number, side: 1 | -1, up: number): number {
  const { st, course, cls } = c;
  ai.mode = 'go';
  const inside = course.lineM / 2 - LATE_BEAT.endHulls * cls.length;
  const right = clamp(across(course, st.x, st.z), -inside, inside);
  const { x, z } = coursePoint(course, LATE_BEAT.above, right);
  return upwindTo(ai, c, twd, side, up, x, z, false, LATE_BEAT.cool);
}

/** The wind angle that just clears the pin, null when the usual run does. */
function angleToPin({ st, course, cls }: AiContext, twd: number, up: number, above: number): number | null {
  const pinmost = -course.lineM / 2 + cls.beam / 2 + PIN.clear;
  const slide = Math.max(0, -above) * tan(Math.max(up, RUN_TWA) + SLIP);
  if (across(course, st.x, st.z) - slide >= pinmost) return null;
  const { x, z } = coursePoint(course, PIN.above, pinmost);
  return -angDiff(twd, bearingTo(st, x, z)) - SLIP;
}

/** Seconds until its bow is at the line; `above` is where its middle is. */
function timeToLine(ai: AiState, { st, cls }: AiContext, runTwa: number, above: number): number {
  const metres = Math.max(0, -above - cls.length / 2) / Math.max(RUN.leastCos, cos(runTwa * RADIANS));
  const v = polarSpeed(cls, runTwa, st.tws || RUN.usualTws) * ai.S.perf;
  return RUN.factor * timeToCover(metres, Math.max(0, st.v), v, cls.accelS) + RUN.settle;
}

function keepStation(
  ai: AiState,
  c: AiContext,
  twd: number,
  side: 1 | -1,
  up: number,
  H: Point,
  above: number,
): number {
  const { st, course, cls, others } = c;
  const { length } = cls;
  const far = ai.mode === 'wait' ? HOLD.waitingFar : HOLD.far;
  if (distanceTo(st, H.x, H.z) > far * length) {
    ai.mode = 'hold';
    return upwindTo(ai, c, twd, side, up, H.x, H.z, false, HOLD.cool);
  }
  ai.mode = 'wait';
  const heading = headingAt(twd, RUN_TWA, 1);
  const dir = dirOf(heading, scratchDir);
  const ahead = (st.x - H.x) * dir[0] + (st.z - H.z) * dir[1];
  const slid = across(course, st.x, st.z) < across(course, H.x, H.z) - HOLD.slid;
  ai.waitSheet = ahead < -HOLD.astern * length && !slid ? creepingSheet(cls, st.awa) : 1;
  const tooFar = ahead > HOLD.ahead * length || above > -HOLD.nearLine * length || slid;
  ai.back = tooFar && !boatAstern(others, st, dir, length);
  return heading;
}

function creepingSheet(cls: BoatClass, awa: number): number {
  return sheetFor(cls, idealBoom(cls, Math.abs(awa) || HOLD.awa) + HOLD.loose);
}

function boatAstern(others: RuleBoat[] | null | undefined, st: Point, dir: Pair, hull: number): boolean {
  if (!others) return false;
  for (const { x, z } of others) {
    const dx = x - st.x;
    const dz = z - st.z;
    const ahead = dx * dir[0] + dz * dir[1];
    if (ahead >= 0 || ahead <= -ASTERN.back * hull) continue;
    if (Math.abs(dx * dir[1] - dz * dir[0]) < ASTERN.side * hull) return true;
  }
  return false;
}
