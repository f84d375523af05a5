/*
 * Checks where a session is placed and whether it is worth sailing, on made-up venues and boat
 * rows. Distances come out of the real projector, so expected kilometres are rounded ones.
 */
import { expect, test } from 'vitest';
import type { VenueEntry } from '#world/venue/files';
import { centreFromBoats, placeOf, worthSailing } from './places';

/**
 * The box reaches 0.1° each way from the centre. Without `v` a venue counts as format 1, too old
 * to be sailed at.
 */
const venue = (id: string, lat: number, v?: number) =>
  ({ id, v, center: [lat, 25], bbox: [24.9, lat - 0.1, 25.1, lat + 0.1] }) as VenueEntry;

test('a place is sailable at a venue with a shore; else the nearest one tells where it is', () => {
  const rows = [venue('old', 54), venue('lake', 55, 4)];
  const at = (lat: number) => {
    const place = placeOf(rows, [lat, 25])!;
    return [place.venue?.id, place.near?.id, place.km];
  };
  expect(at(55.05)).toEqual(['lake', undefined, 0]);
  expect(at(54)).toEqual([undefined, 'old', 0]);
  expect(at(56)).toEqual([undefined, 'lake', 111]);
  expect([placeOf([], [1, 1]), placeOf(rows, null)]).toEqual([{ venue: null, near: null, km: null }, null]);
});

// A row without a role counts as a sailor, while hidden and removed ones drop out, which leaves
// two here.
test('a session is worth sailing with a fleet that went somewhere', () => {
  const boats = [
    { lat: 55, lon: 25 },
    { lat: 55.2, lon: 25.2, role: 'sailor' },
    { lat: 56, lon: 25, hidden: true },
    { lat: 57, lon: 25, state: 'removed' },
    { lat: 58, lon: 25, role: 'committee' },
  ];
  const box = (north: number) => ({ geo: { min_lat: 55, max_lat: 55 + north, min_lon: 25, max_lon: 25 } });
  const more = [...boats, { lat: 55, lon: 25 }];
  expect(worthSailing(boats, null)).toEqual({ ok: false, sailors: 2, metres: null });
  // Unknown bounds pass; 0.002° of latitude is about 220 m, under the 300 m needed, and 0.02°
  // about 2.2 km.
  expect([
    worthSailing(more, null).ok,
    worthSailing(more, box(0.002)).ok,
    worthSailing(more, box(0.02)).ok,
  ]).toEqual([true, false, true]);
  expect(centreFromBoats(boats)!.map((degrees) => Math.round(degrees * 10) / 10)).toEqual([55.1, 25.1]);
  // A committee boat gives the centre only where no sailor has a position; a station never does.
  expect(centreFromBoats(boats.slice(4))).toEqual([58, 25]);
  expect(centreFromBoats([{ lat: 1, lon: 1, role: 'station' }])).toBeNull();
});
