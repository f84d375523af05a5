import type { Activity } from '#session/types';
import type { ReplayPage } from '../page';
import { isFixed } from './facts';

export const FILTERS = ['all', 'near3', 'near5', 'race'] as const;
export type FilterId = (typeof FILTERS)[number];

interface Place {
  x: number;
  z: number;
}

const NEIGHBOURS: Partial<Record<FilterId, number>> = { near3: 3, near5: 5 };

/** Which boats the viewer wants to see; the choice itself stands in the address. */
export class BoatFilter {
  constructor(private readonly page: ReplayPage) {
    page.url.filter = FILTERS.find((id) => id === page.url.filter) ?? 'all';
    this.apply();
  }

  /** Who raced is known only after a while: until then that choice stands, but leaves nobody out. */
  get inForce(): FilterId {
    const filter = this.page.url.filter as FilterId;
    return filter === 'race' && !racingIds(this.page.activity).size ? 'all' : filter;
  }

  choose(filter: FilterId): void {
    this.page.url.filter = filter;
    this.page.addressAt = 0;
    this.apply();
  }

  activityCame(): void {
    this.page.url.filter = this.inForce;
    this.apply();
  }

  /** Once a second: the nearest boats change as they sail. */
  tick(): void {
    if (this.inForce in NEIGHBOURS) this.apply();
  }

  apply(): void {
    const { roster, my, hidden } = this.page;
    const kept = this.kept();
    const others = roster.filter((info) => !isFixed(info) && info.id !== my.id).map(({ id }) => id);
    const filteredOut = kept ? others.filter((id) => !kept.has(id)) : [];
    if (String(filteredOut) === String([...hidden.filteredOut])) return;
    hidden.filteredOut = new Set(filteredOut);
    hidden.apply();
  }

  /** The boats that the filter lets through; null for all. */
  private kept(): ReadonlySet<string> | null {
    const { roster, my, hidden, tracks, clock, activity } = this.page;
    const filter = this.inForce;
    if (filter === 'race') return racingIds(activity);
    const count = NEIGHBOURS[filter];
    if (!count) return null;
    const places = new Map<string, Place>();
    for (const info of roster) {
      const { id } = info;
      const pose =
        (id === my.id || !(isFixed(info) || hidden.byViewer.has(id))) && tracks.sample(id, clock.t);
      if (pose) places.set(id, pose);
    }
    return nearestIds(my.id, places, count);
  }
}

export function racingIds(activity: Activity | null): Set<string> {
  const raced = Object.entries(activity?.timelines ?? {}).filter(([, pieces]) =>
    pieces.some(({ kind }) => kind === 'race'),
  );
  return new Set(raced.map(([id]) => id));
}

/** A boat and those nearest to it; the boat alone while it is nowhere. */
export function nearestIds(mine: string, places: ReadonlyMap<string, Place>, count: number): Set<string> {
  const here = places.get(mine);
  if (!here) return new Set([mine]);
  const others = [...places]
    .filter(([id]) => id !== mine)
    .map(([id, { x, z }]) => ({ id, far: (x - here.x) ** 2 + (z - here.z) ** 2 }))
    .sort((a, b) => a.far - b.far);
  return new Set([mine, ...others.slice(0, count).map(({ id }) => id)]);
}
