import type { FollowMode } from '#session/live/rules';
import type { PlaybackClock } from '#session/types';
import type { PlayableClip } from '../types';
import type { Film } from './film';
import { bufferedAhead } from './instep/buffered';
import { DRIFT_PLAYING, type SyncInput, type SyncVerdict, syncDecision } from './instep/decision';

/** The replay's own timeline, as the player needs it. */
export interface PlayerTimeline {
  readonly scrubbing: boolean;
  readonly live: FollowMode;
  seekTo(t: number): void;
  render(): void;
}

interface InStepOptions {
  film: Film;
  clock: PlaybackClock;
  timeline: PlayerTimeline;
}

/** More than this much buffered since the last frame is progress, seconds. */
const PROGRESS = 0.05;
const READY_TO_PLAY = 1;
const HAS_ENOUGH = 4;
/** As near to its end, an element may stop by itself, seconds. */
const END = 0.3;
const STUCK_MS = 1000;
/** No frame moves the clock by more than this times the speed, ms. */
const LONGEST_STEP_MS = 250;
/** A clock that moved this much more or less than it should have was moved by somebody, ms. */
const JUMP_MS = 700;
const JUMP_SHARE = 0.5;

/** Keeps a clip and the replay's clock together. The clock leads, waits for a video that loads, and goes by the video
 *  while that plays in step: where the video stutters a little, so does the replay. */
export class InStep {
  private readonly input = {} as SyncInput;
  private readonly verdict = {} as SyncVerdict;
  private holdSince = 0;
  private progressAt = 0;
  private ahead = 0;
  private ready = 0;
  private park: number | null = null;
  private parkedAt = 0;
  private isScrubPending = false;
  private clockBefore: number | null = null;
  private before = 0;
  private secondBefore = -1;
  private advancedAt = 0;

  constructor(private readonly options: InStepOptions) {}

  /** For another file, or none. It never leaves the clock waiting. */
  reset(): void {
    this.options.clock.wait = false;
    this.holdSince = this.progressAt = this.ahead = this.ready = 0;
    this.park = null;
    this.parkedAt = 0;
    this.isScrubPending = false;
    this.clockBefore = null;
    this.before = 0;
    this.secondBefore = -1;
    this.advancedAt = 0;
  }

  /** Once a frame, after the clock advanced. The answer is overwritten by the next one. */
  tick(clip: PlayableClip, now: number): SyncVerdict {
    this.options.film.heedControls();
    this.watchBuffer(now);
    this.watchClock(now);
    const { input, verdict } = this;
    this.look(clip, now);
    syncDecision(input, verdict);
    this.remember(now);
    this.act(clip, now);
    return verdict;
  }

  private watchBuffer(now: number): void {
    const { buffered, currentTime, readyState, paused } = this.options.film.element;
    const ahead = bufferedAhead(buffered, currentTime);
    if (ahead > this.ahead + PROGRESS || readyState > this.ready) this.progressAt = now;
    this.ahead = ahead;
    this.ready = readyState;
    if (paused || currentTime !== this.secondBefore) this.advancedAt = now;
    this.secondBefore = currentTime;
  }

  /** Finds out whether somebody moved the clock: by a drag, a jump or a loop. */
  private watchClock(now: number): void {
    const { clock, timeline } = this.options;
    if (this.clockBefore === null) return;
    const moved = clock.t - this.clockBefore;
    const runs = clock.playing && !clock.wait;
    const expected = runs ? Math.min(LONGEST_STEP_MS, now - this.before) * clock.speed : 0;
    const isJump = Math.abs(moved - expected) > JUMP_MS + expected * JUMP_SHARE;
    if (isJump || (timeline.scrubbing && moved !== 0)) this.isScrubPending = true;
  }

  private look({ t0_ms, dur_s }: PlayableClip, now: number): void {
    const { input, holdSince } = this;
    const { film, clock, timeline } = this.options;
    const { element } = film;
    const mayLead = !timeline.scrubbing && timeline.live !== 'follow';
    const isAtEnd = element.ended || (element.duration > 0 && element.currentTime >= element.duration - END);
    input.tClock = clock.t;
    input.playing = clock.playing;
    input.speed = clock.speed;
    input.t0 = t0_ms;
    input.durS = dur_s;
    input.vTime = element.currentTime;
    input.vSeeking = element.seeking || element.readyState === 0;
    input.sinceSeekMs = now - film.movedAt;
    input.vReady = isAtEnd ? HAS_ENOUGH : element.readyState;
    input.buffered = element.buffered;
    input.holdMs = holdSince ? now - holdSince : 0;
    input.stallMs = holdSince ? now - Math.max(holdSince, this.progressAt) : 0;
    input.scrub = this.isScrubPending;
    input.park = this.park;
    input.sinceParkMs = now - this.parkedAt;
    input.holding = clock.wait;
    input.aheadS = this.ahead;
    input.vPaused = element.paused || !mayLead;
    input.vEnd = isAtEnd;
    input.vStuck = now - this.advancedAt > STUCK_MS;
    input.settling = film.isSettling(now);
  }

  private remember(now: number): void {
    const { input, verdict } = this;
    const { clock } = this.options;
    const isThere = Math.abs(input.vTime - (input.tClock - input.t0) / 1000) <= DRIFT_PLAYING;
    if (verdict.seek !== null || verdict.mode !== 'sync' || isThere) this.isScrubPending = false;
    if (verdict.park !== this.park) {
      this.park = verdict.park;
      this.parkedAt = now;
    }
    if (!verdict.hold) this.holdSince = 0;
    else if (!this.holdSince) this.holdSince = this.progressAt = now;
    clock.wait = verdict.hold;
    this.before = now;
  }

  private act({ t0_ms }: PlayableClip, now: number): void {
    const { mode, rate, seek, playVideo } = this.verdict;
    const { film, clock } = this.options;
    const { element } = film;
    if (mode === 'follow') clock.t = t0_ms + element.currentTime * 1000;
    this.clockBefore = clock.t;
    if (mode !== 'outside' && mode !== 'slow') film.setRate(rate);
    if (seek !== null) film.moveTo(seek, now);
    if (!playVideo) film.rest();
    else if (element.paused && !element.ended && element.readyState >= READY_TO_PLAY) film.play();
  }
}
