import { byId } from '#base/elements';
import type { Span } from '#base/span';
import type { FollowMode } from '#session/live/rules';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import type { ZoomChoice, ZoomId } from './zoom';

const SECOND = 1000;
const MINUTE = 60_000;
/** A window no longer than this has seconds at its ends. */
const SECONDS_UP_TO = 5 * MINUTE;
const SLIDER_STEPS = 1000;
const DAY: Intl.DateTimeFormatOptions = { weekday: 'short', day: 'numeric', month: 'short' };

/** The zoom's elements; a page may do without them. */
interface ZoomRow {
  readonly group: HTMLElement;
  readonly from: HTMLElement;
  readonly to: HTMLElement;
}

/** The timeline's elements. Each `show` is called every frame and writes only what it has not written yet. */
export class TimelineBar {
  readonly play = byId<HTMLButtonElement>('play');
  readonly track = byId('track');
  readonly slider = byId<HTMLInputElement>('scrub');
  readonly speed = byId<HTMLButtonElement>('speed');
  readonly live = byId<HTMLButtonElement>('live');
  readonly zoomRow: ZoomRow | null;
  private readonly time = byId('c-time');
  private readonly date = byId('c-date');
  private shown = nothingShown();

  constructor() {
    byId('timeline').hidden = false;
    const group = document.getElementById('tlzoom');
    this.zoomRow = group && { group, from: byId('tl-a'), to: byId('tl-b') };
    if (group) byId('tlrow').hidden = false;
  }

  /** Has every text written again: the language or the time display changed. */
  forget(): void {
    this.shown = nothingShown();
  }

  showPlaying(playing: boolean): void {
    if (playing === this.shown.playing) return;
    this.shown.playing = playing;
    this.play.textContent = playing ? '❚❚' : '▶';
    this.play.classList.toggle('playing', playing);
    this.play.setAttribute('aria-label', playing ? t('Pause') : t('Play'));
  }

  showSpeed(speed: number): void {
    if (speed === this.shown.speed) return;
    this.shown.speed = speed;
    this.speed.textContent = `${speed}×`;
  }

  showLive(state: FollowMode): void {
    if (state === this.shown.live) return;
    this.shown.live = state;
    const following = state === 'follow';
    const title = following ? t('Live: following the boats in real time') : t('Back to live');
    this.live.hidden = state === 'off';
    this.live.classList.toggle('on', following);
    this.live.setAttribute('aria-pressed', String(following));
    this.live.setAttribute('aria-label', title);
    this.live.title = title;
    this.live.lastChild!.textContent = t('Live');

    this.speed.classList.toggle('locked', following);
    this.speed.setAttribute('aria-disabled', String(following));
    this.speed.title = following ? t('Live: real time') : '';
  }

  /** The playhead in the top bar's clock and on the slider, which is left alone while the viewer holds it. */
  showPlayhead(ms: number, [from, to]: Span, held: boolean): void {
    const share = Math.min(1, Math.max(0, (ms - from) / Math.max(1, to - from)));
    const step = Math.round(share * SLIDER_STEPS);
    if (!held && this.slider.valueAsNumber !== step) this.slider.value = String(step);
    if (step !== this.shown.step) {
      this.shown.step = step;
      this.track.style.setProperty('--played', String(step / SLIDER_STEPS));
    }
    const second = Math.floor(ms / SECOND);
    if (second !== this.shown.second) {
      this.shown.second = second;
      this.time.textContent = timeText(ms, { sec: true });
      this.showDate(ms);
    }
  }

  /** One button for each choice; the next `showWindow` marks the one in use. */
  buildZooms(choices: readonly ZoomChoice[]): void {
    this.shown.zoom = null;
    this.zoomRow?.group.replaceChildren(
      ...choices.map(({ id, label }) => {
        const button = document.createElement('button');
        button.type = 'button';
        button.dataset['z'] = id;
        button.textContent = label();
        button.setAttribute('aria-pressed', 'false');
        return button;
      }),
    );
  }

  showWindow(window: Span, zoom: ZoomId): void {
    if (!this.zoomRow || (window === this.shown.window && zoom === this.shown.zoom)) return;
    this.shown.window = window;
    this.shown.zoom = zoom;
    const { group, from, to } = this.zoomRow;
    for (const button of group.querySelectorAll<HTMLElement>('[data-z]')) {
      const isOn = button.dataset['z'] === zoom;
      button.classList.toggle('on', isOn);
      button.setAttribute('aria-pressed', String(isOn));
    }
    const sec = zoom !== 'all' && window[1] - window[0] <= SECONDS_UP_TO;
    from.textContent = timeText(window[0], { sec });
    to.textContent = timeText(window[1], { sec });
  }

  /** Where the clock is not the venue's own, its zone matters more than the day. */
  private showDate(ms: number): void {
    const minute = Math.floor(ms / MINUTE);
    if (minute === this.shown.minute) return;
    this.shown.minute = minute;
    const display = globalThis.TF;
    this.date.textContent = display ? display.label(ms).trim() || display.date(ms, DAY) : '';
  }
}

function nothingShown() {
  return {
    playing: null as boolean | null,
    speed: Number.NaN,
    live: null as FollowMode | null,
    step: Number.NaN,
    second: Number.NaN,
    minute: Number.NaN,
    window: null as Span | null,
    zoom: null as ZoomId | null,
  };
}
