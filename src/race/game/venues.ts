import type { ClassId } from '#race/sim/types';
import type { LangId } from '#texts/languages';
import { readIndex, type VenueEntry } from '#world/venue/files';

/** `venues-playable.json`: what was found to fit on each venue's water. */
interface PlayableVenues {
  venues: Record<string, { classes?: string[] } | undefined>;
  /** Venues kept out of the game whatever fits on them. */
  hidden?: Record<string, unknown>;
}

/** Stands first, and in for a place that is not offered. */
export const HOME_VENUE = 'trakai';

/** The oldest pack format that has land to sail round. */
const LEAST_FORMAT = 2;

/** The places that the game offers. */
export class VenueList {
  rows: readonly VenueEntry[] = [];
  private playable: PlayableVenues | null = null;

  /** Never fails: without its files the list is empty, or everything fits everywhere. */
  async read(): Promise<void> {
    const [index, playable] = await Promise.all([readIndex('./venues/'), readPlayable()]);
    this.playable = playable;
    this.rows = index
      .filter(({ id, v = 1 }) => v >= LEAST_FORMAT && isOffered(id, playable))
      .sort((a, b) => Number(b.id === HOME_VENUE) - Number(a.id === HOME_VENUE) || a.id.localeCompare(b.id));
  }

  find(id: string): VenueEntry | undefined {
    return this.rows.find((row) => row.id === id);
  }

  /** Whether a class has room for a course there. */
  fitsAt(venue: string, cls: ClassId): boolean {
    return this.playable?.venues[venue]?.classes?.includes(cls) ?? true;
  }
}

export function venueName({ names, name }: VenueEntry, lang: LangId): string {
  return names?.[lang] || names?.['en'] || name || '';
}

/** Its water and the place on it, for two lines. */
export function venueLines(row: VenueEntry, lang: LangId): [water: string, place: string] {
  const name = venueName(row, lang);
  const dash = name.indexOf(' — ');
  if (dash > 0) return [name.slice(0, dash), name.slice(dash + 3)];
  return [row.water || name, row.place || ''];
}

export function countryName(country: VenueEntry['country'], lang: LangId): string {
  if (!country) return '';
  try {
    const names = new Intl.DisplayNames([lang], { type: 'region', fallback: 'none' });
    return names.of(country.code) ?? country.name;
  } catch {
    return country.name;
  }
}

function isOffered(id: string, playable: PlayableVenues | null): boolean {
  if (!playable) return true;
  const isHidden = Object.hasOwn(playable.hidden ?? {}, id);
  return !isHidden && Boolean(playable.venues[id]?.classes?.length);
}

async function readPlayable(): Promise<PlayableVenues | null> {
  try {
    const answer = await fetch('venues-playable.json', { credentials: 'omit' });
    const file = answer.ok ? ((await answer.json()) as PlayableVenues | null) : null;
    return file?.venues ? file : null;
  } catch {
    return null;
  }
}
