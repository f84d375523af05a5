/** Limits how often something may be done: `most` times at once, then `second` times a second. */
export class Allowance {
  private left: number;
  private countedAt = 0;

  constructor(
    private readonly most: number,
    private readonly second: number,
  ) {
    this.left = most;
  }

  /** Counts one; false for one too many. */
  take(now: number): boolean {
    const isLeft = this.leftAt(now) >= 1;
    if (isLeft) this.left--;
    return isLeft;
  }

  isUsedUp(now: number): boolean {
    return this.leftAt(now) < 1;
  }

  isWhole(now: number): boolean {
    return this.leftAt(now) === this.most;
  }

  private leftAt(now: number): number {
    this.left = Math.min(this.most, this.left + ((now - this.countedAt) / 1000) * this.second);
    this.countedAt = now;
    return this.left;
  }
}
