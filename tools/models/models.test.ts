/*
 * Makes all the models into a temporary folder once, loads them back through three's own loader
 * and checks what a user of the files would meet. The raw bytes serve the validity and
 * repeatability test, the parsed scenes the tests of size, sail and jib. The scenes are shared
 * between tests, so a change made to one stays for those that follow.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { validateBytes } from 'gltf-validator';
import { Box3, type Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { make } from '../models';

/** Hull length and width, and the mast's top over the water; none for what has no mast. */
const SIZES: Record<string, { hull?: [length: number, width: number]; mastTop?: number }> = {
  optimist: { hull: [2.31, 1.13], mastTop: 2.6 },
  ilca: { hull: [4.2, 1.4], mastTop: 6.6 },
  keelboat: { hull: [7.5, 2.6], mastTop: 11.2 },
  motorboat: {},
  buoy: {},
};
const names = Object.keys(SIZES);
/**
 * The motorboat and the buoy have no mastTop and so skip the size and sail tests, which is what
 * makes the non-null marks there hold.
 */
const sailing = names.filter((name) => SIZES[name]!.mastTop);

let folder: string;
const files: Record<string, Buffer> = {};
const models: Record<string, Object3D> = {};

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'models-'));
  await make(folder);
  for (const name of names) {
    const bytes = await readFile(join(folder, `${name}.glb`));
    files[name] = bytes;
    // Wrapping the bytes copies them into a buffer of exactly their length; the one behind a Node
    // Buffer may be larger and start elsewhere.
    models[name] = (await new GLTFLoader().parseAsync(new Uint8Array(bytes).buffer, '')).scene;
  }
});
afterAll(() => rm(folder, { recursive: true }));

test.each(names)('%s is a sound, small file and comes out the same again', async (name) => {
  const { issues } = await validateBytes(new Uint8Array(files[name]!));
  // The list holds warnings and hints as well as errors, so even a minor remark fails.
  expect(issues.messages).toEqual([]);
  expect(files[name]!.length).toBeLessThan(400_000);

  // Overwrites the same folder, while files still holds the bytes of the first run to compare
  // with.
  await make(folder);
  expect(files[name]!.equals(await readFile(join(folder, `${name}.glb`)))).toBe(true);
});

test.each(sailing)('%s has its class’s size, afloat and bow first', (name) => {
  const { hull, mastTop } = SIZES[name]!;
  const meshes = meshesOf(models[name]!);
  // Choosing by material leaves out rudders and other fittings, which would lengthen the box
  // beyond the hull. If no mesh matched, the empty box would measure zero and fail below.
  const box = boxOf(...meshes.filter((mesh) => mesh.material.name === 'hull_mat'));
  const size = box.getSize(new Vector3());
  // One digit allows a difference of under 0.05 m.
  expect(size.z).toBeCloseTo(hull![0], 1);
  expect(size.x).toBeCloseTo(hull![1], 1);
  expect(box.min.y).toBeLessThan(0);
  expect(box.max.y).toBeGreaterThan(0);
  const mast = boxOf(models[name]!.getObjectByName('mast')!);
  expect(mast.max.y).toBeCloseTo(mastTop!, 1);
  // The mast stands in the forward half.
  expect(mast.min.z).toBeGreaterThan(0);
});

test.each(sailing)('the sail of %s swings about its mast and carries bands from the foot up', (name) => {
  const sail = models[name]!.getObjectByName('sail')!;
  const mast = boxOf(models[name]!.getObjectByName('mast')!).getCenter(new Vector3());
  expect([sail.position.x, sail.position.z]).toEqual([mast.x, mast.z].map((at) => expect.closeTo(at, 2)));

  const bands = meshesOf(sail).filter((mesh) => /^sail_b\d$/.test(mesh.name));
  expect(bands.length).toBeGreaterThanOrEqual(3);
  expect(bands.every((band) => band.material.name === 'sail_mat')).toBe(true);
  const heights = bands.map((band) => boxOf(band).getCenter(new Vector3()).y);
  expect(heights).toEqual([...heights].sort((a, b) => a - b));

  // Full, with the boom to starboard: the belly lies on that side.
  sail.getObjectByName('cloth')!.scale.x = 1;
  // The new scale reaches the bands' world matrices only through this call, since measuring a mesh
  // does not refresh its parents.
  sail.updateMatrixWorld();
  const cloth = boxOf(...bands);
  // Starboard is -x. The 0.06 allowed on the other side leaves room for a sleeve of radius 0.045
  // round the mast.
  expect(-cloth.min.x).toBeGreaterThan(0.1);
  expect(cloth.max.x).toBeLessThan(0.06);
});

test('the keelboat’s jib hangs on its forestay: clew first, tack at its origin, head at the mast', () => {
  const jib = models['keelboat']!.getObjectByName('jib') as Mesh;
  const { position } = jib.geometry.attributes;
  const points = Array.from({ length: position!.count }, (_, i) =>
    new Vector3().fromBufferAttribute(position!, i),
  );
  const by = (key: 'y' | 'z') => points.reduce((best, point) => (point[key] > best[key] ? point : best));
  expect(by('z').length()).toBeCloseTo(0, 2);
  // Cloned because add() changes the vector in place and the points are read again below. Zero
  // digits means within half a metre.
  expect(by('y').clone().add(jib.position).z).toBeCloseTo(
    boxOf(models['keelboat']!.getObjectByName('mast')!).max.z,
    0,
  );
  expect(points[0]!.z).toBeLessThan(-2);
  expect(points[0]!.y).toBeLessThan(0.5);
});

function meshesOf(root: Object3D): Mesh<Mesh['geometry'], MeshStandardMaterial>[] {
  const meshes: Mesh<Mesh['geometry'], MeshStandardMaterial>[] = [];
  root.traverse((node) => {
    if ('isMesh' in node) meshes.push(node as (typeof meshes)[number]);
  });
  return meshes;
}

function boxOf(...things: Object3D[]): Box3 {
  const box = new Box3();
  // The precise flag measures every vertex, so turned parts don't get an oversized box.
  for (const thing of things) box.expandByObject(thing, true);
  return box;
}
