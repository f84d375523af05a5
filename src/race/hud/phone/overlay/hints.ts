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
/** Between a number and the ring around it, and of the ring from the screen's sides. */
const INSET = { u: 0.015, v: 0.003 };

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
  const v = rows[0]!.y + INSET.v;
  return { u: INSET.u, v, w: 1 - 2 * INSET.u, h: last.y + last.h - INSET.v - v };
}
