import { clamp } from '#base/numbers';
import { remaining } from '../course';
import { pushOff } from '../physics';
import type { Race } from '../race';
import type { RaceBoat } from '../types';
import { progressEvent } from './happenings';

/** Seconds without progress after which a computer sailor is rescued, more firmly each time. */
export const WATCHDOG_S = [40, 90, 150] as const;

/** What counts as progress: metres and hull lengths less to sail. */
const PROGRESS = { metres: 4, hulls: 1.5 };

/** An easy sailor ahead of the player by so many metres eases off, one behind gains a little. */
const RUBBER_BAND = {
  ahead: { from: 15, over: 150, most: 0.2 },
  behind: { from: 25, over: 400, most: 0.06 },
};

/** Ten times a second after the gun: keeps easy sailors near the player, and brings stuck ones home. */
export function watch(race: Race): void {
  const { course, boats } = race;
  for (const boat of boats) {
    if (boat.kind !== 'ai' || boat.p.finished !== null) continue;
    const left = remaining(boat.p, course, boat.st.x, boat.st.z);
    boat.speedK = rubberBand(race, boat, left);
    rescue(race, boat, left);
  }
}

function rubberBand({ me, course, options }: Race, boat: RaceBoat, left: number): number {
  if (boat.ai?.level !== 'easy' || me.p.finished !== null || options.live) return 1;
  const gap = left - remaining(me.p, course, me.st.x, me.st.z);
  const { ahead, behind } = RUBBER_BAND;
  const eased = clamp((-gap - ahead.from) / ahead.over, 0, ahead.most);
  return 1 - eased + clamp((gap - behind.from) / behind.over, 0, behind.most);
}

function rescue(race: Race, boat: RaceBoat, left: number): void {
  const { t, cls } = race;
  const { wd } = boat;
  if (left < wd.best - Math.max(PROGRESS.metres, PROGRESS.hulls * cls.length)) {
    wd.best = left;
    wd.at = t;
    wd.lvl = 0;
    return;
  }
  const [forget, skip, finish] = WATCHDOG_S;
  const stuck = t - wd.at;
  if (wd.lvl === 0 && stuck > forget) {
    wd.lvl = 1;
    forgetPlans(race, boat);
  } else if (wd.lvl < 2 && stuck > skip) {
    wd.lvl = 2;
    skipLeg(race, boat);
  } else if (wd.lvl < 3 && stuck > finish) {
    wd.lvl = 3;
    finishHere(race, boat);
  } else return;
  race.emit('watchdog', boat, { lvl: wd.lvl });
}

function forgetPlans({ cls, env }: Race, boat: RaceBoat): void {
  const { ai } = boat;
  if (ai) {
    ai.unstick = false;
    ai.build = false;
    ai.avoidUntil = -1;
    ai.lastTack = -1e9;
    ai.penHold = false;
    ai.mode = 'race';
  }
  if (boat.pen) boat.unserved++;
  boat.pen = null;
  if (boat.st.grounded > 0) pushOff(boat.st, cls, env);
}

function skipLeg({ t, course }: Race, { p }: RaceBoat): void {
  const kind = course.legs[p.leg]?.kind;
  if (kind === 'start') {
    p.started = t;
    p.ocs = false;
  } else if (kind !== 'round' && kind !== 'gate') return;
  p.leg++;
  p.sweep = 0;
  p.splits.push(t);
}

function finishHere(race: Race, boat: RaceBoat): void {
  const { p } = boat;
  p.finished = race.t;
  p.leg = race.course.legs.length;
  p.splits.push(race.t);
  progressEvent(race, boat, 'finished');
}
