import { readStored, removeStored, writeStored } from '#base/storage';

/** Epoch milliseconds or a date; nothing at all reads as a missing time. */
export type Moment = number | Date | '' | null | undefined;
export type ClockMode = '' | '12' | '24';
type Format = Intl.DateTimeFormatOptions;
type WallClock = Record<'year' | 'month' | 'day' | 'hour' | 'minute' | 'second', string>;

const VENUE = 'Europe/Vilnius';
const ZONE_KEY = 've_tz';
const CLOCK_KEY = 've_clock';
/** Plain AM and PM and Latin digits, whatever the page's language. */
const US = 'en-US-u-nu-latn';
const DAY_MS = 86_400_000;
const DAY_AND_MONTH: Format = { month: 'short', day: 'numeric' };
const WALL: Format = {
  year: 'numeric',
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
  hourCycle: 'h23',
};

/** Where session places keep a 12-hour clock: south, north, west, east in degrees. */
const TWELVE_HOUR_REGIONS = [
  [24, 72, -170, -52], // North America
  [-48, -10, 110, 180], // Australia and New Zealand
  [6, 36, 61, 93], // South Asia
  [5, 21, 116, 127], // the Philippines
] as const;

export type TimeDisplay = ReturnType<typeof createTimeDisplay>;

/** How all pages show moments: the viewer's zone and clock, with names in the page's language. */
export function createTimeDisplay() {
  const deviceZone = resolvedDeviceZone();
  let chosenZone = usableZone(readStored(ZONE_KEY));
  let clock = clockMode(readStored(CLOCK_KEY));
  /** Whether the place that the page shows keeps a 12-hour clock; null while no place is known. */
  let placeHint: boolean | null = null;
  /** Making a formatter is slow and a timeline asks for many labels, so each is made once. */
  const formatters = new Map<string, Intl.DateTimeFormat>();
  const cycles = new Map<string | undefined, string>();

  const zoneInUse = () => chosenZone || deviceZone;

  function changed(): void {
    formatters.clear();
    cycles.clear();
    try {
      globalThis.dispatchEvent(new Event('tf-change'));
    } catch {
      // Without a page nobody listens.
    }
  }

  function cycleOf(locale?: string): string {
    let cycle = cycles.get(locale);
    if (!cycle) {
      cycle = hourCycleOf(locale);
      cycles.set(locale, cycle);
    }
    return cycle;
  }

  function is12For(mode: string | null | undefined, locale?: string): boolean {
    if (mode === '12' || mode === '24') return mode === '12';
    if (!locale && placeHint !== null) return placeHint;
    const cycle = cycleOf(locale);
    return cycle === 'h11' || cycle === 'h12';
  }

  function formatter(locale: string | undefined, format: Format): Intl.DateTimeFormat {
    const key = `${locale} ${JSON.stringify(format)}`;
    let made = formatters.get(key);
    if (!made) {
      made = new Intl.DateTimeFormat(locale, format);
      formatters.set(key, made);
    }
    return made;
  }

  /** A formatter in the zone in use, following the viewer's clock when an hour is asked for. */
  function shown(format: Format, locale?: string): Intl.DateTimeFormat {
    const final: Format = { ...format };
    if (chosenZone) final.timeZone = chosenZone;
    let wording = locale ?? pageLocale();
    if (final.hour || final.timeStyle) {
      const twelve = is12For(clock);
      final.hourCycle = twelve ? 'h12' : 'h23';
      if (twelve && !locale) {
        wording = US;
        if (final.hour) final.hour = 'numeric';
      }
    }
    return formatter(wording, final);
  }

  /** English wall-clock parts in a zone. */
  function wallClock(time: number | Date, zone = zoneInUse()): WallClock {
    return partsOf(formatter('en', zone ? { ...WALL, timeZone: zone } : WALL), time) as WallClock;
  }

  /** How far the wall clock is ahead of UTC at a moment. */
  function offsetAt(time: number): number {
    const wall = wallClock(time);
    const asUtc = Date.UTC(+wall.year, +wall.month - 1, +wall.day, +wall.hour, +wall.minute, +wall.second);
    return asUtc - Math.floor(time / 1000) * 1000;
  }

  function label(moment: Moment): string {
    const time = timeOf(moment);
    if (time === null) return '';
    const here = wallClock(time);
    const venue = wallClock(time, VENUE);
    if (here.day === venue.day && here.hour === venue.hour && here.minute === venue.minute) return '';
    const zone = zoneInUse();
    const named = formatter('en', { timeZoneName: 'short', ...(zone && { timeZone: zone }) });
    const name = partsOf(named, time)['timeZoneName'];
    return name ? ` ${name}` : '';
  }

  function dayKey(moment: Moment): string {
    const time = timeOf(moment);
    if (time === null) return '';
    const day = partsOf(shown({ year: 'numeric', month: '2-digit', day: '2-digit' }, US), time);
    return `${day['year']}-${day['month']}-${day['day']}`;
  }

  return {
    VENUE,
    get zone() {
      return zoneInUse();
    },
    get sysTz() {
      return deviceZone;
    },
    get tz() {
      return chosenZone;
    },
    get clock() {
      return clock;
    },
    get clockMode() {
      return clock;
    },
    get is12() {
      return is12For(clock);
    },
    get autoIs12() {
      return is12For('');
    },
    cycleOf,
    is12For,
    is12Place,
    label,
    dayKey,

    /** Lets Auto follow the custom of the place on show; anything but true or false forgets the place. */
    setAutoHint(hint: unknown): void {
      const next = typeof hint === 'boolean' ? hint : null;
      if (next === placeHint) return;
      placeHint = next;
      changed();
    },

    /** Chooses and stores the zone (empty: the device's) and the clock (empty: Auto). */
    set(zone?: string | null, mode?: string | null): void {
      chosenZone = usableZone(zone);
      clock = clockMode(mode);
      store(ZONE_KEY, chosenZone);
      store(CLOCK_KEY, clock);
      changed();
    },

    time(moment: Moment, { sec = false, bare = false } = {}): string {
      const time = timeOf(moment);
      if (time === null) return '';
      return shown(timeFields(sec)).format(time) + (bare ? '' : label(time));
    },

    date(moment: Moment, format: Format = DAY_AND_MONTH): string {
      const time = timeOf(moment);
      return time === null ? '' : shown(format).format(time);
    },

    dateTime(moment: Moment, format: Format = DAY_AND_MONTH, { sec = false } = {}): string {
      const time = timeOf(moment);
      if (time === null) return '';
      const text = is12For(clock)
        ? `${shown(format).format(time)} ${shown(timeFields(sec)).format(time)}`
        : shown({ ...format, ...timeFields(sec) }).format(time);
      return text + label(time);
    },

    /** The 24-hour wall clock that a time field needs. */
    hms24(moment: Moment): string {
      const time = timeOf(moment);
      if (time === null) return '';
      const { hour, minute, second } = wallClock(time);
      return `${hour}:${minute}:${second}`;
    },

    /**
     * The moment at which the wall clock shows h:m:s on the reference's day. A time that a clock change repeats
     * gives the one nearer to the reference; a time that it skips moves on by as much as was skipped.
     */
    fromWall(reference: number | Date, h: number, m: number, s = 0): number {
      const [year, month, day] = dayKey(reference).split('-').map(Number) as [number, number, number];
      const wall = Date.UTC(year, month - 1, day, h, m, s);
      const before = wall - offsetAt(wall - DAY_MS);
      const after = wall - offsetAt(wall + DAY_MS);
      const matches = [before, after].filter((time) => time + offsetAt(time) === wall);
      if (matches.length === 0) return before;
      const distance = (time: number) => Math.abs(time - +reference);
      return matches.reduce((best, time) => (distance(time) < distance(best) ? time : best));
    },
  };
}

function timeFields(seconds: boolean): Format {
  return { hour: '2-digit', minute: '2-digit', ...(seconds && { second: '2-digit' }) };
}

function partsOf(format: Intl.DateTimeFormat, time: number | Date): Record<string, string> {
  return Object.fromEntries(format.formatToParts(time).map((part) => [part.type, part.value]));
}

function timeOf(moment: Moment): number | null {
  if (moment === null || moment === undefined || moment === '') return null;
  const time = Number(moment);
  // Beyond this the platform knows no dates.
  return Math.abs(time) <= 8.64e15 ? time : null;
}

function is12Place(lat: unknown, lon: unknown): boolean {
  const [y, x] = [degrees(lat), degrees(lon)];
  return TWELVE_HOUR_REGIONS.some(
    ([south, north, west, east]) => y >= south && y <= north && x >= west && x <= east,
  );
}

/** A number or a text that reads as one; everything else is nowhere. */
function degrees(value: unknown): number {
  const isText = typeof value === 'string' && value.trim() !== '';
  return isText || typeof value === 'number' ? Number(value) : Number.NaN;
}

function pageLocale(): string | undefined {
  return (typeof globalThis.i18nLang === 'function' && globalThis.i18nLang()) || undefined;
}

function hourCycleOf(locale?: string): string {
  try {
    const resolved = new Intl.DateTimeFormat(locale, { hour: 'numeric' }).resolvedOptions();
    return resolved.hourCycle ?? (resolved.hour12 ? 'h12' : 'h23');
  } catch {
    return 'h23';
  }
}

function resolvedDeviceZone(): string {
  try {
    return new Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';
  } catch {
    return '';
  }
}

/** The zone's name, or the empty text when the platform refuses it. */
function usableZone(zone: string | null | undefined): string {
  if (!zone) return '';
  try {
    new Intl.DateTimeFormat('en', { timeZone: zone });
    return zone;
  } catch {
    return '';
  }
}

function clockMode(mode: string | null | undefined): ClockMode {
  return mode === '12' || mode === '24' ? mode : '';
}

function store(key: string, value: string): void {
  if (value) writeStored(key, value);
  else removeStored(key);
}
