/*
 * Turns the player's preferences into texts that can be compared, and the differences between two
 * such states into statistics events. The caller keeps the earlier snapshot; nothing is stored
 * here.
 */
import type { GamePrefs } from '../prefs';

/** Choices whose new value is counted, and settings of which only the change is. */
const COUNTED = {
  sound: false,
  tilt: false,
  cam: false,
  layers: false,
  assist: true,
  level: true,
  ai: true,
  len: true,
  seq: true,
  mode: true,
  cls: true,
  venue: true,
  hull: true,
  accent: true,
  sail: false,
} satisfies Partial<Record<keyof GamePrefs, boolean>>;

type Counted = keyof typeof COUNTED;
export type Snapshot = Record<Counted, string>;

const KEYS = Object.keys(COUNTED) as Counted[];
const LONGEST_VALUE = 40;

export function snapshot(prefs: GamePrefs): Snapshot {
  // As JSON text, values of any type compare with `!==`, and a preference that is not set stays
  // undefined on both sides.
  return Object.fromEntries(KEYS.map((key) => [key, JSON.stringify(prefs[key])])) as Snapshot;
}

/** What changed since then, as events. */
export function changes(before: Snapshot, prefs: GamePrefs): [kind: string, fields: object][] {
  const now = snapshot(prefs);
  // A hull changed to "Red" gives a `pick` with the id "red"; a changed cam gives a `setting` for
  // "camera", without its value.
  return KEYS.filter((key) => now[key] !== before[key]).map((key) =>
    COUNTED[key]
      ? ['pick', { what: key, id: String(prefs[key]).toLowerCase().slice(0, LONGEST_VALUE) }]
      : ['setting', { what: key === 'cam' ? 'camera' : key }],
  );
}
