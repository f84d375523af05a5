import { clamp } from '#base/numbers';
import { AROUND } from './floating';

/** Page pixels. */
export interface Rect {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** The video right of the map, or above it. */
export type SplitMode = 'beside' | 'above';

/** What the window is divided into. */
export interface SplitPanes {
  video: Rect;
  divider: Rect;
  /** The boat's numbers; null where there is no room for them. */
  stats: Rect | null;
  /** Where the page's controls stand. */
  map: Rect;
  /** What the map is drawn on: it may run on below the video. */
  canvas: Rect;
}

/** The window, the top bar's lower edge and the clip's height by its width. */
export interface SplitRoom {
  width: number;
  height: number;
  top: number;
  /** What an open sheet covers of the map beside the clip. */
  left: number;
  aspect: number;
}

const DIVIDER = 16;
/** Beside the clip, the page's bars need their width; above them, some water must be left. */
const LEAST_MAP = { beside: 300, above: 160 };
/** The boat's numbers stand above the map only where it keeps so much. */
const MAP_WITH_STATS = 240;
const LEAST_VIDEO_WIDTH = 240;
const LEAST_PICTURE = 60;
const LEAST_COLUMN = AROUND + 40;
const USUAL_SHARE = { beside: 0.58, above: 0.5 };
/** A share of 0 would count as no choice. */
const LEAST_SHARE = 0.01;
const LEAST_STATS = 140;
const STATS_STRIP = 112;
const WIDE = 900;
const SHORT = 500;

export function splitMode(width: number, height: number): SplitMode {
  return width > height && (width >= WIDE || height < SHORT) ? 'beside' : 'above';
}

/** `share`: the video's part of the window as the viewer chose it; null: as much as the clip needs. `hasStats`: the
 *  boat's numbers are wanted below the video. */
export function splitPanes(
  mode: SplitMode,
  room: SplitRoom,
  share: number | null,
  hasStats = false,
): SplitPanes {
  const divide = mode === 'beside' ? panesBeside : panesAbove;
  const panes = divide(room, share, hasStats);
  return hasStats && !panes.stats ? divide(room, share, false) : panes;
}

/** Whether the page's bars have their width beside both the clip and an open sheet. */
export function leavesMap({ map }: SplitPanes, { left }: SplitRoom): boolean {
  return !left || map.width - left >= LEAST_MAP.beside;
}

/** The share that brings the divider's middle under the pointer. */
export function shareAt(
  mode: SplitMode,
  { width, height, top, left }: SplitRoom,
  x: number,
  y: number,
): number {
  const share =
    mode === 'beside'
      ? (width - x - DIVIDER / 2) / Math.max(1, width - left)
      : (y - top - DIVIDER / 2) / Math.max(1, height - top);
  return clamp(share, LEAST_SHARE, 1 - LEAST_SHARE);
}

export function cleanShare(share: number): number | null {
  return share > 0 && share < 1 ? share : null;
}

function panesAbove(
  { width, height, top, aspect }: SplitRoom,
  share: number | null,
  hasStats: boolean,
): SplitPanes {
  const span = Math.max(0, height - top);
  const least = AROUND + LEAST_PICTURE;
  const most = Math.max(span / 2, span - DIVIDER - LEAST_MAP.above);
  const wanted = (share ?? USUAL_SHARE.above) * span;
  let tall = Math.round(clamp(wanted, Math.min(least, span / 2), most));
  const strip = hasStats ? STATS_STRIP : 0;
  if (share === null) {
    const needed = Math.max(least, AROUND + Math.round(width * aspect));
    tall = Math.min(Math.min(tall, needed) + strip, Math.floor(most));
  }
  const video = { left: 0, top, width, height: tall - strip };
  const below = top + tall + DIVIDER;
  const map = { left: 0, top: below, width, height: Math.max(0, height - below) };
  // Where the viewer has dragged the divider, the numbers take their room from the video, not from the map.
  const hasRoom = video.height >= least && (share !== null || map.height >= MAP_WITH_STATS);
  return {
    video,
    stats: strip && hasRoom ? { ...video, top: top + video.height, height: strip } : null,
    divider: { left: 0, top: top + tall, width, height: DIVIDER },
    map,
    canvas: map,
  };
}

function panesBeside(
  { width, height, top, left, aspect }: SplitRoom,
  share: number | null,
  hasStats: boolean,
): SplitPanes {
  const bottom = Math.max(height, top + LEAST_COLUMN);
  const free = width - left;
  const wanted = (share ?? USUAL_SHARE.beside) * free;
  const most = Math.max(free / 2, free - DIVIDER - LEAST_MAP.beside);
  const least = Math.min(LEAST_VIDEO_WIDTH, free / 2);
  let wide = Math.round(clamp(wanted, least, most));
  if (hasStats && share === null) {
    const roomy = Math.floor((bottom - top - LEAST_STATS - AROUND) / aspect);
    wide = Math.max(Math.round(least), Math.min(wide, roomy));
  }
  const mapWidth = width - wide - DIVIDER;
  const tall = Math.min(bottom - top, AROUND + Math.round(wide * aspect));
  const video = { left: mapWidth + DIVIDER, top, width: wide, height: tall };
  const map = { left: 0, top: 0, width: mapWidth, height };
  const band = { ...video, top: top + tall, height: bottom - top - tall };
  const divider = { left: mapWidth, top, width: DIVIDER, height: tall };
  if (hasStats && band.height >= LEAST_STATS) {
    return {
      video,
      stats: band,
      divider: { ...divider, height: bottom - top },
      map,
      canvas: map,
    };
  }
  return {
    video,
    stats: null,
    divider,
    map,
    canvas: { left: 0, top: 0, width, height },
  };
}
