import { wrap360 } from '#base/geo';
import type { ScenePoint } from '../types';

/** Angles to the true wind that boats sail, degrees. */
export const TWA_UP = 45;
export const TWA_DOWN = 150;

/** Hull lengths by model, metres. */
const HULL_M = { optimist: 2.3, ilca: 4.2, keelboat: 7 };
const ZONE_HULLS = 3;

/** Marks closer than this along the wind are not the ends of a beat, metres. */
const LEAST_BEAT = 60;

/** The grid's rungs for a near, a farther and any other camera, metres: how far apart, and up to what distance. */
const GRID_BANDS = {
  near: { spacing: 25, below: 130 },
  middle: { spacing: 50, below: 520 },
  far: { spacing: 100 },
};
/** How much farther or nearer than a band's edge the camera must be for the spacing to change. */
const GRID_STICKS = 0.12;

/** A boat that sails about across the wind, with a smaller cosine between the two, keeps the leg it had. */
const REACHING = 0.25;

const RADIANS = Math.PI / 180;

export type LegKind = 'up' | 'down';

export interface PlainPoint {
  x: number;
  z: number;
}

export interface Gap {
  leader: string;
  /** Metres that my boat is behind the leader, and ahead of the second boat. */
  gap: number;
  lead: number;
}

/** The scene's unit vector toward a bearing. */
export function bearingVec(bearing: number, result: ScenePoint = [0, 0]): ScenePoint {
  result[0] = Math.sin(bearing * RADIANS);
  result[1] = -Math.cos(bearing * RADIANS);
  return result;
}

/** Metres toward the wind. */
export function alongWind(twd: number, x: number, z: number): number {
  return x * Math.sin(twd * RADIANS) - z * Math.cos(twd * RADIANS);
}

export function hullLength(model: string): number {
  return Object.hasOwn(HULL_M, model) ? HULL_M[model as keyof typeof HULL_M] : HULL_M.ilca;
}

/** How far from a mark its zone reaches. */
export function zoneRadius(model: string): number {
  return ZONE_HULLS * hullLength(model);
}

/** Metres between rungs for a camera so far away; `before` is the spacing in use, 0 for none. */
export function gridSpacing(distance: number, before: number): number {
  const wanted = spacingAt(distance);
  if (!before || wanted === before) return wanted;
  const reluctant = distance * (wanted > before ? 1 - GRID_STICKS : 1 + GRID_STICKS);
  return spacingAt(reluctant) === before ? before : wanted;
}

/** The two bearings of the lines on which boats can just fetch a mark, seen from that mark. */
export function laylineBearings(
  twd: number,
  kind: LegKind,
  up = TWA_UP,
  down = TWA_DOWN,
  result: [number, number] = [0, 0],
): [number, number] {
  const middle = kind === 'down' ? twd : twd + 180;
  const spread = kind === 'down' ? 180 - down : up;
  result[0] = wrap360(middle - spread);
  result[1] = wrap360(middle + spread);
  return result;
}

/** The marks farthest to windward and to leeward, by their numbers. A mark alone counts as windward (the other is −1);
 *  null without marks, or when they lie side by side to the wind. */
export function windwardLeeward(
  marks: readonly PlainPoint[],
  twd: number,
  minSpan = LEAST_BEAT,
  result = { wi: 0, li: 0 },
): { wi: number; li: number } | null {
  if (!marks.length) return null;
  result.wi = result.li = 0;
  let most = -Infinity;
  let least = Infinity;
  for (let i = 0; i < marks.length; i++) {
    const along = alongWind(twd, marks[i]!.x, marks[i]!.z);
    if (along > most) result.wi = i;
    if (along < least) result.li = i;
    most = Math.max(most, along);
    least = Math.min(least, along);
  }
  if (marks.length === 1) result.li = -1;
  else if (most - least < minSpan) return null;
  return result;
}

/** Whether a boat sails upwind; `before` is the last answer, kept while it sails across the wind. */
export function legDirection(twd: number, heading: number, before = true): boolean {
  const towardWind = Math.cos((heading - twd) * RADIANS);
  return Math.abs(towardWind) > REACHING ? towardWind > 0 : before;
}

/** How boats lie along the wind; null when mine is alone or not among them. */
export function gapAlongWind(
  twd: number,
  points: readonly (PlainPoint & { id: string })[],
  myId: string | null,
  isUpwind = true,
): Gap | null {
  const scores = points
    .map(({ id, x, z }) => ({ id, score: alongWind(twd, x, z) * (isUpwind ? 1 : -1) }))
    .sort((a, b) => b.score - a.score);
  const mine = scores.find(({ id }) => id === myId);
  const [first, second] = scores;
  if (!mine || !first || !second) return null;
  return {
    leader: first.id,
    gap: first.score - mine.score,
    lead: mine === first ? mine.score - second.score : 0,
  };
}

function spacingAt(distance: number): number {
  const { near, middle, far } = GRID_BANDS;
  if (distance < near.below) return near.spacing;
  return distance < middle.below ? middle.spacing : far.spacing;
}
