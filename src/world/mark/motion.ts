/*
 * Moves one mark over the water in time steps, in one of two states. Each update measures the
 * distance to the station, lets either drive or hold set the velocity, turn the bow and adjust the
 * thrust, and then moves the position. Only after that does ride sample the water at the new place
 * and pose copy the result to the three.js model, so the order of these calls matters. Callers
 * steer by writing to target; position, velocity, yaw and thrust are state that the private
 * methods share.
 */
import type { Vector3 } from 'three';
import { clamp, hypot } from '#base/numbers';
import type { MarkModel } from './types';

export interface Water {
  /** The surface's height at a place, metres. */
  height(x: number, z: number): number;
}

interface Flat {
  x: number;
  z: number;
}

/** Metres, seconds and radians. */
const DRIVE = {
  leaveStation: 1.2,
  arrive: { within: 0.35, under: 0.6 },
  top: 10,
  speedUp: 8,
  brake: 7,
  stopShort: 0.15,
  turn: { top: 2.8, least: 0.3, perRad: 5 },
};
const HOLD = { spring: 1.4, damping: 1.2, drag: 0.8, turn: 0.4, wander: 0.05, push: 0.05, pushPerKn: 0.008 };
/** Where the water is felt, from the middle. */
const FEEL = { along: 0.6, across: 0.5 };
/**
 * Equals the width of the plane in makeFlag, so that the wave reaches its full depth just at the
 * free edge.
 */
const FLAG_LENGTH = 0.26;
const OUTLET = { x: 0.46, y: 0.02, z: -0.9 };

/** One floating mark: it holds its station, drives to a new one and rides the waves. */
export class Mark {
  readonly pos: Flat;
  readonly vel: Flat = { x: 0, z: 0 };
  /** The station; moving it sends the mark there. */
  readonly target: Flat;
  /** The bow points along (sin yaw, cos yaw) in (x, z). */
  yaw = 0;
  y = 0;
  pitch = 0;
  roll = 0;
  /**
   * Along the bow while driving, the size of the drift while holding.
   */
  speed = 0;
  /** 0 to 1. */
  thrust = 0;
  /**
   * Leaving takes more than 1.2 metres, returning less than 0.35 at under 0.6 m/s; the gap keeps
   * the mark from flickering between the two.
   */
  state: 'holding' | 'moving' = 'holding';
  propA = 0;

  constructor(
    readonly m: MarkModel,
    readonly w: Water,
    x: number,
    z: number,
    readonly seed = 1,
  ) {
    this.pos = { x, z };
    this.target = { x, z };
  }

  /** `t` is the animation's time; `windDir` the unit vector that the wind blows toward. */
  update(dt: number, t: number, windDir: Flat, windKn: number, animateFlag: boolean): void {
    const dx = this.target.x - this.pos.x;
    const dz = this.target.z - this.pos.z;
    const dist = hypot(dx, dz);
    if (dist > DRIVE.leaveStation) this.state = 'moving';
    if (this.state === 'moving') this.drive(dt, Math.atan2(dx, dz), dist);
    else this.hold(dt, t, windDir, windKn);
    this.pos.x += this.vel.x * dt;
    this.pos.z += this.vel.z * dt;

    this.ride(dt);
    this.pose(dt);
    if (animateFlag) this.waveFlag(t, windDir, windKn);
  }

  /** World places of the thrusters' outlets, starboard first. */
  outlets(out: [Vector3, Vector3]): [Vector3, Vector3] {
    const [sin, cos] = [Math.sin(this.yaw), Math.cos(this.yaw)];
    // Starboard is -x at yaw 0, since the bow then points to +z. Pitch and roll are left out.
    for (const [i, x] of [-OUTLET.x, OUTLET.x].entries()) {
      out[i]!.set(
        this.pos.x + x * cos + OUTLET.z * sin,
        this.y + OUTLET.y,
        this.pos.z - x * sin + OUTLET.z * cos,
      );
    }
    return out;
  }

  private drive(dt: number, want: number, dist: number): void {
    const error = turnBetween(this.yaw, want);
    const { turn } = DRIVE;
    // The turn slows as the error shrinks: 0.1 radians give 0.8 rad/s, 1 radian the top of 2.8.
    // The least rate keeps the last bit from dragging on.
    const mostTurn = Math.min(turn.top, turn.perRad * Math.abs(error) + turn.least) * dt;
    this.yaw += clamp(error, -mostTurn, mostTurn);

    // As fast as the brakes allow, and not before the bow points there.
    const braking = Math.sqrt(2 * DRIVE.brake * Math.max(0, dist - DRIVE.stopShort));
    // From v² = 2as: 5.15 metres away leaves 5 to brake in, so √(2 × 7 × 5) ≈ 8.4 m/s. A bow 60°
    // off cuts that to a quarter.
    const wanted = Math.min(DRIVE.top, braking) * Math.max(0, Math.cos(error)) ** 2;
    const change = wanted - this.speed;
    this.speed = Math.max(0, this.speed + clamp(change, -DRIVE.brake * dt, DRIVE.speedUp * dt));
    this.vel.x = Math.sin(this.yaw) * this.speed;
    this.vel.z = Math.cos(this.yaw) * this.speed;

    const wantedThrust = change > -0.2 ? Math.min(1, 0.25 + this.speed / 6) : 0.15;
    this.thrust += (wantedThrust - this.thrust) * Math.min(1, 6 * dt);
    // The velocity is left as it is, so hold takes over the last drift without a jerk.
    if (dist < DRIVE.arrive.within && this.speed < DRIVE.arrive.under) {
      this.state = 'holding';
      this.speed = 0;
    }
  }

  private hold(dt: number, t: number, windDir: Flat, windKn: number): void {
    const { pos, vel, target, seed } = this;
    const push = HOLD.push + HOLD.pushPerKn * windKn;
    const correctX = -HOLD.spring * (pos.x - target.x) - HOLD.damping * vel.x;
    const correctZ = -HOLD.spring * (pos.z - target.z) - HOLD.damping * vel.z;
    const wanderX = HOLD.wander * Math.sin(0.7 * t + seed);
    const wanderZ = HOLD.wander * Math.cos(0.53 * t + 2 * seed);
    // Stops at zero, or a step longer than 1.25 s would reverse the velocity.
    const drag = 1 - Math.min(1, HOLD.drag * dt);
    vel.x = (vel.x + (windDir.x * push + wanderX + correctX) * dt) * drag;
    vel.z = (vel.z + (windDir.z * push + wanderZ + correctZ) * dt) * drag;

    const wantedThrust = 0.45 * Math.min(1, 2.2 * hypot(correctX, correctZ));
    this.thrust += (wantedThrust - this.thrust) * Math.min(1, 3 * dt);
    // Into the wind, so that the thrusters push straight against it.
    const intoWind = Math.atan2(-windDir.x, -windDir.z);
    this.yaw += turnBetween(this.yaw, intoWind) * Math.min(1, HOLD.turn * dt);
    this.speed = hypot(vel.x, vel.z);
  }

  private ride(dt: number): void {
    const { w, pos } = this;
    const [sin, cos] = [Math.sin(this.yaw), Math.cos(this.yaw)];
    const { along, across } = FEEL;
    const centre = w.height(pos.x, pos.z);
    const ahead = w.height(pos.x + along * sin, pos.z + along * cos);
    const astern = w.height(pos.x - along * sin, pos.z - along * cos);
    const port = w.height(pos.x + across * cos, pos.z - across * sin);
    const starboard = w.height(pos.x - across * cos, pos.z + across * sin);

    const mean = (2 * centre + ahead + astern + port + starboard) / 6;
    this.y += (mean - this.y) * Math.min(1, 8 * dt);
    const share = Math.min(1, 6 * dt);
    this.pitch += (0.8 * Math.atan2(ahead - astern, 2 * along) - this.pitch) * share;
    this.roll += (0.8 * Math.atan2(port - starboard, 2 * across) - this.roll) * share;
  }

  private pose(dt: number): void {
    const { m, pos } = this;
    // The bow lifts under power.
    const lift = this.state === 'moving' ? 0.08 * this.thrust : 0;
    m.position.set(pos.x, this.y, pos.z);
    // A positive x rotation would lower the bow, hence the minus signs; the order YXZ keeps pitch
    // and roll on the mark's own axes whatever the yaw.
    m.rotation.set(-this.pitch - lift, this.yaw, this.roll, 'YXZ');
    this.propA += dt * (3 + 60 * this.thrust);
    for (const propeller of m.userData.props) propeller.rotation.z = this.propA;
  }

  private waveFlag(t: number, windDir: Flat, windKn: number): void {
    const { flag, flagBase } = this.m.userData;
    // The flag sits on a model that is already turned, so the yaw is taken off again.
    flag.rotation.y = Math.atan2(-windDir.z, windDir.x) - this.yaw;
    const depth = 1.4 * (0.012 + 0.0016 * windKn);
    const points = flag.geometry.getAttribute('position');
    for (let i = 0; i < points.count; i++) {
      // Read from the shape at rest, so that bends don't build up from frame to frame.
      const out = flagBase[3 * i]!;
      points.setZ(i, Math.sin(24 * out - t * (6 + 0.5 * windKn)) * depth * (out / FLAG_LENGTH));
    }
    points.needsUpdate = true;
  }
}

/** The shortest way from one heading to another. */
function turnBetween(from: number, to: number): number {
  // From 3 to -3 radians the plain difference is -6; this gives about 0.28, the short way across
  // the half turn.
  return Math.atan2(Math.sin(to - from), Math.cos(to - from));
}
