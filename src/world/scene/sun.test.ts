/*
 * Checks the sun's arithmetic against known positions, then each branch of the refraction formula,
 * the axes of the direction vector and the mixing of light between keys.
 */
import { expect, test } from 'vitest';
import { KEYS, lightingFor, refraction, sunDirection, sunPosition } from './sun';

test('the sun stands where almanacs put it', () => {
  // Equinox noon on the equator's prime meridian: nearly overhead.
  expect(sunPosition(Date.UTC(2024, 2, 20, 12, 7), 0, 0).elevationDeg).toBeGreaterThan(89);
  // Midsummer at 54.64 N: 90 - 54.64 + 23.44 at true noon, due south.
  const noon = sunPosition(Date.UTC(2024, 5, 20, 10, 22), 54.64, 24.93);
  expect(noon.elevationDeg).toBeCloseTo(58.8, 1);
  expect(noon.azimuthDeg).toBeGreaterThan(178.5);
  expect(noon.azimuthDeg).toBeLessThan(181.5);
  expect(noon.declinationDeg).toBeCloseTo(23.44, 1);
  // Mornings are east, evenings west, south of the equator and before 1970 too.
  for (const year of [1955, 2024]) {
    // At 151.2 east solar time runs about ten hours ahead of UTC, so 22:00 UTC is near 8 in the
    // morning and 7:00 UTC near 5 in the afternoon.
    expect(sunPosition(Date.UTC(year, 0, 10, 22), -33.9, 151.2).azimuthDeg).toBeLessThan(180);
    expect(sunPosition(Date.UTC(year, 0, 10, 7), -33.9, 151.2).azimuthDeg).toBeGreaterThan(180);
  }
});

test('poles, zenith and refraction branches', () => {
  // The cosine of 90 degrees comes out near 6e-17, not 0, so this passes through the 1e-9
  // threshold for poles.
  expect(sunPosition(Date.UTC(2024, 5, 20), 90, 0).azimuthDeg).toBe(180);
  expect(sunPosition(Date.UTC(2024, 5, 20), -90, 0).azimuthDeg).toBe(0);
  expect(refraction(86)).toBe(0);
  expect(refraction(5)).toBeCloseTo(0.16, 2);
  expect(refraction(0)).toBeCloseTo(0.48, 2);
  // Exactly -0.575 falls to the last branch, so this pins the value where two formulas meet.
  expect(refraction(-0.575)).toBeCloseTo(0.575, 3);
});

test('directions use the scene axes', () => {
  const south = sunDirection(180, 30);
  expect(south[0]).toBeCloseTo(0);
  expect(south[1]).toBeCloseTo(0.5);
  expect(south[2]).toBeCloseTo(0.866, 3);
  expect(sunDirection(90, 0)[0]).toBeCloseTo(1);
});

test('light is exact on a key, mixed between two and held beyond the ends', () => {
  for (const { el, ...row } of KEYS) expect(lightingFor(el)).toEqual(row);
  expect(lightingFor(-30)).toEqual(lightingFor(-12));
  // 7.5 lies halfway between the keys at 3 and 12: (1.5 + 2.4) / 2 = 1.95.
  expect(lightingFor(7.5).sunI).toBeCloseTo(1.95);
  expect(lightingFor(7.5).amb).toBeCloseTo(0.7);
  expect(lightingFor(7.5).horizon[1]).toBeCloseTo(0.73);
});
