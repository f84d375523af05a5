import { clamp } from '#base/numbers';
import type { ScenePoint } from '../types';

/** Metres along the picture's shorter side: at least this much when boats sit close together, and this much around a
 *  boat that is alone. */
const MIN_SPAN = 500;
const SOLO_SPAN = 800;
/** Metres: no framing takes in more, however far apart the boats are. */
const MAX_SPAN = 6000;

/** What may lie outside the box at either end of either axis, as a share of the points. */
const TRIMMED = 0.02;
/** Boats farther than this from all others, metres, are apart from them, and strays if the others are so many times
 *  as many. */
const STRAY = { metres: SOLO_SPAN, outnumbered: 3 };
/** Boats never stand at the picture's very edge: their names need room, too. */
const MARGIN = 1.15;

export interface FrameRequest {
  boats: readonly ScenePoint[];
  /** Where boats were at any time; stands in while none is to be seen. */
  track: readonly ScenePoint[];
  /** The boat that the map keeps in its middle. */
  me: ScenePoint | null;
  /** The free part of the picture, CSS px. */
  w: number;
  h: number;
  /** Metres a px. */
  minMpp: number;
  maxMpp: number;
}

/** The zoom, and the scene point for the middle of the free part. */
interface MapFrame {
  mpp: number;
  cx: number;
  cz: number;
}

/** The picture that says most about a fleet: all boats that sail together, whatever lies ashore miles away. */
export function frameBoats({ boats, track, me, w, h, minMpp, maxMpp }: FrameRequest): MapFrame {
  const together = boats.length ? withoutStrays(me ? withinSight(boats, me) : boats) : track;
  const [west, north, east, south] = robustBox(together) ?? robustBox([me ?? [0, 0]])!;
  const x = axis(west, east, middle(together, 0), me?.[0]);
  const z = axis(north, south, middle(together, 1), me?.[1]);
  const least = together.length > 1 ? MIN_SPAN : SOLO_SPAN;
  const mpp = Math.max((x.span * MARGIN) / w, (z.span * MARGIN) / h, least / Math.min(w, h));
  return { mpp: clamp(mpp, minMpp, maxMpp), cx: x.centre, cz: z.centre };
}

/** [west, north, east, south] around nearly all points. */
export function robustBox(
  points: readonly ScenePoint[],
): [west: number, north: number, east: number, south: number] | null {
  if (!points.length) return null;
  const xs = sorted(points, 0);
  const zs = sorted(points, 1);
  return [at(xs, TRIMMED), at(zs, TRIMMED), at(xs, 1 - TRIMMED), at(zs, 1 - TRIMMED)];
}

/** What to show of one axis. Around my boat as much as reaches the farther end; of a fleet spread too far, the part
 *  where most of it is. */
function axis(from: number, to: number, most: number, mine?: number): { centre: number; span: number } {
  if (mine !== undefined) {
    const reach = Math.max(Math.abs(from - mine), Math.abs(to - mine));
    return { centre: mine, span: Math.min(MAX_SPAN, 2 * reach) };
  }
  const span = Math.min(MAX_SPAN, to - from);
  return { centre: clamp(most, from + span / 2, to - span / 2), span };
}

/** What a picture around my boat can take in. */
function withinSight(boats: readonly ScenePoint[], [x, z]: ScenePoint): readonly ScenePoint[] {
  return boats.filter((boat) => Math.max(Math.abs(boat[0] - x), Math.abs(boat[1] - z)) <= MAX_SPAN / 2);
}

/** All groups of boats, except those that are tiny beside the largest one. */
function withoutStrays(boats: readonly ScenePoint[]): readonly ScenePoint[] {
  const companies = companiesOf(boats);
  const largest = Math.max(...companies.map(({ length }) => length));
  return companies.filter(({ length }) => length * STRAY.outnumbered > largest).flat();
}

/** Boats in one company can be reached from one another in short hops. */
function companiesOf(boats: readonly ScenePoint[]): ScenePoint[][] {
  const left = new Set(boats);
  const companies: ScenePoint[][] = [];
  for (const first of left) {
    const company = [first];
    left.delete(first);
    // Grows while it is walked through.
    for (const [x, z] of company) {
      for (const other of left) {
        if (Math.hypot(other[0] - x, other[1] - z) > STRAY.metres) continue;
        company.push(other);
        left.delete(other);
      }
    }
    companies.push(company);
  }
  return companies;
}

function middle(points: readonly ScenePoint[], part: 0 | 1): number {
  return points.length ? at(sorted(points, part), 0.5) : 0;
}

function sorted(points: readonly ScenePoint[], part: 0 | 1): Float64Array {
  return Float64Array.from(points, (point) => point[part]).sort();
}

function at(values: Float64Array, share: number): number {
  return values[clamp(Math.round(share * (values.length - 1)), 0, values.length - 1)]!;
}
