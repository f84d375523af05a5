import { clamp } from '#base/numbers';

/** Page pixels. */
export interface Place {
  left: number;
  top: number;
}

/** The window, and what the player keeps clear of. */
export interface Room {
  width: number;
  height: number;
  /** The top bar's lower edge. */
  top: number;
  /** The bottom bars' upper edge. */
  bottom: number;
}

/** What the viewer chose; null where nothing was. */
export interface Chosen {
  width: number | null;
  place: Place | null;
  isExpanded: boolean;
}

export interface Box extends Place {
  width: number;
  /** The picture's. */
  height: number;
}

export type Corner = 'nw' | 'se';

/** Head and bar around the picture, as the style has them. */
export const AROUND = 38 + 44;
const MARGIN = 8;
/** A player that was dragged may stand this near to the window's edge. */
const EDGE = 4;
const NARROW = 600;
const USUAL_WIDTH = 320;
const LEAST_WIDTH = 240;
/** As narrow as it gets between the bars of a phone on its side. */
const LOW_WIDTH = 190;
const EXPANDED = 0.7;
/** Below a player as wide as a phone the boat needs so much. */
const LEAST_BELOW = 140;

/** `aspect` is the picture's height by its width. */
export function floatingBox(room: Room, aspect: number, chosen: Chosen): Box {
  const width = widthIn(room, aspect, chosen);
  const height = Math.round(width * aspect);
  const total = height + AROUND;
  const { left, top } = chosen.place ?? placeIn(room, width, total, chosen.isExpanded);
  return {
    width,
    height,
    left: clamp(left, EDGE, Math.max(EDGE, room.width - width - EDGE)),
    top: clamp(top, EDGE, Math.max(EDGE, room.height - total - EDGE)),
  };
}

/** The box after one of its corners was dragged sideways by `dx`; the opposite corner stays. */
export function resizeFrom(start: Box, corner: Corner, dx: number, room: Room): Box {
  const aspect = start.height / start.width;
  const width = clampWidth(start.width + (corner === 'se' ? dx : -dx), aspect, room);
  const height = Math.round(width * aspect);
  if (corner === 'se') return { ...start, width, height };
  return { width, height, left: start.left + start.width - width, top: start.top + start.height - height };
}

/** As wide as is wanted and the window allows, with all of the player in it. */
export function clampWidth(wanted: number, aspect: number, { width, height }: Room): number {
  const most = Math.min(width - 2 * MARGIN, (height - 2 * MARGIN - AROUND) / aspect);
  return Math.round(clamp(wanted, LEAST_WIDTH, Math.max(LEAST_WIDTH, most)));
}

function widthIn(room: Room, aspect: number, { width, isExpanded }: Chosen): number {
  if (width !== null && !isExpanded) return clampWidth(width, aspect, room);
  // Between the bars, as far as a low window has room there.
  const byRoom = Math.round((room.bottom - room.top - AROUND - MARGIN) / aspect);
  if (room.width < NARROW) {
    const wide = room.width - 2 * MARGIN;
    const below = room.bottom - room.top - 2 * MARGIN - AROUND - wide * aspect;
    return isExpanded || below >= LEAST_BELOW ? wide : clamp(byRoom, LOW_WIDTH, LEAST_WIDTH);
  }
  if (!isExpanded) return clamp(byRoom, LOW_WIDTH, USUAL_WIDTH);
  const byHeight = Math.round((EXPANDED * room.height - AROUND) / aspect);
  return Math.max(LEAST_WIDTH, Math.min(Math.round(EXPANDED * room.width), byHeight));
}

function placeIn(room: Room, width: number, height: number, isExpanded: boolean): Place {
  if (room.width < NARROW) return { left: room.width - width - MARGIN, top: room.top + MARGIN };
  if (isExpanded) {
    return { left: Math.round((room.width - width) / 2), top: Math.round((room.height - height) / 2) };
  }
  const top = Math.max(room.top, room.bottom - height - MARGIN);
  return { top, left: room.width - width - MARGIN };
}
