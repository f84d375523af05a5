import { LiveFeed, type LiveHooks } from '#session/live';
import {
  type FollowEvent,
  type FollowMode,
  followClock,
  followTarget,
  nextMode,
  SNAP_MS,
} from '#session/live/rules';
import { t } from '#texts/lang';
import { toast } from '../chrome/toast';
import type { ReplayPage } from '../page';
import { readManualWind } from '../wind/manualwind';
import { refreshRoster } from './roster';

declare module '../page' {
  interface ReplayPage {
    live: LiveFollow;
  }
}

const ENDED_SHOWN_MS = 4000;
const UNHEARD_SHOWN_MS = 10_000;
/** The wind is read again at every fifth of the feed's minutes. */
const WIND_EVERY = 5;

const scratchMove: Extract<FollowEvent, { t: number }> = { type: 'seek', t: 0, target: 0 };

/** Keeps the playhead just behind the newest data of a session that is on the water. */
class LiveFollow {
  /** Not live; riding the live edge; live, but watching an earlier moment. */
  mode: FollowMode = 'off';
  readonly feed: LiveFeed;
  /** The session is on the water now. */
  onWater: boolean;
  /** The end has been told, or needs no telling. */
  endSaid = false;
  /** Where this put the clock at the last frame; NaN right after a change of mode. */
  private followT = Number.NaN;
  private minutes = 0;
  private isStarting = false;
  /** The viewer followed when the line broke. */
  private wasFollowing = false;
  private takeBackUnheard = () => {};

  constructor(private readonly page: ReplayPage) {
    this.onWater = page.foundLive;
    const { api, tracks, meta, timeline } = page;
    this.feed = new LiveFeed({ api, tracks, st: meta, hooks: this.hooks() });
    timeline.onLive = () => this.apply({ type: 'tap' });
    timeline.onSeek = () => {
      timeline.render();
      if (this.mode === 'free' && !timeline.scrubbing) this.applyAt('seek');
    };
  }

  /** A session found on the water right now is followed from the start where the viewer asked for no other moment. */
  start(): void {
    this.isStarting = true;
    this.feed.start();
    this.isStarting = false;
  }

  /** The moment at which following aims. */
  get target(): number {
    return followTarget(this.feed.serverNow(), this.feed.lag, this.page.tracks.edge);
  }

  /** Drives the clock while following, and notices when somebody else moved it. */
  frame(dt: number): void {
    if (this.mode === 'off') return;
    const { clock, timeline, tracks } = this.page;
    const wasDriving = !Number.isNaN(this.followT);
    if (this.mode === 'follow') {
      if (timeline.scrubbing || (wasDriving && clock.t !== this.followT)) this.applyAt('seek');
      else if (!clock.playing && wasDriving) this.apply({ type: 'pause' });
    } else if (clock.playing && !timeline.scrubbing) {
      this.applyAt('reach');
    }
    if (this.mode !== 'follow' || timeline.scrubbing) return;
    clock.t = followClock(clock.t, dt * 1000, this.target, tracks.edge);
    clock.playing = true;
    clock.speed = 1;
    this.followT = clock.t;
  }

  private applyAt(type: 'seek' | 'reach'): void {
    scratchMove.type = type;
    scratchMove.t = this.page.clock.t;
    scratchMove.target = this.target;
    this.apply(scratchMove);
  }

  private apply(event: FollowEvent): void {
    const mode = nextMode(this.mode, event);
    if (mode === this.mode) return;
    const { clock, timeline } = this.page;
    this.mode = mode;
    this.followT = Number.NaN;
    if (mode === 'follow') {
      clock.speed = 1;
      clock.playing = true;
    }
    timeline.setLive(mode);
    this.page.addressAt = 0;
  }

  private hooks(): LiveHooks {
    const { page } = this;
    return {
      onLive: () => {
        this.onWater = true;
        this.takeBackUnheard();
        const follow = this.isStarting ? this.followsFromStart() : this.wasFollowing && this.isAtEdge();
        this.wasFollowing = false;
        this.apply({ type: 'live', follow });
        page.components.tell('liveChanged');
      },
      onTail: (answer, from) => {
        const { fleet, tracks, clock, timeline, tails } = page;
        const before = fleet.poses(clock.t);
        const result = tracks.applyTail(answer, from);
        fleet.revised(before, clock.t);
        timeline.setEnd(tracks.edge);
        tails.setEnd(tracks.edge);
        return result;
      },
      onRoster: () => refreshRoster(page),
      onJolts: () => page.jolts?.poll(),
      onBins: () => {
        page.components.tell('minutePassed');
        if (this.mode !== 'follow' || ++this.minutes % WIND_EVERY) return;
        page.weather.refresh(page.clock.t);
        void readManualWind(page);
      },
      onUnheard: () => {
        this.wasFollowing = this.mode === 'follow';
        this.apply({ type: 'ended' });
        page.components.tell('liveChanged');
        const words = t('No connection. The live picture goes on as soon as it is back.');
        this.takeBackUnheard = toast(words, UNHEARD_SHOWN_MS);
      },
      onEnd: () => {
        this.onWater = this.wasFollowing = false;
        this.apply({ type: 'ended' });
        page.components.tell('liveChanged');
        if (!this.endSaid) toast(t('The session has ended'), ENDED_SHOWN_MS);
        this.endSaid = true;
      },
    };
  }

  /** Whether the playhead is still at the newest data, so that the viewer has not moved it away. */
  private isAtEdge(): boolean {
    const { clock, tracks } = this.page;
    return clock.t >= tracks.edge - SNAP_MS;
  }

  private followsFromStart(): boolean {
    const { url, foundLive } = this.page;
    return foundLive || url.live || (url.t === 0 && !url.span);
  }
}

export function makeLive(page: ReplayPage): void {
  page.live = new LiveFollow(page);
}
