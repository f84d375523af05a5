import { tryAgain, WHILE_WAITING } from '#base/tryagain';
import {
  type BerthRow,
  type Bounds,
  centreFromBoats,
  knownVenues,
  type Place,
  placeOf,
  worthSailing,
} from '#race/recorded/places';
import { Api, apiBase, setReplayClient } from '#session/api';

/** What is known of a session before it is opened. */
export interface Found {
  /** Null where nothing tells it. */
  place: Place | null;
  /** Enough sailed, and far enough, to sail with them. */
  isWorth: boolean;
}

// By this the service knows the game, and withholds people's names from players who are not of the session's club.
setReplayClient('race');

const AT_ONCE = 2;
const MOST = 60;

/** Finds out where sessions were sailed: each once in the page's life, a few at a time. */
export class PlaceFinder {
  /** Null: it could not be read. */
  private readonly known = new Map<string, Found | null>();
  private readonly reading = new Set<string>();
  private waiting: string[] = [];
  private tell: (id: string, found: Found | null) => void = () => {};

  /** Forgets what was wanted before. `tell` hears of each of them, at once where it is known. */
  want(ids: Iterable<string>, tell: PlaceFinder['tell']): void {
    this.tell = tell;
    this.waiting = [];
    for (const id of [...new Set(ids)].slice(0, MOST)) {
      const found = this.known.get(id);
      if (found !== undefined) tell(id, found);
      else this.waiting.push(id);
    }
    this.pump();
  }

  private pump(): void {
    while (this.reading.size < AT_ONCE && this.waiting.length) {
      const id = this.waiting.shift()!;
      if (!this.reading.has(id)) void this.read(id);
    }
  }

  private async read(id: string): Promise<void> {
    this.reading.add(id);
    const found = await tryAgain(() => find(id), WHILE_WAITING).catch(() => null);
    this.reading.delete(id);
    this.known.set(id, found);
    this.tell(id, found);
    this.pump();
  }
}

async function find(id: string): Promise<Found> {
  const api = new Api(apiBase(), id);
  const [{ boats = [] }, bounds, venues] = await Promise.all([
    api.json<{ boats?: BerthRow[] }>('/boats'),
    api.json<Bounds | null>('/bounds').catch(() => null),
    knownVenues(),
  ]);
  return { place: placeOf(venues, centreFromBoats(boats)), isWorth: worthSailing(boats, bounds).ok };
}
