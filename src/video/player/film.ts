import { make } from '#base/elements';
import { bufferedShare } from './instep/buffered';

interface FilmOptions {
  /** The viewer moved the video with its own controls, to a second of it. */
  sought(second: number): void;
  played(): void;
  paused(): void;
  /** Its frame's size is known now. */
  sized(): void;
  /** The file cannot be read, or not any more. */
  failed(): void;
}

/** How long a move that an element reports may still be the page's doing, ms. */
const OWN_SEEK_MS = 1500;
/** For this long after its start an element's time jitters, ms. Some never report that they started: for those the
 *  longest start counts. */
const SETTLE_MS = 300;
const LONGEST_START_MS = 3000;
const LEAST_RATE_CHANGE = 0.01;

/** The player's video element. It knows the viewer's hand on the element's controls from the page's own moves. */
export class Film {
  element = make('video', { controls: true, muted: true, playsInline: true, preload: 'auto' });
  /** When the page last moved it. Moments are of the page's monotonic clock, ms. */
  movedAt = 0;
  private settledAt = 0;
  private ownSeekUntil = 0;
  /** What it was last told to do, by the page or by the viewer. */
  private isToPlay = false;
  private readonly listeners: Readonly<Record<string, () => void>>;

  constructor(private readonly options: FilmOptions) {
    const { sought, sized, failed } = options;
    this.listeners = {
      seeked: () => {
        this.ownSeekUntil = 0;
      },
      seeking: () => {
        if (this.hasSource && performance.now() >= this.ownSeekUntil) sought(this.element.currentTime);
      },
      playing: () => {
        this.settledAt = performance.now() + SETTLE_MS;
      },
      play: () => {
        this.settledAt = Math.max(this.settledAt, performance.now() + LONGEST_START_MS);
        this.heedControls();
      },
      pause: () => this.heedControls(),
      loadedmetadata: sized,
      error: () => {
        if (this.hasSource) failed();
      },
    };
    this.listen();
  }

  get hasSource(): boolean {
    return this.element.hasAttribute('src');
  }

  /** Its length in seconds, or the one given as long as it isn't known. */
  lengthOr(seconds: number): number {
    const { duration } = this.element;
    return Number.isFinite(duration) ? duration : seconds;
  }

  /** How much of the file is there, 0 to 1. */
  bufferedShare(seconds: number): number {
    return bufferedShare(this.element.buffered, this.lengthOr(seconds));
  }

  /** Tells of what the viewer did with the element's own buttons. The element's events may come later than the next
   *  frame, which would undo that: so each frame calls this first. */
  heedControls(): void {
    const { paused, ended } = this.element;
    const { isToPlay } = this;
    if (!this.hasSource || paused !== isToPlay) return;
    this.isToPlay = !paused;
    if (!paused) this.options.played();
    else if (!ended) this.options.paused();
  }

  isSettling(now: number): boolean {
    return now < this.settledAt;
  }

  /** It fills the screen or floats over other windows: another element in its place would end that. */
  get isOutside(): boolean {
    const { fullscreenElement, pictureInPictureElement } = document;
    // iPhones have a full screen of their own.
    const { webkitDisplayingFullscreen } = this.element as { webkitDisplayingFullscreen?: boolean };
    return (
      [fullscreenElement, pictureInPictureElement].includes(this.element) || !!webkitDisplayingFullscreen
    );
  }

  /** Takes another file, or the same one from another address. */
  load(address: string): void {
    this.begin();
    this.element.src = address;
  }

  /** Goes on with an element that has its file already, in the place of the one before. */
  takeOver(element: HTMLVideoElement): void {
    this.begin();
    const before = this.element;
    const { controls, muted, volume, poster } = before;
    for (const [event, listener] of Object.entries(this.listeners)) {
      before.removeEventListener(event, listener);
    }
    before.replaceWith(element);
    empty(before);
    this.element = Object.assign(element, { controls, muted, volume, poster });
    this.listen();
  }

  unload(): void {
    this.rest();
    empty(this.element);
  }

  play(): void {
    this.settledAt = performance.now() + LONGEST_START_MS;
    // Some browsers refuse to start a video that the viewer has not touched. It then counts as paused, so that the
    // viewer's own tap on it is noticed as a change.
    const heedRefusal = () => {
      this.isToPlay = !this.element.paused;
    };
    this.element.play().catch(heedRefusal);
    heedRefusal();
  }

  rest(): void {
    this.isToPlay = false;
    if (!this.element.paused) this.element.pause();
  }

  moveTo(second: number, now: number): void {
    this.ownSeekUntil = now + OWN_SEEK_MS;
    this.movedAt = now;
    this.element.currentTime = second;
  }

  setRate(rate: number): void {
    if (Math.abs(this.element.playbackRate - rate) > LEAST_RATE_CHANGE) this.element.playbackRate = rate;
  }

  private begin(): void {
    this.movedAt = 0;
    this.settledAt = 0;
    this.ownSeekUntil = 0;
    this.rest();
  }

  private listen(): void {
    for (const [event, listener] of Object.entries(this.listeners)) {
      this.element.addEventListener(event, listener);
    }
  }
}

/** Without its source, an element stops loading. */
export function empty(video: HTMLVideoElement): void {
  video.removeAttribute('src');
  video.load();
}
