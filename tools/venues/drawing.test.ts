/*
 * Draws small invented places, and one of the towns, and measures what comes out: areas, distances
 * to the shore, houses and heights. Depth is positive on land and negative on water throughout.
 * Expected numbers follow from the strokes, with some slack for what painting and noise do to
 * them.
 */
import { describe, expect, it } from 'vitest';
import { drawVenue } from './draw';
import { heightAt } from './ground';
import { box, circle, type Point, signedArea, toSegment } from './plane';
import { paintShore } from './shore';
import { COTTAGES } from './styles';
import { ringsOverlap, Town } from './town';
import { trakai } from './towns/trakai';

describe('a painted shore', () => {
  const shore = paintShore([-300, -300, 300, 300], 5, 'land', [
    { paint: 'water', line: box(-120, -120, 120, 120) },
    { paint: 'land', line: circle(40, 40) },
    { paint: 'water', line: [[-400, 220] as Point, [400, 220] as Point], width: 30 },
  ]);

  it('nests lakes and islands and ends exactly at the edge', () => {
    const areas = shore.land.map(({ outer, holes }) => [signedArea(outer), ...holes.map(signedArea)]);
    const rounded = areas.map((list) => list.map((area) => Math.round(area / 500) * 500));
    // The channel covers y 205 to 235. South of it lie 600 × 505 = 303,000 m² around a lake of 240
    // × 240 = 57,600, north of it 600 × 65 = 39,000, and the island has π × 40² ≈ 5,027, all
    // rounded to 500.
    expect(rounded.sort(([a], [b]) => b! - a!)).toEqual([[303000, -57500], [39000], [5000]]);
    // |x| + |y| reaches 600 only in the corners of the area, so land that stopped short of the
    // edge would lose them.
    const corners = shore.land
      .flatMap(({ outer }) => outer)
      .filter(([x, y]) => Math.abs(x) + Math.abs(y) > 599.9);
    expect(corners).toHaveLength(4);
  });

  it('knows how far the shore is on either side', () => {
    // The nearest shores are the lake's edges, at x = 120 and at y = -120.
    expect(shore.depth(100, 0)).toBeCloseTo(-20, 0);
    expect(shore.depth(0, -200)).toBeCloseTo(80, 0);
  });

  it('carries houses only on free land beside their street', () => {
    const town = new Town(shore, 1);
    const street: [Point, Point] = [
      [-290, -170],
      [290, -130],
    ];
    town.street(street, 9);
    // Later rounds find the street already lined, and must not build over earlier houses.
    for (let again = 0; again < 4; again++) town.row(street, COTTAGES);
    const houses = town.buildings.map(({ rings }) => rings[0]!);
    expect(houses.length).toBeGreaterThan(20);
    for (const house of houses) {
      for (const corner of house) {
        expect(shore.depth(...corner)).toBeGreaterThan(0);
        expect(toSegment(corner, ...street)).toBeGreaterThan(4);
      }
      // Each corner moves 5% towards the opposite one, so that houses that merely touch do not
      // count as overlapping.
      const shrunk = house.map(([x, y], k): Point => {
        const [ox, oy] = house[(k + 2) % 4]!;
        return [x + (ox - x) * 0.05, y + (oy - y) * 0.05];
      });
      expect(houses.filter((other) => other !== house && ringsOverlap(shrunk, other))).toEqual([]);
    }
  });
});

it('leaves the water of the sample session open', () => {
  const { plane, shore } = trakai();
  const [x, y] = plane.at(54.6575, 24.9385);
  for (const [px, py] of circle(500, 72, x, y)) expect(shore.depth(px, py)).toBeLessThan(-20);
  expect(shore.depth(x, y)).toBeLessThan(-500);
});

it('builds along a road only as far as the mountain lets it, and leaves the mountain off the shore', () => {
  const { shore, ground, buildings } = drawVenue({
    id: 'pass',
    center: [45, 10],
    water: 'Lake',
    place: 'Pass',
    region: '',
    country: { code: 'IT', name: 'Italy' },
    names: {},
    area: [-1500, -600, 1500, 600],
    base: 'land',
    strokes: [{ paint: 'water', line: box(-1600, -700, -1100, 700) }],
    ground: {
      hills: [],
      rolling: { h: 2, size: 500 },
      rise: 80,
      ridges: [
        {
          crest: [
            [900, -900, 700],
            [900, 900, 700],
          ],
          reach: 900,
        },
      ],
      patches: [],
      wild: (_noise, _inland, _height, slope) => (slope > 0.7 ? 'rock' : 'grass'),
    },
    gridStep: 50,
    heroes: [],
    seed: 3,
    quarters: [{ roads: [[[-1050, 0] as Point, [1450, 0] as Point]], style: COTTAGES }],
  });
  const height = (x: number, y: number) => heightAt(ground, shore, x, y);
  expect(height(900, 0)).toBeGreaterThan(450);
  expect(height(-1090, 0)).toBeLessThan(3);
  expect(buildings.length).toBeGreaterThan(30);
  for (const { rings } of buildings) {
    const [x, y] = rings[0]![0]!;
    // A rise of 20 m over 30 m is a slope of 0.67, somewhat above the 0.5 from which `drawVenue`
    // calls ground too steep.
    expect(Math.abs(height(x + 15, y) - height(x - 15, y))).toBeLessThan(20);
  }
});
