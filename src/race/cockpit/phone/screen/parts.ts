import type { Box, Pen } from './pen';

/** A strip across the whole screen. */
export interface Part {
  /** dp from the screen's top. */
  top: number;
  bottom: number;
  /** All that can change in it: the same text means the same picture. */
  shows: string;
  paint(pen: Pen): void;
  taps?: readonly Tap[];
}

/** Where a tap does something, dp. */
export interface Tap extends Box {
  id: string;
}

/** What stands on the screen, to paint only what has changed. */
export class Painted {
  private before: readonly Part[] = [];

  /** Whether anything had to be painted. */
  update(parts: readonly Part[], pen: Pen): boolean {
    const { before } = this;
    this.before = parts;
    const isSamePage =
      parts.length === before.length && parts.every((part, i) => isSamePlace(part, before[i]!));
    if (!isSamePage) pen.strip(0, pen.height, () => {});
    let isNew = !isSamePage;
    parts.forEach((part, i) => {
      if (isSamePage && part.shows === before[i]!.shows) return;
      pen.strip(part.top, part.bottom, () => part.paint(pen));
      isNew = true;
    });
    return isNew;
  }
}

function isSamePlace(a: Part, b: Part): boolean {
  return a.top === b.top && a.bottom === b.bottom;
}
