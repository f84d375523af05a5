/*
 * Checks the projection both ways and the angle helpers where they pass north or meet a half turn.
 */
import { expect, test } from 'vitest';
import { angDiff, makeProjector, wrap360 } from './geo';

test('the projector goes there and back, north is −z', () => {
  const proj = makeProjector(55.4, 21.1);
  expect(proj.toXZ(56.4, 21.1)[1]).toBeCloseTo(-111195.08, 1);
  expect(proj.toXZ(55.4, 21.2)[0]).toBeCloseTo(6314.1, 0);
  const [lat, lon] = proj.toLatLon(...proj.toXZ(55.47, 20.9));
  expect(lat).toBeCloseTo(55.47, 10);
  expect(lon).toBeCloseTo(20.9, 10);
});

// A half turn gives −180 from either side: 0 to 180 is 720 % 360 − 180.
test.each([
  [350, 10, 20],
  [10, 350, -20],
  [0, 180, -180],
  [180, 0, -180],
])('turn from %d to %d is %d', (a, b, turn) => expect(angDiff(a, b)).toBe(turn));

test('wrap360', () => expect([-10, 720, 359.5].map(wrap360)).toEqual([350, 0, 359.5]));
