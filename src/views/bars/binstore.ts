import { tryAgain } from '#base/tryagain';
import { type Api, ApiError } from '#session/api';
import { type ActivityBins, combineBins } from './bins';

const BINS = 150;
const READS_AT_ONCE = 2;
/** Of a session that grows, so many boats are read again at a time; the others wait for their turn. */
const RELOAD_BOATS = 6;
/** A service that has had enough is asked again, each time after a longer pause. */
const BUSY = { status: 429, retries: 5, pauseMs: 1500 };

/** Stands for the whole fleet where a boat's id may stand. */
const FLEET = null;
type Who = string | typeof FLEET;

/** Null: there is none to be had. */
type Held = ActivityBins | 'loading' | null;

/** Reads what the fleet and its boats did, each once, and keeps it: hiding and showing boats costs no request. */
export class BinStore {
  /** The bars of all that is shown, as far as they have been read. */
  data: ActivityBins | null = null;
  /** More of it is on its way. */
  loading = false;

  private readonly held = new Map<Who, Held>();
  private shown: readonly Who[] = [];
  /** Shown in place of the fleet. */
  private single: string | null = null;
  /** Boats whose bars are read whether they are shown or not. */
  private readonly wanted = new Set<string>();
  private readonly reloadedAt = new Map<Who, number>();
  private isReloading = false;
  /** Moves with every `reset`: an answer that was asked for before it is dropped. */
  private era = 0;

  constructor(
    private readonly api: Pick<Api, 'json'>,
    private readonly onChange: (store: BinStore) => void,
    private readonly onBoat: (id: string) => void,
  ) {}

  /** `isWhole`: the boats are exactly those that the service counts as its fleet, and one read serves for all. */
  show(boats: readonly string[], isWhole: boolean): void {
    this.shown = isWhole ? [FLEET] : boats;
    this.refresh();
  }

  /** One boat in place of the fleet, or null. */
  showSingle(id: string | null): void {
    this.single = id;
    if (id !== null) this.wanted.add(id);
    this.refresh();
  }

  want(id: string): void {
    this.wanted.add(id);
    this.pump();
  }

  boat(id: string): ActivityBins | null {
    const held = this.held.get(id);
    return held && held !== 'loading' ? held : null;
  }

  refresh(): void {
    this.pump();
    this.combine();
  }

  /** The service counts differently from now on. */
  reset(): void {
    this.era++;
    this.held.clear();
    this.reloadedAt.clear();
    this.refresh();
  }

  /** The session grew: a part of what is shown is read again. */
  async reload(): Promise<void> {
    if (this.isReloading) return;
    this.isReloading = true;
    const queue = this.nextToReload();
    const work = async () => {
      for (let who = queue.shift(); who !== undefined; who = queue.shift()) await this.readAgain(who);
    };
    await Promise.all(Array.from({ length: READS_AT_ONCE }, work));
    this.isReloading = false;
  }

  private pump(): void {
    const reading = [...this.held.values()].filter((held) => held === 'loading').length;
    const missing = [...new Set([...this.shown, ...this.wanted])].filter((who) => !this.held.has(who));
    for (const who of missing.slice(0, Math.max(0, READS_AT_ONCE - reading))) void this.readFirst(who);
  }

  private async readFirst(who: Who): Promise<void> {
    const { era } = this;
    this.held.set(who, 'loading');
    const answer = await this.readPatiently(who, () => era === this.era);
    if (era !== this.era) return;
    this.take(who, answer);
    this.pump();
  }

  /** Keeps its place among the reads while it waits for a busy service. */
  private async readPatiently(who: Who, isWanted: () => boolean): Promise<ActivityBins | null> {
    // Without an answer it is asked again; the service's own error is returned, and looked at below.
    const ask = () =>
      this.read(who, true).catch((error) => {
        if (error instanceof ApiError) return error;
        throw error;
      });
    for (let failures = 1; isWanted(); failures++) {
      const answer = await tryAgain(ask);
      if (!(answer instanceof ApiError)) return answer;
      if (answer.status !== BUSY.status || failures > BUSY.retries) return null;
      await new Promise((resolve) => setTimeout(resolve, BUSY.pauseMs * failures));
    }
    return null;
  }

  /** What cannot be read again stays as it was. */
  private async readAgain(who: Who): Promise<void> {
    if (this.held.get(who) === 'loading') return;
    const { era } = this;
    const answer = await this.read(who, false).catch(() => null);
    if (answer && era === this.era) this.take(who, answer);
  }

  private async read(who: Who, cache: boolean): Promise<ActivityBins | null> {
    const ofBoat = who === FLEET ? '' : `&boat=${encodeURIComponent(who)}`;
    const answer = await this.api.json<ActivityBins | null>(`/activity?bins=${BINS}${ofBoat}`, { cache });
    return Array.isArray(answer?.rows) ? answer : null;
  }

  private take(who: Who, answer: ActivityBins | null): void {
    this.held.set(who, answer);
    this.combine();
    if (who !== FLEET) this.onBoat(who);
  }

  /** The boat shown alone, and those of the others that have waited longest. */
  private nextToReload(): Who[] {
    const waited = (who: Who) => this.reloadedAt.get(who) ?? 0;
    const due = [...this.shown].sort((a, b) => waited(a) - waited(b)).slice(0, RELOAD_BOATS);
    const next = new Set(this.single === null ? due : [this.single, ...due]);
    for (const who of next) this.reloadedAt.set(who, Date.now());
    return [...next];
  }

  private combine(): void {
    const shown = this.single === null ? this.shown : [this.single];
    const held = shown.map((who) => this.held.get(who));
    this.loading = held.some((one) => one === undefined || one === 'loading');
    this.data = combineBins(held.map((one) => (one === 'loading' ? null : one)));
    this.onChange(this);
  }
}
