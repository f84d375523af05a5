import { readWhole } from '#base/readwhole';
import { tryAgain, within } from '#base/tryagain';
import type { ClassId } from '#race/sim/types';
import type { LangId } from '#texts/languages';
import { readIndex, type VenueEntry } from '#world/venue/files';

/** `venues-playable.json`: what was found to fit on each venue's water. */
interface PlayableVenues {
  venues: Record<string, { classes?: unknown } | undefined>;
  /** Venues kept out of the game whatever fits on them. */
  hidden?: Record<string, unknown>;
}

/** Stands first, and in for a place that is not offered. */
export const HOME_VENUE = 'trakai';

/** The oldest pack format that has land to sail round. */
const LEAST_FORMAT = 2;
/** So long a menu or a race waits for the lists. */
const PATIENCE_MS = 8000;

/** The places that the game offers. */
export class VenueList {
  rows: readonly VenueEntry[] = [];
  private index: readonly VenueEntry[] = [];
  private playable: PlayableVenues | null = null;
  private reading: Promise<void> | null = null;

  constructor(
    /** There are other places now. */
    private readonly changed = () => {},
  ) {}

  /** Waits for the places, though not for ever: those that come later are taken up all the same. Never fails: without
   *  its files the list is empty, or everything fits everywhere. */
  async read(): Promise<void> {
    this.reading ??= this.readFiles();
    await within(PATIENCE_MS, this.reading);
  }

  private async readFiles(): Promise<void> {
    await Promise.all([
      readIndex('./venues/').then((index) => {
        this.index = index;
        this.offer();
      }),
      readPlayable().then((playable) => {
        this.playable = playable;
        this.offer();
      }),
    ]);
    // There is no place to sail: the next call reads the files again.
    if (!this.rows.length) this.reading = null;
  }

  private offer(): void {
    this.rows = this.index
      .filter(({ id, v = 1 }) => v >= LEAST_FORMAT && isOffered(id, this.playable))
      .sort((a, b) => Number(b.id === HOME_VENUE) - Number(a.id === HOME_VENUE) || a.id.localeCompare(b.id));
    this.changed();
  }

  find(id: string): VenueEntry | undefined {
    return this.rows.find((row) => row.id === id);
  }

  /** Whether a class has room for a course there. */
  fitsAt(venue: string, cls: ClassId): boolean {
    return classesAt(venue, this.playable)?.includes(cls) ?? true;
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
  return !isHidden && Boolean(classesAt(id, playable)?.length);
}

function classesAt(id: string, playable: PlayableVenues | null): unknown[] | null {
  const classes = playable?.venues[id]?.classes;
  return Array.isArray(classes) ? classes : null;
}

async function readPlayable(): Promise<PlayableVenues | null> {
  try {
    const file: PlayableVenues | null = await tryAgain(async () =>
      (await readWhole('venues-playable.json')).json(),
    );
    return file?.venues ? file : null;
  } catch {
    return null;
  }
}
