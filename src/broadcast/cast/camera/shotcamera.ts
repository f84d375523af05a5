import { type PerspectiveCamera, Vector3 } from 'three';
import type { CameraPose } from './rigs';

/** How far the camera lags behind what it follows, seconds. */
const LAG = { pos: 1.1, look: 0.7 };
const LOWEST = 2.2;
const NEAR = 0.5;
/** Degrees that are worth a new projection. */
const LEAST_FOV = 0.05;

/** Gliding further than that, metres and radians, would only show water rushing by. */
const LEAP = { way: 120, turn: 0.7 };

const scratchStep = new Vector3();
const scratchView = new Vector3();

/** Moves the camera from shot to shot: at once, or gently both when it sets off and when it arrives. */
export class ShotCamera {
  /** Whether it stands in a shot; else the next update places it. */
  isPlaced = false;
  /** Where the shot wants it. */
  readonly want = makePose();
  /** Follows `want`, and `pose` follows this: with two lags in a row the camera sets off gently. */
  private readonly half = makePose();
  private readonly pose = makePose();
  private subject: string | undefined;
  private readonly subjectAt = new Vector3();

  cut(): void {
    this.isPlaced = false;
  }

  /** Whether the wanted place is too far off to be glided to. */
  isLeap(): boolean {
    const { pose, want } = this;
    if (!this.isPlaced) return false;
    const before = scratchStep.subVectors(pose.look, pose.pos);
    const after = scratchView.subVectors(want.look, want.pos);
    return pose.pos.distanceTo(want.pos) > LEAP.way || before.angleTo(after) > LEAP.turn;
  }

  /** Goes along with what the shot is about, so that it lags behind turns alone: a fast replay would lose the boat. */
  follow(id: string | undefined, at: Vector3 | undefined): void {
    if (at && id === this.subject) {
      const step = scratchStep.subVectors(at, this.subjectAt).setY(0);
      for (const { pos, look } of [this.half, this.pose]) {
        pos.add(step);
        look.add(step);
      }
    }
    this.subject = at && id;
    if (at) this.subjectAt.copy(at);
  }

  update(camera: PerspectiveCamera, dt: number): void {
    const { want, half, pose } = this;
    const stepS = this.isPlaced ? dt : Number.POSITIVE_INFINITY;
    this.isPlaced = true;
    ease(half, want, stepS);
    ease(pose, half, stepS);
    camera.position.copy(pose.pos);
    camera.position.y = Math.max(LOWEST, pose.pos.y);
    camera.lookAt(pose.look);
    if (Math.abs(camera.fov - pose.fov) <= LEAST_FOV && camera.near === NEAR) return;
    camera.fov = pose.fov;
    camera.near = NEAR;
    camera.updateProjectionMatrix();
  }
}

function makePose(): CameraPose {
  return { pos: new Vector3(), look: new Vector3(), fov: 50 };
}

function ease(pose: CameraPose, goal: CameraPose, dt: number): void {
  const share = 1 - Math.exp((-2 * dt) / LAG.pos);
  pose.pos.lerp(goal.pos, share);
  pose.look.lerp(goal.look, 1 - Math.exp((-2 * dt) / LAG.look));
  pose.fov += (goal.fov - pose.fov) * share;
}
