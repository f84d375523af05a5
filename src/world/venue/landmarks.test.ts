/*
 * Checks the landmark set from outside, on a town of three small castle blocks 0, 300 and 900 m
 * east of the centre. The helpers make up a landmark file with models on chosen blocks, build the
 * set in one go and play the renderer's part, so that the switch between model and blocks can be
 * read from lodState without drawing.
 */
import { BatchedMesh, OrthographicCamera, PerspectiveCamera, Scene, type WebGLRenderer } from 'three';
import { expect, it, vi } from 'vitest';
import { makeProjector } from '#base/geo';
import type { LandmarkEntry, LandmarksFile, VenuePack } from './files/format';
import { buildWithLandmarks, type LandmarkSet } from './landmarks';

const CENTER: [number, number] = [55, 24];
const proj = makeProjector(...CENTER);
/**
 * Encodes the whole underlying buffer, so the array must own it, as the fresh ones here do; a
 * subarray would bring its neighbours along.
 */
const base64 = (numbers: Uint8Array | Int16Array | Uint16Array) =>
  Buffer.from(numbers.buffer).toString('base64');

/** One 10 m triangle standing `east` m from the middle, said to have `tris` triangles. */
const hero = (id: string, east: number, tris = 1): LandmarkEntry => ({
  id,
  name: id,
  lat: 0,
  lon: 0,
  at: [east * 10, 0],
  top: 0,
  lod: 6000,
  tris,
  clip: [[east * 10 - 100, -100, 200, 0, 0, 200, -200, 0]],
  pos: base64(new Int16Array([0, 0, 0, 100, 0, 0, 0, 100, 0])),
  col: base64(new Uint8Array([0, 0, 0])),
  idx: base64(new Uint16Array([0, 1, 2])),
});

const file = (...landmarks: LandmarkEntry[]): LandmarksFile => ({
  v: 1,
  venue: 'town',
  center: CENTER,
  palette: ['#ffffff'],
  landmarks,
});

const castleAt = (east: number) => [1, 50, 0, 0, 0, -1, -1, -1, [[east * 10 - 50, -50, 100, 0, 0, 100]]];
const pack = {
  center: CENTER,
  kinds: ['ordinary', 'castle'],
  roofs: ['flat'],
  colours: [],
  groups: [],
  b: [castleAt(0), castleAt(300), castleAt(900)],
} as unknown as VenuePack;

const build = (lm: LandmarksFile | null, lite = false) =>
  buildWithLandmarks(pack, lm, proj, null, 0.35, null, Infinity, lite);

function showing(set: LandmarkSet, camera: PerspectiveCamera | OrthographicCamera): boolean[] {
  const batch = set.mesh.getObjectByName('landmarks') as BatchedMesh;
  expect(batch).toBeInstanceOf(BatchedMesh);
  // The eye is read from matrixWorld, and with no renderer at work nothing else brings that up to
  // date after a move.
  camera.updateMatrixWorld();
  const { geometry, material } = batch;
  batch.onBeforeRender({} as WebGLRenderer, new Scene(), camera, geometry, material as never, null as never);
  return set.lodState!().map((state) => state.hero);
}

it('shows the model near by and blocks far away, without flicker between the two', () => {
  const set = build(file(hero('castle', 0)));
  const camera = new PerspectiveCamera(60, 1, 1, 30000);
  const at = (distance: number) => {
    camera.position.set(distance, 0, 0);
    return showing(set, camera)[0];
  };
  // Models start out shown. 7000 m is past 6000 × 1.1 = 6600, so the model goes; 6010 is not yet
  // below 6000, so it stays away; 5990 brings it back, 6590 keeps it and 6610 drops it.
  expect([7000, 6010, 5990, 6590, 6610].map(at)).toEqual([false, false, true, true, false]);
  expect(showing(set, new OrthographicCamera())).toEqual([true]);
});

it('a phone spends its triangles on the nearest models, and on a later one that still fits', () => {
  const set = build(file(hero('far', 900, 8000), hero('near', 0, 20000), hero('middle', 300, 15000)), true);
  // Nearest first from 30000: near leaves 10000, middle needs 15000 and is passed over, far takes
  // 8000.
  expect(set.lodState!()).toEqual([
    { id: 'far', hero: true },
    { id: 'near', hero: true },
    { id: 'middle', hero: false },
  ]);
  expect(showing(set, new OrthographicCamera())).toEqual([true, true, false]);
});

it('takes the blocks under a model out of the town, but knows them still', () => {
  const set = build(file(hero('castle', 0)));
  // Two buildings stay in the town and one goes to the landmark, where three walls and a roof take
  // 3 × 2 + 1 triangles.
  expect(set.stats).toMatchObject({ buildings: 3, landmarks: 1, blockTris: 7 });
  expect(set.castleNear(0, 0, 20)).toBe(true);
  expect([set.blocked(-4, 4), set.blocked(40, 0)]).toEqual([true, false]);
});

it('a broken model is left out alone', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const set = build(file({ ...hero('broken', 0), pos: '%' }, hero('castle', 300)));
  expect(warn.mock.calls).toEqual([['landmark broken', expect.anything()]]);
  expect(set.landmarks.map(({ id }) => id)).toEqual(['castle']);
  expect(build(file()).mesh.getObjectByName('landmarks')).toBeUndefined();
  // Without a file the town's own mesh comes back, not wrapped in a group.
  expect(build(null).mesh.name).toBe('buildings');
});
