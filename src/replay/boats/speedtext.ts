import type { Units } from '#base/units';
import { lastIndexAt } from '#session/tracks/poses';
import type { Pose, TrackSample } from '#session/types';

/** Two samples further apart than this are a hole: the boat is held there, not moving, ms. */
const HOLE_MS = 30_000;
/** An older reading is shown dimmed, ms. */
const STALE_MS = 5000;

/** A boat's speed and heel as last known. */
export interface Reading {
  /** m/s */
  sog: number;
  /** degrees */
  heel: number | null;
  /** The heel is known. */
  att: boolean;
  stale: boolean;
  /** ms */
  age: number;
}

/** "18°"; empty when the heel is not known: a missing heel is no upright boat. */
export function heelText(heel: number | null | undefined, att = true): string {
  return att && Number.isFinite(heel) ? `${Math.round(Math.abs(heel!))}°` : '';
}

/** "4.2 kn · 18°"; empty without a speed. */
export function speedHeelText(
  sog: number | null | undefined,
  heel: number | null | undefined,
  att: boolean,
  units: Units,
): string {
  if (!Number.isFinite(sog)) return '';
  const speed = `${units.speed(sog!)} ${units.speedUnit}`;
  const heeled = heelText(heel, att);
  return heeled ? `${speed} · ${heeled}` : speed;
}

export function labelText(reading: Reading | null, units: Units, withHeel = true): string {
  return reading ? speedHeelText(reading.sog, reading.heel, reading.att && withHeel, units) : '';
}

/** A boat's reading at `t`: as it is drawn, else its last one before. Null when it has none yet. */
export function reading(
  drawn: Pose | null,
  tracks: readonly (readonly TrackSample[])[],
  t: number,
  staleMs = STALE_MS,
): Reading | null {
  if (drawn?.sog != null) {
    // One source may know nothing of this stretch yet: the fresher one tells.
    const ages = tracks.map((samples) => heldFor(samples, t)).filter((age) => age !== null);
    const age = ages.length ? Math.min(...ages) : 0;
    return { sog: drawn.sog, heel: drawn.heel, att: drawn.att, stale: age > staleMs, age };
  }
  let last: TrackSample | undefined;
  for (const samples of tracks) {
    const sample = lastWithSpeed(samples, t);
    if (sample && sample.t > (last?.t ?? Number.NEGATIVE_INFINITY)) last = sample;
  }
  if (!last) return null;
  const age = t - last.t;
  return { sog: last.sog!, heel: last.heel, att: last.heel !== null, stale: age > staleMs, age };
}

/** For how long a boat has been held at its last sample before a hole or the track's end, ms; null before its first. */
function heldFor(samples: readonly TrackSample[], t: number): number | null {
  const index = lastIndexAt(samples, t);
  const last = samples[index];
  if (!last) return null;
  const next = samples[index + 1];
  return !next || next.t - last.t > HOLE_MS ? t - last.t : 0;
}

function lastWithSpeed(samples: readonly TrackSample[], t: number): TrackSample | undefined {
  let index = lastIndexAt(samples, t);
  while (index >= 0 && samples[index]!.sog === null) index--;
  return samples[index];
}
