import { isRecord, list, oneOf, text, whole } from '#base/checks';
import { readStored, writeStored } from '#base/storage';
import { CLASS_IDS } from '#race/sim/classes';
import { type TimeOfDay, TODS } from '#race/sim/timeofday';
import type { AiLevel, Assist, ClassId, RaceFormat, RigKey } from '#race/sim/types';
import { formatWind, parseWind } from '#race/sim/wind';
import { isLangId, type LangId } from '#texts/languages';

/** Every choice of the player's. One record for the page's life, changed in place. */
export interface GamePrefs {
  mode: GameMode;
  cls: ClassId;
  venue: string;
  /** Computer sailors, 0 to 9. */
  ai: number;
  level: AiLevel;
  len: RaceFormat;
  /** Of a full race. */
  laps: 1 | 2;
  /** Seconds of the start sequence. */
  seq: 30 | 60;
  assist: Assist;
  hull: string;
  accent: string;
  /** Up to four digits. */
  sail: string;
  /** Letters of a country, or none. */
  nation: string;
  rig: RigKey;
  layers: RaceLayerId[];
  /** The phone on the boat. */
  phone: boolean;
  /** Hiking by tilting the phone. */
  tilt: boolean;
  cam: CameraId;
  ghostBest: boolean;
  ghostLast: boolean;
  sound: boolean;
  /** The player chose the sound. */
  soundSet?: boolean;
  lang?: LangId;
  /** The first race's lesson is over. */
  learned?: boolean;
  /** Races started on this device. */
  races?: number;
  /** The player's own word on the guide arrow, per way of steering. */
  guideBy?: Partial<Record<Assist, boolean>>;
  /** The sail lens; on unless false. */
  lens?: boolean;
  markCardNever?: boolean;
  /** The player's own wind, as its text; null leaves it to the race's seed. */
  wind: string | null;
  tod: TimeOfDay | null;
}

const MODES = ['daily', 'custom', 'free', 'starts'] as const;
export type GameMode = (typeof MODES)[number];
export const LAYERS = ['grid', 'lay', 'zone', 'line', 'wind', 'shadow'] as const;
export type RaceLayerId = (typeof LAYERS)[number];
export const CAMERAS = ['chase', 'helm', 'top', 'free'] as const;
type CameraId = (typeof CAMERAS)[number];

export const PREFS_KEY = 'ventrellorace.prefs.v1';

const DEFAULTS: Readonly<GamePrefs> = {
  mode: 'daily',
  cls: 'optimist',
  venue: 'trakai',
  ai: 5,
  level: 'easy',
  len: 'quick',
  laps: 1,
  seq: 30,
  assist: 'easy',
  hull: '#ffffff',
  accent: '#ff5b2e',
  sail: '7',
  nation: '',
  rig: 'ilca7',
  layers: [...LAYERS],
  phone: true,
  tilt: false,
  cam: 'chase',
  ghostBest: true,
  ghostLast: false,
  sound: false,
  wind: null,
  tod: null,
};

const flag = (value: unknown) => typeof value === 'boolean';
const count = whole(0, Number.MAX_SAFE_INTEGER);
const colour = text(/^#[\da-f]{6}$/i);

/** What each field can hold: storage and saved games are written by other versions and other hands, too. */
const CHECKS: Readonly<Record<keyof GamePrefs, (value: unknown) => boolean>> = {
  mode: oneOf(...MODES),
  cls: oneOf(...CLASS_IDS),
  venue: text(/./),
  ai: whole(0, 9),
  level: oneOf('easy', 'medium', 'hard'),
  len: oneOf('quick', 'full'),
  laps: oneOf(1, 2),
  seq: oneOf(30, 60),
  assist: oneOf('easy', 'sailor'),
  hull: colour,
  accent: colour,
  sail: text(/^\d{1,4}$/),
  nation: text(/^([A-Z]{3})?$/),
  rig: oneOf('ilca7', 'ilca6', 'ilca4'),
  layers: list(oneOf(...LAYERS)),
  phone: flag,
  tilt: flag,
  cam: oneOf(...CAMERAS),
  ghostBest: flag,
  ghostLast: flag,
  sound: flag,
  soundSet: flag,
  lang: isLangId,
  learned: flag,
  races: count,
  guideBy: (value) => isRecord(value) && Object.values(value).every(flag),
  lens: flag,
  markCardNever: flag,
  wind: (value) => value === null || parseWind(value) !== null,
  tod: (value) => value === null || oneOf(...TODS)(value),
};

export interface StoredPrefs {
  prefs: GamePrefs;
  /** Nothing was kept of an earlier visit. */
  isFirstVisit: boolean;
}

/** The player's choices: the defaults, then what is stored, then what the address says. Writes nothing. */
export function loadPrefs(keys: URLSearchParams): StoredPrefs {
  const { seen, ...stored } = readRecord();
  const isFirstVisit = seen !== true;
  const prefs: GamePrefs = { ...structuredClone(DEFAULTS), ...soundPrefs(stored) };
  if (isFirstVisit) prefs.assist = 'easy';
  if (keys.get('app') === '1' && !prefs.soundSet) prefs.sound = true;
  applyAddress(prefs, keys);
  return { prefs, isFirstVisit };
}

export function storePrefs(prefs: GamePrefs): void {
  writeStored(PREFS_KEY, JSON.stringify({ ...prefs, seen: true }));
}

/** The valid fields of a record from anywhere. Fields that this version does not know are kept for those that do. */
export function soundPrefs(record: unknown): Partial<GamePrefs> {
  if (!isRecord(record)) return {};
  return Object.fromEntries(
    Object.entries(record).filter(
      ([key, value]) => !Object.hasOwn(CHECKS, key) || CHECKS[key as keyof GamePrefs](value),
    ),
  );
}

function readRecord(): Record<string, unknown> {
  try {
    const record: unknown = JSON.parse(readStored(PREFS_KEY) ?? '');
    return isRecord(record) ? record : {};
  } catch {
    return {};
  }
}

/** Takes over the choices that the page's address makes, by the names they have there; invalid ones are ignored. */
function applyAddress(prefs: GamePrefs, keys: URLSearchParams): void {
  take(prefs, 'mode', keys.get('mode'));
  if (keys.has('wind')) {
    prefs.wind = formatWind(parseWind(keys.get('wind')));
    if (prefs.wind && prefs.mode === 'daily' && !keys.has('mode')) prefs.mode = 'custom';
  }
  take(prefs, 'tod', keys.get('tod'));
  take(prefs, 'cls', keys.get('boat'));
  take(prefs, 'venue', keys.get('venue'));
  take(prefs, 'ai', numberIn(keys.get('ai')));
  take(prefs, 'level', keys.get('level'));
  take(prefs, 'len', keys.get('len'));
  if (take(prefs, 'laps', numberIn(keys.get('laps'))) && !keys.has('len')) prefs.len = 'full';
  take(prefs, 'seq', numberIn(keys.get('seq')));
  take(prefs, 'assist', keys.get('assist'));
  take(prefs, 'cam', keys.get('cam'));
  const layers = keys.get('layers')?.split(',');
  if (layers) prefs.layers = layers.filter((id): id is RaceLayerId => LAYERS.includes(id as RaceLayerId));
}

function take<Key extends keyof GamePrefs>(prefs: GamePrefs, key: Key, value: unknown): boolean {
  const isSound = value !== null && CHECKS[key](value);
  if (isSound) prefs[key] = value as GamePrefs[Key];
  return isSound;
}

function numberIn(value: string | null): number | null {
  return value !== null && /^(0|[1-9]\d*)$/.test(value) ? Number(value) : null;
}
