import { wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { KN } from '../physics';
import type { WindOptions } from '../types';

/**
 * The wind that a player chose for a race, and its short text "direction,knots,gusts,shifts", by which the
 * same wind is made again elsewhere.
 */
export interface WindChoice {
  /** Where the wind comes from, degrees; null: the venue's usual direction. */
  dir: number | null;
  kn: number;
  gust: Gustiness;
  shift: Shiftiness;
}

type Gustiness = 'calm' | 'normal' | 'gusty';
type Shiftiness = 'steady' | 'normal' | 'shifty';
type StrengthId = 'light' | 'medium' | 'fresh' | 'strong';

export const GUSTS: readonly Gustiness[] = ['calm', 'normal', 'gusty'];
export const SHIFTS: readonly Shiftiness[] = ['steady', 'normal', 'shifty'];

/** Named strengths, knots: the one set, and the range shown. */
export const STRENGTHS: readonly { id: StrengthId; kn: number; lo: number; hi: number }[] = [
  { id: 'light', kn: 5, lo: 4, hi: 6 },
  { id: 'medium', kn: 10, lo: 8, hi: 12 },
  { id: 'fresh', kn: 16, lo: 14, hi: 18 },
  { id: 'strong', kn: 22, lo: 20, hi: 25 },
];

const LEAST_KN = 2;
const MOST_KN = 30;
const GRAMMAR = /^(u|\d{1,3}),(\d{1,2}),([cng]),([snx])$/;
const GUST_LETTERS = { calm: 'c', normal: 'n', gusty: 'g' };
const SHIFT_LETTERS = { steady: 's', normal: 'n', shifty: 'x' };
const GUST_FACTORS = { calm: 0.35, normal: 1, gusty: 1.6 };
const SHIFT_FACTORS = { steady: 0.3, normal: 1, shifty: 1.7 };
/** Knots at which the Beaufort forces from 1 begin. */
const BEAUFORT_KN = [1, 4, 7, 11, 17, 22, 28, 34, 41, 48, 56, 64];

/** Null for anything that is not a wind's text. */
export function parseWind(text: unknown): WindChoice | null {
  const match = typeof text === 'string' ? GRAMMAR.exec(text.trim()) : null;
  if (!match) return null;
  const [, dir, kn, gust, shift] = match;
  return {
    dir: dir === 'u' ? null : Number(dir) % 360,
    kn: clamp(Number(kn), LEAST_KN, MOST_KN),
    gust: GUSTS.find((name) => GUST_LETTERS[name] === gust) ?? 'normal',
    shift: SHIFTS.find((name) => SHIFT_LETTERS[name] === shift) ?? 'normal',
  };
}

/** The one text of a wind, so that equal winds have equal texts. */
export function formatWind(choice: WindChoice | null | undefined): string | null {
  if (!choice) return null;
  const dir = choice.dir === null ? 'u' : Math.round(wrap360(choice.dir)) % 360;
  const kn = Math.round(clamp(choice.kn, LEAST_KN, MOST_KN));
  return [dir, kn, GUST_LETTERS[choice.gust] ?? 'n', SHIFT_LETTERS[choice.shift] ?? 'n'].join();
}

/** No choice leaves everything to the race's seed. */
export function toWindOpts(choice: WindChoice | null | undefined): WindOptions {
  if (!choice) return {};
  return {
    twd: choice.dir ?? undefined,
    tws: choice.kn * KN,
    gustK: GUST_FACTORS[choice.gust] ?? 1,
    shiftK: SHIFT_FACTORS[choice.shift] ?? 1,
  };
}

/** What a ghost's key ends in, so that every wind has ghosts of its own. */
export function windKey(text: string | null | undefined): string {
  return text ? `|w${text}` : '';
}

export function strengthOf(kn: number): StrengthId {
  if (kn <= 7) return 'light';
  if (kn <= 13) return 'medium';
  return kn <= 19 ? 'fresh' : 'strong';
}

export function beaufort(kn: number): number {
  return BEAUFORT_KN.filter((from) => kn >= from).length;
}
