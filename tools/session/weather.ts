import { angDiff, makeProjector, wrap360 } from '#base/geo';
import { bearing, dirOf } from '#race/sim/angles';
import type { FleetWind, Recording, WindStation } from '../../service/recording';
import { overGround } from './ground';
import { round } from './round';
import type { Truth } from './truth';

/** Where the wind is measured: metres east and south of the lake's middle. */
const places = [
  { station_id: 'galve-raft', name: 'Galvė raft', x: 620, z: -410 },
  { station_id: 'trakai-pier', name: 'Trakai pier', x: -380, z: 950 },
  { station_id: 'vilnius-airport', name: 'Vilnius airport', x: 22300, z: 2300 },
];
const READING_S = 600;
/** Stations report before the first boat is afloat and after the last one is home. */
const MARGIN_S = 1800;

export function windStations(truth: Truth): WindStation[] {
  const projector = makeProjector(...truth.origin);
  return places.map(({ x, z, ...station }) => {
    const [lat, lon] = projector.toLatLon(x, z);
    const readings: WindStation['readings'] = [];
    for (let t = -MARGIN_S; t <= truth.seconds + MARGIN_S; t += READING_S) {
      const winds = Array.from({ length: 30 }, (_, i) => truth.windAt(x, z, t - (i * READING_S) / 30));
      const mps = winds.reduce((sum, wind) => sum + wind.mps, 0) / winds.length;
      readings.push([
        t * 1000,
        Math.round(meanDirection(winds.map(({ from }) => from))) % 360,
        round(mps, 1),
      ]);
    }
    return { ...station, lat: round(lat, 5), lon: round(lon, 5), readings };
  });
}

function meanDirection(directions: number[]): number {
  let [east, south] = [0, 0];
  for (const direction of directions) {
    const [x, z] = dirOf(direction);
    east += x;
    south += z;
  }
  return bearing(east, south);
}

/** Small lake waves that grow with the way the wind has over the water. */
export function waveField(truth: Truth): Recording['waves'] {
  const projector = makeProjector(...truth.origin);
  const points: Recording['waves'] = [];
  for (let x = -600; x <= 600; x += 300) {
    for (let z = -600; z <= 600; z += 300) {
      const { from, mps } = truth.windAt(x, z, truth.gun);
      const [upX, upZ] = dirOf(from);
      const fetch = 900 - x * upX - z * upZ;
      const [lat, lon] = projector.toLatLon(x, z);
      const height = 0.0016 * mps * Math.sqrt(Math.max(50, fetch)) * 0.55;
      points.push({ lat: round(lat, 5), lon: round(lon, 5), hs_m: round(height, 3) });
    }
  }
  return points;
}

const LOOK_BACK_S = 300;
/** Angles off the wind, and the least speed, of a boat that beats. */
const BEATING = { from: 35, to: 62, mps: 1.2 };
/** Fewer headings than this on either tack say nothing; so many are all that one could wish. */
const HEADINGS = { least: 5, ample: 120 };

/** What the boats' close-hauled headings on both tacks tell of the wind, minute by minute. */
export function fleetWind(truth: Truth): FleetWind[] {
  const estimates: FleetWind[] = [];
  for (let end = 60; end <= truth.seconds; end += 60) {
    const port: number[] = [];
    const starboard: number[] = [];
    const boats = new Set<string>();
    for (const track of truth.tracks) {
      for (let t = Math.max(0, end - LOOK_BACK_S); t < end; t += 5) {
        const heading = track.heading[t]!;
        if (!track.tack[t] || overGround(track, t).speed < BEATING.mps) continue;
        const off = Math.abs(angDiff(heading, truth.windAt(track.x[t]!, track.z[t]!, t).from));
        if (off < BEATING.from || off > BEATING.to) continue;
        (track.tack[t] === 1 ? starboard : port).push(heading);
        boats.add(track.boat);
      }
    }
    const fewer = Math.min(port.length, starboard.length);
    if (fewer < HEADINGS.least) continue;
    const onStarboard = meanDirection(starboard);
    const between = angDiff(onStarboard, meanDirection(port)) / 2;
    estimates.push({
      at_ms: end * 1000,
      wind: Math.round(wrap360(onStarboard + between)) % 360,
      conf: round(Math.min(0.95, fewer / HEADINGS.ample), 2),
      n_boats: boats.size,
    });
  }
  return estimates;
}
