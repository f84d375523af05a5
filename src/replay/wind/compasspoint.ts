import { wrap360 } from '#base/geo';

const POINTS = 'N NNE NE ENE E ESE SE SSE S SSW SW WSW W WNW NW NNW'.split(' ');

/** The nearest of the 16 compass points. */
export function compassPoint(degrees: number): string {
  return POINTS[Math.round((wrap360(degrees) * POINTS.length) / 360) % POINTS.length]!;
}
