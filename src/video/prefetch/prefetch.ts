import { make } from '#base/elements';
import type { Api } from '#session/api';
import type { PlaybackClock } from '#session/types';
import type { Clips } from '../clips/clips';
import { empty } from '../player/film';
import { MAX_RATE } from '../player/instep/decision';
import type { PlayableClip } from '../types';
import { clipsAhead, clipsBeside, comingClips, type Link, type Shown } from './coming';
import './prefetch.css';

interface PrefetchOptions {
  api: Pick<Api, 'abs'>;
  clips: Pick<Clips, 'playable'>;
  clock: Readonly<PlaybackClock>;
  shown(): Shown | null;
}

interface Fetched {
  file: string;
  video: HTMLVideoElement;
}

const EVERY_MS = 500;
/** A clip begins to load this long before it plays. */
const LEAD_MS = 20_000;
/** A clip that has begun to load is kept while its start is at most this many times as far off. */
const KEPT_LEADS = 2;

/** Loads the clips that the replay is coming to, each in a video element of its own, which the player then takes. */
export class Prefetch {
  private readonly fetched = new Map<string, Fetched>();
  /** Holds the videos in the page: outside it browsers may drop what one has loaded. */
  private readonly room = make('div', { id: 'vahead', ariaHidden: 'true' });
  private ranAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly options: PrefetchOptions) {
    document.body.append(this.room);
  }

  /** Once a frame. */
  tick(now: number): void {
    if (now - this.ranAt < EVERY_MS) return;
    this.ranAt = now;
    const { clips, clock } = this.options;
    const shown = this.options.shown();
    const others = clips.playable.filter(({ id }) => id !== shown?.id);
    const most = clipsAhead((navigator as { connection?: Link }).connection);
    // No video plays that fast.
    const isFast = clock.playing && clock.speed > MAX_RATE;
    this.keep(isFast ? [] : comingClips(others, clock, KEPT_LEADS * LEAD_MS, most + 1));
    if (isFast || document.hidden) return;
    for (const clip of comingClips(others, clock, LEAD_MS, clipsBeside(shown, most))) this.fetch(clip);
  }

  /** Hands over a clip's video with all that it has loaded; null if there is none, or if its address has run out. */
  take({ id, url }: PlayableClip): HTMLVideoElement | null {
    const entry = this.fetched.get(id);
    if (!entry) return null;
    this.fetched.delete(id);
    if (entry.file === fileOf(url) && !entry.video.error) return entry.video;
    discard(entry.video);
    return null;
  }

  private keep(clips: readonly PlayableClip[]): void {
    for (const [id, { file, video }] of this.fetched) {
      if (clips.some((clip) => clip.id === id && fileOf(clip.url) === file)) continue;
      this.fetched.delete(id);
      discard(video);
    }
  }

  private fetch({ id, url }: PlayableClip): void {
    if (this.fetched.has(id)) return;
    const video = make('video', { muted: true, playsInline: true, preload: 'auto' });
    video.src = this.options.api.abs(url);
    this.room.append(video);
    this.fetched.set(id, { file: fileOf(url), video });
  }
}

/** Each read of the list may sign a file's address anew. */
function fileOf(url: string): string {
  return url.split('?', 1)[0]!;
}

function discard(video: HTMLVideoElement): void {
  empty(video);
  video.remove();
}
