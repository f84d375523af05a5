import { readStored, removeStored, writeStored } from '#base/storage';

/** A piece's top-left corner in shares of the window, so that it also fits a turned phone. */
export interface Place {
  fx: number;
  fy: number;
}

const HINT_KEY = 'ventrellorace.draghint.v1';

export function readPlace(key: string): Place | null {
  try {
    const { fx, fy } = JSON.parse(readStored(key) ?? 'null') ?? {};
    return Number.isFinite(fx) && Number.isFinite(fy) ? { fx, fy } : null;
  } catch {
    return null;
  }
}

export function keepPlace(key: string, place: Place | null): void {
  if (place) writeStored(key, JSON.stringify(place));
  else removeStored(key);
}

/** True once on a device, for whichever piece asks first; never where nothing can be remembered. */
export function isFirstHint(): boolean {
  return readStored(HINT_KEY) === null && writeStored(HINT_KEY, '1');
}
