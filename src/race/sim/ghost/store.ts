import { isRecord } from '#base/checks';
import type { Ghost } from '../types';
import { encode, STORE_MAX } from './code';

/** What is kept for one course: the codes of the last and of the fastest race, and their times. */
export interface GhostEntry {
  last?: string;
  lastTime?: number | null;
  best?: string;
  bestTime?: number;
}

type GhostStorage = Pick<Storage, 'getItem' | 'setItem'>;

const MOST_COURSES = 30;

export class GhostStore {
  constructor(
    private readonly storage: GhostStorage | null | undefined,
    private readonly key = 'ventrellorace.ghosts.v1',
  ) {}

  /** Every course's entry; empty when the storage cannot be read. */
  all(): Record<string, GhostEntry> {
    try {
      const stored: unknown = JSON.parse(this.storage?.getItem(this.key) ?? '{}');
      return isRecord(stored) ? (stored as Record<string, GhostEntry>) : {};
    } catch {
      return {};
    }
  }

  get(ghostKey: string): GhostEntry | null {
    return entryOf(this.all(), ghostKey);
  }

  /** Tells whether the ghost is the course's new best. */
  save(ghostKey: string, ghost: Ghost): boolean {
    const code = encode(ghost);
    if (code.length > STORE_MAX) return false;
    const all = this.all();
    const entry = entryOf(all, ghostKey) ?? {};
    entry.last = code;
    entry.lastTime = ghost.finish;
    const isBest = ghost.finish !== null && !(entry.bestTime != null && ghost.finish >= entry.bestTime);
    if (isBest) {
      entry.best = code;
      entry.bestTime = ghost.finish!;
    }
    all[ghostKey] = entry;
    const courses = Object.keys(all);
    if (courses.length > MOST_COURSES) delete all[courses[0]!];
    this.write(all);
    return isBest;
  }

  /** Keeps these entries in place of all. */
  write(all: Record<string, GhostEntry>): void {
    try {
      this.storage?.setItem(this.key, JSON.stringify(all));
    } catch {
      // Full or forbidden: the race just sailed is still shown with its result.
    }
  }
}

/** `laps` is 0 for the quick race. */
export function ghostKey(venue: string, classId: string, seed: number, laps: Ghost['laps']): string {
  return [venue, classId, seed >>> 0, laps].join('|');
}

function entryOf(all: Record<string, GhostEntry>, ghostKey: string): GhostEntry | null {
  const entry = Object.hasOwn(all, ghostKey) ? all[ghostKey] : null;
  return isRecord(entry) ? entry : null;
}
