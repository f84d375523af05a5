import { makeProjector, wrap360 } from '#base/geo';
import { queryNumber } from '../fields';
import type { WindStation } from '../recording';
import type { Call } from '../router';
import type { Session } from './session';

/** A reading older or newer than this says nothing about a moment, and a farther station nothing about a place. */
const READING_MS = 3_600_000;
const FARTHEST_KM = 40;
/** A wind from older readings is marked as `held`. */
const HELD_MS = 600_000;

/** GET /wind-at: the stations' wind blended for one place and moment. */
export function windAt(session: Session, { query }: Call): unknown {
  const t = queryNumber(query, 't') - session.start;
  const [lat0, lon0] = session.recording.center;
  const lat = queryNumber(query, 'lat', { low: -90, high: 90, fallback: lat0 });
  const lon = queryNumber(query, 'lon', { low: -180, high: 180, fallback: lon0 });
  const blend = stationWind(session, t, lat, lon);
  if (!blend) return { wind: null, label: '', names: [], measured: true };
  const { near, pull, twd, mps } = blend;
  const newest = Math.max(...near.map(({ reading }) => reading[0]));
  return {
    wind: {
      twd,
      mps,
      weights: near.map(({ station, km, pull: own }) => ({
        station_id: station.station_id,
        name: station.name,
        km: Math.round(km * 10) / 10,
        w: Math.round((own / pull) * 1000) / 1000,
      })),
      method: 'idw',
      reading_t_ms: session.start + newest,
      held: t - newest > HELD_MS,
    },
    label: 'Weather stations',
    names: near.map(({ station }) => station.name),
    measured: true,
  };
}

/** The wind at a moment of the recording, with the stations that tell it; null where none does. */
export function stationWind(session: Session, t: number, lat: number, lon: number) {
  const near = session.recording.stations.flatMap((station) => {
    const reading = readingAt(session, station, t);
    const km = distanceKm(lat, lon, station);
    return reading && km < FARTHEST_KM ? [{ station, reading, km, pull: 1 / (km + 0.2) ** 2 }] : [];
  });
  if (!near.length) return null;
  const pull = near.reduce((sum, one) => sum + one.pull, 0);
  let [east, north, mps] = [0, 0, 0];
  for (const { reading, pull: own } of near) {
    east += (own / pull) * Math.sin((reading[1] * Math.PI) / 180);
    north += (own / pull) * Math.cos((reading[1] * Math.PI) / 180);
    mps += (own / pull) * reading[2];
  }
  return {
    near,
    pull,
    twd: Math.round(wrap360((Math.atan2(east, north) * 180) / Math.PI) * 10) / 10,
    mps: Math.round(mps * 100) / 100,
  };
}

/** The reading nearest to a moment, of those that have come in by now. */
function readingAt(session: Session, { readings }: WindStation, t: number) {
  const arrived = readings.filter(([at]) => session.start + at <= session.now);
  const nearest = arrived.reduce<WindStation['readings'][number] | undefined>(
    (best, one) => (best && Math.abs(best[0] - t) <= Math.abs(one[0] - t) ? best : one),
    undefined,
  );
  return nearest && Math.abs(nearest[0] - t) <= READING_MS ? nearest : null;
}

function distanceKm(lat: number, lon: number, place: { lat: number; lon: number }): number {
  return Math.hypot(...makeProjector(lat, lon).toXZ(place.lat, place.lon)) / 1000;
}

/** GET /wavefield: the wave heights over the water around a moment of the session. */
export function waveField(session: Session, { query }: Call): unknown {
  const at = queryNumber(query, 'at');
  const covered = at > session.first - READING_MS && at < session.end + READING_MS;
  return { points: covered ? session.recording.waves : [] };
}

/** GET /windfield: what the boats' own tacks tell of the wind up to a moment. */
export function windField(session: Session, { query }: Call): unknown {
  const at = queryNumber(query, 'at');
  queryNumber(query, 'seconds', { low: 1, high: 86_400, fallback: 300 });
  const estimate = session.recording.fleet_wind.filter(({ at_ms }) => session.start + at_ms <= at).at(-1);
  if (!estimate || at - session.start - estimate.at_ms >= 120_000 || at > session.now) return { n_boats: 0 };
  return { global: { wind: estimate.wind, conf: estimate.conf }, n_boats: estimate.n_boats };
}
