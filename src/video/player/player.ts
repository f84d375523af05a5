import { fmtDuration } from '#base/units';
import type { Api } from '#session/api';
import type { PlaybackClock } from '#session/types';
import { t } from '#texts/lang';
import { LEAD_MS } from '../cameras/active';
import { type Clips, urlStale } from '../clips/clips';
import { boatsInView } from '../clips/inview';
import { clipPlaying, isDuring, neighbourClip } from '../clips/order';
import { timeOf } from '../clips/times';
import { nextWhistle, whistleMarks } from '../clips/whistles';
import type { Shown } from '../prefetch/coming';
import { Prefetch } from '../prefetch/prefetch';
import type { PlayableClip, VideoPage } from '../types';
import { Film } from './film';
import { InStep, type PlayerTimeline } from './instep';
import { MAX_RATE } from './instep/decision';
import type { StatsPlace } from './layout/splitter';
import { type PanelActions, PlayerPanel, type PlayerPlacing } from './panel';

interface PlayerOptions extends PlayerPlacing {
  api: Api;
  clips: Clips;
  page: Pick<VideoPage, 'nameOf' | 'toast'>;
  clock: PlaybackClock;
  timeline: PlayerTimeline;
  /** What it leaves room for beside the clip. */
  stats: StatsPlace;
  /** The replay plays or stops, as if the viewer had used its own button. */
  play(): void;
  pause(): void;
  /** Has the page draw at once, which it does seldom while nothing moves. */
  wake(): void;
  /** Whether it may open beside the map by itself now. */
  hasRoom(): boolean;
  opened(): void;
  closed(): void;
  /** The viewer chose a clip; one that the replay came into isn't told of. */
  picked(clip: PlayableClip): void;
  /** The window is divided anew between it and the map, or the map's alone again. */
  divided(): void;
  /** Whether a sheet stands on the window's lower half. */
  hasSheetBelow(): boolean;
  toggleList(): void;
  /** Asks an editor, and has the clip's sound taken out. */
  removeSound(clip: PlayableClip): void;
}

/** After a new address, a file that fails again this soon is broken, ms. */
const RENEW_GAP_MS = 20_000;
const NAMED_BOATS = 3;
/** An element's ranges seldom reach the very end. */
const COMPLETE = 0.98;

/** Shows one clip at a time, in step with the replay. */
export class Player {
  private shown: PlayableClip | null = null;
  /** It opened as the replay came into a clip, and closes when the replay leaves. */
  private isUnasked = false;
  /** The clips at the moment at which the viewer closed the player: none of them opens by itself before the replay has
   *  left it. */
  private readonly dismissed = new Set<string>();
  /** An editor has moved its start away from the replay's moment, and compares the two. */
  private isMoved = false;
  private isLoud = false;
  /** The file can't be read: its address may have run out, which a read of the list mends. */
  private hasFailed = false;
  /** No new address mended it. */
  private isBroken = false;
  private renewedAt = Number.NEGATIVE_INFINITY;
  private readonly film: Film;
  private readonly inStep: InStep;
  private readonly prefetch: Prefetch;
  private isLoading = false;
  private readonly panel: PlayerPanel;

  constructor(private readonly options: PlayerOptions) {
    const {
      api,
      clips,
      clock,
      timeline,
      stats,
      pause,
      removeSound,
      toggleList,
      divided,
      hasSheetBelow,
      room,
    } = options;
    const jump = (t: number) => this.seek(t);
    this.film = new Film({
      sought: (second) => this.shown && jump(this.shown.t0_ms + second * 1000),
      played: () => !clock.playing && this.played(),
      paused: () => clock.playing && pause(),
      sized: () => room.measure(),
      failed: () => void this.renew(),
    });
    this.inStep = new InStep({ film: this.film, clock, timeline });
    const actions: PanelActions = {
      close: () => this.close(),
      step: (direction) => this.step(direction),
      back: () => this.shown && jump(this.shown.t0_ms),
      jump,
      toggleSound: () => this.toggleSound(),
      removeSound: () => this.shown && removeSound(this.shown),
      toggleList,
      divided,
      hasSheetBelow,
    };
    this.panel = new PlayerPanel(this.film, actions, stats, options);
    this.prefetch = new Prefetch({ api, clips, clock, shown: () => this.loadingState() });
    clips.onRead(() => this.listRead());
  }

  get isOpen(): boolean {
    return this.shown !== null;
  }

  /** The clip in it. */
  get clip(): PlayableClip | null {
    return this.shown;
  }

  /** Shows a clip; the replay stays where it is. */
  open(clip: PlayableClip): void {
    const { picked, wake } = this.options;
    this.isUnasked = false;
    this.dismissed.clear();
    this.show(clip);
    picked(clip);
    wake();
  }

  /** Plays a clip from its start. To be called while a tap is dealt with: elsewhere browsers let nothing play that
   *  can be heard. */
  play(clip: PlayableClip): void {
    const { clock, timeline } = this.options;
    timeline.seekTo(clip.t0_ms);
    clock.playing = true;
    timeline.render();
    this.open(clip);
    this.film.play();
  }

  close(): void {
    if (!this.shown) return;
    const { closed, room, clips, clock } = this.options;
    for (const clip of clips.playable) if (isDuring(clip, clock.t)) this.dismissed.add(clip.id);
    this.isUnasked = this.isMoved = false;
    this.shown = null;
    this.film.unload();
    this.inStep.reset();
    this.panel.hide();
    this.panel.cover.showLoading(false, 0, 0);
    closed();
    room.measure();
  }

  /** Once a frame, after the clock advanced. */
  tick(now: number): void {
    this.followClock();
    this.prefetch.tick(now);
    const { shown, panel, film } = this;
    if (!shown) return;
    if (this.isBroken) {
      panel.showTrouble('broken');
      panel.cover.showLoading(false, 0, now);
      return;
    }
    const { mode, loading } = this.inStep.tick(shown, now);
    this.isLoading = loading;
    panel.showTrouble(mode === 'sync' || mode === 'follow' ? '' : mode);
    panel.cover.showLoading(loading, loading ? film.bufferedShare(shown.dur_s) : 0, now);
    panel.strip.showHead(film.element.currentTime, film.lengthOr(shown.dur_s));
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
    if (this.shown?.id !== mark.clip.id) this.open(mark.clip);
  }

  /** Shows the boat's numbers beside the clip, or folds them away; answers false without room for them. */
  toggleStats(): boolean {
    return this.panel.layout.toggleStats();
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

  /** Opens with a clip that the replay comes into, and goes on with it to the next. */
  private followClock(): void {
    const { clock, clips, timeline, hasRoom } = this.options;
    const { dismissed } = this;
    for (const id of dismissed) {
      const clip = clips.get(id);
      if (!clip || !isDuring(clip, clock.t)) dismissed.delete(id);
    }
    // A camera can be tapped before its clip begins, while another one still plays.
    const lead = this.isUnasked ? 0 : LEAD_MS;
    if (this.shown && isDuring(this.shown, clock.t, lead)) {
      this.isMoved = false;
      return;
    }
    if (this.isMoved) return;
    const current = clipPlaying(clips.playable, clock.t, dismissed);
    // Dividing the window anew would move a held slider away under the finger.
    if (timeline.scrubbing && !(this.shown && current)) return;
    if (!current) {
      if (this.isUnasked) this.close();
    } else if (this.shown || (clock.speed <= MAX_RATE && (this.panel.layout.floats || hasRoom()))) {
      this.isUnasked ||= !this.shown;
      this.show(current);
    }
  }

  private show(clip: PlayableClip): void {
    const wasOpen = this.isOpen;
    if (this.shown?.id !== clip.id) this.load(clip);
    if (!wasOpen) this.options.opened();
    this.panel.open(clip);
    this.write();
    this.options.room.measure();
  }

  private load(clip: PlayableClip): void {
    const { api } = this.options;
    const poster = clip.poster ? api.abs(clip.poster) : '';
    if (clip.id !== this.shown?.id) this.isMoved = false;
    this.shown = clip;
    this.hasFailed = this.isBroken = false;
    this.inStep.reset();
    this.film.element.muted = !this.isLoud;
    this.film.element.poster = poster;
    this.panel.cover.setPoster(poster);
    const fetched = this.film.isOutside ? null : this.prefetch.take(clip);
    if (fetched) this.film.takeOver(fetched);
    else this.film.load(api.abs(clip.url));
  }

  /** What is still to come of the clip on show, before others may load. */
  private loadingState(): Shown | null {
    const { shown, film, isBroken, isLoading } = this;
    if (!shown) return null;
    const isComplete = isBroken || film.bufferedShare(shown.dur_s) > COMPLETE;
    return { id: shown.id, isLoading: isLoading && !isBroken, isComplete };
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
    if (clip.t0_ms !== before.t0_ms) this.isMoved = true;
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
      info: joined(fmtDuration(shown.dur_s), boats),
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
