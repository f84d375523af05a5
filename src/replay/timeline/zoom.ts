import { clamp } from '#base/numbers';
import type { Span } from '#base/span';
import { t } from '#texts/lang';

export type ZoomId = 'all' | '30m' | '5m' | '1m';

/** One window length that the timeline offers. */
export interface ZoomChoice {
  id: ZoomId;
  /** The window's length; null: the whole session. */
  ms: number | null;
  /** Asked at each use, so that it follows the page's language. */
  label(): string;
}

const MINUTE = 60_000;

/** From the longest window to the shortest. */
const ZOOMS: readonly ZoomChoice[] = [
  { id: 'all', ms: null, label: () => t('All') },
  minutes('30m', 30),
  minutes('5m', 5),
  minutes('1m', 1),
];

/** Shares of the window's length: where the playhead may stand in a still window, and how a new one is laid. */
const WINDOW = { left: 0.05, right: 0.95, pageReach: 0.5, pageLead: 0.1 };

export function zoomById(id: string): ZoomChoice {
  return ZOOMS.find((zoom) => zoom.id === id) ?? ZOOMS[0]!;
}

/** The choices that make sense for a session of this length. */
export function offeredZooms(start: number, end: number): ZoomChoice[] {
  return ZOOMS.filter(({ ms }) => ms === null || ms < end - start);
}

/** The next choice: 1 toward a shorter window, −1 toward a longer one. */
export function stepZoom(id: string, direction: 1 | -1, start: number, end: number): ZoomId {
  const offered = offeredZooms(start, end);
  const now = Math.max(
    0,
    offered.findIndex((zoom) => zoom.id === id),
  );
  return offered[clamp(now + direction, 0, offered.length - 1)]!.id;
}

export function clampJump(t: number, ms: number, start: number, end: number): number {
  return clamp(t + ms, start, end);
}

/**
 * The window to show for a playhead. It stands still while the playhead is well inside, turns a page when the
 * playhead runs out on the right, and otherwise centres on it. A window that need not move is `previous` itself.
 */
export function followWindow(
  previous: Span | null,
  t: number,
  length: number | null,
  start: number,
  end: number,
): Span {
  let from = start;
  let to = end;
  if (length !== null && length < end - start) {
    from = clamp(windowStart(previous, t, length), start, end - length);
    to = from + length;
  }
  return previous?.[0] === from && previous[1] === to ? previous : [from, to];
}

function windowStart(previous: Span | null, t: number, length: number): number {
  if (previous && Math.abs(previous[1] - previous[0] - length) <= 1) {
    const right = previous[0] + WINDOW.right * length;
    if (t >= previous[0] + WINDOW.left * length && t <= right) return previous[0];
    if (t > right && t - right <= WINDOW.pageReach * length) return t - WINDOW.pageLead * length;
  }
  return t - length / 2;
}

function minutes(id: ZoomId, n: number): ZoomChoice {
  return { id, ms: n * MINUTE, label: () => t('{n} min', { n }) };
}
