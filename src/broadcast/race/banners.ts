import type { BoardRow, RaceBoard, RaceEvent } from '../board';

/** A piece of news across the picture. */
export type Banner = News & {
  /** How long it shows, ms, where that isn't the queue's. */
  hold?: number;
};

type News =
  | { kind: 'ocs'; names: readonly string[]; t: number }
  | { kind: 'finish'; name: string; place: number | null; t: number }
  | { kind: 'best_start'; name: string; t: number }
  /** `names`: the first three, in the order in which they rounded. */
  | { kind: 'round'; mark: string; names: readonly string[]; t: number }
  /** `from`: who led before. */
  | { kind: 'lead'; name: string; from: string; t: number }
  /** Speeds in m/s. */
  | { kind: 'tack'; name: string; loss: number }
  | { kind: 'fastest'; name: string; sog: number };

/** Older events are no news to a page that has just been opened, ms. */
const NEWS_MS = { round: 120_000, other: 20_000 };
/** Boards further apart don't show when the lead changed, ms. */
const BOARDS_APART_MS = 30_000;
const NAMES_AT_MARK = 3;

/** What a new board brings. The keys of its events go into `seen`, so that none comes twice. */
export function bannerEvents(
  prev: RaceBoard | null | undefined,
  cur: RaceBoard | null | undefined,
  seen: Set<string>,
): Banner[] {
  if (!cur) return [];
  const banners: (Banner | null)[] = [];
  for (const event of cur.events ?? []) {
    const key = [event.kind, event.t_ms, event.boat ?? '', event.mark ?? ''].join(':');
    if (seen.has(key)) continue;
    seen.add(key);
    if (isNews(event, cur)) banners.push(bannerOf(event, cur));
  }
  banners.push(leadChange(prev, cur));
  return banners.filter((banner) => banner !== null);
}

function isNews(event: RaceEvent, board: RaceBoard): boolean {
  const limit = event.kind === 'round_first' ? NEWS_MS.round : NEWS_MS.other;
  return board.t_ms == null || event.t_ms >= board.t_ms - limit;
}

function bannerOf(event: RaceEvent, { boats = [] }: RaceBoard): Banner | null {
  const { kind, t_ms: t, name = '' } = event;
  switch (kind) {
    case 'ocs': {
      const nameOf = (id: string) => boats.find((row) => row.boat_id === id)?.name ?? id;
      return { kind, names: (event.boats ?? []).map(nameOf), t };
    }
    case 'finish':
      return { kind, name, place: event.place ?? null, t };
    case 'best_start':
      return { kind, name, t };
    case 'round_first': {
      const names = firstRound(event, boats);
      const mark = event.mark_name || event.mark || '';
      return { kind: 'round', mark, names: names.length ? names : [name], t };
    }
    default:
      return null;
  }
}

function firstRound({ mark, lap = 1 }: RaceEvent, boats: readonly BoardRow[]): string[] {
  return boats
    .flatMap(({ name, splits = [] }) => {
      const split = splits.find((split) => split.mark === mark && (split.lap ?? 1) === lap);
      return split ? [{ name, t: split.t_ms }] : [];
    })
    .sort((a, b) => a.t - b.t)
    .slice(0, NAMES_AT_MARK)
    .map(({ name }) => name);
}

function leadChange(prev: RaceBoard | null | undefined, cur: RaceBoard): Banner | null {
  if (prev?.phase !== 'racing' || cur.phase !== 'racing') return null;
  const before = firstOf(prev);
  const now = firstOf(cur);
  if (!before || now?.status !== 'racing' || now.boat_id === before.boat_id) return null;
  const t = cur.t_ms ?? 0;
  if (Math.abs(t - (prev.t_ms ?? 0)) > BOARDS_APART_MS) return null;
  return { kind: 'lead', name: now.name, from: before.name, t };
}

function firstOf(board: RaceBoard): BoardRow | undefined {
  return board.boats?.find(({ status }) => status === 'racing' || status === 'finished');
}

/** Shows banners one after another. */
export class BannerQueue {
  /** Those that wait, oldest first. */
  q: Banner[] = [];
  /** On the screen, until that moment. */
  cur: Banner | null = null;
  until = 0;

  /** `hold`: how long each shows, ms; `max`: how many may wait. */
  constructor(
    readonly hold = 5000,
    readonly max = 4,
  ) {}

  /** When too many wait, the oldest is dropped. */
  push(banner: Banner | null | undefined): void {
    if (!banner) return;
    this.q.push(banner);
    while (this.q.length > this.max) this.q.shift();
  }

  /** What is on the screen now. */
  tick(now: number): Banner | null {
    if (this.cur && now < this.until) return this.cur;
    this.cur = this.q.shift() ?? null;
    this.until = this.cur ? now + (this.cur.hold ?? this.hold) : 0;
    return this.cur;
  }

  clear(): void {
    this.q = [];
    this.cur = null;
    this.until = 0;
  }
}
