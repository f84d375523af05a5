/*
 * Makes an empty track with a fixed row for each whole second and fills one row at a time from a
 * boat's hull and tack. Rows begin as zeros, and a write past the last one is silently dropped.
 */
import type { Neighbour } from './traffic';
import type { Craft, TruthTrack } from './truth';

export function emptyTrack(boat: string, craft: Craft, seconds: number): TruthTrack {
  const column = () => new Float64Array(seconds);
  return {
    boat,
    craft,
    x: column(),
    z: column(),
    heading: column(),
    speed: column(),
    heel: column(),
    pitch: column(),
    tack: new Int8Array(seconds),
  };
}

/** Writes down where a boat is at a whole second. */
export function note(track: TruthTrack, second: number, { hull, tack }: Neighbour): void {
  track.x[second] = hull.x;
  track.z[second] = hull.z;
  track.heading[second] = hull.heading;
  track.speed[second] = hull.speed;
  track.heel[second] = hull.heel;
  track.pitch[second] = hull.pitch;
  track.tack[second] = tack;
}
