import { angDiff } from '#base/geo';
import { bearing, dirOf } from './angles';
import { DT } from './constants';
import { windUnit } from './course';
import { autoMarkSimTo, autoMarkStep, autoMarkT0, makeAutoMark, relayTo } from './marks/motion';
import { autoMarkLaunch, planAutoMarks } from './marks/plan';
import { AUTO_R, BOAT_R, MARK_SIZE, PIN_SIZE } from './marks/sizes';
import type { Race } from './race';
import type { Pair, SolidMark, WindSample } from './types';

export { autoMarkStep, makeAutoMark } from './marks/motion';
export { autoMarkLaunch } from './marks/plan';
export { BOAT_R, MARK_SIZE, PIN_SIZE } from './marks/sizes';

/** Times in race seconds. */
const FLEET = {
  /** On station by then, but never set off earlier than this before the sequence. */
  by: -9,
  beforeSequence: 25,
  /** Marks near the line set off nearer by, where they are seen from it. */
  nearLaunch: 0.5,
  /** From then on the course's own marks follow the robotic ones. */
  follow: -2,
};

/** The windward mark moves once when the wind has shifted. */
const RELAY = {
  everySteps: 30,
  /** The leader has been through the gate once. */
  leg: 3,
  /** Parts of the windward leg whose wind is looked at. */
  parts: 5,
  /** Degrees worth moving for. */
  shift: 7,
};

/** The race's own solid marks, in the order they are met. */
const SOLID = ['W', 'G1', 'G2', 'pin', 'boat'];

const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };
const scratchDir: Pair = [0, 0];

/** Makes the race's robotic marks afresh and brings them to its present time. */
export function makeAutoMarks(race: Race): void {
  const { course, seed, stations, wind, t } = race;
  race.autoIds = course.generic ? [] : race.mode === 'free' ? ['W'] : planAutoMarks(course, seed);
  race.autoMarks = race.autoIds.map((id) => {
    const station = stations[id]!;
    const launch = autoMarkLaunch(course, id, seed);
    const far = id === 'W' ? 1 : FLEET.nearLaunch;
    launch.x = station.x + (launch.x - station.x) * far;
    launch.z = station.z + (launch.z - station.z) * far;
    const mark = makeAutoMark(id, station, seed, 0, launch);
    mark.t0 = Math.max(autoMarkT0(mark, FLEET.by), -race.seq - FLEET.beforeSequence);
    return autoMarkSimTo(mark, t, wind.at(station.x, station.z, t, scratchWind));
  });
  race.solidMarks = null;
}

/** Advances the robotic marks by one step of the race; the course's marks follow them. */
export function stepAutoMarks(race: Race): void {
  const { autoMarks, course, wind, t } = race;
  for (const mark of autoMarks) {
    autoMarkStep(mark, t, DT, wind.at(mark.x, mark.z, t, scratchWind));
    if (t > FLEET.follow || mark.relay) {
      const followed = course.marks[mark.id]!;
      followed.x = mark.x;
      followed.z = mark.z;
    }
    if (!mark.moving) mark.relay = false;
  }
  if (!race.relaid && race.n % RELAY.everySteps === 0) checkWindwardMark(race);
}

function checkWindwardMark(race: Race): void {
  const { course, options, boats, autoMarks, t } = race;
  if (options.live || course.fmt !== 'full' || course.laps < 2) return;
  if (!boats.some(({ p }) => p.leg >= RELAY.leg && p.finished === null)) return;
  race.relaid = true;
  const twd = meanWind(race);
  const shift = angDiff(course.twd, twd);
  const mark = autoMarks.find(({ id }) => id === 'W');
  if (!mark || Math.abs(shift) < RELAY.shift) return;
  const [ux, uz] = windUnit(twd);
  relayTo(mark, { x: course.origin.x + ux * course.L, z: course.origin.z + uz * course.L }, t);
  mark.relay = true;
  race.emit('markMoved', null, { shift: Math.round(shift) });
}

/** The mean wind direction over the windward leg, from the gate up. */
function meanWind({ course, wind, t }: Race): number {
  const { u, L } = course;
  const { G1, G2 } = course.marks;
  const gateX = (G1!.x + G2!.x) / 2;
  const gateZ = (G1!.z + G2!.z) / 2;
  let sumX = 0;
  let sumZ = 0;
  for (let k = 0; k <= RELAY.parts; k++) {
    const up = (L * k) / RELAY.parts;
    const { twd } = wind.at(gateX + u[0] * up, gateZ + u[1] * up, t, scratchWind);
    const [x, z] = dirOf(twd, scratchDir);
    sumX += x;
    sumZ += z;
  }
  return bearing(sumX, sumZ);
}

/** The marks as obstacles to hulls, where they are now. */
export function markList(race: Race): SolidMark[] {
  race.solidMarks ??= makeSolidMarks(race);
  for (const solid of race.solidMarks) {
    const mark = race.course.marks[solid.id]!;
    solid.x = mark.x;
    solid.z = mark.z;
  }
  return race.solidMarks;
}

function makeSolidMarks({ course, autoIds, cls }: Race): SolidMark[] {
  const ids = course.generic ? Object.keys(course.marks) : SOLID.filter((id) => course.marks[id]);
  return ids.map((id) => {
    const auto = autoIds.includes(id);
    const plain = id === 'pin' ? PIN_SIZE.radius : id === 'boat' ? BOAT_R : MARK_SIZE[cls.id].radius;
    const { name, kind, side, x, z } = course.marks[id]!;
    return { id, name, kind, side, x, z, r: auto ? AUTO_R : plain, auto };
  });
}
