/*
 * Runs the venue readers and decoders on small hand-written files. The reading tests swap `fetch`
 * for a lookup table, so index, pack and landmark files go through the real loading path; the
 * decoding tests pass packs and landmarks straight to the decoders. `pack` and `landmark` supply
 * plain defaults that a test overrides field by field, and outlines and anchors in them are in
 * tenths of a metre.
 */
import { Color } from 'three';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { makeProjector } from '#base/geo';
import { decodeObstacles, findVenue, loadLandmarks, loadPack } from './files';
import { decodeHeight, decodeLand, decodePack, heroGeometry, splitPack } from './files/decode';
import type { LandmarkEntry, LandmarksFile, VenueEntry, VenuePack } from './files/format';

/**
 * Latitude first, unlike the boxes, which run west, south, east, north.
 */
const CENTER: [number, number] = [55, 24];
/**
 * Degrees of latitude in one metre; a step eastward must also be divided by the cosine of the
 * latitude.
 */
const METRE = 180 / Math.PI / 6371008.8;
const proj = makeProjector(...CENTER);

const pack = (parts: Partial<VenuePack>): VenuePack => ({
  id: 'pond',
  name: 'Pond',
  water: 'Pond',
  place: 'Pond',
  v: 4,
  center: CENTER,
  bbox: [23.99, 54.99, 24.01, 55.01],
  kinds: ['ordinary', 'castle'],
  roofs: ['flat', 'gabled'],
  colours: ['#112233'],
  groups: [],
  b: [],
  ...parts,
});

const landmark = (parts: Partial<LandmarkEntry>): LandmarkEntry => ({
  id: 'tower',
  name: 'Tower',
  lat: 55,
  lon: 24,
  at: [100, 200],
  top: 120,
  lod: 6000,
  tris: 1,
  clip: [],
  pos: '',
  col: '',
  idx: '',
  ...parts,
});

const landmarks = (...list: LandmarkEntry[]): LandmarksFile => ({
  v: 1,
  venue: 'pond',
  center: CENTER,
  palette: ['#ff0000', '#00ff00'],
  landmarks: list,
});

const bytes = (view: ArrayBufferView) =>
  Buffer.from(view.buffer, view.byteOffset, view.byteLength).toString('base64');

afterEach(() => vi.unstubAllGlobals());

describe('reading', () => {
  // Each call replaces the whole table, so a path left out answers 404 even if an earlier call
  // served it.
  const serve = (files: Record<string, unknown>) =>
    vi.stubGlobal('fetch', async (path: string) => {
      return path in files ? Response.json(files[path]) : new Response('', { status: 404 });
    });
  const row = (id: string, south: number, north: number) =>
    ({ id, file: `${id}.json`, center: [north, 24], bbox: [23, south, 25, north] }) as VenueEntry;

  it('chooses a venue by its box, then by its 3 km margin, hand-made before automatic', async () => {
    serve({
      './venues/index.json': { venues: [row('made', 55, 56)] },
      './venues-auto/index.json': { venues: [row('auto', 54.98, 54.999), row('auto-over', 55.5, 57)] },
    });
    // 55.7 lies in two boxes and goes to the hand-made list, which comes first. 2000 m south of 55
    // is about 54.982, inside the box of `auto`, and that beats the margin of `made`; 50 m south
    // is in neither box but in both margins, so list order decides again.
    const cases: [number, string | undefined][] = [
      [55, 'made'],
      [55.7, 'made'],
      [55 - 2000 * METRE, 'auto'],
      [55 - 50 * METRE, 'made'],
      [57 + 2900 * METRE, 'auto-over'],
      [57 + 3100 * METRE, undefined],
    ];
    for (const [lat, id] of cases) expect((await findVenue([lat, 24]))?.id, String(lat)).toBe(id);
    expect((await findVenue([54.99, 24]))?.base).toBe('./venues-auto/');
  });

  it('loses a malformed row of an index, not the index', async () => {
    const broken = [null, 5, { id: 'no-file' }, { ...row('odd', 55, 56), bbox: 5 }];
    serve({ './venues/index.json': { venues: [...broken, row('made', 55, 56)] } });
    expect((await findVenue([55.5, 24]))?.id).toBe('made');
    // A string has no `filter`, so reading this index throws and gives an empty list, while the
    // other index still answers.
    serve({
      './venues/index.json': { venues: 'none' },
      './venues-auto/index.json': { venues: [row('auto', 55, 56)] },
    });
    expect((await findVenue([55.5, 24]))?.id).toBe('auto');
  });

  it('loses what is broken of the landmarks, not the others', async () => {
    const ring = [0, 0, 10, 0, 0, 10];
    const pier = landmark({ solid: [ring, [0, 0, 1e300, 0, 0, 1]], bridges: [{ name: 'Nowhere' } as never] });
    serve({ './venues/sights.json': landmarks(null as never, landmark({ at: [1e300, 0] }), pier) });
    const file = (await loadLandmarks({ ...row('x', 0, 1), landmarks: 'sights.json' }))!;
    expect(file.landmarks).toHaveLength(1);
    expect(file.landmarks[0]).toMatchObject({ solid: [ring], bridges: [] });
    // One unit of 1e9 m puts the vertex far beyond the reach that `heroGeometry` accepts.
    const vast = landmark({ q: 1e9, pos: bytes(new Int16Array([1, 0, 0])), col: bytes(new Uint8Array([0])) });
    expect(() => heroGeometry(vast, file, proj, 0, [new Color()])).toThrow('far off');
  });

  it('says nothing about missing indexes, names the status of a missing pack and refuses odd landmarks', async () => {
    const warn = vi.spyOn(console, 'warn');
    serve({ './venues/new.json': { v: 2, landmarks: [] } });
    expect(await findVenue(CENTER)).toBeNull();
    await expect(loadPack(row('gone', 0, 1))).rejects.toThrow('venue pack: HTTP 404');
    expect(await loadLandmarks({ ...row('x', 0, 1), landmarks: 'new.json' })).toBeNull();
    expect(warn).not.toHaveBeenCalled();
  });
});

describe('decoding', () => {
  it('places points in a scene with another origin', () => {
    // The origin differs from the pack's centre, so offsets from that centre have to be moved as
    // well as scaled.
    const far = makeProjector(54, 23.5);
    const land = decodeLand(pack({ land: [[[0, 0, 10000, 0, 0, 10000]]] }), far)!;
    const eastward = far.toXZ(55, 24 + (1000 * METRE) / Math.cos((55 * Math.PI) / 180));
    expect(land.polys[0]!.outer[1]![0]).toBeCloseTo(eastward[0], 2);
    expect(land.polys[0]!.outer[1]![1]).toBeCloseTo(eastward[1], 2);
    expect(land.polys[0]!.outer[2]![1]).toBeCloseTo(eastward[1] - 1000, 2);
    expect(decodeLand(pack({}), far)).toBeNull();
  });

  it('sums heights over the whole grid and gives water nodes the cover of a land neighbour', () => {
    // Differences in tenths: the running sums are 5, 10, 0, 0, 20, 30, carried on from row to row.
    // The cover's last run is longer than the grid and is cut off at its end.
    const height = { nx: 2, ny: 3, x0: 0, y0: 0, step: 100, h: [5, 5, -10, 0, 20, 10] };
    const cover = { classes: ['field'], rle: [[1, 3] as [number, number], [0, 99] as [number, number]] };
    const relief = decodeHeight(pack({ height: { ...height, cover } }), proj)!;
    expect([...relief.h].map((h) => +h.toFixed(3))).toEqual([0.5, 1, 0, 0, 2, 3]);
    expect(relief.at(10, -20)).toBeCloseTo(3);
    // Halfway between the four nodes 0.5, 1, 0 and 0, whose mean is 0.375.
    expect(relief.at(5, -5)).toBeCloseTo(0.375);
    expect(relief.at(10.01, -20)).toBe(0);
    // The first point is on a node without cover and takes `field` from its western neighbour; the
    // second has only nodes of class 0 within reach.
    expect([relief.classAt(10, -10), relief.classAt(10, -30)]).toEqual(['field', '']);
    expect(decodeHeight(pack({ height }), proj)!.classAt(0, 0)).toBe('');
    expect(decodeHeight(pack({ height: { ...height, nx: 3 } }), proj)).toBeNull();
  });

  it('keeps a castle of several parts whole and gives it to the first landmark over its anchor', () => {
    // A start point, then steps: the corners are 100 to 110 m east and 0 to 10 m north.
    const square = [1000, 0, 100, 0, 0, 100, -100, 0];
    const venue = pack({
      groups: [[50, 50]],
      b: [
        [1, 90, 0, 1, 0, 0, -1, 0, [square]],
        [0, 60, 0, 0, 0, -1, -1, -1, [square]],
      ],
    });
    const [part, house] = decodePack(venue, proj);
    expect(part).toMatchObject({ kind: 'castle', h: 9, wc: '#112233', rc: null, anchor: [5, -5] });
    expect(house!.anchor[0]).toBeCloseTo(105);
    const clip = [[0, 0, 100, 0, 0, 100, -100, 0]];
    // The anchor 50, 50 of the group lies in the clip although the part's own outline does not.
    // The first landmark has no clip, and the third comes too late.
    const split = splitPack(venue, landmarks(landmark({}), landmark({ clip }), landmark({ clip })));
    expect(split.per.map((list) => list.length)).toEqual([0, 1, 0]);
    expect(split.main.b).toEqual([venue.b[1]]);
  });

  it('reads hero models and obstacles', () => {
    // The colour index 9 is past the palette of two, so the third vertex falls back to red.
    const hero = landmark({
      pos: bytes(new Int16Array([0, 0, 0, 10, 0, 0, 0, 50, 10])),
      col: bytes(new Uint8Array([0, 1, 9])),
      idx: bytes(new Uint16Array([0, 1, 2])),
      solid: [[0, 0, 10, 0, 0, 10]],
      bridges: [
        {
          name: 'Low bridge',
          style: 'beam',
          deck_m: 5,
          clearance_m: 4,
          width_m: 6,
          line: [
            [0, 0],
            [100, 50],
          ],
        },
      ],
    });
    const file = landmarks(hero);
    const mesh = heroGeometry(
      hero,
      file,
      proj,
      0.35,
      file.palette.map((c) => new Color(c)),
    );
    const expected = [10, 0.35, -20, 11, 0.35, -20, 10, 5.35, -21];
    mesh.pos.forEach((value, k) => {
      expect(value).toBeCloseTo(expected[k]!, 4);
    });
    expect([...mesh.geo.getAttribute('color').array]).toEqual([1, 0, 0, 0, 1, 0, 1, 0, 0]);
    expect(mesh.y).toBeCloseTo(12.35);
    const found = decodeObstacles(file, proj);
    expect(found.solid[0]).toHaveLength(3);
    expect(found.bridges[0]).toMatchObject({ id: 'tower', clearance: 4, piers: [], estimated: false });
    // Bridge points count from the file's centre, not from the landmark's `at`: 100, 50 becomes
    // 10, -5.
    expect(found.bridges[0]!.line[1]).toEqual([10, -5]);
  });
});
