import type { Race } from '#race/sim/race';
import type { GamePrefs } from '../prefs';
import { changes, type Snapshot, snapshot } from './choices';
import { deviceClass, dontTrack, fpsBucket, median, refDomain, slug } from './facts';
import { Outbox, ping } from './outbox';
import { type RaceEnd, type RaceStart, raceEndFields, raceStartFields } from './raceevents';

export interface StatsOptions {
  /** The signed-in player's token; empty for anybody else. */
  token?: () => string;
  /** Frames per second now. */
  fps?: () => number;
}

export interface Visit {
  /** As the address names them. */
  venue: string | null;
  cls: string | null;
  room: boolean;
  ghost: boolean;
  app: boolean;
  first: boolean;
}

interface OpenRace {
  race: Race;
  start: RaceStart;
  /** The page's monotonic clock, ms. */
  begunAt: number;
  inputs: number;
  fps: number[];
  sampling: ReturnType<typeof setInterval>;
}

const SAMPLE_MS = 2000;
const SAMPLES_A_MINUTE = 30;
const MOST_ERRORS = 6;
const LONGEST_VISIT_S = 86_400;
const INPUTS = ['keydown', 'pointerdown', 'touchstart'] as const;

/** Counts visits for the game's own relay: fixed events with short ids and capped numbers, and never anybody's words.
 *  Of a visitor who asks not to be tracked it says only that there was one. */
export class Stats {
  /** The browser asks not to be tracked. */
  readonly off = dontTrack(navigator, window);
  private readonly outbox: Outbox | null = null;
  private readonly fpsNow: () => number;
  private readonly endHooks: ((end: RaceEnd) => void)[] = [];
  private open: OpenRace | null = null;
  /** The end of a race that is still to be told. */
  private ended: object | null = null;
  private known: Snapshot | null = null;
  private inputs = 0;
  private errors = 0;

  constructor({ token = () => '', fps = () => 0 }: StatsOptions = {}) {
    this.fpsNow = fps;
    if (this.off) void ping();
    else {
      this.outbox = new Outbox(token);
      this.listen();
    }
  }

  /** The relay takes statistics. */
  get on(): boolean {
    return this.outbox?.on ?? false;
  }

  /** Queues an event; fields without a value are left out. */
  ev(kind: string, fields: object = {}): void {
    this.outbox?.add(kind, fields);
  }

  visit({ venue, cls, ...more }: Visit): void {
    const shortSide = Math.min(screen.width || innerWidth, screen.height || innerHeight);
    this.ev('visit', {
      lang: navigator.language.replace(/-.*/, '').toLowerCase().slice(0, 3),
      dev: deviceClass(matchMedia('(pointer: coarse)').matches, shortSide),
      ref: refDomain(document.referrer, location.hostname),
      venue: slug(venue),
      cls: slug(cls),
      ...more,
      wd: navigator.webdriver || undefined,
    });
  }

  raceStart(race: Race, start: RaceStart): void {
    this.raceAbandon();
    const fps: number[] = [];
    let samples = 0;
    const sampling = setInterval(() => {
      const now = this.fpsNow();
      if (now > 0) fps.push(now);
      if (++samples % SAMPLES_A_MINUTE === 0) this.ev('tick', { live: start.mode === 'live' });
    }, SAMPLE_MS);
    this.open = { race, start, begunAt: performance.now(), inputs: this.inputs, fps, sampling };
    this.ev('race_start', raceStartFields(race, start));
  }

  /** Ends the race that is sailed; `extra` says how it went. Without all of it, `tellEnd` has to follow. */
  raceEnd(how: RaceEnd['how'], extra: object = {}, isAll = true): void {
    if (!this.open) return;
    const { race, start, begunAt, inputs, fps, sampling } = this.open;
    this.open = null;
    clearInterval(sampling);
    const seconds = (performance.now() - begunAt) / 1000;
    const end = { ...raceEndFields(race, how, start, seconds, this.inputs - inputs), ...extra };
    this.ended = end;
    if (isAll) this.tellEnd();
    const usual = median(fps) ?? this.fpsNow();
    if (usual > 0) this.ev('fps', { b: fpsBucket(usual) });
    for (const hook of this.endHooks) {
      try {
        hook(end);
      } catch (error) {
        console.warn('race end', error);
      }
    }
  }

  /** Tells how the last race ended, unless that is told already; `more` is what was not known at its end. */
  tellEnd(more: object = {}): void {
    if (this.ended) this.ev('race_end', { ...this.ended, ...more });
    this.ended = null;
  }

  raceAbandon(): void {
    this.raceEnd('abandoned');
  }

  /** Hears of every race's end, also where nothing is counted. */
  onRaceEnd(hook: (end: RaceEnd) => void): void {
    this.endHooks.push(hook);
  }

  /** Tells which of the player's choices changed since the last call. */
  prefs(prefs: GamePrefs): void {
    if (this.known) for (const [kind, fields] of changes(this.known, prefs)) this.ev(kind, fields);
    this.known = snapshot(prefs);
  }

  error(error: unknown, where = 'page'): void {
    if (++this.errors > MOST_ERRORS) return;
    const name = error instanceof Error ? error.name : '';
    this.ev('err', { cls: /^[a-z]\w{0,39}$/i.test(name) ? name : 'Error', where });
  }

  private listen(): void {
    const count = () => {
      this.inputs++;
    };
    for (const type of INPUTS) addEventListener(type, count, { capture: true, passive: true });
    addEventListener('error', ({ error }) => this.error(error));
    addEventListener('unhandledrejection', ({ reason }) => this.error(reason));
    addEventListener('pagehide', () => {
      this.ev('visit_len', { s: Math.min(LONGEST_VISIT_S, Math.round(performance.now() / 1000)) });
      this.raceAbandon();
      this.tellEnd();
      this.outbox!.flush(true);
    });
    document.addEventListener('visibilitychange', () => {
      if (document.hidden) this.outbox!.flush(true);
    });
  }
}
