/** Where the sun stood at a moment and place, and the light it makes. Pure arithmetic. */

import { clamp } from '#base/numbers';

export interface SunPosition {
  /** Degrees clockwise from true north, 0 to 360. */
  azimuthDeg: number;
  /** Degrees above the horizon as seen, refraction included. */
  elevationDeg: number;
  declinationDeg: number;
}

/** Components 0 to 1: a colour as written on the screen (sRGB), or a direction in scene axes. */
export type Triple = [number, number, number];

export interface Lighting {
  zenith: Triple;
  horizon: Triple;
  /** The horizon toward the sun. */
  glow: Triple;
  /** The sun's disc and its light. */
  sun: Triple;
  /** The water's body. */
  water: Triple;
  /** Intensity of the sun's light. */
  sunI: number;
  /** Strength of the sky's light. */
  amb: number;
}

const COLOURS = ['zenith', 'horizon', 'glow', 'sun', 'water'] as const;
const DEG = Math.PI / 180;
const DAY_MS = 86_400_000;
const JULIAN_DAY_1970 = 2_440_587.5;
const JULIAN_DAY_2000 = 2_451_545;
const LOWEST_KEY = -12;

/** The light by sun elevation (degrees), rising: night, twilight, golden hour, high sun. */
export const KEYS: readonly (Lighting & { el: number })[] = [
  {
    el: LOWEST_KEY,
    zenith: [0.03, 0.05, 0.12],
    horizon: [0.08, 0.1, 0.19],
    glow: [0.1, 0.11, 0.22],
    sun: [0.35, 0.4, 0.6],
    water: [0.03, 0.06, 0.11],
    sunI: 0.25,
    amb: 0.3,
  },
  {
    el: -3,
    zenith: [0.13, 0.2, 0.4],
    horizon: [0.48, 0.4, 0.48],
    glow: [0.92, 0.48, 0.3],
    sun: [0.95, 0.5, 0.35],
    water: [0.06, 0.11, 0.19],
    sunI: 0.55,
    amb: 0.45,
  },
  {
    el: 3,
    zenith: [0.22, 0.38, 0.66],
    horizon: [0.8, 0.66, 0.58],
    glow: [1, 0.62, 0.3],
    sun: [1, 0.62, 0.34],
    water: [0.07, 0.17, 0.27],
    sunI: 1.5,
    amb: 0.6,
  },
  {
    el: 12,
    zenith: [0.24, 0.46, 0.8],
    horizon: [0.74, 0.8, 0.86],
    glow: [1, 0.84, 0.62],
    sun: [1, 0.86, 0.66],
    water: [0.06, 0.22, 0.33],
    sunI: 2.4,
    amb: 0.8,
  },
  {
    el: 30,
    zenith: [0.19, 0.44, 0.83],
    horizon: [0.68, 0.82, 0.93],
    glow: [0.86, 0.9, 0.92],
    sun: [1, 0.96, 0.88],
    water: [0.05, 0.25, 0.37],
    sunI: 2.8,
    amb: 0.9,
  },
  {
    el: 90,
    zenith: [0.15, 0.4, 0.82],
    horizon: [0.64, 0.8, 0.94],
    glow: [0.7, 0.84, 0.95],
    sun: [1, 0.98, 0.95],
    water: [0.05, 0.27, 0.4],
    sunI: 3,
    amb: 1,
  },
];

/** The sun seen from a place (degrees north and east) at an instant, by NOAA's solar calculator. */
export function sunPosition(
  epochMs: number,
  latDeg: number,
  lonDeg: number,
  result: SunPosition = { azimuthDeg: 0, elevationDeg: 0, declinationDeg: 0 },
): SunPosition {
  const centuries = (epochMs / DAY_MS + JULIAN_DAY_1970 - JULIAN_DAY_2000) / 36525;
  const meanLongitude = (280.46646 + centuries * (36000.76983 + 0.0003032 * centuries)) % 360;
  const anomaly = 357.52911 + centuries * (35999.05029 - 0.0001537 * centuries);
  const ascendingNode = 125.04 - 1934.136 * centuries;
  const obliquity = obliquityAt(centuries) + 0.00256 * cos(ascendingNode);
  const longitude =
    meanLongitude + equationOfCentre(centuries, anomaly) - 0.00569 - 0.00478 * sin(ascendingNode);
  const declination = Math.asin(sin(obliquity) * sin(longitude)) / DEG;

  const utcMinutes = positiveModulo(epochMs, DAY_MS) / 60_000;
  const solarMinutes = positiveModulo(
    utcMinutes + equationOfTime(centuries, meanLongitude, anomaly, obliquity) + 4 * lonDeg,
    1440,
  );
  const hourAngle = solarMinutes / 4 - 180;
  const zenith =
    Math.acos(
      clamp(sin(latDeg) * sin(declination) + cos(latDeg) * cos(declination) * cos(hourAngle), -1, 1),
    ) / DEG;

  const elevation = 90 - zenith;
  result.azimuthDeg = azimuthOf(latDeg, declination, hourAngle, zenith);
  result.elevationDeg = elevation + refraction(elevation);
  result.declinationDeg = declination;
  return result;
}

/** How much the air lifts the sun, in degrees, for its true elevation in degrees. */
export function refraction(el: number): number {
  return refractionArcseconds(el) / 3600;
}

/** The unit vector toward the sun: x east, y up, z south. */
export function sunDirection(azimuthDeg: number, elevationDeg: number, result: Triple = [0, 0, 0]): Triple {
  result[0] = cos(elevationDeg) * sin(azimuthDeg);
  result[1] = sin(elevationDeg);
  result[2] = -cos(elevationDeg) * cos(azimuthDeg);
  return result;
}

/** The light for a sun elevation in degrees, mixed from the two neighbouring keys. */
export function lightingFor(elevationDeg: number, result: Lighting = newLighting()): Lighting {
  const elevation = clamp(elevationDeg, LOWEST_KEY, 90);
  let upperIndex = 1;
  while (upperIndex < KEYS.length - 1 && KEYS[upperIndex]!.el < elevation) upperIndex++;
  const lower = KEYS[upperIndex - 1]!;
  const upper = KEYS[upperIndex]!;
  const share = clamp((elevation - lower.el) / (upper.el - lower.el), 0, 1);
  for (const name of COLOURS) {
    for (let i = 0; i < 3; i++) result[name][i] = mix(lower[name][i]!, upper[name][i]!, share);
  }
  result.sunI = mix(lower.sunI, upper.sunI, share);
  result.amb = mix(lower.amb, upper.amb, share);
  return result;
}

function newLighting(): Lighting {
  return {
    zenith: [0, 0, 0],
    horizon: [0, 0, 0],
    glow: [0, 0, 0],
    sun: [0, 0, 0],
    water: [0, 0, 0],
    sunI: 0,
    amb: 0,
  };
}

function equationOfCentre(centuries: number, anomaly: number): number {
  return (
    sin(anomaly) * (1.914602 - centuries * (0.004817 + 0.000014 * centuries)) +
    sin(2 * anomaly) * (0.019993 - 0.000101 * centuries) +
    sin(3 * anomaly) * 0.000289
  );
}

/** The mean tilt of the earth's axis, degrees. */
function obliquityAt(centuries: number): number {
  const arcseconds = 21.448 - centuries * (46.815 + centuries * (0.00059 - 0.001813 * centuries));
  return 23 + (26 + arcseconds / 60) / 60;
}

/** Minutes that a sundial runs ahead of the clock. */
function equationOfTime(
  centuries: number,
  meanLongitude: number,
  anomaly: number,
  obliquity: number,
): number {
  const eccentricity = 0.016708634 - centuries * (0.000042037 + 0.0000001267 * centuries);
  const y = Math.tan((obliquity / 2) * DEG) ** 2;
  const radians =
    y * sin(2 * meanLongitude) -
    2 * eccentricity * sin(anomaly) +
    4 * eccentricity * y * sin(anomaly) * cos(2 * meanLongitude) -
    0.5 * y * y * sin(4 * meanLongitude) -
    1.25 * eccentricity * eccentricity * sin(2 * anomaly);
  return (4 * radians) / DEG;
}

function azimuthOf(latDeg: number, declination: number, hourAngle: number, zenith: number): number {
  const spread = cos(latDeg) * sin(zenith);
  // At a pole, or with the sun straight overhead, every direction is as good.
  if (Math.abs(spread) < 1e-9) return latDeg > 0 ? 180 : 0;
  const angle = Math.acos(clamp((sin(latDeg) * cos(zenith) - sin(declination)) / spread, -1, 1)) / DEG;
  return hourAngle > 0 ? (angle + 180) % 360 : (540 - angle) % 360;
}

function refractionArcseconds(el: number): number {
  if (el > 85) return 0;
  const t = Math.tan(el * DEG);
  if (el > 5) return 58.1 / t - 0.07 / t ** 3 + 0.000086 / t ** 5;
  if (el > -0.575) return 1735 + el * (-518.2 + el * (103.4 + el * (-12.79 + 0.711 * el)));
  return -20.772 / t;
}

function sin(degrees: number): number {
  return Math.sin(degrees * DEG);
}

function cos(degrees: number): number {
  return Math.cos(degrees * DEG);
}

function mix(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}

function positiveModulo(value: number, divisor: number): number {
  return ((value % divisor) + divisor) % divisor;
}
