import { PENALTY_S } from '../constants';
import { along } from '../course';
import { ghostFrom, RATE } from '../ghost';
import type { Race } from '../race';
import type { RaceBoat, RaceResult } from '../types';
import { mean } from './stats';
import { coachTips } from './tips';

/** The player is home: its result, what to learn from it, and its track. */
export function finishRace(race: Race): void {
  const { me, cls, options, recorder } = race;
  const counted = countUp(race);
  race.result = { ...counted, tips: coachTips(counted, cls, options.ruleText) };
  race.ghost = ghostFrom(recorder, me.finishTime);
}

function countUp({ me, boats, assist }: Race): Omit<RaceResult, 'tips'> {
  const { st, p, stats } = me;
  const time = me.finishTime ?? 0;
  const rivals = boats.filter((boat) => !boat.scenery);
  const isAhead = ({ finishTime }: RaceBoat) => finishTime !== undefined && finishTime < time;
  return {
    time,
    raw: p.finished ?? time,
    place: 1 + rivals.filter(isAhead).length,
    n: rivals.length,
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
