import { sunFor } from '#race/sim/timeofday';
import { type SunPosition, sunPosition } from '#world/scene/sun';

/** Degrees: a race without a time of its own is never sailed in the evening, a recorded one never in the dark. */
const LEAST_ELEVATION = { summer: 25, recorded: 1.5 };
const SUMMER_HOUR = 13;

/** The sun for a time of day that the player chose, or on a summer's afternoon. */
export function chosenSun(tod: string | null, lat: number, lon: number): SunPosition {
  if (tod) return sunFor(tod, lat, lon, sunPosition);
  const afternoon = Date.UTC(new Date().getUTCFullYear(), 6, 1, SUMMER_HOUR);
  return raised(sunPosition(afternoon, lat, lon), LEAST_ELEVATION.summer);
}

/** The sun of a recorded moment, epoch ms. */
export function recordedSun(ms: number, lat: number, lon: number): SunPosition {
  return raised(sunPosition(ms, lat, lon), LEAST_ELEVATION.recorded);
}

function raised(sun: SunPosition, least: number): SunPosition {
  return { ...sun, elevationDeg: Math.max(least, sun.elevationDeg) };
}
