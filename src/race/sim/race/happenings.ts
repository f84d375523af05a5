import { PENALTY_S } from '../constants';
import type { Race } from '../race';
import type { CourseEvent, RaceBoat, StepEvent } from '../types';
import { finishRace } from './results';
import { mean } from './stats';
import { restartWatch } from './watchstate';

/** Seconds over which the cost of a tack is measured. */
const TACK_S = 9;

/** A spinnaker still hoisted so far at the gate trails in the water, for so many seconds. */
const LATE_DROP = { hoisted: 0.3, seconds: 4, more: 4 };

/** Books what a boat's physics reported, and tells it. */
export function physEvent(race: Race, boat: RaceBoat, event: StepEvent): void {
  const { st, stats } = boat;
  if (event === 'tack' && boat.kind === 'player') {
    const { vRing } = stats;
    const before = vRing.length ? mean(vRing) : st.v;
    stats.pendingTack = { v: before, lost: 0, end: race.t + TACK_S };
  }
  if (event === 'capsize') stats.capsizes++;
  if (event === 'rollTack') {
    stats.rolls++;
    race.emit(event, boat, { q: st.rollQ ?? 0 });
  } else race.emit(event, boat);
}

/** Books what a boat did on the course, and tells it. */
export function progressEvent(race: Race, boat: RaceBoat, event: CourseEvent): void {
  const { p, stats } = boat;
  switch (event) {
    case 'ocs':
      stats.ocs = true;
      race.emit('ocs', boat);
      break;
    case 'ocs-clear':
      race.emit('ocsClear', boat);
      break;
    case 'started':
      restartWatch(boat);
      stats.startDelay ??= race.t - race.gunT;
      race.emit('started', boat);
      break;
    case 'rounded':
      rounded(race, boat);
      break;
    case 'wrong-way':
      race.emit('wrongWay', boat);
      break;
    case 'finished':
      if (boat.pen) boat.unserved++;
      boat.pen = null;
      boat.finishTime = (p.finished ?? race.t) + PENALTY_S * boat.unserved;
      race.emit('finished', boat);
      if (boat.kind === 'player') finishRace(race);
  }
}

function rounded(race: Race, boat: RaceBoat): void {
  const { st, p } = boat;
  restartWatch(boat);
  const gate = race.course.legs[p.leg - 1]?.kind === 'gate';
  race.emit('rounded', boat, { leg: p.leg, gate });
  if (!gate || !race.cls.spinnaker || st.spinUp <= LATE_DROP.hoisted) return;
  st.shrimp = LATE_DROP.seconds + LATE_DROP.more * st.spinUp;
  race.emit('lateDrop', boat);
}
