import { clamp } from '#base/numbers';

const SPEEDS = [1, 2, 4, 8, 16] as const;
/** The newest seconds of a live session are still on their way, ms. */
const LIVE_LAG_MS = 2500;

interface ClockOptions {
  /** The session's first and newest moment. */
  from: () => number;
  to: () => number;
  /** The service's clock; null for a replay. */
  serverNow: (() => number) | null;
}

/** The session's clock: with the service's while it is on the water, else the viewer's to move. Epoch ms. */
export class TvClock {
  playing = true;
  speed = 1;
  private t = 0;
  /** The wall's moment to which `t` belongs. */
  private since = performance.now();
  private live: boolean;

  constructor(private readonly options: ClockOptions) {
    this.live = options.serverNow !== null;
  }

  get isLive(): boolean {
    return this.live;
  }

  now(): number {
    return this.live ? this.options.serverNow!() : this.replayed();
  }

  /** The moment that is drawn. */
  shown(): number {
    const { from, to } = this.options;
    return this.live ? Math.max(from(), Math.min(this.now() - LIVE_LAG_MS, to())) : this.replayed();
  }

  seek(t: number): void {
    if (this.live) return;
    this.t = clamp(t, this.options.from(), this.options.to());
    this.since = performance.now();
  }

  step(seconds: number): void {
    this.seek(this.replayed() + 1000 * seconds);
  }

  toggle(): void {
    this.seek(this.replayed());
    // From the end, playing on means playing again.
    if (!this.playing && this.t >= this.options.to()) this.seek(this.options.from());
    this.playing = !this.playing;
  }

  /** To the next speed, or the one before. */
  change(direction: 1 | -1): void {
    this.seek(this.replayed());
    const place = SPEEDS.indexOf(this.speed as (typeof SPEEDS)[number]);
    this.speed = SPEEDS[clamp(place + direction, 0, SPEEDS.length - 1)]!;
  }

  /** The session has ended: from now on it can be moved about in. */
  endLive(): void {
    const last = this.shown();
    this.live = false;
    this.seek(last);
  }

  private replayed(): number {
    const passed = this.playing ? (performance.now() - this.since) * this.speed : 0;
    return Math.min(this.t + passed, this.options.to());
  }
}
