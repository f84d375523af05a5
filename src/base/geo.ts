/** Positions and angles that every page agrees on. Scene metres: x east, z south. */

export interface Projector {
  lat0: number;
  lon0: number;
  toXZ(lat: number, lon: number): [x: number, z: number];
  toLatLon(x: number, z: number): [lat: number, lon: number];
}

/** Mean Earth radius, m. */
const EARTH_RADIUS = 6371008.8;
const RADIANS = Math.PI / 180;

/** Equirectangular about the origin's latitude; longitudes are not wrapped at ±180°. */
export function makeProjector(lat0: number, lon0: number): Projector {
  const zPerDegree = EARTH_RADIUS * RADIANS;
  const xPerDegree = zPerDegree * Math.cos(lat0 * RADIANS);
  return {
    lat0,
    lon0,
    toXZ: (lat, lon) => [(lon - lon0) * xPerDegree, (lat0 - lat) * zPerDegree],
    toLatLon: (x, z) => [lat0 - z / zPerDegree, lon0 + x / xPerDegree],
  };
}

/** The shortest turn from a to b, degrees in [−180, 180), clockwise positive. */
export function angDiff(a: number, b: number): number {
  return ((b - a + 540) % 360) - 180;
}

export function wrap360(degrees: number): number {
  return ((degrees % 360) + 360) % 360;
}
