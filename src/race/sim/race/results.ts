import { PENALTY_S } from '../constants';
import { along } from '../course';
import { ghostFrom, RATE } from '../ghost';
import type { Race } from '../race';
import type { RaceResult } from '../types';
import { mean } from './stats';
import { coachTips } from './tips';

/** So long after it, the relay may still tell of another screen's finish, s. */
const HEARD_AFTER_S = 5;

/** The player is home: its result, what to learn from it, and its track. */
export function finishRace(race: Race): void {
  const { me, cls, options, recorder } = race;
  const counted = countUp(race);
  race.result = { ...counted, tips: coachTips(counted, cls, options.ruleText) };
  race.ghost = ghostFrom(recorder, me.finishTime);
}

/** Tells the player's place once it is known, and again should another screen's boat prove to have been faster. */
export function settlePlace(race: Race): void {
  const { result, me } = race;
  if (!result || 'starts' in result || me.finishTime === undefined) return;
  const place = placeOf(race, me.finishTime);
  if (place === null || place === result.place) return;
  result.place = place;
  race.emit('placed', me);
}

/** The place that a finish time brings; null while a boat that still sails may come in with a better one. */
function placeOf({ boats, t }: Race, time: number): number | null {
  let place = 1;
  for (const { scenery, finishTime, kind } of boats) {
    if (scenery) continue;
    if (finishTime === undefined) {
      if (t < time + (kind === 'remote' ? HEARD_AFTER_S : 0)) return null;
    } else if (finishTime < time) place++;
  }
  return place;
}

function countUp(race: Race): Omit<RaceResult, 'tips'> {
  const { me, boats, assist } = race;
  const { st, p, stats } = me;
  const time = me.finishTime ?? 0;
  return {
    time,
    raw: p.finished ?? time,
    place: placeOf(race, time),
    n: boats.filter((boat) => !boat.scenery).length,
    splits: [...p.splits],
    vmgBest: stats.vmgBest,
    tacks: st.tacks,
    tackLoss: mean(stats.tackLoss),
    luff: stats.tLuff,
    tight: stats.tTight,
    heel: stats.tHeel,
    irons: stats.tIrons,
    fouls: me.fouls,
    penDone: me.penDone,
    unserved: me.unserved,
    added: me.unserved * PENALTY_S,
    startDelay: stats.startDelay,
    ocs: stats.ocs,
    rules: { ...stats.rules },
    capsizes: stats.capsizes,
    auto: assist === 'easy',
    k42: stats.rules.kinetics ?? 0,
    rolls: stats.rolls,
    tired: stats.tTired,
  };
}

/** The verdict on a practice start. */
export function startsResult(race: Race): void {
  const { me, course } = race;
  const { x, z, v } = me.st;
  race.result = {
    starts: true,
    gunGap: gapAtGun(race),
    crossed: me.p.started,
    ocs: me.stats.ocs,
    v,
    along: along(course, x, z),
  };
  race.emit('startsResult', me);
}

/** Metres below the line at the track's first point from the gun on. */
function gapAtGun({ recorder, course, gunT }: Race): number | null {
  const { t0, x, z } = recorder;
  if (t0 === null) return null;
  const index = Math.max(0, Math.ceil((gunT - t0) * RATE - 1e-6));
  return index < x.length ? -along(course, x[index]!, z[index]!) : null;
}
