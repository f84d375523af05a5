import { apiBase, replayAuth } from '#session/api';
import { awaitJolts, LiveJolts, loadJolts } from '#session/jolts';
import type { JoltMap } from '#session/types';
import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    /** None where the address switches them off. */
    jolts?: CrewJolts;
  }
}

const POLL_TIMEOUT_MS = 10_000;

/** The crews' fast crossings: the session's file, and what the phones report meanwhile. */
class CrewJolts {
  private file: JoltMap | null = null;
  private readonly live = new LiveJolts();

  constructor(private readonly page: ReplayPage) {}

  /** `read`: `loadJolts` tries once, `awaitJolts` until the service answers. */
  async load(read = loadJolts): Promise<void> {
    const file = await read(this.page.url.session, undefined, {
      base: apiBase(),
      headers: replayAuth(),
    });
    if (!file) return;
    this.file = file;
    this.show();
  }

  async poll(): Promise<void> {
    const { api } = this.page;
    const answer = await api.json(this.live.query(), { cache: false, timeoutMs: POLL_TIMEOUT_MS });
    const { changed, hourly } = this.live.apply(answer);
    if (hourly) await this.load();
    if (changed) this.show();
  }

  private show(): void {
    this.page.fleet.setJolts(this.live.merged(this.file));
  }
}

export function makeJolts(page: ReplayPage): void {
  if (new URLSearchParams(location.search).get('jolts') === '0') return;
  page.jolts = new CrewJolts(page);
  void page.jolts.load(awaitJolts);
}
