import { DT } from './constants';
import type { Race } from './race';
import { aiAvoid } from './sailor/avoid';
import { aiControls } from './sailor/controls';
import { aiKinetics } from './sailor/kinetics';
import type { AiContext, AiState, RaceBoat, RuleBoat, StepInput } from './types';

export { makeAI } from './sailor/ai';
export { startSpot } from './sailor/startspot';

/** Seconds after the gun that still belong to a sailor's start. */
const START_S = 6;
/** A penalty turn waits while a mark is this near: metres and hull lengths. */
const MARK_ROOM = { metres: 8, hulls: 4 };
/** Wind speed averaged over so many seconds, and where it puts the reef in and shakes it out, m/s. */
const REEF = { seconds: 30, above: 7.8, below: 6.4 };

const scratchOthers: RuleBoat[] = [];

/** What a computer sailor does with its boat in one step. */
export function sailorInput(race: Race, boat: RaceBoat, ai: AiState, deciding: boolean): StepInput {
  const { cls, t } = race;
  const context = contextOf(race, boat, deciding);
  if (deciding) avoidOthers(race, boat, ai, context.others ?? []);
  const inp = aiControls(ai, context);
  inp.autoBail = true;
  inp.autoBoard = true;
  inp.autoRight = true;
  if (cls.reef) inp.reef = wantsReef(boat);
  aiKinetics(boat, boat.st, inp, cls, t);
  return inp;
}

let scratchContext: AiContext | null = null;

function contextOf(race: Race, boat: RaceBoat, deciding: boolean): AiContext {
  const { st, p, pen, speedK } = boat;
  const { course, cls, t, gunT, vmg, env } = race;
  scratchContext ??= { st, p, course, cls, t, gunT, vmg, decide: deciding, dt: DT };
  const context = scratchContext;
  context.st = st;
  context.p = p;
  context.course = course;
  context.cls = cls;
  context.t = t;
  context.gunT = gunT;
  context.vmg = vmg;
  context.isWater = env.isWater;
  context.penalty = pen;
  context.penPause = pen !== null && nearMark(race, boat);
  context.decide = deciding;
  context.others = deciding ? othersOf(race, boat) : null;
  context.speedK = speedK === 1 ? undefined : speedK;
  return context;
}

/** Boats of other screens count once they were seen, and until they leave. */
function othersOf({ boats, views }: Race, boat: RaceBoat): RuleBoat[] {
  let count = 0;
  for (let i = 0; i < boats.length; i++) {
    const other = boats[i]!;
    if (other !== boat && !other.gone && other.net?.seen !== false) scratchOthers[count++] = views[i]!;
  }
  scratchOthers.length = count;
  return scratchOthers;
}

function avoidOthers(race: Race, boat: RaceBoat, ai: AiState, others: RuleBoat[]): void {
  const { boats, views, vmg, t, gunT, pairRoom } = race;
  const view = views[boats.indexOf(boat)]!;
  const roomOf = (one: string, other: string) => pairRoom.get(`${one}|${other}`) ?? null;
  const starting = boat.p.leg === 0 || t < gunT + START_S;
  aiAvoid(ai, view, others, boat.st, t, boat.st.twd, vmg.up.twa, roomOf, starting);
}

function nearMark(race: Race, { st }: RaceBoat): boolean {
  const near = Math.max(MARK_ROOM.metres, MARK_ROOM.hulls * race.cls.length);
  for (const { x, z } of race.markList()) {
    const dx = x - st.x;
    const dz = z - st.z;
    if (dx * dx + dz * dz <= near * near) return true;
  }
  return false;
}

function wantsReef(boat: RaceBoat): boolean {
  const { tws } = boat.st;
  // A boat just placed has felt no wind yet: its 0 must not enter the average.
  const before = boat.twsSlow || tws;
  boat.twsSlow = before + ((tws - before) * DT) / REEF.seconds;
  boat.reefWant = boat.twsSlow > (boat.reefWant ? REEF.below : REEF.above);
  return boat.reefWant;
}
