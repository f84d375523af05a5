/** Positions, angles and track geometry that every page agrees on. Scene metres: x east, z south. */

export interface Projector {
  lat0: number;
  lon0: number;
  toXZ(lat: number, lon: number): [x: number, z: number];
  toLatLon(x: number, z: number): [lat: number, lon: number];
}

/** Mean Earth radius, m. */
const EARTH_RADIUS = 6371008.8;
const RADIANS = Math.PI / 180;

/** Equirectangular about the origin's latitude; longitudes are not wrapped at ±180°. */
export function makeProjector(lat0: number, lon0: number): Projector {
  const zPerDegree = EARTH_RADIUS * RADIANS;
  const xPerDegree = zPerDegree * Math.cos(lat0 * RADIANS);
  return {
    lat0,
    lon0,
    toXZ: (lat, lon) => [(lon - lon0) * xPerDegree, (lat0 - lat) * zPerDegree],
    toLatLon: (x, z) => [lat0 - z / zPerDegree, lon0 + x / xPerDegree],
  };
}

/** The shortest turn from a to b, degrees in [−180, 180), clockwise positive. */
export function angDiff(a: number, b: number): number {
  return ((b - a + 540) % 360) - 180;
}

export function wrap360(degrees: number): number {
  return ((degrees % 360) + 360) % 360;
}

export function clamp(value: number, low: number, high: number): number {
  return Math.max(low, Math.min(high, value));
}

export type UnitKind = 'kn' | 'ms' | 'kmh';

export interface Units {
  kind: UnitKind;
  speedUnit: string;
  /** m/s as text in the unit, without the unit. */
  speed(mps: number): string;
  /** Metres as text with its unit, m or km. */
  dist(metres: number): string;
}

const SPEED_UNITS: Record<UnitKind, { label: string; perMps: number }> = {
  kn: { label: 'kn', perMps: 1.943844 },
  ms: { label: 'm/s', perMps: 1 },
  kmh: { label: 'km/h', perMps: 3.6 },
};

/** What one m/s is in the unit of a setting. */
export function speedFactor(setting?: string | null): number {
  return SPEED_UNITS[unitKind(setting)].perMps;
}

/** Knots, unless the setting says otherwise. */
function unitKind(setting?: string | null): UnitKind {
  return setting === 'ms' || setting === 'kmh' ? setting : 'kn';
}

export function makeUnits(setting?: string | null): Units {
  const kind = unitKind(setting);
  const { label, perMps } = SPEED_UNITS[kind];
  return {
    kind,
    speedUnit: label,
    speed: (mps) => (mps * perMps).toFixed(1),
    dist: (metres) => (metres < 999.5 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(1)} km`),
  };
}

/** Tail grid, ms: slot i of a session is the moment start + i × TAIL_STEP. */
export const TAIL_STEP = 1000;
/** Slots that the fine head covers behind a boat. */
export const HEAD_S = 120;
/** Head points per slot. */
export const HEAD_SUB = 8;
export const HEAD_STEP = TAIL_STEP / HEAD_SUB;
/** Head points kept for a boat: the grid points and, last, the live point at the boat itself. */
export const HEAD_N = (HEAD_S + 1) * HEAD_SUB + 2;

/** First and last slot of the drawn tail; `mode` is minutes or "all". */
export function tailRange(mode: string, t: number, t0: number, tEnd: number): [first: number, last: number] {
  const slots = Math.max(2, Math.ceil((tEnd - t0) / TAIL_STEP) + 2);
  const last = clamp(Math.floor((t - t0) / TAIL_STEP), 0, slots - 2);
  if (mode === 'all') return [0, last];
  const length = Math.round(((Number(mode) || 0) * 60000) / TAIL_STEP);
  return [Math.max(0, last - length), last];
}

/** The slot where the ribbon ends and the fine head begins. */
export function headSlot(first: number, last: number): number {
  return Math.max(first, last - HEAD_S);
}

/** Index of the last head grid point at or before t; negative while t is before the head. */
export function headFixed(t: number, t0: number, headStart: number): number {
  return Math.min(HEAD_N - 2, Math.floor((t - (t0 + headStart * TAIL_STEP)) / HEAD_STEP));
}

/** How far the head's buffer moves back when its start slot moves on, and how many points stay valid. */
export function headShift(from: number, count: number, headStart: number): { d: number; keep: number } {
  const d = (headStart - from) * HEAD_SUB;
  if (from >= 0 && d > 0 && d < count) return { d, keep: count - d };
  return { d: 0, keep: from === headStart ? count : 0 };
}

export type Span = [from: number, to: number];

/** A looped span as an address gives it, or null when it is not one inside the session. */
export function validSpan(t0: unknown, t1: unknown, start: number, end: number): Span | null {
  const from = finiteNumber(t0);
  const to = finiteNumber(t1);
  return from !== null && to !== null && from < to && from >= start && to <= end ? [from, to] : null;
}

/** Keeps a moment inside the looped span; moments before the span are left alone. */
export function loopSpan(t: number, span: Span | null | undefined): number {
  if (!span || t < span[1]) return t;
  return span[0] + ((t - span[1]) % Math.max(1, span[1] - span[0]));
}

/** A server's or an address's number: null for nothing, an empty text or anything not finite. */
export function finiteNumber(value: unknown): number | null {
  if (typeof value !== 'number' && (typeof value !== 'string' || value.trim() === '')) return null;
  const number = Number(value);
  return Number.isFinite(number) ? number : null;
}

export interface TrackHit {
  /** ms */
  t: number;
  /** px */
  d: number;
  x: number;
  y: number;
}

/** The place of a drawn track nearest to a tap. `points` is flat: x px, y px, t ms; a NaN x breaks the line. */
export function nearestOnTrack(
  points: ArrayLike<number>,
  tapX: number,
  tapY: number,
  maxPx: number,
): TrackHit | null {
  let best = maxPx * maxPx;
  let hit: TrackHit | null = null;
  for (let i = 0; i + 2 < points.length; i += 3) {
    const x = points[i]!;
    const y = points[i + 1]!;
    const t = points[i + 2]!;
    if (Number.isNaN(x)) continue;
    const toPoint = (x - tapX) ** 2 + (y - tapY) ** 2;
    if (toPoint <= best) {
      best = toPoint;
      hit = { t, d: 0, x, y };
    }
    if (i + 5 >= points.length) break;
    const dx = points[i + 3]! - x;
    const dy = points[i + 4]! - y;
    const length2 = dx * dx + dy * dy;
    if (!(length2 > 0)) continue;
    const f = clamp(((tapX - x) * dx + (tapY - y) * dy) / length2, 0, 1);
    const footX = x + dx * f;
    const footY = y + dy * f;
    const toFoot = (footX - tapX) ** 2 + (footY - tapY) ** 2;
    if (toFoot < best) {
      best = toFoot;
      hit = { t: t + (points[i + 5]! - t) * f, d: 0, x: footX, y: footY };
    }
  }
  if (hit) hit.d = Math.sqrt(best);
  return hit;
}

/** A moment's distance from now: "+0:40", "−1:02:05". */
export function fmtOffset(ms: number): string {
  const total = Math.round(Math.abs(ms) / 1000);
  const hours = Math.floor(total / 3600);
  const minutes = Math.floor((total % 3600) / 60);
  const seconds = String(total % 60).padStart(2, '0');
  const sign = ms < 0 ? '−' : '+';
  return hours > 0
    ? `${sign}${hours}:${String(minutes).padStart(2, '0')}:${seconds}`
    : `${sign}${minutes}:${seconds}`;
}
