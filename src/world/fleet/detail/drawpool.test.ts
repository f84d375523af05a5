/*
 * Checks that pooled meshes are drawn by shared batches yet still follow their own visibility,
 * place, colour and mirroring. The helpers build small two-mesh boats and run a batch's render
 * hook without a real renderer, so the tests can count what would be drawn.
 */
import {
  type BatchedMesh,
  BoxGeometry,
  type BufferGeometry,
  Color,
  Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
} from 'three';
import { expect, test } from 'vitest';
import { DrawPool } from './drawpool';
import { FleetGroup } from './fleetgroup';

const red = new Color('red');

/** A hull and a sail side by side, of like material in their own colours. */
function boat(): { boat: Group; hull: Mesh<BufferGeometry, MeshStandardMaterial>; sail: Mesh } {
  const hull = new Mesh(new BoxGeometry(), new MeshStandardMaterial({ color: red }));
  const sail = new Mesh(new BoxGeometry(), new MeshStandardMaterial({ color: 'white' }));
  return { boat: new Group().add(hull, sail), hull, sail };
}

/** How many meshes each batch would draw. */
function drawn(pool: DrawPool, scene: Group): number[] {
  scene.updateMatrixWorld();
  pool.follow();
  return batchesOf(pool).map((batch) => {
    batch.perObjectFrustumCulled = false;
    const nothing = {} as never;
    const renderer = { properties: new Map() } as never;
    batch.onBeforeRender(renderer, nothing, nothing, batch.geometry, batch.material as Material, nothing);
    return batch['_multiDrawCount' as never];
  });
}

function batchesOf(pool: DrawPool): BatchedMesh[] {
  return pool.children as BatchedMesh[];
}

test('boats share batches and can still be hidden, mirrored and made see-through', () => {
  const pool = new DrawPool();
  const scene = new Group();
  // 80 meshes also outgrow a batch's first room of 16 instances, so growing is tested along the
  // way.
  const boats = Array.from({ length: 40 }, boat);
  for (const one of boats) {
    scene.add(one.boat);
    pool.take(one.boat);
  }
  expect(drawn(pool, scene)).toEqual([80]);

  boats[0]!.boat.visible = false;
  boats[1]!.sail.visible = false;
  // Both meshes of the first boat and the sail of the second are gone: 80 - 3.
  expect(drawn(pool, scene)).toEqual([77]);

  boats[2]!.sail.scale.x = -1;
  // The mirrored sail has moved to a second batch, made for mirrored meshes.
  expect(drawn(pool, scene)).toEqual([76, 1]);

  const ghost = boats[3]!.hull;
  // A null frustum does no harm because the pool has replaced this test with one that answers
  // false.
  expect(ghost.intersectsFrustum(null as never)).toBe(false);
  ghost.material.transparent = true;
  expect(drawn(pool, scene)).toEqual([75, 1]);
  expect(Object.hasOwn(ghost, 'intersectsFrustum')).toBe(false);

  for (const one of boats.slice(4)) pool.release(one.boat);
  // Left are the hulls of boats 1 and 2 and the sail of boat 3, plus the mirrored sail.
  expect(drawn(pool, scene)).toEqual([3, 1]);
});

test('a mesh is drawn where it is, in its own colour of the moment', () => {
  const pool = new DrawPool();
  const { boat: one, hull } = boat();
  pool.take(one);
  one.position.set(3, 4, 5);
  hull.material.color.set('lime');
  drawn(pool, one);
  const mesh = batchesOf(pool)[0]!;
  // The hull is instance 0 because `take` meets it before the sail.
  expect(mesh.getMatrixAt(0, one.matrix.clone())).toEqual(hull.matrixWorld);
  expect(mesh.getColorAt(0, new Color())).toMatchObject({ r: 0, g: 1, b: 0 });
});

test('a mirrored mesh is in its place from the first picture on', () => {
  const fleet = new FleetGroup();
  const { boat: one, sail } = boat();
  one.position.x = 5;
  sail.scale.x = -1;
  fleet.add(one);
  fleet.pool.take(one);
  fleet.updateMatrixWorld();
  const batch = batchesOf(fleet.pool).find(({ matrixWorld }) => matrixWorld.determinant() < 0)!;
  // The batch holds the sail mirrored, at x = -5; the batch's own mirroring brings it back to 5.
  expect(batch.getMatrixAt(0, one.matrix.clone()).premultiply(batch.matrixWorld)).toEqual(sail.matrixWorld);
});
