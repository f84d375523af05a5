import { angDiff, makeProjector, wrap360 } from '#base/geo';
import type { FleetWind, Recording, WindStation } from '../../service/recording';
import { round } from './round';
import type { Truth } from './truth';

/** Where the wind is measured: metres east and south of the race, and how each place bends the wind. */
const places = [
  { station_id: 'galve-raft', name: 'Galvė raft', x: 620, z: -410, turn: 2, share: 1 },
  { station_id: 'trakai-pier', name: 'Trakai pier', x: -380, z: 950, turn: -6, share: 0.86 },
  { station_id: 'vilnius-airport', name: 'Vilnius airport', x: 22300, z: 2300, turn: 9, share: 1.12 },
];
const READING_S = 600;
/** Stations report before the first boat is afloat and after the last one is home. */
const MARGIN_S = 1800;

export function windStations(truth: Truth): WindStation[] {
  const projector = makeProjector(...truth.origin);
  return places.map(({ x, z, turn, share, ...station }) => {
    const [lat, lon] = projector.toLatLon(x, z);
    const readings: WindStation['readings'] = [];
    for (let t = -MARGIN_S; t <= truth.seconds + MARGIN_S; t += READING_S) {
      const wind = meanWind(truth, t - READING_S, t);
      readings.push([t * 1000, Math.round(wrap360(wind.from + turn)) % 360, round(wind.mps * share, 1)]);
    }
    return { ...station, lat: round(lat, 5), lon: round(lon, 5), readings };
  });
}

function meanWind(truth: Truth, from: number, to: number) {
  let [east, north, mps, count] = [0, 0, 0, 0];
  for (let t = from; t <= to; t += 20) {
    const wind = truth.windAt(t);
    east += Math.sin((wind.from * Math.PI) / 180);
    north += Math.cos((wind.from * Math.PI) / 180);
    mps += wind.mps;
    count++;
  }
  return { from: (Math.atan2(east, north) * 180) / Math.PI, mps: mps / count };
}

/** Small lake waves that grow with the way the wind has over the water. */
export function waveField(truth: Truth): Recording['waves'] {
  const projector = makeProjector(...truth.origin);
  const wind = truth.windAt(truth.gun);
  const toward = ((wind.from + 180) * Math.PI) / 180;
  const points: Recording['waves'] = [];
  for (let x = -600; x <= 600; x += 300) {
    for (let z = -600; z <= 600; z += 300) {
      const fetch = 900 + x * Math.sin(toward) - z * Math.cos(toward);
      const [lat, lon] = projector.toLatLon(x, z);
      const height = 0.0016 * wind.mps * Math.sqrt(Math.max(50, fetch)) * 0.55;
      points.push({ lat: round(lat, 5), lon: round(lon, 5), hs_m: round(height, 3) });
    }
  }
  return points;
}

const LOOK_BACK_S = 300;
const BEATING_DEG = 62;

/** What the boats' close-hauled headings on both tacks tell of the wind, minute by minute. */
export function fleetWind(truth: Truth): FleetWind[] {
  const estimates: FleetWind[] = [];
  for (let end = 60; end <= truth.seconds; end += 60) {
    const tacks = { port: [0, 0, 0], starboard: [0, 0, 0] };
    const boats = new Set<string>();
    for (const track of truth.tracks) {
      for (let t = Math.max(0, end - LOOK_BACK_S); t < end; t += 5) {
        const heading = track.heading[t]!;
        const off = Math.abs(angDiff(heading, truth.windAt(t).from));
        if (!track.tack[t] || off > BEATING_DEG || off < 35 || track.speed[t]! < 1.2) continue;
        const sums = track.tack[t] === 1 ? tacks.starboard : tacks.port;
        sums[0]! += Math.sin((heading * Math.PI) / 180);
        sums[1]! += Math.cos((heading * Math.PI) / 180);
        sums[2]!++;
        boats.add(track.boat);
      }
    }
    const fewer = Math.min(tacks.port[2]!, tacks.starboard[2]!);
    if (fewer < 5) continue;
    const [port, starboard] = [tacks.port, tacks.starboard].map(
      ([east, north]) => (Math.atan2(east!, north!) * 180) / Math.PI,
    );
    estimates.push({
      at_ms: end * 1000,
      wind: Math.round(wrap360(starboard! + angDiff(starboard!, port!) / 2)) % 360,
      conf: round(Math.min(0.95, fewer / 120), 2),
      n_boats: boats.size,
    });
  }
  return estimates;
}
