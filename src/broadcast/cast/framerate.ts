const WINDOW_MS = 1000;
/** At the coarsest detail, fewer frames a second than this for longer than that are too slow to be shown. */
export const SLOW_FPS = 20;
export const SLOW_MS = 5000;
/** With fewer, coarser boats can't save the picture; the fleet takes such frames for hitches and stays as it is. */
const HOPELESS_FPS = 5;

/** Counts frames by the second, and notices when they stay too few. Times are the page's clock, ms. */
export class FrameRate {
  /** The last second's. */
  fps = 60;
  private frames = 0;
  private since: number;
  private lowSince: number | null = null;

  constructor(now: number) {
    this.since = now;
  }

  /** The page comes back from a pause. */
  restart(now: number): void {
    this.frames = 0;
    this.since = now;
    this.lowSince = null;
  }

  /** Whether a second has just ended. */
  count(now: number): boolean {
    this.frames++;
    const elapsed = now - this.since;
    if (elapsed < WINDOW_MS) return false;
    this.fps = (this.frames * 1000) / elapsed;
    this.frames = 0;
    this.since = now;
    return true;
  }

  /** To be asked once a second: whether it has been too slow for too long. */
  isTooSlow(now: number, canDrawCoarser: boolean): boolean {
    if (this.fps >= (canDrawCoarser ? HOPELESS_FPS : SLOW_FPS)) {
      this.lowSince = null;
      return false;
    }
    this.lowSince ??= now;
    return now - this.lowSince > SLOW_MS;
  }
}
