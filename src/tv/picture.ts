import { make } from '#base/elements';
import type { TvPage } from '#broadcast/tvs';
import type { CastController } from '#broadcast/types';

/** After each failure the picture is tried again so much later, ms. */
const RETRY_MS: Readonly<Record<Failure, readonly number[]>> = {
  // A browser that can't draw it learns nothing by waiting.
  webgl: [],
  load: [5000, 20_000, 60_000],
  lost: [3000, 30_000, 120_000, 600_000],
  slow: [120_000, 600_000],
};
/** Failures that pass are tried again for ever, at the last pause's length; after the others the map stays. */
const PASSING: readonly Failure[] = ['load', 'lost'];
/** A picture that has lasted so long starts with a clean record: a TV runs for days. */
const SOUND_MS = 600_000;
/** The cast reports slowness about once a second. After so many reports in a row, each soon after the last, the map takes
 *  over; a hiccup ends sooner. */
const SLOW_SECONDS = 4;
const SLOW_APART_MS = 10_000;

type Failure = 'webgl' | 'load' | 'lost' | 'slow';

interface PictureOptions {
  /** The picture's canvas goes in here; a new one each time, as a lost one never draws again. */
  place: HTMLElement;
  fade: HTMLElement;
  tvs: TvPage;
  /** The viewer would rather have a slow picture than the map. */
  takesSlow: boolean;
  /** There is a 3D picture, or there is none and the map has to do. */
  onChange: (cast: CastController | null) => void;
}

/** The 3D picture as long as it can be had. */
export class Picture {
  cast: CastController | null = null;
  private takesSlow: boolean;
  private isLoading = false;
  private shownSince: number | null = null;
  /** The viewer prefers the map. */
  private isPutAway = false;
  private readonly failures = new Map<Failure, number>();
  private slow = { times: 0, at: 0 };
  /** Which mounting is the present one: an old one may still call. */
  private mounting = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  /** The picture could not be read: it is tried again as soon as the network returns. */
  private awaitsLine = false;

  constructor(private readonly options: PictureOptions) {
    this.takesSlow = options.takesSlow;
    window.addEventListener('online', () => {
      if (this.awaitsLine) void this.mount();
    });
  }

  get isShown(): boolean {
    return this.cast !== null && !this.isPutAway;
  }

  /** Between the 3D picture and the map. Who asks for a picture that failed has it tried again, and keeps it. */
  toggle(): void {
    const { cast } = this;
    this.isPutAway = this.isShown;
    cast?.setActive(!this.isPutAway);
    if (!cast && !this.isPutAway && !this.isLoading) {
      this.takesSlow = true;
      void this.mount();
    }
    this.tell();
  }

  async mount(): Promise<void> {
    clearTimeout(this.retry);
    this.awaitsLine = false;
    const { place, fade, tvs } = this.options;
    const mounting = ++this.mounting;
    this.isLoading = true;
    const canvas = make('canvas');
    place.replaceChildren(canvas);
    const onFail = (kind: Failure, error?: unknown) => {
      if (mounting === this.mounting) this.fail(kind, error);
    };
    try {
      const { mountCast } = await import('#broadcast/cast');
      const cast = await mountCast({ canvas, tvs, onFail, fadeEl: fade });
      if (!cast) return;
      if (mounting !== this.mounting) return cast.stop();
      this.cast = cast;
      this.isLoading = false;
      this.shownSince = performance.now();
      cast.setActive(!this.isPutAway);
      this.tell();
    } catch (error) {
      onFail('load', error);
    }
  }

  private tell(): void {
    const { place, fade, onChange } = this.options;
    // Hidden altogether, its canvas would have no size to draw in.
    place.style.visibility = this.isShown ? '' : 'hidden';
    // It may have been left in the middle of a cut.
    fade.hidden = !this.isShown;
    onChange(this.isShown ? this.cast : null);
  }

  private fail(told: Failure, error: unknown): void {
    if (told === 'slow' && (this.takesSlow || !this.isSlowForLong())) return;
    console.warn('The map stands in for the 3D picture:', told, error ?? '');
    // After a crash of the graphics card a browser refuses to draw for a while.
    const kind = told === 'webgl' && this.shownSince !== null ? 'lost' : told;
    if (this.cast && performance.now() - this.shownSince! > SOUND_MS) this.failures.clear();
    const times = this.failures.get(kind) ?? 0;
    this.failures.set(kind, times + 1);
    // What it says from now on is about a picture that is gone.
    this.mounting++;
    this.isLoading = false;
    this.cast?.stop();
    this.cast = null;
    this.options.place.replaceChildren();
    this.tell();
    this.awaitsLine = kind === 'load';
    const waits = RETRY_MS[kind];
    const wait = waits[PASSING.includes(kind) ? Math.min(times, waits.length - 1) : times];
    if (wait !== undefined) this.retry = setTimeout(() => void this.mount(), wait);
  }

  private isSlowForLong(): boolean {
    const now = performance.now();
    this.slow.times = now - this.slow.at < SLOW_APART_MS ? this.slow.times + 1 : 1;
    this.slow.at = now;
    return this.slow.times >= SLOW_SECONDS;
  }
}
