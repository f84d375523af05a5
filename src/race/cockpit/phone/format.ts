import { wrap360 } from '#base/geo';
import type { Metric } from './metrics';

export const HUD_UNITS = ['knots', 'kmh', 'mph', 'ms'] as const;
export type SpeedUnit = (typeof HUD_UNITS)[number];

/** A number as the screen shows it, and the smaller unit beside it. */
export type Written = readonly [number: string, unit: string];

const PER_KNOT: Record<SpeedUnit, readonly [factor: number, label: string]> = {
  knots: [1, 'kn'],
  kmh: [1.852, 'km/h'],
  mph: [1.15078, 'mph'],
  ms: [0.514444, 'm/s'],
};
const POINTS = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'] as const;
const UNKNOWN: Written = ['—', ''];
/** Less heel than this, degrees, is an upright boat. */
const UPRIGHT = 0.5;

export function hudFmt(metric: Metric, value: number | null | undefined, unit: SpeedUnit = 'knots'): Written {
  if (typeof value !== 'number' || !Number.isFinite(value)) return UNKNOWN;
  switch (metric) {
    case 'speed':
    case 'wind':
    case 'max':
      return fmtSpeed(value, unit);
    case 'vmg':
      return fmtSpeed(value, unit, true);
    case 'heading':
      return [String(Math.round(wrap360(value))), '°'];
    case 'heel':
      return heel(value);
    case 'pitch':
      return [`${sign(value)}${Math.round(Math.abs(value))}`, '°'];
    case 'dist':
    case 'dtl':
      return value < 1000 ? [String(Math.round(value)), 'm'] : [(value / 1000).toFixed(2), 'km'];
    case 'time':
    case 'burn':
      return [minutes(value), ''];
  }
}

export function fmtSpeed(knots: number, unit: SpeedUnit, signed = false): Written {
  const [factor, label] = PER_KNOT[unit];
  const speed = knots * factor;
  if (!signed) return [tenths(speed), label];
  return [sign(speed) + tenths(Math.abs(speed)), label];
}

/** The nearest of the eight points of the compass. */
export function compass8(degrees: number | null | undefined): string {
  if (typeof degrees !== 'number' || !Number.isFinite(degrees)) return UNKNOWN[0];
  return POINTS[Math.round(wrap360(degrees) / 45) % POINTS.length]!;
}

/** A race clock's whole seconds, with hours when there are any. */
export function fmtClock(seconds: number): string {
  const total = Math.max(0, seconds);
  const hours = Math.floor(total / 3600);
  const rest = `${twoDigits(total % 60)}`;
  const min = Math.floor(total / 60) % 60;
  return hours ? `${hours}:${twoDigits(min)}:${rest}` : `${min}:${rest}`;
}

function heel(value: number): Written {
  const leaning = Math.abs(value);
  if (leaning < UPRIGHT) return ['0', '°'];
  return [String(Math.round(leaning)), value > 0 ? '° S' : '° P'];
}

function minutes(value: number): string {
  const total = Math.trunc(Math.abs(value));
  const minus = value < 0 && total > 0 ? '-' : '';
  return `${minus}${Math.floor(total / 60)}:${twoDigits(total % 60)}`;
}

/** Halves go up, which `toFixed` alone does not promise. */
function tenths(value: number): string {
  return (Math.round(value * 10) / 10).toFixed(1);
}

function sign(value: number): string {
  return value < 0 ? '-' : '+';
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}
