import { angDiff, wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { dirOf } from '../angles';
import { DT, PENALTY_S } from '../constants';
import { makeBoat } from '../physics';
import type { Race } from '../race';
import type { BoatState, Pair, RaceBoat, RemoteBoat, RemoteSample, WindSample } from '../types';

/** Boats that another screen sails, drawn a little in the past from the states it sends. */
const REMOTE = {
  queue: 40,
  delay: 0.15,
  /** Seconds that a boat glides on when its states are late. */
  glide: 0.5,
  /** Boom angle from which its side counts, degrees. */
  boom: 0.5,
  /**
   * When a late state shows that a boat was drawn in the wrong place, it glides to the right one in about
   * `ease` seconds; from more than `leap` metres off it jumps there.
   */
  ease: 0.3,
  leap: 12,
};

const FLAGS = { spinnaker: 1, capsized: 2, ocs: 4 };

const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };
const scratchDir: Pair = [0, 0];
const scratchBefore: Pose = { x: 0, z: 0, hdg: 0, heel: 0, boom: 0, v: 0 };
const scratchAfter: Pose = { ...scratchBefore };

type Pose = Pick<BoatState, 'x' | 'z' | 'hdg' | 'heel' | 'boom' | 'v'>;
type Net = NonNullable<RaceBoat['net']>;

export function addRemote(race: Race, { id, sail, color, hull }: RemoteBoat): RaceBoat | null {
  if (find(race, id)) return null;
  const { x, z } = race.course.origin;
  return race.add({ id, kind: 'remote', sail, color, hull: hull ?? '#ffffff', st: makeBoat(x, z, 0) });
}

export function pushRemote(race: Race, id: string, sample: RemoteSample): void {
  const net = find(race, id)?.net;
  if (!net || !isUsable(sample)) return;
  const { buf, seen } = net;
  const newest = buf.at(-1)?.t ?? Number.NEGATIVE_INFINITY;
  // While the clock is held, boats sail on and all their states have the same time: the newest one replaces the last.
  const isWaiting = race.hold && sample.t === newest;
  if (sample.t <= newest && !isWaiting) return;
  if (seen) pose(race, buf, scratchBefore);
  if (isWaiting) buf.pop();
  buf.push(sample);
  if (buf.length > REMOTE.queue) buf.shift();
  if (seen) slip(net, scratchBefore, pose(race, buf, scratchAfter));
}

export function remoteFinish(race: Race, id: string, raceSeconds: number, unserved: number): void {
  const boat = find(race, id);
  if (!boat || boat.p.finished !== null || !isFinish(raceSeconds, unserved)) return;
  boat.p.finished = raceSeconds;
  boat.p.leg = race.course.legs.length;
  boat.unserved = unserved;
  boat.finishTime = raceSeconds + unserved * PENALTY_S;
}

export function remoteGone(race: Race, id: string): void {
  const boat = find(race, id);
  if (boat?.kind === 'remote') boat.gone = true;
}

/** Poses a remote boat for the race clock. */
export function remoteStep(race: Race, boat: RaceBoat): void {
  const { net, st, p } = boat;
  if (!net || net.buf.length === 0) return;
  const from = net.buf[Math.max(0, newestBy(net.buf, drawnAt(race)))]!;
  pose(race, net.buf, st);
  ease(net, st);
  feelWind(race, st);
  if (Math.abs(st.boom) > REMOTE.boom) st.boomSide = st.boom > 0 ? 1 : -1;
  st.spin = (from.flags & FLAGS.spinnaker) !== 0;
  st.spinUp = st.spin ? 1 : 0;
  st.capsized = from.flags & FLAGS.capsized ? 1 : 0;
  net.seen = true;
  if (p.finished !== null) return;
  p.leg = from.leg;
  p.ocs = (from.flags & FLAGS.ocs) !== 0;
}

/** False for a broken sender's numbers, which would spoil the race. */
function isUsable({ t, x, z, hdg, heel, boom, v, leg }: RemoteSample): boolean {
  return Number.isFinite(t + x + z + hdg + heel + boom + v) && Number.isInteger(leg) && leg >= 0;
}

/** A time that is no number, or lies before the gun, would put the boat first. */
function isFinish(raceSeconds: number, unserved: number): boolean {
  return Number.isFinite(raceSeconds) && raceSeconds >= 0 && Number.isInteger(unserved) && unserved >= 0;
}

function find({ boats }: Race, id: string): RaceBoat | undefined {
  return boats.find((boat) => boat.id === id);
}

/** −1 when every sample is later. */
function newestBy(buf: RemoteSample[], t: number): number {
  let index = buf.length - 1;
  while (index >= 0 && buf[index]!.t > t) index--;
  return index;
}

function drawnAt({ t, netDelay }: Race): number {
  return t - (netDelay ?? REMOTE.delay);
}

function pose(race: Race, buf: RemoteSample[], result: Pose): Pose {
  const drawn = drawnAt(race);
  const index = newestBy(buf, drawn);
  const from = buf[Math.max(0, index)]!;
  const to = index < 0 ? undefined : buf[index + 1];
  if (to) poseBetween(result, from, to, drawn);
  else poseAfter(result, from, drawn);
  return result;
}

/** A new state has moved the boat from `drawn` to `told`: notes the difference, which `ease` then works off. */
function slip({ slip }: Net, drawn: Pose, told: Pose): void {
  slip.x += drawn.x - told.x;
  slip.z += drawn.z - told.z;
  slip.hdg = angDiff(0, slip.hdg + angDiff(told.hdg, drawn.hdg));
  if (Math.hypot(slip.x, slip.z) > REMOTE.leap) slip.x = slip.z = slip.hdg = 0;
}

function ease({ slip }: Net, st: BoatState): void {
  const kept = 1 - DT / REMOTE.ease;
  slip.x *= kept;
  slip.z *= kept;
  slip.hdg *= kept;
  st.x += slip.x;
  st.z += slip.z;
  st.hdg = wrap360(st.hdg + slip.hdg);
}

function poseBetween(st: Pose, a: RemoteSample, b: RemoteSample, t: number): void {
  const share = clamp((t - a.t) / Math.max(0.001, b.t - a.t), 0, 1);
  st.x = a.x + share * (b.x - a.x);
  st.z = a.z + share * (b.z - a.z);
  st.hdg = wrap360(a.hdg + share * angDiff(a.hdg, b.hdg));
  st.heel = a.heel + share * (b.heel - a.heel);
  st.boom = a.boom + share * (b.boom - a.boom);
  st.v = a.v + share * (b.v - a.v);
}

function poseAfter(st: Pose, a: RemoteSample, t: number): void {
  const metres = a.v * clamp(t - a.t, 0, REMOTE.glide);
  const [x, z] = dirOf(a.hdg, scratchDir);
  st.x = a.x + x * metres;
  st.z = a.z + z * metres;
  st.hdg = wrap360(a.hdg);
  st.heel = a.heel;
  st.boom = a.boom;
  st.v = a.v;
}

function feelWind({ wind, t }: Race, st: BoatState): void {
  const { twd, tws } = wind.at(st.x, st.z, t, scratchWind);
  st.twd = twd;
  st.tws = tws;
  st.twa = angDiff(st.hdg, twd);
  st.awa = st.twa;
  st.aws = tws;
}
