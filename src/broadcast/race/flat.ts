import { wrap360 } from '#base/geo';

/** Metres on a flat plane: x east, y north. */
export type Point2 = readonly [x: number, y: number];

const RADIANS = Math.PI / 180;
const METRES_PER_DEGREE = 111_320;

/** From latitude and longitude to metres about an origin. */
export function enu(lat0: number, lon0: number): (lat: number, lon: number) => Point2 {
  const metresPerLon = METRES_PER_DEGREE * Math.cos(lat0 * RADIANS);
  return (lat, lon) => [(lon - lon0) * metresPerLon, (lat - lat0) * METRES_PER_DEGREE];
}

export function bearing(a: Point2, b: Point2): number {
  return wrap360(Math.atan2(b[0] - a[0], b[1] - a[1]) / RADIANS);
}

export function dist(a: Point2, b: Point2): number {
  return Math.hypot(b[0] - a[0], b[1] - a[1]);
}

/** One metre on a bearing. */
export function unit(degrees: number): Point2 {
  return [Math.sin(degrees * RADIANS), Math.cos(degrees * RADIANS)];
}

/** The point so many metres from another along a unit vector. */
export function ahead(from: Point2, direction: Point2, metres: number): Point2 {
  return [from[0] + direction[0] * metres, from[1] + direction[1] * metres];
}
