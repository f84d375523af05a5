/** How many boats may be drawn finely, by tier. */
export const TIERS = [
  { hi: 0, mid: 1 },
  { hi: 1, mid: 3 },
  { hi: 1, mid: 8 },
  { hi: 2, mid: 14 },
  { hi: 3, mid: 24 },
  { hi: 4, mid: 40 },
] as const;
const TOP_DESKTOP = 5;
const TOP_PHONE = 2;

/** Times in ms. */
const PACE = {
  /** Early frames wait for files and shaders, which says nothing about the frames to come. */
  warmUp: 4000,
  /** A single longer frame is a hitch. */
  hitch: 250,
  leastWindow: 200,
  betweenDrops: 1500,
  /** A boat built in this time makes a window slow by itself. */
  building: 550,
  firstRise: 5000,
  latestRise: 60_000,
  /** A drop this soon after a rise makes the next rise wait longer. */
  failedRise: 10_000,
};

/** Moves the tier with the frame rate: down soon, up slowly. All moments are wall ms. */
export class Governor {
  tierTop: number;
  tier: number;
  /** Frames per second: two windows below `fpsLow` lower the tier, a long time above `fpsGood` raises it. */
  fpsLow: number;
  fpsGood: number;
  fps: number | null = null;
  upWait = PACE.firstRise;
  good = 0;
  badRun = 0;
  tierAt = 0;
  raisedAt = -1e9;
  warmUntil = 0;
  readonly win = { sum: 0, n: 0 };
  prevNow = 0;

  constructor(isPhone: boolean) {
    this.tierTop = isPhone ? TOP_PHONE : TOP_DESKTOP;
    this.tier = this.tierTop;
    this.fpsLow = isPhone ? 28 : 45;
    this.fpsGood = 1.2 * this.fpsLow;
  }

  /** Takes in the frame that begins now; `isIdle` when the page draws fewer frames than it could. */
  measure(now: number, isIdle: boolean): void {
    const interval = now - this.prevNow;
    this.prevNow = now;
    if (!this.warmUntil) this.warmUntil = now + PACE.warmUp;
    if (isIdle || !(interval > 0) || interval > PACE.hitch || now < this.warmUntil) return;
    this.win.sum += interval;
    this.win.n++;
  }

  /** Judges the window; `builtAt` is when a fine boat was last built. */
  govern(now: number, builtAt: number): void {
    const { sum, n } = this.win;
    if (sum <= PACE.leastWindow) return;
    this.fps = (n * 1000) / sum;
    const isSlow = this.fps < this.fpsLow && now - builtAt >= PACE.building;
    if (isSlow) this.slowWindow(now);
    else this.fastWindow(now, sum);
  }

  emptyWindow(): void {
    this.win.sum = 0;
    this.win.n = 0;
  }

  private slowWindow(now: number): void {
    this.good = 0;
    this.badRun++;
    if (this.badRun < 2 || this.tier <= 0 || now - this.tierAt <= PACE.betweenDrops) return;
    if (now - this.raisedAt < PACE.failedRise) this.upWait = Math.min(PACE.latestRise, 2 * this.upWait);
    this.tier--;
    this.tierAt = now;
    this.badRun = 0;
  }

  private fastWindow(now: number, sum: number): void {
    this.badRun = 0;
    this.good = this.fps! > this.fpsGood ? this.good + sum : 0;
    if (this.good < this.upWait || this.tier >= this.tierTop) return;
    this.tier++;
    this.tierAt = now;
    this.raisedAt = now;
    this.good = 0;
  }
}
