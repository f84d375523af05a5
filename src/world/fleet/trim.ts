import { angDiff, wrap360 } from '#base/geo';
import { clamp, hypot, smooth } from '#base/numbers';
import { boomSideAt, boomWant } from '#session/jolts';
import type { Pose } from '#session/types';
import { LEAD_GYBE_S, LEAD_TACK_S } from '../optimist/sailor/crossing';
import type { FleetBoat, FleetWind } from './types';

const DEG = Math.PI / 180;

/** How the sails stand to the apparent wind; angles in degrees unless a name says radians. */
const RULE = {
  headToWind: 22,
  leastWindMps: 0.2,
  unknownRad: 0.35,
  closeHauled: { awa: 30, boom: 6 },
  running: { awa: 180, boom: 80 },
  flap: { middle: 2, swing: 4, radPerS: 11 },
  leastWantRad: 0.12,
  gybeFromRad: 0.8,
  easeS: 0.6,
  /** Inside a measured jump that flips the boom. */
  joltEaseS: 0.18,
  startRad: 0.25,
};

/** The jib flogs below one apparent wind angle and draws fully from the other on. */
const JIB = { flogs: 18, draws: 26, ofBoom: 0.75 };

/** The cloth is full once the boom stands this far out, and never quite flat. */
const CLOTH = { fullRad: 0.1, least: 0.15 };

const scratchWind = { awa: 0, aws: 0 };

/** Swings vane, boom and jib to the wind over the boat. `dt` and `timeS` are wall seconds; after an endless
 *  `dt` everything is in place. */
export function trim(b: FleetBoat, wind: FleetWind | null, dt: number, timeS: number): void {
  if (!b.sail && !b.vane) return;
  const awa = windOver(b, wind);
  if (b.vane && awa !== null) b.vane.rotation.y = -awa * DEG;
  if (!b.sail) return;
  if (b.s?.boom != null) takeBoom(b, b.s, b.s.boom, awa);
  else swingBoom(b, awa, dt, timeS);
  b.sail.rotation.y = b.boom;
  if (b.cloth) b.cloth.scale.x = fullness(b.boom);
  swingJib(b, awa, timeS);
}

/** The apparent wind as seen from a boat moving along its heading; `awa` is positive from starboard. */
export function apparentWind(
  wind: FleetWind | null,
  hdg: number,
  sog: number,
  result: { awa: number; aws: number } = { awa: 0, aws: 0 },
): { awa: number; aws: number } | null {
  if (wind?.twd == null) return null;
  const toward = (wind.twd + 180) * DEG;
  const mps = wind.mps ?? 0;
  const east = mps * Math.sin(toward) - sog * Math.sin(hdg * DEG);
  const north = mps * Math.cos(toward) - sog * Math.cos(hdg * DEG);
  const speed = hypot(east, north);
  if (!(speed > RULE.leastWindMps)) return null;
  result.awa = angDiff(hdg, wrap360(Math.atan2(-east, -north) / DEG));
  result.aws = speed;
  return result;
}

/** The apparent wind angle, or null when nobody knows it; keeps the speed on the boat. */
function windOver(b: FleetBoat, wind: FleetWind | null): number | null {
  if (b.s?.awa != null) {
    b.aws = b.s.aws;
    return b.s.awa;
  }
  const apparent = apparentWind(wind, b.hdg ?? 0, b.s?.sog ?? 0, scratchWind);
  if (!apparent) return null;
  b.aws = apparent.aws;
  return apparent.awa;
}

/** A simulated boat's pose has a boom angle of its own, which is drawn as it is. */
function takeBoom(b: FleetBoat, pose: Pose, boom: number, awa: number | null): void {
  b.boom = Number.isFinite(boom) ? boom : RULE.startRad;
  if (!pose.boomSide) return;
  if (pose.boomSure ?? isClearOfWind(awa)) b.wantSide = pose.boomSide;
  b.wantMag = Math.max(RULE.leastWantRad, Math.abs(pose.boomWant ?? 0.3));
}

function swingBoom(b: FleetBoat, awa: number | null, dt: number, timeS: number): void {
  // A boat put in place head to wind gets the middle of the flapping, which is to leeward.
  const isPlaced = dt === Number.POSITIVE_INFINITY;
  let want = isPlaced ? wantedBoom(awa, b.heel, 0, 0) : wantedBoom(awa, b.heel, timeS, b.length);
  const side = b.jolts ? boomSideAt(b.jolts, b.jolt, b.joltT, awa) : null;
  if (side) want = boomWant(side, want);
  // A sail that flaps head to wind doesn't tell on which side it will fill.
  if (side || isPlaced || isClearOfWind(awa))
    b.wantSide = (Math.sign(want) as 1 | -1 | 0) || (b.wantSide ?? 1);
  b.wantMag = Math.max(RULE.leastWantRad, Math.abs(want));
  if (waitsForCrew(b, side !== null, dt)) want = b.boom;

  const easeS = b.jolt?.flip ? RULE.joltEaseS : RULE.easeS;
  b.boom += angDiff(b.boom / DEG, want / DEG) * DEG * (1 - Math.exp(-dt / easeS));
  if (!Number.isFinite(b.boom)) b.boom = RULE.startRad;
}

/** The boom angle that suits the wind, radians. */
export function wantedBoom(awa: number | null, heel: number, timeS: number, phase: number): number {
  if (awa === null) return heel < 0 ? -RULE.unknownRad : RULE.unknownRad;
  const size = Math.abs(awa);
  const { closeHauled, running, flap } = RULE;
  const eased = (size - closeHauled.awa) / (running.awa - closeHauled.awa);
  const out =
    size < RULE.headToWind
      ? flap.middle + flap.swing * Math.sin(flap.radPerS * timeS + phase)
      : clamp(closeHauled.boom + eased * (running.boom - closeHauled.boom), closeHauled.boom, running.boom);
  return (awa > 0 ? -out : out) * DEG;
}

/** Without a measured jump the boom holds still for a moment, so that the sailor can duck first. */
function waitsForCrew(b: FleetBoat, isMeasured: boolean, dt: number): boolean {
  const side = b.boom >= 0 ? 1 : -1;
  if (isMeasured || (b.wantSide ?? side) === side || Math.abs(b.boom) <= 0.02) {
    b.flipT = 0;
    return false;
  }
  b.flipT += dt;
  return b.flipT < (Math.abs(b.boom) > RULE.gybeFromRad ? LEAD_GYBE_S : LEAD_TACK_S);
}

function isClearOfWind(awa: number | null): boolean {
  return awa === null || Math.abs(awa) >= RULE.headToWind;
}

function fullness(boom: number): number {
  const full = clamp(boom / CLOTH.fullRad, -1, 1);
  return Math.abs(full) < CLOTH.least ? (boom < 0 ? -CLOTH.least : CLOTH.least) : full;
}

function swingJib(b: FleetBoat, awa: number | null, timeS: number): void {
  if (!b.jib) return;
  const { node, axis } = b.jib;
  const drawing = jibDrawing(awa);
  const flogging = 0.14 * Math.sin(13 * timeS + b.length) + 0.05 * Math.sin(5.3 * timeS + 1.7);
  node.quaternion.setFromAxisAngle(axis, flogging * (1 - drawing) + JIB.ofBoom * b.boom * drawing);
  node.scale.x = fullness(b.boom);
}

/** From 0, luffing, to 1, drawing. */
export function jibDrawing(awa: number | null): number {
  return smooth(JIB.flogs, JIB.draws, Math.abs(awa ?? 90));
}
