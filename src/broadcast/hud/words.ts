/*
 * Turns numbers and names into the short texts and scraps of markup that panels are put together
 * from. Names, colours and boat ids are escaped here; classes and markup handed to `cell` and
 * `row` go in as they are, so a caller must escape any raw text first.
 */
import { escapeHtml } from '#base/html';
import { kn } from '../race/speeds';

/** Long names end in "…". */
export function short(text: string | null | undefined, most = 16): string {
  // Counted by code points, so that no surrogate pair is cut in two. With 16 allowed, 17 letters
  // become the first 15 and "…".
  const whole = String(text ?? '');
  const letters = Array.from(whole);
  return letters.length <= most
    ? whole
    : `${letters
        .slice(0, most - 1)
        .join('')
        .trimEnd()}…`;
}

/** Minutes and seconds, to the nearest one. */
export function mmss(ms: number): string {
  // Rounded before it is split: 59,600 ms give 1:00, not 0:60.
  const seconds = Math.max(0, Math.round(ms / 1000));
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}

/** With hours once there are any. */
export function hms(ms: number): string {
  // Rounded down, unlike `mmss`: 59,999 ms are still 0:59.
  const seconds = Math.max(0, Math.floor(ms / 1000));
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return `${minutes}:${twoDigits(seconds % 60)}`;
  return `${Math.floor(minutes / 60)}:${twoDigits(minutes % 60)}:${twoDigits(seconds % 60)}`;
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}

/** Behind the winner. */
export function behind(seconds: number): string {
  return seconds < 60 ? `+${seconds.toFixed(1)} s` : `+${mmss(1000 * seconds)}`;
}

export function knots(mps: number): string {
  return kn(mps).toFixed(1);
}

export function chip(colour: string): string {
  return `<i class="bc-chip" style="background:${escapeHtml(colour)}"></i>`;
}

export function name(text: string | null | undefined, most: number): string {
  return `<span class="bc-nm">${escapeHtml(short(text, most))}</span>`;
}

/** A cell of a row; what goes in is markup. */
export function cell(classes: string, markup: string | number): string {
  return `<span class="${classes}">${markup}</span>`;
}

export function row(classes: string, markup: string, boat = ''): string {
  // Without a boat this is the empty string, and no attribute is written.
  const id = boat && ` data-id="${escapeHtml(boat)}"`;
  return `<div class="${classes}"${id}>${markup}</div>`;
}
