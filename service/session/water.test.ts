/*
 * Runs `waterArea` on a made-up venue in a temporary folder, since it reads an index and then the
 * venue's land from files.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeProjector } from '#base/geo';
import type { Session } from './session';
import { waterArea } from './water';

/** A closed square about the centre, in the steps that venue files are written in. */
const square = (half: number, east = 0) => [east - half, -half, 2 * half, 0, 0, 2 * half, -2 * half, 0];

test('lakes are the holes in the land, with the islands that lie in them', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'venues-'));
  const center = [54, 25] as [number, number];
  const venue = { center, bbox: [24.9, 53.9, 25.1, 54.1], file: 'lake.json' };
  // In tenths of a metre. The first land has two lakes as holes; the second land is an island at
  // the centre. It lies in the first lake only, as the other spans 2900 to 3100 m east, hence the
  // ring counts 2 and 1.
  const land = [[square(50_000), square(10_000), square(1000, 30_000)], [square(500)]];
  await writeFile(join(folder, 'index.json'), JSON.stringify({ venues: [venue] }));
  await writeFile(join(folder, 'lake.json'), JSON.stringify({ ...venue, land }));
  const waterAt = async (place: [number, number]) =>
    (await waterArea({ recording: { center: place } } as Session, folder)) as {
      features: { geometry: { coordinates: [number, number][][] } }[];
    };

  const lakes = (await waterAt([54.01, 25])).features.map(({ geometry }) => geometry.coordinates);
  expect(lakes.map((rings) => rings.length)).toEqual([2, 1]);
  const [lon, lat] = lakes[0]![0]![0]!;
  // GeoJSON puts longitude first, the projector latitude. The lake's first corner, -10,000 and
  // -10,000 in the file, becomes -1000 and 1000 m: the second axis is turned round.
  const [x, z] = makeProjector(...center).toXZ(lat, lon);
  expect([Math.round(x), Math.round(z)]).toEqual([-1000, 1000]);
  expect(lakes[0]![0]!.at(-1)).toEqual([lon, lat]);
  expect((await waterAt([10, 10])).features).toEqual([]);
  await rm(folder, { recursive: true });
});
