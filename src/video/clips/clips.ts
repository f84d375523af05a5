import type { Api } from '#session/api';
import { jsonOf } from '#session/request';
import type { Clip, PlayableClip } from '../types';
import { clipNumbers } from './order';
import { type ClipList, parseClipList } from './record';
import { signedRequest } from './service';

interface ClipsOptions {
  api: Api;
  /** Who reads; asked anew for each read. */
  token(): string;
  /** The page may play clips, but never add or edit any. */
  watchOnly?: boolean;
}

/** Between two reads of the list while the service still works on a clip. */
const POLL_MS = 5_000;
const RETRY_MS = 30_000;
/** An address is renewed this long before it ends. */
const RENEW_MS = 10 * 60_000;
/** A browser's timers overflow beyond some 24 days. */
const LONGEST_WAIT_MS = 24 * 3_600_000;

const NOTHING: ClipList = { rows: [], canAdd: false, locked: 0, reason: '', retentionDays: 60 };

/** The session's clips as the service lists them, kept up to date. One per page. */
export class Clips {
  /** What map, timeline, chip and player go by: the clips that can be played, by their start. */
  playable: readonly PlayableClip[] = [];
  /** Clip id to its place in time, from 1, among all that have one. */
  numbers: ReadonlyMap<string, number> = new Map();

  private list = NOTHING;
  private readonly listeners = new Set<() => void>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** The service still works on a clip: a page that comes back into view reads the list at once. */
  private isAwaiting = false;
  private readToken: string | null = null;
  private asked = 0;
  private answered = 0;

  constructor(private readonly options: ClipsOptions) {
    document.addEventListener('visibilitychange', this.onVisible);
  }

  /** All that the service told of, in its order; the editor's list goes by it. */
  get rows(): readonly Clip[] {
    return this.list.rows;
  }

  get canAdd(): boolean {
    return this.list.canAdd && !this.options.watchOnly;
  }

  /** An editor who can only watch here, as in the app. */
  get isAppEditor(): boolean {
    return this.list.canAdd && !!this.options.watchOnly;
  }

  /** How many clips this viewer may not watch, and the service's reason. */
  get locked(): number {
    return this.list.locked;
  }

  get reason(): string {
    return this.list.reason;
  }

  /** How long a deleted clip can be restored; 0: no stated limit. */
  get retentionDays(): number {
    return this.list.retentionDays;
  }

  get(id: string): PlayableClip | null {
    return this.playable.find((clip) => clip.id === id) ?? null;
  }

  /** What an open player goes on with after a read: a clip that was hidden or is worked on plays to its end. */
  successor({ id }: Clip): PlayableClip | null {
    const row = this.rows.find((clip) => clip.id === id);
    return this.get(id) ?? (row && isOnClock(row) ? row : null);
  }

  /** Tells after each read that succeeded. */
  onRead(listener: () => void): void {
    this.listeners.add(listener);
  }

  /** Reads the list again. Never fails: without an answer all stays as it was, and is read again later. */
  async load(): Promise<void> {
    clearTimeout(this.timer);
    const token = this.options.token();
    this.readToken = token;
    const read = ++this.asked;
    const list = await this.read(token).catch(() => null);
    // The answers of overlapping reads may come in any order.
    if (read < this.answered) return;
    if (!list) {
      if (read === this.asked) this.readIn(RETRY_MS);
      return;
    }
    this.answered = read;
    this.take(list);
  }

  /** What the service lists right now; fails where that cannot be read. */
  async look(): Promise<readonly Clip[]> {
    const list = await this.read(this.options.token());
    if (!list) throw new Error('What came is no list of videos.');
    return list.rows;
  }

  /** Reads again for another viewer. Answers whether the one before signed out. */
  authChanged(): boolean {
    const token = this.options.token();
    const before = this.readToken;
    if (token === before) return false;
    void this.load();
    return !token && !!before;
  }

  dispose(): void {
    clearTimeout(this.timer);
    document.removeEventListener('visibilitychange', this.onVisible);
    this.listeners.clear();
    this.asked = this.answered = Number.POSITIVE_INFINITY;
  }

  private async read(token: string): Promise<ClipList | null> {
    const answer = await signedRequest(this.options.api.url('/videos'), token, jsonOf<unknown>);
    return answer === null ? null : parseClipList(answer);
  }

  private take(list: ClipList): void {
    this.list = list;
    this.playable = list.rows.filter(isPlayable).sort((a, b) => a.t0_ms - b.t0_ms);
    this.numbers = clipNumbers(list.rows);
    this.isAwaiting = list.rows.some((clip) => isWorkedOn(clip) || clip.audio_removing);
    this.plan();
    for (const listener of this.listeners) listener();
  }

  private plan(): void {
    clearTimeout(this.timer);
    if (this.isAwaiting && !document.hidden) {
      this.readIn(POLL_MS);
      return;
    }
    const ends = this.rows.map(({ url_exp_ms }) => url_exp_ms ?? Number.POSITIVE_INFINITY);
    const first = Math.min(...ends);
    if (Number.isFinite(first)) this.readIn(Math.max(RETRY_MS, first - Date.now() - RENEW_MS));
  }

  private readIn(ms: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.load(), Math.min(ms, LONGEST_WAIT_MS));
  }

  private readonly onVisible = () => {
    if (!document.hidden && this.isAwaiting) void this.load();
  };
}

/** Whether the signed address of a clip ends within the margin. */
export function urlStale(clip: Clip | null, now: number, margin = RENEW_MS): boolean {
  return clip?.url_exp_ms != null && clip.url_exp_ms - now < margin;
}

function isPlayable(clip: Clip): clip is PlayableClip {
  return isOnClock(clip) && !clip.hidden && clip.status === 'ready';
}

function isOnClock(clip: Clip): clip is PlayableClip {
  return clip.url !== null && clip.t0_ms !== null && clip.dur_s > 0;
}

export function isWorkedOn({ status }: Clip): boolean {
  return status === 'queued' || status === 'processing';
}
