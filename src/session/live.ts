import type { Api } from './api';
import {
  BINS_MS,
  type EndReason,
  endReason,
  isLiveNow,
  isRunning,
  LIVE_STALE_MS,
  type Liveness,
  lagUpdate,
  POLL_MS,
  QUIET_POLL_MS,
  ROSTER_MS,
  STATUS_MS,
  TAIL_REVISE_MS,
  tailQuery,
} from './live/rules';
import type { Tracks } from './tracks';
import { readWindow } from './tracks/window';
import type { SessionMeta, TrackWindow } from './types';

type TailResult = ReturnType<Tracks['applyTail']>;

export interface LiveHooks {
  onLive?(): void;
  /** Merges a tail answer that replaces everything from `from` on; without it the feed merges by itself. */
  onTail?(answer: TrackWindow, from: number): TailResult;
  onRoster?(): unknown;
  onBins?(): unknown;
  onJolts?(): unknown;
  onEnd?(reason: EndReason): void;
  /** No answer has come for so long that nobody knows whether the boats still sail: `onLive` or `onEnd` follows when one
   *  does. */
  onUnheard?(): void;
}

interface LiveFeedOptions {
  api: Pick<Api, 'json'>;
  tracks: Pick<Tracks, 'edge' | 'era' | 'applyTail'>;
  /** The session as it was at load. */
  st: Pick<SessionMeta, 'status' | 'idle' | 'lastFix' | 'skew'>;
  hooks?: LiveHooks;
  /** The device clock, epoch ms. */
  now?: () => number;
  hidden?: () => boolean;
}

interface StatusAnswer {
  status?: string;
  idle?: boolean;
}

interface BoundsAnswer {
  status?: string;
  server_time_ms?: number;
  last_fix_ms?: number | null;
}

const TAIL_TIMEOUT_MS = 20_000;

/** Notices that a session is on the water, reads its newest seconds over and over, and says when it ended. */
export class LiveFeed {
  status: string;
  idle: boolean;
  /** The newest fix heard of. */
  lastFix: number | null;
  /** Server clock minus device clock. */
  skew: number;
  live = false;
  /** How far the newest data is behind the server's clock just before an answer, smoothed. */
  lag: number | null = null;
  stopped = false;
  readonly due = { status: 0, roster: 0, bins: 0 };
  readonly count: { tail: number; status: number; bounds: number; jolts?: number } = {
    tail: 0,
    status: 0,
    bounds: 0,
  };

  private readonly api: LiveFeedOptions['api'];
  private readonly tracks: LiveFeedOptions['tracks'];
  private readonly hooks: LiveHooks;
  private readonly now: () => number;
  private readonly hidden: () => boolean;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private polling = false;
  private rosterRunning = false;
  private joltsRunning = false;
  private rosterSoon = false;
  /** Unknown boats for which the roster was read ahead of its time. One that it leaves out, such as a hidden boat, does
   *  not have it read early again. */
  private readonly lookedUp = new Set<string>();
  private hadTail = false;
  /** Server time since which no tail read has brought a good answer while the page was shown; null after an answer. */
  private unheardSince: number | null = null;
  /** Live mode ended because the service stopped answering, not because the session ended. */
  private isUnheard = false;

  constructor({ api, tracks, st, hooks = {}, now = Date.now, hidden = pageHidden }: LiveFeedOptions) {
    this.api = api;
    this.tracks = tracks;
    this.hooks = hooks;
    this.now = now;
    this.hidden = hidden;
    this.status = st.status;
    this.idle = st.idle;
    this.lastFix = st.lastFix;
    this.skew = st.skew;
  }

  serverNow(): number {
    return this.now() + this.skew;
  }

  start(): void {
    if (isLiveNow(this.state())) this.goLive();
    else if (isRunning(this.status)) this.schedule(QUIET_POLL_MS);
  }

  stop(): void {
    this.stopped = true;
    this.live = false;
    clearTimeout(this.timer);
  }

  goLive(): void {
    if (this.stopped) return;
    const now = this.now();
    this.live = true;
    this.unheardSince = null;
    this.isUnheard = false;
    this.due.status = now + STATUS_MS;
    this.due.roster = now + ROSTER_MS;
    this.due.bins = now + BINS_MS;
    void quietly(() => this.hooks.onLive?.());
    void this.step();
  }

  end(reason: EndReason): void {
    if (!this.live) return;
    this.live = false;
    void quietly(() => this.hooks.onEnd?.(reason));
    if (reason !== 'stopped') this.schedule(QUIET_POLL_MS);
  }

  private lose(): void {
    if (!this.live) return;
    this.live = false;
    this.isUnheard = true;
    void quietly(() => this.hooks.onUnheard?.());
    this.schedule(QUIET_POLL_MS);
  }

  schedule(ms: number): void {
    if (this.stopped) return;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.step(), ms);
  }

  async step(): Promise<void> {
    if (this.stopped || this.polling) return;
    if (this.hidden()) {
      this.unheardSince = null;
    } else {
      this.polling = true;
      await quietly(() => (this.live ? this.pollLive() : this.pollQuiet()));
      this.polling = false;
    }
    this.schedule(this.live ? POLL_MS : QUIET_POLL_MS);
  }

  async pollQuiet(): Promise<void> {
    this.count.bounds++;
    this.count.status++;
    const [bounds, status] = await Promise.all([
      this.api.json<BoundsAnswer>('/bounds', { cache: false }),
      this.api.json<StatusAnswer>('/status', { cache: false }),
    ]);
    this.setServerTime(bounds.server_time_ms);
    this.status = status.status || bounds.status || this.status;
    this.idle = Boolean(status.idle);
    this.heardOf(bounds.last_fix_ms);
    this.tellMissedEnd();
    if (!isRunning(this.status)) this.stop();
    else if (isLiveNow(this.state())) this.goLive();
  }

  async pollLive(): Promise<void> {
    const status = this.statusWhenDue();
    // Whether the boats are silent is judged only after the tail read: on a page shown again the newest fix is old,
    // though they may still sail.
    if (this.endWhenOver({ ...this.state(), lastFixMs: null })) return;
    const jolts = this.startJolts();

    await this.readTail();
    if (!this.live) return;

    const now = this.now();
    if ((this.rosterSoon || now >= this.due.roster) && !this.rosterRunning) void this.startRoster(now);
    if (now >= this.due.bins) {
      this.due.bins = now + BINS_MS;
      void quietly(() => this.hooks.onBins?.());
    }
    await Promise.all([status, jolts]);
    this.endWhenOver(this.state());
  }

  private tellMissedEnd(): void {
    const reason = this.isUnheard && endReason(this.state());
    if (!reason) return;
    this.isUnheard = false;
    void quietly(() => this.hooks.onEnd?.(reason));
  }

  private async readTail(): Promise<void> {
    const { edge, era } = this.tracks;
    this.count.tail++;
    try {
      const options = { cache: false, timeoutMs: TAIL_TIMEOUT_MS };
      const answer = await readWindow(this.api, tailQuery(edge), options);
      // An answer that was asked for before a sail cut would bring back what the cut has hidden.
      if (this.live && era === this.tracks.era) this.takeTail(answer, Math.floor(edge - TAIL_REVISE_MS));
      this.unheardSince = null;
    } catch (error) {
      // While the service doesn't answer, the boats may still sail: live mode goes on, but not for ever.
      this.unheardSince ??= this.serverNow();
      if (this.serverNow() - this.unheardSince > LIVE_STALE_MS) this.lose();
      throw error;
    }
  }

  private state(): Liveness {
    return { status: this.status, idle: this.idle, lastFixMs: this.lastFix, serverNowMs: this.serverNow() };
  }

  private setServerTime(serverMs: number | undefined): void {
    if (Number.isFinite(serverMs)) this.skew = serverMs! - this.now();
  }

  private heardOf(fixMs: number | null | undefined): void {
    if (fixMs && fixMs > (this.lastFix ?? 0)) this.lastFix = fixMs;
  }

  private endWhenOver(state: Liveness): boolean {
    const reason = endReason(state);
    if (!reason) return false;
    this.end(reason);
    if (reason === 'stopped') this.stop();
    return true;
  }

  private takeTail(answer: TrackWindow, from: number): void {
    this.setServerTime(answer.to_ms);
    // The first answer closes the gap since the page was loaded, which is no lag.
    if (this.hadTail) this.lag = lagUpdate(this.lag, this.serverNow() - this.tracks.edge);
    this.hadTail = true;
    const { newest, unknown } = this.hooks.onTail
      ? this.hooks.onTail(answer, from)
      : this.tracks.applyTail(answer, from);
    this.heardOf(newest);
    for (const boat of unknown) {
      if (!this.lookedUp.has(boat)) this.rosterSoon = true;
      this.lookedUp.add(boat);
    }
  }

  private async statusWhenDue(): Promise<void> {
    const now = this.now();
    if (now < this.due.status) return;
    this.due.status = now + STATUS_MS;
    this.count.status++;
    await quietly(async () => {
      const answer = await this.api.json<StatusAnswer>('/status', { cache: false });
      this.status = answer.status || this.status;
      this.idle = Boolean(answer.idle);
    });
  }

  private async startJolts(): Promise<void> {
    if (!this.hooks.onJolts || this.joltsRunning) return;
    this.count.jolts = (this.count.jolts ?? 0) + 1;
    this.joltsRunning = true;
    await quietly(() => this.hooks.onJolts?.());
    this.joltsRunning = false;
  }

  private async startRoster(now: number): Promise<void> {
    if (!this.hooks.onRoster) return;
    this.rosterSoon = false;
    this.due.roster = now + ROSTER_MS;
    this.rosterRunning = true;
    await quietly(() => this.hooks.onRoster?.());
    this.rosterRunning = false;
  }
}

/** A failed read or hook is made good by the next poll; it must not break the loop. */
async function quietly(run: () => unknown): Promise<void> {
  try {
    await run();
  } catch {
    // The next poll reads again.
  }
}

function pageHidden(): boolean {
  return document.visibilityState === 'hidden';
}
