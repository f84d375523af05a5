import { make } from '#base/elements';

export interface FilmOptions {
  /** The viewer moved the video with its own controls, to a second of it. */
  sought(second: number): void;
  played(): void;
  paused(): void;
  /** Its frame's size is known now. */
  sized(): void;
  /** The file cannot be read, or not any more. */
  failed(): void;
}

/** How long what an element reports may still be the page's doing, ms. */
const OWN_SEEK_MS = 1500;
const OWN_PLAY_MS = 600;
/** An element's time jitters for as long after its start; some never report that they started. */
const SETTLE_MS = 300;
const LONGEST_START_MS = 3000;
const LEAST_RATE_CHANGE = 0.01;

/** The player's video element. It knows the viewer's hand on the element's controls from the page's own moves. */
export class Film {
  readonly element = make('video', { controls: true, muted: true, playsInline: true, preload: 'auto' });
  /** When the page last moved it. Moments are of the page's monotonic clock, ms. */
  movedAt = 0;
  private settledAt = 0;
  private ownSeekUntil = 0;
  private ownPlayUntil = 0;

  constructor({ sought, played, paused, sized, failed }: FilmOptions) {
    const { element } = this;
    const on = (event: string, listener: () => void) => element.addEventListener(event, listener);
    on('seeked', () => {
      this.ownSeekUntil = 0;
    });
    on('seeking', () => {
      if (this.hasSource && performance.now() >= this.ownSeekUntil) sought(element.currentTime);
    });
    on('playing', () => {
      this.settledAt = performance.now() + SETTLE_MS;
    });
    on('play', () => {
      this.settledAt = Math.max(this.settledAt, performance.now() + LONGEST_START_MS);
      if (this.hasSource && !this.isOwnPlay) played();
    });
    on('pause', () => {
      if (this.hasSource && !element.ended && !this.isOwnPlay) paused();
    });
    on('loadedmetadata', sized);
    on('error', () => {
      if (this.hasSource) failed();
    });
  }

  get hasSource(): boolean {
    return this.element.hasAttribute('src');
  }

  /** It was started or paused by the page a moment ago. */
  get isOwnPlay(): boolean {
    return performance.now() < this.ownPlayUntil;
  }

  isSettling(now: number): boolean {
    return now < this.settledAt;
  }

  /** Takes another file, or the same one from another address. */
  load(address: string): void {
    this.movedAt = 0;
    this.settledAt = 0;
    this.ownSeekUntil = 0;
    // A new source stops the old one.
    this.expectPlay();
    this.element.src = address;
  }

  unload(): void {
    this.rest();
    this.element.removeAttribute('src');
    this.element.load();
  }

  play(): void {
    this.expectPlay();
    this.settledAt = performance.now() + LONGEST_START_MS;
    // Some browsers start nothing before the viewer has touched it; that tap plays it then.
    this.element.play().catch(() => null);
  }

  rest(): void {
    if (this.element.paused) return;
    this.expectPlay();
    this.element.pause();
  }

  moveTo(second: number, now: number): void {
    this.ownSeekUntil = now + OWN_SEEK_MS;
    this.movedAt = now;
    this.element.currentTime = second;
  }

  setRate(rate: number): void {
    if (Math.abs(this.element.playbackRate - rate) > LEAST_RATE_CHANGE) this.element.playbackRate = rate;
  }

  private expectPlay(): void {
    this.ownPlayUntil = performance.now() + OWN_PLAY_MS;
  }
}
