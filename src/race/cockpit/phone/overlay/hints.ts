import { readStored, writeStored } from '#base/storage';
import type { PhoneHud } from '../../phone';

/** Shares of the screen. */
export interface Spot {
  u: number;
  v: number;
  w: number;
  h: number;
}

interface Hint {
  key: string;
  /** How many of the screen's numbers it speaks of, from the top. */
  numbers: number;
}

export const HINTS: readonly Hint[] = [
  { key: 'ph_h1', numbers: 3 },
  { key: 'ph_h2', numbers: 1 },
  { key: 'ph_h3', numbers: 0 },
];

const STORE_KEY = 'ventrellorace.phoneHints.v1';
/** The ring round what a hint explains: how far it keeps from the screen's sides, and how far it is moved up, clear of
 *  the words; shares of the screen. */
const RING = { inset: 0.015, rise: 0.005 };

export function hintsSeen(): boolean {
  return Boolean(readStored(STORE_KEY));
}

export function rememberHints(): void {
  writeStored(STORE_KEY, '1');
}

/** The part of the screen that a hint speaks of; a race's clock above the numbers moves them. */
export function spotOf(hint: Hint, { targets }: Pick<PhoneHud, 'targets'>): Spot | null {
  const rows = targets.filter(({ id }) => id.startsWith('zoom:')).slice(0, hint.numbers);
  const last = rows.at(-1);
  if (!last) return null;
  const { y } = rows[0]!;
  return { u: RING.inset, v: y - RING.rise, w: 1 - 2 * RING.inset, h: last.y + last.h - y };
}
