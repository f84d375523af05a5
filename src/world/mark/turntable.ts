const SPIN = { perPixel: 0.012, perSecond: 0.25, restS: 1.5, start: 0.6 };

/** Turns a thing on show by itself, or by a finger that drags sideways. Times in seconds, `yaw` in radians. */
export class Turntable {
  yaw = SPIN.start;
  private dragX: number | null = null;
  private movedAt = -10;

  press(x: number): void {
    this.dragX = x;
  }

  move(x: number, now: number): void {
    if (this.dragX === null) return;
    this.yaw += SPIN.perPixel * (x - this.dragX);
    this.dragX = x;
    this.movedAt = now;
  }

  release(): void {
    this.dragX = null;
  }

  /** Goes on by itself a while after the last drag. */
  step(dt: number, now: number): void {
    if (this.dragX === null && now - this.movedAt > SPIN.restS) this.yaw += SPIN.perSecond * dt;
  }
}
