import { angDiff, wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { mulberry32, subSeed } from '#base/rng';
import { bearing, dirOf, RADIANS } from '../angles';
import { cos, sin } from '../exactmath';
import type { AutoMark, Pair, Point, WindSample } from '../types';

/** Longest substep, and the most that one call simulates, s. */
const SUB = 0.05;
const MOST = 5;
/** Less than this is no time left, s. */
const NO_TIME = 1e-9;

/** Metres, m/s, m/s² and degrees per second. */
const MOTION = {
  accelerate: 1.0,
  brake: 1.1,
  /** Share of the braking power that it plans with, to stop so far short of its station. */
  plannedBrake: 0.8,
  stopShort: 0.15,
  /** On station within this distance and below this speed. */
  arrive: 0.4,
  arriveSpeed: 0.5,
  /** Nearer than this, the station has no direction. */
  aim: 0.05,
  turn: { most: 70, least: 12, perDegree: 3 },
  /** Braking harder than this (m/s in one substep), its thrusters idle. */
  coasting: -0.15,
};

const HOLDING = {
  /** Corrections start beyond one offset and stop inside the other, once slow enough. */
  on: 0.15,
  off: 0.05,
  still: 0.06,
  thrust: 0.6,
  spring: 2.2,
  damping: 3.0,
  drag: 0.9,
  /** Push of the wind: at rest, and for each m/s of it. */
  drift: 0.03,
  driftPerWind: 0.011,
  wander: [0.035, 0.02] as const,
  /** Share of the way that the bow turns into the wind in a second. */
  vane: 0.5,
};

/** Time to turn and settle, and the share of its cruising speed that a passage makes good. */
const PASSAGE = { settle: 7, share: 0.85 };

/** Share of each second that the light is lit. */
const FLASH = 0.15;

const scratchDir: Pair = [0, 0];

export function makeAutoMark(id: string, station: Point, seed: number, t0: number, launch: Point): AutoMark {
  const draw = mulberry32(subSeed(seed, `automark:${id}`));
  const cruise = 2.0 + 0.5 * draw();
  const ph = draw();
  const wa = Array.from({ length: 4 }, () => 6.28 * draw());
  const wf = [0.31, 0.17, 0.43, 0.23].map((least) => least + 0.1 * draw());
  return {
    id,
    station: { x: station.x, z: station.z },
    launch: { x: launch.x, z: launch.z },
    seed,
    t0,
    x: launch.x,
    z: launch.z,
    vx: 0,
    vz: 0,
    speed: 0,
    hdg: bearing(station.x - launch.x, station.z - launch.z),
    thrust: 0,
    state: 'idle',
    moving: false,
    blink: isLit(ph, t0),
    hot: false,
    cruise,
    ph,
    wa,
    wf,
  };
}

/** When a mark must set off to be on station at race time `by`. */
export function autoMarkT0({ station, launch, cruise }: AutoMark, by = -10): number {
  const dx = station.x - launch.x;
  const dz = station.z - launch.z;
  return by - (Math.sqrt(dx * dx + dz * dz) / (PASSAGE.share * cruise) + PASSAGE.settle);
}

/** Sends a mark to another station. */
export function relayTo(mark: AutoMark, station: Point, t: number): AutoMark {
  mark.station.x = station.x;
  mark.station.z = station.z;
  if (mark.state !== 'idle') setState(mark, 'moving');
  mark.t0 = Math.min(mark.t0, t);
  return mark;
}

/** Advances a mark to race time `t`, `dt` seconds after the last call. */
export function autoMarkStep(mark: AutoMark, t: number, dt: number, wind: WindSample): AutoMark {
  if (mark.state === 'idle' && t >= mark.t0) setState(mark, 'moving');
  if (mark.state === 'idle') mark.thrust = 0;
  else {
    let left = clamp(dt, 0, MOST);
    while (left > NO_TIME) {
      const h = Math.min(SUB, left);
      if (mark.state === 'moving') motor(mark, h);
      else holdStation(mark, h, t - left, wind);
      left -= h;
    }
  }
  mark.t = t;
  mark.blink = isLit(mark.ph, t);
  return mark;
}

/** Fast-forwards a mark to race time `t` under one wind. */
export function autoMarkSimTo(mark: AutoMark, t: number, wind: WindSample, step = 0.1): AutoMark {
  let now = mark.t ?? Math.min(mark.t0, t) - step;
  while (t - now > NO_TIME) {
    const dt = Math.min(step, t - now);
    now += dt;
    autoMarkStep(mark, now, dt, wind);
  }
  return mark;
}

function setState(mark: AutoMark, state: AutoMark['state']): void {
  mark.state = state;
  mark.moving = state === 'moving';
}

function isLit(phase: number, t: number): boolean {
  const beat = t + phase;
  return beat - Math.floor(beat) < FLASH;
}

function motor(mark: AutoMark, h: number): void {
  const dx = mark.station.x - mark.x;
  const dz = mark.station.z - mark.z;
  const metres = Math.sqrt(dx * dx + dz * dz);
  const wanted = metres > MOTION.aim ? bearing(dx, dz) : mark.hdg;
  const { most, least, perDegree } = MOTION.turn;
  const off = angDiff(mark.hdg, wanted);
  const turnRate = Math.min(most, perDegree * Math.abs(off) + least);
  mark.hdg = wrap360(mark.hdg + clamp(off, -turnRate * h, turnRate * h));

  const aimed = Math.max(0, cos(angDiff(mark.hdg, wanted) * RADIANS));
  const room = Math.max(0, metres - MOTION.stopShort);
  const canStop = Math.sqrt(2 * MOTION.brake * MOTION.plannedBrake * room);
  const change = Math.min(mark.cruise, canStop) * aimed * aimed - mark.speed;
  mark.speed = Math.max(0, mark.speed + clamp(change, -MOTION.brake * h, MOTION.accelerate * h));
  const [ux, uz] = dirOf(mark.hdg, scratchDir);
  mark.vx = ux * mark.speed;
  mark.vz = uz * mark.speed;
  const effort = change > MOTION.coasting ? Math.min(1, 0.3 + mark.speed / 3) : 0.12;
  mark.thrust += (effort - mark.thrust) * Math.min(1, 4 * h);
  mark.x += mark.vx * h;
  mark.z += mark.vz * h;

  if (metres < MOTION.arrive && mark.speed < MOTION.arriveSpeed) {
    setState(mark, 'holding');
    mark.speed = 0;
    mark.hot = false;
  }
}

function holdStation(mark: AutoMark, h: number, t: number, { twd, tws }: WindSample): void {
  const dx = mark.x - mark.station.x;
  const dz = mark.z - mark.station.z;
  const offset = Math.sqrt(dx * dx + dz * dz);
  const speed = Math.sqrt(mark.vx * mark.vx + mark.vz * mark.vz);
  if (offset > HOLDING.on) mark.hot = true;
  else if (offset < HOLDING.off && speed < HOLDING.still) mark.hot = false;

  let pushX = 0;
  let pushZ = 0;
  if (mark.hot) {
    pushX = -HOLDING.spring * dx - HOLDING.damping * mark.vx;
    pushZ = -HOLDING.spring * dz - HOLDING.damping * mark.vz;
  }
  const asked = Math.sqrt(pushX * pushX + pushZ * pushZ);
  const given = Math.min(HOLDING.thrust, asked);
  const share = asked > 0 ? given / asked : 0;
  const [upX, upZ] = dirOf(twd, scratchDir);
  const drift = HOLDING.drift + HOLDING.driftPerWind * tws;
  const kept = Math.max(0, 1 - HOLDING.drag * h);
  mark.vx = (mark.vx + (wander(mark, 0, t) - upX * drift + pushX * share) * h) * kept;
  mark.vz = (mark.vz + (wander(mark, 2, t) - upZ * drift + pushZ * share) * h) * kept;
  mark.x += mark.vx * h;
  mark.z += mark.vz * h;
  mark.speed = Math.sqrt(mark.vx * mark.vx + mark.vz * mark.vz);
  mark.thrust += (given / HOLDING.thrust - mark.thrust) * Math.min(1, 5 * h);
  mark.hdg = wrap360(mark.hdg + angDiff(mark.hdg, twd) * Math.min(1, HOLDING.vane * h));
}

/** The water's own push along one axis, from the two waves that start at `first`. */
function wander({ wa, wf }: AutoMark, first: number, t: number): number {
  const [slow, fast] = HOLDING.wander;
  return slow * sin(wf[first]! * t + wa[first]!) + fast * sin(wf[first + 1]! * t + wa[first + 1]!);
}
