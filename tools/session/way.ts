import { angDiff } from '#base/geo';
import type { Handling } from './helm';
import { meanWindFrom } from './wind';

export interface Spot {
  x: number;
  z: number;
}

/** Places on the race area by the mean wind: `up` metres to windward of its middle, `right` of it looking upwind. */
export function spot(up: number, right: number): Spot {
  return {
    x: up * windward.x + right * starboard.x,
    z: up * windward.z + right * starboard.z,
  };
}

export function upOf(place: Spot): number {
  return place.x * windward.x + place.z * windward.z;
}

export function rightOf(place: Spot): number {
  return place.x * starboard.x + place.z * starboard.z;
}

export function bearing(from: Spot, to: Spot): number {
  return (Math.atan2(to.x - from.x, from.z - to.z) * 180) / Math.PI;
}

export function distance(a: Spot, b: Spot): number {
  return Math.hypot(a.x - b.x, a.z - b.z);
}

/** A sailor's way through open water: which tack, and how far to either side before the next one. */
export interface Lane {
  /** +1 with the wind from starboard. */
  tack: 1 | -1;
  /** Seconds since the last change of tack. */
  since: number;
  left: number;
  right: number;
  /** Seconds after which this sailor changes tack anyway. */
  patience: number;
  /** Degrees higher than the best angle on a run. */
  higher: number;
  /** How far past the layline this sailor goes, degrees. */
  margin: number;
}

const SHORTEST_TACK = 14;

/** The heading toward a place: straight where a boat can sail, else zigzag inside the lane. */
export function headingTo(here: Spot, place: Spot, windFrom: number, handling: Handling, lane: Lane): number {
  const toward = bearing(here, place);
  const off = angDiff(windFrom, toward);
  const other = (off > 0 ? -1 : 1) as 1 | -1;
  const margin = other === lane.tack ? -3 : lane.margin;
  const down = handling.down - lane.higher;
  if (Math.abs(off) >= handling.up + margin && Math.abs(off) <= down - margin) {
    if (other !== lane.tack) change(lane);
    return toward;
  }

  const beating = Math.abs(off) < 90;
  // A starboard-tack boat goes left looking upwind, whether it beats or runs.
  const side = rightOf(here);
  const spent = lane.tack === 1 ? side < lane.left : side > lane.right;
  if ((spent && lane.since > SHORTEST_TACK) || lane.since > lane.patience) change(lane);
  return windFrom - lane.tack * (beating ? handling.up : down);
}

function change(lane: Lane): void {
  lane.tack = -lane.tack as 1 | -1;
  lane.since = 0;
}

const windAngle = (meanWindFrom * Math.PI) / 180;
const windward: Spot = { x: Math.sin(windAngle), z: -Math.cos(windAngle) };
const starboard: Spot = { x: Math.cos(windAngle), z: Math.sin(windAngle) };
