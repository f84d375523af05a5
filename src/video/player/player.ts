import type { Api } from '#session/api';
import type { PlaybackClock } from '#session/types';
import { t } from '#texts/lang';
import { type Clips, urlStale } from '../clips/clips';
import type { PlayableClip, VideoPage } from '../types';
import { boatsInView, clipPlaying, isDuring, neighbourClip } from './around';
import { Film } from './film';
import { InStep, type PlayerTimeline } from './instep';
import { bufferedShare } from './instep/buffered';
import { MAX_RATE } from './instep/decision';
import type { Covered } from './layout/split';
import { PlayerPanel } from './panel';
import { lengthText, timeOf } from './times';
import { nextWhistle, whistleMarks } from './whistles';

export interface PlayerOptions {
  api: Api;
  clips: Clips;
  page: Pick<VideoPage, 'nameOf' | 'toast'>;
  clock: PlaybackClock;
  timeline: PlayerTimeline;
  /** The replay plays or stops, as if the viewer had used its own button. */
  play(): void;
  pause(): void;
  /** Asks for prompt frames. */
  wake(): void;
  opened(): void;
  closed(): void;
  /** It stands elsewhere, or is gone. */
  moved(): void;
  /** The map has another place beside it, of which so much is covered; null: the whole window again. `refit`: its
   *  boats may stand outside now. */
  paned(covered: Covered | null, refit: boolean): void;
  toggleList(): void;
  /** Asks an editor, and has the clip's sound taken out. */
  removeSound(clip: PlayableClip): void;
}

/** After a new address, a file that fails again this soon is broken, ms. */
const RENEW_GAP_MS = 20_000;
const NAMED_BOATS = 3;

/** Shows one clip at a time, in step with the replay. */
export class Player {
  private shown: PlayableClip | null = null;
  private isLoud = false;
  /** The file can't be read: its address may have run out, which a read of the list mends. */
  private hasFailed = false;
  /** No new address mended it. */
  private isBroken = false;
  private renewedAt = Number.NEGATIVE_INFINITY;
  private readonly film: Film;
  private readonly inStep: InStep;
  private readonly panel: PlayerPanel;
  private readonly layOut = () => this.panel.layout.apply();

  constructor(private readonly options: PlayerOptions) {
    const { clips, clock, timeline, pause, removeSound, toggleList, moved, paned } = options;
    const played = () => this.played();
    const jump = (t: number) => this.seek(t);
    this.film = new Film({
      sought: (second) => this.shown && jump(this.shown.t0_ms + second * 1000),
      played: () => !clock.playing && played(),
      paused: () => clock.playing && pause(),
      sized: this.layOut,
      failed: () => void this.renew(),
    });
    this.inStep = new InStep({ film: this.film, clock, timeline, played, paused: pause });
    this.panel = new PlayerPanel(this.film.element, {
      close: () => this.close(),
      step: (direction) => this.step(direction),
      back: () => this.shown && jump(this.shown.t0_ms),
      jump,
      toggleSound: () => this.toggleSound(),
      removeSound: () => this.shown && removeSound(this.shown),
      toggleList,
      moved,
      paned,
    });
    clips.onRead(() => this.listRead());
    window.addEventListener('resize', this.layOut);
  }

  get isOpen(): boolean {
    return this.shown !== null;
  }

  /** Plays a clip from its start, or from where the replay is in it. To be called while a tap is dealt with:
   *  elsewhere browsers let nothing play. */
  play(clip: PlayableClip, fromStart = true): void {
    const { clock, timeline, wake } = this.options;
    if (fromStart) timeline.seekTo(clip.t0_ms);
    clock.playing = true;
    timeline.render();
    this.show(clip);
    this.film.play();
    wake();
  }

  close(): void {
    if (!this.shown) return;
    const { closed, moved } = this.options;
    this.shown = null;
    this.film.unload();
    this.inStep.reset();
    this.panel.hide();
    this.panel.cover.showLoading(false, 0, 0);
    closed();
    moved();
  }

  /** Once a frame, after the clock advanced. */
  tick(now: number): void {
    const { clock, clips } = this.options;
    if (!this.shown) return;
    if (!isDuring(this.shown, clock.t)) {
      const other = clipPlaying(clips.playable, clock.t);
      if (other) this.show(other);
    }
    const { shown, panel, film } = this;
    if (this.isBroken) {
      panel.showTrouble('broken');
      panel.cover.showLoading(false, 0, now);
      return;
    }
    const { mode, loading } = this.inStep.tick(shown, now);
    const { buffered, currentTime, duration } = film.element;
    const length = Number.isFinite(duration) ? duration : shown.dur_s;
    panel.showTrouble(mode === 'sync' || mode === 'follow' ? '' : mode);
    panel.cover.showLoading(loading, loading ? bufferedShare(buffered, length) : 0, now);
    panel.strip.showHead(currentTime, length);
  }

  /** To the next whistle that any clip heard, or back to the one before. */
  jumpWhistle(direction: 1 | -1): void {
    const { clips, clock, page } = this.options;
    const mark = nextWhistle(whistleMarks(clips.playable), clock.t, direction);
    if (!mark) {
      page.toast(t('No more whistles'));
      return;
    }
    this.seek(mark.t_ms);
    this.show(mark.clip);
  }

  /** As if nobody had placed it yet. */
  forgetLayout(): void {
    this.panel.layout.forget();
    this.panel.relang();
  }

  relang(): void {
    this.panel.relang();
    this.write();
  }

  dispose(): void {
    this.close();
    window.removeEventListener('resize', this.layOut);
    this.panel.dispose();
  }

  private show(clip: PlayableClip): void {
    const wasOpen = this.isOpen;
    if (this.shown?.id !== clip.id) this.load(clip);
    if (!wasOpen) this.options.opened();
    this.panel.open(clip);
    this.write();
  }

  private load(clip: PlayableClip): void {
    const { api } = this.options;
    const poster = clip.poster ? api.abs(clip.poster) : '';
    this.shown = clip;
    this.hasFailed = this.isBroken = false;
    this.inStep.reset();
    this.film.element.muted = !this.isLoud;
    this.film.element.poster = poster;
    this.panel.cover.setPoster(poster);
    this.film.load(api.abs(clip.url));
  }

  private step(direction: 1 | -1): void {
    const clip = this.shown && neighbourClip(this.options.clips.playable, this.shown, direction);
    if (clip) this.play(clip);
  }

  private seek(t: number): void {
    this.options.timeline.seekTo(t);
    this.options.wake();
  }

  /** The video's own button was pressed: the replay plays no faster than a video can. */
  private played(): void {
    const { clock, play, wake } = this.options;
    if (clock.speed > MAX_RATE) clock.speed = 1;
    play();
    wake();
  }

  private toggleSound(): void {
    this.isLoud = !this.isLoud;
    this.film.element.muted = !this.isLoud;
    this.write();
  }

  private get mayRenew(): boolean {
    return performance.now() - this.renewedAt >= RENEW_GAP_MS;
  }

  private async renew(): Promise<void> {
    const { clips } = this.options;
    const clip = this.shown;
    this.hasFailed = true;
    if (this.mayRenew) {
      this.renewedAt = performance.now();
      await clips.load();
    }
    // The read has handed the film a new address, unless it failed, too.
    if (!this.hasFailed || this.shown?.id !== clip?.id) return;
    this.isBroken = true;
    this.inStep.reset();
  }

  private listRead(): void {
    const before = this.shown;
    if (!before) return;
    const clip = this.options.clips.successor(before);
    if (!clip) {
      this.close();
      return;
    }
    const mayRetry = this.hasFailed && (!this.isBroken || clip.url !== before.url || this.mayRenew);
    const isRenewed = clip.url !== before.url && urlStale(before, Date.now());
    if (mayRetry || isRenewed) this.load(clip);
    // What plays goes on from the address that it has.
    else this.shown = { ...clip, url: before.url, url_exp_ms: before.url_exp_ms };
    this.show(this.shown!);
  }

  private write(): void {
    const { shown, panel } = this;
    const { clips, page } = this.options;
    if (!shown) return;
    const number = clips.numbers.get(shown.id);
    const names = boatsInView(shown).map(page.nameOf);
    const boats = names.slice(0, NAMED_BOATS).join(', ') + (names.length > NAMED_BOATS ? '…' : '');
    panel.write({
      number: number ? `${number} / ${clips.numbers.size}` : '',
      title: joined(`🎥 ${timeOf(shown.t0_ms)}`, shown.boat && page.nameOf(shown.boat)),
      info: joined(lengthText(shown.dur_s), boats),
    });
    panel.offer({
      hasPrevious: !!neighbourClip(clips.playable, shown, -1),
      hasNext: !!neighbourClip(clips.playable, shown, 1),
      hasSound: shown.has_audio,
      isLoud: this.isLoud,
      maySilence: shown.has_audio && clips.canAdd && !shown.audio_removing,
      hasList: clips.canAdd || clips.isAppEditor,
    });
  }
}

function joined(...texts: (string | null)[]): string {
  return texts.filter(Boolean).join(' · ');
}
