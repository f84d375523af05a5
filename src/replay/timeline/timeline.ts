import { clamp } from '#base/numbers';
import type { Span } from '#base/span';
import type { FollowMode } from '#session/live/rules';
import type { PlaybackClock } from '#session/types';
import { sliderTime } from '#views/bars/slidermap';
import { TimelineBar } from './bar';
import { bindKeys } from './keys';
import { advance, type PlayEvent, playRule } from './playrule';
import './timeline.css';
import { clampJump, followWindow, offeredZooms, stepZoom, type ZoomId, zoomById } from './zoom';
import { bindZoomGestures } from './zoomgestures';

const SPEEDS: readonly number[] = [1, 2, 4, 8, 16];

const BUTTON_JUMP_MS = 10_000;

/** The chart behind the slider, as far as the timeline drives it. */
export interface TimelineBars {
  /** The zoom window, or null for the whole session. */
  setView(window: Span | null): void;
  /** The stretch that is played over and over. */
  setSpan(span: Span | null): void;
  /** Called every frame. */
  draw(): void;
}

/** The bar at the page's foot: it moves the page's clock and shows where it stands. */
export class Timeline {
  start: number;
  /** Grows while the session is live. */
  end: number;
  zoom: ZoomId = 'all';
  /** The viewer holds the slider: the clock counts as playing but stands still. */
  scrubbing = false;
  /** The stretch that is played over and over, until a seek leaves it. */
  span: Span | null = null;
  live: FollowMode = 'off';
  onSeek: () => void;
  onZoom?: (zoom: ZoomId) => void;
  /** The window moved under the bars. */
  onWindow?: () => void;
  /** The live button was pressed. */
  onLive?: () => void;

  private readonly clock: PlaybackClock;
  private readonly bar = new TimelineBar();
  /** Null: to be worked out anew at the next render. */
  private shownWindow: Span | null;
  private bars?: TimelineBars;
  private onSpanEnd: (() => void) | null = null;
  private offered = 0;
  private isPinched = false;
  /** Where the playhead was when the slider was touched. */
  private touchedAt = 0;

  constructor(clock: PlaybackClock, start: number, end: number, onSeek: () => void) {
    this.clock = clock;
    this.start = start;
    this.end = end;
    this.onSeek = onSeek;
    this.shownWindow = [start, end];
    this.buildZoom();
    this.bindButtons();
    this.bindSlider();
    bindKeys(this, this.bar.slider);
  }

  /** The stretch of time that the slider shows. */
  get win(): Span {
    return this.shownWindow ?? followWindow(null, this.clock.t, zoomById(this.zoom).ms, this.start, this.end);
  }

  /** The moment at an x of the slider, `width` px wide. */
  tOf(x: number, width: number): number {
    return sliderTime(x, width, this.win);
  }

  /** The chart behind the slider; it shows at once what the slider shows. */
  get histo(): TimelineBars | undefined {
    return this.bars;
  }

  set histo(bars: TimelineBars | undefined) {
    this.bars = bars;
    bars?.setView(this.zoomWindow);
    bars?.setSpan(this.span);
  }

  /** Advances the clock by `dt` wall seconds. */
  tick(dt: number): void {
    if (!this.scrubbing) advance(this.clock, dt, this.end, this.span, this.live);
  }

  /** Writes what changed; made to be called every frame. */
  render(): void {
    const { bar, clock } = this;
    bar.showPlaying(clock.playing);
    bar.showSpeed(clock.speed);
    bar.showLive(this.live);
    const moved = this.moveWindow();
    this.bars?.draw();
    // When the zoomed window moves, the slider is placed anew even while held: else letting go would move the
    // playhead.
    bar.showPlayhead(clock.t, this.win, this.scrubbing && !moved);
  }

  apply(event: PlayEvent): void {
    const { clock } = this;
    const next = playRule(
      { playing: clock.playing, userPaused: clock.userPaused, held: this.scrubbing },
      event,
    );
    clock.playing = next.playing;
    clock.userPaused = next.userPaused;
    this.scrubbing = next.held;
    if (event === 'load') this.render();
  }

  userPlay(): void {
    this.apply('user-play');
    if (this.clock.t >= this.end) this.clock.t = this.start;
    this.render();
  }

  userPause(): void {
    this.apply('user-pause');
    this.render();
  }

  toggle(): void {
    if (this.clock.playing) this.userPause();
    else this.userPlay();
  }

  /** Moves the playhead to a moment of the session. Every part of the page seeks through this. */
  seekTo(t: number): void {
    this.clock.t = clamp(t, this.start, this.end);
    this.leaveSpan();
    this.apply('seek');
    this.onSeek();
  }

  jump(ms: number): void {
    this.seekTo(clampJump(this.clock.t, ms, this.start, this.end));
  }

  /** Locked to real time while following. */
  cycleSpeed(direction: 1 | -1): void {
    if (this.live === 'follow') return;
    const next = SPEEDS.indexOf(this.clock.speed) + direction;
    this.clock.speed = SPEEDS.at(next % SPEEDS.length)!;
    this.render();
  }

  setLive(state: FollowMode): void {
    if (state === this.live) return;
    this.live = state;
    if (state === 'follow') this.clock.speed = 1;
    this.render();
  }

  /** Plays a stretch over and over, or ends that; `onEnd` runs when a seek leaves it. */
  setSpan(span: Span | null, onEnd: (() => void) | null = null): void {
    this.span = span;
    this.onSpanEnd = onEnd;
    this.bars?.setSpan(span);
  }

  leaveSpan(): void {
    const { span, onSpanEnd } = this;
    if (!span || (this.clock.t >= span[0] && this.clock.t <= span[1])) return;
    this.setSpan(null);
    onSpanEnd?.();
  }

  setZoom(id: string): void {
    this.zoom = zoomById(id).id;
    this.shownWindow = null;
    this.onZoom?.(this.zoom);
    this.render();
  }

  /** The session grew. */
  setEnd(end: number): void {
    if (!(end > this.end)) return;
    this.end = end;
    if (offeredZooms(this.start, end).length !== this.offered) this.buildZoom();
  }

  /** The session's ends moved, either way. */
  setBounds(end: number, start = this.start): void {
    if (!(end > start)) return;
    this.start = start;
    this.end = end;
    this.shownWindow = null;
    this.clock.t = clamp(this.clock.t, start, end);
    this.buildZoom();
    this.render();
  }

  buildZoom(): void {
    const offered = offeredZooms(this.start, this.end);
    this.offered = offered.length;
    this.bar.buildZooms(offered);
  }

  /** Writes every text again. */
  relang(): void {
    this.bar.forget();
    this.buildZoom();
    this.render();
  }

  bindZoomGestures(element: HTMLElement): void {
    bindZoomGestures(
      element,
      (direction) => this.setZoom(stepZoom(this.zoom, direction, this.start, this.end)),
      (isOn) => this.pinch(isOn),
    );
  }

  /** The first finger of a pinch has dragged the slider along: that was not meant. */
  private pinch(isOn: boolean): void {
    this.isPinched = isOn;
    if (!isOn || !this.scrubbing) return;
    this.apply('release');
    this.seekTo(this.touchedAt);
  }

  /** Whether the window is a new one. A held slider keeps its own, which would slide away under the finger. */
  private moveWindow(): boolean {
    const before = this.shownWindow;
    if (!before || !this.scrubbing) {
      this.shownWindow = followWindow(before, this.clock.t, zoomById(this.zoom).ms, this.start, this.end);
    }
    const moved = this.shownWindow !== before;
    if (moved && this.bars) {
      this.bars.setView(this.zoomWindow);
      this.onWindow?.();
    }
    this.bar.showWindow(this.win, this.zoom);
    return moved;
  }

  private get zoomWindow(): Span | null {
    return this.zoom === 'all' ? null : this.win;
  }

  private bindButtons(): void {
    const { play, speed, live, track, zoomRow } = this.bar;
    play.addEventListener('click', () => this.toggle());
    speed.addEventListener('click', () => this.cycleSpeed(1));
    live.addEventListener('click', () => this.onLive?.());
    if (!zoomRow) return;
    document.getElementById('back10')?.addEventListener('click', () => this.jump(-BUTTON_JUMP_MS));
    document.getElementById('fwd10')?.addEventListener('click', () => this.jump(BUTTON_JUMP_MS));
    zoomRow.group.addEventListener('click', ({ target }) => {
      const button = (target as Element).closest<HTMLElement>('[data-z]');
      if (button) this.setZoom(button.dataset['z']!);
    });
    this.bindZoomGestures(track);
  }

  private bindSlider(): void {
    const { slider } = this.bar;
    const letGo = () => {
      if (!this.scrubbing) return;
      this.apply('release');
      this.seekToSlider();
    };
    slider.addEventListener('pointerdown', () => {
      if (!this.scrubbing) this.touchedAt = this.clock.t;
    });
    slider.addEventListener('input', () => {
      if (this.isPinched) return;
      this.apply('hold');
      this.seekToSlider();
    });
    slider.addEventListener('change', letGo);
    // A slider dragged back to where it began reports no change in some browsers.
    window.addEventListener('pointerup', letGo);
    window.addEventListener('pointercancel', letGo);
  }

  private seekToSlider(): void {
    const { slider } = this.bar;
    const [from, to] = this.win;
    this.clock.t = from + ((to - from) * slider.valueAsNumber) / Number(slider.max);
    this.leaveSpan();
    this.onSeek();
  }
}
