import { clamp } from '#base/numbers';

/** The times of day a race can be sailed at, in the order the menu shows them. */
export const TODS = ['dawn', 'morning', 'noon', 'afternoon', 'sunset', 'dusk', 'now'] as const;
export type TimeOfDay = (typeof TODS)[number];

interface SunPosition {
  azimuthDeg: number;
  elevationDeg: number;
  declinationDeg: number;
}

interface RaceSun extends SunPosition {
  /** The moment it was taken at, epoch ms. */
  ms: number;
  /** It is night, and dusk was taken instead of now. */
  now?: true;
}

const HOUR = 3_600_000;
const SAMPLES_PER_HOUR = 12;
const SAMPLES = 24 * SAMPLES_PER_HOUR + 1;
/** Sun elevations, degrees. */
const LOW_SUN = 4;
const LAST_SUN = 1;

/**
 * The sun for a time of day at a venue, taken from its first of July, when there is light to sail in. The
 * sun's arithmetic comes from the caller.
 */
export function sunFor(
  tod: string,
  lat: number,
  lon: number,
  sunPosition: (ms: number, lat: number, lon: number) => SunPosition,
  nowMs = Date.now(),
): RaceSun {
  const sunAt = (ms: number): RaceSun => {
    const { azimuthDeg, elevationDeg, declinationDeg } = sunPosition(ms, lat, lon);
    return { azimuthDeg, elevationDeg, declinationDeg, ms };
  };
  const sunNow = tod === 'now' ? sunAt(nowMs) : null;
  if (sunNow && sunNow.elevationDeg >= LAST_SUN) return sunNow;

  const midnight = Date.UTC(new Date(nowMs).getUTCFullYear(), 6, 1) - (lon / 15) * HOUR;
  const day = Array.from({ length: SAMPLES }, (_, i) => sunAt(midnight + (i * HOUR) / SAMPLES_PER_HOUR));
  const highest = Math.max(...day.map(({ elevationDeg }) => elevationDeg));
  const noonAt = day.findIndex(({ elevationDeg }) => elevationDeg === highest);
  const noon = day[noonAt]!;
  const first = (elevation: number) =>
    day.slice(0, noonAt + 1).find((sun) => sun.elevationDeg >= elevation) ?? noon;
  const last = (elevation: number) =>
    day
      .slice(noonAt)
      .filter((sun) => sun.elevationDeg >= elevation)
      .at(-1) ?? noon;
  const hours = (fromNoon: number) =>
    day[clamp(noonAt + Math.round(fromNoon * SAMPLES_PER_HOUR), 0, SAMPLES - 1)]!;

  switch (tod) {
    case 'now':
      return { ...last(LAST_SUN), now: true };
    case 'dawn':
      return first(LOW_SUN);
    case 'morning':
      return hours(-3.5);
    case 'noon':
      return noon;
    case 'afternoon':
      return hours(3.5);
    case 'sunset':
      return last(LOW_SUN);
    case 'dusk':
      return last(LAST_SUN);
    default:
      return hours(1);
  }
}
